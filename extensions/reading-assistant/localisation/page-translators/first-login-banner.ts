/*
 * Rewrites the first-login banner in Chinese around nodes that are already on the page. The new
 * text is parsed apart from the page, the link to the tips and the form are worked into it, and
 * the banner's children are then swapped in one step. The mark set at the end makes later runs
 * skip the banner.
 */
import { parseMarkup } from '../../core/markup.ts';
import { isLocalised, markLocalised } from '../localised-mark.ts';
import { showOnButton } from '../submitted-values.ts';
import { relabel } from './set-text.ts';

const greeting = `
  <p>您好！这似乎是您首次登录 AO3。如需帮助，请查看<a href="/first_login_help">新用户实用技巧</a>或<a href="/faq">我们的常见问题解答</a>。</p>
  <p>如需技术支持，请<a href="/support">联系我们的支持团队</a>。如果您遭遇骚扰，或对我们的<a href="/tos">服务条款</a>（包括<a href="/content">内容政策</a>和<a href="/privacy">隐私政策</a>）有疑问，请<a href="/abuse_reports/new">联系我们的政策与滥用团队</a>。</p>`;

/** The site listens at the banner's form, its × and the link that opens the tips, so these stay. */
export function translateFirstLoginBanner(): void {
  const banner = document.getElementById('first-login-help-banner');
  if (!banner || isLocalised(banner)) return;
  // A form built here has a button without a label and an × without a title; the next lines fill
  // in both, as they do for a form that was found.
  const form = banner.querySelector('form') ?? createForm();
  const button = form.querySelector<HTMLInputElement>('input[name="commit"]');
  if (button) showOnButton(button, '永久关闭此信息');
  form.querySelector('#hide-first-login-help')?.setAttribute('title', '隐藏首次登录帮助横幅');
  const { content } = parseMarkup(greeting);
  const tips = banner.querySelector<HTMLAnchorElement>('a.modal');
  if (tips) {
    tips.title = '首次登录帮助';
    // The link to the tips must stay the first one in the greeting, because this takes the first
    // link it meets as the placeholder.
    content.querySelector('a')?.replaceWith(relabel(tips, '新用户实用技巧'));
  }
  banner.replaceChildren(content, form);
  markLocalised(banner);
}

function createForm(): HTMLFormElement {
  const form = document.createElement('form');
  form.method = 'post';
  form.dataset.remote = 'true';
  const button = Object.assign(document.createElement('input'), { type: 'submit', name: 'commit' });
  const hide = Object.assign(document.createElement('a'), { textContent: '×' });
  hide.id = 'hide-first-login-help';
  hide.dataset.remote = 'true';
  const actions = document.createElement('p');
  actions.className = 'submit actions';
  actions.append(button, ' ', hide);
  form.append(actions);
  return form;
}
