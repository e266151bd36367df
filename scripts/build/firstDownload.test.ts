import { expect, test } from 'vitest';
import { earlyScreens } from './firstDownload';

test('a screen counts as early when the start imports its chunk, however indirectly', () => {
  const chunks = [
    { fileName: 'shop', imports: ['main'], modules: ['src/shop/Shop.ts', 'src/shop/shop.lazy.html'] },
    { fileName: 'pass', imports: [], modules: ['src/progress/Pass.ts', 'src/progress/pass.lazy.css', 'src/a.ts'] },
    { fileName: 'shared', imports: ['pass'], modules: ['src/b.ts'] },
    { fileName: 'main', imports: ['shared'], modules: ['src/main.ts'] },
  ];
  const early = earlyScreens(chunks, new Set(['src/shop/Shop', 'src/progress/Pass']));
  expect(early).toEqual(['src/progress/Pass.ts', 'src/progress/pass.lazy.css']);
});
