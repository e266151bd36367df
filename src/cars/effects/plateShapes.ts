/** The small drawings of a name plate: the podium's crown and medal, and the frame, stub and seal of a golden ticket. */
import {
  type Context2d,
  fillDisc,
  fillPolygon,
  fillRect,
  type Point,
  type Rect,
  tracePolygon,
  withStops,
} from '@/render/textures/brush';
import type { GradientStops } from '@/render/textures/GradTex';

/** A two-colour badge and the ink of its lettering. */
export interface BadgeStyle {
  from: string;
  to: string;
  ink: string;
}

type Fill = string | CanvasGradient;

export const BAND_HEIGHT = 56;
export const PLATE_GOLD = '#f3c552';
export const TICKET_OUTLINE = '#140d02';

// biome-ignore format: one drawing a line
const OUTLINES = {
  crown: [[3, 17.5], [2, 7.5], [7.2, 11.6], [12, 4.5], [16.8, 11.6], [22, 7.5], [21, 17.5]],
  sealMark: [[7.3, 8.2], [10.4, 8.2], [12.3, 14.3], [15.6, 8.2], [16.7, 8.2], [12.1, 16.6], [10.6, 16.6]],
} as const satisfies Record<string, readonly Point[]>;

// biome-ignore format: one gradient a line
const TICKET = {
  ground: [[0, '#36260a'], [0.5, '#150f06'], [1, '#070503']],
  glow: [[0, 'rgba(255,236,170,0.4)'], [1, 'rgba(255,236,170,0)']],
  border: [[0, '#fff4c2'], [0.25, '#c58a22'], [0.55, '#ffe08a'], [0.8, '#9a6614'], [1, PLATE_GOLD]],
  foil: [[0, '#fff4c2'], [0.45, PLATE_GOLD], [1, '#9a6614']],
} as const satisfies Record<string, GradientStops>;

/** A gradient along the diagonal of the box; a box without height or width makes it level or upright. */
export function gradientOver(context: Context2d, { x, y, w, h }: Rect, stops: GradientStops): CanvasGradient {
  return withStops(context.createLinearGradient(x, y, x + w, y + h), stops);
}

export function badgeGradient(context: Context2d, box: Rect, { from, to }: Omit<BadgeStyle, 'ink'>): CanvasGradient {
  return gradientOver(context, box, [
    [0, from],
    [1, to],
  ]);
}

export function traceRounded(context: Context2d, { x, y, w, h }: Rect, radius: number): void {
  context.beginPath();
  context.moveTo(x + radius, y);
  context.arcTo(x + w, y, x + w, y + h, radius);
  context.arcTo(x + w, y + h, x, y + h, radius);
  context.arcTo(x, y + h, x, y, radius);
  context.arcTo(x, y, x + w, y, radius);
  context.closePath();
}

export function strokePath(context: Context2d, style: Fill, width: number): void {
  context.strokeStyle = style;
  context.lineWidth = width;
  context.stroke();
}

/** The corners of a star with one tip straight up. */
function star(tips: number, outer: number, inner: number): Point[] {
  return Array.from({ length: 2 * tips }, (_, corner) => {
    const angle = (corner * Math.PI) / tips;
    const radius = corner % 2 === 0 ? outer : inner;
    return [radius * Math.sin(angle), -radius * Math.cos(angle)];
  });
}

/** A crown for the first place and a numbered medal for the others, in a box of 36 by 40 pixels. */
export function drawPodium(context: Context2d, x: number, y: number, place: number, style: BadgeStyle): void {
  const metal = badgeGradient(context, { x, y, w: 36, h: 40 }, style);
  if (place === 1) {
    const scale = 1.5;
    fillPolygon(context, metal, OUTLINES.crown, [x + 1, y], scale);
    fillRect(context, metal, x + 1 + 3 * scale, y + 19 * scale, 18 * scale, 2.4 * scale);
    return;
  }
  context.fillStyle = metal;
  context.beginPath();
  context.arc(x + 17, y + 20, 17, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = style.ink;
  context.fillText(String(place), x + 17, y + 21);
}

function chamferRectPath(context: Context2d, { x, y, w, h }: Rect, cut: number): void {
  // biome-ignore format: clockwise from the top left
  const corners: Point[] = [[cut, 0], [w - cut, 0], [w, cut], [w, h - cut], [w - cut, h], [cut, h], [0, h - cut], [0, cut]];
  tracePolygon(context, corners, [x, y]);
}

export function drawGoldTicketFrame(context: Context2d, x: number, y: number, w: number): void {
  const h = BAND_HEIGHT;
  const inset = (by: number): Rect => ({ x: x + by, y: y + by, w: w - 2 * by, h: h - 2 * by });
  chamferRectPath(context, inset(0), 12);
  context.fillStyle = gradientOver(context, { x, y, w: 0, h }, TICKET.ground);
  context.fill();
  context.save();
  context.clip();
  fillRect(context, withStops(context.createRadialGradient(x + 18, y, 0, x + 18, y, 90), TICKET.glow), x, y, 120, h);
  context.restore();

  chamferRectPath(context, inset(1.5), 11);
  strokePath(context, gradientOver(context, { x, y, w, h: 0 }, TICKET.border), 3);
  chamferRectPath(context, inset(6), 8);
  strokePath(context, 'rgba(243,197,82,0.6)', 1.2);
  fillPolygon(context, '#fff8d8', star(4, 7, 1.8 * Math.SQRT2), [x + w - 15, y + 3]);
}

export function drawTicketStub(context: Context2d, { x, y, w, h }: Rect): void {
  const notch = 3.5;
  const [right, bottom] = [w / 2, h / 2];
  context.save();
  context.translate(x + right, y + bottom);
  context.rotate(-0.12);
  context.beginPath();
  context.moveTo(-right, -bottom);
  context.lineTo(right, -bottom);
  context.arc(right, 0, notch, -Math.PI / 2, Math.PI / 2, true);
  context.lineTo(right, bottom);
  context.lineTo(-right, bottom);
  context.arc(-right, 0, notch, Math.PI / 2, -Math.PI / 2, true);
  context.fillStyle = gradientOver(context, { x: -right, y: -bottom, w, h }, TICKET.foil);
  context.fill();

  const perforation = 0.68 * w - right;
  context.setLineDash([2, 2]);
  context.beginPath();
  context.moveTo(perforation, 3 - bottom);
  context.lineTo(perforation, bottom - 3);
  strokePath(context, '#3a2606', 1.2);
  context.restore();
}

export function drawTicketSeal(context: Context2d, x: number, y: number, radius: number): void {
  fillDisc(context, TICKET_OUTLINE, x, y, radius + 2);
  const foil = gradientOver(context, { x: x - radius, y: y - radius, w: 2 * radius, h: 2 * radius }, TICKET.foil);
  fillPolygon(context, foil, star(16, radius, 0.87 * radius), [x, y]);
  // The mark is drawn on an icon's grid of 24 units.
  const scale = radius / 11.6;
  fillPolygon(context, '#1f1404', OUTLINES.sealMark, [x - 12 * scale, y - 12 * scale], scale);
}
