/*
 * Checks the path of a car body from encoded record to database or prebaked file and back,
 * including refusal of damaged or foreign records. Idle jobs are caught in a list and run by hand,
 * so a write happens only when a test calls `idle`. The database is shared by the tests and its
 * bodies are cleared before each one, while the stubbed generator code decides which records count
 * as current.
 */
import 'fake-indexeddb/auto';
import { gzipSync } from 'node:zlib';
import { BoxGeometry, type BufferGeometry, PlaneGeometry } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { runSync } from '@/base/loading/slicedJobs';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { __dropBodies, bodyPartsOf, preloadBody } from './bodyCache';
import { type BodyParts, decodeBody, encodeBody } from './bodyRecord';
import { splitByFields } from './panelSplitter';
import { fetchPrebakedBody, loadStoredBody, openBodyDb, storeBody } from './storedBodies';

const CODE = '0123456789abcdef';
/**
 * Hoisted because the mock factory below is moved above ordinary declarations and still has to
 * reach this list.
 */
const idleJobs = vi.hoisted((): (() => unknown)[] => []);

vi.mock('@/shell/idleTasks', () => ({ onIdle: (job: () => unknown) => idleJobs.push(job) }));
// The real splitter keeps running; the spy only records its calls, which is how a test tells a cut
// body from a read one.
vi.mock('./panelSplitter', { spy: true });

async function idle(): Promise<void> {
  // The list is emptied before the first job runs, so a job queued meanwhile waits for the next
  // call.
  for (const job of idleJobs.splice(0)) await job();
}

function compact(shape: BufferGeometry): BufferGeometry {
  shape.deleteAttribute('uv').clearGroups();
  return runSync(compactGeometry(shape)) as BufferGeometry;
}

/** The second part is flat along z, and has an odd number of vertices. */
const PARTS: BodyParts = new Map([
  ['body', compact(new BoxGeometry(1.9, 1.3, 4.4, 3, 3, 3))],
  ['glass', compact(new PlaneGeometry(1, 1, 2, 2).translate(0, 0, 0.25))],
]);
const record = (code = CODE, key = 'car') => encodeBody(PARTS, code, key) as ArrayBuffer;

/**
 * Indices and normals must match exactly, while positions may differ by less than 1e-4. A null
 * body yields no keys and so fails the first check against a body that has parts.
 */
function expectSameBody(read: BodyParts | null, written: BodyParts): void {
  expect([...(read?.keys() ?? [])]).toEqual([...written.keys()]);
  for (const [key, { index, attributes }] of read ?? []) {
    const original = written.get(key) as BufferGeometry;
    expect([index?.array, attributes.normal.array]).toEqual([original.index?.array, original.attributes.normal.array]);
    const { array } = original.attributes.position;
    expect(attributes.position.array.every((metres, i) => Math.abs(metres - array[i]) < 1e-4)).toBe(true);
  }
}

beforeEach(async () => {
  vi.stubEnv('VITE_BODY_CODE', CODE);
  idleJobs.length = 0;
  await (await openBodyDb())?.clear('bodies');
  __dropBodies();
});

test('a record gives back what went in, and takes only compact parts', () => {
  expectSameBody(decodeBody(record(), CODE, 'car'), PARTS);
  expect(encodeBody(new Map([['body', new BoxGeometry()]]), CODE, 'car')).toBeNull();
});

/**
 * A negative place counts from the end, so -1 changes the last short of a fresh record.
 */
function withShort(at: number, value: number): ArrayBuffer {
  const shorts = new Uint16Array(record());
  shorts[at < 0 ? shorts.length + at : at] = value;
  return shorts.buffer;
}

// The glass is a grid of 3 by 3 vertices numbered 0 to 8, so an index of 9 is the first one out of
// range.
test.each([
  ['empty', new ArrayBuffer(0)],
  ['cut in its header', record().slice(0, 40)],
  ['short of its last bytes', record().slice(0, -2)],
  ['of another format', withShort(0, 0)],
  ['of another car', record(CODE, 'van')],
  ['of older generators', record('ffffffffffffffff')],
  ['naming a vertex past the last', withShort(-1, 9)],
])('a record that is %s is refused', (_, bytes) => {
  expect(decodeBody(bytes, CODE, 'car')).toBeNull();
});

test('a body is stored once it is final, comes back without being cut, and is cut anew when damaged', async () => {
  const build = () => buildPlayerModel(LOOK_DEFAULTS, 'micro');
  // Pending writes are run before the memory cache is dropped, so the database is the only place
  // left for the body to come from. The spy is cleared after that, so only cuts of this round
  // count.
  const buildAfterRestart = async () => {
    await idle();
    __dropBodies();
    vi.mocked(splitByFields).mockClear();
    await preloadBody('aero', 'micro');
    build();
    return vi.mocked(splitByFields).mock.calls.length > 0 ? 'cut' : 'read';
  };
  build();
  expect(idleJobs, 'the simplifier is not there').toEqual([]);
  await loadSimplifier();
  // Nothing was queued so far, so this round must cut; the write it queues is run at the start of
  // the next round.
  expect(await buildAfterRestart()).toBe('cut');
  const cut = bodyPartsOf('aero', 'micro') as BodyParts;
  expect(await buildAfterRestart()).toBe('read');
  expectSameBody(bodyPartsOf('aero', 'micro'), cut);

  const key = `aero:micro:${CODE}`;
  await (await openBodyDb())?.put('bodies', { key, bin: record(CODE, key).slice(0, 500) });
  // The order matters: the first round meets the damaged record, cuts and queues a good one, which
  // the second round then writes and reads.
  expect([await buildAfterRestart(), await buildAfterRestart()]).toEqual(['cut', 'read']);
});

test('the database keeps the sixteen bodies used last, and none of older generators', async () => {
  let now = 0;
  // A clock that ticks at each call gives every use its own time, so the ranking by last use has
  // no ties.
  vi.spyOn(Date, 'now').mockImplementation(() => ++now);
  const store = (key: string) => {
    storeBody(key, PARTS);
    return idle();
  };
  vi.stubEnv('VITE_BODY_CODE', 'older');
  await store('old');
  vi.stubEnv('VITE_BODY_CODE', CODE);
  // The code is part of the stored key, so the body written under the other code is not found.
  expect(await loadStoredBody('old')).toBeNull();
  for (let car = 0; car < 16; car++) await store(`car${car}`);
  // Reading queues a new time for car0, which runs ahead of the next store's write. That leaves
  // car1 as the one used longest ago, and it makes room for the newest.
  await loadStoredBody('car0');
  await store('newest');

  const kept = (await (await openBodyDb())?.getAllKeys('bodies'))?.map((key) => key.split(':')[0]);
  expect(kept).toHaveLength(16);
  expect(['car0', 'newest', 'car1', 'old'].map((key) => kept?.includes(key))).toEqual([true, true, false, false]);
});

test('prebaked bodies are fetched only by a plain name, and only under their own key', async () => {
  // Each entry but the first fails at a different step: van's file holds a record keyed for car,
  // stray's name contains a slash, and lost answers 404.
  const files = { car: 'car.bin', van: 'car.bin', stray: '../car.bin', lost: 'lost.bin' };
  const fetched = vi.fn(async (address: string) => {
    if (address === 'carros/index.json') return Response.json({ code: CODE, files });
    return address === 'carros/car.bin' ? new Response(gzipSync(record())) : new Response(null, { status: 404 });
  });
  vi.stubGlobal('fetch', fetched);
  vi.stubEnv('VITE_PREBAKED_BODIES', '1');
  // The index is fetched once per module instance, so a fresh copy is imported that has not asked
  // yet.
  vi.resetModules();
  const fresh: { fetchPrebakedBody: typeof fetchPrebakedBody } = await import('./storedBodies');

  expectSameBody(await fresh.fetchPrebakedBody('car'), PARTS);
  for (const key of ['van', 'stray', 'lost', 'constructor']) expect(await fresh.fetchPrebakedBody(key)).toBeNull();
  // A null answer alone would not show that the name was turned down before any request was made.
  expect(fetched.mock.calls.flatMap(([address]) => address)).not.toContain('carros/../car.bin');
});

test('a game built without prebaked bodies asks for none', async () => {
  const fetched = vi.fn();
  vi.stubGlobal('fetch', fetched);
  vi.stubEnv('VITE_PREBAKED_BODIES', '');
  expect(await fetchPrebakedBody('car')).toBeNull();
  expect(fetched).not.toHaveBeenCalled();
});
