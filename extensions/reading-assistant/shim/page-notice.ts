import type { GmNotification } from '../core/userscript-interface.ts';

/** The settings panel stays open at a press on a notice. */
export const NOTICES_ID = 'yarrowen-notices';
const SHORTEST_STAY_MS = 5000;
/** Long messages stay long enough to be read. */
const STAY_PER_CHARACTER_MS = 80;

const STACK_STYLE = `
  position: fixed; inset: auto 0 16px; z-index: 2147483647; pointer-events: none;
  display: flex; flex-direction: column; align-items: center; gap: 8px; padding: 0 16px;
  width: auto; margin: 0; border: 0; background: none; overflow: visible;
`;
const NOTICE_STYLE = `
  box-sizing: border-box; max-width: min(100%, 420px); padding: 12px 16px; border-radius: 10px;
  background: #2b2b2b; color: #fff; box-shadow: 0 2px 12px rgb(0 0 0 / 35%);
  font: 14px/1.5 system-ui, sans-serif; white-space: pre-line; overflow-wrap: anywhere;
  pointer-events: auto; cursor: pointer;
`;

let stack: HTMLElement | undefined;

/** Shows a message over the page. It goes by itself, or when it is touched. */
export function showNotice({ text, title }: GmNotification): void {
  const notice = document.createElement('div');
  notice.style.cssText = NOTICE_STYLE;
  if (title) {
    const heading = document.createElement('strong');
    heading.textContent = `${title}\n`;
    notice.append(heading);
  }
  notice.append(text);
  const place = getStack();
  // Said again, as after each press of an impatient reader, it would soon cover the page.
  const isSame = ({ textContent }: Element) => textContent === notice.textContent;
  Array.from(place.children).find(isSame)?.remove();
  place.append(notice);
  // Above what has come to the top layer since, such as the settings panel.
  place.hidePopover();
  place.showPopover();

  notice.addEventListener('click', () => notice.remove());
  setTimeout(
    () => notice.remove(),
    Math.max(SHORTEST_STAY_MS, text.length * STAY_PER_CHARACTER_MS),
  );
}

/** The site's style sheets do not reach into the shadow root. */
function getStack(): HTMLElement {
  if (stack?.isConnected) return stack;
  const host = document.createElement('div');
  host.id = NOTICES_ID;
  host.className = 'notranslate';
  stack = document.createElement('div');
  stack.style.cssText = STACK_STYLE;
  stack.popover = 'manual';
  // A live region is read out when its content changes, so it has to be there first.
  stack.setAttribute('role', 'status');
  host.attachShadow({ mode: 'open' }).append(stack);
  document.body.append(host);
  return stack;
}
