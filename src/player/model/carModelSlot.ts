/**
 * Turns a look into the model on the player's car without stalling a frame: the build runs in slices, and the car
 * keeps what it has until the new model is whole.
 */
import type { Mesh, Object3D } from 'three';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildBodySteps, buildPlayerModel, buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, CarTier } from '@/cars/build/builtCar';
import { carDetail } from '@/cars/build/carDetail';
import { cutFirst } from '@/cars/build/cutting/cutAside';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { lacksLookModules, loadLookModules } from '@/cars/build/lookModules';
import { bodyKey } from '@/cars/build/plan/bodyPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { hasDecalKit } from '@/cars/look/decals';
import { settledWithin } from '@/render/warmup/timeLimit';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fitExhaust } from '../carExhaust';
import { installLights, syncLights } from '../carLights';
import type { PlayerCar } from '../PlayerCar';
import { dropRace } from './raceCopy';
import { wearModel } from './wornModel';

/** Before the menu is on screen nobody sees a long frame. What a start cannot wait for is built in the race. */
const PACE = {
  boot: { sliceMs: 40, modulesWaitMs: 8000 },
  menu: { sliceMs: 24, modulesWaitMs: 2500 },
  road: { sliceMs: 8, modulesWaitMs: 2500 },
} as const;

/** A look at a detail tier: what a build makes. */
interface ModelOrder {
  look: CarLook;
  key: string;
  tier: CarTier;
  /** How many things it went without when it was built. */
  lacks?: number;
  /** A run has started before it was there. */
  isLate?: boolean;
}

export class ModelSlot {
  /** What the model on the car was built from. */
  shown: ModelOrder | null = null;
  /** The model on its way, and its build once the body has been fetched. */
  want: ModelOrder | null = null;
  job: SlicedJob | null = null;
  /** Names the body that the build has under way, until it goes on to what the look adds. */
  body: string | null = null;
  /** True until the first model is on screen; until then the car is not in the scene and gives no light. */
  building = true;
  /** That model is there, and its shaders are being compiled. */
  arriving = false;
  menuShown = false;
  phasing = false;
  /** The materials that phasing has put aside. */
  readonly ownMaterials = new Map<Mesh, Mesh['material']>();

  /** Called after every change of the model on screen. */
  onModel: ((model: BuiltCar, look: CarLook) => void) | null = null;
  /** Compiles an object's shaders; the first model waits for it. */
  prepare: ((object: Object3D) => Promise<unknown>) | null = null;

  settleReady: (shown: boolean) => void = () => {};
  /** True once the first model is on screen; false when not even the default car could be built. */
  readonly ready = new Promise<boolean>((resolve) => {
    this.settleReady = resolve;
  });

  /** The car that the player drives, though its model may still be on its way. */
  get driven(): string | undefined {
    return (this.want ?? this.shown)?.look.model;
  }
}

function orderOf(look: CarLook): ModelOrder {
  return { look: { ...look }, key: JSON.stringify(look), tier: carDetail() };
}

/** Code that has not been downloaded, and features that the server has not switched on, or not lately. */
function lackedBy(look: CarLook): number {
  const missing = [lacksLookModules(look), hasDecalKit(look) && !switchOn('adesivos'), look.sx && !switchOn('escape2')];
  return missing.filter(Boolean).length;
}

function isOutdated({ look, lacks = 0 }: ModelOrder): boolean {
  return lacks > 0 && lacks > lackedBy(look);
}

function isSameOrder(a: ModelOrder | null, b: ModelOrder): boolean {
  return a?.key === b.key && a.tier === b.tier && !isOutdated(a);
}

/** The gap camera and the tow strap are hung on a finished car, so changing them needs no rebuild. */
function looksSameButAttachments(a: CarLook, b: CarLook): boolean {
  const bare = (look: CarLook) => JSON.stringify({ ...look, gc: undefined, gt: undefined, ts: undefined });
  return bare(a) === bare(b);
}

/** Gives a bare car its lights and its first model: at once, or `deferred` over the next frames. */
export function mountCar(car: PlayerCar, look: CarLook, options: { headlight: boolean; deferred?: boolean }): void {
  installLights(car, options.headlight);
  setLook(car, look);
  if (!options.deferred) flushLook(car);
}

/** Also rebuilds the same look when the detail tier has changed. */
export function setLook(car: PlayerCar, look: CarLook): void {
  request(car, orderOf(look));
}

/** Builds the car again if something that it had to go without is there by now. */
export function completeShown(car: PlayerCar): void {
  const { shown, want } = car.slot;
  if (shown && !want && isOutdated(shown)) setLook(car, shown.look);
}

/** After these fields of the look were changed on the model itself. The race copy shows the old ones, and goes. */
export function relabelShown(car: PlayerCar, look: CarLook, fields: readonly (keyof CarLook)[]): void {
  const { shown } = car.slot;
  if (!shown || fields.every((field) => shown.look[field] === look[field])) return;
  const changed = { ...shown.look, ...Object.fromEntries(fields.map((field) => [field, look[field]])) };
  dropRace(car);
  car.slot.shown = { ...shown, look: changed, key: JSON.stringify(changed) };
}

/** Whether this very look is on screen, at the current detail, with no other on its way. */
export function showing({ slot }: PlayerCar, look: CarLook): boolean {
  return !slot.want && !slot.building && isSameOrder(slot.shown, orderOf(look));
}

function cancelWant(car: PlayerCar): void {
  const { slot } = car;
  slot.job?.cancel();
  slot.want = slot.job = slot.body = null;
  fitPower(car);
}

export function setBuildPace({ slot }: PlayerCar, menuShown: boolean): void {
  slot.menuShown = menuShown;
  slot.job?.setSlice(paceOf(slot).sliceMs);
}

function paceOf(slot: ModelSlot) {
  if (slot.want?.isLate) return PACE.road;
  return slot.building && !slot.menuShown ? PACE.boot : PACE.menu;
}

function request(car: PlayerCar, order: ModelOrder): void {
  const { slot } = car;
  const { look, tier } = order;
  if (isSameOrder(slot.want, order)) return;
  // Whoever tries colours meanwhile must not wait for the same body again and again.
  if (slot.body === bodyKey(look.model, tier)) {
    slot.want = order;
    void loadLookModules(look);
    return;
  }
  cancelWant(car);
  if (slot.shown?.tier === tier && !isOutdated(slot.shown) && looksSameButAttachments(slot.shown.look, look)) {
    slot.shown = { ...order, lacks: slot.shown.lacks };
    void loadLookModules(look);
    return;
  }
  slot.want = order;
  fitPower(car);
  buildAfterBody(car, order);
}

/** A run is set up for the car that it will be driven in, which may not be on screen yet. */
function fitPower({ slot, power }: PlayerCar): void {
  power.hyper = slot.driven !== undefined && CAR_SPECS[slot.driven]?.perf === 'hyper';
}

/** Once the body is there, it is dressed as the player has chosen last. */
function* modelSteps(slot: ModelSlot, first: ModelOrder): Generator<void, BuiltCar, undefined> {
  slot.body = bodyKey(first.look.model, first.tier);
  yield* buildBodySteps(first.look.model, first.tier);
  slot.body = null;
  const order = slot.want ?? first;
  order.lacks = lackedBy(order.look);
  return yield* buildPlayerModelSteps(order.look, order.tier);
}

/** A slow download of its parts must not keep the car off the road: it goes without them at first. */
function buildAfterBody(car: PlayerCar, order: ModelOrder): void {
  const { slot } = car;
  const start = () => {
    if (slot.want !== order) return;
    slot.job = runSliced(modelSteps(slot, order), (model) => onBuilt(car, model, slot.want ?? order), {
      priority: true,
      slice: paceOf(slot).sliceMs,
      onError: (error) => onBuildFailed(car, slot.want ?? order, error),
    });
  };
  const { look, tier } = order;
  cutFirst(bodyKey(look.model, tier));
  const body = preloadBody(look.model, tier, tier, () => slot.want === order);
  const arrived: Promise<unknown> = lacksLookModules(look)
    ? Promise.all([body, settledWithin(loadLookModules(look), paceOf(slot).modulesWaitMs)])
    : body;
  arrived.then(start, start);
}

function buildNow(car: PlayerCar, order: ModelOrder, deadline?: number): void {
  if (!car.slot.job) order.lacks = lackedBy(order.look);
  try {
    if (car.slot.job) car.slot.job.finish(deadline);
    else onBuilt(car, buildPlayerModel(order.look, order.tier), order);
  } catch (error) {
    onBuildFailed(car, order, error);
  }
}

function onBuilt(car: PlayerCar, model: BuiltCar, order: ModelOrder): void {
  const { slot } = car;
  slot.want = slot.job = null;
  swapModel(car, model, order);
  if (!slot.building || slot.arriving) return;
  slot.arriving = true;
  const arrive = () => show(car, slot.menuShown && !order.isLate);
  if (slot.prepare) slot.prepare(car.visual).then(arrive, arrive);
  else arrive();
}

/** The car keeps the model it has. One that has none falls back to the default look. */
function onBuildFailed(car: PlayerCar, order: ModelOrder, error: unknown): void {
  console.error(`Não deu para montar o carro ${order.look.model}`, error);
  const fallback = orderOf(LOOK_DEFAULTS);
  cancelWant(car);
  if (car.model) return;
  if (isSameOrder(order, fallback)) car.slot.settleReady(false);
  else request(car, fallback);
}

/**
 * For a run that is about to start: builds a new look until the deadline, and answers whether it is on. A body that is
 * still on its way is not cut here, which would freeze the page. A build that only changes the detail is left alone:
 * the right car is on screen already.
 */
export function wearNewLook(car: PlayerCar, deadline?: number): boolean {
  const { slot } = car;
  const isComing = () => slot.want !== null && (slot.building || slot.want.key !== slot.shown?.key);
  if (slot.want && slot.job && isComing()) buildNow(car, slot.want, deadline);
  if (slot.want) slot.want.isLate = true;
  slot.job?.setSlice(paceOf(slot).sliceMs);
  if (car.model) show(car, false);
  return !isComing();
}

/** Finishes the build under way now. */
export function flushLook(car: PlayerCar): void {
  const { slot } = car;
  // A first build that fails leaves the default car wanted in its place.
  while (slot.want) buildNow(car, slot.want);
  if (car.model) show(car, false);
}

function swapModel(car: PlayerCar, model: BuiltCar, order: ModelOrder): void {
  dropRace(car);
  const previous = car.model;
  car.slot.shown = order;
  fitExhaust(car, model, order.look);
  wearModel(car, model);
  if (previous) disposeCarModel(previous);
}

function show(car: PlayerCar, slideIn: boolean): void {
  const { slot } = car;
  if (!slot.building) return;
  slot.building = false;
  car.root.add(car.visual);
  if (slideIn) car.body.arriveT = 0;
  syncLights(car);
  performance.mark('corvena:car');
  slot.settleReady(true);
}
