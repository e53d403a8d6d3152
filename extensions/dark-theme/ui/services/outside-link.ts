import type { ElementProps } from '../tessaline/index.ts';

/** What a link needs that leads out of the extension. */
export function outsideLink(address: string): ElementProps {
  return { href: address, target: '_blank', rel: 'noopener noreferrer' };
}
