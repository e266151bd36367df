// What the garage costs: a repaint of the panel, a change of paint, and a step to a warmed car.
import { hasBody } from '@/cars/body/bodyCache';
import { PAINTS } from '@/cars/cosmetics/paints';
import { openGarage } from '@/garage/garageEntry';
import { refreshGarage } from '@/garage/look/applyLook';
import { setLook } from '@/garage/look/editLook';
import { selectModel } from '@/garage/look/modelSwitch';
import { modelBeside } from '@/garage/look/neighbours';
import { realNow } from '../../game/BenchClock';
import { Drive } from '../../game/Drive';
import type { Scene } from '../../scene';

const REPAINTS = 60;
const STEPS = 3;

/** The page's own clock is the workbench's, and stands still between frames. */
function realMs(work: () => void): number {
  const startedAt = realNow();
  work();
  return realNow() - startedAt;
}

export default {
  about: "The garage's costs, as numbers",
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    await openGarage(game);
    await drive.advance(0.2);
    const repaints = Array.from({ length: REPAINTS }, () => realMs(() => refreshGarage(game)));
    const paints = PAINTS.map(({ id }) => realMs(() => setLook(game, 'paint', id)));

    // Nothing is hurried: the neighbour is built in the game's own slices, while the menu's other jobs wait too.
    drive.clock.realWithinFrame = true;
    const warmAfterMs: number[] = [];
    let bodiesBuilt = 0;
    for (let step = 0; step < STEPS; step++) {
      const cameAt = performance.now();
      await drive.until(() => hasBody(modelBeside(game, 1)));
      warmAfterMs.push(performance.now() - cameAt);
      selectModel(game, modelBeside(game, 1));
      if (game.player.slot.want) bodiesBuilt++;
    }
    return { repaints, paints, warmAfterMs, bodiesBuilt };
  },
} satisfies Scene;
