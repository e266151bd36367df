// What the garage costs: a repaint of the panel, a change of paint, a step to a warmed car, and two rounds of its cars.
import { finishAllJobs } from '@/base/slicedJobs';
import { hasBody } from '@/cars/body/bodyCache';
import { PAINTS } from '@/cars/cosmetics/paints';
import { garageModels } from '@/cars/owned/pageLooks';
import { openGarage } from '@/garage/garageEntry';
import { refreshGarage } from '@/garage/look/applyLook';
import { setLook } from '@/garage/look/editLook';
import { selectModel } from '@/garage/look/modelSwitch';
import { modelBeside } from '@/garage/look/neighbours';
import { flushLook } from '@/player/carModelSlot';
import { realNow } from '../game/BenchClock';
import { Drive } from '../game/Drive';
import type { Scene } from '../scene';

const REPAINTS = 60;
const STEPS = 2;

/** The page's own clock is the workbench's, and stands still between frames. */
function realMs(work: () => void): number {
  const startedAt = realNow();
  work();
  return realNow() - startedAt;
}

export default {
  about: "The garage's costs, as numbers: cars (how many of them a round visits)",
  async show(params) {
    const drive = await Drive.boot(params);
    const { game } = drive;
    await openGarage(game);
    await drive.advance(0.2);
    const repaints = Array.from({ length: REPAINTS }, () => realMs(() => refreshGarage(game)));
    const paints = PAINTS.map(({ id }) => realMs(() => setLook(game, 'paint', id)));

    let bodiesBuilt = 0;
    for (let step = 0; step < STEPS; step++) {
      await drive.until(() => {
        finishAllJobs();
        return hasBody(modelBeside(game, 1));
      });
      selectModel(game, modelBeside(game, 1));
      if (game.player.slot.want) bodiesBuilt++;
    }

    const round = async () => {
      for (const model of garageModels([]).slice(0, params.number('cars', Infinity))) {
        selectModel(game, model);
        flushLook(game.player);
        await drive.frame(true);
      }
      finishAllJobs();
      return { ...game.renderer.renderer.info.memory };
    };
    // The road stands still, or its own pieces would come and go in the count.
    Object.defineProperty(game, 'worldDistance', { get: () => 0, set: () => undefined });
    await drive.draw();
    return { repaints, paints, bodiesBuilt, first: await round(), second: await round() };
  },
} satisfies Scene;
