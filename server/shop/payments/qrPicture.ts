// A text as the picture of a QR code. One size is enough for our codes: version 4 with the lowest error correction, a
// single block of data, which keeps the encoder short.
import { crc32, deflateSync } from 'node:zlib';

const SIZE = 33;
const DATA_BYTES = 80;
const CHECK_BYTES = 20;
/** The mode, the length and the end mark take two bytes. */
export const QR_MOST_BYTES = DATA_BYTES - 2;

const BYTE_MODE = 0b0100;
const PADDING = [0xec, 0x11] as const;
/** Of this error correction with mask 0, in the standard's own encoding. */
const FORMAT_BITS = 0b111011111000100;
const ALIGNMENT_AT = 26;

const PICTURE = { pixelsPerModule: 6, quietModules: 4 } as const;
const PNG_SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex');

/** Multiplication in the field of the standard's check bytes. */
function times(a: number, b: number): number {
  let product = 0;
  for (let bit = 7; bit >= 0; bit--) product = (product << 1) ^ ((product >>> 7) * 0x11d) ^ (((b >>> bit) & 1) * a);
  return product;
}

function checkBytes(data: readonly number[]): number[] {
  const divisor = [...new Array<number>(CHECK_BYTES - 1).fill(0), 1];
  for (let step = 0, root = 1; step < CHECK_BYTES; step++, root = times(root, 2)) {
    for (let i = 0; i < CHECK_BYTES; i++) divisor[i] = times(divisor[i], root) ^ (divisor[i + 1] ?? 0);
  }
  const rest = new Array<number>(CHECK_BYTES).fill(0);
  for (const byte of data) {
    const factor = byte ^ (rest.shift() ?? 0);
    rest.push(0);
    for (let i = 0; i < CHECK_BYTES; i++) rest[i] ^= times(divisor[i], factor);
  }
  return rest;
}

/** The mode and the length take half a byte each more than whole bytes, so everything is shifted by four bits. */
function codewords(text: string): number[] {
  const bytes = Buffer.from(text);
  if (bytes.length > QR_MOST_BYTES) throw new Error(`${bytes.length} bytes are too many for this QR code.`);
  const digits = `${BYTE_MODE.toString(16)}${bytes.length.toString(16).padStart(2, '0')}${bytes.toString('hex')}0`;
  const data = [...Buffer.from(digits, 'hex')];
  for (let i = 0; data.length < DATA_BYTES; i++) data.push(PADDING[i % 2]);
  return [...data, ...checkBytes(data)];
}

class Modules {
  readonly dark = Array.from({ length: SIZE }, () => new Array<boolean>(SIZE).fill(false));
  private readonly fixed = Array.from({ length: SIZE }, () => new Array<boolean>(SIZE).fill(false));

  constructor(data: readonly number[]) {
    for (let i = 0; i < SIZE; i++) {
      this.fix(6, i, i % 2 === 0);
      this.fix(i, 6, i % 2 === 0);
    }
    for (const [x, y] of [
      [3, 3],
      [SIZE - 4, 3],
      [3, SIZE - 4],
    ])
      this.rings(x, y, 4, [2, 4]);
    this.rings(ALIGNMENT_AT, ALIGNMENT_AT, 2, [1]);
    this.format();
    this.fill(data);
  }

  private fix(x: number, y: number, dark: boolean): void {
    if (x < 0 || y < 0 || x >= SIZE || y >= SIZE) return;
    this.dark[y][x] = dark;
    this.fixed[y][x] = true;
  }

  /** Squares around a centre; those at the light distances are white. */
  private rings(centreX: number, centreY: number, reach: number, light: readonly number[]): void {
    for (let dy = -reach; dy <= reach; dy++) {
      for (let dx = -reach; dx <= reach; dx++) {
        this.fix(centreX + dx, centreY + dy, !light.includes(Math.max(Math.abs(dx), Math.abs(dy))));
      }
    }
  }

  private format(): void {
    const bit = (i: number) => ((FORMAT_BITS >>> i) & 1) === 1;
    const besideCorner = [0, 1, 2, 3, 4, 5, 7, 8];
    for (let i = 0; i < 8; i++) this.fix(8, besideCorner[i], bit(i));
    for (let i = 8; i < 15; i++) this.fix(besideCorner[14 - i], 8, bit(i));
    for (let i = 0; i < 8; i++) this.fix(SIZE - 1 - i, 8, bit(i));
    for (let i = 8; i < 15; i++) this.fix(8, SIZE - 15 + i, bit(i));
    this.fix(8, SIZE - 8, true);
  }

  /** In columns of two from the right, up and down in turn, past the column of the timing marks. */
  private fill(data: readonly number[]): void {
    let at = 0;
    for (let column = 0; column < (SIZE - 1) / 2; column++) {
      const right = SIZE - 1 - 2 * column - (column >= (SIZE - 7) / 2 ? 1 : 0);
      for (let step = 0; step < SIZE; step++) {
        const y = column % 2 === 0 ? SIZE - 1 - step : step;
        for (const x of [right, right - 1]) {
          if (this.fixed[y][x]) continue;
          const bit = ((data[at >>> 3] ?? 0) >>> (7 - (at & 7))) & 1;
          at++;
          const isMasked = (x + y) % 2 === 0;
          this.dark[y][x] = (bit === 1) !== isMasked;
        }
      }
    }
  }
}

function pngChunk(type: string, body: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type), body]);
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(body.length);
  check.writeUInt32BE(crc32(content));
  return Buffer.concat([length, content, check]);
}

/** A PNG in base64. */
export function qrPicture(text: string): string {
  const { dark } = new Modules(codewords(text));
  const { pixelsPerModule, quietModules } = PICTURE;
  const side = (SIZE + 2 * quietModules) * pixelsPerModule;
  const moduleAt = (pixel: number) => Math.floor(pixel / pixelsPerModule) - quietModules;
  const rows = Array.from({ length: side }, (_, y) => {
    const row = Buffer.alloc(1 + side, 0xff);
    row[0] = 0;
    for (let x = 0; x < side; x++) if (dark[moduleAt(y)]?.[moduleAt(x)]) row[1 + x] = 0;
    return row;
  });
  const header = Buffer.alloc(13);
  header.writeUInt32BE(side, 0);
  header.writeUInt32BE(side, 4);
  header[8] = 8;
  const chunks = [
    pngChunk('IHDR', header),
    pngChunk('IDAT', deflateSync(Buffer.concat(rows))),
    pngChunk('IEND', Buffer.alloc(0)),
  ];
  return Buffer.concat([PNG_SIGNATURE, ...chunks]).toString('base64');
}
