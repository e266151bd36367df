import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { filesUnder, gameModules, ROOT } from '../projectFiles';

/** The build gives these to itself. */
const OWN = ['VITE_BUILD_TAG', 'VITE_BODY_CODE', 'VITE_PREBAKED_BODIES'];

const read = (files: string[]): string => files.map((file) => readFileSync(join(ROOT, file), 'utf8')).join('\n');
const found = (text: string, pattern: RegExp): string[] => Array.from(text.matchAll(pattern), ([, name]) => name);

test('the guides list every setting of the server and of the build', () => {
  const guides = read(['docs/hosting.md', 'docs/apps.md']);
  const asked = [
    ...found(read(['server/settings.ts']), /\benv\.([A-Z_]+)/g),
    ...found(read([...gameModules(), ...filesUnder('scripts/build')]), /\b(VITE_[A-Z_]+)/g),
  ];
  expect(asked).toEqual(expect.arrayContaining(['PORT', 'VITE_RELAY_URL', ...OWN]));
  expect(asked.filter((name) => !OWN.includes(name) && !new RegExp(`\\b${name}\\b`).test(guides))).toEqual([]);
});
