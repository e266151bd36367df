import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { filesUnder, gameModules, ROOT } from '../projectFiles';
import { screensMarkup } from './pageMarkup';

const read = (file: string): string => readFileSync(join(ROOT, file), 'utf8');
const found = (text: string, pattern: RegExp): string[] => [...text.matchAll(pattern)].map((match) => match[1]);

const ID = /\sid="([\w-]+)"/g;
const page = read('index.html') + screensMarkup();
const lazyMarkup = filesUnder('src')
  .filter((file) => file.endsWith('.lazy.html'))
  .map(read)
  .join('');
const code = gameModules().map(read).join('\n');

test('every id that code or markup asks for exists', () => {
  const existing = new Set([...found(page + lazyMarkup + code, ID), ...found(code, /\.id = '([\w-]+)'/g)]);
  const asked = [
    ...found(code, /\b(?:elById|getElementById|onClick)(?:<\w+>)?\('([\w-]+)'/g),
    ...found(code, /\bquerySelector(?:All)?(?:<\w+>)?\('#([\w-]+)/g),
    ...found(page + lazyMarkup + code, /(?:<use href="#|aria-labelledby=")([\w-]+)"/g),
  ];
  expect(asked).toContain('hud-speed');
  expect(asked.filter((id) => !existing.has(id))).toEqual([]);
});

test('no two screens use the same id', () => {
  expect(found(page + lazyMarkup, ID).filter((id, index, ids) => ids.indexOf(id) !== index)).toEqual([]);
});

test('every file that the page names is served', () => {
  const files = found(page, /\s(?:src|href|content)="\/(?!src\/)([^"?]+)/g);
  expect(files).toContain('logo-corvena.webp');
  expect(files.filter((file) => !existsSync(join(ROOT, 'public', file)))).toEqual([]);
});
