// The ways from the menu to each screen, as a player would go. Every file below `workbench/walks` adds its own.
import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { ROOT } from '../projectFiles';
import type { Player } from './player';
import type { Studio } from './studio';

/** By the name of the place that each leads to. */
export type Walks = Record<string, (player: Player, studio: Studio) => Promise<unknown>>;

const FOLDER = join(ROOT, 'workbench/walks');

/**
 * `drive.pause` is the walk `pause` of the file `drive.ts`, in whichever folder it lies. No other file is loaded, so a
 * broken one stops no other.
 */
export async function loadWalk(name: string): Promise<Walks[string]> {
  const [area, place] = name.split('.');
  const files = readdirSync(FOLDER, { recursive: true, encoding: 'utf8' }).filter((path) => path.endsWith('.ts'));
  const file = files.find((path) => basename(path) === `${area}.ts`);
  if (!file) throw new Error(`"${name}" is in none of workbench/walks: ${files.join(', ')}`);
  const walks: Walks = (await import(pathToFileURL(join(FOLDER, file)).href)).default;
  if (!Object.hasOwn(walks, place)) throw new Error(`"${name}" is none of: ${Object.keys(walks).join(', ')}`);
  return walks[place];
}
