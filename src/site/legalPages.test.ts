/*
 * Reads both legal pages as raw text and compares their ids in document order, so a renamed, extra
 * or moved anchor fails too.
 */
import { expect, test } from 'vitest';
import privacy from '../../privacidade.html?raw';
import terms from '../../termos.html?raw';

test.each([
  ['terms', terms, ['comunidade', 'edicoes-limitadas', 'criadores', 'competicoes', 'parceiros']],
  ['privacy', privacy, ['admob', 'comunidade', 'sugestoes']],
])('the %s page has the anchors that the game and the stores link to, and no script', (_, page, anchors) => {
  expect(Array.from(page.matchAll(/ id="([^"]+)"/g), ([, id]) => id)).toEqual(anchors);
  expect(page).not.toContain('<script');
});
