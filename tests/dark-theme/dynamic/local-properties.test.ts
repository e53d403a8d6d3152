/*
 * Checks that the themed form of an unregistered inheritance, a custom property with inherits set
 * to false, does not reach child elements.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { openThemedPage } from './themed-page.ts';

test('a property that is not inherited keeps its themed form to its element', async () => {
  // Frameworks put shadows together so: each class sets its own part and shows them all.
  const page = await openThemedPage(
    `@property --ring { syntax: "*"; inherits: false; initial-value: 0 0 #0000 }
     @property --shadow { syntax: "*"; inherits: false; initial-value: 0 0 #0000 }
     .ring, .shadow { box-shadow: var(--ring), var(--shadow) }
     .ring { --ring: 0 0 0 2px var(--ring-color, #e5e7eb) }
     .shadow { --shadow: 0 1px 3px #cccccc }`,
    '<div class="ring"><p class="shadow">text</p></div>',
  );
  expect(await styleOf(page, '.ring', 'box-shadow')).toContain('0px 0px 0px 2px');
  // The paragraph sets no ring, so its --ring must be the initial 0 0 #0000. If the themed ring
  // were inherited from the div, its 2px spread would show up here.
  const shadow = await styleOf(page, '.shadow', 'box-shadow');
  expect(shadow).toContain('0px 1px 3px');
  expect(shadow).not.toContain('2px');
});
