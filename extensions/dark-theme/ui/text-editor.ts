import type { Draft } from './drafts.ts';
import { replaceText } from './replace-text.ts';
import { getComponentContext, m } from './tessaline/index.ts';
import type { Child, ElementProps } from './tessaline/index.ts';

interface EditorState {
  area: HTMLTextAreaElement | null;
  /** What the page is drawn from. */
  record: object | null;
  /** A record whose text has been replaced or given up since; the next one follows. */
  outdatedRecord: object | null;
}

interface TextEditor {
  /** Shows the draft, and says so, or else the text that the record brings. */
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
export function useTextEditor(draft: Draft): TextEditor {
  const context = getComponentContext()!;
  const store = context.getStore<{ textEditor?: EditorState }>();
  const state = (store.textEditor ??= { area: null, record: null, outdatedRecord: null });

  return {
    draw: (record, text, props) => [
      m('textarea', {
        class: 'editor',
        spellcheck: 'false',
        autocorrect: 'off',
        autocomplete: 'off',
        autocapitalize: 'off',
        ...props,
        oninput: ({ currentTarget }: Event & { currentTarget: HTMLTextAreaElement }) => {
          if (currentTarget.value === text) draft.drop();
          else draft.keep(currentTarget.value);
          context.refresh();
        },
        onrender: (area: HTMLTextAreaElement) => {
          state.area = area;
          state.record = record;
          const isOutdated = record === state.outdatedRecord;
          if (draft.text !== null || !isOutdated) replaceText(area, draft.text ?? text);
        },
      }),
      (draft.text ?? text) === text
        ? null
        : m('span', { class: 'draft-note' }, 'Draft, not applied'),
    ],
    async submit(storeText) {
      const { record } = state;
      const { value } = state.area!;
      await storeText(value);
      // The user may have typed on.
      if (draft.text === value) draft.drop();
      state.outdatedRecord = record;
    },
    release() {
      draft.drop();
      state.outdatedRecord = state.record;
    },
    focus: () => state.area?.focus(),
  };
}
