/**
 * The menu of commands, as an entry in the site's footer. Once the floating button is hidden it is
 * the only way back, so it has to be reachable by touch on every page.
 */
const commands = new Map<number, HTMLElement>();
let lastId = 0;
let list: HTMLElement | undefined;

export function registerMenuCommand(label: string, run: () => void): number {
  const button = document.createElement('button');
  button.type = 'button';
  button.textContent = label;
  // The footer's lines are too close together for a finger.
  button.style.paddingBlock = '0.5em';
  // A command may open something that closes at a click outside it: let this click end first.
  button.addEventListener('click', () => setTimeout(run));
  const item = document.createElement('li');
  item.append(button);
  getList().append(item);
  commands.set(++lastId, item);
  return lastId;
}

export function unregisterMenuCommand(id: number): void {
  commands.get(id)?.remove();
  commands.delete(id);
}

/** Built like the footer's own groups, so that the site's skins style it. */
function getList(): HTMLElement {
  if (list?.isConnected) return list;
  list = document.createElement('ul');
  list.className = 'menu';
  const heading = document.createElement('h4');
  heading.className = 'heading';
  heading.style.display = 'inline';
  heading.textContent = 'Yarrowen';
  const summary = document.createElement('summary');
  summary.append(heading);
  const details = document.createElement('details');
  details.append(summary, list);

  const footer = document.querySelector('#footer > ul');
  const entry = document.createElement(footer ? 'li' : 'div');
  entry.className = 'module group notranslate';
  entry.append(details);
  (footer ?? document.body).append(entry);
  return list;
}
