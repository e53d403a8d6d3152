// What a page's process uses up, as the browser counts it. Other work on the machine hardly shows in it.
import { setTimeout as sleep } from 'node:timers/promises';
import { evaluateInBrowserWindow } from '../harness/session.ts';

/** Reads one figure of the process that shows a host's pages. */
function readFigure(host: string, figure: string): Promise<unknown> {
  return evaluateInBrowserWindow(`ChromeUtils.requestProcInfo().then((info) => {
    const page = info.children.find(({ windows }) =>
      windows.some(({ documentURI }) => documentURI?.spec.includes('//${host}')));
    return ${figure};
  })`);
}

/** Milliseconds that the main thread has worked for, to the nearest ten. */
async function getWorkTime(host: string): Promise<number> {
  const time = await readFigure(host, 'page.threads.find(({ tid }) => tid === page.pid).cpuTime');
  return Number(time) / 1e6;
}

/** The milliseconds of work that an action makes, with what it leaves for the time after it. */
export async function timeWork(
  host: string,
  action: () => Promise<unknown>,
  rest = 500,
): Promise<number> {
  const start = await getWorkTime(host);
  await action();
  await sleep(rest);
  return (await getWorkTime(host)) - start;
}

/** Megabytes, once the rubbish is collected: earlier pages go piece by piece. */
export async function getMemory(host: string): Promise<number> {
  let memory = Infinity;
  while (true) {
    await evaluateInBrowserWindow(`Services.obs.notifyObservers(null, 'child-mmu-request')`);
    await sleep(1000);
    const next = Number(await readFigure(host, 'page.memory')) / 2 ** 20;
    if (next > memory * 0.98) return next;
    memory = next;
  }
}
