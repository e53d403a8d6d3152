/**
 * Reads markup without running or loading anything in it. In a template a row or a list item keeps
 * its tag, which it would lose outside its table or list.
 */
export function parseMarkup(markup: string): HTMLTemplateElement {
  const { head } = new DOMParser().parseFromString(`<template>${markup}</template>`, 'text/html');
  return head.firstElementChild as HTMLTemplateElement;
}

/** Writes a text as markup. */
export function escapeText(text: string): string {
  return text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('\u00A0', '&nbsp;');
}
