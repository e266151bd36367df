/** Collects an unknown number of triangles in pooled chunks, so that cutting a body allocates nothing per triangle. */
import { BufferAttribute, BufferGeometry, type Vector3Like } from 'three';

const CHUNK_FLOATS = 2048 * 9;
const POOL_LIMIT = 24;

const pool: Float32Array[] = [];

function takeChunk(): Float32Array {
  return pool.pop() ?? new Float32Array(CHUNK_FLOATS);
}

function joined(chunks: readonly Float32Array[], count: number): BufferAttribute {
  const floats = new Float32Array(count);
  for (const [i, chunk] of chunks.entries()) {
    floats.set(chunk.subarray(0, Math.min(CHUNK_FLOATS, count - i * CHUNK_FLOATS)), i * CHUNK_FLOATS);
  }
  return new BufferAttribute(floats, 3);
}

export class TriangleSoup {
  /** Chunks of positions and of normals. */
  private readonly p: Float32Array[] = [];
  private readonly n: Float32Array[] = [];
  /** Write offset in the last chunk. */
  private at = CHUNK_FLOATS;
  /** Floats written to each list. */
  private count = 0;

  /** Three corners in a row make a triangle. */
  addCorner(position: Vector3Like, normal: Vector3Like): void {
    this.room();
    const positions = this.p[this.p.length - 1];
    const normals = this.n[this.n.length - 1];
    positions[this.at] = position.x;
    positions[this.at + 1] = position.y;
    positions[this.at + 2] = position.z;
    normals[this.at] = normal.x;
    normals[this.at + 1] = normal.y;
    normals[this.at + 2] = normal.z;
    this.at += 3;
    this.count += 3;
  }

  toGeometry(): BufferGeometry {
    return new BufferGeometry()
      .setAttribute('position', joined(this.p, this.count))
      .setAttribute('normal', joined(this.n, this.count));
  }

  /** Hands the chunks back; the soup is empty afterwards. */
  release(): void {
    pool.push(...[...this.p.splice(0), ...this.n.splice(0)].slice(0, POOL_LIMIT - pool.length));
    this.at = CHUNK_FLOATS;
    this.count = 0;
  }

  private room(): void {
    if (this.at < CHUNK_FLOATS) return;
    this.p.push(takeChunk());
    this.n.push(takeChunk());
    this.at = 0;
  }
}
