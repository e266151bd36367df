// The order of the rooms: a module imports from its own floor and from below, never from above.
import { importsOf } from './imports';

/** From the cellar up. Rooms that share a floor may import each other. */
const FLOORS = [
  'base',
  'shell',
  'track',
  'render',
  'cars',
  'player',
  'sound',
  'scenery',
  'traffic',
  'road',
  'hud',
  'core',
  'account garage shop economy site',
  'online group social lobby coach settings replay career progress cockpit live',
  'flow',
  'boot main.ts',
].map((rooms) => rooms.split(' '));

/** Below this floor the world runs without `Game`. */
const HUD_FLOOR = floorOf('src/hud');
const GAME_MODULE = 'src/core/Game';

function roomOf(path: string): string {
  const [top, room] = path.split('/');
  return top === 'src' ? room : '';
}

function floorOf(path: string): number {
  return FLOORS.findIndex((rooms) => rooms.includes(roomOf(path)));
}

/**
 * What one module does against the rule, a sentence each.
 * @param lazyScreens the modules that load on first use, which another room may only open through `game.screens`
 */
export function floorViolations(file: string, source: string, lazyScreens: ReadonlySet<string> = new Set()): string[] {
  const own = floorOf(file);
  if (own < 0) return [`${file} stands in no known room.`];
  const violations: string[] = [];
  for (const { target, kind, isPackage } of importsOf(file, source)) {
    if (isPackage) continue;
    const floor = floorOf(target);
    if (floor < 0) {
      if (kind !== 'type' || !/^(server|translations)\//.test(target)) {
        violations.push(`${file} imports ${target}, which is not part of the game.`);
      }
    } else if (target === GAME_MODULE && own < HUD_FLOOR) {
      violations.push(`${file} must not know Game.`);
    } else if (floor > own && kind !== 'type') {
      violations.push(`${file} imports ${target}, but ${roomOf(target)} stands above ${roomOf(file)}.`);
    } else if (kind === 'static' && lazyScreens.has(target) && roomOf(target) !== roomOf(file)) {
      violations.push(`${file} imports the screen ${target}; open it through game.screens.`);
    }
  }
  return violations;
}
