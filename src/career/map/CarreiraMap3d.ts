/**
 * The whole career as a night landscape: one road winds through its regions, and every fase is a marker on it. This is
 * the map's state and the order in which it is built. What it does lies beside it: the camera, its input and its
 * pictures in `mapCamera`, the player's car in `mapCar`.
 */
import {
  CatmullRomCurve3,
  Color,
  DirectionalLight,
  FogExp2,
  Group,
  HemisphereLight,
  type InstancedMesh,
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  type Texture,
} from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';
import type { RegionKey } from '../rules/mapRegions';
import type { CarreiraFase } from '../rules/phaseRecord';
import { buildVeil, VeilState } from './fogVeil';
import type { Beach } from './land/beaches';
import { buildGround } from './land/mapGround';
import { buildRoad } from './land/roadRibbon';
import { buildDetail } from './land/roadside';
import type { MapSpot } from './land/spots';
import { atmAt } from './mapAtmosphere';
import { buildGates, buildMarkers, buildSky } from './mapMarkers';
import { buildProps } from './mapScenery';
import { DepthWindow } from './meshes/DepthWindow';
import { REGION_LOOKS } from './regionLooks';
import { type DepthTable, layout, type MapGate, type MapRegionLabel, type MapStage, NO_DEPTHS } from './roadCurve';

/** `open` can be driven, `cur` is the one to drive next. */
export type NodeState = 'done' | 'cur' | 'open' | 'lock';

/** One fase on the map. */
export interface CarreiraMapNode {
  /** The fase. */
  readonly f: CarreiraFase;
  readonly reg: RegionKey;
  /** Whether the fase is won, current, open or locked. */
  readonly st: NodeState;
  /** The estrelas won, 0 to 3. */
  readonly estrelas: number;
}

export interface CarreiraMapChapter {
  readonly id: number;
  readonly nome: string;
  /** Announced, and not to be driven yet: it has no fases. */
  readonly futuro?: boolean;
  readonly nodes: readonly CarreiraMapNode[];
}

export interface CarreiraMapOptions {
  readonly chapters: readonly CarreiraMapChapter[];
  readonly low: boolean;
  /** Reduced motion or photo mode: nothing moves by itself. */
  readonly calm: boolean;
  readonly look: CarLook;
  /** The current fase, counted over all chapters from 0. */
  readonly atual: number;
  /** The one that the player saw last. The car drives on from there. */
  readonly vista: number;
  /** Compiles a new object's shaders before it is seen. */
  readonly prepare: (object: Object3D) => Promise<unknown>;
  /** Scenery stands only beside these fases. */
  readonly near?: { readonly i0: number; readonly i1: number };
  /** The map is built by `build`, a slice at a time, and not at once. */
  readonly sliced?: boolean;
}

/** From one fase to another; `t` runs from 0 to 1. */
export interface MapDrive {
  readonly from: number;
  readonly to: number;
  t: number;
}

interface Disposable {
  dispose(): void;
}

const CAMERA = { fov: 52, near: 1, far: 900 } as const;
const FOG_DENSITY = { low: 0.0105, usual: 0.009 } as const;
const LIGHT = {
  sky: 0xa4abc4,
  ground: 0x17131c,
  ambient: 1.9,
  moon: 0xc8d0ff,
  moonlight: 1.25,
  moonAt: [-40, 80, 30],
} as const;

/** The player looks at a menu meanwhile: so many milliseconds of work pass before the build pauses. */
const SLICE_MS = 8;

/** Builds the whole map. It yields often, so that no slice takes much longer than planned. */
function* construct(map: CarreiraMap3d): Generator<void> {
  yield* layout(map);
  yield* buildRoad(map);
  yield* buildGround(map);
  yield* buildDetail(map);
  yield* buildProps(map);
  yield* finish(map);
}

export class CarreiraMap3d {
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(CAMERA.fov, 1, CAMERA.near, CAMERA.far);
  readonly fog: FogExp2;
  /** Every geometry, material and texture that the map has made. */
  readonly owned: Disposable[] = [];
  /** The stretch of land that is drawn. */
  readonly window = new DepthWindow();

  /** All fases in order. A stage is the place of the node with its index. */
  readonly nodes: CarreiraMapNode[];
  readonly stages: MapStage[] = [];
  readonly gates: MapGate[] = [];
  /** The regions' labels, and the index of the fase where each begins. */
  readonly regioes: MapRegionLabel[] = [];
  readonly regiaoIdx: number[] = [];
  curve = new CatmullRomCurve3();
  depths: DepthTable = NO_DEPTHS;
  spots: MapSpot[] | null = null;
  praias: Beach[] | null = null;

  /** Where the camera looks, as a fase index with a fraction; where it is going; and its speed after a fling. */
  focus = 0;
  target = 0;
  vel = 0;
  maxFocus = 0;

  /** The fase at which the car stands, and its way to the next one. */
  carAt = 0;
  drive: MapDrive | null = null;
  car: BuiltCar | null = null;
  readonly carGroup = new Group();

  /** The picture has changed since it was last drawn. */
  dirty = true;
  /** In seconds. */
  sinceRender = 0;
  time = 0;
  /** A sheet lies over the map, which then moves less often. The screen tells. */
  behindSheet = false;

  ready = false;
  /** What is left to build. */
  pending: Generator<void> | null = construct(this);
  /** The longest slice of the build, in milliseconds. */
  slowest = 0;

  /** The colour of sky and fog, and the one that it is turning into. */
  readonly atm = new Color(REGION_LOOKS.aurora.night);
  readonly atmGoal = new Color(REGION_LOOKS.aurora.night);

  /** The grey grain that all grounds share. */
  grain: Texture | null = null;
  /** The glowing line behind the player. */
  done: Mesh | null = null;
  doneMat: MeshBasicMaterial | null = null;
  seaMesh: Mesh | null = null;
  seaTex: Texture | null = null;
  aurora: Mesh<Mesh['geometry'], MeshBasicMaterial> | null = null;
  plinths: InstancedMesh | null = null;
  halos: InstancedMesh | null = null;
  beams: InstancedMesh<Mesh['geometry'], MeshBasicMaterial> | null = null;
  readonly veil = new VeilState();

  constructor(readonly o: CarreiraMapOptions) {
    this.nodes = o.chapters.flatMap(({ nodes }) => nodes);
    this.fog = new FogExp2(this.atm.getHex(), o.low ? FOG_DENSITY.low : FOG_DENSITY.usual);
    this.fog.color.copy(this.atm);
    this.scene.background = this.atm;
    this.scene.fog = this.fog;
    const moon = new DirectionalLight(LIGHT.moon, LIGHT.moonlight);
    moon.position.fromArray(LIGHT.moonAt);
    this.scene.add(new HemisphereLight(LIGHT.sky, LIGHT.ground, LIGHT.ambient), moon);
    if (!o.sliced) runSlice(this, Number.POSITIVE_INFINITY);
  }

  /** Remembers a resource, so that it is released with the map. */
  own<Resource extends Disposable>(resource: Resource): Resource {
    this.owned.push(resource);
    return resource;
  }
}

/** Builds a `sliced` map, waiting for `pause` between two slices. */
export async function build(map: CarreiraMap3d, pause: () => Promise<unknown>): Promise<void> {
  while (map.pending) {
    runSlice(map, SLICE_MS);
    if (map.pending) await pause();
  }
}

function runSlice(map: CarreiraMap3d, budgetMs: number): void {
  const startedAt = performance.now();
  let tookMs = 0;
  do {
    if (map.pending?.next().done) map.pending = null;
    tookMs = performance.now() - startedAt;
  } while (map.pending && tookMs < budgetMs);
  map.slowest = Math.max(map.slowest, tookMs);
}

/** The last step: what depends on how far the player has come. */
function* finish(map: CarreiraMap3d): Generator<void> {
  const { atual, vista, calm, low } = map.o;
  yield* buildMarkers(map);
  yield* buildGates(map);
  yield;
  buildVeil(map);
  yield;
  if (!low) buildSky(map);
  atmAt(map, atual, true);
  map.carAt = calm ? atual : Math.min(atual, Math.max(0, vista));
  if (!calm && vista >= 0 && vista < atual) map.drive = { from: vista, to: atual, t: 0 };
  map.focus = map.target = clamp(map.carAt, 0, Math.max(0, map.maxFocus));
  map.scene.add(map.carGroup);
  map.ready = true;
}

/** Releases everything but the car's model, which the next map may show again. */
export function dispose(map: CarreiraMap3d): void {
  map.ready = false;
  map.pending = null;
  map.carGroup.removeFromParent();
  map.carGroup.clear();
  map.car = null;
  map.done?.geometry.dispose();
  map.veil.mesh?.dispose();
  for (const resource of map.owned) resource.dispose();
  map.owned.length = 0;
  map.scene.clear();
}
