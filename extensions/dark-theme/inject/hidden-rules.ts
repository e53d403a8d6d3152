// Runs in the page's own world, where the manifest says so: the Microsoft Teams web application breaks
// when it reads the rules of foreign styles. It finds none in any style element of the extension.
import { OWN_CLASS } from './dynamic-theme/marks.ts';

const original = Object.getOwnPropertyDescriptor(CSSStyleSheet.prototype, 'cssRules');
const noRules = new CSSStyleSheet().cssRules;

if (original) {
  Object.defineProperty(CSSStyleSheet.prototype, 'cssRules', {
    ...original,
    get(this: CSSStyleSheet): CSSRuleList {
      const { ownerNode } = this;
      const isOwn = ownerNode instanceof Element && ownerNode.classList.contains(OWN_CLASS);
      return isOwn ? noRules : (original.get!.call(this) as CSSRuleList);
    },
  });
}
