/** While the player looks at one car, the bodies of the next and the previous one are built, so a step shows at once. */
import { runSliced } from '@/base/loading/slicedJobs';
import { hasBody, preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { carDetail } from '@/cars/build/carDetail';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { garageModels } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';

/** Somebody who browses quickly is not held up by cars that they pass. */
const START_AFTER_MS = 400;

/** The model that many places further in the garage's list, which has no ends. */
export function modelBeside({ account, look }: Game, step: number): string {
  const models = garageModels(account.owned);
  return models[(models.indexOf(look.model) + step + models.length) % models.length];
}

export function warmNeighbors(game: Game): void {
  const { garage, look } = game;
  clearTimeout(garage.warmTimer);
  const neighbours = garage.garageOpen ? [modelBeside(game, 1), modelBeside(game, -1)] : [];
  if (garage.warmJob) {
    const { model, job } = garage.warmJob;
    if (!job.done && (model === look.model || neighbours.includes(model))) return;
    job.cancel();
    garage.warmJob = null;
  }
  const cold = neighbours.find((model) => model !== look.model && !hasBody(model));
  if (cold) garage.warmTimer = setTimeout(() => void warmStart(game, cold), START_AFTER_MS);
}

/** The build only fills the cache of bodies; the car itself is thrown away. */
async function warmStart(game: Game, model: string): Promise<void> {
  const { garage } = game;
  const isNear = () => garage.garageOpen && [1, -1].some((step) => modelBeside(game, step) === model);
  await preloadBody(model, carDetail(), carDetail(), isNear);
  if (!isNear() || garage.warmJob) return;
  if (hasBody(model)) return warmNeighbors(game);
  const onBuilt = (built: BuiltCar): void => {
    disposeCarModel(built);
    garage.warmJob = null;
    warmNeighbors(game);
  };
  // Or it would wait for the rivals and the race copy, which the menu builds at the same time.
  const job = runSliced(buildPlayerModelSteps({ ...game.look, model }), onBuilt, { soon: true });
  garage.warmJob = { model, job };
}
