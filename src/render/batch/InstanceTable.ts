/**
 * Where the instances of a batcher stand, and their colours. All its batches read the same two textures, so a frame
 * uploads what moved at once, and not batch by batch.
 */
import { type Color, ColorManagement, DataTexture, FloatType, Matrix4, RGBAFormat } from 'three';

const FIRST_ROWS = 64;
const TEXEL_FLOATS = 4;
const MATRIX_FLOATS = 16;
/** A texture's width in texels: the matrices of 16 instances, or the colours of 64. */
const WIDTH = 64;
const ORIGIN = Float32Array.from(new Matrix4().elements);

/** All ones, since nothing else is written into the alpha of a colour. */
function floatTexture(floats: number): DataTexture {
  const height = floats / TEXEL_FLOATS / WIDTH;
  const texture = new DataTexture(new Float32Array(floats).fill(1), WIDTH, height, RGBAFormat, FloatType);
  texture.needsUpdate = true;
  return texture;
}

const valuesOf = ({ image }: DataTexture): Float32Array => image.data as Float32Array;

function double(texture: DataTexture): void {
  const larger = floatTexture(2 * valuesOf(texture).length).image;
  larger.data?.set(valuesOf(texture));
  // The GPU's copy keeps its size for good.
  texture.dispose();
  texture.image = larger;
  texture.needsUpdate = true;
}

export class InstanceTable {
  readonly matrices = floatTexture(FIRST_ROWS * MATRIX_FLOATS);
  readonly colours = floatTexture(FIRST_ROWS * TEXEL_FLOATS);
  /** Rows that were ever taken, and those of them that were given back. */
  private used = 0;
  private readonly free: number[] = [];

  constructor() {
    this.colours.colorSpace = ColorManagement.workingColorSpace;
  }

  get bytes(): number {
    return valuesOf(this.matrices).byteLength + valuesOf(this.colours).byteLength;
  }

  /** Answers the row of a new instance, which stands at the origin until it is moved. */
  take(): number {
    if (this.free.length === 0 && this.used * MATRIX_FLOATS === valuesOf(this.matrices).length) {
      double(this.matrices);
      double(this.colours);
    }
    const row = this.free.pop() ?? this.used++;
    this.move(row, ORIGIN);
    return row;
  }

  giveBack(row: number): void {
    this.free.push(row);
  }

  matrixAt(row: number): Float32Array {
    return valuesOf(this.matrices).subarray(row * MATRIX_FLOATS, (row + 1) * MATRIX_FLOATS);
  }

  move(row: number, matrix: Float32Array): void {
    const values = valuesOf(this.matrices);
    const at = row * MATRIX_FLOATS;
    // From the end, where the place stands: that is what mostly changes.
    let same = MATRIX_FLOATS;
    while (same > 0 && values[at + same - 1] === matrix[same - 1]) same--;
    if (same === 0) return;
    values.set(matrix, at);
    this.matrices.needsUpdate = true;
  }

  hasColour(row: number, { r, g, b }: Color): boolean {
    const values = valuesOf(this.colours);
    const at = row * TEXEL_FLOATS;
    return values[at] === Math.fround(r) && values[at + 1] === Math.fround(g) && values[at + 2] === Math.fround(b);
  }

  paint(row: number, colour: Color): void {
    if (this.hasColour(row, colour)) return;
    colour.toArray(valuesOf(this.colours), row * TEXEL_FLOATS);
    this.colours.needsUpdate = true;
  }
}
