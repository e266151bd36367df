// The triangles of a built car as the landing page's garage stores them, with the finish of each.
import {
  type BufferGeometry,
  type Color,
  type DataTexture,
  Matrix3,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  MeshStandardMaterial,
  SRGBColorSpace,
  Color as ThreeColor,
  Vector3,
} from 'three';
import { type Finish, type FinishRole, type MeshName, MOST_FINISHES, VERTEX } from '@/site/landing/garage/carFile';

type Triple = readonly [number, number, number];

/** A car that is built in these colours tells which of its triangles wear them. */
export const MARKER_COLOURS = { paint: 0x123456, rim: 0x654321, glass: 0x2a3848 } as const;

/**
 * Thousandths are fine enough for the garage, and they let finishes that differ by less than that
 * fall together. 0.12345 and 0.1231 both become 0.123, so their JSON text is equal and FinishTable
 * gives them one number.
 */
const round = (value: number) => Math.round(value * 1000) / 1000;
const tripleOf = ({ r, g, b }: Color): Triple => [round(r), round(g), round(b)];

/** The finishes of one file, each once. */
export class FinishTable {
  /**
   * The place in this array is the number that vertices carry, so entries are appended and must
   * not be moved or taken out.
   */
  readonly finishes: Finish[] = [];
  private readonly numbers = new Map<string, number>();

  /**
   * Finishes count as equal when their JSON text is, so an extra `role` makes a second entry even
   * if colour and surface agree.
   */
  numberOf(finish: Finish): number {
    const key = JSON.stringify(finish);
    const known = this.numbers.get(key);
    if (known !== undefined) return known;
    // Tested after the lookup, so a full table still answers for finishes it knows and throws at
    // the first new one.
    if (this.finishes.length === MOST_FINISHES) throw new Error('The shader has no room for another finish.');
    this.numbers.set(key, this.finishes.length);
    // `push` answers the new length, so one less is the index, the same number that was put in the
    // map a line earlier.
    return this.finishes.push(finish) - 1;
  }
}

/**
 * A material of another kind throws, so that a car with a new sort of material stops the run
 * instead of being written with a wrong look.
 */
export function finishOfMaterial(material: Mesh['material'], role?: FinishRole): Finish {
  if (material instanceof MeshBasicMaterial) {
    // Only the insides of exhaust pipes are lit by their vertices, and cold ones are dark.
    const colour: Triple = material.vertexColors ? [0.01, 0.01, 0.01] : tripleOf(material.color);
    return { colour, metal: 0, rough: 1, coat: 0, opacity: 1, lit: true };
  }
  if (!(material instanceof MeshStandardMaterial)) throw new Error('The garage knows no such material.');
  const hex = material.color.getHex();
  // The marker has to match to the last bit: a material made lighter or darker than its marker
  // gets no role and keeps its plain colour. A role handed in goes before a marker that is found.
  const marked = Object.entries(MARKER_COLOURS).find(([, marker]) => marker === hex)?.[0] as FinishRole | undefined;
  const named = role ?? marked;
  return {
    colour: tripleOf(material.color),
    metal: material.metalness,
    rough: material.roughness,
    coat: material instanceof MeshPhysicalMaterial ? material.clearcoat : 0,
    opacity: material.transparent ? material.opacity : 1,
    ...(named && { role: named }),
  };
}

/** Merged trim keeps its colour and finish in two small textures, a column for each look. */
function paletteFinish({ map, roughnessMap }: MeshStandardMaterial, u: number): Finish {
  const [colours, finishes] = [map, roughnessMap].map((texture) => (texture as DataTexture).image.data as Uint8Array);
  // Four bytes make a column, which holds for textures one row high. With 8 columns, u = 0.3 gives
  // column 2 and byte 8; u has to stay below 1, or the offset lies past the last column.
  const columns = colours.length / 4;
  const at = 4 * Math.floor(u * columns);
  const [r, g, b] = colours.subarray(at, at + 3);
  // Red holds the clear coat, while green and blue hold roughness and metalness, the channels from
  // which three.js reads them.
  const [coat, rough, metal] = Array.from(finishes.subarray(at, at + 3), (byte) => round(byte / 255));
  // The bytes are sRGB, while a material's colour is kept linear. Naming the colour space converts
  // them, so byte 128 becomes about 0.216 and palette colours can be compared with those of plain
  // materials.
  const colour = new ThreeColor().setRGB(r / 255, g / 255, b / 255, SRGBColorSpace);
  return { colour: tripleOf(colour), metal, rough, coat, opacity: 1 };
}

interface Triangle {
  /** The same for triangles that look the same, whichever corner comes first. */
  key: string;
  /**
   * Packed vertices in the order of the mesh, which keeps the side that the triangle faces.
   */
  corners: Uint8Array[];
  opacity: number;
}

/**
 * Scratch space shared by all calls of cornerBytes, which has to write the position out before it
 * loads the normal into the same vector.
 */
const point = new Vector3();

/**
 * A new buffer starts as zeros, so bytes that nothing sets are equal in all vertices and can't
 * keep two equal corners apart in `encode`.
 */
function cornerBytes(geometry: BufferGeometry, corner: number, place: Matrix4, turn: Matrix3, finish: number) {
  const bytes = new DataView(new ArrayBuffer(VERTEX.bytes));
  const { position, normal } = geometry.attributes;
  point.fromBufferAttribute(position, corner).applyMatrix4(place);
  for (const [axis, metres] of point.toArray().entries()) {
    // Little-endian, in whole steps of 1 / VERTEX.perMetre. setInt16 wraps round instead of
    // failing, so the scaled coordinate has to stay within -32768 and 32767.
    bytes.setInt16(2 * axis, Math.round(metres * VERTEX.perMetre), true);
  }
  bytes.setUint8(VERTEX.finishAt, finish);
  // Normalised after the turn, because the normal matrix also carries scale. Shares from -1 to 1
  // then become -127 to 127, which fits a signed byte; a geometry without normals is lit as if it
  // faced up.
  if (normal) point.fromBufferAttribute(normal, corner).applyMatrix3(turn).normalize();
  else point.set(0, 1, 0);
  for (const [axis, share] of point.toArray().entries()) bytes.setInt8(VERTEX.normalAt + axis, Math.round(127 * share));
  return new Uint8Array(bytes.buffer);
}

export class TriangleList {
  private triangles: Triangle[] = [];

  constructor(private readonly table: FinishTable) {}

  /**
   * Reads `matrixWorld` as it is, so world matrices have to be up to date before the call. For a
   * palette material `role` has no effect.
   */
  add(mesh: Mesh, place = mesh.matrixWorld, role?: FinishRole): void {
    const { geometry, material } = mesh;
    const { index, attributes } = geometry;
    const isPalette = material instanceof MeshStandardMaterial && material.userData.palette === true;
    // The inverse transpose of the placement keeps normals upright on their surface even where a
    // mesh is scaled unevenly.
    const turn = new Matrix3().getNormalMatrix(place);
    const plain = isPalette ? null : finishOfMaterial(material, role);
    const count = index?.count ?? attributes.position.count;
    for (let at = 0; at + 2 < count; at += 3) {
      const numbers = [0, 1, 2].map((step) => index?.getX(at + step) ?? at + step);
      // The first corner decides for the whole triangle, so a triangle of merged trim has to lie
      // within one column of the palette.
      const finish = plain ?? paletteFinish(material as MeshStandardMaterial, attributes.uv.getX(numbers[0]));
      const number = this.table.numberOf(finish);
      const corners = numbers.map((corner) => cornerBytes(geometry, corner, place, turn, number));
      // Sorting the three places makes the key the same whichever corner comes first. Normals are
      // left out, so triangles that differ in shading alone count as the same.
      const places = corners.map((bytes) => bytes.subarray(0, VERTEX.finishAt).join()).sort();
      // The key holds the finish itself and not its number, because keepOnlyNew compares lists
      // whose tables may number the same finish differently.
      this.triangles.push({ key: `${JSON.stringify(finish)}${places.join(' ')}`, corners, opacity: finish.opacity });
    }
  }

  /** What is seen through has to be drawn after what is behind it. */
  sort(): void {
    // Opaque triangles come first, and the stable sort keeps the order among equals: opacities 1,
    // 0.4, 1 become 1, 1, 0.4.
    this.triangles.sort((a, b) => b.opacity - a.opacity);
  }

  /** Splits off what `other` has too, and answers the numbers of the other's triangles that this one lacks. */
  keepOnlyNew(other: TriangleList): number[] {
    // Counts copies, so doubled triangles are matched one for one. If this list holds A, A, B and
    // the other A, C, one A is shared, the answer is [1] for C, and A, B remain here.
    const left = new Map<string, number>();
    for (const { key } of this.triangles) left.set(key, (left.get(key) ?? 0) + 1);
    const shared = new Map<string, number>();
    const missing = other.triangles.flatMap(({ key }, number) => {
      const copies = left.get(key) ?? 0;
      if (copies === 0) return [number];
      left.set(key, copies - 1);
      shared.set(key, (shared.get(key) ?? 0) + 1);
      return [];
    });
    // Drops as many copies of a key as were matched. Once the count is used up it falls to zero
    // and below, and further copies stay.
    this.triangles = this.triangles.filter(({ key }) => {
      const copies = shared.get(key) ?? 0;
      shared.set(key, copies - 1);
      return copies <= 0;
    });
    return missing;
  }

  get size(): number {
    return this.triangles.length;
  }

  /** Every distinct vertex once, then the corners. */
  encode(name: MeshName) {
    const numbers = new Map<string, number>();
    const vertices: Uint8Array[] = [];
    const corners = this.triangles.flatMap((triangle) =>
      triangle.corners.map((bytes) => {
        // The whole vertex is the key, finish and normal included, so corners at one place with
        // different normals stay apart and hard edges stay hard.
        const key = bytes.join();
        const known = numbers.get(key) ?? vertices.push(bytes) - 1;
        numbers.set(key, known);
        return known;
      }),
    );
    return {
      entry: { name, vertices: vertices.length, triangles: this.triangles.length },
      bytes: Buffer.concat([...vertices, Buffer.from(Uint32Array.from(corners).buffer)]),
    };
  }
}

/** The pieces of one wheel in its own frame. */
export function wheelPieces(car: { wheels: readonly { matrixWorld: Matrix4 }[] }, wheel: number, meshes: Mesh[]) {
  const handle = car.wheels[wheel].matrixWorld;
  const inverse = handle.clone().invert();
  return meshes.flatMap((mesh) => {
    // Wheels are drawn as instances, so a mesh without instance matrices can't be a piece of one
    // and is passed over.
    if (!('getMatrixAt' in mesh && 'count' in mesh)) return [];
    const instanced = mesh as unknown as { count: number; getMatrixAt(instance: number, matrix: Matrix4): void };
    return Array.from({ length: instanced.count }, (_, instance) => {
      const place = new Matrix4();
      instanced.getMatrixAt(instance, place);
      // Undoing the wheel's placement leaves the piece relative to its hub. Pieces of the other
      // wheels end up far from the origin, and the filter keeps those within 0.01 of it.
      return { mesh, place: inverse.clone().multiply(place) };
    }).filter(({ place }) => new Vector3().setFromMatrixPosition(place).length() < 0.01);
  });
}
