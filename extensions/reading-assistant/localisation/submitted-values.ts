/**
 * The site acts on the text of the button that was pressed. So its buttons show Chinese and still
 * send what the site gave them.
 */
const siteTexts = new WeakMap<EventTarget, { shown: string; sent: string }>();

export function showOnButton(button: HTMLInputElement, text: string): void {
  // Adding the same listener again does nothing.
  document.addEventListener('formdata', restoreSiteTexts);
  siteTexts.set(button, { shown: text, sent: button.value });
  button.value = text;
}

function restoreSiteTexts({ target, formData }: FormDataEvent): void {
  for (const button of (target as HTMLFormElement).elements) {
    const texts = siteTexts.get(button);
    if (!texts || !(button instanceof HTMLInputElement)) continue;
    if (formData.get(button.name) === texts.shown) formData.set(button.name, texts.sent);
  }
}
