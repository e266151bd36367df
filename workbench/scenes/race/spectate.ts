// What a player sees who is out and watches another: the fixed cameras, and each shot of the film, on the real road.
// The game boots once and is taken from place to place.
import { elById } from '@/base/dom/elements';
import { receiveState } from '@/online/cars/remoteStates';
import type { SpecCamera } from '@/online/spectate/SpectateState';
import { endSpectate, startSpectate } from '@/online/spectate/spectatedCar';
import { laneX } from '@/track/tuning';
import { Drive } from '../../game/Drive';
import { FullRoom, stranger } from '../../game/FullRoom';
import { distanceOfZone, enterRace } from '../../game/race';
import type { Scene, SceneParams } from '../../scene';

/**
 * One game and its room are booted on the first picture and kept. Each picture ends the previous
 * watching, moves the player to a place, and has a hook feed the others' positions to the game
 * frame by frame. Only after they have had a second to arrive does watching start, followed by the
 * camera, the film's shot and its age.
 */
const SPEED = 55;
const ARRIVES_S = 1;
const INTO_ZONE_M = 150;
/**
 * At 60 frames a second, every sixth frame makes ten reports a second.
 */
const REPORT = { everyFrames: 6, ageS: 0.04, apartM: 60 } as const;
const UNMARKED = { b: false, st: 'run', f: false, hc: 0, w: 0, a: 0, h: 0, l: 0, ka: REPORT.ageS } as const;

let booted: { drive: Drive; room: FullRoom } | undefined;

async function boot(params: SceneParams) {
  const drive = await Drive.boot(params);
  await enterRace(drive, params);
  const room = new FullRoom(drive.game, [stranger(3), stranger(1)]);
  Object.assign(drive.game.online, { mpOut: true, myFinalD: 0 });
  return { drive, room };
}

/** From here on the others drive down one lane. */
function sendOthersFrom({ drive, room }: NonNullable<typeof booted>, start: number, x: number): void {
  let frames = 0;
  // Assigning the hook replaces the last picture's, so its start, lane and frame count are gone
  // with it.
  drive.beforeFrame = () => {
    if (++frames % REPORT.everyFrames !== 0) return;
    room.players.forEach(({ id }, nth) => {
      // Each player trails the one before by 60 m. After 60 frames the first is at start + 55 and
      // the second at start - 5.
      const d = start + (SPEED * frames) / 60 - REPORT.apartM * nth;
      receiveState(drive.game.remotes, { id, d, x, v: SPEED, ...UNMARKED });
    });
  };
}

export default {
  about:
    'Watching a player: cam (tras, frente, auto), shot (0 to 5 of auto), age, side, lane, zone, nth, into, watchers',
  reusable: true,
  async show(params) {
    booted ??= await boot(params);
    const { drive } = booted;
    const { game } = drive;
    const { spectate, run, route } = game;
    endSpectate(game);
    const zone = params.text('zone', '');
    const place = zone
      ? distanceOfZone(route, zone, params.number('nth', 0)) + params.number('into', INTO_ZONE_M)
      : 300;
    // The two distances must stay wdOffset apart: at place 300 with an offset of 48, the run's
    // distance is 252.
    run.distance = place - run.wdOffset;
    game.worldDistance = place;
    sendOthersFrom(booted, run.distance, laneX(params.number('lane', 2)));
    await drive.advance(ARRIVES_S);

    startSpectate(game);
    const cam = params.text<SpecCamera>('cam', 'auto');
    await drive.clock.runUntil(game.screens.spectateBar.warm());
    // The button is pressed until the camera matches, so `cam` has to be a mode that the button
    // reaches.
    while (spectate.specCam !== cam) elById('spec-cam').click();
    // One before the wanted shot, for the next frame to move on from: shot 0 is set as -1.
    spectate.specCine.shot = params.number('shot', 0) - 1;
    spectate.specCine.t = 0;
    await drive.frame();
    const side = params.number('side', 1);
    // Done after that frame, since it keeps the size of the current flyX and changes only its
    // sign. A flyX of -3 becomes 3 for side 1.
    Object.assign(spectate.specCine, { side, flyX: side * Math.abs(spectate.specCine.flyX) });
    game.screens.specEye.ui.set(params.number('watchers', 0));
    await drive.advance(params.number('age', 1.5));
    await drive.draw();
    return {
      cam,
      shot: spectate.specCine.shot,
      at: spectate.out.pos
        .toArray()
        .map((metres) => metres.toFixed(1))
        .join(),
    };
  },
} satisfies Scene;
