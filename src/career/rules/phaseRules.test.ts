/*
 * Checks the career rules and the rivals' pace model against the career's own fases, so retuning a
 * fase or a table can move the numbers expected here. `fase` fetches a fase by id and `arrived`
 * fills in a run, and the rules are then called on both. The 23.65 s first found for the rival of
 * `c1-01` is also what the judged runs further down are set around.
 */
import { expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import type { CarreiraResultado } from './phaseRecord';
import * as rules from './phaseRules';
import { type PaceOpponent, paceInit, paceStep, startLanes } from './rivalPace';
import { cruiseTime, fastestTime, judgedRivalTimes, rivalForca } from './rivalStrength';

function fase(id: string, procurado?: number) {
  const found = rules.faseById(id, procurado);
  if (!found) throw new Error(`There is no fase ${id}.`);
  return found;
}

const arrived = (run: Partial<CarreiraResultado>): CarreiraResultado => ({
  fim: 'chegou',
  d: 9000,
  t: 20,
  raspoes: 0,
  nitro: 0,
  fugas: 0,
  ...run,
});

test('a rival reaches the line when its strength says, and a better car makes it a little quicker', () => {
  expect([1500, 3000, 4000, 8000].map(cruiseTime)).toEqual([30.75, 57.85, 74.85, 138.5].map((s) => expect.closeTo(s)));
  expect([1500, 4000, 8000].map((m) => fastestTime(m))).toEqual([17.85, 44.25, 83.85].map((s) => expect.closeTo(s)));
  const first = fase('c1-01');
  expect(rivalForca(first, 0)).toEqual({ fim: 23.65, forca: expect.closeTo(0.46) });
  // The strength is looked up as for car level 0, so only the finish time changes.
  expect(rivalForca(rules.withCarro(first, 25), 0)).toEqual({ fim: 23.35, forca: rivalForca(first, 0).forca });
  // The target time is now slower than even strength 0 drives, so the search ends at its lower
  // bound.
  expect(rivalForca(rules.withAdapt(first, 1.5), 0).forca).toBeLessThan(0.001);
  // 5 s is below 0.98 of the fastest possible time, so the simulated time counts instead.
  expect(judgedRivalTimes(first, [5])).toEqual([23.65]);
  expect(judgedRivalTimes(first, [Number.NaN])).toEqual([23.65]);
});

test('a rival answers nitro after its reaction, and has none in the fog', () => {
  const ahead: PaceOpponent = { d: 10, v: 60, boosting: true };
  const rival = paceInit(fase('c1-01'), 0);
  // Enough to answer nitro (0.3) but too little to fire unprompted (0.92).
  rival.tank = 0.4;
  const steps = Array.from({ length: 8 }, () => paceStep(rival, 0.05, ahead, false) && rival.boost);
  // A reaction of 0.35 s takes seven steps of 0.05 s, so index 6 is the earliest; rounding may
  // cost one more.
  expect(steps.indexOf(true)).toBeGreaterThanOrEqual(6);

  const foggy = paceInit(fase('c1-16'), 0);
  foggy.tank = 1;
  // Both ends of the fog count as inside it. The tank stays full, so nitro fires again right
  // after.
  const burns = [899, 900, 2400, 2401].map((d) => {
    foggy.d = d;
    return paceStep(foggy, 0.05, null, false) && foggy.boost;
  });
  expect(burns).toEqual([true, false, false, true]);
});

test('nobody starts inside another car', () => {
  expect(startLanes([0], laneX(2))).toEqual([3]);
  const grid = startLanes([6, 6, -6, -6], laneX(1));
  expect(new Set(grid.slice(0, 2)).size).toBe(2);
  expect(new Set(grid.slice(2)).size).toBe(2);
  // All four start within 10 m of the player's line, which bars the player's lane to them.
  expect(grid).not.toContain(1);
});

test('a run is judged by place and objectives, and the third estrela needs the second', () => {
  const first = fase('c1-01');
  // The rival's 23.65 is not below 23.655 - 0.01, so the player keeps first place.
  expect(rules.judgeRun(first, arrived({ t: 23.655, raspoes: 4 }))).toEqual({ venceu: true, estrelas: 3, pos: 1 });
  expect(rules.judgeRun(first, arrived({ t: 23, raspoes: 3 }))).toEqual({ venceu: true, estrelas: 1, pos: 1 });
  expect(rules.judgeRun(first, arrived({ t: 23.7 }))).toEqual({ venceu: false, estrelas: 0, pos: 2 });
  // Traffic has held up the rival for long.
  expect(rules.judgeRun(first, arrived({ t: 40, rivais: [41] }))).toEqual({ venceu: true, estrelas: 1, pos: 1 });
  expect(rules.judgeRun(fase('c1-04'), arrived({ fim: 'bateu' }))).toEqual({ venceu: false, estrelas: 0, pos: 5 });
  expect(rules.judgeRun(fase('c3-06'), arrived({ fugas: 1 })).venceu).toBe(false);
});

test('fases open one after another, and pay more and more', () => {
  expect(rules.faseLiberada(fase('c1-01'), {})).toBe(true);
  // Only the fase directly before counts, however many estrelas an earlier one has.
  expect(rules.faseLiberada(fase('c2-01'), { 'c1-19': { e: 3 } })).toBe(false);
  expect(rules.faseLiberada(fase('c2-01'), { 'c1-20': { e: 1 } })).toBe(true);
  const gold = (id: string) => Object.values(rules.premiosOf(fase(id)));
  expect(gold('c1-01')).toEqual([55, 21, 32, 0, '', 6]);
  expect(gold('c12-16')).toEqual([1050, 220, 430, 400, 'cilindro', 105]);
});

test('the escape race and the copies for a player keep within their bounds', () => {
  // Levels are cut to whole numbers from 1 to 5, then added to 120000.
  expect([0, 2.9, 9, Number.NaN].map((level) => fase('fuga', level).seed)).toEqual([120001, 120002, 120005, 120001]);
  expect(fase('fuga', 4)).toMatchObject({ meta: 3100, transito: 1.2, pista: { rodovia: 2 } });
  const first = fase('c1-01');
  expect([30, 12.7, Number.NaN].map((level) => rules.withCarro(first, level).carro ?? 0)).toEqual([25, 12, 0]);
  // A factor of 0 counts as none and gives 1, not the lower bound of 0.7.
  expect([2, 0.91234, 0].map((factor) => rules.withAdapt(first, factor).adapt ?? 1)).toEqual([1.5, 0.912, 1]);
});

test('an objective reads as it is meant in its fase', () => {
  const lines = (id: string) => fase(id).vitoria.map((goal) => rules.objetivoText(fase(id), goal));
  expect(['c1-01', 'c1-04', 'c1-05', 'c1-18', 'c3-06', 'c12-02'].flatMap(lines)).toEqual([
    ...['Vença o racha', 'Chegue entre os 3 primeiros', 'Chegue ao ponto de fuga', 'Chegue sem bater'],
    ...['Chegue sem bater', 'Despiste a polícia 2 vezes', 'Chegue em 1º'],
  ]);
});
