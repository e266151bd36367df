/*
 * Pins the finished career data, so that an edit to one fase cannot shift the order, the balance
 * or the wording unnoticed. The expected tables are literal numbers and have to be changed
 * together with the data. Order and ids are compared first, then how often each value occurs, then
 * the limits of each chapter and of each fase. The last test runs once per language and switches
 * the active language before it reads a text.
 */
import { expect, test } from 'vitest';
import { LANGS } from '@/base/languages';
import { setActiveLang, trData } from '@/shell/text/texts';
import type { CarreiraFase } from '../rules/phaseRecord';
import { objetivoBound as bound } from '../rules/phaseRules';
import { cruiseTime } from '../rules/rivalStrength';
import { faseText } from '../screen/careerNames';
import { CARREIRA_CAPITULOS, CARREIRA_FASES } from './careerPhases';

/** "a 2, b 1": how often each value occurs. */
function tally(values: readonly (string | number | undefined)[]): Record<string, number> {
  const counts: Record<string, number> = {};
  // Undefined values are skipped, but an empty string or 0 is counted. A table of an optional
  // field may therefore add up to less than 200, as `visual` does with 30.
  for (const value of values) if (value !== undefined) counts[value] = (counts[value] ?? 0) + 1;
  return counts;
}

/**
 * Vite resolves this call at build time, so the pattern has to be a literal. With `eager` the
 * modules are there at once, not as functions that load them.
 */
const chapterTexts = import.meta.glob<{ keys: Record<string, Record<string, string>> }>(
  '../../../translations/career/chapters*.json',
  { eager: true },
);
/**
 * One flat list of all chapter files; if a key occurred twice, the later entry would win in
 * `Object.fromEntries` below.
 */
const translations = Object.values(chapterTexts).flatMap(({ keys }) => Object.entries(keys));

const rivals = CARREIRA_FASES.flatMap(({ rivais }) => rivais);
/**
 * Lowest and highest value. An empty list would give Infinity and -Infinity, and so match no row
 * of the table.
 */
const spread = (values: readonly number[]) => [Math.min(...values), Math.max(...values)];

test('the career is complete and in order', () => {
  expect(CARREIRA_FASES).toHaveLength(200);
  // Runs on across the chapters, so a wrong `fases` count in one chapter shifts every comparison
  // after it. Chapter 2, fase 1 is at index 20 and must be `c2-01` with seed 210001.
  let at = 0;
  for (const { id: cap, fases } of CARREIRA_CAPITULOS) {
    for (let n = 1; n <= fases; n++, at++) {
      const id = `c${cap}-${String(n).padStart(2, '0')}`;
      expect(CARREIRA_FASES[at]).toMatchObject({ id, cap, n, seed: cap * 100000 + 10000 + n, gen: 1, pecas: true });
    }
    // The inner loop has already moved `at` past the chapter, so `at - 1` is its last fase: the
    // boss, with a car part as its prize.
    expect(CARREIRA_FASES[at - 1]).toMatchObject({
      tipo: 'chefe',
      marco: 'chefe',
      premio: { peca: expect.any(String) },
    });
  }
  expect(at).toBe(200);
  expect(new Set(CARREIRA_FASES.map(({ nome }) => nome)).size).toBe(200);
  expect(new Set(CARREIRA_FASES.map(({ texto }) => texto)).size).toBe(200);
});

test('its mix of races, roads, police and rivals stays as it was balanced', () => {
  const of = (pick: (fase: CarreiraFase) => string | number | undefined) => tally(CARREIRA_FASES.map(pick));
  // biome-ignore format: a table
  expect(of(({ tipo }) => tipo)).toEqual({
    racha: 43, grid: 25, relogio: 24, fuga: 21, cacada: 20,
    chefe: 16, tavexo: 13, nitro: 13, limpa: 13, alcance: 12,
  });
  // biome-ignore format: a table
  expect(of(({ meta }) => meta)).toEqual({
    1500: 2, 2000: 2, 2500: 7, 3000: 22, 3200: 1, 3500: 37, 4000: 42,
    4500: 37, 5000: 29, 5500: 5, 6000: 13, 6500: 2, 8000: 1,
  });
  expect(of(({ pista }) => pista.rodovia)).toEqual({ 0: 17, 1: 30, 2: 58, 3: 95 });
  expect(of(({ pista }) => pista.visual)).toEqual({ 0: 2, 1: 4, 2: 5, 3: 19 });
  // biome-ignore format: a table
  expect(of(({ pista }) => pista.bioma)).toEqual({
    neve: 33, serra: 30, orla: 15, marginal: 8, monumental: 8, velmir: 6,
  });
  expect(of(({ pista }) => pista.caminhoes)).toEqual({ 2: 24, 3: 10, 4: 4 });
  expect(of(({ pista }) => pista.camada?.id)).toEqual({ terror: 18, glitch: 12 });
  expect(CARREIRA_FASES.filter(({ pista }) => pista.chuva)).toHaveLength(36);
  expect(CARREIRA_FASES.filter(({ pista }) => pista.touge)).toHaveLength(18);
  expect(CARREIRA_FASES.filter(({ transito }) => transito === 0.9)).toHaveLength(136);
  // biome-ignore format: a table
  expect(of(({ policia }) => policia.modo + (policia.heli ? '+heli' : ''))).toEqual({
    sem: 48, normal: 122, muita: 1, 'muita+heli': 18, perseguicao: 3, 'perseguicao+heli': 8,
  });
  // Fases without a `marco` hold an empty string and are counted too, so this table adds up to
  // 200.
  expect(of(({ marco }) => marco)).toEqual({ '': 113, rival: 40, policia: 30, chefe: 17 });
  expect(of(({ premio }) => premio.peca)).toEqual({ turbina: 6, cilindro: 8 });
  // These counts and the next table depend on each other: 121 + 2 × 15 + 3 × 11 + 4 × 24 gives 280
  // rivals, which is also the sum of the profiles.
  expect(of(({ rivais }) => rivais.length)).toEqual({ 0: 29, 1: 121, 2: 15, 3: 11, 4: 24 });
  expect(tally(rivals.map(({ perfil }) => perfil))).toEqual({ novato: 17, medio: 143, bom: 80, chefe: 40 });
  // biome-ignore format: a table
  expect(tally(rivals.map(({ carro }) => carro))).toEqual({
    aeroturbo: 34, kaze: 27, fulmine: 24, falke8: 21, vento: 21, astro: 18, ryu: 17, duna: 16, falke2: 16,
    falke12: 16, stallion: 15, perua: 13, quadrado: 9, tubarao: 9, gemass: 9, falke9: 8, aero: 7,
  });
});

test.each([
  [1, [1500, 4500], [0.63, 0.81]],
  [2, [2500, 4000], [0.65, 0.77]],
  [3, [3000, 5000], [0.66, 0.75]],
  [4, [3000, 4500], [0.6, 0.71]],
  [5, [3500, 5000], [0.62, 0.88]],
  [6, [3500, 6000], [0.63, 0.84]],
  [7, [3500, 5000], [0.65, 0.83]],
  [8, [3500, 5500], [0.7, 0.82]],
  [9, [4000, 6000], [0.75, 0.83]],
  [10, [4000, 6000], [0.62, 0.8]],
  [11, [4500, 6000], [0.63, 0.84]],
  [12, [4500, 8000], [0.64, 0.79]],
])('chapter %i keeps its lengths and the pace of its rivals', (cap, lengths, pace) => {
  const fases = CARREIRA_FASES.filter((fase) => fase.cap === cap);
  expect(spread(fases.map(({ meta }) => meta))).toEqual(lengths);
  // A rival without `alvo` counts as 0 and pulls the minimum down to 0, so the test fails when one
  // is forgotten.
  expect(spread(fases.flatMap(({ rivais }) => rivais.map(({ alvo = 0 }) => alvo)))).toEqual(pace);
});

test('every fase can be won, and asks for a better car only as the road goes on', () => {
  let level = 0;
  for (const { id, pista, meta, rivais, vitoria, estrelas, req } of CARREIRA_FASES) {
    if (req.nivelCarro !== undefined) expect(req.nivelCarro, id).toBeGreaterThanOrEqual(level);
    // A fase that asks for no level keeps the last one, so a gap cannot hide a later drop. Equal
    // levels in a row are fine, and the last one asked for has to be 25.
    level = req.nivelCarro ?? level;
    expect(pista.visual, id).not.toBe(pista.rodovia);
    if (pista.camada) expect(pista.camada.ate, id).toBeLessThan(meta);
    expect(new Set(rivais.map(({ carro }) => carro)).size, id).toBe(rivais.length);
    // Takes the time goal from the goals for winning and from the second star's goals. Either is
    // undefined where the fase sets no such goal, and its checks are then skipped.
    const [won, third] = [vitoria, estrelas[1]].map((goals) => goals.find(({ k }) => k === 'tempo'));
    if (third) {
      const share = bound(third) / cruiseTime(meta);
      expect(share, id).toBeGreaterThan(pista.touge ? 0.615 : 0.62);
      expect(share, id).toBeLessThan(pista.touge ? 0.695 : 1.115);
    }
    if (won) {
      // The time allowed, as a part of the time at cruising speed: if cruising took 100 s, the
      // limit would have to lie between 77.5 s and 97.5 s. The star must then ask for less time
      // than the win.
      const share = bound(won) / cruiseTime(meta);
      expect(share, id).toBeGreaterThan(0.775);
      expect(share, id).toBeLessThan(0.975);
      if (third) expect(bound(third), id).toBeLessThan(bound(won));
    }
  }
  expect(level).toBe(25);
});

test.each(LANGS)('in %s a story names the rival, and has its numbers from the fase', (lang) => {
  setActiveLang(lang, Object.fromEntries(translations.map(([key, wording]) => [key, wording[lang]])));
  for (const fase of CARREIRA_FASES) {
    const { id, texto, rivais, vitoria } = fase;
    const wording = trData(`carreira.f.${id}.t`, texto);
    if (rivais.length === 1) expect(wording, id).toContain(rivais[0].nome);
    // Only goals with a bound above 1 need their placeholder, so a story may put a single one into
    // words. The distance is needed in every story.
    for (const told of ['km', ...vitoria.filter((goal) => bound(goal) > 1).map(({ k }) => k)]) {
      expect(wording, id).toContain(`{${told}}`);
    }
    // A rival may be called "Protetor 50".
    const ownWords = rivais.reduce((words, { nome }) => words.replace(nome, ''), wording);
    // With the rival's name taken out, any digit left was typed by hand and would not follow a
    // change of the fase.
    expect(ownWords, id).not.toMatch(/\d/);
    // After filling in, no brace may remain and no number may be a bare 0; `10` passes, since the
    // 0 has no word boundary before it.
    expect(faseText(fase), id).not.toMatch(/[{}]|\b0\b/);
  }
});
