// A small virtual DOM: views are described by specs and brought into the page in place.
export { compose } from './compose.ts';
export { getComponentContext } from './component-context.ts';
export { withForms } from './forms.ts';
export { render, sync } from './render.ts';
export { Fragment, m } from './spec.ts';
export { useState, withState } from './state.ts';
export { isBeingTyped } from './typed-field.ts';
export type * from './types.ts';
