// What live modifiers, crowns and items do to the road, in a free-roam room with the CEO and a host.
import type { Mesh } from 'three';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { enterFree } from '@/online/queue/queueEntry';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import type { LiveModId } from '../liveRecords';

const STATE_EVERY_FRAMES = 6;

const headless = useHeadlessGame({ account: 'Ana' });
let ceo: TestClient;
let host: TestClient;

/**
 * A layer that was not loaded fails here with a clear message rather than somewhere inside a test.
 */
const layer = () => {
  const { inst } = headless().game.live;
  if (!inst) throw new Error('The live layer was not loaded');
  return inst;
};
/**
 * Hidden and unnamed children are left out, and the names are sorted, so the order in which the
 * sights were added does not matter.
 */
const shownNames = () =>
  layer()
    .group.children.filter(({ visible, name }) => visible && name)
    .map(({ name }) => name)
    .sort();
/**
 * The materials themselves are returned, so a repaint shows as a different object.
 */
const paints = () => headless().game.traffic.cars.map(({ build }) => (build.paintMeshes[0] as Mesh).material);

/** In front of the player, in the same lane. */
function placeAhead(client: TestClient, metres: number): void {
  // The place is counted from the player's present distance, lane and speed, so it has to be sent
  // again and again to stay ahead. The sending is not awaited, because it happens inside a frame.
  const { run, player } = headless().game;
  void client.send({ t: 'state', d: run.distance + metres, x: player.x, v: player.speed, b: false, st: 'run' });
}

/**
 * The account has its role before the client queues, so it enters the room as CEO or host from the
 * start.
 */
async function enter(name: string, role: string): Promise<TestClient> {
  const { backEnd } = headless();
  const { token } = await backEnd.signUp(name);
  await backEnd.admin('role', name, role);
  const client = new TestClient(backEnd);
  await client.send({ t: 'queue', mode: 'free', size: 8, name, token, fx: 1, tk: 1, bm: 3, cl: 1 });
  return client;
}

/**
 * Starting needs the modifier's name, but stopping needs the id the running one was given, which
 * is looked up in the latest `lv` message. The short advance after each message lets that list
 * catch up before the next lookup.
 */
async function switchMods(act: 'start' | 'stop', mods: readonly LiveModId[]): Promise<void> {
  for (const mod of mods) {
    const id = ceo.last('lv')?.mods.find((running) => running.mod === mod)?.id ?? '';
    await ceo.send(act === 'start' ? { t: 'lv', act, mod, min: 10 } : { t: 'lv', act, id });
    await headless().advance(0.3);
  }
  // The extra time also lets the last sparks die: they lose 1.5 of their life a second and so are
  // gone after about 0.67 s.
  await headless().advance(1.2);
}

/** A room's road is drawn by lot, and may lead over a pass or around a barrier: nothing of that ends the run. */
function protect(): void {
  // Two guards are set: the endless ghost, and a `crash` command that does nothing when it is
  // called.
  const { game } = headless();
  game.run.ghost = Infinity;
  vi.spyOn(game.commands, 'crash').mockImplementation(() => {});
}

// One room serves all the tests. The layer is loaded before the player enters, the player is
// driving before the two clients join, and the last two seconds let their first places reach the
// game.
beforeAll(async () => {
  const drive = headless();
  await drive.clock.runUntil(drive.game.live.warm());
  enterFree(drive.game);
  await drive.until(({ state }) => state === 'running', 20);
  protect();
  await drive.advance(4);
  ceo = await enter('Chefe', 'ceo');
  host = await enter('Duda', 'influencer');
  let frames = 0;
  // They keep their places in front of the player.
  drive.beforeFrame = () => {
    // Only every sixth frame sends, so the places are renewed on frames 6, 12, 18 and so on.
    if (++frames % STATE_EVERY_FRAMES > 0) return;
    placeAhead(ceo, 60);
    placeAhead(host, 90);
  };
  await drive.advance(2);
});

// A test may have moved the clear lane to a gift, so it is brought back to where the player is
// now.
beforeEach(() => {
  const drive = headless();
  drive.keepClearAt = drive.game.player.x;
  protect();
});

// The player has no role yet, hence no crown of their own and a hidden handle. The last test
// changes that for good.
test('the CEO wears a crown, the host a ring, and a player gets no handle', () => {
  const { marks } = layer();
  expect([...marks.crowns].map(([id, { kind, mark }]) => [id, kind, mark.visible])).toEqual([[ceo.id, 'ceo', true]]);
  expect([...marks.infRings.keys()]).toEqual([host.id]);
  expect([marks.myCrown, isUnhidden(elById('btn-staff'))]).toEqual([null, false]);
});

test('what staff switches on for the room is seen, and leaves nothing behind', async () => {
  const before = paints();
  // Six modifiers give six names, but not one for one: `toy_traffic` shows only in the paint of
  // the cars, and `live-sparks` comes from the trails of `rainbow`.
  const sights: LiveModId[] = ['neon_rain', 'lava_road', 'rainbow', 'fireworks_storm', 'snack_rain', 'toy_traffic'];
  await switchMods('start', sights);
  expect(shownNames()).toEqual([
    'live-coxinha',
    'live-fireworks',
    'live-lava',
    'live-neon-rain',
    'live-rainbow',
    'live-sparks',
  ]);
  // Without any cars, the next check would pass without having compared anything.
  expect(before.length).toBeGreaterThan(0);
  expect(paints().some((paint) => before.includes(paint))).toBe(false);
  await switchMods('stop', sights);
  // An empty `painted` means that no car is still held as repainted.
  expect([shownNames(), layer().repaint.painted.size]).toEqual([[], 0]);
});

test('a gift is caught by driving through it, and told once', async () => {
  const drive = headless();
  await switchMods('start', ['gift_rain']);
  // The first modifier in the list is taken, which relies on the earlier tests having stopped
  // theirs.
  const [{ id }] = ceo.last('lv')?.mods ?? [];
  const { gifts } = layer();
  await drive.until(() => gifts.gifts.length > 0, 15);
  drive.keepClearAt = gifts.gifts[0].x;
  await drive.until(() => gifts.caughtBy.size > 0, 10);
  // The calls run from left to right: the first hands over the count under the modifier's id and
  // empties it, so the second has nothing to give.
  expect([layer().takeCaught(), layer().takeCaught()]).toEqual([{ [id]: 1 }, undefined]);
  await switchMods('stop', ['gift_rain']);
});

test('a gem that the player drives through is theirs once, and bursts', async () => {
  const drive = headless();
  await ceo.send({ t: 'lv', act: 'trail', secs: 1 });
  // Waiting for a gem to appear comes first, as the wait for an empty road would otherwise be over
  // at once.
  await drive.until(() => layer().items.items.size > 0, 3);
  await drive.until(() => layer().items.items.size === 0, 10);
  const taken = ceo.all('lvpick');
  expect(taken.length).toBeGreaterThan(0);
  // A set drops duplicates, so equal sizes mean that no gem was given away twice.
  expect(new Set(taken.map(({ i }) => i)).size).toBe(taken.length);
  expect(taken.every(({ pid }) => pid === drive.game.online.match?.id)).toBe(true);
});

test('the hammer holds its victim for four seconds, unless they take no jokes', async () => {
  const drive = headless();
  const { game } = drive;
  // The client keeps all its messages, so the second round waits for two hammer messages in total,
  // not one.
  for (const takesJokes of [true, false]) {
    game.commands.applySetting('zoeira', takesJokes);
    await drive.advance(21);
    await ceo.send({ t: 'lv', act: 'hammer' });
    await drive.until(() => layer().items.items.size > 0, 3);
    await drive.until(() => ceo.all('lvham').length === (takesJokes ? 1 : 2), 20);
    await drive.advance(0.3);
    // After 0.3 s a hold of four seconds must still have more than three left. Whoever takes no
    // jokes is neither held nor marked, yet the ban screen below is shown to them as well.
    expect([game.run.zoeira.zoeiraT > 3, layer().items.myBanMark.visible]).toEqual([takesJokes, takesJokes]);
    expect(document.querySelector('.lv-ban')).toBeTruthy();
    // Seven seconds outlast the ban screen's 6.2, so the one from the first round cannot pass for
    // that of the second.
    await drive.advance(7);
    expect(game.run.zoeira.zoeiraT).toBeLessThanOrEqual(0);
  }
});

test('the tray is for whoever may act: it sends what they tap, and closes with the race screen', async () => {
  const drive = headless();
  // The role arrives while the player is already in the room, so the test waits for both the
  // handle and the crown.
  await drive.backEnd.admin('role', 'Ana', 'admin');
  const handle = elById('btn-staff');
  await drive.until(() => isUnhidden(handle) && layer().marks.myCrown?.kind === 'admin');
  // A chat line from the host makes the handle call for attention, and the tray repeats its words
  // once opened.
  await host.send({ t: 'say', x: 'solta o martelo', c: 'a1' });
  await drive.advance(0.5);
  expect(handle.classList.contains('ask')).toBe(true);
  handle.click();
  const tray = elById('staff-tray');
  expect(tray.textContent).toContain('solta o martelo');
  tray.querySelector<HTMLElement>('[data-mod="lava_road"]')?.click();
  // The tap has to reach the room and come back before the button shows as on.
  await drive.advance(0.5);
  expect(tray.querySelector('[data-mod="lava_road"]')?.classList.contains('on')).toBe(true);
  // Leaving for the menu also leaves the room that all the tests share, so this one has to stay
  // the last.
  drive.game.commands.toMenu();
  expect([document.getElementById('staff-tray'), isUnhidden(handle), shownNames()]).toEqual([null, false, []]);
});
