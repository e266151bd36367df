// The rule of the floors: a module imports from its own floor and from below, never from above.
import { posix } from 'node:path';

/** From the cellar up. */
const FLOORS = [
  { name: 'cellar', rooms: 'base' },
  { name: 'ground', rooms: 'shell' },
  { name: 'world', rooms: 'render road scenery traffic cars player sound' },
  {
    name: 'game',
    rooms: 'core hud account online lobby garage group shop economy career progress social cockpit live site',
  },
  { name: 'door', rooms: 'boot main.ts' },
] as const;

const GAME_FLOOR = FLOORS.findIndex((floor) => floor.name === 'game');
const GAME_MODULE = 'src/core/Game';
const IMPORT = /^(?:import|export)(\s+type\b)?[^'";]*?(?:\bfrom\s+|\s)'([^']+)'|\bimport\(\s*'([^']+)'/gm;

function floorOf(path: string): number {
  const [top, room] = path.split('/');
  return top === 'src' ? FLOORS.findIndex((floor) => floor.rooms.split(' ').includes(room)) : -1;
}

/** The imported path from the project's root; nothing for a package. */
function resolve(file: string, imported: string): string | undefined {
  if (imported.startsWith('@/')) return `src/${imported.slice(2)}`;
  return imported.startsWith('.') ? posix.join(posix.dirname(file), imported) : undefined;
}

/** What one module does against the rule, a sentence each. */
export function floorViolations(file: string, source: string): string[] {
  const own = floorOf(file);
  if (own < 0) return [`${file} stands in no known room.`];
  const violations: string[] = [];
  for (const [, typeOnly, statically, dynamically] of source.matchAll(IMPORT)) {
    const target = resolve(file, statically ?? dynamically);
    if (!target) continue;
    const floor = floorOf(target);
    if (floor < 0) violations.push(`${file} imports ${target}, which is not part of the game.`);
    else if (target === GAME_MODULE && own < GAME_FLOOR) violations.push(`${file} must not know Game.`);
    else if (floor > own && !typeOnly) {
      violations.push(`${file} (${FLOORS[own].name}) imports ${target} from above (${FLOORS[floor].name}).`);
    }
  }
  return violations;
}
