/*
 * Checks the markup that mentionHtml makes of a chat line when the mentioned players are given as
 * plain names and the reader is called "ana".
 */
import { expect, test } from 'vitest';
import { mentionHtml } from './mentions';

const chip = (name: string, isMe = false) => `<b class="mn-chip${isMe ? ' mn-me' : ''}" translate="no">@${name}</b>`;

test.each([
  ['oi @piloto7!', `oi ${chip('Piloto7')}!`],
  ['x@piloto7 @piloto77 @outro', 'x@piloto7 @piloto77 @outro'],
  ['@Ana 2 e @ANA', `${chip('Ana 2')} e ${chip('Ana', true)}`],
  ['<i>@a(b</i>', `&#60;i&#62;${chip('a(b')}&#60;/i&#62;`],
])('%s', (text, markup) => {
  expect(String(mentionHtml(text, ['Piloto7', 'Ana', 'Ana 2', 'a(b'], 'ana'))).toBe(markup);
});
