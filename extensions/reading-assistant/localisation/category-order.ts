/*
 * Puts the checkboxes of known categories into a fixed order in the lists of options that it
 * finds, and marks each container so that a second call passes it over.
 */
import { isLocalised } from './localised-mark.ts';

const ORDER = ['F/F', 'F/M', 'Gen', 'M/M', 'Multi', 'Other'];

/** Sorts the categories to choose from; those that the site may add stay in front. */
export function reorderCategoryCheckboxes(): void {
  const containers = document.querySelectorAll<HTMLElement>(
    '[id$="_category_tagnames_checkboxes"]',
  );
  for (const container of containers) {
    const list = container.querySelector('ul.options');
    if (!list || container.dataset.reordered || isLocalised(container)) continue;
    const boxes = [...list.querySelectorAll<HTMLInputElement>('li input[type="checkbox"]')];
    const items = ORDER.map((name) => boxes.find(({ value }) => value === name)?.closest('li'));
    // Appending moves items that are already in the list, so the known ones end up last, in this
    // order; names without a box drop out.
    list.append(...items.filter((item) => item != null));
    container.dataset.reordered = 'true';
  }
}
