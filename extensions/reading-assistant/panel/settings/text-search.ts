import { createButton, createElement } from '../../core/create-element.ts';
import { createIcon, type IconName } from '../../core/icons.ts';

/** Shows a text, marks what is searched in it and leads from match to match. */
export class TextSearch {
  readonly controls: HTMLElement[];
  readonly #body: HTMLElement;
  readonly #count = createElement('span', { id: 'gv-search-info' });
  readonly #arrows = [
    this.#createArrow('gv-btn-prev', '上一项', 'arrowUp', -1),
    this.#createArrow('gv-btn-next', '下一项', 'arrowDown', 1),
  ];
  /** None until it has arrived. */
  #text: string | undefined;
  #matches: HTMLElement[] = [];
  #current = 0;

  constructor(body: HTMLElement) {
    this.#body = body;
    this.controls = [this.#count, ...this.#arrows];
    this.#showCurrent();
  }

  show(text: string): void {
    this.#text = text;
    this.search('');
  }

  /** Finds the term as it stands, in whatever case. An empty one finds nothing. */
  search(term: string): void {
    if (this.#text === undefined) return;
    const literally = term.replace(/[\\^$.*+?()[\]{}|]/g, String.raw`\$&`);
    // The group keeps the matches, between the texts around them.
    const pieces = term ? this.#text.split(new RegExp(`(${literally})`, 'gi')) : [this.#text];
    const nodes = pieces.map((piece, index) =>
      index % 2 ? createElement('mark', { className: 'ao3-search-highlight' }, piece) : piece,
    );
    this.#matches = nodes.filter((node) => typeof node !== 'string');
    this.#current = 0;
    // Spread over arguments, the pieces of a long text could be too many.
    const content = document.createDocumentFragment();
    for (const node of nodes) content.append(node);
    this.#body.replaceChildren(content);
    this.#showCurrent();
  }

  #createArrow(id: string, title: string, icon: IconName, step: number): HTMLButtonElement {
    const button = createButton({ id, className: 'ao3-icon-btn', title }, createIcon(icon));
    button.addEventListener('click', () => {
      const { length } = this.#matches;
      this.#matches[this.#current]?.classList.remove('active');
      this.#current = (this.#current + step + length) % length;
      this.#showCurrent();
    });
    return button;
  }

  #showCurrent(): void {
    const { length } = this.#matches;
    const match = this.#matches[this.#current];
    match?.classList.add('active');
    match?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    this.#count.textContent = `第 ${match ? this.#current + 1 : 0} 项，共 ${length} 项`;
    for (const arrow of this.#arrows) arrow.disabled = length === 0;
  }
}
