/**
 * The one cabin that stands and the one that is being built. A build goes through slices, dolls and shaders before it
 * takes the other's place, and is thrown away when nobody wants it any more by then.
 */
import { once } from '@/base/loading/once';
import { runSliced } from '@/base/loading/slicedJobs';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isCarriola } from '@/cars/catalogue/modelIds';
import type { GameState } from '@/core/gameStates';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { deviceNavigator } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { COCKPIT_STATES, usedRecently } from '../cockpitUse';
import type { CockpitDirector } from '../director/CockpitDirector';
import { syncCharm } from '../director/hangingCharm';
import { styleFor } from '../director/interiorStyle';
import { buildInterior } from '../interior/buildInterior';
import { joinSurfaces } from '../interior/finish/joinSurfaces';
import type { CabinDetail, InteriorParts } from '../interior/interiorRecords';
import { buildKartInterior } from '../interior/kartInterior';
import { lightenInterior } from '../interior/lightCabin';
import { loadPassengerKit, type PassengerKit, passengerKitWithin } from '../passengers/passengerKitLoader';
import { adoptCrew, makeCrewSteps, passengerWantKey } from '../people/crewDolls';
import { type BuiltCrew, discardCrew } from '../people/seatPeople';
import { carNow, lookNow } from '../view/carSpace';
import { ensureSideMirrors, makeRear } from '../view/mirrorPass';
import { WindscreenRain } from '../windscreen/WindscreenRain';
import { type CabinBuild, cancelBuild } from './CabinSlot';
import { cabinKey, detailOf } from './cabinKey';
import { queueWarmUp, warmStep } from './cabinWarmUp';
import { dropCabin } from './dropCabin';

const SLICE_MS = 6;
const SHADERS_PATIENCE_MS = 3000;
/** For the first people, who must be downloaded. */
const KIT_PATIENCE_MS = 3000;
/** A device with less memory builds a cabin ahead only for those who use it. */
const ENOUGH_MEMORY_GB = 3;

interface NewCabin {
  parts: InteriorParts;
  crew: BuiltCrew | null;
  crewKey: string;
}

/** Sees to it that the wanted cabin stands, or is on its way. The old one stays until then. */
export function ensureCabin(director: CockpitDirector, state: GameState): void {
  const { cabin } = director;
  const key = cabinKey(director);
  if (cabin.parts && cabin.key === key) {
    // The player has changed to something else and back.
    if (cabin.build) cancelBuild(cabin);
    return;
  }
  const urgent = isWaitedFor(director, state);
  if (cabin.build?.key === key) {
    if (urgent && !cabin.build.urgent) hurry(cabin.build);
    return;
  }
  cancelBuild(cabin);
  if (key !== '') startBuild(director, key, urgent);
}

/** Asked in every frame of the menu. */
const isWorthBuildingAhead = once(() => {
  const memoryGb = deviceNavigator().deviceMemory ?? ENOUGH_MEMORY_GB;
  return memoryGb >= ENOUGH_MEMORY_GB || usedRecently();
});

/** Whether a cabin may be built in the menu for a view that is off. */
export function mayPrebuild({ cabin }: CockpitDirector, state: GameState): boolean {
  return state === 'menu' && (cabin.usedMarked || isWorthBuildingAhead());
}

function isWaitedFor({ on, watched, preview }: CockpitDirector, state: GameState): boolean {
  return watched.spec !== null || preview.on || (on && COCKPIT_STATES.has(state));
}

function hurry(build: CabinBuild): void {
  build.urgent = true;
  build.job?.promote();
  build.job?.setSlice(SLICE_MS);
}

function startBuild(director: CockpitDirector, key: string, urgent: boolean): void {
  const build: CabinBuild = { key, detail: detailOf(director), job: null, halfDone: null, urgent };
  director.cabin.build = build;
  // The download runs beside the build.
  if (switchOn('passageiros')) loadPassengerKit();
  build.job = runSliced(cabinSteps(director, build.detail), (parts) => void finish(director, build, parts), {
    priority: urgent,
    slice: SLICE_MS,
    onError: (error) => console.error(`Não deu para montar o interior de ${key}`, error),
  });
}

function* cabinSteps(director: CockpitDirector, detail: CabinDetail): Generator<void, InteriorParts> {
  const { model, stance } = lookNow(director);
  const parts = isCarriola(model)
    ? yield* buildKartInterior(detail)
    : yield* buildInterior(CAR_SPECS[model], stance === 'low', styleFor(director, model), detail);
  if (director.game.graphics.micro) lightenInterior(parts);
  else yield* joinSurfaces(parts);
  return parts;
}

/** The people in it are built while the cabin has no place yet: later they would stall a frame, or more. */
async function finish(director: CockpitDirector, build: CabinBuild, parts: InteriorParts): Promise<void> {
  const { cabin } = director;
  const fresh: NewCabin = { parts, crew: null, crewKey: passengerWantKey(director, parts) };
  build.job = null;
  build.halfDone = parts;
  parts.root.visible = false;
  if (fresh.crewKey !== '' && !isUnwanted(director)) {
    const kit = await passengerKitWithin(KIT_PATIENCE_MS);
    if (cabin.build !== build) return;
    if (kit) fresh.crew = await seatCrew(director, build, parts, kit);
  }
  build.job = build.halfDone = null;
  if (isUnwanted(director)) throwAway(director, build, fresh);
  else await compile(director, build, fresh);
}

/** A cabin whose people could not be built goes without them. */
function seatCrew(
  director: CockpitDirector,
  build: CabinBuild,
  parts: InteriorParts,
  kit: PassengerKit,
): Promise<BuiltCrew | null> {
  return new Promise((resolve) => {
    build.job = runSliced(makeCrewSteps(director, parts, kit), resolve, {
      priority: build.urgent,
      slice: SLICE_MS,
      onError(error) {
        console.warn('passageiro: bonecos não montaram', error);
        resolve(null);
      },
    });
  });
}

/** The view was switched off in a race, which has no other use for a cabin. */
function isUnwanted({ on, watched, preview, lastState }: CockpitDirector): boolean {
  return !on && !watched.spec && !preview.on && lastState !== null && COCKPIT_STATES.has(lastState);
}

async function compile(director: CockpitDirector, build: CabinBuild, fresh: NewCabin): Promise<void> {
  const { cabin, game, watched, preview } = director;
  const framewise = director.on || watched.spec !== null;
  await prepareObject(game.renderer, fresh.parts.root, SHADERS_PATIENCE_MS, { framewise });
  const { on, lastState } = director;
  const racing = lastState !== null && COCKPIT_STATES.has(lastState);
  const wanted = on || cabin.pre || preview.on || watched.spec || racing;
  if (cabin.build === build && wanted) adopt(director, build, fresh);
  else throwAway(director, build, fresh);
}

function throwAway({ cabin }: CockpitDirector, build: CabinBuild, { parts, crew }: NewCabin): void {
  if (crew) discardCrew(crew);
  parts.dispose();
  if (cabin.build === build) cabin.build = null;
}

function adopt(director: CockpitDirector, { key, detail }: CabinBuild, { parts, crew, crewKey }: NewCabin): void {
  const { cabin, gauges, game } = director;
  const { model } = lookNow(director);
  dropCabin(director);
  cabin.build = null;
  cabin.key = key;
  cabin.parts = parts;
  gauges.tall = null;
  if (crew) adoptCrew(director, crew, crewKey, parts);
  parts.root.matrixAutoUpdate = false;
  game.scene.add(parts.root);
  makeRear(director, parts, detail);
  if (detail !== 'low' && !isCarriola(model)) {
    director.rain = new WindscreenRain(parts.layout);
    parts.root.add(director.rain.mesh);
  }
  syncCharm(director);
  const car = carNow(director);
  if (car) ensureSideMirrors(director, parts, car);
  queueWarmUp(director, parts);
  warmStep(director);
}
