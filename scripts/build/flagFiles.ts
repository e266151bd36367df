// Gives the site its `flags` folder: one picture a country from the flag-icons package (MIT), with its licence, and
// the countries' names for browsers that have none. None of it is part of the first download.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { LANGS } from '../../src/base/languages';
import { ROOT } from '../projectFiles';
import { madeFiles } from './madeFiles';

const PACKAGE = join(ROOT, 'node_modules/flag-icons');

const read = (file: string): string => readFileSync(join(PACKAGE, file), 'utf8');

function countryNames(codes: readonly string[]): string {
  const tables = LANGS.map((language) => {
    const names = new Intl.DisplayNames([language], { type: 'region' });
    return [language, Object.fromEntries(codes.map((code) => [code.toUpperCase(), names.of(code.toUpperCase())]))];
  });
  return JSON.stringify(Object.fromEntries(tables));
}

export function flagFiles(): Plugin {
  const countries: { code: string; iso: boolean }[] = JSON.parse(read('country.json'));
  const codes = countries.filter(({ iso }) => iso).map(({ code }) => code);
  return madeFiles('corvena:flags', {
    ...Object.fromEntries(codes.map((code) => [`flags/${code}.svg`, () => read(`flags/4x3/${code}.svg`)])),
    'flags/nomes.json': () => countryNames(codes),
    'flags/LICENSE.txt': () => read('LICENSE'),
  });
}
