import { createButton, createElement } from '../core/create-element.ts';
import { keepSaved, type SaveText } from './field-saving.ts';
import { pasteLinesAsList } from './list-paste.ts';

export type ValueControl = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/** A control within its group, which holds its label too and is what goes into the panel. */
export interface ControlGroup<Control extends HTMLElement> {
  group: HTMLElement;
  control: Control;
}

export type TextField = ControlGroup<HTMLInputElement>;

/** An entry of a select and of the menu that opens from it. */
export interface Choice {
  value: string;
  text: string;
  /** Shown, but not to be chosen. */
  isDisabled?: boolean;
  /** When given, the entry has a switch of its own in the menu, which shows this. */
  isEnabled?: boolean;
  /** The entry has a bin in the menu. */
  isDeletable?: boolean;
}

interface Labelled {
  id: string;
  label: string;
}

interface TextFieldOptions extends Labelled {
  placeholder?: string;
  value?: string;
  /** Says which keyboard phones show. */
  inputMode?: string;
}

/** These texts are keys, addresses, names and lists: nothing that a keyboard should improve. */
const AS_TYPED = {
  spellcheck: false,
  autocapitalize: 'none',
  autocomplete: 'off',
  autocorrect: false,
} as const;

export function createSelect({
  id,
  label,
  choices = [],
  isLabelFixed = false,
}: Labelled & {
  choices?: Choice[];
  /** The label stays on the border while no value is chosen. */
  isLabelFixed?: boolean;
}): ControlGroup<HTMLSelectElement> {
  const className = 'settings-control settings-select custom-styled-select';
  const control = createElement('select', { id, className });
  fillSelect(control, choices);
  const group = createGroup(control, createLabel(id, label));
  group.classList.add('settings-group-select');
  group.classList.toggle('static-label', isLabelFixed);
  return { group, control };
}

/** Replaces the entries; the first of them is then chosen. */
export function fillSelect(select: HTMLSelectElement, choices: Choice[]): void {
  select.replaceChildren(...choices.map(createOption));
  updateLabel(select);
}

function createOption({ value, text, isDisabled = false, isEnabled, isDeletable }: Choice) {
  const option = createElement('option', { value, text, disabled: isDisabled });
  if (isEnabled !== undefined) {
    option.dataset.toggleable = 'true';
    option.dataset.enabled = String(isEnabled);
  }
  if (isDeletable) option.dataset.deletable = 'true';
  return option;
}

/** A field of one line with its button. It is saved by the button, and whenever it is left. */
export function createTextField({
  save,
  buttonId = '',
  buttonText = '保存',
  isSecret = false,
  isList = false,
  isStandIn = false,
  ...options
}: TextFieldOptions & {
  save: SaveText;
  buttonId?: string;
  buttonText?: string;
  /** For keys: the site's scripts can read the panel, so a closed one holds none of them. */
  isSecret?: boolean;
  /** Holds several entries with commas between them. */
  isList?: boolean;
  /** Shown in place of a select, which comes back when the field is left, also without a change. */
  isStandIn?: boolean;
}): TextField {
  const control = createInput(options);
  if (isSecret) control.dataset.secret = '';
  if (isStandIn) control.dataset.standIn = '';
  if (isList) pasteLinesAsList(control);
  const className = 'settings-action-button-inline';
  const button = createButton({ id: buttonId, className }, buttonText);
  keepSaved(control, button, save);
  const group = createWrappedGroup(control, createLabel(options.id, options.label), button);
  return { group, control };
}

/** A field of one line without a button: it saves at its change event. */
export function createPlainField(options: TextFieldOptions): ControlGroup<HTMLInputElement> {
  const control = createInput(options);
  return { group: createWrappedGroup(control, createLabel(options.id, options.label)), control };
}

/** For long texts. It has no button: it saves at its change event. */
export function createTextArea({
  label,
  ...options
}: TextFieldOptions): ControlGroup<HTMLTextAreaElement> {
  const className = 'settings-control settings-input';
  const control = createElement('textarea', { className, ...AS_TYPED, ...options });
  updateLabel(control);
  return { group: createWrappedGroup(control, createLabel(options.id, label)), control };
}

/** Looks like a select, but opens a dialog or does something at once. */
export function createPseudoSelect({
  id,
  label,
  text,
}: Labelled & { text: string }): ControlGroup<HTMLButtonElement> {
  const className = 'settings-control settings-select pseudo-select';
  const control = createButton({ id, className }, text);
  const group = createGroup(control, createElement('span', { className: 'settings-label' }, label));
  group.classList.add('settings-group-select', 'static-label');
  return { group, control };
}

/** A press anywhere on the row switches. */
export function createSwitchRow({ id, label }: Labelled): ControlGroup<HTMLInputElement> {
  const control = createElement('input', { id, type: 'checkbox' });
  const group = createElement(
    'div',
    { className: 'settings-switch-group' },
    createLabel(id, label),
    createElement(
      'span',
      { className: 'settings-switch' },
      control,
      createElement('span', { className: 'slider' }),
    ),
  );
  return { group, control };
}

/** Buttons side by side, each of which acts at once. */
export function createActionRow(id: string, ...buttons: HTMLButtonElement[]): HTMLElement {
  return createElement('div', { id, className: 'data-sync-actions-container' }, ...buttons);
}

export function createActionButton(id: string, text = ''): HTMLButtonElement {
  return createButton({ id, className: 'data-sync-action-btn' }, text);
}

/**
 * A column of controls. Right in the panel's body it is hidden until its entry is chosen in the list of
 * further functions.
 */
export function createSection(id: string, ...groups: HTMLElement[]): HTMLElement {
  return createElement('div', { id, className: 'editable-section' }, ...groups);
}

export function setValue(control: ValueControl, value: string): void {
  control.value = value;
  updateLabel(control);
}

/** Moves the label onto the border while the control holds a value, and back into an empty one. */
export function updateLabel(control: ValueControl): void {
  const isPlaceholder =
    control instanceof HTMLSelectElement && control.selectedOptions[0]?.disabled === true;
  control.classList.toggle('has-value', control.value !== '' && !isPlaceholder);
}

function createInput({
  id,
  placeholder = '',
  value = '',
  inputMode = '',
}: TextFieldOptions): HTMLInputElement {
  const className = 'settings-control settings-input';
  const control = createElement('input', {
    ...AS_TYPED,
    type: 'text',
    enterKeyHint: 'done',
    className,
    id,
    placeholder,
    value,
    inputMode,
  });
  updateLabel(control);
  return control;
}

/** The styles move a label by the control that stands right before it. */
function createGroup(...children: HTMLElement[]): HTMLElement {
  return createElement('div', { className: 'settings-group' }, ...children);
}

function createWrappedGroup(...children: HTMLElement[]): HTMLElement {
  const group = createGroup(createElement('div', { className: 'input-wrapper' }, ...children));
  group.classList.add('static-label');
  return group;
}

function createLabel(id: string, text: string): HTMLLabelElement {
  return createElement('label', { htmlFor: id, className: 'settings-label' }, text);
}
