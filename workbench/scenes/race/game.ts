// The whole game, booted for real and brought to one moment on the workbench's clock.
import { tooWeakForBackdrop } from '@/core/gameover/resultBackdrop';
import { busted, crash } from '@/flow/run/crash';
import { pause } from '@/flow/run/pause';
import { startRace } from '@/flow/run/runStart';
import { Drive } from '../../game/Drive';
import { applySetups, enterRace } from '../../game/race';
import type { Scene, SceneParams } from '../../scene';

/**
 * Boots the real game, brings it to the state asked for, lets it run for some seconds and then
 * plays the ending of that name. Everything goes through `Drive`, whose clock moves only as far as
 * each step asks. Drawing comes last, so the picture shows the state after the ending.
 */
const CRASH_PLAYS_S = 0.6;
const SUMMARY_SETTLES_S = 3;

function crashAhead({ game }: Drive): void {
  // The hit is placed just ahead of the car and a little to one side of it.
  crash(game, { x: game.player.x + 1, z: -3 });
}

/** What happens after the race has run for `seconds`. */
const ENDINGS: Readonly<Record<string, (drive: Drive) => unknown>> = {
  race: () => {},
  pause: ({ game }) => pause(game),
  async crash(drive) {
    crashAhead(drive);
    await drive.advance(CRASH_PLAYS_S);
  },
  async busted(drive) {
    busted(drive.game);
    await drive.advance(CRASH_PLAYS_S);
  },
  async gameover(drive) {
    crashAhead(drive);
    await drive.until(({ state }) => state === 'gameover');
    // The backdrop may come later than the state. The second condition ends the wait on a game
    // that is too weak for one.
    await drive.until((game) => game.backdrop.on || tooWeakForBackdrop(game));
    await drive.advance(SUMMARY_SETTLES_S);
  },
};

/**
 * Setups are applied once the state has been entered and before the seconds run, so those seconds
 * already play with them.
 */
async function reach(drive: Drive, state: string, params: SceneParams): Promise<void> {
  if (state === 'modes') drive.game.commands.play();
  else if (state === 'countdown') startRace(drive.game);
  else if (state !== 'menu') await enterRace(drive, params);
  await applySetups(drive, params);
  await drive.advance(params.number('seconds', 2));
  // `menu`, `modes` and `countdown` have no ending, and for them nothing more happens.
  await ENDINGS[state]?.(drive);
}

export default {
  about: 'The real game at one moment: state, tier, seed, zone or distance, seconds, and more (see the README)',
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    await reach(drive, params.text('state', 'race'), params);
    if (!params.flag('draw', true)) return undefined;
    const drawn = await drive.draw();
    if (params.flag('settle', true)) drive.settleAnimations();
    if (!params.flag('hud', true)) game.canvas.style.zIndex = '9999';
    return { state: game.state, distance: Math.round(game.worldDistance), ...drawn };
  },
} satisfies Scene;
