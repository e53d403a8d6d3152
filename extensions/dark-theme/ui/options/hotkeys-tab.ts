/*
 * Draws one row for each entry of commands: a link that shows and sets the shortcut, and a
 * description. The shortcuts come from the page's data, and a new one goes out through
 * actions.setShortcut under the row's commandName.
 */
import { ControlGroup } from '../controls/control-group.ts';
import { ShortcutLink } from '../controls/shortcut-link.ts';
import type { PageBodyProps } from '../page-props.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

const commands = [
  { commandName: 'toggle', description: 'Enable/disable the extension' },
  { commandName: 'addSite', description: 'Toggle the current website' },
];

export function HotkeysTab({ data, actions }: PageBodyProps): Child {
  return m(
    'div',
    { class: 'settings-tab' },
    ...commands.map(({ commandName, description }) =>
      m(
        ControlGroup,
        {},
        m(
          ControlGroup.Control,
          {},
          m(ShortcutLink, {
            class: 'hotkeys__control',
            commandName,
            shortcuts: data.shortcuts,
            // An empty shortcut would leave no text to click on, so the invitation to set one
            // stands in.
            textTemplate: (shortcut) => shortcut || getLocalMessage('click_to_set_shortcut'),
            onSetShortcut: (shortcut) => actions.setShortcut(commandName, shortcut),
          }),
        ),
        m(ControlGroup.Description, {}, description),
      ),
    ),
  );
}
