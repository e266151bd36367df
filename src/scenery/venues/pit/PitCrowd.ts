/**
 * The players of a meet while they wait: a light car for each on the venue's slots, names over the nearest ones, and
 * people beside them.
 */
import { type Camera, type Group, type Object3D, type Sprite, Vector3 } from 'three';
import { LazyModule } from '@/base/loading/LazyModule';
import { runSliced, type SlicedJob } from '@/base/loading/slicedJobs';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { otherCarDensity, otherCarLod } from '@/cars/build/carDetail';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { buildStandInModel } from '@/cars/build/standInModel';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { headOffMat, tailOffMat } from '@/cars/paint/lampMaterials';
import type { VenueTier } from '@/scenery/venueTier';
import type { PitSlot, VenueSet } from '../VenueSet';
import type { PitDolls, PitSpot } from './PitDolls';

/** A player as the meet lists them. */
export interface PitEntry {
  readonly id: number;
  readonly name: string;
  readonly look?: CarLook | null;
  /** The index of their place. */
  readonly slot: number;
  /** `pista` while they are out on the track. */
  readonly st: string;
}

/** What the pit needs from the game above it. */
export interface PitHooks {
  /** A plate with a player's name. */
  makeTag(name: string): PitTag;
  /** Compiles the materials of something that is about to be seen. */
  prepare(object: Object3D): Promise<unknown>;
}

interface PitTag {
  readonly sprite: Sprite;
  dispose(): void;
}

interface PitCar {
  readonly id: number;
  readonly name: string;
  /** The look as text: another one needs another model. */
  readonly key: string;
  readonly look: CarLook;
  model: BuiltCar;
  /** On its way to take the place of a light model. */
  detailed: SlicedJob | null;
  slot: number;
  tag: PitTag | null;
  away: boolean;
  /** Squared, to the camera, when names were last given out. */
  dist: number;
}

const MOST_TAGS: Record<VenueTier, number> = { micro: 4, low: 6, mid: 10, high: 12 };
const CREW: Record<VenueTier, number> = { micro: 0, low: 3, mid: 6, high: 8 };
/** The player's own car and those beside it, where the camera comes close. The others stay light models. */
const DETAILED: Record<VenueTier, number> = { micro: 1, low: 1, mid: 3, high: 3 };
const TAGS = { everyS: 0.5, withinM: 70, y: 2.1 } as const;

const crewModule = new LazyModule(() => import('./PitDolls'));

/** With its lamps off. */
function parked(model: BuiltCar): BuiltCar {
  for (const lamp of model.headLights) lamp.material = headOffMat;
  for (const lamp of model.tailLights) lamp.material = tailOffMat;
  model.glow.visible = false;
  model.reflection.visible = false;
  model.group.name = 'quinta-pit-car';
  for (const mesh of meshesUnder(model.group)) mesh.frustumCulled = false;
  return model;
}

export class PitCrowd {
  /** The parked cars, for the batcher. The list itself stays the same one. */
  readonly items: Group[] = [];
  private readonly cars = new Map<number, PitCar>();
  /** Nearest first, as of the last time that names were given out. */
  private readonly list: PitCar[] = [];
  private readonly at = new Vector3();
  private venue: VenueSet | null = null;
  private dolls: PitDolls | null = null;
  private pickT = 0;
  private myId = Number.NaN;

  constructor(
    readonly tier: VenueTier,
    private readonly hooks: PitHooks,
  ) {}

  setVenue(venue: VenueSet | null): void {
    if (venue === this.venue) return;
    this.venue = venue;
    for (const car of this.list) this.place(car);
    this.dolls?.setVenue(venue);
    this.syncDetail();
    this.syncCrew();
  }

  /** Makes the parked cars match the meet's list, in which `myId` is the player. */
  sync(entries: readonly PitEntry[], myId: number): void {
    this.myId = myId;
    for (const entry of entries) {
      const car = this.carFor(entry);
      car.slot = entry.slot;
      car.away = entry.st === 'pista';
      this.place(car);
    }
    const present = new Set(entries.map(({ id }) => id));
    for (const car of [...this.list]) if (!present.has(car.id)) this.drop(car);
    this.listItems();
    this.pickT = 0;
    this.syncDetail();
    this.syncCrew();
  }

  /** Where in the world a player's car is parked. Null while there is none to see. */
  carPos(id: number, out: Vector3): Vector3 | null {
    const car = this.cars.get(id);
    return car && isParked(car) ? car.model.group.getWorldPosition(out) : null;
  }

  frame(dt: number, camera: Camera, reducedMotion: boolean): void {
    if (!this.venue) return;
    this.pickT -= dt;
    if (this.pickT <= 0) {
      this.pickT = TAGS.everyS;
      this.giveOutTags(camera);
    }
    this.dolls?.frame(dt, reducedMotion);
  }

  dispose(): void {
    this.venue = null;
    this.dolls?.dispose();
    this.dolls = null;
    for (const car of [...this.list]) this.drop(car);
    this.listItems();
  }

  private carFor({ id, look, name, slot }: PitEntry): PitCar {
    const key = JSON.stringify(look ?? null);
    const known = this.cars.get(id);
    if (known?.key === key) return known;
    if (known) this.drop(known);
    const worn = sanitizeLook(look ?? {}, lookSwitches());
    const model = parked(buildStandInModel(worn));
    const car: PitCar = { id, name, key, look: worn, model, detailed: null, slot, tag: null, away: false, dist: 0 };
    this.cars.set(id, car);
    this.list.push(car);
    return car;
  }

  private syncDetail(): void {
    const mine = this.venue?.slots[this.cars.get(this.myId)?.slot ?? -1];
    if (!mine) return;
    for (const { car } of this.placedFrom(mine).slice(0, DETAILED[this.tier])) car.detailed ??= this.detail(car);
  }

  private detail(car: PitCar): SlicedJob {
    const { look } = car;
    const steps = buildPlayerModelSteps(look, otherCarLod(), { density: otherCarDensity(look.model) });
    return runSliced(steps, (model) => void this.wear(car, parked(model)), { soon: true });
  }

  private async wear(car: PitCar, model: BuiltCar): Promise<void> {
    await this.hooks.prepare(model.group);
    if (this.cars.get(car.id) !== car) {
      disposeCarModel(model);
      return;
    }
    if (car.tag) model.group.add(car.tag.sprite);
    car.model.group.removeFromParent();
    disposeCarModel(car.model);
    car.model = model;
    this.place(car);
    this.listItems();
  }

  private listItems(): void {
    this.items.length = 0;
    for (const { model } of this.list) this.items.push(model.group);
  }

  /** Where there are more players than places, they share them. */
  private place({ away, model, slot }: PitCar): void {
    const { group } = model;
    const { slots = [], yard } = this.venue ?? {};
    const spot: PitSlot | undefined = slots[slot % Math.max(1, slots.length)];
    if (!yard || !spot) {
      group.removeFromParent();
      return;
    }
    if (group.parent !== yard) yard.add(group);
    group.position.set(spot.x, 0, spot.z);
    group.rotation.y = spot.ry;
    group.visible = !away;
    group.updateWorldMatrix(true, true);
  }

  private drop(car: PitCar): void {
    car.detailed?.cancel();
    car.model.group.removeFromParent();
    car.tag?.dispose();
    disposeCarModel(car.model);
    this.cars.delete(car.id);
    this.list.splice(this.list.indexOf(car), 1);
  }

  private giveOutTags({ position }: Camera): void {
    const { at, list } = this;
    for (const car of list) {
      car.dist = isParked(car) ? car.model.group.getWorldPosition(at).distanceToSquared(position) : Infinity;
    }
    list.sort(nearestFirst);
    const most = MOST_TAGS[this.tier];
    for (let index = 0; index < list.length; index++) {
      const car = list[index];
      const shown = index < most && car.dist < TAGS.withinM ** 2;
      if (shown) car.tag ??= this.hangTag(car);
      if (car.tag) car.tag.sprite.visible = shown;
    }
  }

  private hangTag({ model, name }: PitCar): PitTag {
    const tag = this.hooks.makeTag(name);
    tag.sprite.position.y = TAGS.y;
    model.group.add(tag.sprite);
    return tag;
  }

  /** The cars nearest to the middle of the yard have somebody beside them. */
  private syncCrew(): void {
    const { tier, venue } = this;
    if (!venue || CREW[tier] === 0) return;
    if (!crewModule.module) {
      void crewModule.load().then(() => crewModule.module && this.syncCrew());
      return;
    }
    if (!this.dolls) {
      this.dolls = new crewModule.module.PitDolls(CREW[tier], this.hooks.prepare);
      this.dolls.setVenue(venue);
    }
    const spots = this.placedFrom(venue.yardCenter).map(({ car, place }): PitSpot => {
      const { id, model, name } = car;
      return { id, name, slot: place, len: model.length, width: model.width };
    });
    this.dolls.assign(spots);
  }

  /** Everybody who is in the pit with a place of their own, the nearest to a point of the yard first. */
  private placedFrom({ x, z }: { readonly x: number; readonly z: number }): { car: PitCar; place: PitSlot }[] {
    const awayFrom = ({ place }: { place: PitSlot }): number => Math.hypot(place.x - x, place.z - z);
    return this.list
      .flatMap((car) => {
        const place = this.venue?.slots[car.slot];
        return car.away || !place ? [] : [{ car, place }];
      })
      .sort((a, b) => awayFrom(a) - awayFrom(b));
  }
}

function isParked({ away, model }: PitCar): boolean {
  return !away && model.group.parent !== null;
}

function nearestFirst(a: PitCar, b: PitCar): number {
  return a.dist - b.dist;
}
