// Tells a real picture by its bytes, whatever its sender calls it: JPEG and WebP, from their first byte to their last.

const JPEG = { start: [0xff, 0xd8, 0xff], end: [0xff, 0xd9] } as const;
const WEBP = { headerBytes: 12, chunks: ['VP8 ', 'VP8L', 'VP8X'] } as const;

export function isJpeg(bytes: Buffer): boolean {
  const { start, end } = JPEG;
  const has = (part: readonly number[], at: number) => part.every((byte, index) => bytes[at + index] === byte);
  return bytes.length > start.length + end.length && has(start, 0) && has(end, bytes.length - end.length);
}

function isWebp(bytes: Buffer): boolean {
  if (bytes.length < WEBP.headerBytes + 8) return false;
  const word = (at: number) => bytes.toString('latin1', at, at + 4);
  const isWhole = bytes.readUInt32LE(4) + 8 === bytes.length;
  return word(0) === 'RIFF' && word(8) === 'WEBP' && WEBP.chunks.includes(word(WEBP.headerBytes) as 'VP8 ') && isWhole;
}

export const isPicture = (bytes: Buffer): boolean => isJpeg(bytes) || isWebp(bytes);
