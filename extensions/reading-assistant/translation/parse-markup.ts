/**
 * Reads markup without running or loading anything in it. In a template a row or a list item keeps
 * its tag, which it would lose outside its table or list.
 */
export function parseMarkup(markup: string): HTMLTemplateElement {
  const { head } = new DOMParser().parseFromString(`<template>${markup}</template>`, 'text/html');
  return head.firstElementChild as HTMLTemplateElement;
}
