/**
 * Does ahead of time what would otherwise stutter a race: bakes scenery parts far down the road, bakes the first
 * chunks of the next start while the menu is idle, and shows the renderer every material before a chunk needs it.
 */
import { BoxGeometry, type BufferGeometry, Group, type Material, Mesh } from 'three';
import { warmBudget, warmGateOn, warmTimed } from '@/base/loading/warmGate';
import { perfEvent } from '@/base/perfLog';
import { objectMarks } from '@/render/marks';
import { bumpMaterials } from '@/road/hazards/bumpMesh';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { specialStretchMaterials } from '@/road/stretches/specialStretch';
import { type Bake, ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { freeGeometry } from '@/scenery/chunk/sharedGeometry';
import { cityKitMaterialList, paintNextSkin } from '@/scenery/city/CityKitMaterials';
import { velmirGeoStep } from '@/scenery/city/cityGeometry';
import { kitMaterialList } from '@/scenery/kit/kitMaterials';
import { sceneryKit, sceneryKitMaterialList } from '@/scenery/kit/SceneryKitMaterials';
import { paintSignAtlasUntil } from '@/scenery/kit/signAtlas';
import { growNextBush } from '@/scenery/props/bushes';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { PREFETCH_CHUNKS } from './chunkPrefetch';
import { templateInfo } from './chunkTemplate';
import type { PartSpec } from './splitPlans';
import { findTemplate, recordPart, recordTemplate, storeTemplate } from './templateCache';
import type { WorldStreamer } from './WorldStreamer';

/** Chunks beyond the prefetched ones whose parts are baked ahead. */
const MOLD_LOOKAHEAD = 42;
const MOLD_MS = 1.5;
const BIOME_ATLAS_MS = 1.5;
/** Drawn frames that the samples stay, and how many more they may wait for the renderer. */
const BIOME_WARM_FRAMES = 240;
const BIOME_WARM_HOLD_MAX = 1200;
/** Samples that one frame adds to the batches, once frames are seen. */
const BIOME_WARM_PER_FRAME = 8;
/** A sample is a speck far below the road. */
const SAMPLE = { size: 0.01, at: [0, -400, 0] } as const;

interface KeyedBake {
  key: string;
  baker: Bake;
}

export class WarmUp {
  /** The part being baked ahead, and the first chunk not searched for missing ones. */
  moldWarm: KeyedBake | null = null;
  moldNext = 0;
  /** How far the start of a route has been baked. */
  startWarm: { route: RouteGenerator; index: number; bake: KeyedBake | null } | null = null;

  /** One sample mesh per material, while the renderer is getting to know them. */
  samples: Group | null = null;
  framesLeft = 0;
  warmDrawnAt = -1;
  /** The materials that have had their samples. */
  sampled: 'none' | 'kit' | 'all' = 'none';
  /** Set by the game when the next race will have biomes. */
  biomeWarmSoon = false;
  velmirGeoDone = false;
}

/** Bakes the parts that chunks far beyond the window will need, while no chunk is in the making. */
export function warmMolds(world: WorldStreamer, hi: number): void {
  if (world.job) return;
  const { warm, store } = world;
  const deadline = performance.now() + MOLD_MS;
  do {
    if (!warm.moldWarm) {
      const part = nextMissingPart(world, hi);
      if (!part) return;
      warm.moldWarm = { key: part.key, baker: recordPart(world, part) };
    } else if (warm.moldWarm.baker.step(deadline)) {
      store.partCache.put(warm.moldWarm.key, warm.moldWarm.baker.result);
      warm.moldWarm = null;
    }
  } while (performance.now() <= deadline);
}

function nextMissingPart(world: WorldStreamer, hi: number): PartSpec | null {
  const { warm, store, route } = world;
  const last = Math.min(hi + PREFETCH_CHUNKS + MOLD_LOOKAHEAD, Math.floor(route.cursor / CHUNK_LENGTH) - 1);
  for (warm.moldNext = Math.max(warm.moldNext, hi + PREFETCH_CHUNKS + 1); warm.moldNext <= last; warm.moldNext++) {
    const { plan } = templateInfo(world, warm.moldNext);
    if (plan?.warmPista && !store.subs.has(plan.pista.key)) return plan.pista;
    if (plan && !store.subs.has(plan.cenario.key)) return plan.cenario;
  }
  return null;
}

/** Bakes the templates around the start of a route that is not the streamer's yet; true when all are cached. */
export function warmStart(world: WorldStreamer, route: RouteGenerator, deadline: number): boolean {
  const { warm, store, lowScenery, ahead } = world;
  if (warm.startWarm?.route !== route) {
    warm.startWarm?.bake?.baker.cancel();
    warm.startWarm = { route, index: Math.floor(-ahead / CHUNK_LENGTH), bake: null };
  }
  const state = warm.startWarm;
  for (; state.index <= Math.floor(ahead / CHUNK_LENGTH); state.index++) {
    if (!state.bake) {
      const info = templateInfo({ route, lowScenery }, state.index);
      if (findTemplate(store, info.key)) continue;
      if (world.job?.baker && world.job.key === info.key) return false;
      state.bake = { key: info.key, baker: recordTemplate(world, info) };
    }
    if (!state.bake.baker.step(deadline)) return false;
    storeTemplate(store, state.bake.key, state.bake.baker.result);
    perfEvent('modelo-largada', state.bake.key);
    state.bake = null;
    if (performance.now() > deadline) return false;
  }
  warm.startWarm = null;
  return true;
}

/** Gives up the bakes in progress, which were recorded under settings that no longer hold. */
export function cancelWarmBakes({ warm }: WorldStreamer): void {
  warm.moldWarm?.baker.cancel();
  warm.startWarm?.bake?.baker.cancel();
  warm.moldWarm = null;
  warm.startWarm = null;
  warm.moldNext = 0;
}

/** One frame of the material warm-up: lays the samples out when they are wanted, takes them in when they are known. */
export function warmBiomes(world: WorldStreamer): void {
  if (world.warm.samples) tendSamples(world, world.warm.samples);
  else if (warmWanted(world)) laySamples(world);
}

/** The batches meet only visible samples. The menu shows a few more with each frame, and a start all that are left. */
export function showSamples({ warm }: WorldStreamer, most = Number.POSITIVE_INFINITY): void {
  let left = most;
  warm.samples?.traverse((sample) => {
    if (!sample.visible && left-- > 0) sample.visible = true;
  });
}

/** In place of the world's update, while a menu scene stands in the road's place. */
export function warmBiomesIdle(world: WorldStreamer): void {
  warmBiomes(world);
  warmVelmirGeo(world);
}

export function dropWarm({ warm }: WorldStreamer): void {
  if (!warm.samples) return;
  freeGeometry(warm.samples.removeFromParent());
  warm.samples = null;
}

/** Prepares the avenue's geometry and its trees between races, once. The gate gives it no time in a race. */
export function warmVelmirGeo({ warm, route }: WorldStreamer): void {
  if (warm.velmirGeoDone || !(route.biomes || warm.biomeWarmSoon)) return;
  if (warmGateOn() && warmBudget(2) > 0) warm.velmirGeoDone = warmTimed(() => velmirGeoStep() && growNextBush());
}

function biomesInPlay({ route, warm }: WorldStreamer): boolean {
  return route.biomes || route.touge || route.neve || route.b3 || warm.biomeWarmSoon;
}

function warmWanted(world: WorldStreamer): boolean {
  const { sampled } = world.warm;
  return sampled === 'none' || (sampled === 'kit' && biomesInPlay(world));
}

function laySamples(world: WorldStreamer): void {
  const { warm, kit, hooks } = world;
  const inMenu = hooks.inMenu?.() ?? false;
  const painted = () => paintSignAtlasUntil(performance.now() + BIOME_ATLAS_MS) && (!inMenu || paintNextSkin());
  const kitOnly = !biomesInPlay(world) || !painted();
  // A fork is made of the kit, in mixes that no chunk before it has shown.
  if (kitOnly && (warm.sampled !== 'none' || !(inMenu || world.forks))) return;

  const own = [...kitMaterialList(kit), ...kitMaterialList(kit.street)];
  const materials = kitOnly ? own : [...sceneryKitMaterialList(kit), ...own, ...(inMenu ? cityKitMaterialList() : [])];
  if (!kitOnly && (world.route.b3 || warm.biomeWarmSoon)) materials.push(...specialStretchMaterials());
  if (world.bumps) materials.push(...bumpMaterials());
  const cube = new BoxGeometry(SAMPLE.size, SAMPLE.size, SAMPLE.size);
  // Batches are kept apart by vertex layout, so each material is met in both.
  const samples = new Group().add(samplesOf(materials, cube), samplesOf(materials, cube.toNonIndexed()));
  samples.name = 'biomeWarm';
  samples.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    objectMarks(node).batchOnly = true;
    node.visible = !warmGateOn();
  });
  world.group.add(samples);
  warm.samples = samples;
  warm.sampled = kitOnly ? 'kit' : 'all';
  warm.framesLeft = BIOME_WARM_FRAMES;
  perfEvent('biomas-preparo', String(samples.children[0].children.length));

  if (hooks.prepareLoose) {
    // Specials are drawn outside the batches, with programs of their own.
    const loose = samplesOf([...own, sceneryKit(kit).ridge], cube);
    const free = () => freeGeometry(loose);
    hooks.prepareLoose(loose).then(free, free);
  }
}

function samplesOf(materials: readonly Material[], cube: BufferGeometry): Group {
  const b = new ChunkBuilder();
  for (const material of materials) b.add(cube, material, SAMPLE.at);
  return b.build();
}

function tendSamples(world: WorldStreamer, samples: Group): void {
  const { warm, hooks } = world;
  const drawn = hooks.drawnFrames?.();
  if (drawn === warm.warmDrawnAt) return;
  warm.warmDrawnAt = drawn ?? -1;

  let waiting = 0;
  for (const { children } of samples.children) {
    for (let i = children.length - 1; i >= 0; i--) {
      const sample = children[i];
      if (sample instanceof Mesh && hooks.warmPlaced?.(sample)) freeGeometry(sample.removeFromParent());
      else waiting++;
    }
  }
  showSamples(world, BIOME_WARM_PER_FRAME);
  warm.framesLeft--;
  const outstayed = warm.framesLeft <= (hooks.warmPending?.() ? -BIOME_WARM_HOLD_MAX : 0);
  if (waiting === 0 || outstayed) dropWarm(world);
}
