/** Builds what the siege stands in, step by step, so that the menu goes on drawing meanwhile. */
import { Box3, type BufferGeometry, type Texture, Vector3 } from 'three';
import type { Steps } from '@/base/loading/slicedJobs';
import { makeTrafficCar, type TrafficCar } from '@/cars/traffic/trafficCars';
import { mergeParts } from '@/scenery/venues/postoMaterials';
import { postoLit, postoSolids } from '@/scenery/venues/postoParts';
import { asphaltSteps, postoAtlasSteps, postoFontsReady } from '@/scenery/venues/postoTextures';
import { cullUnseen, weldGeometry } from '@/scenery/venues/propGeometry';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { forecourtLit, forecourtSolids } from './forecourtParts';
import { bakeLamps } from './lampLight';
import { STREET_SOLIDS, streetLit } from './streetParts';

export interface SiegeParts {
  atlas: Texture;
  conc: Texture;
  structGeo: BufferGeometry;
  lightGeo: BufferGeometry;
  cops: TrafficCar[];
}

const BUSY_MS = 6;
const COPS = 2;
const CURB_REACH_M = 40;
/** Wherever the camera may be: what is turned away from all of it is never drawn. */
const CAMERA_BOX = new Box3(new Vector3(-22, 0.3, -18), new Vector3(22, 24, 31));

const SOLIDS = [...postoSolids(CURB_REACH_M), forecourtSolids, ...STREET_SOLIDS];

export function* siegeSteps(tier: VenueTier, cops: number = COPS): Generator<void, SiegeParts> {
  const atlas = yield* postoAtlasSteps(isRich(tier));
  yield;
  const conc = yield* asphaltSteps(isRich(tier));
  const solids: BufferGeometry[] = [];
  for (const build of SOLIDS) {
    yield;
    solids.push(weldGeometry(bakeLamps(cullUnseen(mergeParts(build()), CAMERA_BOX))));
  }
  yield;
  const structGeo = mergeParts(solids);
  yield;
  const lit = mergeParts([...postoLit(), ...forecourtLit(), ...streetLit()]);
  const lightGeo = weldGeometry(cullUnseen(lit, CAMERA_BOX));
  const cars: TrafficCar[] = [];
  while (cars.length < cops) {
    yield;
    cars.push(makeTrafficCar('police', 0));
  }
  return { atlas, conc, structGeo, lightGeo, cops: cars };
}

/** `rest` lets the menu draw. Small steps share a frame, or a slow phone would wait long for the scene. */
export async function prebuildCerco(tier: VenueTier, rest: () => Promise<void>, cops?: number): Promise<SiegeParts> {
  await postoFontsReady();
  const steps: Steps<SiegeParts> = siegeSteps(tier, cops);
  for (let busySince = Number.NEGATIVE_INFINITY; ; ) {
    if (performance.now() - busySince > BUSY_MS) {
      await rest();
      busySince = performance.now();
    }
    const { done, value } = steps.next();
    if (done) return value;
  }
}
