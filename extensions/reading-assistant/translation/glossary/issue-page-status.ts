import { PageNotes } from '../../core/page-notes.ts';
import { sendRequest } from '../service-request.ts';
import { getNewIssueUrl } from './addresses.ts';

/** By "owner/repository". */
type GitHubStatusCache = Record<string, { canUseIssues: boolean; timestamp: number } | undefined>;

/** Knows in which repositories readers can write to a glossary's maintainer. */
export const GitHubStatusManager = {
  CACHE_KEY: 'ao3_github_status_cache',
  /** Milliseconds. */
  EXPIRATION: 24 * 60 * 60 * 1000,
  pendingChecks: new Map<string, Promise<boolean>>(),

  /** Never fails: a page that cannot be reached cannot be used now. */
  async check(owner: string, repo: string, force = false): Promise<boolean> {
    const known = force ? null : this.getSync(owner, repo);
    if (known !== null) return known;
    const key = `${owner}/${repo}`;
    const pending = this.pendingChecks.get(key);
    if (pending) return pending;
    const check = askForIssuePage(owner, repo).finally(() => this.pendingChecks.delete(key));
    this.pendingChecks.set(key, check);
    return check;
  },

  /** What is known without a request. */
  getSync(owner: string, repo: string): boolean | null {
    const entry = readCache()[`${owner}/${repo}`];
    return entry && Date.now() - entry.timestamp < this.EXPIRATION ? entry.canUseIssues : null;
  },
};

async function askForIssuePage(owner: string, repo: string): Promise<boolean> {
  const answer = await sendRequest({ url: getNewIssueUrl(owner, repo), method: 'GET' });
  if (typeof answer === 'string') return false;
  // Where there are no issues, the host leads to another page or to none.
  const canUseIssues = answer.status === 200 && !answer.finalUrl.includes('/login');
  const entry = { canUseIssues, timestamp: Date.now() };
  PageNotes.write(GitHubStatusManager.CACHE_KEY, { ...readCache(), [`${owner}/${repo}`]: entry });
  return canUseIssues;
}

function readCache(): GitHubStatusCache {
  return PageNotes.read<GitHubStatusCache | null>(GitHubStatusManager.CACHE_KEY, null) ?? {};
}
