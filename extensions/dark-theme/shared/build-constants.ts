/**
 * Addresses that a release of the extension sets. Those under example.org stand for addresses that
 * don't exist yet: nothing may be requested from them, see `isPlaceholderAddress`.
 */
export const HOMEPAGE_URL = 'https://noctilumen.example.org';
export const BLOG_URL = `${HOMEPAGE_URL}/blog/`;
export const HELP_URL = `${HOMEPAGE_URL}/help`;
export const NEWS_URL = `${HOMEPAGE_URL}/blog/posts.json`;
export const MOBILE_URL = `${HOMEPAGE_URL}/tips/mobile/`;
export const DONATE_URL = `${HOMEPAGE_URL}/support-us/`;
export const PAYMENT_URL = `${HOMEPAGE_URL}/pay/`;
export const PRIVACY_URL = `${HOMEPAGE_URL}/privacy/`;
export const TERMS_URL = `${HOMEPAGE_URL}/terms/`;
export const SUPPORT_EMAIL = 'support@noctilumen.example.org';

/** The folder of the maker's public repository that holds the data files of `config/`. */
export const CONFIG_URL_BASE = 'https://noctilumen-config.example.org/config';
export const DEVELOPER_GUIDE_URL = 'https://noctilumen-config.example.org/CONTRIBUTING.md';

export function isPlaceholderAddress(address: string): boolean {
  return /(^|\.)example\.org$/.test(new URL(address).hostname);
}

/** Gecko keeps extensions off its add-on store. */
export const ADD_ON_STORE_URL = 'https://addons.mozilla.org/';

/** Wikis whose file pages end in ".pdf" but are ordinary pages. */
export const wikiDomains = ['wikipedia.org', 'wikimedia.org'];

/** File sharing whose preview pages end in ".pdf" but are ordinary pages. */
export const FILE_SHARING_DOMAIN = 'dropbox.com';

/** Mail and file storage that preview a PDF document in a dialog of their own. */
export const pdfPreviewHosts = ['mail.google.com', 'drive.google.com'];
