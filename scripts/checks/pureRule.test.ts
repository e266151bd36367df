/*
 * Follows imports from a server module through two shared modules to the line under test, so a
 * forbidden import must be found at a distance and not only in the server's own code.
 */
import { expect, test } from 'vitest';
import { impureImports } from './pureRule';

test.each([
  ["import { clamp } from '@/base/maths';", 0],
  ["import type { Color } from 'three';", 0],
  ["import { price } from './prices';", 0],
  ["import { Color } from 'three';", 1],
  ["import { tr } from '@/shell/text/texts';", 1],
  ["export { html } from '../base/dom/html';", 1],
  ["const load = () => import('@/base/storage');", 1],
])('the server loads a rule that says %s', (line, violations) => {
  const sources: Record<string, string> = {
    'server/shop.ts': "import { price } from '../src/shop/prices';",
    'src/shop/prices.ts': "import { table } from './table';",
    'src/shop/table.ts': line,
  };
  // A module outside the table reads as empty, which ends its chain.
  expect(impureImports(['server/shop.ts'], (file) => sources[file] ?? '')).toHaveLength(violations);
});
