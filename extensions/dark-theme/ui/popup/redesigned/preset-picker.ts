/*
 * Lists the themes that the active tab's site can use: the common one, the saved presets, a new
 * preset and one for this site alone. The current choice is worked out from the settings and the
 * tab's address, and a new choice goes back as a settings change through changeAtOnce. Presets
 * other than the selected one carry a remove button, which asks for confirmation before it takes
 * the preset out of the settings.
 */
import { getURLHostOrProtocol } from '../../../shared/page-eligibility.ts';
import type { PresetRecord } from '../../../shared/settings.ts';
import { DropDown } from '../../controls/drop-down.ts';
import type { DropDownOption } from '../../controls/drop-down.ts';
import { MessageBox } from '../../controls/message-box.ts';
import type { PageBodyProps } from '../../page-props.ts';
import { getComponentContext, m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { changeAtOnce } from '../actions.ts';
import { drawHost } from '../host-text.ts';
import {
  canBeListed,
  chooseTheme,
  getThemeChoice,
  MAX_ALLOWED_PRESETS,
  themeChoices,
} from '../site-themes.ts';

/** Chooses the theme for the site of the active tab. */
export function PresetPicker(props: PageBodyProps): Child {
  const { settings, activeTab } = props.data;
  const { presets } = settings;
  const selected = getThemeChoice(settings, activeTab.url);
  // The star is filled only while the site has a theme of its own.
  const star = selected === themeChoices.CUSTOM ? '★' : '☆';
  const host = getURLHostOrProtocol(activeTab.url);

  // The selected preset is plain text and so has no remove button; it has to be deselected before
  // it can be removed. The entry for a new theme disappears once the presets reach the maximum.
  const options: DropDownOption<string>[] = [
    { id: themeChoices.DEFAULT, content: 'Theme for all websites' },
    ...presets.map((preset) => ({
      id: preset.id,
      content:
        preset.id === selected ? preset.name : m(PresetItem, { ...props, preset, key: preset.id }),
    })),
    ...(presets.length < MAX_ALLOWED_PRESETS
      ? [{ id: themeChoices.ADD_PRESET, content: '＋ Create new theme' }]
      : []),
    { id: themeChoices.CUSTOM, content: m('bdi', null, star, ' Theme for ', drawHost(host)) },
  ];

  return m(
    'div',
    {
      class: 'theme-preset-picker-frame',
      inert: !canBeListed(activeTab.url),
      onkeydown: removeByKey,
    },
    m(DropDown<string>, {
      class: 'theme-preset-picker',
      label: 'Theme',
      options,
      selected,
      onChange: (choice) => changeAtOnce(props, chooseTheme(settings, activeTab.url, choice)),
    }),
  );
}

/** Arrow keys reach a preset, but not the button in it. */
function removeByKey(event: KeyboardEvent & { currentTarget: Element }): void {
  // Key presses bubble up from the list to the frame. The query finds nothing when the active
  // entry is no removable preset, and Delete then does nothing. Otherwise the click takes the same
  // way as a press by pointer, confirmation included.
  if (event.key !== 'Delete') return;
  event.currentTarget
    .querySelector<HTMLElement>(
      '.dropdown__list__item--active .theme-preset-picker__preset__remove-button',
    )
    ?.click();
}

interface PresetItemProps extends PageBodyProps {
  preset: PresetRecord;
}

function PresetItem(props: PresetItemProps): Child {
  const { preset } = props;
  const context = getComponentContext()!;
  // Each item has its own store, so the question opens for one preset only. The key in the options
  // ties an item to its preset when the list changes.
  const store = context.getStore({ isConfirming: false });

  function setConfirming(isConfirming: boolean): void {
    store.isConfirming = isConfirming;
    context.refresh();
  }

  function remove(): void {
    // Matches by id, as two presets could bear the same name. The filter builds a new list and
    // leaves the current settings unaltered.
    const presets = props.data.settings.presets.filter(({ id }) => id !== preset.id);
    changeAtOnce(props, { presets });
  }

  return m(
    'span',
    { class: 'theme-preset-picker__preset' },
    m('span', { class: 'theme-preset-picker__preset__name' }, preset.name),
    m('span', {
      'class': 'theme-preset-picker__preset__remove-button glyph',
      'role': 'button',
      'aria-label': `Remove ${preset.name}`,
      'aria-keyshortcuts': 'Delete',
      'onclick': (event: Event) => {
        // The press chooses no theme.
        event.stopPropagation();
        setConfirming(true);
      },
    }),
    store.isConfirming
      ? m(MessageBox, {
          caption: `Are you sure you want to remove ${preset.name}?`,
          onOK: remove,
          onCancel: () => setConfirming(false),
        })
      : null,
  );
}
