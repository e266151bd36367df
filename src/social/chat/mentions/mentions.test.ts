/*
 * Checks how mentions given as records become chips in a chat line, and when a line counts as
 * calling the reader.
 */
import { expect, test } from 'vitest';
import { mentionHtml, mentionsMe } from './mentions';

const chip = (name: string, isMe = false) => `<b class="mn-chip${isMe ? ' mn-me' : ''}" translate="no">@${name}</b>`;
const called = (...names: string[]) => names.map((n) => ({ n }));

test.each([
  ['oi @piloto7!', `oi ${chip('Piloto7')}!`],
  ['x@piloto7 @piloto77 @outro', 'x@piloto7 @piloto77 @outro'],
  ['@Ana 2 e @ANA', `${chip('Ana 2')} e ${chip('Ana', true)}`],
  ['@todos @Quarto', '@todos @Quarto'],
])('%s', (text, markup) => {
  expect(String(mentionHtml(text, called('Piloto7', 'Ana', 'Ana 2', 'Quarto'), 'ana'))).toBe(markup);
});

test('a name is no pattern and no markup, and only the staff calls everybody', () => {
  expect(String(mentionHtml('<i>@a(b</i>', called('a(b'), ''))).toBe(`&#60;i&#62;${chip('a(b')}&#60;/i&#62;`);
  expect(String(mentionHtml('oi @Todos, a@aqui', [], '', 'all'))).toBe(
    'oi <b class="mn-chip mn-bc">@Todos</b>, a@aqui',
  );
  // An empty own name is not called even by 'all'.
  expect([mentionsMe([], 'Ana', 'here'), mentionsMe(called('ANA'), 'Ana'), mentionsMe([], '', 'all')]).toEqual([
    true,
    true,
    false,
  ]);
});
