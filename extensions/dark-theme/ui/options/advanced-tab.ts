/*
 * Draws the tab of advanced settings: switches for syncing, restricted pages and context menus,
 * then buttons that import, export or reset the settings, and one that opens the developer tools.
 * The switches keep no state of their own. They show what the page's data says and send a change
 * through the actions. Import and reset overwrite settings, so both ask in a message box first,
 * and the box has to be drawn with their button.
 */
import { DEFAULT_SETTINGS } from '../../shared/settings.ts';
import { isMobile } from '../../shared/platform.ts';
import { readSettingsFile } from '../../shared/settings-file.ts';
import { Button } from '../controls/button.ts';
import { CheckButton } from '../controls/check-button.ts';
import { ControlGroup } from '../controls/control-group.ts';
import { NavButton } from '../controls/nav-button.ts';
import { ResetButton } from '../controls/reset-button.ts';
import { useMessageBox } from '../controls/use-message-box.ts';
import type { PageBodyProps } from '../page-props.ts';
import { openExtensionPage } from '../services/extension-pages.ts';
import { getLocalMessage } from '../services/local-message.ts';
import { openFile } from '../services/open-file.ts';
import { saveFile } from '../services/save-file.ts';
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

export function AdvancedTab(props: PageBodyProps): Child {
  return m(
    'div',
    { class: 'settings-tab' },
    m(SyncSettings, props),
    m(SyncConfig, props),
    m(EnableForProtectedPages, props),
    isMobile ? null : m(ContextMenus, props),
    m(ImportSettings, props),
    m(ExportSettings, props),
    m(ResetSettings, props),
    m(DevTools),
  );
}

function SyncSettings({ data, actions }: PageBodyProps): Child {
  const { syncSettings } = data.settings;
  return m(CheckButton, {
    checked: syncSettings,
    label: 'Enable settings sync',
    description: syncSettings ? 'Synchronized across devices' : 'Not synchronized across devices',
    // Sends just the one key, as the other switches here do.
    onChange: (checked) => actions.changeSettings({ syncSettings: checked }),
  });
}

function SyncConfig({ data, actions }: PageBodyProps): Child {
  return m(CheckButton, {
    checked: data.settings.syncSitesFixes,
    label: 'Synchronize sites fixes',
    description: 'Load the latest sites fixes from a remote server',
    // Two steps: the choice is stored, and the fixes are loaded at once to suit it. Switched on,
    // the load is called with local as false; switched off, with local as true, so the remote
    // server is left out.
    onChange: (checked) => {
      actions.changeSettings({ syncSitesFixes: checked });
      actions.loadConfig({ local: !checked });
    },
  });
}

/**
 * The description changes with the switch, because turning it on isn't enough: the browser has a
 * flag of its own for such pages.
 */
function EnableForProtectedPages({ data, actions }: PageBodyProps): Child {
  const { enableForProtectedPages } = data.settings;
  return m(CheckButton, {
    checked: enableForProtectedPages,
    label: 'Enable on restricted pages',
    description: enableForProtectedPages
      ? 'You should enable it in browser flags too'
      : 'Disabled for web store and other pages',
    onChange: (checked) => actions.changeSettings({ enableForProtectedPages: checked }),
  });
}

function ContextMenus({ data, actions }: PageBodyProps): Child {
  const { enableContextMenus } = data.settings;
  return m(CheckButton, {
    checked: enableContextMenus,
    label: 'Use context menus',
    description: enableContextMenus
      ? 'Context menu integration is enabled'
      : 'Context menu integration is disabled',
    onChange: (checked) => actions.changeSettings({ enableContextMenus: checked }),
  });
}

function ImportSettings({ actions }: PageBodyProps): Child {
  // One box serves twice, first for the warning and then for the outcome of the import.
  const { show, messageBox } = useMessageBox();

  // Called with the content of the chosen file, or with null when there is no text.
  function importFile(text: string | null = null): void {
    const { change, failure } = readSettingsFile(text);
    // Settings change only if the file gave some. The message then names the failure or, without
    // one, reports success.
    if (change) actions.changeSettings(change);
    // Nothing is left to decide here, so OK does nothing and there is no button to cancel.
    show({ caption: failure ?? 'Settings imported', onOK: () => {}, hideCancel: true });
  }

  const ask = () =>
    show({
      caption: 'Warning! Your current settings will be overwritten. Click OK to proceed.',
      // The file is asked for only after the warning is confirmed, and cancelling leaves the
      // settings as they are.
      onOK: () => openFile({ extensions: ['json'] }, importFile),
    });
  return drawAction(
    m(Button, { class: 'advanced__import-settings-button', onclick: ask }, 'Import Settings'),
    'Open settings from a JSON file',
    messageBox,
  );
}

function ExportSettings({ data }: PageBodyProps): Child {
  // Writes the settings that the page was last drawn with, indented by four spaces so that the
  // file can be read and edited by hand.
  const save = () => saveFile('Noctilumen-Settings.json', JSON.stringify(data.settings, null, 4));
  return drawAction(
    m(Button, { class: 'advanced__export-settings-button', onclick: save }, 'Export Settings'),
    'Save settings to a JSON file',
  );
}

function ResetSettings({ actions }: PageBodyProps): Child {
  const { show, messageBox } = useMessageBox();
  const ask = () =>
    show({
      caption: 'Are you sure you want to remove all your settings? You cannot restore them later',
      // The defaults go the same way as a single change, as one object with all their keys.
      onOK: () => actions.changeSettings(DEFAULT_SETTINGS),
    });
  return drawAction(
    m(ResetButton, { onClick: ask }, 'Reset settings'),
    'Restore settings to defaults',
    messageBox,
  );
}

function DevTools(): Child {
  // The result is not waited for, as nothing on this tab depends on it.
  const open = () => void openExtensionPage('devtools');
  return drawAction(
    m(
      NavButton,
      { class: 'advanced__dev-tools-button', onClick: open },
      `🛠 ${getLocalMessage('open_dev_tools')}`,
    ),
    'Make a fix for a website',
  );
}

/**
 * Lays out a button above its description. Actions that ask first pass their message box, which
 * stands beside the button; export and the developer tools have none.
 */
function drawAction(button: Child, description: string, messageBox?: Child): Child {
  return m(
    ControlGroup,
    {},
    m(ControlGroup.Control, {}, button, messageBox),
    m(ControlGroup.Description, {}, description),
  );
}
