/*
 * Feeds small style sheets to the parser and compares either the rules it finds or the text laid
 * out from them. Most cases put braces, semicolons, commas or quotes where they must not split
 * anything. The last group feeds very long input that leaves things open, to see that the time
 * stays in proportion.
 */
import { expect, test } from 'vitest';
import { formatCSS, parseCSS, parseSelectors, removeCSSComments } from './css-text.ts';

// The second closing brace at the end has no open rule and is passed over. The plain `box-shadow`
// comes before its prefixed form, and both before `color`.
test('lays out rules', () => {
  const css = `
    /* Cards */ .card:not(.flat, [title="a,b"]),.box{color:red;-webkit-box-shadow:none;box-shadow:none!important}
    @media(min-width:1px){a{background:url("data:,;}")}}`;
  expect(formatCSS(css)).toBe(`\
.card:not(.flat, [title="a,b"]),
.box {
    box-shadow: none !important;
    -webkit-box-shadow: none;
    color: red;
}
@media (min-width:1px) {
    a {
        background: url("data:,;}");
    }
}`);
});

// `margin` and `padding` must stay behind the nested rules, since moving them up could change
// which declaration wins. The empty `i{}` goes.
test('keeps nested rules, and what follows them, in their places', () => {
  const css = `
    .card{--icon:{a:b};color:${'$'}{red};&:hover,a:focus{color:blue}
      @media(width>9px){color:green;b{color:gray}} margin:0;padding:0;i{}}`;
  expect(formatCSS(css)).toBe(`\
.card {
    --icon: {a:b};
    color: ${'$'}{red};
    &:hover,
    a:focus {
        color: blue;
    }
    @media (width>9px) {
        color: green;
        b {
            color: gray;
        }
    }
    margin: 0;
    padding: 0;
}`);
});

test.each([
  ['nothing', '  '],
  ['comments', '/* a{b:c} */'],
  ['rules without declarations', 'a{} b{c} @media print{a{}}'],
  ['fonts and pages', '@font-face{font-family:a;src:b} @page{margin:0}'],
  ['what is never closed', '@media screen { a { color: red }'],
])('leaves out %s', (_what, css) => expect(formatCSS(css)).toBe(''));

test.each([
  ['an import', '@import "a;b.css"; a{b:c}'],
  ['a quote inside the other kind', `x{y:'"'} z{y:"'"} x{y:'z'} a{b:c}`],
  ['an escaped quote', String.raw`x{y:"\""} a{b:c}`],
  ['an escaped bracket', String.raw`.x\[{y:z} a{b:c}`],
  ['a quote that its line does not close', `x{y:it's}\na{b:c}`],
])('finds the rule behind %s', (_what, css) => {
  // Only the last rule is compared: a misread quote or bracket before it would swallow it or spoil
  // its selector.
  expect(parseCSS(css).at(-1)).toEqual({
    selectors: ['a'],
    declarations: [{ property: 'b', value: 'c', important: false }],
    rules: [],
  });
});

test('keeps colour templates', () => {
  expect(formatCSS('a { color: ${#ffd76e} !important; }')).toContain(
    'color: ${#ffd76e} !important;',
  );
});

test('an escaped comma separates no selectors', () => {
  expect(parseSelectors(String.raw`.a\,b, .c`)).toEqual([String.raw`.a\,b`, '.c']);
});

test('a comment that never ends is kept', () => {
  expect(removeCSSComments('a/*b*/c/*/d*/e/*f')).toBe('ace/*f');
});

test.each([
  ['comments', '/*'],
  ['quotes', `"'`],
  ['parentheses', '('],
  ['blocks', '@a{'],
  ['closed blocks', 'a{b:c}'],
  ['nested blocks', 'a{b:c;'],
  ['escapes', '\\"'],
])('%s without end take no longer than their length asks', (_what, part) => {
  const css = part.repeat(100_000);
  // Other processes don't count.
  const start = process.cpuUsage();
  // Only the parser runs here; it keeps open rules in an array, so 100,000 nested blocks don't
  // deepen the call stack.
  parseCSS(css);
  // CPU time is given in microseconds, so the limit is two seconds.
  expect(process.cpuUsage(start).user).toBeLessThan(2_000_000);
});
