let typedField: EventTarget | null = null;

// Heard before any handler of the page, which may draw it again.
addEventListener('input', ({ target }) => (typedField = target), true);
addEventListener('change', () => (typedField = null), true);
addEventListener('blur', () => (typedField = null), true);

/** Whether the user has changed the field and is not done yet: then nothing else may change it. */
export function isBeingTyped(field: Element): boolean {
  return field === typedField && field === document.activeElement;
}
