/**
 * A finished body as bytes, for the device's database and the prebaked files. Little-endian, every block padded to
 * four bytes: "CVB1", the header's length, the header as JSON, then for each part its positions (16 bits within the
 * part's box), its normals and its indices.
 */
import { Box3, BufferAttribute, BufferGeometry, Vector3, type Vector3Tuple } from 'three';
import { asRecord, isFiniteNumber } from '@/base/fields';

/** The panels of a body by region key, in the order in which they were cut. */
export type BodyParts = ReadonlyMap<string, BufferGeometry>;

const MAGIC = 0x31425643;
const HEADER_AT = 8;
const POSITION_STEPS = 65535;

interface PartHeader {
  /** The part's name. */
  k: string;
  /** How many vertices it has. */
  nv: number;
  /** How many indices it has. */
  ni: number;
  /** Its indices have 32 bits. */
  i32: boolean;
  min: Vector3Tuple;
  max: Vector3Tuple;
}

const padded = (bytes: number) => 4 * Math.ceil(bytes / 4);
const partBytes = ({ nv, ni, i32 }: PartHeader) => 2 * padded(6 * nv) + padded(ni * (i32 ? 4 : 2));

/** Views of one part's blocks. They throw when the buffer ends too soon. */
function blocksAt(buffer: ArrayBuffer, at: number, { nv, ni, i32 }: PartHeader) {
  const block = padded(6 * nv);
  return {
    positions: new Uint16Array(buffer, at, 3 * nv),
    normals: new Int16Array(buffer, at + block, 3 * nv),
    indices: new (i32 ? Uint32Array : Uint16Array)(buffer, at + 2 * block, ni),
  };
}

function isStorable({ attributes, index }: BufferGeometry): boolean {
  const { position, normal, ...others } = attributes;
  const compact = position?.array instanceof Float32Array && normal?.array instanceof Int16Array;
  return compact && index !== null && Object.keys(others).length === 0;
}

function headerOf(k: string, { attributes: { position }, index }: BufferGeometry): PartHeader {
  const box = position.count > 0 ? new Box3().setFromArray(position.array) : new Box3(new Vector3(), new Vector3());
  const i32 = index?.array instanceof Uint32Array;
  return { k, nv: position.count, ni: index?.count ?? 0, i32, min: box.min.toArray(), max: box.max.toArray() };
}

function writePart(buffer: ArrayBuffer, at: number, header: PartHeader, { attributes, index }: BufferGeometry): void {
  const { positions, normals, indices } = blocksAt(buffer, at, header);
  const { min, max } = header;
  const source = attributes.position.array;
  for (let i = 0; i < positions.length; i++) {
    const extent = max[i % 3] - min[i % 3];
    positions[i] = extent > 0 ? Math.round(((source[i] - min[i % 3]) * POSITION_STEPS) / extent) : 0;
  }
  normals.set(attributes.normal.array);
  indices.set(index?.array ?? []);
}

/** Null when a part is not in the compact form. `code` names the generators' version, and `key` the body. */
export function encodeBody(parts: BodyParts, code: string, key: string): ArrayBuffer | null {
  const geometries = [...parts.values()];
  if (!geometries.every(isStorable)) return null;
  const headers = [...parts].map(([name, geometry]) => headerOf(name, geometry));
  const text = new TextEncoder().encode(JSON.stringify({ code, key, parts: headers }));
  let at = HEADER_AT + padded(text.length);
  const buffer = new ArrayBuffer(headers.reduce((bytes, header) => bytes + partBytes(header), at));
  new Uint32Array(buffer, 0, 2).set([MAGIC, text.length]);
  new Uint8Array(buffer, HEADER_AT).set(text);
  for (const [i, header] of headers.entries()) {
    writePart(buffer, at, header, geometries[i]);
    at += partBytes(header);
  }
  return buffer;
}

function isPartHeader(value: unknown): value is PartHeader {
  const { k, nv, ni, i32, min, max } = asRecord(value);
  const isCorner = (corner: unknown) => Array.isArray(corner) && corner.length === 3 && corner.every(isFiniteNumber);
  const counted = Number.isInteger(nv) && isFiniteNumber(ni) && ni % 3 === 0;
  return typeof k === 'string' && typeof i32 === 'boolean' && counted && isCorner(min) && isCorner(max);
}

function readPart(buffer: ArrayBuffer, at: number, header: PartHeader): BufferGeometry | null {
  const { positions, normals, indices } = blocksAt(buffer, at, header);
  const { nv, min, max } = header;
  if (indices.some((vertex) => vertex >= nv)) return null;
  const metres = new Float32Array(positions.length);
  for (let i = 0; i < metres.length; i++) {
    metres[i] = min[i % 3] + (positions[i] * (max[i % 3] - min[i % 3])) / POSITION_STEPS;
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(metres, 3))
    .setAttribute('normal', new BufferAttribute(normals.slice(), 3, true))
    .setIndex(new BufferAttribute(indices.slice(), 1));
  geometry.userData.compact = true;
  return geometry;
}

function readRecord(buffer: ArrayBuffer, code: string, key: string): BodyParts | null {
  const [magic, textBytes] = new Uint32Array(buffer, 0, 2);
  if (magic !== MAGIC) return null;
  const header = asRecord(JSON.parse(new TextDecoder().decode(new Uint8Array(buffer, HEADER_AT, textBytes))));
  if (header.code !== code || header.key !== key) return null;
  if (!Array.isArray(header.parts) || !header.parts.every(isPartHeader)) return null;

  const parts = new Map<string, BufferGeometry>();
  let at = HEADER_AT + padded(textBytes);
  for (const part of header.parts) {
    const geometry = readPart(buffer, at, part);
    if (!geometry) return null;
    parts.set(part.k, geometry);
    at += partBytes(part);
  }
  return at <= buffer.byteLength ? parts : null;
}

/** Null for anything but a whole record of this very code and key. */
export function decodeBody(buffer: ArrayBuffer, code: string, key: string): BodyParts | null {
  try {
    return readRecord(buffer, code, key);
  } catch {
    return null;
  }
}
