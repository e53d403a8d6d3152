/*
 * Pins the message that findFixFault gives for broken texts, and null for CSS whose braces merely
 * look unbalanced. The first table covers blocks without a command or a site, then unfit commands,
 * then faults in the CSS. The second puts braces into comments, strings and nested rules.
 */
import { expect, test } from 'vitest';
import { findFixFault } from './fix-check.ts';

const separator = '\n\n====\n\n';
/**
 * Beside this fix the text as a whole passes the first check, so a faulty block after it gets a
 * message of its own.
 */
const goodFix = 'good.com\n\nINVERT\n.logo';

/**
 * Of the two patterns a message names the first, a.com.
 */
const getFix = (css: string) => `a.com\nb.com\n\nCSS\n${css}`;

test.each([
  { name: 'a site without a command', text: 'a.com', fault: /^There is no fix in this text/ },
  {
    name: 'a fix without a site among others',
    text: `${goodFix}${separator}INVERT\n.icon`,
    fault: 'A fix has no site above its first command.',
  },
  {
    name: 'a site without a command among others',
    text: `${goodFix}${separator}a.com\n`,
    fault: 'The fix for a.com has no command, such as INVERT.',
  },
  {
    name: 'a command with a blank before it',
    text: `${goodFix}\n\n CSS\np { color: red }`,
    fault: 'CSS is no command with a blank before it.',
  },
  {
    name: 'a command given twice',
    text: `${goodFix}\n\nINVERT\n.icon`,
    fault: 'INVERT stands twice in the fix for good.com.',
  },
  {
    name: 'a misspelt command beside a good one',
    text: `${goodFix}\n\nCCS\np { color: red }`,
    fault: 'CCS is no fix that this list can hold.',
  },
  {
    name: "another file's command",
    text: `${goodFix}${separator}a.com\n\nNO INVERT\n.icon`,
    fault: 'NO INVERT is no fix that this list can hold.',
  },
  {
    name: 'a rule that is never closed',
    text: `${goodFix}${separator}${getFix('p { color: red;\na { color: blue }')}`,
    fault: 'The CSS for a.com lacks a closing brace.',
  },
  {
    name: 'a declaration without a selector',
    text: getFix('color: red;'),
    fault: 'The CSS for a.com has no selector with a declaration.',
  },
  {
    name: 'a closing brace too many, then one too few',
    text: getFix('p { color: red } }\na { color: blue'),
    fault: 'The CSS for a.com lacks a closing brace.',
  },
])('$name is a fault', ({ text, fault }) => {
  // A string passes when the message contains it; the regular expression of the first case also
  // pins where the message starts.
  expect(findFixFault('dynamic', text)).toMatch(fault);
});

// In single quotes, "${black}" is literal text that reaches the check with its braces.
test.each([
  'p { color: ${black} }',
  'p::before { content: "{" } /* { */ a[title="{"] { color: red }',
  '@media print { p { color: red; & a { color: blue } } }',
])('%s is balanced', (css) => {
  expect(findFixFault('dynamic', getFix(css))).toBeNull();
});
