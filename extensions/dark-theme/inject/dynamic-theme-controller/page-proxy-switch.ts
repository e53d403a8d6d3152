import type { DynamicThemeFixRecord } from '../../shared/site-fixes/records.ts';
import { PageEvent, type ProxyOptions } from '../dynamic-theme/marks.ts';

/** Wakes the script in the page's world that tells of what the page's scripts do to styles. */
export function startPageProxy(fix: DynamicThemeFixRecord | null): void {
  const options: ProxyOptions = {
    enableStyleSheetsProxy: !fix?.disableStyleSheetsProxy,
    enableCustomElementRegistryProxy: !fix?.disableCustomElementRegistryProxy,
  };
  // Objects would need a copy for the page's world, texts pass as they are.
  const detail = JSON.stringify(options);
  document.dispatchEvent(new CustomEvent(PageEvent.startProxy, { detail }));
}

export function stopPageProxy(): void {
  document.dispatchEvent(new CustomEvent(PageEvent.cleanUp));
}
