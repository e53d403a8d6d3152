/*
 * Draws a stack of titled groups and opens the one whose button is pressed. The id of the open
 * group lives in the component's store; a press changes it, redraws and then moves the focus into
 * the opened group. All contents are drawn on each render, and classes alone mark which are
 * collapsed.
 */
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
  // The first group starts open, so the list must hold at least one.
  const store = context.getStore({ activeGroup: groups[0]!.id });
  // With three groups and the second open, the index is 1: group 0 collapses to the top and group
  // 2 to the bottom.
  const activeIndex = groups.findIndex(({ id }) => id === store.activeGroup);

  /** The button goes, and the focus with it: the keys go on within the group. */
  function expand({ id }: Group, button: Element): void {
    store.activeGroup = id;
    context.refresh();
    // The element before the button is the group's content. Its tabindex of -1 lets a script focus
    // it without adding a Tab stop.
    (button.previousElementSibling as HTMLElement).focus();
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
        m(
          'div',
          {
            'class': 'collapsible-panel__group__content',
            'role': 'group',
            'tabindex': -1,
            'aria-label': group.label,
          },
          group.content,
        ),
        m(
          'span',
          {
            'class': 'collapsible-panel__group__expand-button',
            'role': 'button',
            'tabindex': 0,
            'aria-expanded': String(index === activeIndex),
            'onclick': ({ currentTarget }: Event & { currentTarget: Element }) =>
              expand(group, currentTarget),
            'onkeydown': pressByKey,
          },
          group.label,
        ),
      ),
    ),
  );
}
