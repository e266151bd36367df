// What the landing page's video is made of: a real race at night, driven by the tests' driver, with the police behind.
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { prepareBatches } from '@/render/batch/hostedBatches';
import { renderFrame } from '@/render/GameRenderer';
import { laneX } from '@/track/tuning';
import { startPursuit } from '@/traffic/police/PoliceManager';
import { spawnAt } from '@/traffic/trafficSpawning';
import { CareerDriver } from '../../../tests/support/driving/CareerDriver';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { enterRace } from '../../game/race';
import { offerPicture } from '../../remote';
import type { SceneParams } from '../../scene';

/**
 * Drives a race in small steps and offers each drawn frame as a numbered JPEG. The game boots once
 * and each call carries on from where the last one stopped, so a long film can be fetched in
 * several calls. The driver is hooked in before the race is entered and steers in every frame from
 * then on.
 */
const GAME_FPS = 60;
const JPEG_QUALITY = 0.93;
const POLICE_BEHIND_M = 14;

async function enterFilm(drive: Drive, params: SceneParams): Promise<void> {
  const { game } = drive;
  const driver = new CareerDriver(game, CARREIRA_FASES[0]);
  drive.beforeFrame = () => driver.drive();
  await enterRace(drive, params);
  drive.keepClearAt = null;
}

function callPolice({ game: { police, traffic, player } }: Drive): void {
  // Later calls may ask for the police again. A pursuit that is already on is kept, so no second
  // car is spawned for it.
  if (police.status === 'pursuit') return;
  startPursuit(police, spawnAt(traffic, 'police', laneX(1), POLICE_BEHIND_M, player.speed));
}

function keepFrame({ game }: Drive, name: string): void {
  // Drawn here without `drive.draw`, so the batches have to be prepared by hand before the render.
  prepareBatches(game.renderer);
  renderFrame(game.renderer);
  offerPicture(name, game.canvas, JPEG_QUALITY);
}

export default gameScene({
  about: 'Frames of a race for the landing page: skip (seconds driven unseen), first (number), frames, fps, police=1',
  prepare: enterFilm,
  async show(drive, params) {
    if (params.flag('police')) callPolice(drive);
    const skip = params.number('skip', 0);
    await drive.advance(skip);
    if (skip > 0) await drive.draw();
    const [first, frames] = [params.number('first', 0), params.number('frames', 1)];
    // `first` only numbers the pictures and skips nothing: first=30 with frames=2 gives 0030.jpg
    // and 0031.jpg.
    for (let frame = first; frame < first + frames; frame++) {
      // Game time per picture follows from `fps`. At 30 each picture is 1/30 s after the last,
      // which keeps the film at real speed when played at that rate.
      await drive.advance(1 / params.number('fps', GAME_FPS));
      keepFrame(drive, `${String(frame).padStart(4, '0')}.jpg`);
    }
    const { state, worldDistance, route } = drive.game;
    return { state, distance: Math.round(worldDistance), zone: route.segmentAt(worldDistance) };
  },
});
