// Runs in the page: a rich-text editor whose texts can have colours, and boxes in drawings between them.
import { Schema } from 'prosemirror-model';
import { EditorState } from 'prosemirror-state';
import { EditorView } from 'prosemirror-view';

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

/**
 * An empty document starts with a paragraph, as a drawing cannot be made without its text.
 */
const schema = new Schema({
  nodes: {
    doc: { content: '(paragraph | drawing)+' },
    paragraph: { content: 'text*', parseDOM: [{ tag: 'p' }], toDOM: () => ['p', 0] },
    drawing: {
      attrs: { text: {} },
      // The namespace before the tag name makes these real SVG elements, and the children take it
      // over. There is no parseDOM, so drawings come from addDrawing and not from parsed markup.
      toDOM: ({ attrs }) => [
        `${SVG_NAMESPACE} svg`,
        { width: '99', height: '50' },
        ['rect', { width: '99', height: '50', fill: 'white' }],
        ['text', { x: '9', y: '20' }, String(attrs.text)],
      ],
    },
    text: {},
  },
  marks: {
    ink: {
      attrs: { color: {} },
      parseDOM: [{ style: 'color', getAttrs: (color) => ({ color }) }],
      // The 0 marks where the marked text goes.
      toDOM: ({ attrs }) => ['span', { style: `color: ${String(attrs.color)}` }, 0],
    },
  },
});

/**
 * The element has to exist when the module loads, or the editor stays outside the document.
 */
const view = new EditorView(document.querySelector('#editor'), {
  state: EditorState.create({ schema }),
});

export function colorSelection(color: string): void {
  // With nothing selected both ends are equal and no text gets the mark.
  const { from, to } = view.state.selection;
  view.dispatch(view.state.tr.addMark(from, to, schema.mark('ink', { color })));
}

export function addDrawing(text: string): void {
  // Position 0 is before the first block, so the newest drawing comes first.
  view.dispatch(view.state.tr.insert(0, schema.node('drawing', { text })));
}

/** The markup that the page would save. */
export function getMarkup(): string {
  // Taken from the live elements and not from the editor's document, so foreign changes to them
  // show here too.
  return view.dom.innerHTML;
}
