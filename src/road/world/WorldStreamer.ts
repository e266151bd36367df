/**
 * Keeps the road standing around the player. The car stays at z = 0 and the world slides past it: every frame the
 * chunks of a window around the distance driven are placed, and those that fell out of it are dropped.
 */
import { Group, type Mesh, type Object3D, type Texture } from 'three';
import { clamp } from '@/base/maths';
import { markHeavy, perfEvent, perfLogSwitch } from '@/base/perfLog';
import { objectMarks } from '@/render/marks';
import { halvePlateAtlas } from '@/render/textures/plateAtlas';
import { WorldMaterials } from '@/road/chunk/WorldMaterials';
import type { ForkPlanner } from '@/road/forks/ForkPlanner';
import type { BumpPlanner } from '@/road/hazards/BumpPlanner';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { loadBiomas3Parts } from '@/road/stretches/biomeModels';
import { ambienteSignature } from '@/scenery/ambiente';
import { setKitTextureHalving } from '@/scenery/kit/kitCanvas';
import { setSnowFadeAhead } from '@/scenery/kit/snowFade';
import { setSignHalfRes, signStats } from '@/scenery/signs/signCache';
import { CHUNK_LENGTH, type RouteSegment } from '@/track/routeModel';
import { FOG_TUNING } from '@/track/tuning';
import { buildChunk, type Chunk, disposeChunk, showDetail } from './chunkAssembly';
import {
  type ChunkJob,
  dropAllReady,
  dropJob,
  fillWindow,
  prefetch,
  restartSigns,
  SignQueue,
  takeReady,
} from './chunkPrefetch';
import type { ClearSides } from './chunkTemplate';
import { RoadLook, updateRoadLook } from './roadLook';
import { freeRetired, retireStore, TemplateStore } from './templateCache';
import { cancelWarmBakes, WarmUp, warmBiomes, warmMolds, warmVelmirGeo } from './templateWarmUp';

export type ViewDistance = 'near' | 'mid' | 'far';

/** In metres, by the view option; `micro` is for the weakest devices, whatever the option. */
const AHEAD_BY_VIEW = { micro: 190, near: 250, mid: FOG_TUNING.fogFar + 80, far: FOG_TUNING.fogFar + 200 } as const;
const LOD_NEAR_BY_VIEW = { micro: 90, near: 110, mid: 150, far: 190 } as const;
const LOD_MID_BY_VIEW = { micro: 150, near: 200, mid: 320, far: 400 } as const;
/** A chunk keeps its finer tier this far past the threshold, so that it cannot flicker on it. */
const LOD_HYSTERESIS = 6;
/** A longer move in one update is a jump, not driving, and must not age every template at once. */
const ODOMETER_STEP_MAX = 200;

/** What the game tells the streamer about the renderer and the screen. It works without any of it. */
export interface WorldHooks {
  uploadTexture?(texture: Texture): void;
  /** The renderer still has batches to prepare. */
  warmPending?(): boolean;
  drawnFrames?(): number;
  /** The batcher has taken this mesh into a batch. */
  warmPlaced?(mesh: Mesh): boolean;
  inMenu?(): boolean;
  /** Compiles the shaders of an object that is not in the scene. */
  prepareLoose?(object: Object3D): Promise<unknown>;
}

/** A season's decoration. `skip` says that the chunk already holds an overpass, a sign or the like. */
export interface ChunkDecor {
  decorate(chunk: Group, index: number, segment: RouteSegment, skip: boolean): void;
}

export class WorldStreamer {
  readonly group = new Group();
  readonly kit: WorldMaterials;
  readonly look = new RoadLook();
  hooks: WorldHooks = {};

  /** What the run has laid over its route; read whenever a chunk is put together. */
  decor: ChunkDecor | null = null;
  forks: ForkPlanner | null = null;
  bumps: BumpPlanner | null = null;
  clearSides: ClearSides | null = null;
  /** The distances of a race's speed cameras. */
  radars: readonly number[] = [];

  /** The distance of the last update. */
  offset = 0;
  /** Placed chunks by index; chunk i covers the distances from 48 i. */
  readonly chunks = new Map<number, Chunk>();
  /** Built ahead and waiting for their place; the batcher preloads their groups. */
  readonly ready = new Map<number, Chunk>();
  readonly readyGroups: Group[] = [];
  job: ChunkJob | null = null;

  readonly store = new TemplateStore();
  readonly signs = new SignQueue();
  readonly warm = new WarmUp();

  view: ViewDistance = 'mid';
  micro = false;
  /** The road stands this far ahead and behind. */
  ahead = 0;
  /** Where the near and the mid detail tiers end. */
  lodFar = 0;
  lodMid = 0;
  /** The scenery settings that the cached templates were recorded under. */
  amb = ambienteSignature();

  constructor(
    public route: RouteGenerator,
    /** Change it through `setWorldLow`. */
    public lowScenery: boolean,
    anisotropy: number,
  ) {
    setSignHalfRes(lowScenery);
    if (lowScenery) {
      halvePlateAtlas();
      setKitTextureHalving(true);
    }
    this.kit = new WorldMaterials(anisotropy, lowScenery);
    objectMarks(this.group).ahead = this.readyGroups;
    setWorldView(this, lowScenery ? 'near' : 'mid');
  }
}

export function updateWorld(world: WorldStreamer, distance: number, dt: number): void {
  const lo = chunkAt(distance - world.ahead);
  const hi = chunkAt(distance + world.ahead);
  world.store.odo += clamp(distance - world.offset, 0, ODOMETER_STEP_MAX);
  world.offset = distance;

  updateRoadLook(world, distance, dt);
  placeWindow(world, lo, hi);
  prefetch(world, lo, hi);
  warmMolds(world, hi);
  warmBiomes(world);
  warmVelmirGeo(world);
  if (world.route.neves.length > 0) setSnowFadeAhead(world.ahead);
}

/** Builds the window around a distance until the deadline; true when the next update has nothing left to build. */
export function prebuildWorld(world: WorldStreamer, distance: number, deadline: number): boolean {
  return fillWindow(world, chunkAt(distance - world.ahead), chunkAt(distance + world.ahead), deadline);
}

/** Takes a new route. Templates stay: the next run is made of the same pieces. */
export function resetWorld(world: WorldStreamer, route: RouteGenerator): void {
  world.route = route;
  world.warm.moldNext = 0;
  if (route.b3) void loadBiomas3Parts();
  for (const chunk of world.chunks.values()) disposeChunk(chunk);
  world.chunks.clear();
  dropAllReady(world);
  if (!world.job?.baker) dropJob(world);
  restartSigns(world);
  freeRetired(world.store);
}

/** For a menu scene that stands elsewhere. The next update shows the road again, and the warm-up's samples stay. */
export function hideWorld({ chunks }: WorldStreamer, hidden: boolean): void {
  for (const { group } of chunks.values()) group.visible = !hidden;
}

export function setWorldView(world: WorldStreamer, view: ViewDistance): void {
  const range = world.micro ? 'micro' : view;
  world.view = view;
  world.ahead = AHEAD_BY_VIEW[range];
  world.lodFar = LOD_NEAR_BY_VIEW[range];
  world.lodMid = LOD_MID_BY_VIEW[range];
}

export function setWorldMicro(world: WorldStreamer, on: boolean): void {
  world.micro = on;
  setWorldView(world, world.view);
}

/** Placed chunks stay as they are; the next ones are built the new way. */
export function setWorldLow(world: WorldStreamer, low: boolean): void {
  if (low === world.lowScenery) return;
  world.lowScenery = low;
  setSignHalfRes(low);
  retireTemplates(world);
}

/** Follows the player's scenery settings; true when they had changed. */
export function syncAmbiente(world: WorldStreamer): boolean {
  const amb = ambienteSignature();
  if (amb === world.amb) return false;
  world.amb = amb;
  retireTemplates(world);
  return true;
}

/** How much the streamer holds, for diagnostics. */
export function worldStats({ store, chunks, ready }: WorldStreamer) {
  const signs = signStats();
  return {
    templates: store.templates.size,
    chunks: chunks.size,
    ready: ready.size,
    retired: store.retired.length,
    evicted: store.evicted,
    signs: signs.cached,
    signsInUse: signs.inUse,
    moldes: store.subs.size,
    moldesMontados: store.subsBuilt,
  };
}

function retireTemplates(world: WorldStreamer): void {
  dropJob(world);
  dropAllReady(world);
  cancelWarmBakes(world);
  restartSigns(world);
  retireStore(world.store);
}

function chunkAt(distance: number): number {
  return Math.floor(distance / CHUNK_LENGTH);
}

function placeWindow(world: WorldStreamer, lo: number, hi: number): void {
  for (const chunk of world.chunks.values()) {
    if (chunk.index >= lo && chunk.index <= hi) continue;
    world.chunks.delete(chunk.index);
    disposeChunk(chunk);
  }
  for (let index = lo; index <= hi; index++) {
    const chunk = world.chunks.get(index) ?? admitChunk(world, index);
    chunk.group.position.z = world.offset - index * CHUNK_LENGTH;
    chunk.group.visible = true;
    chooseDetail(world, chunk);
  }
}

function admitChunk(world: WorldStreamer, index: number): Chunk {
  const chunk = takeReady(world, index) ?? buildLate(world, index);
  world.chunks.set(index, chunk);
  world.group.add(chunk.group);
  return chunk;
}

/** A long frame is better than a hole in the road. */
function buildLate(world: WorldStreamer, index: number): Chunk {
  const began = performance.now();
  const chunk = buildChunk(world, index);
  markHeavy();
  if (perfLogSwitch.on) perfEvent('bloco-na-hora', String(index), performance.now() - began);
  return chunk;
}

function chooseDetail(world: WorldStreamer, chunk: Chunk): void {
  const { z } = chunk.group.position;
  const distance = z < 0 ? -z : Math.max(0, z - CHUNK_LENGTH);
  const near = distance < world.lodFar + (chunk.near ? LOD_HYSTERESIS : 0);
  const mid = distance < world.lodMid + (chunk.mid ? LOD_HYSTERESIS : 0);
  if (near !== chunk.near || mid !== chunk.mid) showDetail(chunk, near, mid);
}
