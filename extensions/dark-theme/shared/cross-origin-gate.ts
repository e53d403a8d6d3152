/** A page that makes us ask this many foreign hosts may be using us to look around. */
const MAX_CORS_HOSTS = 16;

/** Local networks, and public names that lead back to this machine or to any address they spell out. */
const localDomains = [
  'corp',
  'direct',
  'home',
  'internal',
  'intranet',
  'lan',
  'local',
  'localdomain',
  'localhost',
  'test',
  'zz',
  '127-0-0-1.org.uk',
  'fuf.me',
  'lacolhost.com',
  'lcl.host',
  'local.computer',
  'local.gd',
  'local.sisteminha.com',
  'localdev.me',
  'localho.st',
  'localtest.me',
  'lvh.me',
  'nip.io',
  'smackaho.st',
  'sslip.io',
  'traefik.me',
  'ulh.us',
  'vcap.me',
  'xip.io',
  'yoogle.com',
];

const ipV4RegExp = /^\d+(\.\d+){3}$/;

const corsHosts = new Set<string>();
const checkedHosts = new Set<string>();

/**
 * Whether a page may not have a resource of another origin fetched for it. Remembers the hosts that
 * were asked for, refused ones included, as long as the script lives.
 */
export function shouldIgnoreCors(url: URL): boolean {
  if (corsHosts.size < MAX_CORS_HOSTS) corsHosts.add(url.host);
  if (checkedHosts.has(url.host)) return false;
  if (corsHosts.size >= MAX_CORS_HOSTS || !isPublicAddress(url)) return true;
  checkedHosts.add(url.host);
  return false;
}

/** Whether the address is a secure one on the open internet, as far as its text tells. */
export function isPublicAddress({ protocol, port, hostname }: URL): boolean {
  return protocol === 'https:' && port === '' && isPublicHostName(hostname);
}

function isPublicHostName(hostname: string): boolean {
  // Without a dot it is a name of the local network or a bracketed IPv6 address. A final dot would
  // hide a name from the lists.
  if (!hostname.includes('.') || hostname.endsWith('.')) return false;
  if (ipV4RegExp.test(hostname)) return false;
  return !localDomains.some((domain) => `.${hostname}`.endsWith(`.${domain}`));
}
