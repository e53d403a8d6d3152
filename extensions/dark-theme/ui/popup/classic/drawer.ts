import { getControlId } from '../../controls/control-id.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { CloseButton } from '../close-button.ts';

interface DrawerProps {
  /** Names the drawer's element and, with endings, its parts. */
  block: string;
  class?: string;
  title: Child;
  isExpanded: boolean;
  /** It came by itself, so it leaves the focus where it is. */
  isUnasked?: boolean;
  onClose: () => void;
}

/** Lies over the popup while it is open. */
export function Drawer(props: DrawerProps, ...content: Child[]): Child {
  const { block, title, isExpanded, isUnasked, onClose } = props;
  const context = getComponentContext()!;
  const store = context.getStore<{ opener?: Element | null }>();
  const titleId = getControlId(context);
  const previous = context.prev?.props as DrawerProps | undefined;
  const wasExpanded = previous?.isExpanded ?? false;

  context.onRender((node) => {
    const root = node as Element;
    if (isExpanded && !wasExpanded && !isUnasked) {
      store.opener = document.activeElement;
      // It has no height yet, and would scroll what it holds.
      root.querySelector<HTMLElement>('.close-button')!.focus({ preventScroll: true });
    } else if (wasExpanded && !isExpanded && root.contains(document.activeElement)) {
      if (store.opener instanceof HTMLElement) store.opener.focus();
    }
  });

  return m(
    'div',
    {
      'class': [block, props.class, { [`${block}--expanded`]: isExpanded }],
      'role': 'dialog',
      'aria-labelledby': titleId,
      'inert': !isExpanded,
    },
    m(
      'div',
      { class: `${block}__top` },
      m('span', { class: `${block}__title`, id: titleId }, title),
      m(CloseButton, { class: `${block}__close`, onClick: onClose }),
    ),
    ...content,
  );
}
