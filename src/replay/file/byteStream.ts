/** Writes and reads the bytes of a replay file: little-endian words, and numbers that take only as many bytes as they need. */

const FIRST_ROOM = 4096;
const MOST_VARINT_BYTES = 8;
/** Bits are moved by multiplying: the values reach 35 bits, and the shift operators stop at 32. */
const PER_BYTE = 128;

export class ByteWriter {
  private buffer = new Uint8Array(FIRST_ROOM);
  private length = 0;

  byte(value: number): void {
    this.makeRoom(1);
    this.buffer[this.length++] = value;
  }

  /** An unsigned whole number up to 2^53. */
  uv(value: number): void {
    let rest = value;
    for (; rest >= PER_BYTE; rest = Math.floor(rest / PER_BYTE)) this.byte((rest % PER_BYTE) + PER_BYTE);
    this.byte(rest);
  }

  /** A signed one: small numbers of either sign stay short. */
  sv(value: number): void {
    this.uv(value >= 0 ? 2 * value : -2 * value - 1);
  }

  u32(value: number): void {
    for (let shift = 0; shift < 32; shift += 8) this.byte(value >>> shift);
  }

  bytes(values: Uint8Array): void {
    this.makeRoom(values.length);
    this.buffer.set(values, this.length);
    this.length += values.length;
  }

  out(): Uint8Array<ArrayBuffer> {
    return this.buffer.slice(0, this.length);
  }

  private makeRoom(bytes: number): void {
    let room = this.buffer.length;
    while (room < this.length + bytes) room *= 2;
    if (room === this.buffer.length) return;
    const grown = new Uint8Array(room);
    grown.set(this.buffer);
    this.buffer = grown;
  }
}

/** Every read throws where the bytes do not hold what is asked for. */
export class ByteReader {
  private at = 0;

  constructor(private readonly source: Uint8Array) {}

  get left(): number {
    return this.source.length - this.at;
  }

  byte(): number {
    if (this.left < 1) throw new Error('fim');
    return this.source[this.at++];
  }

  uv(): number {
    let value = 0;
    for (let place = 1, read = 0; read < MOST_VARINT_BYTES; place *= PER_BYTE, read++) {
      const byte = this.byte();
      value += (byte % PER_BYTE) * place;
      if (byte < PER_BYTE) return value;
    }
    throw new Error('varint');
  }

  sv(): number {
    const value = this.uv();
    return value % 2 === 0 ? value / 2 : -(value + 1) / 2;
  }

  u32(): number {
    return (this.byte() | (this.byte() << 8) | (this.byte() << 16) | (this.byte() << 24)) >>> 0;
  }

  /** A view, not a copy. */
  bytes(count: number): Uint8Array {
    if (this.left < count) throw new Error('fim');
    this.at += count;
    return this.source.subarray(this.at - count, this.at);
  }
}
