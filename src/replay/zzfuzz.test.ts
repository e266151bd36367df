/*
 * Runs replays in a headless game against an in-memory IndexedDB, from three sides: what one
 * viewing leaves changed in the game object, how playback copes with ruined recordings, and what
 * the list shows after a save that breaks off. Only a few results are asserted; the rest is
 * printed for a person to read. The database import comes first because it installs the global
 * IndexedDB as it loads. The tests share that database, so the last one compares counts instead of
 * expecting an empty store.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { IDBObjectStore } from 'fake-indexeddb';
import { Object3D, Material, Texture, BufferGeometry } from 'three';
import { seededRandom } from '@/base/seededGenerators';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import { madeRace } from '../../workbench/game/madeRace';
import { seek } from './ReplayPlayer';
import { decodeReplay, encodeReplay } from './replayCodec';
import { saveReplay, listReplays } from './replayStore';
import { watchSaved } from './savedReplay';

const headless = useHeadlessGame({ account: 'Ana' });

/**
 * Flattens an object into a map from path to plain value, so that two moments can be compared key
 * by key. An object is entered once, under the first path that reaches it, which also ends cycles.
 */
function snap(root: object) {
  const out = new Map<string, unknown>();
  const seen = new Set<object>();
  const walk = (o: any, path: string, depth: number) => {
    if (o === null || typeof o !== 'object') { if (typeof o !== 'function') out.set(path, o); return; }
    // Objects more than five steps below the root are not entered, but a plain value at the sixth
    // step is still recorded, because it is handled before this test.
    if (seen.has(o) || depth > 5) return;
    seen.add(o);
    if (o instanceof Object3D || o instanceof Material || o instanceof Texture || o instanceof BufferGeometry || ArrayBuffer.isView(o)) return;
    if (o instanceof Node || o === globalThis) return;
    if (o instanceof Map || o instanceof Set) { out.set(path + '.size', o.size); return; }
    // A long array counts only by its length; one of up to eight entries is walked as well.
    if (Array.isArray(o)) { out.set(path + '.length', o.length); if (o.length > 8) return; }
    for (const k of Object.keys(o)) { let v; try { v = o[k]; } catch { continue; } walk(v, `${path}.${k}`, depth + 1); }
  };
  walk(root, 'game', 0);
  return out;
}

test('trace', async () => {
  const drive = headless(); const { game } = drive;
  // Both screens are loaded before the first snapshot, so what their loading sets up does not show
  // as a trace of the viewing.
  await game.screens.replays.warm(); await game.screens.replayControls.warm();
  await drive.advance(3);
  const race = madeRace({ seconds: 20, header: { rr: 1, bm: 3, tk: 1 } });
  const before = snap(game);
  await drive.advance(2);
  const calm = snap(game);
  // Whatever changes between two snapshots with no replay in between, such as a running clock, is
  // noise and is left out of the comparison below.
  const noise = new Set([...calm].filter(([k, v]) => before.get(k) !== v).map(([k]) => k));
  const meta = { id: 'x', at: 5, size: 1, mode: 'survival', opp: [], me: '', place: 1, of: 2, won: true, dur: 1, game: '', fmt: 1 } as const;
  await watchSaved(game, race, meta as never);
  expect(game.state).toBe('replay');
  await drive.advance(8);
  game.replay.saved?.exit(false);
  await drive.advance(4);
  await drive.until(({ player }) => !player.slot.want, 20);
  const after = snap(game);
  // Keys that are new after the viewing are printed too, with undefined on the left. Those that
  // vanished need the second loop.
  for (const [k, v] of after) if (calm.get(k) !== v && !noise.has(k)) console.log(k, calm.get(k), '->', v);
  for (const [k, v] of calm) if (!after.has(k)) console.log('gone', k, v);
}, 120_000);

test('fuzz', async () => {
  const drive = headless(); const { game } = drive;
  // The fixed seed gives the same damage on each run, so a bad round can be repeated.
  const random = seededRandom(3);
  // Covers the whole signed 32-bit range, from -2147483648 up, which is what the recording columns
  // can hold.
  const int = () => Math.floor((random() - 0.5) * 2 ** 32) | 0;
  const junk = [null, 'x', -1, 1e300, [], {}, { model: '<b>', paint: 7, wheels: [1] }, { model: '__proto__', paint: 'constructor' }];
  const errors = vi.spyOn(console, 'error');
  for (let round = 0; round < 14; round++) {
    const race = madeRace({ seconds: 12, cars: 4, header: { bm: [0, 3, 0.5, -4, 1e9][round % 5], mode: (['survival', 'racha', 'finish', 'ranked'] as const)[round % 4], rf: (round % 2) as 0 | 1, wdo: [48, 1e6, -1e6][round % 3], seed: int() >>> 0 } });
    for (const p of race.header.players) p.look = junk[Math.floor(random() * junk.length)];
    race.header.players[1].name = '<img src=x onerror=alert(1)>';
    // `share` is the fraction of entries overwritten, up to all of them at 1. Column 1 is held
    // within 1e8 either way, so about 95 in 100 of its new values land on one of the two limits.
    const spoil = (cols: readonly Int32Array[], share: number) => cols.forEach((c, i) => {
      for (let r = 0; r < c.length; r++) if (random() < share) c[r] = i === 1 ? Math.max(-1e8, Math.min(1e8, int())) : int();
    });
    const share = [0.02, 0.5, 1][round % 3];
    spoil(race.me.cols, share);
    for (const { track } of race.remotes) spoil(track.cols, share);
    const decoded = await decodeReplay(await encodeReplay(race));
    // A recording that the codec turns down is logged and skipped, so the playback below only sees
    // those that decode.
    if (!decoded.ok) { console.log(round, decoded.why); continue; }
    const { id } = await saveReplay(await encodeReplay(race), decoded.data.header, true);
    const meta = (await listReplays()).find((m) => m.id === id)!;
    await watchSaved(game, decoded.data, meta);
    expect(game.state).toBe('replay');
    const sr = game.replay.saved!.sr;
    let worst = 0;
    for (let f = 0; f < 30; f++) {
      // Jumps to a random time on frames 5, 11, 17, 23 and 29, so playback also has to pick up in
      // the middle of damaged data.
      if (f % 6 === 5) seek(sr, sr.start + random() * (sr.end - sr.start));
      // Switches on frames 3, 10, 17 and 24, to free, opp, drone and chase in turn.
      if (f % 7 === 3) { sr.cams.cam = (['opp', 'cine', 'drone', 'free', 'chase'] as const)[f % 5]; }
      const t = performance.now();
      await drive.frame();
      worst = Math.max(worst, performance.now() - t);
    }
    const p = game.rig.camera.position;
    // The last value printed is an image element built out of the second player's name; null means
    // none was found there.
    console.log(round, share, 'worst frame ms', Math.round(worst), [p.x, p.y, p.z].every(Number.isFinite), document.querySelector('#rpl-sub img'));
    game.replay.saved?.exit(round % 2 === 0);
    await drive.advance(0.2);
  }
  console.log('errors', errors.mock.calls.length, errors.mock.calls[0]?.[0]);
}, 200_000);
test('store', async () => {
  const race = madeRace({ seconds: 3 });
  const before = (await listReplays()).length;
  const real = IDBObjectStore.prototype.put; let n = 0;
  // The first write goes through and the second throws, so the save breaks off half way. A
  // difference of 0 printed below means that the list shows no half-saved replay.
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: any, ...a: any) { if (++n === 2) throw new DOMException('full', 'DataCloneError'); return real.apply(this, a); });
  await expect(saveReplay(new Uint8Array(3), race.header)).rejects.toThrow();
  console.log('half replay?', (await listReplays()).length - before);
  vi.restoreAllMocks();
});
