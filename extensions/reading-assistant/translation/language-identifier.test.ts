/*
 * Checks the codes given for short samples such as titles, tags and sentences, some decided by
 * script and others by words or statistics.
 */
import { expect, test } from 'vitest';
import { identifyLanguage } from './language-identifier.ts';

// The stray の is 1 of 14 letters, under a tenth, so that text stays Chinese. The ë in "Fëanor"
// rules out the English default for short plain text, and "Hi 5!" has too few letters.
test.each([
  { text: 'She said “I don’t know” — and left.', language: 'eng' },
  { text: 'Harry Potter/Draco Malfoy', language: 'eng' },
  { text: 'Sanctuary', language: 'eng' },
  { text: 'Silver & Gold', language: 'eng' },
  { text: 'Gojo Satoru, Geto Suguru, Fluff, Angst', language: 'eng' },
  { text: 'Harry y Draco se encuentran en la torre', language: 'spa' },
  { text: 'Ella no sabía qué decir cuando él entró.', language: 'spa' },
  { text: 'Saya tidak tahu apa yang harus saya lakukan.', language: 'ind' },
  { text: 'Она не знала, что сказать.', language: 'rus' },
  { text: '她不知道该说什么，于是回家了。', language: 'cmn' },
  { text: '她不知道該說什麼，於是回家了。', language: 'cmn-Hant' },
  { text: '我の故事，还没有结束，你们等着吧', language: 'cmn' },
  { text: '彼女は何と言えばいいのか分からなかった。', language: 'jpn' },
  { text: 'Harry는 무슨 말을 해야 할지 몰랐다.', language: 'kor' },
  { text: 'Maedhros/Fingon, Fëanor', language: 'und' },
  { text: 'Hi 5!', language: 'und' },
])('takes "$text" for $language', async ({ text, language }) => {
  expect(await identifyLanguage(text)).toBe(language);
});
