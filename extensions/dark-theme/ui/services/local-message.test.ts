/*
 * Checks the message catalogues of all locales against the needs of the interface: the same keys
 * as the English one, no blank texts, short engine names, and different texts for choices that
 * stand side by side. The locales are read from the folder, so a new one is tested without being
 * named here.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

type Catalogue = Record<string, { message: string }>;

const folder = new URL('../../_locales/', import.meta.url);
const locales = readdirSync(folder);

function readCatalogue(locale: string): Catalogue {
  return JSON.parse(readFileSync(new URL(`${locale}/messages.json`, folder), 'utf8')) as Catalogue;
}

test.each(locales)('the catalogue %s is complete', (locale) => {
  const catalogue = readCatalogue(locale);
  // Arrays are compared in order, so the keys must also follow the sequence of the English
  // catalogue.
  expect(Object.keys(catalogue)).toEqual(Object.keys(readCatalogue('en')));
  expect(Object.entries(catalogue).filter(([, { message }]) => !message.trim())).toEqual([]);
});

// They share the width of the desktop popup.
test.each(locales)('the names of the engines in %s are short', (locale) => {
  const catalogue = readCatalogue(locale);
  const names = ['engine_dynamic', 'engine_filter', 'engine_filter_plus', 'engine_static'].map(
    (key) => catalogue[key]!.message,
  );
  expect(names.filter((name) => name.length > 9)).toEqual([]);
});

// Switches tell their sides apart by the texts.
test.each(locales)('the choices in %s differ from each other', (locale) => {
  const catalogue = readCatalogue(locale);
  const choices = [
    ['on', 'off'],
    ['dark', 'light'],
    ['custom_browser_theme_on', 'custom_browser_theme_off'],
    ['engine_dynamic', 'engine_filter', 'engine_filter_plus', 'engine_static'],
  ];
  for (const keys of choices) {
    // Equal texts fall together in the set, so its size drops below the number of keys.
    const texts = new Set(keys.map((key) => catalogue[key]?.message));
    expect(texts.size, `${[...texts].join()}`).toBe(keys.length);
  }
});
