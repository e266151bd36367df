/** The player's own car on the road, at the level that they have reached; a plain coupé stands in until it is baked. */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshPhongMaterial,
  type Object3D,
  PlaneGeometry,
  type Texture,
} from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { type LiteBake, liteCar } from '@/cars/lite/liteCar';
import type { Studio3D } from '@/render/stage/Studio3D';
import { compileStudio } from '@/render/stage/stageFrames';
import { glowMaterial, solidMaterial } from '@/render/stage/stageModels';
import { LYING_FLAT, lightMaterial } from './roadLayers';

/** Along the road. */
export interface CarPath {
  /**
   * The place of the level before the current one, along x for a lying road and along z for an
   * upright one. At the first level `carPath` sets it a fixed distance short of `to`.
   */
  from: number;
  to: number;
}

export interface RoadCarOptions {
  /** The colour of the stand-in. */
  paint: number;
  /** Null while the car is being built; absent when there is none. */
  car?: () => BuiltCar | null;
  /**
   * Goes to `liteCar` with the car. RoadUnderTrack passes the look as JSON, the same key that it
   * bakes ahead with, so both calls agree for the same look.
   */
  carKey?: string;
}

const WAIT_MS = { standInForBuild: 1500, ask: 600, standInForBake: 2500 } as const;
/**
 * Limits the length that the shadow and beam are fitted to, not the car's own mesh: a bake 6.2
 * long counts as 5.6, which gives a lying shadow of 5.6 + 1.2 = 6.8.
 */
const LENGTH = { usual: 4.4, least: 3.5, most: 5.6 } as const;
/** So that a black car can be told from the night. */
const DARK = { lightness: 0.16, blend: 0.55, towards: new Color(0x6a6a7a) } as const;
const SHADOW_OPACITY = 0.9;
const BEAM_COLOUR = new Color(0xfff1c8).multiplyScalar(0.5);
const SHINE = { specular: 0x4a4650, shininess: 48 } as const;

// biome-ignore format: a table
const POSE = {
  lying:   { lane: 2,    scale: 1,   shadow: { wide: 2.6, longer: 1.2 }, beam: { ahead: 3.4, wide: 2.8, long: 7.2 } },
  upright: { lane: 1.75, scale: 1.5, shadow: { wide: 2.9, longer: 1.4 }, beam: { ahead: 4,   wide: 3.2, long: 8 } },
} as const;

export class RoadCar {
  readonly group = new Group();
  private readonly standIn: Object3D;
  private real: Group | null = null;
  private readonly shadow: Mesh;
  private readonly beam: Mesh;
  private length: number = LENGTH.usual;
  /**
   * One handle serves both the asking and the bake's deadline. They never overlap, since a bake
   * starts only once the asking has ended, so a single clear is enough.
   */
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly startedAt = performance.now();
  /** Along the road. */
  position = 0;
  private upright = false;

  constructor(
    private readonly stage: Studio3D,
    standIn: Object3D | undefined,
    glow: Texture,
    private readonly options: RoadCarOptions,
  ) {
    this.standIn = standIn ?? new Group();
    // Hidden while a real car is expected, so that a quick bake shows no swap; without a car
    // option it is seen at once.
    this.standIn.visible = !options.car;
    paintBody(stage, this.standIn, options.paint);
    // The turn goes into the vertices, so the x and z scales of both meshes are sizes on the
    // ground. `stretch` relies on that.
    const flat = stage.geo(new PlaneGeometry().applyQuaternion(LYING_FLAT));
    const dark = { map: glow, color: 0, opacity: SHADOW_OPACITY, transparent: true, depthWrite: false };
    const light = lightMaterial(stage, glow);
    light.color.copy(BEAM_COLOUR);
    this.shadow = new Mesh(flat, stage.mat(new MeshBasicMaterial(dark)));
    this.beam = new Mesh(flat, light);
    this.shadow.renderOrder = this.beam.renderOrder = 1;
    this.group.add(this.standIn);
    stage.scene.add(this.group, this.shadow, this.beam);
    if (options.car) this.waitForCar();
  }

  /** For a look at what is shown. */
  get info(): { real: boolean; triangles: number } {
    let triangles = 0;
    this.real?.traverse((node) => {
      if (node instanceof Mesh) triangles += (node.geometry.index?.count ?? 0) / 3;
    });
    return { real: this.real !== null, triangles };
  }

  /**
   * Stops the timer only. A bake that is already running goes on, and the checks of `stage.closed`
   * after each await keep it from showing anything.
   */
  dispose(): void {
    clearTimeout(this.timer);
  }

  /** With its nose towards the next level. */
  place(position: number, upright = this.upright): void {
    this.position = position;
    this.upright = upright;
    const { lane, scale, shadow, beam } = POSE[upright ? 'upright' : 'lying'];
    const { group, length } = this;
    // A lying road runs along x with the lane on z; an upright one swaps the two.
    const put = (object: Object3D, along: number, y: number) =>
      upright ? object.position.set(lane, y, along) : object.position.set(along, y, lane);
    const stretch = (object: Object3D, long: number, wide: number) =>
      upright ? object.scale.set(wide, 1, long) : object.scale.set(long, 1, wide);

    put(group, position, 0);
    // A quarter turn about y takes the nose from +x to +z, which is onward on an upright road.
    group.rotation.y = upright ? -Math.PI / 2 : 0;
    group.scale.setScalar(scale);
    // The small heights keep the flat planes from flickering against the ground and each other,
    // with the beam above the shadow.
    put(this.shadow, position, 0.01);
    stretch(this.shadow, length + shadow.longer, shadow.wide);
    // The usual car lying at 10 has its nose at 12.2; the beam's centre is 10 + 2.2 + 3.4 = 15.6,
    // so it reaches from 12 to 19.2.
    put(this.beam, position + length / 2 + beam.ahead, 0.02);
    stretch(this.beam, beam.long, beam.wide);
  }

  /** The game may still be building the car. */
  private waitForCar(): void {
    const { stage, options } = this;
    if (stage.closed) return;
    const car = options.car?.();
    if (car) {
      void this.bake(car);
      return;
    }
    if (performance.now() - this.startedAt > WAIT_MS.standInForBuild) this.showStandIn();
    this.timer = setTimeout(() => this.waitForCar(), WAIT_MS.ask);
  }

  private async bake(car: BuiltCar): Promise<void> {
    this.timer = setTimeout(() => this.showStandIn(), WAIT_MS.standInForBake);
    const bake = await liteCar(car, this.options.carKey ?? '').catch(() => null);
    if (bake && !this.stage.closed) await this.takeReal(bake);
    clearTimeout(this.timer);
    if (!this.real) this.showStandIn();
  }

  private showStandIn(): void {
    if (this.stage.closed || this.real) return;
    this.standIn.visible = true;
    this.stage.dirty = true;
  }

  /** Its shaders are ready before it is seen. */
  private async takeReal(bake: LiteBake): Promise<void> {
    const { stage } = this;
    const car = drawnCar(stage, bake);
    car.visible = false;
    this.group.add(car);
    // A failed compile is swallowed and the car is shown all the same.
    await compileStudio(stage).catch(() => undefined);
    if (stage.closed) return;
    car.visible = true;
    this.standIn.visible = false;
    this.real = car;
    // Must come before `place`, which sizes the shadow and beam from it.
    this.length = clamp(bake.length, LENGTH.least, LENGTH.most);
    this.place(this.position);
    stage.dirty = true;
  }
}

function paintBody(stage: Studio3D, car: Object3D, paint: number): void {
  const color = new Color(paint);
  // Black has lightness 0, so it moves 55% of the way to the lighter grey; a paint at 0.16 or
  // above keeps its colour.
  if (color.getHSL({ h: 0, s: 0, l: 0 }).l < DARK.lightness) color.lerp(DARK.towards, DARK.blend);
  const material = solidMaterial(stage, { key: 'cupe', color });
  car.getObjectByName('carro_lataria')?.traverse((node) => {
    if (node instanceof Mesh) node.material = material;
  });
}

function surface(stage: Studio3D, index: Uint32Array, lists: Readonly<Record<string, Float32Array>>): BufferGeometry {
  // BufferAttribute keeps the array that it is given, hence the slices. Each list must hold three
  // numbers per vertex.
  const geometry = stage.geo(new BufferGeometry()).setIndex(new BufferAttribute(index.slice(), 1));
  for (const [name, list] of Object.entries(lists)) geometry.setAttribute(name, new BufferAttribute(list.slice(), 3));
  return geometry;
}

function bodyMaterial(stage: Studio3D): Material {
  if (stage.rich) return solidMaterial(stage, { key: 'carro-passe', smooth: true });
  return stage.mat(new MeshPhongMaterial({ vertexColors: true, ...SHINE }));
}

/** The bake is shared with other stages, so this one draws a copy. */
function drawnCar(stage: Studio3D, { pos, nor, col, pmat, idx, glowPos, glowCol, glowIdx }: LiteBake): Group {
  // `pmat` goes along only on a rich stage, matching the choice in `bodyMaterial`; spreading false
  // adds nothing.
  const body = surface(stage, idx, { position: pos, normal: nor, color: col, ...(stage.rich && { pmat }) });
  const car = new Group().add(new Mesh(body, bodyMaterial(stage)));
  if (glowIdx.length > 0) {
    car.add(new Mesh(surface(stage, glowIdx, { position: glowPos, color: glowCol }), glowMaterial(stage)));
  }
  return car;
}
