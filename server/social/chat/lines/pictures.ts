// The staff's pictures. What counts is in the bytes: a real JPEG or WebP, as large as it says itself.
import { isJpeg, isPicture } from '../../../feedback/pictureBytes';
import type { Picture } from './chatLines';

const LONGEST_SIDE = 4096;

/** The markers that begin a frame of a JPEG, which holds its size; the others between them are tables. */
const isFrameMarker = (marker: number): boolean =>
  marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);

function jpegSize(bytes: Buffer): [number, number] | null {
  for (let at = 2; at + 9 < bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    if (bytes[at] !== 0xff) return null;
    if (isFrameMarker(bytes[at + 1])) return [bytes.readUInt16BE(at + 7), bytes.readUInt16BE(at + 5)];
  }
  return null;
}

/** Each of the three forms of a WebP keeps its size in a way of its own: extended, lossy and lossless. */
function webpSize(bytes: Buffer): [number, number] | null {
  if (bytes.length < 30) return null;
  const chunk = bytes.toString('latin1', 12, 16);
  if (chunk === 'VP8X') return [bytes.readUIntLE(24, 3) + 1, bytes.readUIntLE(27, 3) + 1];
  if (chunk === 'VP8 ') return [bytes.readUInt16LE(26) & 0x3fff, bytes.readUInt16LE(28) & 0x3fff];
  const packed = bytes.readUInt32LE(21);
  return [(packed & 0x3fff) + 1, ((packed >> 14) & 0x3fff) + 1];
}

/** Null for whatever is no picture. */
export function pictureOf(base64: string): Picture | null {
  const bytes = Buffer.from(base64, 'base64');
  if (!isPicture(bytes)) return null;
  const isJpg = isJpeg(bytes);
  const [w, h] = (isJpg ? jpegSize(bytes) : webpSize(bytes)) ?? [0, 0];
  const isSized = Math.min(w, h) > 0 && Math.max(w, h) <= LONGEST_SIDE;
  return isSized ? { w, h, mime: isJpg ? 'image/jpeg' : 'image/webp' } : null;
}
