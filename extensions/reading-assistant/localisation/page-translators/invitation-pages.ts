/** The pages where visitors join the queue for an invitation, and ask how far they have come. */
import { isLocalised, markLocalised, markUntilRefilled } from '../localised-mark.ts';
import { showOnButton } from '../submitted-values.ts';
import { translateEnglishDate } from './english-date.ts';
import { relabel } from './set-text.ts';

/**
 * A heading must equal a key in full once trimmed; any other text finds nothing here and keeps its
 * English.
 */
const headings = new Map([
  ['Invitation Requests', '邀请请求'],
  ['Invitation Request Status', '邀请请求状态'],
  ['Request an invitation', '申请邀请'],
]);

const buttons = new Map([
  ['Add me to the list', '添加到列表'],
  ['Look me up', '查找'],
]);

/**
 * Matched against the whole trimmed list item, so the final stop, or its absence in the first key,
 * is part of the key.
 */
const errors = new Map([
  ["Email can't be blank", '电子邮箱 不能为空。'],
  ['Email should look like an email address.', '电子邮箱 格式不正确。'],
  ['Email is already being used by an account holder.', '该电子邮箱地址已被其她账户使用。'],
  ['Email is already part of our queue.', '该电子邮箱地址已在我们的等待名单中。'],
]);

const SPAM_ADVICE = '如果您找不到该邮件，请检查您的垃圾邮件文件夹，它可能被误判为垃圾邮件。';

/** What the site tells of a request, in a text without links. */
const statuses: [pattern: RegExp, chinese: string][] = [
  [
    /^Your invitation was emailed to this address on\s+([\d-]+)\.\s*If you can't find it.*$/s,
    `您的邀请已于 $1 发送至此邮箱地址。${SPAM_ADVICE}`,
  ],
  [
    /^Your invitation was emailed to this address on\s+([\d-]+)\s+and resent on\s+([\d-]+)\.\s*If you can't find it.*$/s,
    `您的邀请已于 $1 发送至此邮箱地址，并于 $2 重新发送。${SPAM_ADVICE}`,
  ],
  [
    /^Because your invitation was sent more than 24 hours ago, you can have your invitation resent\.$/s,
    '由于您的邀请已发送超过 24 小时，您可以要求重新发送邀请。',
  ],
  [
    /^If it has been more than 24 hours since you should have received your invitation.*$/s,
    '如果距离您应收到邀请的时间已超过 24 小时，且垃圾邮件文件夹中也没有找到，您可以在此页面重新发送邀请。',
  ],
  [
    /^There are currently ([\d,]+) people on the waiting list\.\s*We are sending out ([\d,]+) invitations every ([\d,]+) hours\.$/s,
    '当前等待名单上有 $1 人。我们每 $3 小时发送 $2 个邀请。',
  ],
  [
    /^Sorry, we can't find the email address you entered\.?$/s,
    '抱歉，我们无法找到您输入的电子邮箱地址。',
  ],
];

/** Runs again and again: the site fills in the answer to a request without loading a page. */
export function translateInvitationRequestsPage(): void {
  // The class test keeps this to the invitation pages. Nothing here marks main itself, so a later
  // run passes the check again and reaches answers that were filled in since.
  const main = document.querySelector('div#main[class*="invite_requests-"]');
  if (!main || isLocalised(main)) return;
  for (const heading of main.querySelectorAll('h2.heading, h3.heading')) translateHeading(heading);
  // Paragraphs done earlier are read again too, but their Chinese text fits none of the English
  // patterns, so they come back as unknown and stay as they are.
  for (const paragraph of main.querySelectorAll('p')) {
    if (translateParagraph(paragraph)) markUntilRefilled(paragraph);
  }
  translateForms(main);
  translateQueueNotice(main.querySelector('div.flash.notice'));
  // An error that is already Chinese is no key of the map, so repeated runs write nothing here and
  // no mark is needed.
  for (const item of main.querySelectorAll('#error li')) {
    const chinese = errors.get(item.textContent.trim());
    if (chinese) item.textContent = chinese;
  }
  // This heading is overwritten whatever it says, without comparing its text, so the mark is what
  // keeps later runs from writing it again.
  const errorHeading = main.querySelector('#error h4');
  if (errorHeading && !isLocalised(errorHeading)) {
    errorHeading.textContent = '抱歉！我们无法保存此邀请请求，因为：';
    markLocalised(errorHeading);
  }
}

/**
 * The address is carried over from the heading: "Invitation Status for X" becomes "X 的邀请状态".
 * Without that opening, address is undefined and the fixed headings are looked up instead.
 */
function translateHeading(heading: Element): void {
  const text = heading.textContent.trim();
  const [, address] = /^Invitation Status for\s+(.+)$/.exec(text) ?? [];
  const chinese = address ? `${address} 的邀请状态` : headings.get(text);
  if (chinese) heading.textContent = chinese;
}

/** Says whether it knew the paragraph. */
function translateParagraph(paragraph: HTMLParagraphElement): boolean {
  const text = paragraph.textContent.trim();
  // The first fitting pattern wins. The two about an emailed invitation exclude each other, since
  // the first needs a full stop right after the date and the second needs "and resent on". None
  // has the g flag, which would make test() remember a position from one paragraph to the next.
  const status = statuses.find(([pattern]) => pattern.test(text));
  if (status) {
    // The pair is spread into the two arguments of replace, which fills $1 to $3. With 1,200
    // people, 100 invitations and 24 hours the result is "当前等待名单上有 1,200 人。我们每 24 小时发送 100 个邀请。",
    // where $3 comes before $2. Setting textContent removes child elements, so sentences with a
    // link are handled further down.
    paragraph.textContent = text.replace(...status);
    return true;
  }
  if (text.includes('To get a free Archive of Our Own account'))
    return explainInvitations(paragraph);
  if (text.startsWith('You are currently number')) return tellPosition(paragraph, text);
  // The remaining sentences are rebuilt around their link. If it is missing, the English stays and
  // the caller sets no mark.
  const link = paragraph.querySelector('a');
  if (!link) return false;
  if (text.startsWith('If you have already requested an invitation')) {
    // The link element itself is moved into the new sentence, so its address is kept. The text
    // from describeQueue begins with the full stop that ends this clause.
    paragraph.replaceChildren(
      '如果您已提交邀请请求，可',
      relabel(link, '查看自己在等待名单中的位置'),
      describeQueue(text),
    );
    return true;
  }
  if (text.startsWith('You can look again at any time')) {
    paragraph.replaceChildren('您可以随时在', relabel(link, '邀请请求状态页面'), '再次查看。');
    return true;
  }
  if (text.startsWith('Because your invitation was resent more than 24 hours ago')) {
    const advice = '由于您的邀请在 24 小时前已重新发送，您可以再次要求发送，或';
    paragraph.replaceChildren(advice, relabel(link, '联系支持团队'), '。');
    return true;
  }
  return false;
}

function explainInvitations(paragraph: HTMLParagraphElement): boolean {
  // All three links are looked up before anything is changed: if one is missing, the paragraph
  // stays wholly English instead of losing a link.
  const terms = paragraph.querySelector('a[href="/tos"]');
  const content = paragraph.querySelector('a[href="/content"]');
  const privacy = paragraph.querySelector('a[href="/privacy"]');
  if (!terms || !content || !privacy) return false;
  paragraph.replaceChildren(
    '要获取免费的 Archive of Our Own 账户，您需要一份邀请。将您的电子邮箱地址提交到队列，即表示您确认自己已年满 13 周岁；如果您所在的国家或地区要求更高的年龄，才能在没有父母或监护人书面许可的情况下同意处理您的个人数据，则您也已达到该年龄。我们仅会将您的地址用于发送邀请，以及激活和管理您的账户。请在阅读并同意我们的',
    relabel(terms, '服务条款'),
    '（包括',
    relabel(content, '内容政策'),
    '和',
    relabel(privacy, '隐私政策'),
    '）之后再申请邀请。',
  );
  return true;
}

/**
 * Takes the three numbers from the English text, each by its own pattern, so their order in the
 * sentence does not matter. A number that isn't found reads "若干" (some), and the sentence still
 * holds together.
 */
function describeQueue(text: string): string {
  const find = (pattern: RegExp): string => pattern.exec(text)?.[1] ?? '若干';
  const people = find(/currently ([\d,]+) people/);
  const invitations = find(/sending out ([\d,]+) invitations/);
  const hours = find(/every (\d+) hours/);
  return `。目前等待名单上有 ${people} 人。我们每 ${hours} 小时发送 ${invitations} 份邀请。`;
}

function tellPosition(paragraph: HTMLParagraphElement, text: string): boolean {
  // The strong element is put back as it is, so the position keeps its emphasis and needs no
  // parsing.
  const position = paragraph.querySelector('strong');
  // The lazy group leaves a final full stop out of the date: "on or around: March 5, 2025." gives
  // "March 5, 2025", which is then written as "2025 年 3 月 05 日". The text must be trimmed, as the
  // pattern is tied to its end.
  const [, date] = /on or around:\s*(.+?)\.?$/s.exec(text) ?? [];
  if (!position || !date) return false;
  paragraph.replaceChildren(
    '您目前在等待名单上的位置是第 ',
    position,
    ` 位！按照当前速度，您应在 ${translateEnglishDate(date)} 前后收到邀请。`,
  );
  return true;
}

function translateForms(main: Element): void {
  for (const label of main.querySelectorAll(
    'label[for="invite_request_email"], label[for="email"]',
  )) {
    // Compared first because assigning textContent replaces the text node even when the words are
    // the same, and this runs many times.
    if (label.textContent !== '电子邮箱') label.textContent = '电子邮箱';
  }
  // The value of a submit input is both its label and what the form sends, so the Chinese goes
  // through showOnButton and is not assigned here.
  for (const button of main.querySelectorAll<HTMLInputElement>('input[type="submit"]')) {
    const text = buttons.get(button.value);
    if (text) showOnButton(button, text);
  }
  // The text of a button element is not submitted, so it can be replaced directly.
  for (const button of main.querySelectorAll('form button[type="submit"]')) {
    if (button.textContent.trim() === 'Resend Invitation') button.textContent = '重新发送邀请';
  }
}

function translateQueueNotice(notice: Element | null): void {
  // A missing notice counts as empty text, which gives no date and ends the function below. So
  // does a notice already in Chinese.
  const text = notice?.textContent ?? '';
  // The date runs up to ". We strongly recommend" and not to the first full stop, so a stop within
  // the date would not cut it short.
  const [, date] =
    /been added to our queue!.*?around (.+?)\. We strongly recommend/s.exec(text) ?? [];
  if (!notice || !date) return;
  // The match has to end in a word character, so a full stop that closes the sentence is not taken
  // as part of the address.
  const [sender = ''] = /[\w.-]+@[\w.-]*\w/.exec(text) ?? [];
  notice.textContent =
    `您已加入我们的等待名单！您应在 ${translateEnglishDate(date)} 前后收到邀请。` +
    `我们强烈建议您将 ${sender} 添加到通讯录，以免邀请邮件被您的邮件服务商误判为垃圾邮件。`;
}
