/*
 * Feeds small hand-made chunk graphs to the two checks behind the build's size guard, which follow
 * static imports from chunk to chunk.
 */
import { expect, test } from 'vitest';
import { earlyScreens, heavyPages } from './firstDownload';

test('a screen counts as early when the start imports its chunk, however indirectly', () => {
  // The start reaches `pass` through `shared`. `shop` imports `main`, not the other way round, so
  // it is not early.
  const chunks = [
    { fileName: 'shop', imports: ['main'], modules: ['src/shop/Shop.ts', 'src/shop/shop.lazy.html'] },
    { fileName: 'pass', imports: [], modules: ['src/progress/Pass.ts', 'src/progress/pass.lazy.css', 'src/a.ts'] },
    { fileName: 'shared', imports: ['pass'], modules: ['src/b.ts'] },
    { fileName: 'main', imports: ['shared'], modules: ['src/main.ts'] },
  ];
  // The set holds paths without `.ts`. The style sheet is caught by its `.lazy.css` ending
  // instead, and `src/a.ts` by neither.
  const early = earlyScreens(chunks, new Set(['src/shop/Shop', 'src/progress/Pass']));
  expect(early).toEqual(['src/progress/Pass.ts', 'src/progress/pass.lazy.css']);
});

test('a page beside the game may share a chunk with it, but not bring it along', () => {
  // `terms` stops at `ground`, while `signIn` goes on through `lobby` to `game`, which holds a
  // first module.
  const chunks = [
    { fileName: 'game', imports: ['ground'], modules: ['src/boot/bootGame.ts'] },
    { fileName: 'ground', imports: [], modules: ['src/base/html.ts'] },
    { fileName: 'lobby', imports: ['game'], modules: ['src/account/signIn.ts'] },
    { fileName: 'terms', imports: ['ground'], modules: ['termos.html'] },
    { fileName: 'signIn', imports: ['ground', 'lobby'], modules: ['entrar-app.html'] },
  ];
  expect(heavyPages(chunks)).toEqual(['entrar-app.html']);
});
