import { getComponentContext, m } from './tessaline/index.ts';
import type { Child, ElementProps } from './tessaline/index.ts';

interface EditorState {
  area: HTMLTextAreaElement | null;
  /** How often the user has changed the text, and how many of these changes are dealt with. */
  edits: number;
  finishedEdits: number;
  /** What the page is drawn from, and the last of these records that the area follows. */
  record: object | null;
  shownRecord: object | null;
}

interface TextEditor {
  /** The text area belongs to the user. */
  isTyped: boolean;
  /** The text of each new record goes into the area, unless the user has typed there. */
  draw: (record: object, text: string, props: ElementProps) => Child;
  /** Hands the text on to be stored. If that succeeds, the next record's text replaces it. */
  submit: (store: (text: string) => Promise<void> | void) => Promise<void>;
  /** Gives up what was typed: the next record's text replaces it. */
  release: () => void;
  focus: () => void;
}

/**
 * Gives a component a text area for a stored text. New records arrive at any time, and what the user
 * is typing must outlive them.
 */
export function useTextEditor(): TextEditor {
  const store = getComponentContext()!.getStore<{ textEditor?: EditorState }>();
  const state = (store.textEditor ??= {
    area: null,
    edits: 0,
    finishedEdits: 0,
    record: null,
    shownRecord: null,
  });
  const isTyped = () => state.edits !== state.finishedEdits;

  return {
    isTyped: isTyped(),
    draw: (record, text, props) =>
      m('textarea', {
        class: 'editor',
        spellcheck: 'false',
        autocorrect: 'off',
        autocomplete: 'off',
        autocapitalize: 'off',
        ...props,
        oninput: () => state.edits++,
        onrender: (area: HTMLTextAreaElement) => {
          state.area = area;
          state.record = record;
          if (isTyped() || record === state.shownRecord) return;
          state.shownRecord = record;
          replaceText(area, text);
        },
      }),
    async submit(storeText) {
      const { edits, record } = state;
      await storeText(state.area!.value);
      state.finishedEdits = edits;
      state.shownRecord = record;
    },
    release() {
      state.finishedEdits = state.edits;
      state.shownRecord = state.record;
    },
    focus: () => state.area?.focus(),
  };
}

/** A new text takes long when it is large, and would move the caret to its end. */
function replaceText(area: HTMLTextAreaElement, text: string): void {
  if (area.value === text) return;
  const { selectionStart, selectionEnd, scrollLeft, scrollTop } = area;
  area.value = text;
  area.setSelectionRange(selectionStart, selectionEnd);
  area.scrollTo(scrollLeft, scrollTop);
}
