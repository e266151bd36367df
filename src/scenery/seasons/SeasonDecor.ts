/**
 * What every season's decoration does alike: it dresses the plain stretches of the road from a few cached layouts,
 * lets specks float beside them, and frees all of it when the season ends.
 */
import { type BufferGeometry, Group, type Material, Mesh, type Object3D, PlaneGeometry, type Texture } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { decorHash } from '@/base/hashes';
import { clamp } from '@/base/maths';
import type { QualityTier } from '@/render/quality/gfxOptions';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import type { ChunkDecor } from '@/road/world/WorldStreamer';
import type { RouteSegment, ZoneType } from '@/track/routeModel';
import { type DecorKit, quietly } from './decorTools';
import type { Motes } from './Motes';
import type { Surprise, VisitContext } from './visits';

/** What an event's theme asks of the roadside. */
export interface DecorRecord {
  set: string;
  /** How much stands there, and how much at low quality; 1 is the usual. */
  density: number;
  lowDensity: number;
  /** A factor on the number of floating specks. */
  particles: number;
  lightning: boolean;
}

/** All that a chunk's layout depends on. */
export interface Plot {
  type: ZoneType;
  shoulder: number;
  variant: number;
  /** This plot has room for the season's one outsize piece. */
  big: boolean;
}

export const VARIANTS = 4;
const DRESSED_ZONES: readonly ZoneType[] = ['open', 'autobahn', 'city', 'beach'];
const DENSITY = { least: 0.1, most: 2 } as const;

export abstract class SeasonDecor<Paint extends string = string, Shape extends string = string>
  implements ChunkDecor, DecorKit<Paint, Shape>
{
  abstract readonly mats: Readonly<Record<Paint, Material>>;
  abstract readonly geo: Readonly<Record<Shape, BufferGeometry>>;
  readonly set: string;
  readonly low: boolean;
  readonly density: number;
  /** The visitors. The game puts this and `fx` into its scene. */
  readonly extra = new Group();
  readonly templates = new Map<string, Group>();
  /** Its own; the shared sprites are not among them. */
  protected readonly textures: Texture[] = [];
  protected clock = 0;
  protected gone = false;
  private readonly sampleShape = new PlaneGeometry();

  protected constructor(
    readonly quality: QualityTier,
    record: DecorRecord,
    protected readonly motes: Motes,
  ) {
    this.set = record.set;
    this.low = quality === 'low';
    this.density = clamp((this.low ? record.lowDensity : record.density) || 1, DENSITY.least, DENSITY.most);
  }

  get fx(): Object3D {
    return this.motes.root;
  }

  /** `delta` is how far the road has moved. Answers the sound of a surprise. */
  abstract visit(dt: number, delta: number, ctx: VisitContext): Surprise | null;

  /** Answers the lightning in the sky, from 0 to 1. */
  abstract update(dt: number, delta: number, tunnel: number, calm: boolean): number;

  /** Builds layouts ahead in idle time, while `gate` allows it. */
  prebuild?(gate: () => boolean): void;

  protected abstract keyOf(plot: Plot): string;

  /** `key` is what the layout's dice are seeded from. */
  protected abstract build(plot: Plot, key: string): Group;

  protected isBig(_chunkIndex: number): boolean {
    return false;
  }

  decorate(chunk: Group, index: number, { type, shoulder, biome, prof }: RouteSegment, skip: boolean): void {
    if (skip || biome || prof || !DRESSED_ZONES.includes(type)) return;
    quietly(() => {
      const template = this.template({ type, shoulder, variant: decorHash(index) % VARIANTS, big: this.isBig(index) });
      if (template.children.length > 0) chunk.add(template.clone());
    });
  }

  protected template(plot: Plot): Group {
    const key = this.keyOf(plot);
    return getOrMake(this.templates, key, () => this.build(plot, key));
  }

  /** One sample of every material, for compiling their shaders ahead. */
  warm(): Group {
    const samples = new Map<unknown, Object3D>();
    for (const material of Object.values<Material>(this.mats))
      samples.set(material, new Mesh(this.sampleShape, material));
    for (const object of [...drawablesOf(this.fx), ...drawablesOf(this.extra)]) {
      samples.set(object.material, Object.assign(object.clone(false), { visible: true }));
    }
    return new Group().add(...samples.values());
  }

  dispose(): void {
    this.gone = true;
    const owned = new Set<{ dispose(): void }>([
      ...Object.values<Material>(this.mats),
      ...Object.values<BufferGeometry>(this.geo),
      ...this.textures,
      this.sampleShape,
    ]);
    for (const root of [this.fx, this.extra, ...this.templates.values()]) {
      root.removeFromParent();
      for (const { geometry, material } of drawablesOf(root))
        for (const used of [geometry, material].flat()) owned.add(used);
    }
    for (const resource of owned) resource.dispose();
    this.templates.clear();
  }
}
