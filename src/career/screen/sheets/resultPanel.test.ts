/*
 * Checks what the result panel tells the player about a run. Each row changes one winning run,
 * lets judgeRun rule on it and looks for the expected words in the panel once its tags are gone.
 * The answer stays null, so only the game's own verdict shows.
 */
import { expect, test } from 'vitest';
import type { CarreiraResultado } from '../../rules/phaseRecord';
import { faseById, judgeRun } from '../../rules/phaseRules';
import { resultHtml } from './resultPanel';

const WON = { fim: 'chegou', d: 1e5, t: 1, raspoes: 99, nitro: 8, fugas: 9 } as const;

/** The sixth fase wants 4 s of nitro and the first place. */
test.each<[why: string, Partial<CarreiraResultado>, told: string]>([
  ['too little nitro', { nitro: 3.97, rivais: [9] }, 'Não foi dessa vez Objetivo não cumprido · 4 s de nitro'],
  ['a faster rival', { t: 1e4, nitro: 3.97, rivais: [100] }, 'Não foi dessa vez 2º de 2'],
  ['nothing', { rivais: [9] }, 'Vitória! 1º de 2'],
  ['a crash', { fim: 'bateu', rivais: [9] }, 'Não foi dessa vez Bateu'],
])('a run that lacks %s', (_, ways, told) => {
  const fase = faseById('c1-06');
  if (!fase) throw new Error('The career has no sixth fase.');
  const run = { ...WON, ...ways };
  const attempt = { fase, pecas: [] } as never;
  const panel = String(resultHtml({ attempt, run, verdict: judgeRun(fase, run), answer: null }));
  const text = panel.replace(/<[^>]*>/g, ' ').replace(/\s+/g, ' ');
  expect(text).toContain(told);
  // The 3.97 s must read 3,9: rounded to 4,0 they would seem to meet the goal of 4 s.
  expect(text).toContain(run.nitro === 8 ? '8,0 s' : '3,9 s');
});
