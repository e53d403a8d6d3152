/*
 * Makes a series of changes to one page and records which elements a follower of the document
 * watcher hears of after each. The follower writes down the id of each root it is given, and the
 * word "navigation" when the address changes. The changes run in order on the same document, so
 * later ones build on what earlier ones left behind.
 */
import { expect, test } from 'vitest';
import type * as DocumentWatcher from '../../../extensions/reading-assistant/localisation/document-watcher.ts';
import { answer, loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof DocumentWatcher;

test('hears of what may hold English, once for each change', async () => {
  answer('untouched.example/', {
    body: `<!doctype html><body><div id="dialog"><p id="text">Text</p><p id="counter">12</p></div>
      <div class="translate-me-ao3-wrapper" id="button"></div>`,
  });
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/reading-assistant/localisation/document-watcher.ts');
  const heard = await page.evaluate(async () => {
    let log: string[] = [];
    module.watchUpdate([
      {
        // This write is itself a change of a title, a kind that is heard when the page makes it.
        // If it were reported back, the id would stand in the log twice.
        onChange(root) {
          log.push(root.id);
          // No follower hears of what another has written.
          root.setAttribute('title', 'Written by a follower');
        },
        onNavigation: () => log.push('navigation'),
      },
    ]);
    const get = (id: string) => document.getElementById(id)!;
    const add = (parent: Element, id: string, className = '') => {
      const element = Object.assign(document.createElement('p'), { id, className });
      parent.append(element);
      return element;
    };
    // Order matters here: the counter goes from 12 to 11 before it becomes words, and "text" has
    // moved into an original of a translation by the time its content changes to "Next".
    const changes: Record<string, () => void> = {
      'a fading dialog': () => (get('dialog').style.opacity = '0.5'),
      'a class of the assistant': () => get('text').classList.add('ao3-blocker-work'),
      'a class of the site': () => get('text').classList.add('dropdown-toggle'),
      'a count': () => (get('counter').textContent = '11'),
      'a new text': () => (get('counter').textContent = 'None left'),
      'a new title': () => (get('text').title = 'Sort'),
      'an element and one within it': () => add(add(get('dialog'), 'outer'), 'inner'),
      'an element that goes again': () => add(get('dialog'), 'gone').remove(),
      'a translation': () => add(get('dialog'), 'translation', 'ao3-translated-content'),
      'a text that gets a translation': () =>
        add(get('dialog'), 'original', 'ao3-original-content').append(get('text')),
      'a translate button': () => (get('button').textContent = 'Translate'),
      'another address': () => {
        history.pushState(null, '', '/next');
        get('text').textContent = 'Next';
      },
    };
    const results: Record<string, string[]> = {};
    for (const [name, change] of Object.entries(changes)) {
      // A new array, because the last one is now held in the results and emptying it would erase
      // them.
      log = [];
      change();
      // A timeout runs after pending microtasks, among them the callbacks of mutation observers,
      // so the log is read once they are done.
      await new Promise((resolve) => setTimeout(resolve));
      results[name] = log;
    }
    return results;
  });
  // Of two nested new elements only the outer is reported, and one removed within the same task is
  // not reported at all.
  expect(heard).toEqual({
    'a fading dialog': [],
    'a class of the assistant': [],
    'a class of the site': ['text'],
    'a count': [],
    'a new text': ['counter'],
    'a new title': ['text'],
    'an element and one within it': ['outer'],
    'an element that goes again': [],
    'a translation': [],
    'a text that gets a translation': [],
    'a translate button': [],
    'another address': ['navigation', 'text'],
  });
});
