/** Pages that nobody here wrote, from packages that ship complete sites. */
export const realPages = [
  'admin.example',
  'admin.example/login.html',
  'blog.example',
  'framework.example/components/cards.html',
  'framework.example/elements/forms.html',
  'landing.example',
  'material.example/pages/dashboard.html',
  'reference.example/classes/Path.html',
  'resume.example',
  'soft.example/pages/billing.html',
  'widgets.example',
];
