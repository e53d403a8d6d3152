import { m } from './tessaline/index.ts';
import type { Child } from './tessaline/index.ts';

/** What stands above the settings and the editors. */
export function PageHeader({ title }: { title: string }): Child {
  return m(
    'header',
    null,
    m('img', { id: 'logo', src: '../assets/images/noctilumen-type.svg', alt: 'Noctilumen' }),
    m('h1', { id: 'title' }, title),
  );
}
