/** Puts one chunk together, in steps: a clone of its template, then the specials of its place on the route. */
import { Box3, Group, Sprite } from 'three';
import { decorateFork } from '@/road/forks/forkDecor';
import { placeBumps } from '@/road/hazards/bumpMesh';
import { buildSink, planSpecials } from '@/road/pieces/roadSpecials';
import { disposeSpecials } from '@/road/pieces/specialBuilders';
import { placeRadars } from '@/road/signs/radarSigns';
import { TIER, type Tier } from '@/scenery/chunk/ChunkBuilder';
import { CHUNK_LENGTH, type RouteSegment } from '@/track/routeModel';
import { type TemplateInfo, templateInfo } from './chunkTemplate';
import { TemplateCopy } from './TemplateCopy';
import { findTemplate, recordTemplate, storeTemplate, type Template } from './templateCache';
import type { WorldStreamer } from './WorldStreamer';

/** Room around a chunk's measured box, for what the bend and the glow add to it. */
const BOUNDS_MARGIN_M = 2;

export class Chunk {
  readonly group = new Group();
  /** Within the near and the mid distance, as last shown. */
  near = true;
  mid = true;
  /** Around all that it holds, in its own frame. */
  readonly bounds = new Box3();
  /** What is left to do before it can be shown. */
  readonly steps: (() => void)[] = [];

  constructor(
    readonly index: number,
    readonly template: Template,
    /** What it shows of the template. */
    readonly copy: TemplateCopy,
  ) {}
}

/** A chunk with its template in place and its specials still to build. A missing template is baked now. */
export function startChunk(world: WorldStreamer, index: number): Chunk {
  const info = templateInfo(world, index);
  const template = templateFor(world, info);
  const copy = template.spares.pop() ?? new TemplateCopy(template.group);
  const chunk = new Chunk(index, template, copy);
  template.uses++;
  showDetail(chunk, true, true);
  if (info.plan) copy.placeLayers(info.plan);
  chunk.group.add(copy.group);

  planSpecials(world.route, index * CHUNK_LENGTH, buildSink(world.kit, chunk.group, chunk.steps));
  planRouteLayers(world, chunk, info.seg);
  chunk.steps.push(() => measure(chunk));
  return chunk;
}

function planRouteLayers(
  { route, decor, forks, radars, bumps, kit, lowScenery }: WorldStreamer,
  { group, index, steps }: Chunk,
  segment: RouteSegment,
): void {
  if (decor) steps.push(() => decor.decorate(group, index, segment, group.children.length > 1));
  if (forks) steps.push(() => decorateFork(forks, group, index, kit, lowScenery));
  if (radars.length > 0)
    steps.push(() => placeRadars(group, index, radars, kit, (at, side) => route.shoulderAt(at, side)));
  if (bumps) steps.push(() => placeBumps(bumps, group, index));
}

/**
 * Runs steps until none is left (true) or the deadline has passed (false). One that fails leaves the chunk without what
 * it adds, and with all the rest: a phone that has no canvas to spare for a sign still has a road.
 */
export function stepAsm({ steps }: Chunk, deadline: number): boolean {
  while (steps.length > 0) {
    try {
      steps.shift()?.();
    } catch (error) {
      console.warn('[mundo] enfeite do bloco', error);
    }
    if (performance.now() > deadline) break;
  }
  return steps.length === 0;
}

/** The chunk, complete, whatever it costs. It takes over what the job in progress has done for it. */
export function buildChunk(world: WorldStreamer, index: number): Chunk {
  const begun = world.job?.index === index ? world.job.chunk : null;
  if (begun) world.job = null;
  const chunk = begun ?? startChunk(world, index);
  stepAsm(chunk, Number.POSITIVE_INFINITY);
  return chunk;
}

export function disposeChunk(chunk: Chunk): void {
  const { group, template, copy } = chunk;
  group.removeFromParent();
  copy.group.removeFromParent();
  template.spares.push(copy);
  template.uses--;
  disposeSpecials(group);
}

export function showDetail(chunk: Chunk, near: boolean, mid: boolean): void {
  chunk.near = near;
  chunk.mid = mid;
  showTier(chunk, TIER.near, near);
  showTier(chunk, TIER.mid, mid);
  showTier(chunk, TIER.far, !mid);
  showTier(chunk, TIER.between, mid && !near);
  showTier(chunk, TIER.notNear, !near);
}

function showTier(chunk: Chunk, tier: Tier, visible: boolean): void {
  for (const mesh of chunk.copy.tiers[tier]) mesh.visible = visible;
}

function templateFor(world: WorldStreamer, info: TemplateInfo): Template {
  const cached = findTemplate(world.store, info.key);
  if (cached) return cached;
  const job = world.job?.key === info.key ? world.job : null;
  const baker = job?.baker ?? recordTemplate(world, info);
  if (job) job.baker = null;
  return storeTemplate(world.store, info.key, baker.build());
}

function measure({ group, bounds }: Chunk): void {
  let spriteSize = 0;
  group.updateMatrixWorld(true);
  group.traverse((node) => {
    if (node instanceof Sprite) spriteSize = Math.max(spriteSize, node.scale.x, node.scale.y);
  });
  bounds.setFromObject(group).expandByScalar(BOUNDS_MARGIN_M + spriteSize / 2);
}
