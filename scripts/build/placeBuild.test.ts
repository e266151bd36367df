/*
 * Puts four small builds one after another into the same temporary site and checks which files can
 * still be read and which keep their date. The hour is passed in as the clock, so no real time has
 * to go by. The rounds depend on each other, since the record of replaced files stays in the site
 * between them.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { placeBuild } from './placeBuild';

const HOUR_MS = 60 * 60 * 1000;

test('a new build takes the place of the last one, whose screens can still be loaded for a day', () => {
  const home = mkdtempSync(join(tmpdir(), 'corvena-build-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  const place = (files: Record<string, string>, hour: number) => {
    for (const [file, text] of Object.entries(files)) {
      mkdirSync(dirname(join(home, 'next', file)), { recursive: true });
      writeFileSync(join(home, 'next', file), text);
    }
    placeBuild(join(home, 'next'), join(home, 'site'), hour * HOUR_MS);
  };
  const read = (...files: string[]) =>
    files.map((file) => {
      try {
        return readFileSync(join(home, 'site', file), 'utf8');
      } catch {
        return null;
      }
    });
  const dateOf = (file: string) => statSync(join(home, 'site', file)).mtimeMs;

  place({ 'index.html': 'first', 'index.html.br': 'first', 'assets/shop-1.js': 'shop', 'assets/three.js': '3D' }, 0);
  place({ 'index.html': 'second', 'assets/shop-2.js': 'new shop', 'assets/three.js': '3D' }, 100);
  const [page, sameScript] = ['index.html', 'assets/three.js'].map(dateOf);
  expect(read('index.html', 'index.html.br', 'assets/shop-1.js', 'assets/shop-2.js')).toEqual([
    'second',
    null,
    'shop',
    'new shop',
  ]);
  // The time counts from the replacement, not from the build: shop-1 was replaced at hour 100, so
  // at 110 it has 10 hours behind it.
  place({ 'index.html': 'third', 'assets/three.js': '3D' }, 110);
  expect(dateOf('index.html')).not.toBe(page);
  expect(dateOf('assets/three.js')).toBe(sameScript);
  expect(read('assets/shop-1.js', 'assets/shop-2.js')).toEqual(['shop', 'new shop']);
  // Now shop-1 is 30 hours past its replacement and goes, while shop-2, replaced at 110, has used
  // 20 of its 24 hours.
  place({ 'index.html': 'fourth', 'assets/three.js': '3D' }, 130);
  expect(read('assets/shop-1.js', 'assets/shop-2.js', 'assets/three.js')).toEqual([null, 'new shop', '3D']);
});
