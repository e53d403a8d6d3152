/*
 * Puts the prompt for accepting the terms into Chinese piece by piece, leaving the prompt and its
 * controls in place. Plain texts are set directly, while the two paragraphs with links are built
 * from markup. A piece that is not found is passed over, and the prompt is marked at the end so
 * that this happens once.
 */
import { isLocalised, markLocalised } from '../localised-mark.ts';
import { parseMarkup } from '../../core/markup.ts';
import { showOnButton } from '../submitted-values.ts';
import { setText } from './set-text.ts';

const content = `用户可以在 AO3 上创建作品、书签、评论、标签和其她<a href="/tos_faq#define_content">内容</a>。您发布的任何内容都可能对公众、AO3 用户和 AO3 工作人员可见。请谨慎分享个人信息，例如您的姓名、邮箱、年龄、所在地、人际关系、性别或性取向、种族或族裔背景、宗教或政治观点，以及您在其她站点的用户名。`;
const policies =
  '想了解更多信息，请查看我们的<a href="/tos">服务条款</a>（包括<a href="/content">内容政策</a>和<a href="/privacy">隐私政策</a>）。';

/** Only texts change: the site watches the boxes and the button. */
export function translateTOSPrompt(): void {
  const prompt = document.querySelector('div#tos_prompt');
  if (!prompt || isLocalised(prompt)) return;
  setText(prompt, 'h2.heading span', 'AO3 作品库');
  setMarkup(prompt.querySelector('.agreement p:first-of-type'), content);
  setMarkup(prompt.querySelector('.agreement p:nth-of-type(2)'), policies);
  const agreement = prompt.querySelector('label[for="tos_agree"]');
  const text = agreement?.textContent ?? '';
  // The year is taken from the label, so the Chinese names the same terms as the site: "2024"
  // there gives "2024 年服务条款". Without a year the label stays as it is.
  const [year] = /\d{4}/.exec(text) ?? [];
  if (agreement && year && /I have read|我已阅读/.test(text)) {
    agreement.textContent = `我已阅读并理解 ${year} 年服务条款，包括内容政策和隐私政策。`;
  }
  setText(
    prompt,
    'label[for="data_processing_agree"]',
    '我同意在美国及其她司法管辖区处理我的个人数据，以便向我提供 AO3 及其相关服务。我知悉这些地区的数据隐私法律可能与我所在司法管辖区的不同。更多详情请参阅隐私政策。',
  );
  // An input shows its value, which a form would also submit, whereas a button element shows its
  // text; hence the two ways of writing the same label.
  const button = prompt.querySelector('#accept_tos');
  // Users who are logged in have it in a form.
  if (button instanceof HTMLInputElement) showOnButton(button, '我同意/认可上述条款');
  else if (button) button.textContent = '我同意/认可上述条款';
  markLocalised(prompt);
}

/**
 * Replaces all that the element held; if there is no element, the markup is not even parsed.
 */
function setMarkup(element: Element | null, markup: string): void {
  element?.replaceChildren(parseMarkup(markup).content);
}
