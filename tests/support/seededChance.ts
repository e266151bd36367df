// Runs before every Node test file and takes the chance out of it: each test draws its own fixed stream of numbers, on
// a fixed day. `TEST_SEED=7 npm test` deals other streams, which shows whether a test holds only by luck.
import { beforeEach, expect, vi } from 'vitest';
import { fnv1a } from '@/base/hashes';
import { seededRandom } from '@/base/seededGenerators';

const SEED = Number(process.env.TEST_SEED ?? 1);
/** No holiday and no special sky. The helicopter, the radio and the lobby's pilot seed themselves from the date. */
const ORDINARY_DAY = Date.parse('2026-03-10T15:00Z') + SEED;

/** Seeded by name, so that a test draws the same alone or among others, and no two meshes of a file share an id. */
function fixChance(name: string): void {
  Math.random = seededRandom(fnv1a(`${SEED} ${name}`));
  if (!vi.getMockedSystemTime()) vi.setSystemTime(ORDINARY_DAY);
}

process.env.TZ = 'UTC';
fixChance(expect.getState().testPath?.split('/').at(-1) ?? '');
beforeEach(({ task }) => fixChance(task.fullName));
