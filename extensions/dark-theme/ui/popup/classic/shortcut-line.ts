/*
 * Draws a row with a link and a keyboard icon, reading the shortcut from `data.shortcuts` and
 * sending a new one out through `actions.setShortcut`.
 */
import { KeyboardIcon } from '../../controls/icons/keyboard-icon.ts';
import { ShortcutLink } from '../../controls/shortcut-link.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

interface ShortcutLineProps extends PageBodyProps {
  commandName: string;
}

/** A command's shortcut, which can be set here. */
export function ShortcutLine({ data, actions, commandName }: ShortcutLineProps): Child {
  // Holds the shortcut itself and is used only as a condition. A missing entry and an empty text
  // both count as not set, just as in `textTemplate`, where both give way to the invitation to
  // click.
  const isSet = data.shortcuts[commandName];
  return m(
    'div',
    {
      class: [
        'header__more-settings__shortcut-wrapper',
        { 'header__more-settings__shortcut-wrapper--set': isSet },
      ],
    },
    m(ShortcutLink, {
      class: ['header__more-settings__shortcut', { 'header__more-settings__shortcut--set': isSet }],
      commandName,
      shortcuts: data.shortcuts,
      textTemplate: (shortcut) => shortcut || getLocalMessage('click_to_set_shortcut'),
      onSetShortcut: (shortcut) => actions.setShortcut(commandName, shortcut),
    }),
    m(KeyboardIcon),
  );
}
