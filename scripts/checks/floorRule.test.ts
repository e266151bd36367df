import { expect, test } from 'vitest';
import { floorViolations } from './floorRule';

test.each([
  ['down', 'src/core/step.ts', "import { clamp } from '@/base/maths';", 0],
  ['across one floor', 'src/road/a.ts', "import { b } from '../render/b';", 0],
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
  expect(floorViolations(file, source)).toHaveLength(violations);
});
