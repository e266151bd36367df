/**
 * The player's car in the showroom, once on the turntable and once on the lift, with its neon. A car under a cloth stands
 * in for it. The copies share the shapes of the game's own car, which may be freed by the game at any time.
 */
import {
  AdditiveBlending,
  Box3,
  type BufferGeometry,
  type Frustum,
  Group,
  Light,
  type Material,
  type Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { isUnderName, meshesOf } from '@/render/stage/modelFiles';
import type { Studio3D } from '@/render/stage/Studio3D';
import { flatten, glowMaterial } from '@/render/stage/stageModels';
import { radialTexture } from '@/render/textures/GradTex';
import { StageCarMaterials } from '../StageCarMaterials';
import { ADDED_LIGHT } from '../stageKit';
import { CAR_PLACES } from './garageCorners';
import { garageEnvironment } from './garageEnvironment';

export interface GarageNeon {
  id: string;
  hex: number;
}

const LENGTH = { unknown: 4.4, least: 3.2, most: 6 } as const;
const HEIGHT = { unknown: 1.3, least: 0.9, most: 2.2 } as const;
/** Lamps closer together than this along the car do not tell its front from its rear. */
const LAMPS_APART_M = 0.2;
const PATCH_PX = 64;
/** Most of the light lies under the car, where nobody sees it, so it reaches out farther than a plain glow. */
const NEON = {
  width: 6,
  depth: 3.4,
  y: 0.03,
  gain: 1.6,
  hueRate: 0.12,
  lightness: 0.55,
  renderOrder: 2,
  stops: [
    [0, 0.7],
    [0.55, 0.6],
    [0.8, 0.2],
    [1, 0],
  ],
} as const;
/** Without it the car would float over the turntable. */
const SHADOW = {
  width: 5.3,
  depth: 2.5,
  y: 0.012,
  stops: [
    [0, 0.9],
    [0.5, 0.72],
    [0.8, 0.25],
    [1, 0],
  ],
} as const;

const box = new Box3();

/** A flat picture on the ground, one metre across. */
function groundPatch(
  square: BufferGeometry,
  material: Material,
  { width, depth, y }: { width: number; depth: number; y: number },
): Mesh {
  const patch = new Mesh(square, material);
  patch.scale.set(width, 1, depth);
  patch.position.y = y;
  return patch;
}

/** One of the two places where a car stands. */
class CarPlace {
  readonly holder = new Group();
  /** The car under its cloth. */
  readonly cover = new Group();
  car: Object3D | null = null;
  neon: Mesh | null = null;
  shown = false;

  constructor({ at, yaw }: (typeof CAR_PLACES)[keyof typeof CAR_PLACES]) {
    for (const group of [this.holder, this.cover]) {
      group.position.fromArray(at);
      group.rotation.y = yaw;
      group.visible = false;
    }
  }

  turn(yaw: number): void {
    this.holder.rotation.y = this.cover.rotation.y = yaw;
  }

  /** Whether anything has changed. */
  show(shown: boolean): boolean {
    const [holder, cover] = [shown && this.car !== null, shown && this.car === null];
    const same = this.holder.visible === holder && this.cover.visible === cover;
    this.shown = shown;
    this.holder.visible = holder;
    this.cover.visible = cover;
    return !same;
  }
}

export class GarageCars {
  carLen: number = LENGTH.unknown;
  carH: number = HEIGHT.unknown;
  readonly carBox = new Box3(new Vector3(-2.2, 0, -1), new Vector3(2.2, 1.3, 1));
  readonly turntable = new CarPlace(CAR_PLACES.turntable);
  readonly lift = new CarPlace(CAR_PLACES.lift);
  private readonly square: BufferGeometry;
  private readonly neonLight: MeshBasicMaterial;
  private neon: GarageNeon | null = null;
  private readonly materials: StageCarMaterials;

  constructor(
    private readonly stage: Studio3D,
    cover: Object3D | undefined,
  ) {
    this.materials = new StageCarMaterials(stage);
    this.square = stage.geo(new PlaneGeometry().rotateX(-Math.PI / 2));
    const map = stage.tex(
      radialTexture(
        PATCH_PX,
        NEON.stops.map(([at, alpha]) => [at, `rgba(255,255,255,${alpha})`]),
      ),
    );
    this.neonLight = stage.mat(new MeshBasicMaterial({ ...ADDED_LIGHT, map }));
    const places = [this.turntable, this.lift];
    if (cover) {
      const { base, glow: lamps } = flatten(stage, cover);
      const light = glowMaterial(stage);
      for (const place of places) {
        if (base) place.cover.add(new Mesh(base, stage.base));
        if (lamps) place.cover.add(new Mesh(lamps, light));
      }
    }
    this.addShadows();
    for (const { holder, cover: covered } of places) stage.scene.add(holder, covered);
  }

  private addShadows(): void {
    const stops = SHADOW.stops.map(([at, alpha]) => [at, `rgba(0,0,0,${alpha})`] as const);
    const map = this.stage.tex(radialTexture(PATCH_PX, stops));
    const shadow = this.stage.mat(new MeshBasicMaterial({ map, transparent: true, depthWrite: false }));
    for (const group of [this.turntable.holder, this.turntable.cover])
      group.add(groundPatch(this.square, shadow, SHADOW));
  }

  get carOn(): boolean {
    return this.turntable.shown || this.lift.shown;
  }

  /** Answers what the stage no longer shows, for `forget` once the new car has been drawn. */
  setCar(car: BuiltCar): Object3D | null {
    this.stage.scene.environment = this.materials.environment ??= garageEnvironment(this.stage);
    const previous = this.turntable.car;
    const model = this.copyOf(car);
    this.measure(model);
    for (const place of [this.turntable, this.lift]) {
      if (place.car) place.holder.remove(place.car);
      place.car = place === this.lift ? model.clone() : model;
      place.holder.add(place.car);
    }
    return previous;
  }

  private copyOf(car: BuiltCar): Object3D {
    const model = car.group.clone();
    model.position.set(0, 0, 0);
    model.scale.setScalar(1);
    const unwanted = new Set<Object3D | undefined>([car.reflection, car.laser]);
    const originals = listOf(car.group);
    for (const [index, node] of listOf(model).entries()) {
      if (node instanceof Light || unwanted.has(originals[index])) node.removeFromParent();
      else if (node instanceof Mesh) node.material = this.materials.litHere(node.material);
    }
    model.rotation.set(0, (noseDirection(car) * Math.PI) / 2, 0);
    return new Group().add(model);
  }

  /** Centres the car and stands it on the ground. */
  private measure(model: Object3D): void {
    box.makeEmpty();
    model.updateWorldMatrix(true, true);
    for (const mesh of meshesOf(model)) {
      // Halos, beams and a camera on a pole are no part of its size.
      if (isUnderName(mesh, 'gapcam')) continue;
      if (![mesh.material].flat().some(({ transparent, blending }) => transparent && blending === AdditiveBlending)) {
        box.expandByObject(mesh);
      }
    }
    const [middle, size] = [box.getCenter(new Vector3()), box.getSize(new Vector3())];
    const shift = new Vector3(-middle.x, -box.min.y, -middle.z);
    model.children[0].position.add(shift);
    this.carBox.copy(box).translate(shift);
    this.carLen = clamp(size.x, LENGTH.least, LENGTH.most);
    this.carH = clamp(size.y, HEIGHT.least, HEIGHT.most);
  }

  /** Frees what this stage's renderer has uploaded for a car that it no longer shows. */
  forget(previous: Object3D): void {
    const used = new Set(this.turntable.car ? meshesOf(this.turntable.car).map(({ geometry }) => geometry) : []);
    this.stage.refs.forget(meshesOf(previous).flatMap(({ geometry }) => (used.has(geometry) ? [] : geometry)));
  }

  /** Answers whether it is another one than before. */
  setNeon(neon: GarageNeon | null): boolean {
    if (neon?.id === this.neon?.id && neon?.hex === this.neon?.hex) return false;
    this.neon = neon;
    if (neon) this.addNeon();
    for (const { neon: patch } of [this.turntable, this.lift]) if (patch) patch.visible = neon !== null;
    if (neon) this.neonLight.color.set(neon.hex).multiplyScalar(NEON.gain);
    return true;
  }

  private addNeon(): void {
    for (const place of [this.turntable, this.lift]) {
      if (place.neon) continue;
      place.neon = groundPatch(this.square, this.neonLight, NEON);
      place.neon.renderOrder = NEON.renderOrder;
      place.holder.add(place.neon);
    }
  }

  /** Whether the neon changes its colour by itself. */
  cycleNeon(phase: number): boolean {
    if (this.neon?.id !== 'rgb') return false;
    this.neonLight.color.setHSL((phase * NEON.hueRate) % 1, 1, NEON.lightness).multiplyScalar(NEON.gain);
    return true;
  }

  /** Whether the car would be in the picture, were it shown. */
  isSeen({ holder }: CarPlace, view: Frustum): boolean {
    holder.updateWorldMatrix(true, false);
    return view.intersectsBox(box.copy(this.carBox).applyMatrix4(holder.matrixWorld));
  }
}

function listOf(root: Object3D): Object3D[] {
  const nodes: Object3D[] = [];
  root.traverse((node) => nodes.push(node));
  return nodes;
}

/** Along the car, in the frame of its group. */
function middleOf(meshes: readonly Mesh[], toGroup: Matrix4): number | null {
  const bounds = new Box3();
  for (const mesh of meshes) bounds.union(box.setFromObject(mesh));
  return bounds.isEmpty() ? null : bounds.getCenter(new Vector3()).applyMatrix4(toGroup).z;
}

/** −1 for a car whose lamps say that it looks along −z, as the game's do; 1 for the other way. */
function noseDirection({ group, headLights, tailLights }: BuiltCar): 1 | -1 {
  group.updateWorldMatrix(true, true);
  const toGroup = group.matrixWorld.clone().invert();
  const [head, tail] = [middleOf(headLights, toGroup), middleOf(tailLights, toGroup)];
  return head !== null && tail !== null && head - tail > LAMPS_APART_M ? 1 : -1;
}
