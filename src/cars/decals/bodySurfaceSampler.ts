/**
 * Answers where the painted skin of a finished car lies, kits and flares included, for what is laid on top of it.
 * Its triangles and grids are made on the first question and dropped soon after the last.
 */
import { BufferAttribute, BufferGeometry, InstancedMesh, type Material, Mesh, type Object3D, Vector3 } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { elementCount } from '@/cars/geometry/vertexBuffers';

const SAMPLER = { keptMs: 6000, verticesPerStep: 6000 } as const;
/** Where the rays start. */
const OUTSIDE_M = { side: 6, top: 6, back: 8 } as const;
const BLEND_M = { up: 0.06, down: 0.03 } as const;
/** What is laid on the body must not find itself. */
const NEVER_SAMPLED: ReadonlySet<string> = new Set(['decals', 'faixas', 'laser', 'gapcam']);

export type SampledAxis = 'x' | 'y' | 'z';
type MaterialFilter = (material: Material) => boolean;

function* buildSoup(root: Object3D, accepts: MaterialFilter): Generator<void, BufferGeometry> {
  root.updateWorldMatrix(true, true);
  const toRoot = root.matrixWorld.clone().invert();
  const isSkin = (material: Material) => material.visible && !material.transparent && accepts(material);
  const meshes: Mesh[] = [];
  for (const child of root.children) {
    child.traverseVisible((node) => {
      const plain = node instanceof Mesh && !(node instanceof InstancedMesh) && !NEVER_SAMPLED.has(node.name);
      if (plain && [node.material].flat().some(isSkin)) meshes.push(node);
    });
  }
  // Taken before the first pause: the car may drive on between steps.
  const sources = meshes.map(({ geometry, matrixWorld }) => ({
    geometry,
    place: toRoot.clone().multiply(matrixWorld),
  }));
  const corners = new Float32Array(3 * sources.reduce((count, { geometry }) => count + elementCount(geometry), 0));
  const corner = new Vector3();
  let written = 0;
  for (const { geometry, place } of sources) {
    for (let at = 0; at < elementCount(geometry); at++) {
      if (at % SAMPLER.verticesPerStep === 0) yield;
      corner.fromBufferAttribute(geometry.attributes.position, geometry.index?.getX(at) ?? at).applyMatrix4(place);
      corner.toArray(corners, 3 * written++);
    }
  }
  return new BufferGeometry().setAttribute('position', new BufferAttribute(corners, 3));
}

/** Every answer is in the root's frame, and null where the ray finds no skin. */
export class BodySurfaceSampler {
  private soup: BufferGeometry | null = null;
  private readonly grids = new Map<SampledAxis, SurfaceProbeGrid>();
  private releaseTimer: ReturnType<typeof setTimeout> | null = null;
  private askedAt = 0;

  constructor(
    private readonly root: Object3D,
    private readonly accepts: MaterialFilter,
  ) {}

  side(sign: number, y: number, z: number): number | null {
    return this.grid('x').hit(z, y, OUTSIDE_M.side * sign, -sign);
  }

  top(x: number, z: number): number | null {
    return this.grid('y').hit(x, z, OUTSIDE_M.top, -1);
  }

  back(x: number, y: number): number | null {
    return this.grid('z').hit(x, y, OUTSIDE_M.back, -1);
  }

  /** Does ahead, in steps, what the first question along each axis would do at once. */
  *warm(axes: Iterable<SampledAxis>): Generator<void, void> {
    for (const axis of axes) if (!this.grids.has(axis)) yield* this.buildGrid(axis);
    this.keepAlive();
  }

  private grid(axis: SampledAxis): SurfaceProbeGrid {
    this.keepAlive();
    return this.grids.get(axis) ?? runSync(this.buildGrid(axis));
  }

  private *buildGrid(axis: SampledAxis): Generator<void, SurfaceProbeGrid> {
    this.keepAlive();
    const built = this.soup ?? (yield* buildSoup(this.root, this.accepts));
    this.soup ??= built;
    const { soup } = this;
    const grid = yield* SurfaceProbeGrid.build(soup, axis);
    if (this.soup === soup && !this.grids.has(axis)) this.grids.set(axis, grid);
    this.keepAlive();
    return grid;
  }

  /** One stripe asks thousands of questions: too many for a timer each. */
  private keepAlive(): void {
    this.askedAt = performance.now();
    this.releaseTimer ??= setTimeout(this.releaseIfIdle, SAMPLER.keptMs);
  }

  private readonly releaseIfIdle = (): void => {
    const leftMs = this.askedAt + SAMPLER.keptMs - performance.now();
    this.releaseTimer = leftMs > 0 ? setTimeout(this.releaseIfIdle, leftMs) : null;
    if (leftMs > 0) return;
    this.soup = null;
    this.grids.clear();
  };
}

export function bodySurfaceSampler(root: Object3D, accepts: MaterialFilter = () => true): BodySurfaceSampler {
  return new BodySurfaceSampler(root, accepts);
}

/**
 * The sampled surface where it lies close to the shell's, `up` outside it or `down` inside along `sign`. Anything
 * further off is another object, such as a wing or a mirror.
 */
export function blendSurface(
  shell: number | null,
  sampled: number | null,
  sign: number,
  up: number = BLEND_M.up,
  down: number = BLEND_M.down,
): number | null {
  if (shell === null || sampled === null) return shell ?? sampled;
  const outside = (sampled - shell) * sign;
  return outside >= -down && outside <= up ? sampled : shell;
}
