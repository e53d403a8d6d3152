import { pressByKey } from '../../controls/key-presses.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

interface Group {
  id: string;
  label: string;
  content: Child;
}

/** Exactly one of its groups is open. */
export function CollapsiblePanel({ groups }: { groups: Group[] }): Child {
  const context = getComponentContext()!;
  const store = context.getStore({ activeGroup: groups[0]!.id });
  const activeIndex = groups.findIndex(({ id }) => id === store.activeGroup);

  function expand({ id }: Group): void {
    store.activeGroup = id;
    context.refresh();
  }

  return m(
    'div',
    { class: 'collapsible-panel' },
    ...groups.map((group, index) =>
      m(
        'div',
        {
          class: [
            'collapsible-panel__group',
            {
              'collapsible-panel__group--collapsed': index !== activeIndex,
              'collapsible-panel__group--collapse-top': index < activeIndex,
              'collapsible-panel__group--collapse-bottom': index > activeIndex,
            },
          ],
        },
        m('div', { class: 'collapsible-panel__group__content' }, group.content),
        m(
          'span',
          {
            'class': 'collapsible-panel__group__expand-button',
            'role': 'button',
            'tabindex': 0,
            'aria-expanded': String(index === activeIndex),
            'onclick': () => expand(group),
            'onkeydown': pressByKey,
          },
          group.label,
        ),
      ),
    ),
  );
}
