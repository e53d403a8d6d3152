// Runs in the page: styles it at random and goes on changing the styles, the same way for the same seed.

const classes = ['a', 'b', 'c', 'd', 'e'];
const variables = ['--v0', '--v1', '--v2', '--v3'];
const colorProperties = ['color', 'background-color', 'border-color'] as const;
/**
 * Start values come from the index, so `--v2` is #22aa22. The variables have a value on :root
 * before a random rule sets one.
 */
const baseCSS = `* { border: 1px solid #888888 }
  body { color: #101010 }
  :root { ${variables.map((name, i) => `${name}: #${i}${i}aa${i}${i};`).join(' ')} }`;

/**
 * Shared by every draw, so the result of a seed depends on the number and order of the draws. One
 * more draw anywhere changes what follows it.
 */
let state = 0;
/**
 * The adopted sheets, oldest first, kept here so that a later change can rewrite the first of them
 * in place.
 */
let adoptedSheets: CSSStyleSheet[] = [];

/** From 0 up to, not including, `limit`. */
function draw(limit: number): number {
  // `| 0` keeps the state a 32-bit integer. Without it the sum would outgrow the range in which
  // numbers are exact.
  state = (state + 0x6d2b79f5) | 0;
  let mixed = Math.imul(state ^ (state >>> 15), state | 1);
  mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
  // `>>> 0` makes the signed result non-negative. A negative one would leave a negative remainder,
  // which is no index. With a limit of 0 the result is NaN.
  return ((mixed ^ (mixed >>> 14)) >>> 0) % limit;
}

/**
 * Needs at least one item: for an empty list the index is NaN and the result undefined, which the
 * `!` hides from the compiler. play() therefore adds elements and a random style before it makes
 * changes.
 */
const pick = <Item>(items: ArrayLike<Item>): Item => items[draw(items.length)]!;

function drawColor(): string {
  return `#${Array.from({ length: 6 }, () => draw(16).toString(16)).join('')}`;
}

function drawDeclaration(): string {
  // Drawn before the branches, also where the declaration does not use it. Moving it into them
  // would change the sequence of draws for a seed.
  const value = draw(3) === 0 ? `var(${pick(variables)})` : drawColor();
  if (draw(4) === 0) return `${pick(variables)}: ${drawColor()};`;
  if (draw(9) === 0) return `height: ${draw(9)}px;`;
  // The size has to follow the shorthand, which would reset it. If the value is a variable, the
  // browser cannot split the shorthand yet, and the replaced size makes it list the other parts
  // with empty values.
  if (draw(6) === 0) return `background: ${value}; background-size: ${draw(9)}px;`;
  return `${pick(colorProperties)}: ${value}${draw(8) === 0 ? ' !important' : ''};`;
}

function drawRule(depth = 0): string {
  // One or two classes. With a single class the separator is still drawn but joins nothing.
  const selector = Array.from({ length: 1 + draw(2) }, () => `.${pick(classes)}`).join(
    pick([' ', '', ', ']),
  );
  const declarations = Array.from({ length: 1 + draw(3) }, drawDeclaration).join(' ');
  // A rule at depth 0 or 1 may hold another and one at depth 2 may not, so there are at most three
  // levels.
  const nested = depth < 2 && draw(4) === 0 ? drawRule(depth + 1) : '';
  const rule = `${selector} { ${declarations} ${nested} }`;
  // The order of layers follows their first appearance, so moving or removing a sheet can turn it
  // round. Normal declarations in a layer also lose to those of the base style, which has none.
  const group = pick(['', '', '', '@media screen', '@media print', '@layer one', '@layer two']);
  return group ? `${group} { ${rule} }` : rule;
}

function drawSheet(): string {
  // The arrow function matters: passed directly, drawRule would get the undefined item as its
  // depth, and were the index passed first, the depth would vary.
  return Array.from({ length: 1 + draw(6) }, () => drawRule()).join('\n');
}

function drawShorthand(): Partial<CSSStyleDeclaration> {
  const value = draw(2) === 0 ? `var(${pick(variables)})` : drawColor();
  // The whole list is built before one entry is picked, so its two drawColor calls happen each
  // time. In an entry the shorthand comes first, because Object.assign sets the keys in order and
  // the longhand has to survive.
  return pick([
    { background: value },
    { background: drawColor(), backgroundSize: 'cover' },
    { border: `1px solid ${value}` },
    { border: `1px solid ${drawColor()}`, borderBottomColor: value },
    { borderColor: value },
  ]);
}

/**
 * Queried anew for each change, since styles are added and moved. The base style has another class
 * and so stays as it is.
 */
const getStyles = () => document.querySelectorAll<HTMLStyleElement>('style.random');

function addStyle(className: string, css: string): void {
  const style = document.createElement('style');
  style.className = className;
  // Matches the 'nonce-own' of the stricter policy in the test. It has to be set before the
  // element enters the document, or that policy would block the style.
  style.nonce = 'own';
  style.textContent = css;
  document.head.append(style);
}

const addRandomStyle = (): void => addStyle('random', drawSheet());

/**
 * One of these is picked per step. Their order belongs to the meaning of a seed: a new entry
 * changes which one a draw selects.
 */
const changes: Array<() => void> = [
  addRandomStyle,
  () => (pick(getStyles()).textContent = drawSheet()),
  () => {
    const { sheet } = pick(getStyles());
    sheet!.insertRule(drawRule(), pick([0, sheet!.cssRules.length]));
  },
  () => {
    const { sheet } = pick(getStyles());
    // An emptied sheet stays in the document, and deleteRule would throw on it.
    if (sheet!.cssRules.length > 0) sheet!.deleteRule(draw(sheet!.cssRules.length));
  },
  () => document.head.append(pick(getStyles())),
  () => {
    const { sheet } = pick(getStyles());
    sheet!.disabled = !sheet!.disabled;
  },
  () => {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(drawSheet());
    // Keeps the last two: [A, B] and a new C become [B, C].
    adoptedSheets = [...adoptedSheets, sheet].slice(-2);
    document.adoptedStyleSheets = adoptedSheets;
  },
  () => adoptedSheets[0]?.replaceSync(drawSheet()),
  () => pick(getElements()).style.setProperty(pick(colorProperties), drawColor()),
  () => pick(getElements()).style.setProperty(pick(variables), drawColor()),
  () => pick(getElements()).removeAttribute('style'),
  () => {
    // A script can hide these values, and then nobody sees that one was important.
    const text = (drawDeclaration() + drawDeclaration()).replaceAll(' !important', '');
    // Replaces the whole attribute, so what earlier changes set on this element goes too.
    pick(getElements()).setAttribute('style', text);
  },
  () => Object.assign(pick(getElements()).style, { color: drawColor() }, drawShorthand()),
  () => pick(getElements()).style.setProperty(pick(colorProperties), drawColor(), 'important'),
  () => pick(getElements()).style.removeProperty('border-top-color'),
  () => {
    // The clone is shallow and keeps the classes, so the same rules match it in its new place. It
    // may also be a copy of main itself.
    const copy = pick(getElements()).cloneNode() as HTMLElement;
    copy.textContent = 'text';
    copy.removeAttribute('style');
    pick(getElements()).append(copy);
  },
  () => pick(getElements()).classList.toggle(pick(classes)),
];

/**
 * Declared below the changes that use it, which works because they run only once play() calls
 * them.
 */
const getElements = () => document.querySelectorAll<HTMLElement>('main, main *');

/** Timers of a page in the background take a second each. */
function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.addEventListener('message', () => resolve());
    // A port that is listened to with addEventListener delivers nothing before it is started.
    port1.start();
    port2.postMessage(null);
  });
}

export async function play(seed: number): Promise<void> {
  // The seed, the sheets and the elements are all reset, so a run does not depend on the one
  // before it in the same page.
  state = seed;
  adoptedSheets = [];
  document.adoptedStyleSheets = [];
  document.querySelectorAll('style.base, style.random, main').forEach((old) => old.remove());
  const main = document.createElement('main');
  for (let i = 0; i < 12; i++) {
    const element = document.createElement('div');
    element.className = `${pick(classes)} ${pick(classes)}`;
    // Thin elements without any are drawn lines.
    element.textContent = 'text';
    // The parent is main or a div made earlier, so the twelve form a random tree. In the first
    // round main is the sole choice.
    pick([main, ...main.querySelectorAll('div')]).append(element);
  }
  addStyle('base', baseCSS);
  document.body.append(main);
  addRandomStyle();
  for (let i = 0; i < 25; i++) {
    pick(changes)();
    // About one change in three is followed by a new task. The others share a task with the next
    // change, so observers also meet several changes at once.
    if (draw(3) === 0) await nextTask();
  }
}

/**
 * Text, background and border of each element. Firefox mistakes the top border's colour where a style has
 * lost it and kept the others of a shorthand with a variable: it shows theirs in place of the next rule's.
 */
export function readColors(): string[][] {
  return Array.from(getElements(), (element) => {
    const { color, backgroundColor, borderBottomColor } = getComputedStyle(element);
    return [color, backgroundColor, borderBottomColor];
  });
}

/** Where the browser hides a value, the theme knows only what it showed at the style's last change. */
export function changeHidingStyles(): void {
  for (const { style } of getElements()) {
    // An empty value shows up in the text as `: ;`. Switching `top` on and off changes the style
    // attribute but moves nothing, as the elements are not positioned; it gives the theme a fresh
    // change at which to read the colours.
    if (style.cssText.includes(': ;')) style.top = style.top ? '' : '0px';
  }
}
