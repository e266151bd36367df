/**
 * Paints the label that floats over a car: the driver's name behind a mark, podium, tag chips and clan pennant.
 * It knows no tag or clan by name: the caller hands in what each looks like.
 */
import { type Context2d, fillDisc, fillPolygon, type Rect } from '@/render/textures/brush';
import type { GradientStops } from '@/render/textures/GradTex';
import {
  BAND_HEIGHT,
  type BadgeStyle,
  badgeGradient,
  drawGoldTicketFrame,
  drawPodium,
  drawTicketSeal,
  drawTicketStub,
  gradientOver,
  PLATE_GOLD,
  strokePath,
  TICKET_OUTLINE,
  traceRounded,
} from './plateShapes';

interface PlateChip extends BadgeStyle {
  /** The tag's id. */
  id: string;
  label: string;
  /** Paints the chip's face in place of its gradient, as the ranked tags do. Answers whether it did. */
  paint?: (context: Context2d, box: Rect) => boolean;
}

export interface NamePlateOpts {
  chips?: readonly PlateChip[];
  /** Places 1 to 3; any other shows nothing. */
  podium?: BadgeStyle & { place: number };
  /** A `light` pennant gets dark lettering. */
  clan?: { text: string; color: string; light: boolean };
  /** The colours of a staff member, influencer or supporter, for the border and the mark. */
  role?: Omit<BadgeStyle, 'ink'>;
  vip?: boolean;
  /** A gold name; a VIP has one unless this says otherwise. */
  gold?: boolean;
  /** A smoky silver name, which is never gold. */
  silver?: boolean;
  /** The golden ticket. */
  gt?: boolean;
  /** A VIP's title, shown above the band where the canvas is tall enough. */
  title?: string;
  /** Draws the icon of the player's platform about a point. */
  platformIcon?: (context: Context2d, x: number, y: number, size: number, color: string) => void;
}

/** What leads the name: a diamond for a player, nothing for a character, else a dot. */
export type MarkKind = 'player' | 'npc' | 'dot';

/** The band being drawn. */
interface Plate {
  context: Context2d;
  opts: NamePlateOpts;
  gold: boolean;
  left: number;
  top: number;
  width: number;
}

/** Something that stands between the mark and the name. */
interface Badge {
  /** Its width with the gap after it. */
  step: number;
  draw(left: number, top: number): void;
}

const FAMILY = 'Segoe UI, Roboto, sans-serif';
const FONTS = {
  badge: `900 22px ${FAMILY}`,
  name: `700 34px ${FAMILY}`,
  ticketName: `800 34px ${FAMILY}`,
  title: `italic 800 28px ${FAMILY}`,
} as const;

/** In pixels, from the band's top left corner. */
const BAND = { middle: BAND_HEIGHT / 2, textY: 29, markX: 22, badgesX: 34, padding: 48, margin: 8 } as const;
const BADGE = { top: 12, height: 32, gap: 8, chipPadding: 20, pennantPadding: 16, podiumStep: 42 } as const;
const TICKET_ROOM = { stub: 14, seal: 48, icon: 30 } as const;
const TALL_CANVAS = 110;
const ICON_SIZE = 20;

const SPARKLE_COLORS: ReadonlyMap<string, string> = new Map([
  ['ghost', 'rgba(150,205,255,0.9)'],
  ['t333', 'rgba(220,232,255,0.7)'],
  ['ghostg', 'rgba(120,255,200,0.9)'],
  ['ceo', 'rgba(255,215,106,0.95)'],
]);
// biome-ignore format: one table a line
const DECOR = {
  /** Share of the chip's width, and pixels below the band's top. */
  sparkles: [[0.18, 9], [0.5, 5], [0.82, 8]],
  /** Share of the name's width from its middle, pixels below the band's top, and radius. */
  smoke: [[-0.32, 8, 7], [-0.08, 3, 9], [0.18, 6, 8], [0.4, 2, 6]],
  diamond: [[0, -10], [8, 0], [0, 10], [-8, 0]],
} as const;
// biome-ignore format: one gradient a line
const LETTERING = {
  silver: [[0, '#f4f7fb'], [0.45, '#b9c3cf'], [0.6, '#ffffff'], [1, '#9aa6b4']],
  ticket: [[0, '#fff8d8'], [0.4, '#ffe08a'], [0.55, PLATE_GOLD], [0.68, '#c58a22'], [1, '#ffe7a3']],
} as const satisfies Record<string, GradientStops>;

function fillRounded(context: Context2d, fill: string | CanvasGradient, box: Rect, radius: number): void {
  traceRounded(context, box, radius);
  context.fillStyle = fill;
  context.fill();
}

function write(context: Context2d, fill: string | CanvasGradient, text: string, x: number, y: number): void {
  context.fillStyle = fill;
  context.fillText(text, x, y);
}

function drawSparkles(context: Context2d, box: Rect, bandTop: number, color: string): void {
  context.save();
  context.shadowColor = color;
  context.shadowBlur = 10;
  traceRounded(context, box, 8);
  strokePath(context, color, 2);
  for (const [share, down] of DECOR.sparkles) fillDisc(context, color, box.x + share * box.w, bandTop + down, 2);
  context.restore();
}

function chipBadge(context: Context2d, chip: PlateChip): Badge {
  const w = context.measureText(chip.label).width + BADGE.chipPadding;
  const draw = (x: number, top: number) => {
    const box = { x, y: top + BADGE.top, w, h: BADGE.height };
    if (!chip.paint?.(context, box)) fillRounded(context, badgeGradient(context, { ...box, h: 0 }, chip), box, 8);
    const sparkle = SPARKLE_COLORS.get(chip.id);
    if (sparkle) drawSparkles(context, box, top, sparkle);
    write(context, chip.ink, chip.label, x + w / 2, top + BAND.textY);
  };
  return { step: w + BADGE.gap, draw };
}

function pennantBadge(context: Context2d, { text, color, light }: NonNullable<NamePlateOpts['clan']>): Badge {
  const w = context.measureText(text).width + BADGE.pennantPadding;
  const draw = (x: number, top: number) => {
    // biome-ignore format: clockwise from the top left
    const outline = [[0, 0], [w, 0], [w, 22], [w - 8, BADGE.height], [0, BADGE.height]] as const;
    fillPolygon(context, color, outline, [x, top + BADGE.top]);
    write(context, light ? '#1a1405' : '#ffffff', text, x + w / 2, top + BAND.textY);
  };
  return { step: w + BADGE.gap, draw };
}

/** Left to right. Measures with the context's font. */
function badgesOf(context: Context2d, { podium, chips = [], clan }: NamePlateOpts): Badge[] {
  const badges: Badge[] = [];
  if (podium && [1, 2, 3].includes(podium.place)) {
    badges.push({ step: BADGE.podiumStep, draw: (x, top) => drawPodium(context, x, top + 8, podium.place, podium) });
  }
  for (const chip of chips) if (chip.id !== 'gt') badges.push(chipBadge(context, chip));
  if (clan) badges.push(pennantBadge(context, clan));
  return badges;
}

function drawPill({ context, opts, gold, left, top, width }: Plate): void {
  fillRounded(context, 'rgba(8, 12, 24, 0.72)', { x: left, y: top, w: width, h: BAND_HEIGHT }, BAND.middle);
  const border = gold ? PLATE_GOLD : opts.silver ? '#c9d3de' : opts.role?.to;
  if (border) strokePath(context, border, 4);
}

function drawMark({ context, opts, gold, left, top }: Plate, kind: MarkKind): void {
  const [x, y] = [left + BAND.markX, top + BAND.middle];
  const iconColor = gold ? PLATE_GOLD : (opts.role?.from ?? '#3fe0ff');
  const color = opts.silver ? '#dfe6ee' : iconColor;
  if (opts.platformIcon) opts.platformIcon(context, x, y, ICON_SIZE, iconColor);
  else if (kind === 'player') fillPolygon(context, color, DECOR.diamond, [x, y]);
  else if (kind === 'dot') fillDisc(context, color, x, y, 6);
}

function drawSilverName({ context, top }: Plate, name: string, middle: number, width: number): void {
  context.save();
  context.globalAlpha = 0.35;
  context.fillStyle = '#dfe8f2';
  for (const [share, down, radius] of DECOR.smoke) {
    context.beginPath();
    context.ellipse(middle + share * width, top + down, 1.4 * radius, 0.7 * radius, 0, 0, 2 * Math.PI);
    context.fill();
  }
  context.globalAlpha = 1;
  context.shadowColor = 'rgba(200,220,255,0.55)';
  context.shadowBlur = 8;
  const sheen = gradientOver(context, { x: middle - width / 2, y: top, w: width, h: BAND_HEIGHT }, LETTERING.silver);
  write(context, sheen, name, middle, top + BAND.textY);
  context.restore();
}

function drawTicketName({ context, opts, top }: Plate, name: string, middle: number, width: number): void {
  context.lineJoin = 'round';
  context.lineWidth = 5;
  context.strokeStyle = TICKET_OUTLINE;
  context.strokeText(name, middle, top + BAND.textY);
  const foil = gradientOver(context, { x: 0, y: top + 12, w: 0, h: 34 }, LETTERING.ticket);
  write(context, foil, name, middle, top + BAND.textY);
  const right = middle + width / 2;
  drawTicketSeal(context, right + 26, top + BAND.middle, 18);
  opts.platformIcon?.(context, right + 60, top + BAND.middle, ICON_SIZE, PLATE_GOLD);
}

function drawBackground(plate: Plate, mark: MarkKind): void {
  const { context, left, top } = plate;
  if (plate.opts.gt) {
    drawGoldTicketFrame(context, left, top, plate.width);
    drawTicketStub(context, { x: left + 13, y: top + 18, w: 26, h: 20 });
  } else {
    drawPill(plate);
    drawMark(plate, mark);
  }
}

function drawName(plate: Plate, name: string, middle: number, width: number): void {
  if (plate.opts.gt) drawTicketName(plate, name, middle, width);
  else if (plate.opts.silver) drawSilverName(plate, name, middle, width);
  else write(plate.context, plate.gold ? '#ffd76a' : '#ffffff', name, middle, plate.top + BAND.textY);
}

function drawTitle(context: Context2d, title: string, canvasWidth: number): void {
  context.font = FONTS.title;
  const w = Math.min(canvasWidth - 20, context.measureText(title).width + 34);
  const box = { x: (canvasWidth - w) / 2, y: 6, w, h: 40 };
  fillRounded(context, badgeGradient(context, { ...box, h: 0 }, { from: PLATE_GOLD, to: '#ffdf8a' }), box, 20);
  write(context, '#2a1c00', title, canvasWidth / 2, 27);
}

/** Repaints the target's canvas. A band too wide for it shrinks as a whole. Answers the band's width in pixels. */
export function drawNamePlate(
  target: { image: HTMLCanvasElement; needsUpdate: boolean },
  name: string,
  opts: NamePlateOpts = {},
  mark: MarkKind = 'dot',
): number {
  const canvas = target.image;
  const context = canvas.getContext('2d');
  if (!context) return 0;
  context.clearRect(0, 0, canvas.width, canvas.height);
  context.textAlign = 'center';
  context.textBaseline = 'middle';

  const nameFont = opts.gt ? FONTS.ticketName : FONTS.name;
  context.font = nameFont;
  const nameWidth = context.measureText(name).width;
  context.font = FONTS.badge;
  const badges = badgesOf(context, opts);
  const inset = opts.gt ? TICKET_ROOM.stub : 0;
  const afterName = opts.gt ? TICKET_ROOM.seal + (opts.platformIcon ? TICKET_ROOM.icon : 0) : 0;
  const width = badges.reduce((sum, { step }) => sum + step, nameWidth + BAND.padding + inset + afterName);

  const tall = canvas.height >= TALL_CANVAS;
  const top = tall ? canvas.height - BAND_HEIGHT - BAND.margin : BAND.margin;
  const gold = Boolean(opts.gt || ((opts.gold ?? opts.vip) && !opts.silver));
  const plate: Plate = { context, opts, gold, left: (canvas.width - width) / 2, top, width };
  const shrink = Math.min(1, (canvas.width - BAND.margin) / width);

  context.save();
  context.setTransform(shrink, 0, 0, shrink, ((1 - shrink) * canvas.width) / 2, (1 - shrink) * (top + BAND.middle));
  drawBackground(plate, mark);
  let cursor = plate.left + BAND.badgesX + inset;
  for (const badge of badges) {
    badge.draw(cursor, top);
    cursor += badge.step;
  }
  context.font = nameFont;
  drawName(plate, name, cursor + 4 + nameWidth / 2, nameWidth);
  context.restore();

  if (tall && opts.vip && opts.title) drawTitle(context, opts.title, canvas.width);
  target.needsUpdate = true;
  return width * shrink;
}
