/*
 * Checks how texts are collected from source code, first on small samples and then on the whole
 * game.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { gameModules } from '../projectFiles';
import { collectTexts, gameTexts } from './textPack';

test('plain and plural texts are collected, and a second wording or a computed text is refused', () => {
  const pack = {};
  collectTexts(pack, 'a.ts', "registerTexts({ 'a.go': 'Vai', 'a.n': { one: 'um', other: '{n} ' + 'carros' } });");
  expect(pack).toEqual({ 'a.go': 'Vai', 'a.n': { one: 'um', other: '{n} carros' } });
  // The pack still holds 'Vai' from the first call, so 'Já' for the same key is a conflict.
  expect(() => collectTexts(pack, 'b.ts', "registerTexts({ 'a.go': 'Já' });")).toThrow('another wording');
  expect(() => collectTexts(pack, 'c.ts', "registerTexts({ 'c.x': name });")).toThrow('literal');
});

test('every text that the game asks for by a literal key is registered', () => {
  const pack = gameTexts();
  // Only keys in single quotes right after the bracket are seen; a computed key goes unchecked.
  const asked = gameModules().flatMap((file) => [
    ...readFileSync(file, 'utf8').matchAll(/\btr(?:Html)?\(\s*'([^']+)'/g),
  ]);
  expect(asked.map((match) => match[1]).filter((key) => !(key in pack))).toEqual([]);
});
