/*
 * Checks the text that a newly created record of each kind is written as. Every case builds a
 * record for a.com, formats it with the formatter of its kind and compares the result with the
 * whole expected block. Lists that are empty and flags that are false leave no trace in these
 * blocks.
 */
import { expect, test } from 'vitest';
import {
  formatDetectorHints,
  formatDynamicThemeFixes,
  formatInversionFixes,
  formatStaticThemes,
} from '../../shared/site-fixes/vocabularies.ts';
import {
  createDetectorHint,
  createDynamicThemeFix,
  createInversionFix,
  createStaticTheme,
} from './new-fixes.ts';

/**
 * Ends with a line break, so the break after its placeholder below makes the blank line before the
 * next command.
 */
const invert = `INVERT
.example_icon-selector-to-invert
img[src*="image-to-invert.png"]
`;

test.each([
  {
    name: 'dynamic theme fix',
    text: formatDynamicThemeFixes([createDynamicThemeFix('a.com')]),
    block: `a.com

${invert}
CSS
.example_color-value-inversion {
    background-color: \${rgba(128 255 164)} !important;
    color: \${black} !important;
}
.example_remove-background-image {
    background-image: none !important;
}
.example_builin-variables {
    background-color: var(--noctilumen-neutral-background) !important;
    color: var(--noctilumen-neutral-text) !important;
}
`,
  },
  {
    name: 'inversion fix',
    text: formatInversionFixes([createInversionFix('a.com')]),
    block: `a.com

${invert}
NO INVERT
.example_icon-to-not-invert

REMOVE BG
.example_remove-background

CSS
.example_force-color-before-inversion {
    background-color: \${rgba(128 255 164)} !important;
    color: \${black} !important;
}
`,
  },
  {
    name: 'static theme',
    text: formatStaticThemes([createStaticTheme('a.com')]),
    block: 'a.com\n',
  },
  {
    name: 'detector hint',
    text: formatDetectorHints([createDetectorHint('a.com')]),
    block: 'a.com\n\nTARGET\nhtml\n\nMATCH\n.example-dark-theme-selector\n',
  },
])('a new $name is written with its sample commands', ({ text, block }) => {
  // Compared to the letter, blank lines and the last line break included.
  expect(text).toBe(block);
});
