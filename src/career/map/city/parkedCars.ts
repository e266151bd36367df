/** The cars at the map's kerbs: the traffic's models, flattened into three meshes for each kind and drawn as instances. */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { makeTrafficCar, type TrafficModelKind } from '@/cars/traffic/trafficCars';
import { asPainted } from '../mapObjects';
import { PieceBuilder } from '../meshBuilders';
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
/** So many metres of road are culled together. */
const BUCKET_M = 160;

/** Lamps are brighter than white in the race, where they feed the bloom. The map has none. */
const LAMPS = { white: [0.62, 0.64, 0.66], most: 0.55, blue: [0.25, 0.55, 1], red: [1, 0.15, 0.12] } as const;
const GREY = new Color(0x808080);

type CarPart = 'paint' | 'rest' | 'lights';
type CarParts = Record<CarPart, BufferGeometry | null>;

const point = new Vector3();
const matrix = new Matrix4();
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
  flat.setAttribute('position', new BufferAttribute(positions, 3));
  flat.computeVertexNormals();
  return flat;
}

/** One kind of car in three parts. Its paint is white, for the instances to colour. */
function flattenTrafficCar(kind: TrafficModelKind, variant: number): CarParts {
  const police = kind === 'police';
  const car = makeTrafficCar(kind, WHITE, variant);
  if (car.siren) animateSiren(car.siren, true, 0);
  car.group.position.set(0, 0, 0);
  car.group.rotation.set(0, 0, 0);
  car.group.updateMatrixWorld(true);
  const parts = { paint: new PieceBuilder(), rest: new PieceBuilder(), lights: new PieceBuilder() };
  car.group.traverseVisible((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const material = mesh.material as Material & { color?: Color };
    if (material.transparent || !material.visible) return;
    const colour = material.color ?? GREY;
    if (car.paintMeshes.includes(mesh)) parts.paint.add(flatten(mesh), WHITE);
    else if (material instanceof MeshBasicMaterial) parts.lights.add(flatten(mesh), hexOf(lampColour(colour, police)));
    else parts.rest.add(flatten(mesh), hexOf(colour));
  });
  return { paint: parts.paint.geometry(), rest: parts.rest.geometry(), lights: parts.lights.geometry() };
}

function bucketsOf(cars: readonly CityCar[]): Iterable<CityCar[]> {
  const buckets = new Map<number, CityCar[]>();
  for (const car of cars) {
    const key = Math.floor(car.z / BUCKET_M);
    const bucket = buckets.get(key);
    if (bucket) bucket.push(car);
    else buckets.set(key, [car]);
  }
  return buckets.values();
}

/** Builds the meshes of all cars. `add` puts one into the scene, and `own` takes what has to be released. */
export function instanceParkedCars(
  cars: readonly CityCar[],
  add: (mesh: InstancedMesh) => void,
  own: <Resource extends { dispose(): void }>(resource: Resource) => Resource,
): void {
  if (cars.length === 0) return;
  const body = own(asPainted(new MeshLambertMaterial({ vertexColors: true })));
  const materials: Record<CarPart, Material> = {
    paint: body,
    rest: body,
    lights: own(asPainted(new MeshBasicMaterial({ vertexColors: true }))),
  };
  MODELS.forEach(([kind, variant], tipo) => {
    const ofKind = cars.filter((car) => car.tipo === tipo);
    if (ofKind.length === 0) return;
    const parts = flattenTrafficCar(kind, variant);
    for (const part of ['paint', 'rest', 'lights'] as const) {
      const geometry = parts[part];
      if (!geometry) continue;
      own(geometry);
      for (const bucket of bucketsOf(ofKind)) {
        const mesh = own(new InstancedMesh(geometry, materials[part], bucket.length));
        bucket.forEach(({ x, z, ry, cor }, i) => {
          mesh.setMatrixAt(i, matrix.makeRotationY(ry).setPosition(x, 0, z));
          mesh.setColorAt(i, tint.setHex(part !== 'paint' ? WHITE : tipo === POLICE ? POLICE_PAINT : cor));
        });
        mesh.computeBoundingSphere();
        add(mesh);
      }
    }
  });
}
