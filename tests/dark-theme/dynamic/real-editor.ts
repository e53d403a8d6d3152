// Runs in the page: a rich-text editor whose texts can have colours.
import { Schema } from 'prosemirror-model';
import { EditorState } from 'prosemirror-state';
import { EditorView } from 'prosemirror-view';

const schema = new Schema({
  nodes: {
    doc: { content: 'paragraph+' },
    paragraph: { content: 'text*', parseDOM: [{ tag: 'p' }], toDOM: () => ['p', 0] },
    text: {},
  },
  marks: {
    ink: {
      attrs: { color: {} },
      parseDOM: [{ style: 'color', getAttrs: (color) => ({ color }) }],
      toDOM: ({ attrs }) => ['span', { style: `color: ${String(attrs.color)}` }, 0],
    },
  },
});

const view = new EditorView(document.querySelector('#editor'), {
  state: EditorState.create({ schema }),
});

export function colorSelection(color: string): void {
  const { from, to } = view.state.selection;
  view.dispatch(view.state.tr.addMark(from, to, schema.mark('ink', { color })));
}

/** The markup that the page would save. */
export function getMarkup(): string {
  return view.dom.innerHTML;
}
