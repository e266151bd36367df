/**
 * What a race leaves behind, as columns of whole numbers: one row for each sample, one column for each field. In a file
 * the columns stand one after the other, each value as its difference from what the rows before let expect.
 */
import type { ByteReader, ByteWriter } from './byteStream';

const LEAST_ROOM = 16;
const MOST_ROWS = 54_000;

/** 1: the change since the row before. 2: the change of that change, for what grows steadily. */
export type ColumnCode = 1 | 2;

export interface TrackColumns {
  /** How many rows there are. */
  n: number;
  cols: readonly Int32Array[];
}

/** A stored value: scaled, rounded, and wrapped to 32 bits. */
export function quantize(value: number, scale: number): number {
  return Number.isFinite(value) ? Math.round(value * scale) | 0 : 0;
}

/** A column that grows. */
class IntColumn {
  length = 0;
  private values: Int32Array;

  constructor(room: number) {
    this.values = new Int32Array(Math.max(LEAST_ROOM, room));
  }

  push(value: number): void {
    if (this.length === this.values.length) {
      const grown = new Int32Array(2 * this.length);
      grown.set(this.values);
      this.values = grown;
    }
    this.values[this.length++] = value;
  }

  last(): number {
    return this.values[this.length - 1];
  }

  /** The filled part, not copied. */
  view(): Int32Array {
    return this.values.subarray(0, this.length);
  }
}

export class ReplayTrack {
  readonly cols: readonly IntColumn[];

  constructor(columns: number, room: number) {
    this.cols = Array.from({ length: columns }, () => new IntColumn(room));
  }

  get length(): number {
    return this.cols[0].length;
  }

  columns(): TrackColumns {
    return { n: this.length, cols: this.cols.map((column) => column.view()) };
  }
}

export function writeTrack(writer: ByteWriter, { n, cols }: TrackColumns, codes: readonly ColumnCode[]): void {
  writer.uv(n);
  for (const [index, code] of codes.entries()) {
    let value = 0;
    let delta = 0;
    for (const next of cols[index].subarray(0, n)) {
      const change = next - value;
      writer.sv(code === 2 ? change - delta : change);
      value = next;
      delta = change;
    }
  }
}

export function readTrack(reader: ByteReader, codes: readonly ColumnCode[]): TrackColumns {
  const n = reader.uv();
  if (n > MOST_ROWS) throw new Error('trilha grande');
  const cols = codes.map((code) => {
    const column = new Int32Array(n);
    let value = 0;
    let delta = 0;
    for (let row = 0; row < n; row++) {
      delta = reader.sv() + (code === 2 ? delta : 0);
      value += delta;
      column[row] = value;
    }
    return column;
  });
  return { n, cols };
}
