/*
 * Plays a stored replay in a headless game, from the list in the menu to the way out. A made race
 * of thirty seconds is encoded and saved once, and watch() opens it through the same buttons a
 * player presses. The tests then compare the road after jumps with the road as played, check what
 * is left behind on leaving, and try the buttons, the film and the recorded crashes.
 */
import 'fake-indexeddb/auto';
import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { BEST_KEYS } from '@/core/run/localBests';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { madeCar, madeRace } from '../../workbench/game/madeRace';
import { encodeReplay } from './file/replayCodec';
import { EVENT_KIND } from './file/replayFields';
import { listReplays, saveReplay } from './file/replayStore';
import { ReplayPlayer, seek, takeEvents } from './ReplayPlayer';
import { CanvasVideo } from './screen/replayVideo';
import { savedVideoEnd } from './screen/savedActions';

const headless = useHeadlessGame({ account: 'Ana' });

const SEED = 20261014;
const YIELDS_AT = 8;
const SEEN_AT = 11;
const WHEN_BUSY = { timeout: 15_000 };
/** A car that the player is about to pass when it makes way. */
const [yielding] = new SyncTraffic(SEED, true)
  .carsAt(madeCar(0, YIELDS_AT).d + 90, madeCar(0, YIELDS_AT).d + 250, YIELDS_AT, [])
  .filter(({ lane, alt }) => lane === 1 && alt < 0);
/**
 * Without a car that matches the filter, reading its id throws here, before any test runs.
 */
const race = madeRace({ seconds: 30, yields: { car: yielding.id, at: YIELDS_AT } });

/**
 * Comes back only when the viewing exists. It expects exactly one replay in the list, since it
 * clicks the first button there.
 */
async function watch() {
  const drive = headless();
  const { game } = drive;
  await game.screens.replays.warm();
  game.screens.replays.ui.open();
  await vi.waitFor(() => expect(elById('rpl-body').children).toHaveLength(1));
  elById('rpl-body').querySelector('button')?.click();
  await vi.waitFor(() => expect(game.replay.saved).not.toBeNull(), WHEN_BUSY);
  if (!game.replay.saved) throw new Error('Nothing plays.');
  return { drive, game, sr: game.replay.saved.sr };
}

// The database outlives each test, so saving again every time would lengthen the list that watch()
// expects to hold one entry.
beforeEach(async () => {
  if ((await listReplays()).length === 0) await saveReplay(await encodeReplay(race), race.header);
});
// Leaves without opening the list. Tests that have already left find null here.
afterEach(() => headless().game.replay.saved?.exit(false));

test('after any seek, road and traffic stand as they do when played to that time', async () => {
  const { drive, game, sr } = await watch();
  // Sorted, because the same cars may stand in another order in the pool after a jump.
  const picture = () => ({
    road: game.worldDistance,
    cars: game.traffic.cars.map(({ sched, x, z, lane }) => [sched?.id, x, z, lane]).sort(),
    others: game.remotes.cars.map(({ showD }) => showD),
  });
  while (sr.t < SEEN_AT) await drive.frame();
  // Paused, so that later frames draw this same moment and the pictures can be compared exactly.
  sr.paused = true;
  await drive.frame();
  const played = picture();
  const made = game.traffic.cars.find(({ sched }) => sched?.id === yielding.id);
  // The car began in lane 1, so lane 0 shows that it made way at 8 seconds.
  expect([made?.lane, played.cars.length > 5]).toEqual([0, true]);
  expect(played.others[0]).toBeCloseTo(madeCar(1, sr.t).d, 0);

  const { t } = sr;
  // Once back from a later time and once forward over the yield at 8 seconds. Each jump clears the
  // traffic, and the frame then hands on all yields from the beginning, or the car would be back
  // in lane 1.
  for (const from of [25, 2]) {
    seek(sr, from);
    await drive.frame();
    seek(sr, t);
    await drive.frame();
    expect(picture()).toEqual(played);
  }
});

it('gives back the own car and the lobby, and changes nothing stored', async () => {
  // A copy, since the storage itself would change along with what it is compared to.
  const stored = { ...localStorage };
  // As an instant replay of a pursuit leaves it.
  headless().game.replay.rplSound.siren = 1;
  const { drive, game } = await watch();
  await drive.advance(1);
  dispatchEvent(new Event('pagehide'));
  // The replay has covered distance, yet leaving the page must not book it as a best.
  expect([game.run.distance > 0, localStorage.getItem(BEST_KEYS.classic)]).toEqual([true, null]);
  // The car wears the recorded look, and the siren is silent because each frame of a saved replay
  // sets it to 0.
  expect([game.state, game.player.slot.shown?.look.paint, game.sound.siren.level]).toEqual(['replay', 'red', 0]);
  elById('rpl-exit').click();
  expect([game.state, game.hud.current, game.remotes.cars, game.traffic.synced]).toEqual(['menu', 'menu', [], false]);
  // The own look may take some frames to return, so this waits until it is shown and none is still
  // wanted.
  await drive.until(({ player }) => player.slot.shown?.look.paint === game.look.paint && !player.slot.want);
  // Every entry from before must still have its value; new entries would pass.
  expect({ ...localStorage }).toMatchObject(stored);
  expect(isUnhidden(elById('rpl-list'))).toBe(true);
});

it('makes way for an announced match, and does not begin during one', async () => {
  const { game } = await watch();
  const match = {
    id: 1,
    mode: 'finish',
    seed: 1,
    players: [],
    startIn: 60,
    goal: 3000,
    fx: { biomes: false, perf: false },
  };
  // Only some fields of a match are given, hence the cast.
  game.mp.events.onMatch?.(match as never);
  expect([game.replay.saved, game.state]).toEqual([null, 'menu']);

  game.screens.replays.ui.open();
  await vi.waitFor(() => expect(elById('rpl-body').querySelector('button')).not.toBeNull());
  elById('rpl-body').querySelector('button')?.click();
  // Being in the menu is not enough for canWatch: releasePlayer must agree as well.
  await vi.waitFor(() => expect(elById('rpl-msg').textContent).toBe('Volte ao menu para assistir.'));
  game.commands.toMenu();
  // The match has sent for its screens.
  await vi.dynamicImportSettled();
});

test('Escape, also from the slider, brings back the buttons that were put away, and only then leaves', async () => {
  const { game } = await watch();
  const isClean = () => elById('rpl-ui').classList.contains('is-clean');
  const pressEscape = () => {
    // Sent from the slider and bubbling, so that it passes through whatever listens further up.
    elById('rpl-range').dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', code: 'Escape', bubbles: true }));
    return [isClean(), game.state];
  };
  elById('rpl-hud').click();
  expect(isClean()).toBe(true);
  // The presses run in order: the first only shows the buttons, the second leaves.
  expect([pressEscape(), pressEscape()]).toEqual([
    [false, 'replay'],
    [false, 'menu'],
  ]);
});

test('the button for another opponent also leaves the own car', async () => {
  const { drive, game } = await watch();
  await drive.frame();
  expect(game.remotes.watchId).toBeNull();
  const watched = [];
  for (let press = 0; press < 2; press++) {
    elById('rpl-opp').click();
    await drive.frame();
    watched.push(game.remotes.watchId);
  }
  // The first press already moves on to the next opponent, so index 1 comes before index 2.
  expect(watched).toEqual([race.remotes[1].id, race.remotes[2].id]);
});

test('a film that its player does not pass on after all is still offered, and nothing is said to have failed', async () => {
  const { game } = await watch();
  const { saved } = game.replay;
  const controls = game.screens.replayControls.inst;
  if (!saved || !controls) throw new Error('Nothing plays.');
  const film = new Blob(['a'], { type: 'video/mp4' });
  // Nothing is recorded here; stopping hands over a ready film at once.
  saved.video = Object.assign(new CanvasVideo('video/mp4'), { stop: async () => film });
  await savedVideoEnd(game, saved, controls);
  // Browsers reject with AbortError when the share sheet is dismissed, which is a choice and no
  // failure.
  const share = vi.fn().mockRejectedValue(new DOMException('', 'AbortError'));
  Object.assign(navigator, { share, canShare: () => true });
  elById('rpl-recchip').click();
  await vi.waitFor(() => expect(share).toHaveBeenCalled());
  await headless().frame();
  expect(isUnhidden(elById('rpl-recchip'))).toBe(true);
  expect(game.hud.notices.toasts.textContent).not.toContain('Não deu');
});

test('a crash is played when its time comes, and not after a jump over it', () => {
  const player = new ReplayPlayer(race);
  const crashes = vi.fn();
  // A jump past the crash must count it as over, not as due.
  seek(player, 29);
  takeEvents(player, crashes);
  expect(crashes).not.toHaveBeenCalled();
  seek(player, 21);
  // Setting the time by hand stands for playing on: unlike seek, it leaves the crash between 21
  // and 23 seconds still to come.
  player.t = 23;
  takeEvents(player, crashes);
  expect(crashes).toHaveBeenCalledExactlyOnceWith(expect.any(Number), -1.5, 1);

  // Fifty thousand crashes at the same moment must lead to one call, or a single file could flood
  // a frame with effects and sounds.
  const many = [22_000, EVENT_KIND.crash, 0, 0, 1].map((value) => new Int32Array(50_000).fill(value));
  const harmful = new ReplayPlayer({ ...race, events: { n: 50_000, cols: many } });
  harmful.t = 23;
  crashes.mockClear();
  takeEvents(harmful, crashes);
  expect(crashes).toHaveBeenCalledOnce();
});
