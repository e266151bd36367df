// What driving from inside costs besides its frames: shaders compiled in sight, and what cabins leave on the GPU.
import type { SceneParams } from '../../scene';
import type { Drive } from '../Drive';
import { applySetups, distanceOfZone, enterRace } from '../race';
import { APPROACH_M, heldBy, programWatch } from './measurements';

const DRIVE_S = { dry: 2, wet: 4, place: 3 } as const;
const CABINS = { settling: 2, counted: 20 } as const;

/** A solo race from inside, into the rain and through a tunnel. Answers the programs that were compiled on the way. */
export async function cabinShaders(drive: Drive, params: SceneParams) {
  const { game } = drive;
  await enterRace(drive, params, true);
  await drive.play(DRIVE_S.dry);
  await applySetups(drive, params);
  await drive.frame(true);
  const { late, look } = programWatch(drive);
  const playIn = (rain: number, seconds: number) => {
    game.weather.rainK = rain;
    return drive.play(seconds, () => {
      look();
      game.weather.rainK = rain;
    });
  };
  await playIn(0, DRIVE_S.dry);
  await playIn(1, DRIVE_S.wet);
  game.worldDistance = Math.max(game.worldDistance, distanceOfZone(game.route, 'tunnel') - APPROACH_M);
  await playIn(1, DRIVE_S.place);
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
    return heldBy(drive);
  };
  return { before: await afterCabins(CABINS.settling), after: await afterCabins(CABINS.counted) };
}
