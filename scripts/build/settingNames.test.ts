/*
 * Reads the sources as plain text, picks out the names of settings by pattern, and expects each to
 * stand as a whole word in one of two guides, unless the build sets it itself.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { filesUnder, gameModules, ROOT } from '../projectFiles';

/** The build gives these to itself. */
const OWN = ['VITE_BUILD_TAG', 'VITE_BODY_CODE', 'VITE_PREBAKED_BODIES'];

const read = (files: string[]): string => files.map((file) => readFileSync(join(ROOT, file), 'utf8')).join('\n');

test('the guides list every setting of the server and of the build', () => {
  const guides = new Set(read(['docs/hosting.md', 'docs/apps.md']).match(/\w+/g));
  const build = filesUnder('scripts/build').filter((file) => !file.endsWith('.test.ts'));
  const ofServer = read(['server/settings.ts']).match(/(?<=\benv\.)\w+/g) ?? [];
  const ofBuild = read([...gameModules(), ...build]).match(/\bVITE_\w+/g) ?? [];
  const asked = [...ofServer, ...ofBuild];
  // Guards the patterns: if one stopped matching, the list below would be empty and pass.
  expect(asked).toEqual(expect.arrayContaining(['PORT', 'VITE_RELAY_URL']));
  expect(asked.filter((name) => !guides.has(name) && !OWN.includes(name))).toEqual([]);
});
