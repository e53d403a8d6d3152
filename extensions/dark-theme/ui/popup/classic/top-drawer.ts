/*
 * Gives the drawers under the header their common frame. The caller's settings come first, then
 * the shortcut row with its description and, while `isAnniversary` holds, a block with a donation
 * link. `drawDescription` is exported so that descriptions among the settings look like the ones
 * added here.
 */
import type { PageBodyProps } from '../../page-props.ts';
import { getLocalMessage } from '../../services/local-message.ts';
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { DonateLink, isAnniversary } from './anniversary.ts';
import { Drawer } from './drawer.ts';
import { ShortcutLine } from './shortcut-line.ts';

export interface TopDrawerProps extends PageBodyProps {
  isExpanded: boolean;
  onClose: () => void;
}

interface TopDrawerContents extends TopDrawerProps {
  class: string;
  title: string;
  /**
   * Key of the command in `data.shortcuts`, for example 'addSite'.
   */
  commandName: string;
  shortcutDescription: string;
}

/** Comes from under the header. The settings that it holds end with a command's shortcut. */
export function TopDrawer(props: TopDrawerContents, ...settings: Child[]): Child {
  // All props are spread into `Drawer`, which is how `class`, `title`, `isExpanded` and `onClose`
  // get there. `block` stands after the spread, so none of them can replace it.
  const { data, commandName, shortcutDescription } = props;
  return m(
    Drawer,
    { ...props, block: 'header__more-settings' },
    ...settings,
    m(ShortcutLine, { ...props, commandName }),
    drawDescription(shortcutDescription),
    isAnniversary(data)
      ? m(
          'div',
          { class: 'header__more-settings__donate' },
          m(DonateLink),
          drawDescription(getLocalMessage('support_out_work')),
        )
      : null,
  );
}

export function drawDescription(text: string): Child {
  return m('p', { class: 'header__more-settings__description' }, text);
}
