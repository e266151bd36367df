/*
 * Drives the settings screen of a headless game with clicks, slides and keys, and compares what a
 * row shows with what the game holds and what the storage would give back. The first test walks
 * `SETTINGS_TABS` through `rowsOf`, `tryRow` and `expectInForce`, so a new row is tried without
 * being named here. The other tests cover what a single row cannot show: locks between rows,
 * quality tiers, the ways out, the exhaust preview and prices. They work on shared state, so a
 * test that turns launch switches on clears them at its end.
 */
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { elById, isLaidOut } from '@/base/dom/elements';
import { setServerClock } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { fpsHudPrefs } from '@/hud/fps/fpsHud';
import { loadFpsHudPrefs } from '@/hud/fps/fpsHudPrefs';
import { particleLevel } from '@/render/effects/particles';
import { gfxNow, gfxTier, setUltraCapable } from '@/render/quality/gfxOptions';
import { ambienteCustom } from '@/scenery/ambiente';
import { a11yState } from '@/shell/a11y/a11yState';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { loadA11y } from '@/shell/settings/preferences';
import { loadSettings, saveSettings, setQueuedQuality } from '@/shell/settings/settings';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { press, wordsAt } from '../../tests/support/game/pageWords';
import { type ChoiceRow, type Group, type Row, type SliderRow, toButtonValue } from './rows/rowKinds';
import { SETTINGS_TABS } from './settingsRows';

const headless = useHeadlessGame();

/**
 * The cast hides a null: a selector that matches nothing still answers null, and some tests below
 * compare with null on purpose.
 */
const find = <Found extends HTMLElement>(selector: string) => document.querySelector(selector) as Found;
/**
 * `store` is the record that the row belongs to, as it stands in the data attribute: `button('aa',
 * '8', 'gfx')` looks for value 8 inside `data-gfx="aa"`.
 */
const button = (key: string, value: string, store = 'setting') =>
  find<HTMLButtonElement>(`[data-${store}="${key}"] [data-value="${value}"]`);
const hit = (code: string, target: EventTarget = window) =>
  target.dispatchEvent(new KeyboardEvent('keydown', { code, key: code, bubbles: true, cancelable: true }));

/**
 * Assigning `value` from code fires no event, so the `input` event that a drag would cause is sent
 * by hand.
 */
function slide(id: string, value: number): void {
  const input = elById<HTMLInputElement>(id);
  input.value = String(value);
  input.dispatchEvent(new Event('input'));
}

/**
 * Presses the menu's button only if the screen is closed. After `openFromPause` it is already
 * open, and must go on remembering that it came from the pause.
 */
function openTab(tab: string): void {
  if (!headless().game.settingsUi.settingsOpen) press('btn-settings');
  press(`set-tab-${tab}`);
}

/**
 * The race has to be running before it can be paused, hence the wait between the two commands.
 */
async function openFromPause(): Promise<void> {
  const drive = headless();
  drive.game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.game.commands.pause();
  press('btn-settings-pause');
}

beforeAll(() => headless().game.screens.settings.warm());
// Closes the screen before going to the menu, so that the next `openTab` finds the settings closed
// and the menu's button at hand.
afterEach(() => {
  press('btn-settings-back');
  headless().game.commands.toMenu();
});

/**
 * A text key that was shown instead of its translation, such as `>cfg.tabGeneral<`. It needs a
 * small first letter and a dot between words, with nothing else between the tags, so ordinary
 * sentences do not match.
 */
const BARE_TEXT_KEY = />[a-z]\w*(\.\w+)+</g;

/**
 * Flattens to any depth: an entry with `rows` of its own is replaced by them, so rows inside a
 * fold are tried as well.
 */
const rowsOf = (entry: Group | Row): Row[] => ('rows' in entry ? entry.rows.flatMap(rowsOf) : [entry]);

/** Where the running game keeps what a row sets, in the row's own terms. Other rows are read from the record live. */
const IN_THE_GAME: Record<string, (game: Game) => string | boolean | number> = {
  particles: particleLevel,
  camView: ({ rig }) => rig.view,
  recMode: ({ hud }) => hud.root.classList.contains('rec-mode'),
  // The game keeps the opposite question, whether the throttle is manual, so 'auto' stands for
  // false.
  accel: ({ player }) => (player.rules.manualThrottle ? 'manual' : 'auto'),
  gearbox: ({ cambio }) => (cambio.active ? 'manual' : 'auto'),
  gearHint: ({ cambio }) => cambio.hint,
  steer: ({ input }) => input.mode,
  steerAssist: ({ player }) => player.rules.assist,
  'steer-sens': ({ input }) => input.feel.sens,
  'steer-smooth': ({ input }) => input.feel.smooth,
  touchAutoHide: ({ ctlHide }) => ctlHide.enabled,
  hudSize: ({ hud }) => hud.controls.dataset.size ?? '',
  hudSide: ({ hud }) => (hud.controls.classList.contains('hud-swap') ? 'swap' : 'normal'),
  sound: ({ audio }) => audio.levels.enabled,
  policeRadio: ({ copRadio }) => copRadio.enabled,
  // The game counts from 0 to 1 and the row in percent. The product can miss by a hair, as 0.55 *
  // 100 gives 55.00000000000001, which is why `expectInForce` rounds.
  volume: ({ audio }) => audio.levels.volume * 100,
  saturation: ({ renderer }) => renderer.saturation * 100,
  'music-volume': ({ music }) => music.volume * 100,
  'mix-turbo': ({ audio }) => audio.levels.mix.turbo,
  'hud-opacity': ({ hud }) => Number(hud.root.style.getPropertyValue('--hud-op')) * 100,
};

function expectInForce(row: ChoiceRow | SliderRow, name: string, value: string | number): void {
  const { game } = headless();
  // A row without an entry in the table falls back to the expected value, so for it only the
  // record and the storage are really compared.
  const found = IN_THE_GAME[name]?.(game) ?? value;
  expect(row.get(game), name).toBe(value);
  expect(typeof found === 'number' ? Math.round(found) : toButtonValue(found), name).toBe(value);
  // What a reload would read.
  if (row.kind === 'slider' || row.store === 'setting')
    expect(row.get({ ...game, settings: loadSettings() })).toBe(value);
  // One-sided on purpose: what the storage gives back must be in the live state, which may hold
  // more.
  expect(a11yState).toMatchObject(loadA11y());
  expect(loadFpsHudPrefs()).toEqual(fpsHudPrefs());
}

/** Ends on the value it found, so that no row leaves another dimmed. Answers the number of presses. */
function tryRow(row: Row): number {
  const { game } = headless();
  if (row.kind === 'slider' && !row.disabled?.(game) && isLaidOut(elById(row.id))) {
    // Lowest, highest, then the value found, which is read before the first slide. Saturation at
    // 100 is tried as 50, 200, 100.
    const values = [row.range[0], row.range[1], row.get(game)];
    for (const value of values) {
      slide(row.id, value);
      expectInForce(row, row.id, value);
      expect(elById(`${row.id}-value`).textContent).toBe(row.says?.(value) ?? `${value * (row.reads ?? 1)}%`);
    }
    return values.length;
  }
  // A guest has nobody to let into the car.
  if (row.kind !== 'choice' || row.disabled?.(game)) return 0;
  // The current value comes last, so a row with two options gets three presses. If the row has no
  // value yet, the first option is used to end on.
  const values = [...row.options.map(([value]) => value), row.get(game) ?? row.options[0][0]];
  // Options that are not laid out are skipped, so a hidden row answers 0.
  const offered = values.filter((value) => isLaidOut(button(row.key, value, row.store)));
  for (const value of offered) {
    button(row.key, value, row.store).click();
    expectInForce(row, row.key, value);
    expect(find(`[data-${row.store}="${row.key}"] .active`).dataset.value).toBe(value);
  }
  return offered.length;
}

test.each(['menu', 'pause'])('from the %s, every button and slider reaches the game and the storage', async (from) => {
  setUltraCapable(true);
  headless().game.commands.applySetting('distCounter', true);
  if (from === 'pause') await openFromPause();
  for (const { id, left, right } of SETTINGS_TABS) {
    openTab(id);
    const presses = [...left, ...right].flatMap(rowsOf).map(tryRow);
    // Guards against a tab that passes because none of its rows could be pressed. The tab 'jogo'
    // is exempt.
    if (id !== 'jogo') expect(Math.max(...presses), id).toBeGreaterThan(1);
    await headless().advance(0.2);
    expect(elById(`set-pane-${id}`).innerHTML.match(BARE_TEXT_KEY)).toBeNull();
  }
  setUltraCapable(false);
});

test.each([
  ['som', 'sound', 'off', ['#volume', '#mix-engine', '#mix-fx'], ['#music-volume']],
  [
    'som',
    'myMusic',
    'on',
    ['#music-volume', '[data-setting="music"] button', '[data-setting="mixMusic"] button'],
    ['#volume'],
  ],
  ['carro', 'nitroFlames', 'off', ['#nitro-green'], ['[data-setting="pops"] button']],
  ['carro', 'othersCars', 'off', ['#others-cars-vol'], []],
])('in %s, %s %s locks the rows that depend on it', (tab, key, value, locked, free) => {
  const isLocked = (selector: string) => find<HTMLInputElement>(selector).disabled;
  openTab(tab);
  button(key, value).click();
  // Every dependent row must be locked and no independent one. With an empty `free` list `some` is
  // false, so that half holds by itself.
  expect([locked.every(isLocked), free.some(isLocked)]).toEqual([true, false]);
  button(key, value === 'on' ? 'off' : 'on').click();
  expect(locked.some(isLocked)).toBe(false);
});

test('no music is loaded while the sound is off, and the music setting stays as it is', () => {
  const { music, settings } = headless().game;
  openTab('som');
  // Off comes first, so the sound is on again when the test ends.
  const states = ['off', 'on'].map((sound) => {
    button('sound', sound).click();
    return [music.enabled, settings.music];
  });
  expect(states).toEqual([
    [false, true],
    [true, true],
  ]);
});

test('a picked tier drops all that was set by hand, and defaults follow it until the player departs from them', () => {
  const { settings } = headless().game;
  setUltraCapable(false);
  openTab('graficos');
  expect([isLaidOut(button('quality', 'extreme')), isLaidOut(button('aa', '8', 'gfx'))]).toEqual([false, false]);
  button('quality', 'ultra').click();
  press('gfx-balance');
  // The hand-made change shows twice: antialiasing drops to '0' and the reset button appears.
  // Picking the same tier again must undo both.
  expect([gfxNow.aa, isLaidOut(elById('gfx-reset'))]).toEqual(['0', true]);
  button('quality', 'ultra').click();
  expect([gfxTier(), gfxNow.aa, isLaidOut(elById('gfx-reset'))]).toEqual(['high', '4', false]);

  button('arvores', 'off', 'amb').click();
  slide('saturation', 120);
  button('quality', 'low').click();
  // The slider's 120 is kept as 1.2. A new tier clears the scenery choices but leaves a saturation
  // that the player set.
  expect([settings.saturation, settings.qualityAuto, ambienteCustom(), gfxNow.aa]).toEqual([1.2, false, false, '0']);
  press('btn-saturation-reset');
  button('quality', 'high').click();
  // After its reset the saturation follows the tier again, and so moves to 1.5 with the new one.
  expect([settings.saturation, gfxNow.aa]).toEqual([1.5, '0']);
  button('quality', 'low').click();
});

test('with the adjusting switched off, a lower quality that waited for the end of the race is forgotten', () => {
  const { graphics, settings } = headless().game;
  const { quality } = settings;
  const lower = { quality: 'medium', lite: false } as const;
  openTab('graficos');
  settings.quality = 'high';
  graphics.qualityPending = { ...lower, up: false };
  setQueuedQuality(lower);
  saveSettings(settings);
  button('autoadj', 'off', 'gfx').click();
  // The waiting change must be gone from both places, the running game and the stored record, or a
  // reload would bring 'medium' back.
  expect([graphics.qualityPending, loadSettings().quality]).toEqual([null, 'high']);
  button('autoadj', 'on', 'gfx').click();
  settings.quality = quality;
});

test('the way out leads to where the player came from, in one press', async () => {
  const { game } = headless();
  await openFromPause();
  for (const leave of [() => press('btn-settings-back'), () => hit('Escape'), () => window.__corvenaBack?.()]) {
    press('btn-settings-pause');
    openTab('carro');
    // The exhaust test is offered only when the screen was opened from the menu.
    expect(isLaidOut(elById('btn-test-exhaust'))).toBe(false);
    leave();
    expect([game.state, game.hud.current]).toEqual(['paused', 'pause']);
  }
});

test('the exhaust test revs the engine with the screen aside, and ends by itself or with the screen', async () => {
  const drive = headless();
  const { game } = drive;
  const testing = () => [elById('settings').classList.contains('previewing'), game.player.body.launching];
  openTab('carro');
  press('btn-test-exhaust');
  await drive.advance(1);
  expect([testing(), Number(game.tick.rpmOverride) >= 0.84]).toEqual([[true, true], true]);
  // 3.6 seconds after the press, the preview has ended without any input.
  await drive.advance(2.6);
  expect([testing(), game.tick.rpmOverride]).toEqual([[false, false], null]);
  press('btn-test-exhaust');
  await drive.advance(0.5);
  hit('Escape');
  // Escape after half a second cuts the second preview short, and must clear the same two signs as
  // the natural end.
  expect([testing(), game.hud.current]).toEqual([[false, false], 'menu']);
});

test('a HUD profile sets its four values, and a change of one of them is a custom HUD', () => {
  const { settings } = headless().game;
  openTab('hud');
  hit('ArrowLeft', button('profile', 'full', 'hud'));
  expect([settings.raceAlerts, settings.mpBoard, a11yState.simpleHud]).toEqual(['min', 'hidden', true]);
  button('simpleHud', 'off', 'a11y').click();
  expect([find('#hud-profile .active'), find('#hud-profile .tag').textContent]).toEqual([null, 'Personalizado']);
});

test('the frame counter keeps a new place only when it is saved', () => {
  openTab('hud');
  button('on', 'on', 'fps').click();
  // The order matters: cancelling comes while nothing is stored, and the reset needs the place
  // that the save before it has stored.
  for (const [leave, stored] of [
    ['fps-editor-no', false],
    ['fps-editor-save', true],
    ['fps-editor-reset', false],
  ] as const) {
    press('fps-move');
    expect(elById('fps-hud').closest('[inert]')).toBeNull();
    hit('ArrowDown');
    press(leave);
    // The reset button is enabled exactly when there is a stored place to drop.
    expect(['y' in loadFpsHudPrefs(), elById<HTMLButtonElement>('fps-reset').disabled]).toEqual([stored, !stored]);
  }
  expect([elById('fps-hud').parentElement, headless().game.hud.current]).toEqual([document.body, 'settings']);
});

test('a nitro colour that is for sale is listed only with its switch, and cannot be chosen', () => {
  const { settings } = headless().game;
  takeLaunchSwitches({});
  openTab('carro');
  expect(find('[data-setting="nitroColor"]').children).toHaveLength(4);
  takeLaunchSwitches({ corNitro: true });
  press('nitro-green');
  // Green is picked first, so that a refused red shows as green staying in the record.
  press('nitro-red');
  expect([settings.nitroColor, find('#nitro-rks1_chall')]).toEqual(['green', null]);
  takeLaunchSwitches({});
});

test('prices on the screen follow the day', async () => {
  const { backEnd } = headless();
  takeLaunchSwitches({ corNitro: true });
  openTab('carro');
  for (const [time, gems] of [
    ['2026-12-23 23:59', '40'],
    ['2026-12-24 00:01', '32'],
  ]) {
    backEnd.setTime(time);
    setServerClock(backEnd.backEnd.clock.now());
    // The new clock alone does not redraw the price; the page's return to view is what sets it
    // off. Over midnight it goes from 40 to 32, a fifth less.
    document.dispatchEvent(new Event('visibilitychange'));
    await headless().until(() => wordsAt('#nitro-red small') === gems);
  }
  takeLaunchSwitches({});
});

test('with the storage blocked, a choice lasts as long as the page', () => {
  const blocked = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('blocked');
  });
  openTab('camera');
  button('camView', 'bumper').click();
  press('btn-settings-back');
  press('btn-settings');
  expect([isLaidOut(button('camView', 'bumper')), find('[data-setting="camView"] .active').dataset.value]).toEqual([
    true,
    'bumper',
  ]);
  // Without this the test would also pass if nothing had tried to write.
  expect(blocked).toHaveBeenCalled();
  blocked.mockRestore();
});
