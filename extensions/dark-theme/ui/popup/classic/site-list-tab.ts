/*
 * Draws the tab with the list of sites and the toggle that says how the list is meant. The
 * settings hold two lists, and `enabledByDefault` picks the one that is shown and edited; the
 * toggle changes only this choice, not the lists. Edits from the text box pass through
 * `changeSites`, which checks them with `isSiteEntry` before anything is stored.
 */
import { isRegExp } from '../../../shared/url-patterns.ts';
import { ShortcutLink } from '../../controls/shortcut-link.ts';
import { TextList } from '../../controls/text-list.ts';
import { Toggle } from '../../controls/toggle.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { changeAtOnce } from '../actions.ts';

interface SiteListSettingsProps extends PageBodyProps {
  isFocused: boolean;
}

export function SiteListSettings(props: SiteListSettingsProps): Child {
  const { data, actions, isFocused } = props;
  const { refresh } = getComponentContext()!;
  const { enabledByDefault } = data.settings;
  // The list names the exceptions to the default: where sites are enabled by default it holds the
  // disabled ones, otherwise the enabled ones.
  const listName = enabledByDefault ? 'disabledFor' : 'enabledFor';
  const sites = data.settings[listName];

  function changeSites(newSites: string[]): void {
    // The first text that is not in the stored list counts as the edit. After a mere removal there
    // is none, so `edited` is undefined and the shorter list is stored.
    const edited = newSites.find((site) => !sites.includes(site));
    // A slip of the finger takes no entry away: the box shows it again.
    const isSlip = edited !== undefined && !isSiteEntry(edited);
    // The filter covers the other entries: the edit was tested above, but only that one.
    if (!isSlip) changeAtOnce(props, { [listName]: newSites.filter(isSiteEntry) });
    // Needed after a slip too: nothing was stored then, and only a new render puts `sites` back
    // into the box.
    refresh();
  }

  return m(
    'section',
    { class: 'site-list-settings' },
    m(Toggle, {
      class: 'site-list-settings__toggle',
      label: getLocalMessage('site_list'),
      checked: !enabledByDefault,
      labelOn: getLocalMessage('invert_listed_only'),
      labelOff: getLocalMessage('not_invert_listed'),
      // Checked means that only listed sites count, the opposite of `enabledByDefault`, hence the
      // negation here and in `checked`.
      onChange: (isListedOnly) => actions.changeSettings({ enabledByDefault: !isListedOnly }),
    }),
    m(TextList, {
      class: 'site-list-settings__text-list',
      label: getLocalMessage('site_list'),
      placeholder: 'example.com/path',
      values: sites,
      isFocused,
      onChange: changeSites,
    }),
    m(ShortcutLink, {
      class: 'site-list-settings__shortcut',
      commandName: 'addSite',
      shortcuts: data.shortcuts,
      textTemplate: (shortcut) =>
        shortcut
          ? `${getLocalMessage('add_site_to_list')}: ${shortcut}`
          : getLocalMessage('setup_add_site_hotkey'),
      onSetShortcut: (shortcut) => actions.setShortcut('addSite', shortcut),
    }),
  );
}

/** A host, perhaps with a path, or a regular expression between slashes. */
function isSiteEntry(text: string): boolean {
  // Outside regular expressions there may be no white space, no dot at the start and no two dots
  // in a row. 'example.com/path' passes, while '.com', 'a..b' and an empty text fail.
  return isRegExp(text) || /^(?!\.)(?!.*\.\.)\S+$/.test(text);
}
