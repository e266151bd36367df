// A race of the career, driven by the benchmark's driver to one moment.
import { faseById } from '@/career/rules/phaseRules';
import { CareerDriver } from '../../../tests/support/driving/CareerDriver';
import { prepareFase } from '../../../tests/support/driving/careerRaces';
import { Drive } from '../../game/Drive';
import type { Scene } from '../../scene';

/**
 * Boots the game, prepares one career phase and lets `CareerDriver` steer until the distance is
 * reached or the race ends, then draws. The returned state and distance show which of the two
 * happened.
 */
export default {
  about: 'A race of the career: phase (c1-04), meta (its length), at (metres), after (seconds), hud=0',
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    const fase = faseById(params.text('phase', 'c1-04'));
    if (!fase) throw new Error('No such phase.');
    // A copy with its own goal, so the shared phase record stays as it is.
    const race = await prepareFase(drive, { ...fase, meta: params.number('meta', fase.meta) });
    race.begin();
    await drive.until(({ state }) => state === 'countdown');
    const driver = new CareerDriver(game, fase);
    const at = params.number('at', 600);
    await drive.until(({ run, state }) => {
      driver.drive();
      // The countdown is let through because the wait begins in it. Any other state but `running`
      // ends the drive early.
      return run.distance >= at || (state !== 'running' && state !== 'countdown');
    }, 300);
    await drive.advance(params.number('after', 0));
    const drawn = await drive.draw();
    if (!params.flag('hud', true)) game.canvas.style.zIndex = '9999';
    // Negative z lies ahead: z = -12.4 reads as 12 m ahead, and a rival behind gets a negative
    // number.
    const rivals = race.run.racers.map(({ z, x, modo }) => `${modo} ${Math.round(-z)} m ahead at ${x.toFixed(1)}`);
    return { state: game.state, distance: Math.round(game.run.distance), ...drawn, rivals };
  },
} satisfies Scene;
