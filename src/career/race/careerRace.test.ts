/*
 * Drives career races in a headless game and checks what the race, its readouts and its finish do,
 * and what is left once a race is over. A fase is built from defaults with a few fields replaced.
 * Most tests prepare it, call `begin` and wait for the state 'running' before they set run values
 * by hand, since the countdown comes first. The clear lane, the spies and the replaced catalogue
 * entry outlive a test unless it puts them back, so the tests that set them do so.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { roadblockAfter } from '@/core/race/police/roadblocks';
import { toMenu } from '@/flow/run/returnToMenu';
import { startMode } from '@/flow/run/runStart';
import { setShown } from '@/player/carLights';
import { driveFase, type FaseRun, prepareFase } from '../../../tests/support/driving/careerRaces';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { type FaseFields, makeFase, makeRival } from '../rules/phaseRecord';

const headless = useHeadlessGame();

/**
 * The spread is shallow and comes last: a `pista` or `policia` that is passed in replaces the
 * whole default object.
 */
const fase = (fields: Partial<FaseFields> = {}) =>
  makeFase({
    id: 'x',
    cap: 1,
    n: 1,
    tipo: 'racha',
    nome: 'Teste',
    texto: '',
    seed: 110001,
    pista: { rodovia: 0 },
    meta: 700,
    transito: 0.6,
    policia: { modo: 'sem' },
    vitoria: [{ k: 'pos', max: 1 }],
    ...fields,
  });
const crew = ['Um', 'Dois', 'Três', 'Quatro'].map((nome, i) => makeRival(nome, 'falke8', 'bom', i < 2 ? 6 : -6, 0.7));

/**
 * `closest` begins at the element itself, so one hidden ancestor is enough to count as not shown.
 */
const shown = (id: string): boolean => elById(id).closest('.hidden, [hidden]') === null;
const veils = () => document.querySelectorAll('.cr-veu').length;
/**
 * The distance label is found as the sibling before its value, the same way `CareerChip` finds it.
 */
const labels = () =>
  [elById('hud-distance').previousElementSibling, elById('hud-best-label')].map((el) => el?.textContent);

// Some tests stop in the middle of a race, so the next one has to start from the menu.
beforeEach(() => toMenu(headless().game));

test('a grid race from the countdown over the line, and a classic run after it is as ever', async () => {
  const drive = headless();
  const { game } = drive;
  // The test's driver crashes in one race of fourteen, so it has a free lane here.
  const driver = () => {
    // Read when the driver is made, so the lane kept free is the one the car is in by then; the
    // driver itself does nothing.
    drive.keepClearAt = game.player.x;
    return { drive() {} };
  };
  const report = await driveFase(drive, fase({ rivais: crew }), { driver });
  drive.keepClearAt = null;
  expect(report).toMatchObject({
    nowhere: 0,
    overlaps: 0,
    result: { fim: 'chegou', rivais: [0, 0, 0, 0].map(() => expect.any(Number)) },
  });
  // The state is the ordinary 'gameover', yet its panel stays hidden, because the result panel of
  // a fase belongs to the screen.
  expect([game.state, shown('hud'), shown('gameover')]).toEqual(['gameover', false, false]);
  expect(game.specials.forks.run, 'the rivals of a fase know no forks').toBeNull();
  expect(veils()).toBe(0);

  toMenu(game);
  startMode(game, 'classic');
  await drive.until(({ state }) => state === 'running');
  // What the fase had set must be gone again: its start, its part effects and the two labels that
  // `CareerChip.hide` restores.
  expect([game.careerRun.crStart, game.rivals.enabled, game.player.power.runMods, labels()]).toEqual([
    null,
    true,
    null,
    ['Distância', 'Recorde'],
  ]);
  expect(game.specials.forks.run).not.toBeNull();
  expect(game.scene.getObjectByName('carreira-chegada')).toBeUndefined();
});

test('over the line nothing goes on pulling the car, and it is left in sight', async () => {
  const drive = headless();
  const { game } = drive;
  const run = await prepareFase(drive, fase());
  run.begin();
  await drive.until(({ state }) => state === 'running');
  // In a rival's slipstream, and in the dark half of a blink.
  Object.assign(game.draft, { draftCharge: 0.9, draftK: 1 });
  game.player.draftSpeed = 90;
  game.run.ghost = 1;
  setShown(game.player, false);
  // Exactly at the line, so the single frame that follows has to end the run.
  game.run.distance = run.fase.meta;
  await drive.frame();
  const { state, draft, player } = game;
  expect([state, draft.draftK, player.draftSpeed, player.visual.visible]).toEqual(['finished', 0, 0, true]);
});

test('rain, endless nitro, parts, police and the chip are those of the fase', async () => {
  const drive = headless();
  const { game } = drive;
  const pista = { rodovia: 3, touge: true, chuva: true } as const;
  const run = await prepareFase(drive, fase({ pista, meta: 1500, vitoria: [{ k: 'raspoes', min: 4 }] }), {
    fx: { cruise: 0.03 },
  });
  run.begin();
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;
  await drive.advance(2);
  drive.keepClearAt = null;
  expect(game.weather.rainK).toBeGreaterThan(0.7);
  // With `policia` at 'sem' the next roadblock lies at infinity.
  expect([game.player.rules.infiniteBoost, roadblockAfter(game, 0), labels()]).toEqual([
    true,
    Number.POSITIVE_INFINITY,
    ['Chegada', 'Raspões'],
  ]);
  // The part effect is a share on top of 1, so 0.03 becomes a factor of 1.03.
  expect(game.player.power.runMods?.cruise).toBeCloseTo(1.03);
  // How many near misses two seconds bring is left open; the 4 is the goal's `min`.
  expect(elById('hud-best').textContent).toMatch(/^\d+\/4$/);
});

// At 3.97 the goal of 4 is still open and reads 3,9; at 4 it is met, so `chipStat` moves on to the
// place. `nitroMax` has no `min`, so the place wins from the start although it is listed second.
test.each([
  ['what can be done on the way until it is done, never rounded up to it', { k: 'nitro', min: 4 }, 'Nitro 3,9/4 s'],
  ['the place, and no limit that is kept to', { k: 'nitroMax', max: 9 }, 'Posição 2º de 2'],
] as const)('a fase tells %s', async (_, own, first) => {
  const drive = headless();
  const { game } = drive;
  const vitoria = [own, { k: 'pos', max: 1 }] as const;
  const run = await prepareFase(drive, fase({ rivais: crew.slice(0, 1), vitoria }));
  run.begin();
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;
  const told = [];
  for (const nitro of [3.97, 4]) {
    game.run.boostTime = nitro;
    // Longer than the chip's repaint interval of 0.2 s, so each value is sure to be painted before
    // it is read.
    await drive.advance(0.3);
    told.push(`${labels()[1]} ${elById('hud-best').textContent}`);
  }
  drive.keepClearAt = null;
  expect(told).toEqual([first, 'Posição 2º de 2']);
});

test.each<[string, (run: FaseRun) => void]>([
  ['another race began meanwhile', () => startMode(headless().game, 'classic')],
  [
    'its start fails',
    ({ run }) => {
      // Replaced after `begin` has returned, so the error strikes in the later part of the start,
      // with the veil already up.
      run.place = () => {
        throw new Error('no road');
      };
    },
  ],
])('an attempt is dropped, and the veil lifted, when %s', async (_, meanwhile) => {
  const drive = headless();
  const left = vi.fn();
  const reported = vi.spyOn(globalThis, 'reportError').mockImplementation(() => {});
  const run = await prepareFase(drive, fase(), { onMenu: left });
  expect(run.begin()).toBe(true);
  expect(veils()).toBe(1);
  meanwhile(run);
  await drive.advance(1);
  reported.mockRestore();
  expect([veils(), left.mock.calls.length, drive.game.careerRun.crStart]).toEqual([0, 1, null]);
});

test('a rival whose car cannot be built drives another one', async () => {
  const spec = CAR_SPECS.quadrado;
  const place = { configurable: true, enumerable: true };
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const noBody = () => {
    throw new Error('no such body');
  };
  // A getter that throws makes each read of this entry fail, which is why the true spec was read
  // beforehand.
  Object.defineProperty(CAR_SPECS, 'quadrado', { ...place, get: noBody });
  const { run } = await prepareFase(headless(), fase({ rivais: [makeRival('Um', 'quadrado', 'bom')] }));
  // Put back before the expectations, so that a failing one cannot leave the catalogue broken for
  // later tests.
  Object.defineProperty(CAR_SPECS, 'quadrado', { ...place, value: spec, writable: true });
  expect(run.racers.map(({ car }) => (car?.model.wheels.length ?? 0) > 0)).toEqual([true]);
  expect(warned.mock.calls.flat()).toContain('quadrado');
  warned.mockRestore();
});

test('time slows down behind the line, but not for whoever looks out of the car', async () => {
  const { rig } = headless().game;
  const { run } = await prepareFase(headless(), fase());
  const slowness = [true, false].map((inCockpit) => {
    rig.inCockpit = inCockpit;
    run.place();
    expect(run.crossed(700)).toBe(true);
    // Zero seconds use up nothing of the slow motion, so this is its first value: 0.32 from
    // outside, and 1, the normal pace, from the cockpit.
    return run.warp(0);
  });
  run.clear();
  expect(slowness).toEqual([1, 0.32]);
});
