import type { Failure } from './failures.ts';

const attack =
  `<script>window.attacked = 'script'</script><img src="x" onerror="window.attacked = 'image'">` +
  `<a href="javascript:void(window.attacked = 'link')" onclick="window.attacked = 'click'">Click</a>`;

/** Puts the service's name before the text, inside the tags that the text begins with. */
export function translate(html: string, service: string, failure?: Failure): string {
  const start = `【${service} 译】${failure === 'hostile-markup' ? attack : ''}`;
  const translation = html.replace(/^(?:\s|<[^>]+>)*/, (tags) => tags + start);
  if (failure === 'lost-placeholder') return translation.replace(/ytr_\d{5}/g, '');
  if (failure === 'escaped-markup') {
    return translation.replaceAll('<', '&lt;').replaceAll('>', '&gt;');
  }
  if (failure !== 'unescaped-brackets') return translation;
  return translation.replaceAll('&lt;', '<').replaceAll('&gt;', '>');
}
