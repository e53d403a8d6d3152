/*
 * Asks the reader to tick items in a dialog and hands the answer back as a promise. The items
 * become rows with checkboxes, whose state is the only record of the choice until a button is
 * pressed; then the ticked ids are read, remembered if there is a storage key, and resolved with
 * the button's mode. Cancelling and dismissing both reject.
 */
import { createButton, createElement } from '../core/create-element.ts';
import { openDialog } from './dialog.ts';

export interface SelectionItem {
  id: string;
  label: string;
  /** Ticked unless this is false or another selection is remembered. */
  checked?: boolean;
  /**
   * Shown, but never ticked, and passed over by the button for all.
   */
  disabled?: boolean;
}

export interface SelectionModalResult {
  /** In the order of the items. */
  ids: string[];
  /**
   * Tells which button was pressed: "export" in an export dialog, "merge" or "overwrite" in an
   * import dialog.
   */
  mode: 'export' | 'merge' | 'overwrite';
}

interface ModeButton {
  text: string;
  role: string;
  /** None cancels. */
  result?: SelectionModalResult['mode'];
}

const BUTTONS: Record<'export' | 'import', ModeButton[]> = {
  export: [
    { text: '取消', role: 'cancel' },
    { text: '确认', role: 'confirm', result: 'export' },
  ],
  import: [
    { text: '取消导入', role: 'cancel' },
    { text: '数据合并', role: 'merge', result: 'merge' },
    { text: '数据覆盖', role: 'overwrite', result: 'overwrite' },
  ],
};

/**
 * A checklist. With a storage key it remembers what was ticked last. Rejects with "User cancelled",
 * and when a checklist is open already.
 */
export function createSelectionModal(
  title: string,
  items: SelectionItem[],
  mode: 'export' | 'import' = 'import',
  storageKey?: string,
): Promise<SelectionModalResult> {
  return new Promise((resolve, reject) => {
    // An empty list stands for "nothing remembered" as well as for "confirmed with nothing
    // ticked"; both lead back to the items' own defaults.
    const remembered = storageKey ? GM_getValue<string[]>(storageKey, []) : [];
    const rows = items.map((item) => createRow(item, isTicked(item, remembered)));
    const boxes = rows.map(({ box }) => box);
    const cancel = () => reject(new Error('User cancelled'));
    const confirm = (result: SelectionModalResult['mode']) => {
      // The boxes keep the order of the items, so the ids do too, whatever the order of ticking.
      const ids = boxes.filter((box) => box.checked).map((box) => box.value);
      if (storageKey) GM_setValue(storageKey, ids);
      resolve({ ids, mode: result });
    };

    const dialog = openDialog({
      overlayId: 'ao3-data-selection-overlay',
      modalId: 'ao3-data-selection-modal',
      title,
      header: [createElement('h3', {}, title), createSelectAll(boxes)],
      body: rows.map(({ row }) => row),
      buttons: BUTTONS[mode].map(({ text, role, result }) => ({
        text,
        role,
        press({ close }) {
          close();
          if (result) confirm(result);
          else cancel();
        },
      })),
      onDismiss: cancel,
    });
    // No dialog came up, so no button could ever settle the promise; without this the caller would
    // wait forever.
    if (!dialog) reject(new Error('已有模态框正在显示'));
  });
}

function isTicked({ id, checked, disabled }: SelectionItem, remembered: string[]): boolean {
  if (disabled) return false;
  // Once something is remembered, checked no longer counts: with ["a"] remembered, an item "b"
  // starts unticked even if its checked is true.
  return remembered.length > 0 ? remembered.includes(id) : checked !== false;
}

function createRow({ id, label, disabled = false }: SelectionItem, checked: boolean) {
  const box = createElement('input', { type: 'checkbox', value: id, checked, disabled });
  const text = createElement('span', { className: 'data-item-label' }, label);
  const row = createElement(
    'label',
    { className: 'data-selection-item' },
    box,
    createElement('span', { className: 'data-item-content' }, text),
  );
  row.classList.toggle('disabled', disabled);
  return { row, box };
}

/** The button that ticks every box, or none when all are ticked. */
export function createSelectAll(
  boxes: HTMLInputElement[],
  className = 'data-select-all-wrapper',
): HTMLButtonElement {
  // Taken once, so boxes have to be enabled or disabled before this call.
  const enabled = boxes.filter((box) => !box.disabled);
  const button = createButton({ className });
  const areAllTicked = () => enabled.every((box) => box.checked);
  const update = () => (button.textContent = areAllTicked() ? '取消全选' : '全选');
  for (const box of enabled) box.addEventListener('change', update);
  button.addEventListener('click', () => {
    // A mixed state counts as not all ticked: with two of three ticked, the first click ticks the
    // third and the next one clears all three.
    const isTicked = !areAllTicked();
    for (const box of enabled) box.checked = isTicked;
    // Setting checked from code raises no change event, so the button's text has to be brought up
    // to date here.
    update();
  });
  update();
  return button;
}
