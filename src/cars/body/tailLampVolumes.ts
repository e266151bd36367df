/** Lifts the flat tail lamps out of the shell into a lamp with a rounded edge, under one clear cover. */
import { BufferGeometry, Float32BufferAttribute, Line3, Triangle, Vector3 } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { smoothstep } from '@/base/maths';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import { simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { carEnd } from './regions/carEnds';
import { lampField, unionField } from './regions/surfaceFields';

export const TAIL_LAMP_KEYS: readonly string[] = ['tailHousing', 'tailLens', 'tailDim', 'tail'];

const LAMP = {
  /** The housing ends this far outside the drawn lamps; an edge within `borderSlackM` of that is the border. */
  housingM: 0.009,
  borderSlackM: 0.0025,
  pushM: 0.02,
  coverM: 0.005,
  /** Between these distances from the border the lamp rises to its full height. */
  riseFromM: 0.0008,
  riseToM: 0.013,
  edgeBend: 1.4,
  /** A triangle that the push turns further than this cosine has folded. */
  foldedBelow: 0.3,
  patchRadiusM: 0.03,
  normalCellM: 0.06,
  weldsPerM: 20000,
  workPerStep: 600,
} as const;
const COVER_SIMPLIFY = { maxErr: 0.0005, normalW: 0.5 } as const;

export interface LampPiece {
  /** A lamp panel's key, or `cover`. */
  key: string;
  geo: BufferGeometry;
  /** A flat patch left on the body, under a spot where the raised lamp may gape. */
  under: boolean;
}

/** One position of the cluster, shared by every panel that touches it. */
interface Joint {
  id: number;
  point: Vector3;
  normal: Vector3;
  /** How far inside the housing's outline it is drawn. */
  inset: number;
  /** 0 on the border, 1 where the lamp stands at its full height. */
  rise: number;
  /** The normal of the raised lamp, rolled over towards the border. */
  shading: Vector3;
}

type Facet = readonly [Joint, Joint, Joint];

/** Things in space, filed so that whatever lies within `reach` of a point is in that point's own cell. */
class Neighbourhood<Item> {
  private readonly cells = new Map<number, Item[]>();

  constructor(private readonly reach: number) {}

  add(item: Item, a: Vector3, b = a): void {
    const [low, high] = [a.clone().min(b).subScalar(this.reach), a.clone().max(b).addScalar(this.reach)];
    for (let i = this.slot(low.x); i <= this.slot(high.x); i++) {
      for (let j = this.slot(low.y); j <= this.slot(high.y); j++) {
        getOrMake(this.cells, 1024 * i + j, () => []).push(item);
      }
    }
  }

  round({ x, y }: Vector3): readonly Item[] {
    return this.cells.get(1024 * this.slot(x) + this.slot(y)) ?? [];
  }

  private slot(metres: number): number {
    return Math.floor(metres / this.reach);
  }
}

function weldKey({ x, y, z }: Vector3): number {
  const { weldsPerM } = LAMP;
  return (Math.round(z * weldsPerM) * 2 ** 16 + Math.round(y * weldsPerM)) * 2 ** 16 + Math.round(x * weldsPerM);
}

/** Joins the panel's corners to those of the panels welded before it. */
function* weldPanel(geometry: BufferGeometry, joints: Map<number, Joint>): Generator<void, Facet[]> {
  const { position, normal } = geometry.attributes;
  const own: Joint[] = [];
  for (let vertex = 0; vertex < position.count; vertex++) {
    const point = new Vector3().fromBufferAttribute(position, vertex);
    const key = weldKey(point);
    const joint = joints.get(key) ?? {
      id: joints.size,
      point,
      normal: new Vector3(),
      inset: 0,
      rise: 0,
      shading: new Vector3(),
    };
    joints.set(key, joint);
    joint.normal.add(new Vector3().fromBufferAttribute(normal, vertex));
    if (own.push(joint) % LAMP.workPerStep === 0) yield;
  }
  const corners = geometry.index ? Array.from(geometry.index.array, (vertex) => own[vertex]) : own;
  return Array.from({ length: corners.length / 3 }, (_, k) => [corners[3 * k], corners[3 * k + 1], corners[3 * k + 2]]);
}

/** Visits the corners of the grid cell that a point lies in, each with the point's share in it. */
function forCellCorners({ x, y, z }: Vector3, visit: (corner: number, share: number) => void): void {
  const [u, v, w] = [x / LAMP.normalCellM, y / LAMP.normalCellM, z / LAMP.normalCellM];
  for (let bits = 0; bits < 8; bits++) {
    const [i, j, k] = [Math.floor(u) + (bits & 1), Math.floor(v) + ((bits >> 1) & 1), Math.floor(w) + (bits >> 2)];
    visit((i * 256 + j) * 256 + k, (1 - Math.abs(u - i)) * (1 - Math.abs(v - j)) * (1 - Math.abs(w - k)));
  }
}

/**
 * Gives every joint the way that the lamp faces round it. Pushed along their own normals, the little walls of a sunk
 * lens would fly apart and leave the lamp ragged.
 */
function* blendNormals(facets: readonly Facet[], joints: Iterable<Joint>): Generator<void, void> {
  const field = new Map<number, Vector3>();
  const [area, edge] = [new Vector3(), new Vector3()];
  for (const [count, [a, b, c]] of facets.entries()) {
    area.subVectors(b.point, a.point).cross(edge.subVectors(c.point, a.point));
    forCellCorners(edge.addVectors(a.point, b.point).add(c.point).divideScalar(3), (corner, share) => {
      field.set(corner, (field.get(corner) ?? new Vector3()).addScaledVector(area, share));
    });
    if (count % LAMP.workPerStep === 0) yield;
  }
  for (const { id, point, normal } of joints) {
    area.set(0, 0, 0);
    forCellCorners(point, (corner, share) => area.addScaledVector(field.get(corner) ?? edge.set(0, 0, 0), share));
    if (area.lengthSq() > 0) normal.copy(area).normalize();
    if (id % LAMP.workPerStep === 0) yield;
  }
}

function* openEdges(facets: readonly Facet[]): Generator<void, [Joint, Joint][]> {
  const edges = new Map<number, [Joint, Joint]>();
  for (const [count, facet] of facets.entries()) {
    facet.forEach((from, k) => {
      const to = facet[(k + 1) % 3];
      const key = Math.min(from.id, to.id) * 2 ** 15 + Math.max(from.id, to.id);
      if (from !== to && !edges.delete(key)) edges.set(key, [from, to]);
    });
    if (count % LAMP.workPerStep === 0) yield;
  }
  return [...edges.values()];
}

function* shapeJoints(joints: Iterable<Joint>, border: Neighbourhood<Line3>): Generator<void, void> {
  const [nearest, candidate] = [new Vector3(), new Vector3()];
  for (const joint of joints) {
    let distance: number = LAMP.riseToM;
    for (const edge of border.round(joint.point)) {
      const away = edge.closestPointToPoint(joint.point, true, candidate).distanceTo(joint.point);
      if (away >= distance) continue;
      distance = away;
      nearest.copy(candidate);
    }
    // The inset also holds down the bumper's reflectors, and a border that was cut too coarsely to be recognised.
    joint.rise = smoothstep(LAMP.riseFromM, LAMP.riseToM, Math.min(distance, joint.inset + LAMP.borderSlackM / 2));
    joint.shading.copy(joint.normal);
    if (distance < LAMP.riseToM && distance > 1e-5) {
      joint.shading
        .addScaledVector(nearest.sub(joint.point), (LAMP.edgeBend * (1 - joint.rise)) / distance)
        .normalize();
    }
    if (joint.id % LAMP.workPerStep === 0) yield;
  }
}

function raised({ point, normal, rise }: Joint, height: number): Vector3 {
  return point.clone().addScaledVector(normal, height * rise);
}

function folds([a, b, c]: Facet): boolean {
  if (a.rise === b.rise && b.rise === c.rise) return false;
  const flat = Triangle.getNormal(a.point, b.point, c.point, new Vector3());
  const [ra, rb, rc] = [a, b, c].map((joint) => raised(joint, LAMP.pushM));
  return flat.lengthSq() > 0 && flat.dot(Triangle.getNormal(ra, rb, rc, new Vector3())) < LAMP.foldedBelow;
}

function* geometryOf(facets: readonly Facet[], height: number): Generator<void, BufferGeometry | null> {
  if (facets.length === 0) return null;
  const numbers = new Map<Joint, number>();
  const index: number[] = [];
  for (const facet of facets) {
    for (const joint of facet) index.push(numbers.get(joint) ?? numbers.set(joint, numbers.size).size - 1);
  }
  yield;
  const [positions, normals] = [new Float32Array(3 * numbers.size), new Float32Array(3 * numbers.size)];
  for (const [joint, vertex] of numbers) {
    raised(joint, height).toArray(positions, 3 * vertex);
    (height > 0 ? joint.shading : joint.normal).toArray(normals, 3 * vertex);
  }
  const geometry = new BufferGeometry()
    .setIndex(index)
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3));
  yield;
  return yield* compactGeometry(geometry);
}

function* jointsNear(gaping: ReadonlySet<Joint>, joints: Iterable<Joint>): Generator<void, Set<Joint>> {
  const gaps = new Neighbourhood<Vector3>(LAMP.patchRadiusM);
  for (const { point } of gaping) gaps.add(point, point);
  yield;
  const near = new Set<Joint>();
  for (const joint of joints) {
    const { id, point } = joint;
    if (gaps.round(point).some((gap) => gap.distanceToSquared(point) < LAMP.patchRadiusM ** 2)) near.add(joint);
    if (id % LAMP.workPerStep === 0) yield;
  }
  return near;
}

function* measureInsets(joints: Iterable<Joint>, spec: CarSpec, rearZ: number): Generator<void, void> {
  const lamps = carEnd(spec, rearZ, 1).limit(unionField(spec.tail.map((lamp) => (point) => lampField(lamp, point))));
  for (const joint of joints) {
    const { point, normal } = joint;
    normal.normalize();
    joint.inset =
      lamps({ x: point.x, y: point.y, z: point.z, nx: normal.x, ny: normal.y, nz: normal.z }) + LAMP.housingM;
    if (joint.id % LAMP.workPerStep === 0) yield;
  }
}

/** The raised panels, their patches, and one cover over them all. */
function* raisedPieces(panels: ReadonlyMap<string, Facet[]>, nearGap: ReadonlySet<Joint>) {
  const lifts = (facet: Facet) => facet.some(({ rise }) => rise > 0);
  const pieces: LampPiece[] = [];
  for (const [key, facets] of panels) {
    const lamp = yield* geometryOf(facets, LAMP.pushM);
    if (lamp) pieces.push({ key, geo: lamp, under: false });
    const patch = yield* geometryOf(
      facets.filter((facet) => lifts(facet) && facet.some((joint) => nearGap.has(joint))),
      0,
    );
    if (patch) pieces.push({ key, geo: patch, under: true });
  }
  const cover = yield* geometryOf([...panels.values()].flat().filter(lifts), LAMP.pushM + LAMP.coverM);
  yield;
  if (cover) pieces.push({ key: 'cover', geo: simplifyGeometry(cover, COVER_SIMPLIFY), under: false });
  return pieces;
}

/** The pieces that replace the flat tail-lamp panels; none when the cluster has no border to stand on. */
export function* buildTailLampVolumes(
  spec: CarSpec,
  rearZ: number,
  parts: ReadonlyMap<string, BufferGeometry>,
): Generator<void, LampPiece[]> {
  const joints = new Map<number, Joint>();
  const panels = new Map<string, Facet[]>();
  for (const [key, geometry] of parts)
    if (TAIL_LAMP_KEYS.includes(key)) panels.set(key, yield* weldPanel(geometry, joints));
  yield* measureInsets(joints.values(), spec, rearZ);

  const cluster = [...panels.values()].flat();
  yield* blendNormals(cluster, joints.values());
  const edges = yield* openEdges(cluster);
  const isBorder = (edge: readonly Joint[]) => edge.every(({ inset }) => Math.abs(inset) < LAMP.borderSlackM);
  if (!edges.some(isBorder)) return [];
  const border = new Neighbourhood<Line3>(LAMP.riseToM);
  for (const [from, to] of edges.filter(isBorder)) border.add(new Line3(from.point, to.point), from.point, to.point);
  yield* shapeJoints(joints.values(), border);

  yield;
  const gaping = new Set([...edges.filter((edge) => !isBorder(edge)), ...cluster.filter(folds)].flat());
  yield;
  return yield* raisedPieces(panels, yield* jointsNear(gaping, joints.values()));
}
