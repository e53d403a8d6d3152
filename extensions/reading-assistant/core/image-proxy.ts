/**
 * Loads the images of works through an image proxy, for readers whose network cannot reach the
 * hosts that works embed them from.
 */
import { Setting } from './setting.ts';
import { debounce } from './timing.ts';
import { flag, oneOf, text } from './value-guards.ts';

const SCOPE = '#main .userstuff img';
/** Holds a rewritten image's address as the page wrote it. */
const ORIGINAL_ADDRESS = 'data-ao3-original-src';
const OBSERVER_PAUSE_MS = 300;

/** A proxy that is free for anyone. */
const DEFAULT_PREFIX = 'https://wsrv.nl/?url=';

export const imageProxySettings = {
  usesImageProxy: new Setting('enable_img_proxy', false, flag, followSettings),
  imageProxyMode: new Setting(
    'img_proxy_mode',
    'default',
    oneOf('default', 'custom'),
    followSettings,
  ),
  imageProxyPrefix: new Setting('img_proxy_prefix', '', text, followSettings),
};

let observer: MutationObserver | undefined;

export function applyImageProxy(on: boolean): void {
  for (const image of document.querySelectorAll(SCOPE)) applyImageProxyToElement(image, on);
}

/** Applies the stored switch, also to images that appear later. */
export function initImageProxy(): void {
  followSettings();
  if (observer) return;
  const applyToNewImages = () => {
    if (imageProxySettings.usesImageProxy.read()) applyImageProxy(true);
  };
  observer = new MutationObserver(debounce(applyToNewImages, OBSERVER_PAUSE_MS));
  observer.observe(document.body, {
    subtree: true,
    childList: true,
    attributes: true,
    attributeFilter: ['src'],
  });
}

function followSettings(): void {
  applyImageProxy(imageProxySettings.usesImageProxy.read());
}

/** The text before an image's absolute address that makes it a proxied one. */
function getImgProxyPrefix(): string {
  const isCustom = imageProxySettings.imageProxyMode.read() === 'custom';
  return (isCustom && imageProxySettings.imageProxyPrefix.read().trim()) || DEFAULT_PREFIX;
}

function isProxiedImageUrl(address: string): boolean {
  return address.startsWith(getImgProxyPrefix());
}

function applyImageProxyToElement(image: Element, on: boolean): void {
  const address = image.getAttribute('src');
  if (!address) return;
  if (on) rewriteImage(image, address);
  else restoreImage(image, address);
}

function rewriteImage(image: Element, address: string): void {
  if (/^\s*(data|blob|javascript):/i.test(address)) return;
  if (!URL.canParse(address, document.baseURI)) return;
  const original = getOriginalAddress(image, address);
  // The work itself may use the proxy.
  if (original === address && isProxiedImageUrl(address)) return;
  const proxied = getImgProxyPrefix() + toAbsolute(original);
  if (proxied === address) return;
  image.setAttribute(ORIGINAL_ADDRESS, original);
  image.setAttribute('src', proxied);
}

/** The address as the page wrote it, also when another proxy was chosen since the last rewrite. */
function getOriginalAddress(image: Element, address: string): string {
  const original = image.getAttribute(ORIGINAL_ADDRESS);
  return original !== null && address.endsWith(toAbsolute(original)) ? original : address;
}

function toAbsolute(address: string): string {
  return new URL(address, document.baseURI).href;
}

function restoreImage(image: Element, address: string): void {
  const original = image.getAttribute(ORIGINAL_ADDRESS);
  if (original !== null) {
    image.setAttribute('src', original);
    image.removeAttribute(ORIGINAL_ADDRESS);
  } else if (isProxiedImageUrl(address)) {
    image.setAttribute('src', address.slice(getImgProxyPrefix().length));
  }
}
