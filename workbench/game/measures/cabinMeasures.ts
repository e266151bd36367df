// What driving from inside costs besides its frames: shaders compiled in sight, and what cabins leave on the GPU.
import { perfInfo } from '@/render/GameRenderer';
import type { SceneParams } from '../../scene';
import type { Drive } from '../Drive';
import { applySetups, distanceOfZone, enterRace } from '../race';
import { programWatch } from './measurements';

const FRAMES = { dry: 120, wet: 240, place: 180 } as const;
/** Far enough before a stretch for it to be streamed in as it would be in a race. */
const APPROACH_M = 200;
const CABINS = { settling: 2, counted: 20 } as const;

/** A solo race from inside, into the rain and through a tunnel. Answers the programs that were compiled on the way. */
export async function cabinShaders(drive: Drive, params: SceneParams) {
  const { game } = drive;
  await enterRace(drive, params, true);
  for (let frame = 0; frame < FRAMES.dry; frame++) await drive.frame(true);
  await applySetups(drive, params);
  await drive.frame(true);
  const { late, look } = programWatch(drive);
  const play = async (frames: number, rain: number) => {
    for (let frame = 0; frame < frames; frame++) {
      game.weather.rainK = rain;
      await drive.frame(true);
      look();
    }
  };
  await play(FRAMES.dry, 0);
  await play(FRAMES.wet, 1);
  game.worldDistance = Math.max(game.worldDistance, distanceOfZone(game.route, 'tunnel') - APPROACH_M);
  await play(FRAMES.place, 1);
  return { late };
}

/** One cabin after the other, on a road that stands still. */
export async function resourcesOverCabins(drive: Drive, params: SceneParams) {
  const { game } = drive;
  await enterRace(drive, params, true);
  await applySetups(drive, params);
  const { cockpit } = game;
  if (!cockpit) throw new Error('Nobody sits in a cabin: this needs cockpit=1.');
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyP' }));
  const afterCabins = async (count: number) => {
    for (let cabin = 0; cabin < count; cabin++) {
      cockpit.choices.overrideVer++;
      await drive.until(() => cockpit.cabin.build !== null);
      await drive.until(() => cockpit.cabin.build === null && cockpit.shown);
      await drive.frame(true);
    }
    const { geometries, textures, programs } = perfInfo(game.renderer);
    return { geometries, textures, programs };
  };
  return { before: await afterCabins(CABINS.settling), after: await afterCabins(CABINS.counted) };
}
