/** The metadata with which a userscript manager installs the page script. */
import {
  ISSUES_URL,
  MIRROR_FILES_URL,
  RAW_FILES_URL,
  REPOSITORY_URL,
} from './core/project-addresses.ts';
import { REQUEST_HOSTS } from './core/request-hosts.ts';
import { SCRIPT_VERSION } from './core/script-version.ts';

export { RAW_FILES_URL, SCRIPT_VERSION };

interface Script {
  /** Its place in the repository. */
  path: string;
  /** Addresses of the files that the manager runs before it. */
  requires?: string[];
}

/** The site operator's own hosts. Any other host would receive the reader's keys. */
const MIRROR_HOSTS = [
  'www.ao3.org',
  'archiveofourown.com',
  'archiveofourown.net',
  'www.archiveofourown.com',
  'www.archiveofourown.net',
  'www.archiveofourown.org',
  'secure.archiveofourown.org',
  'insecure.archiveofourown.org',
  'download.archiveofourown.org',
  'test.archiveofourown.org',
  'insecure-test.archiveofourown.org',
];

/**
 * A manager offers the script only the operations granted here, so a newly used `GM_` function
 * needs its entry too.
 */
const GRANTS = [
  'GM_getValue',
  'GM_setValue',
  'GM_deleteValue',
  'GM_addValueChangeListener',
  'GM_xmlhttpRequest',
  'GM_registerMenuCommand',
  'GM_unregisterMenuCommand',
  'GM_notification',
  'GM_download',
  'GM_getResourceURL',
  'GM_addStyle',
  'GM_info',
];

/**
 * Builds the metadata block as text without a final line break, so whatever is put after it must
 * begin on a new line. `path` completes both the download and the update address and has to exist
 * under both bases.
 */
export function createUserscriptHeader({ path, requires = [] }: Script): string {
  // Pairs instead of an object, because names such as `match`, `connect` and `grant` repeat. The
  // order of `requires` is kept, which matters when one required file builds on another.
  const fields: [string, string][] = [
    ['name', 'Yarrowen'],
    ['namespace', REPOSITORY_URL],
    [
      'description',
      '为 AO3 打造的中文阅读体验增强工具，支持 UI 界面汉化与多种翻译服务的实时内容翻译。',
    ],
    ['version', SCRIPT_VERSION],
    ['include', 'http*://archiveofourown.org/*'],
    ['include', 'http*://ao3.org/*'],
    ...MIRROR_HOSTS.map((host): [string, string] => ['match', `https://${host}/*`]),
    ['icon', `${RAW_FILES_URL}/assets/icon.png`],
    ['resource', `yIcon ${MIRROR_FILES_URL}/assets/icon.png`],
    ['resource', `santaHat ${MIRROR_FILES_URL}/assets/santa%20hat.png`],
    ['supportURL', ISSUES_URL],
    ['downloadURL', `${RAW_FILES_URL}/${path}`],
    ['updateURL', `${MIRROR_FILES_URL}/${path}`],
    ...requires.map((address): [string, string] => ['require', address]),
    ...REQUEST_HOSTS.map((host): [string, string] => ['connect', host]),
    ['run-at', 'document-start'],
    ...GRANTS.map((operation): [string, string] => ['grant', operation]),
  ];
  // Padding aligns the values: `name` gets eight extra spaces, and `description`, with 11
  // characters, still gets one before the fixed space.
  const lines = fields.map(([name, value]) => `// @${name.padEnd(12)} ${value}`);
  // Managers look for exactly these two marker lines and read the fields between them.
  return ['// ==UserScript==', ...lines, '// ==/UserScript=='].join('\n');
}
