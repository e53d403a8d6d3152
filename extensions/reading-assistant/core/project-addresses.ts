const REPOSITORY = 'quillmere_project/yarrowen';
const BRANCH = 'main';

export const REPOSITORY_URL = `https://github.com/${REPOSITORY}`;
export const ISSUES_URL = `${REPOSITORY_URL}/issues`;
/** Where the repository's files are served as they are. */
export const RAW_FILES_URL = `https://raw.githubusercontent.com/${REPOSITORY}/${BRANCH}`;
/** The same files for networks that cannot reach the code host. */
export const MIRROR_FILES_URL = `https://cdn.jsdelivr.net/gh/${REPOSITORY}@${BRANCH}`;
