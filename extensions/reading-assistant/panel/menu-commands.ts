import { CUSTOM_EVENTS } from '../core/custom-events.ts';
import { FeatureSet } from '../core/feature-switches.ts';
import { generalSettings } from '../core/general-settings.ts';
import type { FabLogic } from './floating-button/interaction.ts';
import type { PanelLogic } from './panel-logic.ts';

interface MenuCommand {
  label: string;
  run: () => void;
}

/** Gives what draws the menu, to be called again whenever a command's label may have changed. */
export function setupMenuCommands(fabLogic: FabLogic, panelLogic: PanelLogic): () => void {
  let ids: (number | string)[] = [];
  const render = () => {
    for (const id of ids) GM_unregisterMenuCommand(id);
    const commands = createCommands(fabLogic, panelLogic, render);
    ids = commands.map(({ label, run }) => GM_registerMenuCommand(label, run));
  };
  // Another page may have hidden the button, or a backup file.
  document.addEventListener(CUSTOM_EVENTS.PANEL_STATE_SYNC, render);
  return render;
}

/** Each is named by what it does now. */
function createCommands(
  { toggleFabVisibility }: FabLogic,
  { isOpen: isPanelOpen, togglePanel }: PanelLogic,
  render: () => void,
): MenuCommand[] {
  const { localisation, showsButton, showsStatusLight } = generalSettings;
  const isLocalised = localisation.read();
  const isFabShown = showsButton.read();
  const isLightShown = showsStatusLight.read();
  return [
    {
      label: isLocalised ? '禁用界面翻译' : '启用界面翻译',
      run() {
        localisation.save(!isLocalised);
        FeatureSet.enable_ui_trans = !isLocalised;
        location.reload();
      },
    },
    {
      label: isFabShown ? '隐藏悬浮按钮' : '显示悬浮按钮',
      run() {
        showsButton.save(!isFabShown);
        toggleFabVisibility(!isFabShown);
        render();
      },
    },
    {
      label: isLightShown ? '隐藏状态指示' : '显示状态指示',
      run() {
        showsStatusLight.save(!isLightShown);
        render();
      },
    },
    // The panel draws the menu again when it has opened or closed.
    { label: isPanelOpen ? '关闭设置面板' : '打开设置面板', run: togglePanel },
  ];
}
