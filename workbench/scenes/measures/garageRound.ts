// Browsing the garage: each showing goes once through all its cars, and answers what the GPU holds afterwards.
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { garageModels } from '@/cars/owned/pageLooks';
import { openGarage } from '@/garage/garageEntry';
import { selectModel } from '@/garage/look/modelSwitch';
import { flushLook } from '@/player/model/carModelSlot';
import type { Drive } from '../../game/Drive';
import { gameScene } from '../../game/gameScene';

/** The menu's own warm-ups upload things too, and are over by then. */
const SETTLE_S = 15;

async function enterGarage(drive: Drive): Promise<void> {
  await openGarage(drive.game);
  drive.stopRoad();
  await drive.advance(SETTLE_S);
  await drive.draw();
}

export default gameScene({
  about: 'A round through all cars of the garage, as numbers: tier',
  prepare: enterGarage,
  async show(drive) {
    const { game } = drive;
    const models = garageModels([]);
    for (const model of models) {
      selectModel(game, model);
      flushLook(game.player);
      await drive.frame(true);
    }
    finishAllJobs();
    return { cars: models.length, ...game.renderer.renderer.info.memory };
  },
});
