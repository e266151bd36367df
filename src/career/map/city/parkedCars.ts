/** The cars at the map's kerbs: the traffic's models, flattened into three meshes for each kind and drawn as instances. */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import { inst } from '@/career/map/meshes/mapObjects';
import { PieceBuilder } from '@/career/map/meshes/meshBuilders';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { makeTrafficCar, type TrafficModelKind } from '@/cars/traffic/trafficCars';
import type { CarreiraMap3d } from '../CarreiraMap3d';
import type { CarKind, CityCar } from './cityRecords';

/** The traffic's model of each kind, and which of its bodies. */
const MODELS: readonly (readonly [kind: TrafficModelKind, variant: number])[] = [
  ['sedan', 0],
  ['hatch', 0],
  ['suv', 0],
  ['van', 1],
  ['van', 2],
  ['police', 0],
];
const POLICE: CarKind = 5;
const POLICE_PAINT = 0x16181c;
const WHITE = 0xffffff;

/** Lamps are brighter than white in the race, where they feed the bloom. The map has none. */
const LAMPS = { white: [0.62, 0.64, 0.66], most: 0.55, blue: [0.25, 0.55, 1], red: [1, 0.15, 0.12] } as const;
const GREY = new Color(0x808080);

type CarPart = 'paint' | 'rest' | 'lights';
type CarParts = Record<CarPart, BufferGeometry | null>;

const point = new Vector3();
const tint = new Color();

function lampColour({ r, g, b }: Color, police: boolean): Color {
  if (police && (b > 1.5 || (r > 1.5 && g < 0.5) || (b > 0.3 && r < 0.1))) {
    return tint.fromArray(b > r ? LAMPS.blue : LAMPS.red);
  }
  const strongest = Math.max(r, g, b);
  if (strongest <= 1) return tint.setRGB(r, g, b);
  if (Math.abs(r - b) < 0.6) return tint.fromArray(LAMPS.white);
  return tint.setRGB(r, g, b).multiplyScalar(LAMPS.most / strongest);
}

function hexOf({ r, g, b }: Color): number {
  return tint.setRGB(clamp(r, 0, 1), clamp(g, 0, 1), clamp(b, 0, 1)).getHex();
}

/** The map shows hundreds of cars from high above. Details smaller than this would only cost time. */
const GRAIN_M = 0.18;
/** Cells of the grain that a car may be long, wide or high. */
const CELLS = 256;

/** Moves corners that lie close together onto the first of them, and leaves out the triangles that this closes. */
function thinOut(positions: Float32Array): Float32Array {
  const firsts = new Map<number, number>();
  const cellAt = (at: number) => Math.round(positions[at] / GRAIN_M) + CELLS / 2;
  const firstNear = (at: number): number => {
    const key = (cellAt(at) * CELLS + cellAt(at + 1)) * CELLS + cellAt(at + 2);
    const first = firsts.get(key);
    if (first === undefined) firsts.set(key, at);
    return first ?? at;
  };
  const kept: number[] = [];
  for (let at = 0; at < positions.length; at += 9) {
    const [a, b, c] = [firstNear(at), firstNear(at + 3), firstNear(at + 6)];
    if (a === b || b === c || c === a) continue;
    for (const corner of [a, b, c]) kept.push(positions[corner], positions[corner + 1], positions[corner + 2]);
  }
  return Float32Array.from(kept);
}

/** The mesh's triangles where they are in the car, whatever its vertices are packed into. */
function flatten({ geometry, matrixWorld }: Mesh): BufferGeometry {
  const soup = geometry.index ? geometry.toNonIndexed() : geometry;
  const packed = soup.getAttribute('position');
  const positions = new Float32Array(3 * packed.count);
  for (let i = 0; i < packed.count; i++) {
    point
      .fromBufferAttribute(packed, i)
      .applyMatrix4(matrixWorld)
      .toArray(positions, 3 * i);
  }
  if (soup !== geometry) soup.dispose();
  const flat = new BufferGeometry();
  flat.setAttribute('position', new BufferAttribute(thinOut(positions), 3));
  flat.computeVertexNormals();
  return flat;
}

/** One kind of car in three parts. Its paint is white, for the instances to colour. */
function* flattenTrafficCar(kind: TrafficModelKind, variant: number): Generator<void, CarParts> {
  const police = kind === 'police';
  const car = makeTrafficCar(kind, WHITE, variant);
  if (car.siren) animateSiren(car.siren, true, 0);
  car.group.position.set(0, 0, 0);
  car.group.rotation.set(0, 0, 0);
  car.group.updateMatrixWorld(true);
  const parts = { paint: new PieceBuilder(), rest: new PieceBuilder(), lights: new PieceBuilder() };
  const meshes: Mesh[] = [];
  car.group.traverseVisible((object) => {
    if (object instanceof Mesh) meshes.push(object);
  });
  for (const mesh of meshes) {
    yield;
    const material = mesh.material as Material & { color?: Color };
    if (material.transparent || !material.visible) continue;
    const colour = material.color ?? GREY;
    if (car.paintMeshes.includes(mesh)) parts.paint.add(flatten(mesh), WHITE);
    else if (material instanceof MeshBasicMaterial) parts.lights.add(flatten(mesh), hexOf(lampColour(colour, police)));
    else parts.rest.add(flatten(mesh), hexOf(colour));
  }
  return {
    paint: yield* parts.paint.geometry(),
    rest: yield* parts.rest.geometry(),
    lights: yield* parts.lights.geometry(),
  };
}

/** Builds the meshes of all cars, one kind after the other. */
export function* instanceParkedCars(map: CarreiraMap3d, cars: readonly CityCar[]): Generator<void> {
  const body = new MeshLambertMaterial({ vertexColors: true });
  const materials: Record<CarPart, Material> = {
    paint: body,
    rest: body,
    lights: new MeshBasicMaterial({ vertexColors: true }),
  };
  for (const [tipo, [kind, variant]] of MODELS.entries()) {
    const ofKind = cars.filter((car) => car.tipo === tipo);
    if (ofKind.length === 0) continue;
    yield;
    const parts = yield* flattenTrafficCar(kind, variant);
    for (const part of ['paint', 'rest', 'lights'] as const) {
      const geometry = parts[part];
      if (!geometry) continue;
      const colourOf = ({ cor }: CityCar) => (part !== 'paint' ? WHITE : tipo === POLICE ? POLICE_PAINT : cor);
      const instances = ofKind.map((car) => ({ x: car.x, y: 0, z: car.z, ry: car.ry, c: colourOf(car) }));
      inst(map, geometry, materials[part], instances, 'carro');
    }
  }
}
