/*
 * Imports online glossaries again by address, silently and strictly in sequence with a pause after
 * each; a result without success is merely not counted, and only a count above zero is logged.
 */
import { Logger } from '../../core/logger.ts';
import { sleep } from '../../core/timing.ts';
import { importOnlineGlossary } from '../../translation/glossary/online-glossaries.ts';

const START_DELAY_MS = 1000;
const PAUSE_MS = 500;

/** Loads glossaries whose terms a backup doesn't hold, one after the other. */
export async function refreshOnlineGlossaries(addresses: string[]): Promise<void> {
  await sleep(START_DELAY_MS);
  let count = 0;
  for (const address of addresses) {
    const { success } = await importOnlineGlossary(address, { silent: true });
    if (success) count++;
    await sleep(PAUSE_MS);
  }
  if (count > 0) Logger.info('Data', `后台同步了 ${count} 个在线术语表`);
}
