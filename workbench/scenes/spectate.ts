// What a player sees who is out and watches another: the fixed cameras, and each shot of the film, on the real road.
import { startSpectate } from '@/online/match/spectatedCar';
import { receiveState } from '@/online/cars/remoteStates';
import { laneX } from '@/track/tuning';
import { Drive } from '../game/Drive';
import { FullRoom, stranger } from '../game/FullRoom';
import { enterRace } from '../game/race';
import type { Scene } from '../scene';

const SPEED = 55;
const ARRIVES_S = 1.5;
/**
 * At 60 frames a second, every sixth frame makes ten reports a second.
 */
const REPORT = { everyFrames: 6, ageS: 0.04 } as const;
const UNMARKED = { b: false, st: 'run', f: false, hc: 0, w: 0, a: 0, h: 0, l: 0, ka: REPORT.ageS } as const;

export default {
  about: 'Watching a player: cam (tras, frente, auto), shot (0 to 5 of auto), age, lane, side; else as the scene "game"',
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    await enterRace(drive, params);
    const { players } = new FullRoom(game, [stranger(3), stranger(1)]);
    // Taken once, after the race is entered, so the reported positions depend on the frame count
    // alone and not on how far the own car goes.
    const start = game.run.distance;
    let frames = 0;
    // Set before the first advance, so that the strangers have already been reported for 1.5
    // seconds when spectating starts.
    drive.beforeFrame = () => {
      if (++frames % REPORT.everyFrames !== 0) return;
      players.forEach(({ id }, nth) => {
        // Both cars move at the same speed, 60 m apart. After 60 frames the first is 55 m past the
        // start and the second 5 m short of it.
        const d = start + (SPEED * frames) / 60 - 60 * nth;
        receiveState(game.remotes, { id, d, x: laneX(params.number('lane', 2)), v: SPEED, ...UNMARKED });
      });
    };
    await drive.advance(ARRIVES_S);
    startSpectate(game);
    const { spectate } = game;
    spectate.specCam = params.text('cam', 'auto') as typeof spectate.specCam;
    // Stored one lower than asked: shot=2 sets 1 and the default sets −1. For auto the film's
    // clock is also zeroed, and both are in place before the single frame below.
    spectate.specCine.shot = params.number('shot', 0) - 1;
    if (spectate.specCam === 'auto') spectate.specCine.t = 0;
    await drive.frame();
    const side = params.number('side', 0);
    // Applied after that frame, so it replaces the side the frame left. The absolute value drops
    // the old sign first: with side −1, a flyX of 3 or of −3 becomes −3.
    if (side) Object.assign(spectate.specCine, { side, flyX: side * Math.abs(spectate.specCine.flyX) });
    await drive.advance(params.number('age', 1.5));
    await drive.draw();
    return { shot: spectate.specCine.shot, pos: spectate.out.pos.toArray().map(Math.round).join() };
  },
} satisfies Scene;
