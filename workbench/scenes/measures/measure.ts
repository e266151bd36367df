// Measurements on the real game, for the tests and the benchmark. It takes the parameters of the scene `game`.
import { Drive } from '../../game/Drive';
import { cabinShaders, resourcesOverCabins } from '../../game/measures/cabinMeasures';
import { dressedShaders, resourcesOverDressing } from '../../game/measures/dressing';
import { lendaCosts, resourcesOverLendas } from '../../game/measures/legendMeasures';
import {
  botRunCosts,
  filmShaders,
  frameCosts,
  resourcesOverRuns,
  resourcesOverSummaries,
  shaderTour,
} from '../../game/measures/measurements';
import { seekCosts } from '../../game/measures/replayMeasures';
import { resourcesOverStrangers, roomArrival } from '../../game/measures/roomMeasures';
import { resourcesOverSieges, siegeCosts } from '../../game/measures/siegeCosts';
import type { Scene } from '../../scene';

/**
 * Maps the word given as `what` to the function that takes the measurement: `siege` runs
 * siegeCosts, while `sieges` runs resourcesOverSieges. The entries share one call, with a booted
 * drive first and the scene's parameters second, so a new one has to accept those two. The keys
 * are also the type of `what` in `show`, and tests ask for them by these words.
 */
const MEASUREMENTS = {
  shaders: shaderTour,
  filmShaders,
  dressedShaders,
  dressing: resourcesOverDressing,
  frames: frameCosts,
  bot: botRunCosts,
  resources: resourcesOverRuns,
  summaries: resourcesOverSummaries,
  siege: siegeCosts,
  sieges: resourcesOverSieges,
  room: roomArrival,
  strangers: resourcesOverStrangers,
  seek: seekCosts,
  legend: lendaCosts,
  legends: resourcesOverLendas,
  cabinShaders,
  cabins: resourcesOverCabins,
} as const;

export default {
  about:
    'Measures the real game: what=shaders, filmShaders, dressedShaders, frames, bot, resources, dressing, summaries, room, strangers, legend (kind), legends, cabinShaders or cabins, and menu (seconds there first), switchTo (a tier)',
  async show(params) {
    // The type argument is checked by the compiler alone, so `what` has to be a key of the table;
    // left out, it means the shader tour.
    const measure = MEASUREMENTS[params.text<keyof typeof MEASUREMENTS>('what', 'shaders')];
    return measure(await Drive.boot(params), params);
  },
} satisfies Scene;
