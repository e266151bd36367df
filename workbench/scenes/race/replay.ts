// The instant replay of a run that ends in a crash. The run is driven once, and each picture plays it to its moment.
import { startReplay } from '@/replay/instant/instantReplayFlow';
import { nextShot, shotName } from '@/replay/instant/shots';
import { spawnAt } from '@/traffic/trafficSpawning';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';
import { applySetups, enterRace } from '../../game/race';
import type { SceneParams } from '../../scene';

/**
 * The prepare step drives once into a collision and leaves the game in 'gameover'. Each picture
 * then starts the replay if it isn't running yet, moves its clock, picks a shot and draws it while
 * paused. All pictures share that one game, so a later one may already find it in 'replay'.
 */
const RUN_S = 13;
const VICTIM = { beside: 1, z: -4, speedShare: 0.7 } as const;

async function driveIntoCrash(drive: Drive, params: SceneParams): Promise<void> {
  const { game } = drive;
  await enterRace(drive, params);
  await applySetups(drive, params);
  await drive.advance(params.number('seconds', RUN_S));
  const { player, traffic } = game;
  const { beside, z, speedShare } = VICTIM;
  game.commands.crash(spawnAt(traffic, 'sedan', player.x + beside, z, speedShare * player.speed));
  await drive.until(({ state }) => state === 'gameover');
}

export default gameScene({
  about: 'The instant replay: at (seconds into it), shot (0 to 4), seconds driven, and what the scene "game" takes',
  prepare: driveIntoCrash,
  async show(drive, params) {
    const { game } = drive;
    const { instant } = game.replay;
    await drive.until(({ state }) => state === 'gameover' || state === 'replay');
    if (game.state === 'gameover') await startReplay(game);
    const began = performance.now();
    await drive.frame();
    const firstFrameMs = Math.round(performance.now() - began);
    // Counts from 12 before the end, or from the start of a shorter recording. With start 10, end
    // 30 and at 6, the clock goes to 18 + 6 = 24.
    instant.t = Math.max(instant.start, instant.end - 12) + params.number('at', 6);
    instant.lastCrashT = instant.t;
    instant.shots.manual = null;
    // Set one back on the ring of five, because nextShot follows: 0 becomes 4 and 3 becomes 2.
    instant.shots.shotIdx = (params.number('shot', 0) + 4) % 5;
    nextShot(instant.shots, instant.now.d);
    await drive.advance(0.5);
    instant.paused = true;
    await drive.draw();
    // Unpaused again, or the next picture would begin on a halted replay.
    instant.paused = false;
    return { shot: shotName(instant.shots), d: Math.round(game.worldDistance), firstFrameMs };
  },
});
