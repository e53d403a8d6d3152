/*
 * Feeds the site's long notices to a running assistant and checks that no run of English words is
 * left. The fragments at the top are shared by several pages and are put together with the rest in
 * a table from path to markup. The test loads one empty page, then goes through the table in the
 * browser: it sets the address, swaps the content, gives the assistant one turn and searches the
 * text for English. What it finds is gathered by path, so a single run reports the failures of the
 * whole table.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../../harness/index.ts';

/**
 * Ends the notes about skins. Its only text is a question mark, and the title is an attribute,
 * which the search for English does not read.
 */
const help = '<a class="help" title="Help" href="/help/x.html">?</a>';
/**
 * Sits in the middle of some sentences and at the end of others, so the words around it are split
 * into separate text nodes. Left in English before "for help", it would be found as "upport for
 * help", as the search skips capitals.
 */
const support = '<a href="/support">contact Support</a>';
/**
 * Two of the four "Sorry!" messages end with this link and the other two with "log in now", so the
 * same beginning has to work with either end.
 */
const invitation = '<a href="/invite_requests">request an invitation to join</a>';
/**
 * Stands in the notices about blocking, while the link to the blocked users stands in those about
 * muting: each of the two pages refers to the other.
 */
const muted = '<a href="/users/owl/muted/users">your Muted Users page</a>';
const blocked = '<a href="/users/owl/blocked/users">your Blocked Users page</a>';
/**
 * Both notices about muting close with a paragraph that has nothing but an ellipsis before this
 * link, so there are no opening words to know it by.
 */
const defaultSkin =
  '<a href="/faq/skins-and-archive-interface#restoresiteskin">instructions for reverting to the default site skin</a>';
/**
 * Two links inside one sentence, with words before, between and after them. The page for error 502
 * goes on with "if this keeps happening" and the one for 507 stops here, so the end of the
 * sentence differs.
 */
const accounts =
  'follow <a href="https://bsky.app/">@status.archiveofourown.org</a> on Bluesky or <a href="https://ao3org.tumblr.com">ao3org</a> on Tumblr for updates';
/**
 * The ellipsis takes the place of the middle, as in the other passages, so a comparison with the
 * full English text would fail. The emphasised "not" splits the sentence into several nodes. It is
 * used for a new work and a new chapter, but not for an import.
 */
const textNotice =
  '<fieldset class="work text"><p class="notice"><strong>Note:</strong> Text entered in the posting form is <strong>not</strong> … copy of your work.</p></fieldset>';
/**
 * Stands on the pages for a new work, an import and a new chapter. The ellipsis falls between its
 * two links, so both links lie in the parts that are known.
 */
const contentNotice =
  '<fieldset class="create"><p class="notice">All works on AO3 must comply with our <a href="/content">Content Policy</a>. … <a href="/tos_faq#content_faq">Terms of Service FAQ</a>.</p></fieldset>';
/**
 * Shared by the pages for a new work and for an import, which have the same path and differ only
 * in their query.
 */
const tagLimits =
  '<p class="note">Tags are comma separated, 150 characters per tag. Fandom, … count toward this limit.</p>';

/** The site's long texts by the page they stand on: it changes their middle now and then. */
const passages: Record<string, string> = {
  '/any': `
    <div class="flash notice">You are now listed as a co-creator on <a href="/works/1">Low Tide</a>.</div>
    <div class="flash error"><a href="/collections/x">Lamps</a> is closed to new submissions.</div>
    <div class="flash error">The collection <a href="/collections/x">Lamps</a> is not currently open.</div>
    <div class="flash notice"><ul><li>Tip: You can preview any archive page you want by … "?site_skin=929" … </li></ul></div>
    <div class="flash notice">If the email address you entered is currently … to reset your password.</div>
    <div class="flash notice">Your password has been changed. To protect your account, … with your new password.</div>
    <div class="flash error">Your password was incorrect. … ${support} for help.</div>
    <div class="flash error">Your old password was incorrect. … ${support} for help.</div>
    <div class="flash error">Password resets are disabled for that user. For more information, please <a href="/abuse_reports/new">contact our Policy &amp; Abuse team</a>.</div>
    <div class="flash error">Sorry, additional invitations are unavailable. Please <a href="/invite_requests">use the queue</a>! … ${support}. … <a href="https://x.example/">contact Open Doors</a>.</div>
    <h2 class="heading">Session Expired</h2>
    <p>Your current session has expired and we … <a href="https://x.example/">clearing your cache</a> … continue to experience problems.</p>
    <div><h3 class="heading">Sorry!</h3><p>This work is only available to registered users … ${invitation}.</p></div>
    <div><h3 class="heading">Sorry!</h3><p>This work is only available to registered users … log in now.</p></div>
    <div><h3 class="heading">Sorry!</h3><p>Commenting on this work is only available to registered users … ${invitation}.</p></div>
    <div><h3 class="heading">Sorry!</h3><p>Commenting on this work is only available to registered users … log in now.</p></div>
    <p class="notice">This work is part of an ongoing challenge and will be revealed soon! You can find details here: <a href="/collections/x">Lamps</a></p>
    <p>You have made too many requests … before trying again.</p>
    <p>If you are receiving this error repeatedly, … fewer pages at a time.</p>
    <p>The page was responding too slowly. Please try again … a few minutes.</p>
    <p>If you're having trouble viewing the page, you can ${support}.</p>
    <p class="message footnote">If you accept cookies from our site and … "Yes, Continue" … never be asked again.</p>
    <p class="notice">Works and bookmarks listed here have been added … listed in the collection.</p>
    <div class="error-502"><p>Check our <a href="https://www.otwstatus.org">status page</a> and ${accounts} if this keeps happening.</p></div>
    <div class="error-507"><h3 class="heading">AO3 is temporarily down for maintenance.</h3><p>Check our <a href="https://www.otwstatus.org">status page</a> and ${accounts}.</p></div>
    <p class="note">Follow AO3 on Bluesky or Tumblr for status … <a href="https://www.transformativeworks.org/where-find-us/">Organization for Transformative Works' news outlets</a> … on our other projects!</p>`,
  '/signup': `
    <p class="note">You need to be at least 13 years old … when the time comes.)</p>
    <p>Before you begin using AO3, you must agree … <a href="/tos">Terms of Service (opens in new window)</a>, … <a href="/content">Content Policy (opens in new window)</a> … <a href="/privacy">Privacy Policy (opens in new window)</a>.</p>
    <label for="user_registration_data_processing">By checking this box, you consent to the processing … refer to our Privacy Policy.</label>
    <div class="userstuff">
      <p>If you haven't received this email within 24 hours, … please ${support} for help.</p>
      <p><strong>Important!</strong> You must activate your account within 14 days … using the same invitation.</p>
    </div>`,
  '/users/owl':
    '<p class="alt message">You don\'t have anything posted under this name yet. … <a href="/works/new">post a new work</a> or maybe <a href="/external_works/new">a new bookmark</a>?</p>',
  '/users/owl/preferences':
    '<label>Do not allow guests to reply to my comments … for your works separately).</label>',
  '/users/owl/change_username': `<div class="caution notice"><p>For information on how changing your username will affect your account, … ${support}.</p></div>`,
  '/users/owl/stats': `
    <p>You currently have no works posted to the … bookmarks of your works.</p>
    <p>Users can also see how many subscribers they … viewed or downloaded their works.</p>`,
  '/users/owl/blocked/users': `
    <div class="notice"><p>You can block up to 2,000 users. Blocking a user … ${muted}.</p></div>
    <div class="caution notice"><p>Are you sure you want to <strong>block</strong> heron? Blocking a user prevents them from:</p> … <p> … ${muted}.</p></div>
    <div class="caution notice"><p>Are you sure you want to <strong>unblock</strong> heron? Unblocking a user allows them to resume:</p> … </div>`,
  '/users/owl/muted/users': `
    <div class="notice"><p>You can mute up to 2,000 users. Muting a user: … ${blocked}.</p><p> … ${defaultSkin}.</p></div>
    <div class="caution notice"><p>Are you sure you want to <strong>mute</strong> heron? Muting a user: … </p><p> … ${blocked}.</p><p> … ${defaultSkin}.</p></div>`,
  '/skins': `<p class="notes">A site skin lets you change the way … are shown to others. ${help}</p>`,
  '/skins/new': `
    <p class="notes">This form allows you to create a new … "Work Skin" … "Site Skin" … skin you are creating. ${help}</p>
    <p class="notes">This wizard only creates site skins. … <a href="/skins/new?skin_type=WorkSkin">create a work skin</a> … works that you post. ${help}</p>
    <p class="notes">You may wish to refer to this <a href="https://www.w3schools.com/colors/colors_names.asp">handy list of colors</a>.</p>`,
  '/works/new': `${tagLimits}${textNotice}${contentNotice}`,
  '/works/new?import=true': `${tagLimits}${contentNotice}
    <p class="important">Please note! Fanfiction.net, Wattpad.com, and Quotev.com do … imports from their sites.</p>`,
  '/works/1/chapters/new': `${textNotice}${contentNotice}`,
  '/users/owl/works/edit_multiple':
    '<p class="caution notice">Your edits will <strong>replace</strong> the existing values! … it will remain unchanged.)</p>',
  '/works/1':
    '<p class="notice">This work\'s creator has chosen to moderate comments … approved by the creator.</p>',
  '/works/1/edit': '<p>Are you sure you want to delete this work? … and CANNOT BE UNDONE!</p>',
  '/orphans/new': `
    <p class="caution notice">Orphaning will <strong>permanently</strong> remove all identifying data from … have left on them.</p>
    <p class="caution notice">Orphaning a work removes it from your account … <strong>… edit or delete it.</strong></p>
    <p class="caution notice">Unless another one of your pseuds is listed … <strong>… edit or delete them.</strong></p>
    <p class="caution notice">Orphaning will <strong>permanently</strong> remove your username and/or pseud from … logged into this account.</p>
    <p class="caution notice">Orphaning will automatically remove your personal information from <strong>bylines only</strong>. … <strong>… in these places yourself</strong>.</p>`,
  '/tag_sets/1/nominations/new': `
    <ul>
      <li>The tag set moderators might change or leave … your nomination was included).</li>
      <li>Nominations are not forever! Don't be confused if … have been cleaned up.</li>
    </ul>
    <div id="modal"><div class="content userstuff"><p>You only need to specify the fandom if … sort out new tags.</p></div></div>`,
  '/tag_sets/1': `
    <p class="notice">The following characters and relationships don't seem to … set up associations for them.</p>
    <p class="notice">The moderators have chosen not to make the … while nominations are underway).</p>`,
  '/tag_sets/new': `
    <ul><li>Tag names have to be unique. If necessary … used for the show.</li></ul>
    <form><fieldset><p class="notes">To add or remove an owner or moderator, … owner of a tag set.</p></fieldset></form>
    <div id="nomination_limits"><ul class="notes">
      <li>If you allow <em>both</em> fandoms and characters/relationships in the … <strong>per fandom</strong>.</li>
      <li>If that's not what you want, you can … in your challenge settings.</li>
    </ul></div>
    <div id="modal"><div class="content userstuff">
      <p>Tag associations let you set up associations between … in a given fandom.</p>
      <p>Note: if the wranglers have already set up … actually in your set.</p>
      <p>If you're not sure how this might work, … out the sign-up form!</p>
    </div></div>`,
  '/external_works/new': `
    <div class="post bookmark"><p>Bookmark external works with the <a href="javascript:void 0" title="Add">AO3 External Bookmarklet</a>. This is a … <cite>Bookmark This Link</cite> or <cite>Bookmark Link</cite>).</p></div>
    <p>Creator's Tags (comma separated, 150 characters per tag). Only … count toward this limit.</p>`,
  '/collections/lamps/signups/new':
    '<p class="notes notice">Challenge maintainers will have access to the email … you about the challenge.</p>',
  '/collections/new': `
    <h3 class="heading">Suggestions</h3>
    <ul class="notes">
      <li>Only registered users can post, so you don't … <em>is</em> a mistaken submission.</li>
      <li>The best way to set up a regular … subcollection for each challenge.</li>
      <li>If you limit membership for each challenge (e.g., … post in every subcollection.</li>
    </ul>
    <dl>
      <dd><ul class="notes"><li>Each collection can have one icon</li><li> … </li><li> … pixels for best results</li></ul></dd>
      <dd><ul class="notes"><li>As a challenge owner, you may have access … </li><li> … termination of your account.</li></ul></dd>
    </dl>
    <fieldset class="profile"><p class="note">Tip: if this is a subcollection or challenge, … from your parent collection.</p></fieldset>
    <p id="gift-notification-field-description">This will be sent out with each work … Plain text only.</p>`,
  '/admin_posts/1': `<p class="notice">Sorry, this news post doesn't allow non-Archive users … ${support} … any feedback or questions.</p>`,
  '/faq': `
    <p class="notice">The FAQs are currently being updated and translated … back later for updates.</p>
    <p class="notes">Some commonly asked questions about the Archive are … <a href="/tos_faq?language_id=en">TOS FAQ</a> … <a href="/known_issues?language_id=en">Known Issues</a> … <a href="/support?language_id=en">contact Support</a>.</p>`,
  '/site_map':
    '<ul><li>The Archive of Our Own is a project of the <a href="https://transformativeworks.org"><acronym title="Organization for Transformative Works">OTW</acronym></a></li></ul>',
  '/abuse_reports/new': `
    <p>Please ensure this link leads to the page … the description field below.</p>
    <p>Please specify why you are contacting us and/or … "commercial activities", etc.)</p>
    <p id="comment-field-description">Explain how the content you are reporting violates our <a href="/content">Content Policy</a> or <a href="/tos">Terms of Service</a>. … <a href="#reporthow">… </a> … will remain confidential.</p>`,
};

test('long texts are known by how they begin and end', async () => {
  // The page starts with an empty main element, which the loop fills, so nothing but the passages
  // themselves can be found in it.
  answer('archiveofourown.org/start', { body: '<!doctype html><div id="main"></div>' });
  const page = await openPage('archiveofourown.org/start');
  // The assistant has to be at work before the first passage goes in. The passages then reach it
  // as changes to an open page, and the short wait in the loop is enough.
  await page.waitForFunction(() => window.yarrowen_running);
  // The table goes in as an argument because the function can't see this module from the browser.
  // It is async, and evaluate waits for its promise before it hands back the result.
  const left = await page.evaluate(async (markups) => {
    const english: Record<string, string[]> = {};
    for (const [path, markup] of Object.entries(markups)) {
      // The address changes without a load, so the assistant keeps running. It comes before the
      // markup, so that whatever looks at the new content finds the path that belongs to it.
      history.pushState(null, '', path);
      const main = document.getElementById('main')!;
      const { body } = new DOMParser().parseFromString(markup, 'text/html');
      // This also takes out the passage before, so its words can't be counted for the next path.
      // The list of child nodes is live, and spreading it copies it before the nodes move over.
      main.replaceChildren(...body.childNodes);
      // Callbacks of mutation observers run as microtasks, so they are done before this timer
      // fires. Without the pause the text would be read in the same turn in which it was put in,
      // before an observer could have touched it. There is no polling here: a translation that
      // takes longer counts as missing.
      await new Promise((resolve) => setTimeout(resolve));
      // Finds three or more words of small letters with single spaces between them. A capital ends
      // a run but the rest of its word can begin one: "Plain text only" gives "lain text only",
      // while "Low Tide" gives nothing. Names such as Lamps or heron may therefore stay. As
      // textContent joins the nodes, a sentence that runs through a link or emphasis is still
      // found.
      const sentences = main.textContent.match(/[a-z']+(?: [a-z']+){2,}/g);
      // Without a match the result is null and the path gets no entry, so the object stays empty
      // when nothing is left.
      if (sentences) english[path] = sentences;
    }
    return english;
  }, passages);
  // A failure prints the paths together with the English words that remained on them.
  expect(left).toEqual({});
});
