import { pluginsCreateElement } from './element-plugins.ts';
import type { NodeSpec } from './types.ts';

export const XHTML_NS = 'http://www.w3.org/1999/xhtml';
export const SVG_NS = 'http://www.w3.org/2000/svg';

export function createElement(spec: NodeSpec, parent: Node): Element {
  const answer = pluginsCreateElement.empty() ? null : pluginsCreateElement.apply({ spec, parent });
  if (answer) return answer;
  if (spec.type === 'svg') return document.createElementNS(SVG_NS, 'svg');
  const namespace = parent instanceof Element ? parent.namespaceURI : null;
  return namespace === null || namespace === XHTML_NS
    ? document.createElement(spec.type)
    : document.createElementNS(namespace, spec.type);
}
