// What the game holds after the second and the third round through all screens, each with a race: nothing may grow.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Measure } from '../../figure';
import { runHeadless } from '../../headlessPrograms';

const COUNTED = {
  geometries: 'geometries',
  textures: 'textures',
  programs: 'programs',
  contexts: '3D contexts of the small stages',
  listeners: 'listeners',
  sockets: 'open sockets',
} as const;
/** What chance sends down the road is kept when it is first seen. Over five rounds that came to three pieces. */
const CHANCE_GEOMETRIES = 4;
/** Memory is sampled, and is off by as much. */
const MEMORY_MARGIN_MB = 2;

export type Holdings = Record<keyof typeof COUNTED | 'memoryMb', number>;

export default (async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvena-rounds-'));
  const file = join(folder, 'rounds.json');
  await runHeadless('scripts/bench/lobby/screenRounds.ts', [{ ROUNDS_FILE: file }]);
  const [, second, third]: Holdings[] = JSON.parse(readFileSync(file, 'utf8'));
  rmSync(folder, { recursive: true });
  return [
    ...Object.entries(COUNTED).map(([kind, name]) => ({
      name: `${name} after the third round`,
      value: third[kind as keyof typeof COUNTED],
      unit: '',
      budget: second[kind as keyof typeof COUNTED] + (kind === 'geometries' ? CHANCE_GEOMETRIES : 0),
    })),
    {
      name: 'the game’s own memory after the third round',
      value: third.memoryMb,
      unit: 'MB',
      budget: second.memoryMb + MEMORY_MARGIN_MB,
    },
  ];
}) satisfies Measure;
