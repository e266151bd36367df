/*
 * Gives the floor rule one importing module at a time, as a path and a line of source, and counts
 * the sentences it returns. The files need not exist, since the rule works on the path and the
 * text alone.
 */
import { expect, test } from 'vitest';
import { floorViolations } from './floorRule';

// A row holds its title, the importing file, its source and the number of violations. The folder
// decides the floor: shop and account share one, so that import passes, while render lies below
// cars.
test.each([
  ['down', 'src/core/step.ts', "import { clamp } from '@/base/maths';", 0],
  ['across the features', 'src/shop/a.ts', "import { b } from '../account/b';", 0],
  ['what a player does, from what they have', 'src/garage/a.ts', "import { b } from '@/online/b';", 1],
  ['up within the world', 'src/render/a.ts', "import { b } from '@/cars/b';", 1],
  ['a feature from the core', 'src/core/a.ts', "import { b } from '@/lobby/b';", 1],
  ['the flow from a feature', 'src/lobby/a.ts', "import { b } from '@/flow/b';", 1],
  ["another room's screen", 'src/lobby/a.ts', "import { Shop } from '@/shop/Shop';", 1],
  ['that screen on first use', 'src/flow/a.ts', "const load = () => import('@/shop/Shop');", 0],
  ['a package', 'src/base/a.ts', "import { Mesh } from 'three';", 0],
  ['a record type from above', 'src/shell/a.ts', "import type { CarLook } from '@/cars/look/carLook';", 0],
  ['up', 'src/base/a.ts', "import {\n  tr,\n} from '@/shell/text/texts';", 1],
  ['up by a relative path', 'src/road/a.ts', "export { b } from '../hud/b';", 1],
  ['up for its effect', 'src/road/a.ts', "import '@/hud/b';", 1],
  ['up on first use', 'src/cars/a.ts', "const load = () => import('@/garage/b');", 1],
  ['Game from the world, even as a type', 'src/sound/a.ts', "import type { Game } from '@/core/Game';", 1],
  ['the workbench', 'src/core/a.ts', "import { b } from '../../workbench/b';", 1],
  ['nothing, from an unknown room', 'src/utils/a.ts', '', 1],
])('importing %s', (_what, file, source, violations) => {
  // The set names Shop as a lazy screen. Lobby stands above shop, so only this set makes its
  // static import a violation.
  expect(floorViolations(file, source, new Set(['src/shop/Shop']))).toHaveLength(violations);
});
