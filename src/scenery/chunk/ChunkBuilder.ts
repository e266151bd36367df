/**
 * Collects the pieces of one stretch of world and merges them into one mesh per material, detail tier and layer.
 * Road and scenery code never makes meshes: it says what, in which material, where, and how turned.
 *
 *     b.box([0.5, 0.8, 48], kit.concrete, [x, 0.4, -24], { faces: FACES_X_TOP });
 *     b.atTier(TIER.near, () => b.add(crown, kit.leaf, [x, 3.5, z], { yaw, scale: 1.75 }));
 *
 * Metres; x across the road, y up, z from 0 at the start of the chunk to −48 at its end.
 */
import { AdditiveBlending, type BufferGeometry, Group, type Material, Mesh } from 'three';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { type AmbienteCategory, ambienteKeep } from '../ambiente';
import { b3Layer } from './b3Layer';
import { type MergeJob, type Piece, startMerge } from './mergeJob';
import { freeGeometry, shareGeometry } from './sharedGeometry';
import { type BoxOptions, boxPart, type Shape } from './sizedBox';
import { sliceForBend } from './sliceGeometry';

/** When a piece is drawn, by the distance of its chunk. A coarse twin goes in the tier that completes the fine one. */
export const TIER = {
  always: 0,
  /** Within the near distance. */
  near: 1,
  /** Within the mid distance. */
  mid: 2,
  /** Beyond the mid distance: completes `mid`. */
  far: 3,
  /** Between the near and the mid distance: with `near` and `far` it makes three steps. */
  between: 4,
  /** Beyond the near distance: completes `near`. */
  notNear: 5,
} as const;
export type Tier = (typeof TIER)[keyof typeof TIER];
const TIERS = Object.values(TIER);

/** Slice length that follows the tightest curve of the road, in metres. */
export const DEFAULT_SLICE = 4;

export type Point = readonly [x: number, y: number, z: number];
export type Size = readonly [width: number, height: number, depth: number];

/** How a piece is turned (radians, about y, x and z; composed as pitch · yaw · roll) and uniformly scaled. */
export interface Pose {
  yaw?: number;
  pitch?: number;
  roll?: number;
  scale?: number;
}

/** The two halves of a split template: the road, and the scenery beside it. */
export type TemplateHalf = 'pista' | 'cenario';

export interface ChunkBuilderOptions {
  /** Long pieces get vertices every so many metres, so that the world bend can curve them. */
  zStep?: number;
  /** Pieces shorter than this are never sliced. */
  minSlice?: number;
  /** Keep one copy of geometry that other templates have too. */
  share?: boolean;
  /** Keep only the road, or only what is added inside an ambience or decoration scope. */
  filter?: TemplateHalf;
  /** File pieces in the left or right side layer by their x, so that they can follow the shoulder. */
  autoSide?: boolean;
  /** Shifts which groups a thinned category drops, so that neighbouring chunks differ. */
  ambSalt?: number;
}

/** Work that can be spread over frames. */
export interface Bake {
  /** Works until done (true) or until `performance.now()` passes the deadline (false). */
  step(deadline: number): boolean;
  /** Finishes at once. */
  build(): Group;
  /** Gives up an unfinished bake and releases what it has made so far. */
  cancel(): void;
  readonly result: Group;
}

/** The pieces that become one mesh. */
interface Batch {
  material: Material;
  tier: Tier;
  layer: string;
  pieces: Piece[];
}

type Layer = Map<Material, Batch>[];

const UPRIGHT: Pose = {};

export class ChunkBuilder implements Bake {
  readonly result = new Group();
  /** Recording put off until `step`, so that it too is spread over frames. */
  readonly pending: (() => void)[] = [];
  /** The tier that new pieces are filed under. */
  tier: Tier = TIER.always;

  private zStep: number;
  private layerCode = '';
  private readonly layers = new Map<string, Layer>();

  private decoDepth = 0;
  private readonly scopes: { category: AmbienteCategory; kept: boolean }[] = [];
  private droppedScopes = 0;
  private readonly groupsSeen = new Map<AmbienteCategory, number>();

  private queue: Batch[] | null = null;
  private job: MergeJob | null = null;

  constructor(private readonly options: ChunkBuilderOptions = {}) {
    this.zStep = options.zStep ?? DEFAULT_SLICE;
    this.layerNamed('');
  }

  /** Places a shape with its origin at a point. The shape is only read, so shared geometry is welcome. */
  add(shape: Shape, material: Material, at: Point, pose: Pose = UPRIGHT): void {
    if (!this.keepsPieces()) return;
    const [x, y, z] = at;
    const { yaw = 0, pitch = 0, roll = 0, scale = 1 } = pose;
    const followsBend = this.zStep < CHUNK_LENGTH && pitch === 0 && roll === 0;
    const sliced = followsBend ? sliceForBend(shape, yaw, scale, this.zStep, this.options.minSlice ?? 0) : shape;
    this.batchFor(material, x).pieces.push({ shape: sliced, x, y, z, yaw, pitch, roll, scale });
  }

  /** Places a box by its centre. */
  box(size: Size, material: Material, centre: Point, options?: BoxOptions & Pose): void {
    this.add(boxPart(size[0], size[1], size[2], options), material, centre, options);
  }

  /** Files what `draw` adds under a tier, then returns to the tier in force before. */
  atTier(tier: Tier, draw: () => void): void {
    const outer = this.tier;
    this.tier = tier;
    draw();
    this.tier = outer;
  }

  /** Opens or closes a scope of scenery that belongs to no category and is never thinned, such as a lamp post. */
  deco(entering: boolean): void {
    this.decoDepth += entering ? 1 : -1;
  }

  /** Opens one group of a scenery category, which the player's settings may drop whole. See `withAmbiente`. */
  ambPush(category: AmbienteCategory): void {
    let kept = true;
    if (!this.scopes.some((scope) => scope.category === category)) {
      const seen = this.groupsSeen.get(category) ?? 0;
      this.groupsSeen.set(category, seen + 1);
      kept = ambienteKeep(category, seen + (this.options.ambSalt ?? 0));
    }
    this.scopes.push({ category, kept });
    if (!kept) this.droppedScopes++;
  }

  ambPop(): void {
    if (this.scopes.pop()?.kept === false) this.droppedScopes--;
  }

  /** Overrides the slice length; 0 restores the builder's own. */
  sliceStep(metres = 0): void {
    this.zStep = metres || (this.options.zStep ?? DEFAULT_SLICE);
  }

  /** Switches to a layer that is moved as a whole when its chunk is placed; '' is the fixed one. */
  layer(code: string): void {
    this.layerCode = code;
    this.layerNamed(code);
  }

  /** Pieces added after the first merge began are not baked. */
  step(deadline: number): boolean {
    while (this.pending.length > 0) {
      this.pending.shift()?.();
      if (performance.now() > deadline) return false;
    }
    this.queue ??= [...this.layers.values()].flat().flatMap((batches) => [...batches.values()]);
    while (this.queue.length > 0) {
      const batch = this.queue[0];
      this.job ??= startMerge(batch.pieces);
      if (!this.job.write(deadline)) return false;
      this.addMesh(this.job.finish(), batch);
      this.job = null;
      this.queue.shift();
      if (performance.now() > deadline) break;
    }
    return this.queue.length === 0;
  }

  build(): Group {
    this.step(Number.POSITIVE_INFINITY);
    return this.result;
  }

  cancel(): void {
    freeGeometry(this.result);
  }

  private keepsPieces(): boolean {
    if (this.droppedScopes > 0) return false;
    const half: TemplateHalf = this.scopes.length > 0 || this.decoDepth > 0 ? 'cenario' : 'pista';
    return (this.options.filter ?? half) === half;
  }

  private layerNamed(code: string): Layer {
    let layer = this.layers.get(code);
    if (!layer) {
      layer = TIERS.map(() => new Map());
      this.layers.set(code, layer);
    }
    return layer;
  }

  private batchFor(material: Material, x: number): Batch {
    const layer = this.layerCode || (this.options.autoSide ? b3Layer(x < 0 ? -1 : 1, 'r') : '');
    const batches = this.layerNamed(layer)[this.tier];
    let batch = batches.get(material);
    if (!batch) {
      batch = { material, tier: this.tier, layer, pieces: [] };
      batches.set(material, batch);
    }
    return batch;
  }

  private addMesh(geometry: BufferGeometry | null, { material, tier, layer }: Batch): void {
    if (!geometry) {
      console.warn('[mundo] peças do material não se juntaram', material.name || material.type);
      return;
    }
    const mesh = new Mesh(this.options.share ? shareGeometry(geometry) : geometry, material);
    if (tier !== TIER.always) mesh.userData.lod = tier;
    if (layer) mesh.userData.layer = layer;
    // The bend moves vertices in the shader, so the bounds known here say nothing about where the mesh is seen.
    mesh.frustumCulled = false;
    mesh.matrixAutoUpdate = false;
    if (material.blending === AdditiveBlending) mesh.renderOrder = 1;
    this.result.add(mesh);
  }
}
