/**
 * Bakes a built car into one vertex-coloured mesh of a few thousand triangles and a list of glowing ones, for stages
 * that draw it with a shader of their own.
 */
import { Box3, Matrix4, Mesh, type Object3D, Vector3 } from 'three';
import { sleep } from '@/base/frames';
import type { BuiltCar } from '@/cars/build/builtCar';
import { loadSimplifier, simplifyToBudget } from '@/cars/geometry/meshSimplifier';
import { type BakedSurfaces, bakeMesh, emptySurfaces, type Surfaces } from './bakedSurfaces';

const BAKE = { triangles: 4000, sliceMs: 8, weldsPerPause: 2048, lampsApartM: 0.2 } as const;
/** Vertices that agree when multiplied by these and rounded become one. */
const WELD = { pos: 500, nor: 12, col: 60, pmat: 20 } as const;
const LISTS = ['pos', 'nor', 'col', 'pmat'] as const;
/** Colour, then normal. The errors are shares of the car's size, tried until the count is near enough. */
const SIMPLIFY = { weights: [1, 1, 1, 0.4, 0.4, 0.4], errors: [0.006, 0.012, 0.02], overBudget: 1.15 };

/** The car is centred, stands on y = 0 and faces +x. Colours are linear; `pmat` is roughness, metalness and class. */
export interface LiteBake {
  pos: Float32Array;
  nor: Float32Array;
  col: Float32Array;
  pmat: Float32Array;
  idx: Uint32Array;
  glowPos: Float32Array;
  glowCol: Float32Array;
  glowIdx: Uint32Array;
  length: number;
}

let lastBake: { car: BuiltCar; key: string; bake: LiteBake } | null = null;

/** Answers a function to await between pieces of work; it pauses only when the slice is used up. */
function slicer(): () => Promise<void> {
  let startedAt = performance.now();
  return async () => {
    if (performance.now() - startedAt < BAKE.sliceMs) return;
    await sleep(0);
    startedAt = performance.now();
  };
}

/** All taken at one moment: the car may move while it is being baked. */
function placedMeshes({ group, glow, reflection, laser }: BuiltCar): Map<Mesh, Matrix4> {
  group.updateMatrixWorld(true);
  const toCar = group.matrixWorld.clone().invert();
  const lights = new Set<Object3D | undefined>([glow, reflection, laser]);
  const placed = new Map<Mesh, Matrix4>();
  group.traverseVisible((node) => {
    if (node instanceof Mesh && !lights.has(node)) placed.set(node, toCar.clone().multiply(node.matrixWorld));
  });
  return placed;
}

/** The sign of the z that the nose points to. */
function facing({ headLights, tailLights }: BuiltCar, placed: ReadonlyMap<Mesh, Matrix4>): number {
  const [head, tail] = [headLights, tailLights].map((lamps) => {
    const box = new Box3();
    for (const lamp of lamps) {
      const own = new Box3().setFromArray(lamp.geometry.attributes.position.array);
      box.union(own.applyMatrix4(placed.get(lamp) ?? lamp.matrix));
    }
    return box.isEmpty() ? Number.NaN : box.getCenter(new Vector3()).z;
  });
  return head - tail > BAKE.lampsApartM ? 1 : -1;
}

const triple = (list: readonly number[], vertex: number) => list.slice(3 * vertex, 3 * vertex + 3);

async function weld(loose: Surfaces, pause: () => Promise<void>): Promise<Surfaces> {
  const welded = emptySurfaces();
  const firstOfKey = new Map<string, number>();
  const moved: number[] = [];
  for (let vertex = 0; vertex < loose.pos.length / 3; vertex++) {
    if (vertex % BAKE.weldsPerPause === 0) await pause();
    const key = LISTS.map((list) => triple(loose[list], vertex).map((value) => Math.round(value * WELD[list]))).join();
    const known = firstOfKey.get(key);
    moved.push(known ?? firstOfKey.size);
    if (known !== undefined) continue;
    firstOfKey.set(key, firstOfKey.size);
    for (const list of LISTS) welded[list].push(...triple(loose[list], vertex));
  }
  return { ...welded, idx: loose.idx.map((vertex) => moved[vertex]) };
}

/** Whatever goes wrong, the welded mesh is good enough. */
async function thinnedOut({ pos, nor, col, idx }: Surfaces, budget: number): Promise<Uint32Array> {
  const indices = Uint32Array.from(idx);
  if (idx.length / 3 <= budget) return indices;
  await loadSimplifier();
  const attributes = Float32Array.from({ length: 2 * pos.length }, (_, i) => {
    return (i % 6 < 3 ? col : nor)[3 * Math.floor(i / 6) + (i % 3)];
  });
  const mesh = { indices, positions: Float32Array.from(pos), attributes, weights: SIMPLIFY.weights };
  let thinned: Uint32Array = indices;
  try {
    for (const error of SIMPLIFY.errors) {
      thinned = simplifyToBudget(mesh, budget, error) ?? indices;
      if (thinned.length / 3 <= SIMPLIFY.overBudget * budget) break;
    }
    return thinned;
  } catch {
    return indices;
  }
}

function transformed(list: readonly number[], matrix: Matrix4): Float32Array {
  const result = new Float32Array(list.length);
  const point = new Vector3();
  for (let at = 0; at < list.length; at += 3) point.fromArray(list, at).applyMatrix4(matrix).toArray(result, at);
  return result;
}

function posed({ main, glow }: BakedSurfaces, idx: Uint32Array, noseSign: number): LiteBake {
  const box = new Box3();
  const point = new Vector3();
  for (const vertex of idx) box.expandByPoint(point.fromArray(main.pos, 3 * vertex));
  const foot = box.getCenter(point).setY(box.min.y);
  const turn = new Matrix4().makeRotationY((noseSign * Math.PI) / 2);
  const place = turn.clone().multiply(new Matrix4().makeTranslation(foot.negate()));
  return {
    pos: transformed(main.pos, place),
    nor: transformed(main.nor, turn),
    col: Float32Array.from(main.col),
    pmat: Float32Array.from(main.pmat),
    idx,
    glowPos: transformed(glow.pos, place),
    glowCol: Float32Array.from(glow.col),
    glowIdx: Uint32Array.from(glow.idx),
    length: box.max.z - box.min.z,
  };
}

/** Works in slices. Null when nothing of the car is solid and visible. The last result is kept for its car and key. */
export async function liteCar(car: BuiltCar, key: string, budget: number = BAKE.triangles): Promise<LiteBake | null> {
  if (lastBake?.car === car && lastBake.key === key) return lastBake.bake;
  const pause = slicer();
  const placed = placedMeshes(car);
  const baked = { main: emptySurfaces(), glow: emptySurfaces() };
  for (const [mesh, transform] of placed) {
    await pause();
    bakeMesh(baked, mesh, transform);
  }
  if (baked.main.idx.length === 0) return null;
  const main = await weld(baked.main, pause);
  const bake = posed({ ...baked, main }, await thinnedOut(main, budget), facing(car, placed));
  lastBake = { car, key, bake };
  return bake;
}
