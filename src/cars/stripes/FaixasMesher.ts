/** Lays coloured grids on the body, a few millimetres above it, and gathers all of a car's into one geometry. */
import { BufferGeometry, type Color, Float32BufferAttribute, Vector3 } from 'three';
import { gridTriangles } from '@/cars/decals/gridTriangles';
import type { Point } from './Polyline';
import type { PaintingSurface } from './paintingSurfaces';

/** One colour at one height on one surface: what every shape is drawn with. */
export interface Coat {
  mesher: FaixasMesher;
  surface: PaintingSurface;
  /** Metres above the body. */
  depth: number;
  colour: Color | ((point: Point) => Color);
  /** Shows the banner's lettering, which the colour tints. */
  lettered?: boolean;
}

/** Answers a place on the surface for shares from 0 to 1 along and across a grid. */
export type Shape = (along: number, across: number) => Point;

const DEPTH_KEYS_PER_M = 100_000;
const NORMAL = { noneBelowSq: 1e-14, leastAgreement: 0.35 } as const;
const NOWHERE = new Vector3();

/** From the neighbours in the grid; leant back towards the surface's own where the body turns steeply away. */
function normalAt(points: readonly (Vector3 | null)[], index: number, columns: number, nominal: Vector3): Vector3 {
  const here = points[index] ?? NOWHERE;
  const column = index % columns;
  const beside = (step: number, inGrid = true) => (inGrid && points[index + step]) || here;
  const along = new Vector3().subVectors(beside(1, column < columns - 1), beside(-1, column > 0));
  const normal = along.cross(new Vector3().subVectors(beside(columns), beside(-columns)));
  if (normal.lengthSq() < NORMAL.noneBelowSq) return normal.copy(nominal);
  normal.normalize();
  if (normal.dot(nominal) < 0) normal.negate();
  return normal.dot(nominal) < NORMAL.leastAgreement ? normal.add(nominal).normalize() : normal;
}

export class FaixasMesher {
  private readonly pos: number[] = [];
  private readonly col: number[] = [];
  private readonly uv: number[] = [];
  /** Corners of the plain triangles in drawing order, and of the lettered ones. */
  private readonly idx: number[] = [];
  private readonly tidx: number[] = [];
  /** The open layer's triangles by depth. Nothing writes depth, so what is drawn later covers what was drawn before. */
  private readonly bucket = new Map<number, number[]>();

  /** `coarseness`, from 1 to 2, lengthens every step of a grid. */
  constructor(readonly coarseness: number) {}

  get lettered(): boolean {
    return this.tidx.length > 0;
  }

  layerEnd(): void {
    for (const [, corners] of [...this.bucket].sort(([a], [b]) => a - b)) {
      for (const corner of corners) this.idx.push(corner);
    }
    this.bucket.clear();
  }

  /** A shape that runs off the surface simply loses the cells there. */
  patch({ surface, depth, colour, lettered }: Coat, nu: number, nv: number, shape: Shape): void {
    const shares = Array.from({ length: (nu + 1) * (nv + 1) }, (_, index): Point => {
      return [(index % (nu + 1)) / nu, Math.floor(index / (nu + 1)) / nv];
    });
    const places = shares.map(([along, across]) => shape(along, across));
    const colours = places.map((place) => (typeof colour === 'function' ? colour(place) : colour));
    const onSkin = places.map(([u, v]) => surface.at(u, v));
    const lifted = onSkin.map((point, index) => {
      return (
        point &&
        normalAt(onSkin, index, nu + 1, surface.normal)
          .multiplyScalar(depth)
          .add(point)
      );
    });

    gridTriangles(lettered ? this.tidx : this.listFor(depth), this.pos.length / 3, lifted, nu + 1, surface.normal);
    lifted.forEach((point, index) => {
      (point ?? NOWHERE).toArray(this.pos, this.pos.length);
      colours[index].toArray(this.col, this.col.length);
      this.uv.push(...shares[index]);
    });
  }

  /** The plain triangles are drawn with the first material, the lettered ones with the second. */
  toGeometry(): BufferGeometry {
    const geometry = new BufferGeometry()
      .setAttribute('position', new Float32BufferAttribute(this.pos, 3))
      .setAttribute('color', new Float32BufferAttribute(this.col, 3))
      .setIndex(this.idx.concat(this.tidx));
    geometry.addGroup(0, this.idx.length, 0);
    if (this.lettered) {
      geometry.setAttribute('uv', new Float32BufferAttribute(this.uv, 2));
      geometry.addGroup(this.idx.length, this.tidx.length, 1);
    }
    geometry.computeVertexNormals();
    geometry.computeBoundingSphere();
    return geometry;
  }

  private listFor(depth: number): number[] {
    const key = Math.round(depth * DEPTH_KEYS_PER_M);
    const corners = this.bucket.get(key) ?? [];
    this.bucket.set(key, corners);
    return corners;
  }
}
