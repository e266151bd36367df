/**
 * Cuts long pieces into slabs along the road. The world bend moves vertices only, so a 48 m beam with vertices at
 * its two ends would cut straight across a curve.
 */
import { Box3, BufferAttribute, BufferGeometry, Vector3 } from 'three';
import { FNV_OFFSET, mixHash } from '@/base/hashes';
import { MAX_SHORT_INDEX_VERTICES } from './mergeJob';
import { isSizedBox, type Shape } from './sizedBox';

const SLICING = {
  /** A box turned further than this from the road's direction has no useful z segments. */
  minAlignment: 0.9,
  maxBoxSegments: 48,
  maxSlices: 64,
  maxVertices: 4000,
  /** A piece may exceed a whole number of steps by this share of a step without gaining a slice. */
  slack: 0.05,
} as const;
/** In slabs: a corner this close to a cut lies on it. */
const ON_CUT = 1e-6;

interface SliceCache {
  size: Vector3;
  copies: Map<string, BufferGeometry>;
}

const caches = new WeakMap<BufferGeometry, SliceCache>();

/** The shape with vertices every `step` metres along the road, or the shape itself where that gains nothing. */
export function sliceForBend(shape: Shape, yaw: number, scale: number, step: number, minLength: number): Shape {
  const cos = Math.cos(yaw);
  const sin = Math.sin(yaw);
  const slicesOf = (length: number) => (length < minLength ? 1 : Math.ceil(length / step - SLICING.slack));

  if (isSizedBox(shape)) {
    if (Math.abs(cos) < SLICING.minAlignment || shape.zs > 1) return shape;
    const count = slicesOf(shape.d * Math.abs(cos * scale));
    return count > 1 ? { ...shape, zs: Math.min(count, SLICING.maxBoxSegments) } : shape;
  }

  const { position } = shape.attributes;
  if (!position || position.count > SLICING.maxVertices || shape.userData.noSlice) return shape;
  const { size, copies } = cacheOf(shape);
  const count = slicesOf((size.z * Math.abs(cos) + size.x * Math.abs(sin)) * Math.abs(scale));
  if (count <= 1) return shape;
  const key = `${yaw.toFixed(4)}|${count}`;
  const copy = copies.get(key) ?? sliceGeometry(shape, -sin, cos, Math.min(count, SLICING.maxSlices));
  copies.set(key, copy);
  return copy;
}

function cacheOf(geometry: BufferGeometry): SliceCache {
  let cache = caches.get(geometry);
  if (!cache) {
    const { position } = geometry.attributes;
    const bounds = new Box3();
    const point = new Vector3();
    for (let i = 0; i < position.count; i++) bounds.expandByPoint(point.fromBufferAttribute(position, i));
    cache = { size: bounds.getSize(point), copies: new Map() };
    caches.set(geometry, cache);
  }
  return cache;
}

/** All attribute components of a vertex in one row, and how far along the cutting direction it lies. */
interface Corner {
  row: number[];
  along: number;
}

/** A new geometry in which no triangle crosses one of the `count − 1` evenly spaced planes across (dirX, dirZ). */
export function sliceGeometry(source: BufferGeometry, dirX: number, dirZ: number, count: number): BufferGeometry {
  const corners = cornersOf(source, dirX, dirZ);
  const start = corners.reduce((least, corner) => Math.min(least, corner.along), Number.POSITIVE_INFINITY);
  const end = corners.reduce((most, corner) => Math.max(most, corner.along), Number.NEGATIVE_INFINITY);
  const slab = (end - start) / count;

  const rows: number[] = [];
  const emitFan = (polygon: Corner[]) => {
    for (let i = 2; i < polygon.length; i++) rows.push(...polygon[0].row, ...polygon[i - 1].row, ...polygon[i].row);
  };

  const { index } = source;
  for (let i = 0; i + 2 < (index?.count ?? corners.length); i += 3) {
    let polygon = [i, i + 1, i + 2].map((k) => corners[index ? index.getX(k) : k]);
    const reach = polygon.map((corner) => (corner.along - start) / slab);
    const firstSlab = Math.max(0, Math.floor(Math.min(...reach) + ON_CUT));
    const lastSlab = Math.min(count - 1, Math.ceil(Math.max(...reach) - ON_CUT) - 1);
    for (let k = firstSlab; k < lastSlab && polygon.length >= 3; k++) {
      const plane = start + (k + 1) * slab;
      emitFan(clip(polygon, plane, -1));
      polygon = clip(polygon, plane, 1);
    }
    emitFan(polygon);
  }
  return geometryOfRows(source, new Float32Array(rows));
}

function cornersOf(source: BufferGeometry, dirX: number, dirZ: number): Corner[] {
  const { position } = source.attributes;
  const attributes = Object.values(source.attributes);
  return Array.from({ length: position.count }, (_, vertex) => {
    const row: number[] = [];
    for (const attribute of attributes) {
      for (let k = 0; k < attribute.itemSize; k++) row.push(attribute.getComponent(vertex, k));
    }
    return { row, along: dirX * position.getX(vertex) + dirZ * position.getZ(vertex) };
  });
}

/** The part of a convex polygon before (−1) or beyond (+1) a plane. */
function clip(polygon: Corner[], plane: number, side: -1 | 1): Corner[] {
  const kept: Corner[] = [];
  polygon.forEach((from, i) => {
    const to = polygon[(i + 1) % polygon.length];
    const fromDepth = side * (from.along - plane);
    const toDepth = side * (to.along - plane);
    if (fromDepth >= 0) kept.push(from);
    if (fromDepth * toDepth < 0) {
      const share = fromDepth / (fromDepth - toDepth);
      kept.push({ row: from.row.map((value, k) => value + (to.row[k] - value) * share), along: plane });
    }
  });
  return kept;
}

function geometryOfRows(source: BufferGeometry, rows: Float32Array): BufferGeometry {
  const attributes = Object.entries(source.attributes);
  const width = attributes.reduce((sum, [, attribute]) => sum + attribute.itemSize, 0);
  const welded = source.index ? weldRows(rows, width) : null;
  const keptRows = welded?.uniqueRows ?? [...Array(rows.length / width).keys()];

  const geometry = new BufferGeometry();
  let column = 0;
  for (const [name, { itemSize, normalized }] of attributes) {
    const array = new Float32Array(keptRows.length * itemSize);
    keptRows.forEach((row, vertex) => {
      for (let k = 0; k < itemSize; k++) array[vertex * itemSize + k] = rows[row * width + column + k];
    });
    geometry.setAttribute(name, new BufferAttribute(array, itemSize, normalized));
    column += itemSize;
  }
  if (welded) {
    const index = keptRows.length > MAX_SHORT_INDEX_VERTICES ? welded.index : new Uint16Array(welded.index);
    geometry.setIndex(new BufferAttribute(index, 1));
  }
  return geometry;
}

/** Finds the rows that are equal bit for bit, in linear time, with an open-addressing table of row numbers + 1. */
function weldRows(rows: Float32Array, width: number): { uniqueRows: number[]; index: Uint32Array } {
  const words = new Uint32Array(rows.buffer);
  const index = new Uint32Array(rows.length / width);
  const table = new Uint32Array(2 ** Math.ceil(Math.log2(Math.max(16, 2 * index.length))));
  const mask = table.length - 1;
  const uniqueRows: number[] = [];
  const sameRow = (a: number, b: number) => {
    for (let k = 0; k < width; k++) if (words[a * width + k] !== words[b * width + k]) return false;
    return true;
  };

  for (let row = 0; row < index.length; row++) {
    let hash = FNV_OFFSET;
    for (let k = 0; k < width; k++) hash = mixHash(hash, words[row * width + k]);
    // Round floats differ only in their high bits, which a multiplication never carries down to the mask.
    let slot = (hash ^ (hash >>> 16)) & mask;
    while (table[slot] !== 0 && !sameRow(table[slot] - 1, row)) slot = (slot + 1) & mask;
    if (table[slot] === 0) {
      table[slot] = row + 1;
      index[row] = uniqueRows.push(row) - 1;
    } else {
      index[row] = index[table[slot] - 1];
    }
  }
  return { uniqueRows, index };
}
