/**
 * Writes markup as an XHTML 1.1 file, as books need it. Works hold all that HTML allows, so the file
 * is built anew, element by element: what XHTML lacks becomes its nearest relative, or its content.
 */
import { parseMarkup } from '../../core/markup.ts';

const XHTML = 'http://www.w3.org/1999/xhtml';
const XML = 'http://www.w3.org/XML/1998/namespace';

/** What may stand in an element. */
type Content =
  | 'text' // and inline elements
  | 'blocks'
  | 'both'
  | 'items'
  | 'definitions'
  | 'rows'
  | 'cells'
  | 'nothing';

/** The element that takes in what may not stand there itself. */
const WRAPPERS: Partial<Record<Content, string>> = {
  blocks: 'p',
  items: 'li',
  definitions: 'dd',
};

const INLINE_ELEMENTS = toSet(
  'a abbr acronym b big br cite code del dfn em i ins kbd q samp small span strong sub sup tt var',
);

const BLOCK_CONTENT: Record<string, Content> = {
  ...fromNames('address h1 h2 h3 h4 h5 h6 p pre', 'text'),
  blockquote: 'blocks',
  div: 'both',
  dl: 'definitions',
  hr: 'nothing',
  ...fromNames('ol ul', 'items'),
  table: 'rows',
};

/** Parts of lists and tables, and what may stand in them. */
const PART_CONTENT: Record<string, Content> = {
  ...fromNames('dd li td th', 'both'),
  dt: 'text',
  tr: 'cells',
};

const PARTS: Partial<Record<Content, Set<string>>> = {
  items: toSet('li'),
  definitions: toSet('dd dt'),
  rows: toSet('tr'),
  cells: toSet('td th'),
};

/** The schema wants at least one child in each. */
const NEVER_EMPTY = toSet('blockquote dl ol table tr ul');

const RELATIVES: Record<string, { name: string; style?: string }> = {
  u: { name: 'span', style: 'text-decoration: underline' },
  ...fromNames('s strike', { name: 'span', style: 'text-decoration: line-through' }),
  mark: { name: 'span', style: 'background-color: #ff9' },
  center: { name: 'div', style: 'text-align: center' },
  summary: { name: 'div', style: 'font-weight: bold' },
  ...fromNames('dir menu', { name: 'ul' }),
  ...fromNames(
    'article aside caption details dd dt fieldset figcaption figure footer header legend li main ' +
      'nav section td th',
    { name: 'div' },
  ),
};

/** A book may not load them from outside, so they become links. */
const MEDIA = toSet('audio embed iframe img object video');
const LEFT_OUT = toSet('button input noscript script select style template textarea');

const LINK_PROTOCOLS = toSet('http: https: mailto:');

// oxlint-disable-next-line no-control-regex -- these are what XML cannot hold
const INVALID_CHARACTERS = /[\0-\x08\x0B\x0C\x0E-\x1F\uFFFE\uFFFF]/g;

/** A place in the new file where nodes are written. */
interface Place {
  element: Element;
  content: Content;
  /** The open wrapper for what may not stand in the element itself. */
  wrapper?: Place;
  isInLink: boolean;
}

/** Gives the whole file. */
export function writeXHTML(title: string, body: string): string {
  return new XhtmlWriter(title).write(parseMarkup(body).content);
}

/** Drops what no XML file can hold. */
export function toXMLText(text: string): string {
  return text.toWellFormed().replace(INVALID_CHARACTERS, '');
}

class XhtmlWriter {
  readonly #file = createFile();
  readonly #ids = new Set<string>();
  readonly #innerLinks: Element[] = [];

  constructor(title: string) {
    const head = this.#append(this.#file.documentElement, 'head');
    this.#append(head, 'title').append(toXMLText(title));
    const link = this.#append(head, 'link');
    link.setAttribute('href', '../Styles/style.css');
    link.setAttribute('rel', 'stylesheet');
    link.setAttribute('type', 'text/css');
  }

  write(source: ParentNode & Node): string {
    const body = this.#append(this.#file.documentElement, 'body');
    this.#writeChildren(source, { element: body, content: 'blocks', isInLink: false });
    for (const link of this.#innerLinks) {
      if (!this.#ids.has(link.getAttribute('href')!.slice(1))) link.removeAttribute('href');
    }
    const markup = new XMLSerializer().serializeToString(this.#file);
    return `<?xml version="1.0" encoding="utf-8"?>\n${markup}`;
  }

  #append(parent: Element, name: string): Element {
    const element = this.#file.createElementNS(XHTML, name);
    parent.append(element);
    return element;
  }

  #writeChildren(source: Node, place: Place): void {
    for (const node of source.childNodes) {
      if (node instanceof Text) this.#writeText(node.data, place);
      else if (node instanceof HTMLElement) this.#writeElement(node, place);
    }
  }

  #writeText(data: string, place: Place): void {
    const text = toXMLText(data);
    if (holdsText(place.content)) place.element.append(text);
    else if (text.trim() || place.wrapper) this.#wrap(place)?.element.append(text);
  }

  #writeElement(source: HTMLElement, place: Place): void {
    const { localName } = source;
    if (LEFT_OUT.has(localName)) return;
    if (MEDIA.has(localName)) this.#writeMedia(source, place);
    else if (localName === 'ruby') this.#writeRuby(source, place);
    else if (localName === 'table') this.#writeTable(source as HTMLTableElement, place);
    else if (PARTS[place.content]?.has(localName)) {
      place.wrapper = undefined;
      this.#copy(source, localName, PART_CONTENT[localName]!, place);
    } else this.#writeAsKnown(source, place);
  }

  #writeAsKnown(source: HTMLElement, place: Place): void {
    const { name, style } = RELATIVES[source.localName] ?? { name: source.localName };
    if (style) source.style.cssText += `;${style}`;
    if (INLINE_ELEMENTS.has(name)) this.#writeInline(source, name, place);
    else if (name in BLOCK_CONTENT) this.#writeBlock(source, name, place);
    else this.#writeChildren(source, place);
  }

  #writeInline(source: HTMLElement, name: string, place: Place): void {
    // Translated parts of the page are spans, whatever they hold.
    if (name === 'span' && place.content !== 'text' && holdsBlocks(source)) {
      return this.#writeBlock(source, 'div', place);
    }
    const isNestedLink = name === 'a' && place.isInLink;
    const content = name === 'br' ? 'nothing' : 'text';
    const target = holdsText(place.content) ? place : this.#wrap(place);
    if (target) this.#copy(source, isNestedLink ? 'span' : name, content, target);
  }

  #writeBlock(source: HTMLElement, name: string, place: Place): void {
    if (place.content === 'both' || place.content === 'blocks') {
      place.wrapper = undefined;
      this.#copy(source, name, BLOCK_CONTENT[name]!, place);
    } else if (place.content === 'text') {
      if (name === 'hr') return void this.#append(place.element, 'br');
      source.style.display = 'block';
      this.#copy(source, 'span', 'text', place);
    } else {
      const wrapper = this.#wrap(place);
      if (wrapper) this.#writeBlock(source, name, wrapper);
    }
  }

  /** Gives the place for what may not stand in this one itself; none between rows and cells. */
  #wrap(place: Place): Place | undefined {
    const name = WRAPPERS[place.content];
    if (!name) return undefined;
    place.wrapper ??= {
      element: this.#append(place.element, name),
      content: name === 'p' ? 'text' : 'both',
      isInLink: place.isInLink,
    };
    return place.wrapper;
  }

  #copy(source: HTMLElement, name: string, content: Content, place: Place): void {
    const element = this.#append(place.element, name);
    // Most attributes may not stand at a line break, and none is missed there.
    if (name !== 'br') this.#copyAttributes(source, element);
    const isInLink = place.isInLink || name === 'a';
    if (content !== 'nothing') this.#writeChildren(source, { element, content, isInLink });
    if (NEVER_EMPTY.has(name) && !element.hasChildNodes()) element.remove();
  }

  #copyAttributes(source: HTMLElement, element: Element): void {
    const { className, title, lang } = source;
    if (className) element.setAttribute('class', toXMLText(className));
    if (title) element.setAttribute('title', toXMLText(title));
    if (/^[a-z]{2,3}(-[a-z\d]{2,8})*$/i.test(lang)) element.setAttributeNS(XML, 'xml:lang', lang);
    if (source instanceof HTMLOListElement && source.start !== 1) {
      source.style.counterReset = `list-item ${source.start - 1}`;
    }
    // An alignment that is none leaves the style as it is.
    if (source.hasAttribute('align')) source.style.textAlign ||= source.getAttribute('align')!;
    const style = source.hasAttribute('style') && getOwnStyle(source);
    if (style) element.setAttribute('style', style);
    if (source.dir) element.setAttribute('dir', source.matches(':dir(rtl)') ? 'rtl' : 'ltr');
    if (element.localName === 'table' && /^\d+$/.test(source.getAttribute('border') ?? '')) {
      element.setAttribute('border', source.getAttribute('border')!);
    }
    if (source instanceof HTMLTableCellElement && /^t[dh]$/.test(element.localName)) {
      if (source.colSpan > 1) element.setAttribute('colspan', String(source.colSpan));
      if (source.rowSpan > 1) element.setAttribute('rowspan', String(source.rowSpan));
    }
    this.#copyId(source.id || source.getAttribute('name'), element);
    if (element.localName === 'a') this.#setAddress(element, source.getAttribute('href'));
  }

  #copyId(name: string | null, element: Element): void {
    const id = name && toId(name);
    // A translation brings its source's anchors once more.
    if (!id || this.#ids.has(id)) return;
    this.#ids.add(id);
    element.id = id;
  }

  #setAddress(link: Element, address: string | null): void {
    if (address?.startsWith('#')) {
      link.setAttribute('href', `#${toId(decode(address.slice(1)))}`);
      this.#innerLinks.push(link);
      return;
    }
    const url = address && URL.parse(address);
    if (url && LINK_PROTOCOLS.has(url.protocol)) link.setAttribute('href', toStrictAddress(url));
    // Within the book.
    else if (address && /^chapter\d+\.xhtml$/.test(address)) link.setAttribute('href', address);
  }

  #writeMedia(source: HTMLElement, place: Place): void {
    const link = document.createElement('a');
    const address =
      source.getAttribute('src') ??
      source.getAttribute('data') ??
      source.querySelector('source')?.getAttribute('src');
    const description = source.getAttribute('alt') || source.title || source.textContent.trim();
    link.append(description || address || '');
    if (address) link.setAttribute('href', address);
    if (link.textContent) this.#writeElement(link, place);
  }

  /** The reading follows its text in brackets, which not every work brings along. */
  #writeRuby(source: HTMLElement, place: Place): void {
    for (const bracket of source.querySelectorAll('rp')) bracket.remove();
    for (const reading of source.querySelectorAll('rt')) {
      reading.prepend('(');
      reading.append(')');
    }
    this.#writeChildren(source, place);
  }

  /** Its rows alone: groups of rows would have to come in another order than in HTML. */
  #writeTable(source: HTMLTableElement, place: Place): void {
    const { caption } = source;
    const rows = [...source.rows];
    source.replaceChildren(...rows);
    if (caption) this.#writeElement(caption, place);
    this.#writeBlock(source, 'table', place);
  }
}

function createFile(): XMLDocument {
  const { implementation } = document;
  const type = implementation.createDocumentType(
    'html',
    '-//W3C//DTD XHTML 1.1//EN',
    'http://www.w3.org/TR/xhtml11/DTD/xhtml11.dtd',
  );
  return implementation.createDocument(XHTML, 'html', type);
}

function holdsText(content: Content): boolean {
  return content === 'text' || content === 'both';
}

function holdsBlocks(element: Element): boolean {
  return Array.from(element.querySelectorAll('*'), ({ localName }) => localName).some(
    (name) => (RELATIVES[name]?.name ?? name) in BLOCK_CONTENT,
  );
}

/** Without what a book may not load from outside, and without the marks of other extensions. */
function getOwnStyle({ style }: HTMLElement): string {
  for (const name of Array.from(style)) {
    if (name.startsWith('--') || style.getPropertyValue(name).includes('url(')) {
      style.removeProperty(name);
    }
  }
  return style.cssText;
}

/** Encodes what browsers let pass and the standard forbids; blanks are left in mail addresses only. */
function toStrictAddress({ href }: URL): string {
  return href
    .replaceAll(' ', '')
    .replace(/[[\]{}|^`<>"\\]|%(?![\da-f]{2})|(?<=#.*)#/gi, encodeURIComponent);
}

/** Anchors of HTML can have any name. Those in books stay apart: "注①" is another than "注②". */
function toId(name: string): string {
  const id = name.replace(/[^\w.-]/gu, (character) => `_${character.codePointAt(0)!.toString(16)}`);
  return id.replace(/^(?![a-z_])/i, '_');
}

function decode(fragment: string): string {
  try {
    return decodeURIComponent(fragment);
  } catch {
    return fragment;
  }
}

function toSet(names: string): Set<string> {
  return new Set(names.split(' '));
}

function fromNames<Value>(names: string, value: Value): Record<string, Value> {
  return Object.fromEntries(names.split(' ').map((name) => [name, value]));
}
