/**
 * The squad's scene behind the menu: the petrol station without the police, and on its forecourt the cars of up to four
 * players side by side. The player's own car belongs to the game, which asks here where it stands.
 */
import { type Box3, type Camera, Group, type Vector3 } from 'three';
import type { CarLook } from '@/cars/look/carLook';
import type { BackdropFrame, BackdropScene } from '@/lobby/scenes/backdropScene';
import { CercoScene } from '@/lobby/scenes/siege/CercoScene';
import { USUAL_CAR } from '@/lobby/scenes/siege/carBox';
import type { SiegeParts } from '@/lobby/scenes/siege/siegeStation';
import type { VenueTier } from '@/scenery/venueTier';
import { ArrivalPuffs, type CarPose } from './ArrivalPuffs';
import { ParkedCar, type ParkedCarHost } from './ParkedCar';
import { SquadCamera } from './squadCamera';
import { onScreen, rowOnScreen, SQUAD_SLOTS } from './squadRow';

/** Who stands in a place. The first is always the player's own. */
export interface SquadSeat {
  /** In the party; 0 without one. */
  id: number;
  look: CarLook;
}

/** A seat in page pixels: the car's nose on the ground, its middle, and the height of its roof. */
export interface SeatPoints {
  x: number;
  y: number;
  px: number;
  py: number;
  ty: number;
  /** The camera sees it. */
  on: boolean;
}

interface SquadSceneHost extends Pick<ParkedCarHost, 'prepare'> {
  /** The turbo of a car that arrives. */
  hiss(): void;
}

const HEIGHT = { nose: 0.05, middle: 0.75, roof: 1.45 } as const;
const USUAL_LENGTH_M = 4.5;
/** How far beyond the screen's edge a nose may be. */
const OVER_THE_EDGE = 0.025;

const point = { x: 0, y: 0 };
const box = { l: 0, t: 0, r: 0, b: 0 };

export class SquadScene implements BackdropScene {
  readonly squad = this;
  readonly root: Group;
  readonly cam = new SquadCamera();
  readonly copCars = [];
  readonly red = 0;
  readonly blue = 0;
  private readonly station: CercoScene;
  private readonly cars = new Group();
  private readonly puffs: ArrivalPuffs;
  private readonly poses: CarPose[] = SQUAD_SLOTS.map(({ x, z }) => ({ x, z, yaw: 0, visible: true }));
  /** By seat. The first is always null. */
  private parked: (ParkedCar | null)[] = [null, null, null, null];
  private memberIds: readonly number[] | null = null;
  private myBox: Box3 = USUAL_CAR.clone();
  private isCalm = false;

  constructor(
    readonly tier: VenueTier,
    parts: SiegeParts,
    private readonly host: SquadSceneHost,
  ) {
    this.station = new CercoScene(tier, parts, true);
    this.puffs = new ArrivalPuffs(tier);
    this.root = this.station.root;
    this.cars.name = 'squad-cars';
    this.root.add(this.cars, this.puffs.group);
  }

  /** Where the player's car stands. */
  get myPose(): Readonly<CarPose> {
    return this.poses[0];
  }

  get heliPos(): Vector3 | null {
    return this.station.heliPos;
  }

  get sweep(): number {
    return this.station.sweep;
  }

  /** How many of the members' cars there are, and how many are the real ones already. */
  get realCars(): { real: number; total: number } {
    const cars = this.parked.filter((car) => car !== null);
    return { real: cars.filter(({ isReal }) => isReal).length, total: cars.length };
  }

  /** Whoever is new arrives, except for those who were here before the scene was. */
  setSeats(seats: readonly (SquadSeat | null)[]): void {
    const before = this.parked;
    const known = this.memberIds;
    this.parked = seats.map((seat, index) => (seat && index > 0 ? this.carOf(seat, before) : null));
    for (const car of before) if (car && !this.parked.includes(car)) car.dispose();
    this.memberIds = seats.flatMap((seat) => (seat ? [seat.id] : []));
    this.layShadows();
    for (const [index, seat] of seats.entries()) {
      if (index > 0 && seat && known && !known.includes(seat.id)) this.arrive(index);
    }
    this.standCars();
  }

  arrive(seat: number): void {
    this.puffs.start(seat, this.isCalm);
    if (!this.isCalm) this.host.hiss();
  }

  placeCar(myBox: Box3): void {
    this.myBox = myBox;
    this.layShadows();
  }

  update(frame: BackdropFrame): void {
    this.isCalm = frame.calm || frame.photo;
    this.station.animate(frame, this.cam);
    this.puffs.update(frame.dt, this.cam.pos);
    this.standCars();
    this.cam.update(frame);
  }

  /** Writes where the seat is on the page. */
  slotScreen(seat: number, camera: Camera, out: SeatPoints): void {
    const { x, z } = SQUAD_SLOTS[seat];
    const length = seat === 0 ? this.myBox.max.z - this.myBox.min.z : (this.parked[seat]?.length ?? USUAL_LENGTH_M);
    onScreen(x, HEIGHT.nose, z + length / 2, camera, point);
    out.on = point.x > -OVER_THE_EDGE && point.x < 1 + OVER_THE_EDGE;
    out.x = point.x * innerWidth;
    out.y = point.y * innerHeight;
    onScreen(x, HEIGHT.middle, z, camera, point);
    out.on &&= point.x >= 0 && point.x <= 1;
    out.px = point.x * innerWidth;
    out.py = point.y * innerHeight;
    onScreen(x, HEIGHT.roof, z, camera, point);
    out.ty = point.y * innerHeight;
  }

  /** What the row takes of the page, in whole pixels. */
  carsRect(camera: Camera): typeof box {
    const { l, t, r, b } = rowOnScreen(camera, box);
    const across = (share: number) => Math.round(share * innerWidth);
    const down = (share: number) => Math.round(share * innerHeight);
    return { l: across(l), t: down(t), r: across(r), b: down(b) };
  }

  dispose(): void {
    for (const car of this.parked) car?.dispose();
    this.puffs.dispose();
    this.station.dispose();
  }

  /** A car that only moves up a place is not built again. */
  private carOf({ id, look }: SquadSeat, before: readonly (ParkedCar | null)[]): ParkedCar {
    const key = `${id} ${JSON.stringify(look)}`;
    const kept = before.find((car) => car?.key === key);
    if (kept) return kept;
    const { prepare } = this.host;
    const car = new ParkedCar(key, look, { prepare, onModel: () => this.layShadows() });
    this.cars.add(car.place);
    return car;
  }

  private standCars(): void {
    for (let seat = 0; seat < this.poses.length; seat++) {
      this.puffs.poseOf(seat, this.poses[seat]);
      this.parked[seat]?.stand(this.poses[seat]);
    }
  }

  private layShadows(): void {
    const parked = this.parked.flatMap((car, seat) =>
      car ? [{ ...SQUAD_SLOTS[seat], w: car.width, l: car.length, ry: 0 }] : [],
    );
    this.station.placeCar(this.myBox, parked);
  }
}
