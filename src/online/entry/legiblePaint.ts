/** Lifts a paint that would vanish on the dark ground towards grey. It takes and answers `#rrggbb`. */
import { luminance } from '@/base/cssColor';
import { lerp } from '@/base/maths';

const DARK_BELOW = 0.22;
const GREY = 112;
const MOST = 0.85;

export function legiblePaint(color: string): string {
  const hex = Number.parseInt(color.slice(1), 16);
  const channels = [16, 8, 0].map((shift) => (hex >> shift) & 0xff);
  const [r, g, b] = channels;
  const light = luminance({ r, g, b }) / 0xff;
  if (light >= DARK_BELOW) return color;
  const share = MOST * ((DARK_BELOW - light) / DARK_BELOW);
  const lifted = channels.map((channel) => Math.round(lerp(channel, GREY, share)));
  return `#${lifted.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}
