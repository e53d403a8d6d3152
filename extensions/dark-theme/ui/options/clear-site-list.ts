/*
 * Draws the button that empties the site lists. A click only opens a message box, and the lists
 * are cleared once that is confirmed.
 */
import { Button } from '../controls/button.ts';
import { ControlGroup } from '../controls/control-group.ts';
import { DeleteIcon } from '../controls/icons/delete-icon.ts';
import { useMessageBox } from '../controls/use-message-box.ts';
import type { PageBodyProps } from '../page-props.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

export function ClearSiteList({ actions }: PageBodyProps): Child {
  const { show, messageBox } = useMessageBox();
  const ask = () =>
    show({
      caption:
        'Are you sure you want to remove all your sites from the list? You cannot restore them later',
      // Both lists go in one change, so there is no moment with one emptied and the other still
      // full. Other settings aren't part of it.
      onOK: () => actions.changeSettings({ enabledFor: [], disabledFor: [] }),
    });
  return m(
    ControlGroup,
    {},
    m(
      ControlGroup.Control,
      {},
      m(
        Button,
        { class: 'clear-site-list-button', onclick: ask },
        m('span', { class: 'clear-site-list-button__icon' }, m(DeleteIcon)),
        'Clear site list',
      ),
      messageBox,
    ),
    m(ControlGroup.Description, {}, 'Remove all sites from the list'),
  );
}
