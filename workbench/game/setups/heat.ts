// heat=drag, with state=menu: a heat of the weekly meet (or postinho, drift, kart), driven to the distance `at`.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { MeetMatch } from '@/group/meet/meetRecords';
import { snapRig } from '@/player/camera/CameraRig';
import { CIRCUITS } from '@/track/circuits';
import { laneX, PLAYER_CAR_TUNING } from '@/track/tuning';
import type { Setup } from '../race';

/**
 * `satisfies` checks the records but keeps the keys literal, so `keyof typeof HEATS` below lists
 * just these names.
 */
const HEATS = {
  postinho: { prova: 'postinho', kind: 'tempo', goal: 1000 },
  drag: { prova: 'drag', kind: 'tempo', goal: 402 },
  drift: { prova: 'drift', kind: 'drift', goal: 0, dur: 90_000, drift: true, circuit: 'quadradao' },
  kart: { prova: 'kart', kind: 'voltas', goal: 0, lap: CIRCUITS.kart.lap, laps: 3, noCol: true, circuit: 'kart' },
} satisfies Record<string, MeetMatch>;

export default (async (drive, params) => {
  const { game } = drive;
  // A name that HEATS lacks gives undefined here, and reading `qn.goal` below then throws.
  const qn = HEATS[params.text<keyof typeof HEATS>('heat', 'drag')];
  const players = [{ id: 1, name: 'Ana', look: LOOK_DEFAULTS, owned: [], slot: 0 }];
  const fx = { biomes: false, perf: true };
  // `startMatch` takes no arguments, so the match has to be in place before it is called.
  game.online.match = { id: 1, mode: 'finish', seed: 7, players, startIn: 3000, goal: qn.goal, fx, qn };
  await game.qnGlue.kit.load();
  game.commands.startMatch();
  await drive.until(({ state }) => state === 'running');
  const at = params.number('at', 0);
  game.run.distance = at;
  // The two distances must stay `wdOffset` apart: at 200 with an offset of 50, the world distance
  // is 250.
  game.worldDistance = at + game.run.wdOffset;
  game.player.speed = PLAYER_CAR_TUNING.cruiseStart;
  game.player.x = drive.keepClearAt = laneX(params.number('lane', 2));
  // This comes after the car has been moved, since it places the camera by the player.
  snapRig(game.rig, game.player);
}) satisfies Setup;
