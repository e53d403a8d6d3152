/*
 * Turns four kinds of flash notice into Chinese by running four patterns over the markup of each.
 * Every pattern is anchored at the start and expects different English words there, so at most one
 * of them fits a notice. A notice that none fits is not written to.
 */
import { isLocalised } from '../localised-mark.ts';
import { rewriteMarkup } from '../rewritten-markup.ts';

const SUBSCRIBED =
  /^\s*You are now following (.+?)\. If you'd like to stop receiving email updates, you can unsubscribe from (<a href="[^"]*">)your Subscriptions page<\/a>\.\s*$/s;
const UNSUBSCRIBED = /^\s*You have successfully unsubscribed from (.+?)\.\s*$/s;
/**
 * This pattern has no anchor at the end, so whatever follows its first sentence stays in the
 * notice untranslated.
 */
const UNFAVORED = /^\s*You have successfully removed (.+?) from your favorite tags\./s;
const FAVORED =
  /^\s*You have successfully added (.+?) to your favorite tags\. You can find them on the <a href="\/">[^<]*<\/a>\.\s*$/s;

/** Notices with a title or a tag in them, which goes back as it came. */
export function translateFlashMessages(): void {
  for (const notice of document.getElementsByClassName('flash notice')) {
    if (isLocalised(notice)) continue;
    const markup = notice.innerHTML;
    const translated = markup
      .replace(
        SUBSCRIBED,
        '您已订阅 $1 。如果您想停止接收邮件更新提醒，可以在$2订阅列表</a>页面取消订阅。',
      )
      .replace(UNSUBSCRIBED, '您已成功取消对 $1 的订阅。')
      .replace(UNFAVORED, '您已成功将 $1 从收藏的标签中移除。')
      .replace(
        FAVORED,
        '您已成功将 $1 添加到收藏标签列表。您可以在 <a href="/">Archive 首页</a>上找到它们。',
      );
    if (translated !== markup) rewriteMarkup(notice, translated);
  }
}
