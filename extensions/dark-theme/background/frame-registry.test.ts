/*
 * Checks the order in which FrameRegistry lists frames and what removeScript takes away. Each test
 * gets a fresh registry with two tabs from createRegistry and compares the script ids that are
 * left.
 */
import { expect, test } from 'vitest';
import { DocumentState, FrameRegistry } from './frame-registry.ts';
import type { FrameRecord } from './frame-registry.ts';

function frameOf(scriptId: string): FrameRecord {
  return {
    documentId: null,
    scriptId,
    url: 'https://site.example/',
    state: DocumentState.ACTIVE,
    darkThemeDetected: false,
    timestamp: 0,
  };
}

function createRegistry(): FrameRegistry {
  const registry = new FrameRegistry();
  // Real ids of sub-frames are larger than 32 bits.
  registry.setFrame({ tabId: 1, frameId: 19327352834 }, frameOf('inner'));
  // Set after the sub-frame, so that the order of adding can't pass for the sorted one.
  registry.setFrame({ tabId: 1, frameId: 0 }, frameOf('top'));
  registry.setFrame({ tabId: 2, frameId: 0 }, frameOf('other tab'));
  return registry;
}

const scriptsOf = (registry: FrameRegistry, tabId: number) =>
  registry.getFrames(tabId).map(({ frame }) => frame.scriptId);

test('lists the top frame first', () => {
  expect(scriptsOf(createRegistry(), 1)).toEqual(['top', 'inner']);
});

test('a page that goes takes its frames with it', () => {
  const registry = createRegistry();
  registry.removeScript('top');
  expect(registry.hasTab(1)).toBe(false);
  expect(scriptsOf(registry, 2)).toEqual(['other tab']);
});

test('a frame that goes leaves the others', () => {
  const registry = createRegistry();
  registry.removeScript('inner');
  expect(scriptsOf(registry, 1)).toEqual(['top']);
});

test('a page that goes late leaves the one that has taken its place', () => {
  const registry = createRegistry();
  // Takes over frame 0 of tab 1, so no record has the script id 'top' any more and the removal
  // below finds nothing.
  registry.setFrame({ tabId: 1, frameId: 0 }, frameOf('next page'));
  registry.removeScript('top');
  expect(scriptsOf(registry, 1)).toEqual(['next page', 'inner']);
});
