/*
 * Checks that a letter stored without a rule's number still reads correctly in English: the
 * mailbox fills the number in before the text is translated.
 */
import { expect, test } from 'vitest';
import type { Reason } from '../http/reasons';
import { inLanguage } from '../push/inLanguage';
import { TestServer } from '../testing/TestServer';
import { sendLetter } from './letters';

// The third row stores no realField, so the earlier 30 is filled in; in the fourth the letter's
// own 40 wins over it.
test.each([
  ['meet.kingText', {}, 'for 7 days'],
  ['mod.inviteText', {}, 'within 7 days'],
  ['tournament.prizeGold', { place: '2' }, 'than 30 '],
  ['tournament.prizeGold', { place: '2', realField: '40' }, 'than 40 '],
])('a letter %s with %j says "%s" abroad, also when it was written without that number', async (key, values, words) => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const text: Reason = { text: 'As it was written.', key: [key, values] };
  sendLetter(server.backEnd, ana.id, { source: 'admin:mail', title: text, text });
  const [letter] = (await ana.ok('GET /api/mail')).mail;
  expect(inLanguage({ text: letter.text, key: letter.i18n.text }, 'en')).toContain(words);
});
