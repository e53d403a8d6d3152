/*
 * Moves settings between the value store and a JSON file, by categories that the reader ticks. An
 * export asks first and then gathers and saves; an import has to read the file first, because its
 * contents decide which categories can be ticked. Both end quietly when the reader cancels and
 * report other errors in a notification. The file input is never put into the section but only
 * clicked from code.
 */
import { createElement } from '../../core/create-element.ts';
import { DATA_CATEGORIES } from '../../core/defaults.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { Logger } from '../../core/logger.ts';
import { saveFile } from '../../core/save-file.ts';
import { settleStoredValues } from '../../core/settle-stored-values.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { getMembers } from '../../core/value-guards.ts';
import { findCategories } from '../../tools/backup/backup-contents.ts';
import { exportAllData } from '../../tools/backup/backup-file.ts';
import { importAllData, type ImportMode } from '../../tools/backup/backup-import.ts';
import { BaseSettingsModule } from '../base-module.ts';
import { askToConfirm } from '../confirm-dialog.ts';
import { createActionButton, createActionRow } from '../controls.ts';
import { createSelectionModal, type SelectionModalResult } from '../selection-dialog.ts';

/**
 * Used for exports alone. In an import the ticks follow from what the file holds.
 */
const SELECTION_KEY = 'ao3_export_selection_memory';

/** Saves the settings in a file, and restores them from one. */
export class DataSyncModule extends BaseSettingsModule {
  readonly #import = createActionButton('btn-import-data', '数据导入');
  readonly #export = createActionButton('btn-export-data', '数据导出');
  override readonly elements = [createActionRow(this.id, this.#import, this.#export)];
  /** With the media type, Android's file pickers would grey the files out. */
  readonly #chooser = createElement('input', { type: 'file', accept: '.json' });

  override onInit(): void {
    this.#import.addEventListener('click', () => this.handleImport());
    this.#export.addEventListener('click', () => void this.handleExport());
    this.#chooser.addEventListener('change', () => {
      const file = this.#chooser.files?.[0];
      // Without a file there is nothing to do. The promise can be left alone because importFile
      // catches its own errors.
      if (file) void importFile(file);
    });
  }

  async handleExport(): Promise<void> {
    try {
      const choice = await askForCategories(
        createSelectionModal('数据导出', [...DATA_CATEGORIES], 'export', SELECTION_KEY),
      );
      if (!choice) return;
      const text = JSON.stringify(await exportAllData(choice.ids), null, 2);
      // Colons are not allowed in file names on Windows: a time of 12:30:05 becomes 12-30-05, and
      // the space before it an underscore.
      const time = getShanghaiTimeString().replace(' ', '_').replaceAll(':', '-');
      await saveFile(text, `Yarrowen-Config-${time}.json`, 'application/json');
    } catch (error) {
      notifyAndLog(`导出失败: ${(error as Error).message}`, '操作失败', 'error');
    }
  }

  handleImport(): void {
    // Else the same file, chosen again, would be no change.
    this.#chooser.value = '';
    this.#chooser.click();
  }
}

async function importFile(file: File): Promise<void> {
  try {
    // Text that is not JSON throws here and is reported by the catch below, before anything is
    // stored.
    const backup: unknown = JSON.parse(await file.text());
    const { data } = getMembers(backup);
    if (!data) throw new Error('文件缺少 data 字段');
    const present = findCategories(data);
    if (present.length === 0) {
      notifyAndLog('该文件中没有可导入的有效数据。', '导入失败', 'error');
      return;
    }
    // Every category is listed, so the reader also sees what the file lacks; those rows are
    // disabled and cannot be ticked.
    const items = DATA_CATEGORIES.map(({ id, label }) => {
      const isPresent = present.includes(id);
      return { id, label, checked: isPresent, disabled: !isPresent };
    });
    const choice = await askForCategories(createSelectionModal('数据导入', items, 'import'));
    // Confirming with nothing ticked ends like a cancel, without a message.
    if (!choice || choice.ids.length === 0) return;
    // Holds because the import dialog's confirming buttons give only "merge" or "overwrite"; a
    // further button there would need a look here.
    const mode = choice.mode as ImportMode;
    // Takes the whole backup and not just its data, and gets the means to ask the reader as an
    // argument.
    const { success, message } = await importAllData(backup, choice.ids, mode, askToConfirm);
    // Turns a reported failure into an error, so that it takes the same way to the reader as a
    // thrown one.
    if (!success) throw new Error(message);
    // What could not be stored has been told by then.
    if (!(await settleStoredValues())) return;
    Logger.info('Data', message);
    GM_notification(message, 'Yarrowen');
  } catch (error) {
    notifyAndLog(`导入失败: ${(error as Error).message}`, '导入错误', 'error');
  }
}

/** Nothing when the reader has cancelled. */
async function askForCategories(
  answer: Promise<SelectionModalResult>,
): Promise<SelectionModalResult | undefined> {
  // The message is the only mark of a cancel, so it has to match the text in createSelectionModal
  // word for word. Other rejections, such as that of a dialog already open, go on to the caller
  // and are reported there.
  try {
    return await answer;
  } catch (error) {
    if ((error as Error).message === 'User cancelled') return undefined;
    throw error;
  }
}
