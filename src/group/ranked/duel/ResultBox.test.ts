// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { Game } from '@/core/Game';
import { ResultBox } from './ResultBox';
import type { DuelResult } from './resultHtml';

const won = { won: true, before: 1000, delta: 25, pr: 1025, tier: 'asfalto', div: 2 } as const;

test('the final result takes the place of the one that was being checked, and is drawn once', async () => {
  document.body.innerHTML = '<section id="mpresults"><header></header></section>';
  const game = { ranked: { view: null }, screens: { results: { warm: async () => {} } } } as unknown as Game;
  const box = new ResultBox(game);
  const text = () => document.getElementById('rk-res')?.textContent?.replace(/\s+/g, ' ') ?? '';
  const show = (result: Partial<DuelResult>) => box.show({ a: 'res', id: 'a', ...result }, 1);

  box.clear('a');
  await show({});
  expect(text()).toContain('Resultado sendo conferido…');
  await show({ me: won });
  expect(text()).toContain('Duelo Ranqueado · Vitória');
  expect(text()).toContain('+25 PR');
  await show({ me: { ...won, won: false } });
  await show({});
  await show({ id: 'b', me: { ...won, won: false } });
  expect(text()).toContain('Vitória');
});
