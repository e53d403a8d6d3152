// Themes values that are put together from custom properties. The page decides what a property holds
// at each element, so its themed colour is a property too, a companion, and a reference to the one
// becomes a reference to the other:
//
//   color: var(--ink, #333)            color: var(--noctilumen-text--ink, <themed #333>)
//   color: rgb(var(--channels) / 0.5)  color: rgb(from var(--noctilumen-text--channels) r g b / 0.5)
//   color: hsl(var(--hue) 80% 40%)     color: <a formula over the page's own colour>
//   color: hsl(from var(--a) h s 40%)  color: <the same formula>
//
// A companion always holds a whole colour, also when the page's property holds bare channels.
import { getRGBValues } from '../../../shared/colors/channel-list.ts';
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import { isCopiedKeyword } from '../values/color-modifiers.ts';
import { parseColorToken } from '../values/contained-colors.ts';
import { getValueTokens } from '../values/value-tokens.ts';
import { getInitialColor } from './initial-colors.ts';
import { getVariableNameAndFallback, isVarDependant, writeReference } from './var-references.ts';
import type { VariableReference } from './var-references.ts';

/** How the colours of one role are written under one theme. */
export interface ColorWriter {
  writeColor: (color: RGBAColor) => string;
  /** Takes a colour of which only the browser knows the channels. */
  writeLiveColor: (color: string) => string;
  /** The companion that holds the themed colour of a variable. */
  getCompanion: (variable: string) => string;
  /** Writes a colour that is hardly there; nothing for any other alpha. */
  writeShade?: ((color: string, alpha: string) => string | null) | undefined;
  /** Writes a reference that stands by itself; by default one to the companion. */
  writeReference?: (variable: string, fallback: string | null) => string;
  /**
   * The fallback of references that have none. By default the page's own value: a property can get it
   * from `@property`, and one that is missing would take the whole declaration with it.
   */
  getDefaultValue?: (variable: string) => string | null;
}

const colorFunctions = new Set([
  'rgb',
  'rgba',
  'hsl',
  'hsla',
  'hwb',
  'lab',
  'lch',
  'oklab',
  'oklch',
]);

interface CSSFunction {
  name: string;
  content: string;
}

function readFunction(token: string): CSSFunction | null {
  const open = token.indexOf('(');
  if (open < 0 || !token.endsWith(')')) return null;
  return { name: token.slice(0, open), content: token.slice(open + 1, -1) };
}

/** A relative colour begins with a whole one, and is none of these. */
function isColorFunction({ name, content }: CSSFunction): boolean {
  return colorFunctions.has(name.toLowerCase()) && !isRelative(content);
}

function isRelative(content: string): boolean {
  return content.trimStart().startsWith('from ');
}

const sameChannels = / (?:r g b|h s l|h w b|l a b|l c h)\s*(?:\/|$)/;

/** Made from another colour, but as light or dark as the page wants: "hsl(from var(--brand) h s 95%)". */
function isDerivedColor({ name, content }: CSSFunction): boolean {
  return name === 'contrast-color' || (isRelative(content) && !sameChannels.test(content));
}

/** Changes every colour and reference of a value, and keeps everything else. */
export function themeVarValue(value: string, writer: ColorWriter): string {
  let result = '';
  let position = 0;
  for (const { text, offset } of getValueTokens(value)) {
    result += value.slice(position, offset) + themeToken(text, writer);
    position = offset + text.length;
  }
  return result + value.slice(position);
}

function themeToken(token: string, writer: ColorWriter): string {
  if (!isVarDependant(token)) {
    if (isCopiedKeyword(token)) return token;
    const color = parseColorToken(token);
    if (color) return writer.writeColor(color);
  }
  const cssFunction = readFunction(token);
  if (!cssFunction || cssFunction.name === 'url') return token;
  if (cssFunction.name === 'var') return themeReference(token, writer);
  if (isColorFunction(cssFunction)) return themeColorFunction(cssFunction, writer);
  if (isDerivedColor(cssFunction)) return writer.writeLiveColor(token);
  return `${cssFunction.name}(${themeVarValue(cssFunction.content, writer)})`;
}

function themeReference(token: string, writer: ColorWriter): string {
  const { name, fallback } = getVariableNameAndFallback(token);
  const initialColor = getInitialColor(name);
  const themedFallback = initialColor
    ? writer.writeColor(initialColor)
    : fallback && themeVarValue(fallback, writer);
  if (writer.writeReference) return writer.writeReference(name, themedFallback);
  const ownValue = writer.getDefaultValue?.(name) ?? writeReference(name, null);
  return writeReference(writer.getCompanion(name), themedFallback ?? ownValue);
}

function themeColorFunction({ name, content }: CSSFunction, writer: ColorWriter): string {
  const { channels, alpha } = splitAlpha(content);
  const color = themeChannels(name, channels, writer);
  if (alpha === null) return color;
  return writer.writeShade?.(color, alpha) ?? `rgb(from ${color} r g b / ${alpha})`;
}

function themeChannels(name: string, channels: string, writer: ColorWriter): string {
  const reference = readChannelReference(channels);
  if (reference) {
    const { fallback } = reference;
    const themedFallback = fallback
      ? themeChannels(name, fallback, writer)
      : (writer.getDefaultValue?.(reference.name) ?? `${name}(${channels})`);
    return writeReference(writer.getCompanion(reference.name), themedFallback);
  }
  const color = `${name}(${channels})`;
  const knownColor = isVarDependant(channels) ? null : parseColorWithCache(color);
  return knownColor ? writer.writeColor(knownColor) : writer.writeLiveColor(color);
}

/** Alpha is often a variable of its own, which pages change far from the colour. */
function splitAlpha(content: string): { channels: string; alpha: string | null } {
  const tokens = getValueTokens(content);
  const last = tokens.at(-1);
  const before = content.slice(0, last?.offset).trimEnd();
  // "r g b / 0.5", "var(--channels), 0.5" or "r, g, b, 0.5"
  const hasAlpha = before.endsWith('/') || (before.endsWith(',') && [2, 4].includes(tokens.length));
  if (!last || !hasAlpha) return { channels: content, alpha: null };
  return { channels: before.slice(0, -1).trimEnd(), alpha: last.text };
}

/** The variable that holds all channels, if it is one. */
function readChannelReference(channels: string) {
  const [token, ...others] = getValueTokens(channels);
  if (!token?.text.startsWith('var(') || others.length > 0) return null;
  return getVariableNameAndFallback(token.text);
}

type VisitVariable = (name: string, channelFunction: string | null) => void;

/** Visits the variables to whose companions the themed value will refer. */
export function iterateColorVariables(value: string, visit: VisitVariable): void {
  for (const { text } of getValueTokens(value)) {
    const cssFunction = isVarDependant(text) ? readFunction(text) : null;
    if (!cssFunction || cssFunction.name === 'url') continue;
    if (cssFunction.name === 'var') visitReference(getVariableNameAndFallback(text), visit);
    else if (isColorFunction(cssFunction)) visitChannels(cssFunction, visit);
    else iterateColorVariables(cssFunction.content, visit);
  }
}

function visitReference({ name, fallback }: VariableReference, visit: VisitVariable): void {
  visit(name, null);
  if (fallback) iterateColorVariables(fallback, visit);
}

function visitChannels({ name, content }: CSSFunction, visit: VisitVariable): void {
  const reference = readChannelReference(splitAlpha(content).channels);
  if (!reference) return;
  visit(reference.name, name);
  if (reference.fallback) visitChannels({ name, content: reference.fallback }, visit);
}

/** Whether there is a colour in a value, be it only a part or a fallback. */
export function holdsColor(value: string): boolean {
  return getValueTokens(value).some(({ text }) => {
    if (!isVarDependant(text)) return parseColorToken(text) !== null;
    const cssFunction = readFunction(text);
    if (!cssFunction) return false;
    const { name, content } = cssFunction;
    if (name !== 'var') return colorFunctions.has(name) || holdsColor(content);
    return holdsColor(getVariableNameAndFallback(text).fallback ?? '');
  });
}

/**
 * Themes the value of a variable that holds nothing but channels; null for any other. The function is
 * the one in which the page uses them, if known.
 */
export function themeChannelList(
  value: string,
  channelFunction: string | undefined,
  writer: ColorWriter,
): string | null {
  if (!channelFunction) return getRGBValues(value) ? themeChannels('rgb', value, writer) : null;
  const hasChannels = getValueTokens(value).length >= 3 || readChannelReference(value)?.fallback;
  return hasChannels ? themeChannels(channelFunction, value, writer) : null;
}
