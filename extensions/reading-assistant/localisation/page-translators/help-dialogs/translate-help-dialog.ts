/*
 * Translates the help dialog that is open on the page. The dialog is recognised by its English
 * title or, failing that, by a heading in its content, which leads to a rendering: a Chinese title
 * and a function that writes the body. Most renderings swap the body for fixed markup from the
 * help lists, while a few edit the site's elements in place. The title is overwritten only after
 * the lookup, and the height is settled last, when the Chinese text can be measured. A dialog that
 * isn't recognised is left entirely as it was.
 */
import { parseMarkup } from '../../../core/markup.ts';
import { markUntilRefilled } from '../../localised-mark.ts';
import type { PageType } from '../../page-type.ts';
import { writeBookmarkSearchResults } from './bookmark-search-results.ts';
import { collectionHelp } from './collections-and-challenges.ts';
import { editorHelp, htmlHelpBody } from './editors.ts';
import type { HelpModalEntry } from './help-modal-entry.ts';
import { preferencesHelp } from './preferences.ts';
import { searchFormHelp } from './search-forms.ts';
import { skinHelp } from './skins.ts';
import { writeBookmarkSymbolsKey, writeSymbolsKey } from './symbol-keys.ts';
import { tagFilterHelp } from './tag-filters.ts';
import { workFormHelp } from './work-form.ts';

/** From this part of the window's height on, the site gives its dialog a fixed height. */
const TALL = 0.8;

/**
 * Joins the lists by subject into one table. The order matters only if two entries share a key:
 * the later one then wins in `entriesByKey`.
 */
export const helpEntries: HelpModalEntry[] = [
  ...workFormHelp,
  ...searchFormHelp,
  ...preferencesHelp,
  ...tagFilterHelp,
  ...skinHelp,
  ...collectionHelp,
  ...editorHelp,
];

/**
 * One pair for each key, so an entry with two keys, such as 'Backdating help' and 'Publication
 * Date Options', is found under either title. The map is built once, when the module loads.
 */
const entriesByKey = new Map(helpEntries.flatMap((entry) => entry.keys.map((key) => [key, entry])));

/**
 * Common form of what the two lookups return, so that `translateHelpDialog` needn't know whether
 * the body is replaced or edited.
 */
interface Rendering {
  title: string;
  /**
   * Gets the live body of the dialog and changes it in place.
   */
  write: (body: Element) => void;
}

/** These keep elements of the site. */
const keptDialogs = new Map<string, Rendering>([
  ['Symbols key', { title: '图标说明', write: writeSymbolsKey }],
  ['Bookmark symbols key', { title: '书签图标说明', write: writeBookmarkSymbolsKey }],
  [
    'Bookmark search results help',
    { title: '书签搜索：结果 帮助', write: writeBookmarkSearchResults },
  ],
]);

/**
 * Replaces the whole body, so it brings its own `h4`. That heading is Chinese, so `findByHeading`
 * doesn't recognise the text again after it has been written.
 */
const iconAltTextBody = `
  <h4>图标替代文本</h4>
  <p>替代文本在图像无法显示时说明图像的内容，供关闭图像或使用屏幕阅读器的读者使用。请不要在此填写署名。</p>
  <p>例如，Archive 徽标的替代文本为 “Archive of Our Own”。</p>`;

/** The site shows all its help texts in one dialog, one after the other. */
export function translateHelpDialog(pageType: PageType): void {
  const body = document.querySelector('#modal div.content.userstuff');
  // The title and the closing link are in the element right after the body, not inside it, so they
  // survive the replacement of the content and are translated separately.
  const footer = body?.nextElementSibling;
  if (!body) return;
  const title = footer?.querySelector('.title');
  // The title comes first, as it is the more specific sign. Without a footer or title the lookup
  // runs with an empty string, and the heading in the body can still decide.
  const rendering = findByTitle(title?.textContent ?? '', pageType) ?? findByHeading(body);
  // Leaves before anything is written, so an unknown dialog doesn't end up with English text and a
  // Chinese closing link.
  if (!rendering) return;
  rendering.write(body);
  markUntilRefilled(body);
  // Has to come after the lookup, which needs the English title.
  if (title) title.textContent = rendering.title;
  const closer = footer?.querySelector('a.modal-closer, .action');
  if (closer) closer.textContent = '关闭';
  // Comes after the new text is in place, because the height is measured from the content.
  if (body.parentElement) fitHeight(body.parentElement);
}

/** The site has measured the English text; Chinese takes less room. */
function fitHeight(dialog: Element): void {
  // Only ever takes the fixed height away or puts it back; a dialog that the site has not made
  // tall stays as it is.
  if (!dialog.classList.contains('tall')) return;
  // The class has to go before measuring: `scrollHeight` is never less than the height of the box
  // itself, so with the fixed height still on, a short text would seem as tall as the box.
  dialog.classList.remove('tall');
  // In a window 1000 pixels high the limit is 800: a dialog of 650 loses the class, one of 900
  // gets it back. At exactly 800 it stays off.
  dialog.classList.toggle('tall', dialog.scrollHeight > window.innerHeight * TALL);
}

function findByTitle(title: string, pageType: PageType): Rendering | undefined {
  const entry = entriesByKey.get(title);
  // Dialogs that keep the site's elements are looked up only when no entry has the title. White
  // space around the title is ignored here, whereas the keys of the entries are compared with the
  // title as it stands.
  if (!entry) return keptDialogs.get(title.trim());
  // An entry may be tied to one type of page. On another type the title doesn't count, and the
  // caller goes on to the headings; an entry without `pageType` holds everywhere.
  if (entry.pageType && entry.pageType !== pageType) return undefined;
  return { title: entry.title, write: replaceWith(entry.body) };
}

/** The titles of these two have changed more often than what they say. */
function findByHeading(body: Element): Rendering | undefined {
  // Only the first `h4` counts, and it must match exactly, whereas the `h2` below need only
  // contain its phrase.
  if (body.querySelector('h4')?.textContent === 'Icon Alt Text') {
    return { title: '图标替代文本', write: replaceWith(iconAltTextBody) };
  }
  if (body.querySelector('h2')?.textContent.includes('HTML on the Archive')) {
    return { title: 'Html 帮助', write: replaceWith(htmlHelpBody) };
  }
  return undefined;
}

/**
 * Turns fixed markup into a `write` function. The markup is parsed when that function runs, not
 * when the rendering is looked up, so each write inserts newly parsed content.
 */
function replaceWith(markup: string): Rendering['write'] {
  return (body) => body.replaceChildren(parseMarkup(markup).content);
}
