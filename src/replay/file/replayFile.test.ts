/*
 * Checks the replay file from its single numbers up to whole races: what is written comes back
 * equal, and what cannot be played is answered with the right reason. Most cases start from one
 * made race, which the helpers copy with a changed header or with changed bytes. Thousands of
 * randomly damaged files then go through the decoder, and those it accepts must also give finite
 * numbers in the player. The last test decodes a file kept on disk and compares a hash of the road
 * and traffic made from its seed.
 */
import { readFileSync } from 'node:fs';
import fc from 'fast-check';
import { afterEach, describe, expect, it, test, vi } from 'vitest';
import { fnv1a } from '@/base/hashes';
import { seededRandom } from '@/base/seededGenerators';
import { matchRouteOptions } from '@/road/biomes/matchBiomes';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { madeRace } from '../../../workbench/game/madeRace';
import { ReplayPlayer, sample, seek } from '../ReplayPlayer';
import { ByteReader, ByteWriter } from './byteStream';
import { decodeReplay, encodeReplay } from './replayCodec';
import { readTrack, writeTrack } from './replayTracks';
import { REPLAY_WORLD, type ReplayData } from './replayTypes';

const race = madeRace({ seconds: 12, cars: 3 });
const why = async (file: Uint8Array<ArrayBuffer>) => {
  const replay = await decodeReplay(file);
  return replay.ok ? 'plays' : replay.why;
};
const withHeader = (changes: object, data: ReplayData = race): ReplayData => ({
  ...data,
  header: { ...data.header, ...changes },
});
/**
 * Written without compression, so that an index from 7 on hits a known byte of the body. Each call
 * encodes anew, and `race` stays as it is.
 */
const withBytes = async (changes: Record<number, number>) => Object.assign(await encodeReplay(race, false), changes);

afterEach(() => vi.unstubAllGlobals());

it('writes small numbers of either sign in one byte, and reads back any column bit for bit', () => {
  const bytes = (value: number) => {
    const writer = new ByteWriter();
    writeTrack(writer, { n: 1, cols: [Int32Array.of(value)] }, [1]);
    return [...writer.out().subarray(1)];
  };
  // `sv` turns -1 into 1, 0 into 0 and 64 into 128. The last no longer fits seven bits: 128 leaves
  // a rest of 0, written as 0x80 to say that more follows, and then 1.
  expect([-1, 0, 64].map(bytes)).toEqual([[0x01], [0x00], [0x80, 0x01]]);

  // The ends of the range are drawn often on purpose: from one to the other is a step of 2^32 - 1,
  // more than 32 signed bits can hold.
  const edges = fc.constantFrom(-(2 ** 31), 2 ** 31 - 1, 0, -1);
  const column = fc.array(fc.oneof(edges, fc.integer({ min: -(2 ** 31), max: 2 ** 31 - 1 })), { maxLength: 40 });
  fc.assert(
    fc.property(column, (values) => {
      const cols = [Int32Array.from(values), Int32Array.from(values)];
      const writer = new ByteWriter();
      writeTrack(writer, { n: values.length, cols }, [1, 2]);
      expect(readTrack(new ByteReader(writer.out()), [1, 2])).toEqual({ n: values.length, cols });
    }),
  );
});

test.each([true, false])('a race comes back as it was recorded, compressed or not (%s)', async (compress) => {
  // The header is compared too, so a field set in `race` that `sanitizeReplayHeader` does not
  // carry over fails here.
  expect(await decodeReplay(await encodeReplay(race, compress))).toEqual({ ok: true, data: race });
});

describe('a file that cannot be played says why', () => {
  // Several cases lie just beyond a limit. The huge header has the length bytes 1, 0, 16, 0, which
  // make 16 * 65,536 + 1 = 1,048,577, one more than allowed; 65 cars are one too many as well. The
  // undefined world is dropped by `JSON.stringify` and read back as 0.
  test.each<[string, string, () => Promise<Uint8Array<ArrayBuffer>>]>([
    ['too short', 'invalid', async () => (await encodeReplay(race)).slice(0, 7)],
    ['no replay', 'invalid', () => withBytes({ 0: 0x44 })],
    ['of a later format', 'newer', () => withBytes({ 4: 2 })],
    ['of an earlier format', 'older', () => withBytes({ 4: 0 })],
    ['in an unknown coding', 'invalid', () => withBytes({ 6: 2 })],
    ['with a huge header', 'invalid', () => withBytes({ 7: 1, 8: 0, 9: 16, 10: 0 })],
    ['of a later world', 'newer', () => encodeReplay(withHeader({ world: REPLAY_WORLD + 1 }))],
    ['of an earlier world', 'world', () => encodeReplay(withHeader({ world: undefined }))],
    ['of free roam', 'invalid', () => encodeReplay(withHeader({ mode: 'free' }))],
    ['from a time that no date has', 'invalid', () => encodeReplay(withHeader({ at: 8.64e15 + 1 }))],
    ['beyond the end of the road', 'invalid', () => encodeReplay(withHeader({ wdo: -1_000_001 }))],
    ['with a car beyond it', 'invalid', () => encodeReplay(madeRace({ seconds: 2, farM: 1_000_001 }))],
    ['with one row', 'invalid', () => encodeReplay({ ...race, me: { n: 1, cols: race.me.cols } })],
    ['with too many cars', 'invalid', () => encodeReplay({ ...race, remotes: Array(65).fill(race.remotes[0]) })],
  ])('%s: %s', async (_, reason, file) => {
    expect(await why(await file())).toBe(reason);
  });

  it('and so does one that unpacks to gigabytes, or that the browser cannot unpack', async () => {
    const bomb = new Blob([new Uint8Array(33 << 20)]).stream().pipeThrough(new CompressionStream('deflate-raw'));
    const packed = new Uint8Array(await new Response(bomb).arrayBuffer());
    // The head of a compressed file, so that the 33 MiB of packed zeros are taken for a deflated
    // body; the limit is 32.
    const head = (await encodeReplay(race)).subarray(0, 7);
    expect(packed.length).toBeLessThan(1 << 20);
    expect(await why(new Uint8Array([...head, ...packed]))).toBe('invalid');

    // Encoded while the streams are still there; afterwards `encodeReplay` would write it plain.
    const file = await encodeReplay(race);
    // The stub makes `afterEach` put the original back. It is then deleted as well, because
    // `canZip` asks with `in`, which an undefined value would still satisfy.
    vi.stubGlobal('DecompressionStream', undefined);
    Reflect.deleteProperty(globalThis, 'DecompressionStream');
    expect([await why(file), await why(await encodeReplay(race))]).toEqual(['nozip', 'plays']);
  });
});

test('ten thousand cut and damaged files are refused or play, and none does harm', async () => {
  const random = seededRandom(7);
  const whole = await encodeReplay(madeRace({ seconds: 3, cars: 2 }), false);
  const answers = new Set<string>();
  for (let round = 0; round < 10_000; round++) {
    // Every third round cuts the file at a random length. `slice` copies, so the damage does not
    // add up in `whole`.
    const file = whole.slice(0, round % 3 === 0 ? Math.floor(random() * whole.length) : whole.length);
    for (let hits = 1 + Math.floor(random() * 4); hits > 0; hits--) {
      // In a file longer than the head the hits fall behind its seven bytes, so version and coding
      // stay valid and the body is what gets damaged. A shorter one is refused for its length
      // anyway.
      file[7 + Math.floor(random() * (file.length - 7))] = Math.floor(random() * 256);
    }
    const replay = await decodeReplay(file);
    answers.add(replay.ok ? 'plays' : replay.why);
    if (!replay.ok) continue;
    const player = new ReplayPlayer(replay.data);
    seek(player, (player.start + player.end) / 2);
    sample(player);
    const { d, x, v } = player.me;
    expect([d, x, v].every(Number.isFinite)).toBe(true);
  }
  // Both answers have to occur, or the rounds would have tried only one side. Others may: a
  // damaged world number can give 'newer' or 'world'.
  expect([...answers].sort()).toEqual(expect.arrayContaining(['invalid', 'plays']));
});

/** What the seed of the stored race made of road and traffic, for each generation of the world. */
const WORLDS: Readonly<Record<number, number>> = { 1: 3842907607 };

test('a stored race still finds its road and its traffic', async () => {
  const file = new Uint8Array(readFileSync(new URL('./fixtures/race.replay', import.meta.url)));
  const replay = await decodeReplay(file);
  // The stored file has to be of the current world: once `REPLAY_WORLD` is raised, this throws
  // 'world' until the fixture is replaced too.
  if (!replay.ok) throw new Error(replay.why);
  const { seed, biomes, bm, tk } = replay.data.header;
  const route = new RouteGenerator(matchRouteOptions({ seed, fx: { biomes }, bm }));
  route.ensure(20_000);
  const traffic = new SyncTraffic(seed, tk === 1).carsAt(0, 5000, 60, []);
  // Only these fields enter the hash, in this order; a new field on a segment does not change it.
  const road = route.segments.map(({ start, type, biome, curve, hill, shoulder }) => [
    start,
    type,
    biome,
    curve,
    hill,
    shoulder,
  ]);
  const world = fnv1a(JSON.stringify([road, traffic]));
  expect(world, 'A seed gives another road or other cars now: raise REPLAY_WORLD, and note the new world here').toBe(
    WORLDS[REPLAY_WORLD],
  );
});
