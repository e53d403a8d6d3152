/*
 * Opens a dialog in which the services that go with one profile are ticked, and hands the chosen
 * ids to the caller. The checkboxes hold the choice until the confirm button reads them, so
 * nothing is stored here and cancelling needs no undoing. A profile marked isTraditional gets a
 * different list, with each box ticked and disabled, and its callback does not run.
 */
import { createElement } from '../../core/create-element.ts';
import { ProfileManager } from '../../translation/parameter-profiles.ts';
import {
  ADD_NEW_CUSTOM_SERVICE_ID,
  engineMenuConfig,
  getCustomServices,
} from '../../translation/services.ts';
import { openDialog } from '../dialog.ts';
import { createSelectAll } from '../selection-dialog.ts';
import { getServiceName } from './custom-services.ts';

/** Chooses the services that use a profile. Those of machine translation are only shown. */
export function createServiceAssociationModal(
  profileId: string,
  onConfirm: (services: string[]) => void,
): void {
  const profile = ProfileManager.getProfile(profileId);
  // An unknown id opens no dialog and leaves onConfirm uncalled.
  if (!profile) return;
  const { isTraditional: isLocked = false, services } = profile;
  const rows = listServices(isLocked).map(({ id, name }) => {
    const box = createElement('input', {
      type: 'checkbox',
      value: id,
      checked: isLocked || services?.includes(id),
      disabled: isLocked,
    });
    const text = createElement('span', { className: 'ai-service-label' }, name);
    const row = createElement('label', { className: 'ai-service-item' }, box, text);
    row.classList.toggle('locked', isLocked);
    return { row, box };
  });
  // The select-all button and the confirm button work on these same elements, so both see the
  // current ticks.
  const boxes = rows.map(({ box }) => box);
  const heading = createElement('h3', {}, '翻译服务');
  openDialog({
    overlayId: 'ai-service-overlay',
    modalId: 'ai-service-modal',
    title: '翻译服务',
    header: isLocked ? [heading] : [heading, createSelectAll(boxes, 'ai-select-all-btn')],
    body: rows.map(({ row }) => row),
    bodyId: 'ai-service-list',
    buttons: [
      { text: '取消', role: 'cancel', press: ({ close }) => close() },
      {
        text: '确认',
        role: 'confirm',
        press({ close }) {
          close();
          // The callback gets the whole new selection in list order, not the difference from
          // before; it is an empty array when nothing is ticked.
          if (!isLocked)
            onConfirm(boxes.filter(({ checked }) => checked).map(({ value }) => value));
        },
      },
    ],
  });
}

function listServices(areMachineTranslation: boolean): { id: string; name: string }[] {
  // The comparison picks opposite halves: with true it keeps entries whose requiresApiKey is
  // false, with false those where it is true. The entry for adding a service is no service itself,
  // so it goes first.
  const builtIn = Object.entries(engineMenuConfig)
    .filter(([id]) => id !== ADD_NEW_CUSTOM_SERVICE_ID)
    // Only language models ask for a key.
    .filter(([, { requiresApiKey }]) => requiresApiKey !== areMachineTranslation)
    .map(([id, { displayName }]) => ({ id, name: displayName }));
  const own = areMachineTranslation ? [] : getCustomServices();
  return [...builtIn, ...own.map((service) => ({ id: service.id, name: getServiceName(service) }))];
}
