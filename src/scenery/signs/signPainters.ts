/**
 * Paints the faces of road signs. Fitting a text can take milliseconds, so each painter is a generator that pauses
 * between its expensive steps and can be spread over frames.
 */
import { Color, MeshBasicMaterial } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { type Context2d, fillDisc, fillRect, strokeBorder } from '@/render/textures/brush';
import { atlasTexture, leaveToGpu, makeCanvas } from '@/render/textures/canvasTextures';

export type SignPainter = Generator<void, MeshBasicMaterial, void>;

export interface GuideSignText {
  /** The main line. */
  l1: string;
  /** The second line; may be empty. */
  l2: string;
  /** `left`, `right`, `uturn`, anything else for straight ahead, empty for none. */
  arrow: string;
}

/** Above 1, as if the face threw the headlights back. */
export const SIGN_BRIGHTNESS = { guide: 1.15, plain: 1.1 } as const;

const FONT_FAMILY = 'Segoe UI, Roboto, Arial, sans-serif';
const FIT = { stepPx: 2, abovePx: 10 } as const;
const GUIDE = { width: 1024, height: 256, green: '#0d6b3a', border: '#f2f2f2', ink: '#f5f5f5' } as const;
const ROUND = { size: 256, centre: 128 } as const;
const SIGN_WHITE = '#f4f4f0';
const SIGN_BLACK = '#1a1a1a';

/** Weights and sizes in pixels. */
const SIGN_FONT_WARM = [
  [800, 104],
  [800, 88],
  [700, 60],
  [900, 64],
  [900, 96],
  [800, 86],
  [800, 84],
  [700, 58],
  [800, 76],
  [700, 40],
  [800, 64],
  [800, 40],
] as const;
const SIGN_CHARSET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ ÁÂÃÉÊÍÓÔÕÚÇ 0123456789 abcdefghijklmnopqrstuvwxyz áâãéêíóôõúç ·';

export function signFont(weight: number, sizePx: number): string {
  return `${weight} ${sizePx}px ${FONT_FAMILY}`;
}

/** A surface whose text is centred on both axes. */
export function makeCanvas2d(width: number, height: number): [HTMLCanvasElement, Context2d] {
  const [canvas, context] = makeCanvas(width, height);
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  return [canvas, context];
}

/** With a way to paint it again, the sign is left to the GPU. */
export function signMaterial(
  canvas: HTMLCanvasElement,
  brightness = 1,
  repaint?: () => HTMLCanvasElement,
): MeshBasicMaterial {
  const map = atlasTexture(canvas);
  if (repaint) leaveToGpu(map, repaint);
  return new MeshBasicMaterial({ map, color: new Color().setScalar(brightness) });
}

/** Sets the largest font in which `text` fits, or the smallest that is still worth reading, and answers its size. */
export function* fitSignFont(
  context: Context2d,
  text: string,
  maxWidth: number,
  startPx: number,
  weight = 800,
): Generator<void, number, void> {
  for (let sizePx = startPx; ; sizePx -= FIT.stepPx) {
    context.font = signFont(weight, sizePx);
    if (context.measureText(text).width <= maxWidth || sizePx - FIT.stepPx <= FIT.abovePx) return sizePx;
    yield;
  }
}

/** Makes the browser load and shape the sign fonts before the first sign is waiting for them. */
export function* warmSignFonts(): Generator<void, void, void> {
  if (typeof document === 'undefined') return;
  const [, context] = makeCanvas(8, 8);
  for (const [weight, sizePx] of SIGN_FONT_WARM) {
    yield;
    context.font = signFont(weight, sizePx);
    context.measureText(SIGN_CHARSET);
  }
}

function strokeRing(context: Context2d, colour: string, radius: number, lineWidth: number): void {
  context.strokeStyle = colour;
  context.lineWidth = lineWidth;
  context.beginPath();
  context.arc(ROUND.centre, ROUND.centre, radius, 0, Math.PI * 2);
  context.stroke();
}

/** `reach` is how far the tip lies below the base. */
function fillArrowHead(context: Context2d, x: number, baseY: number, halfWidth: number, reach: number): void {
  context.beginPath();
  context.moveTo(x - halfWidth, baseY);
  context.lineTo(x, baseY + reach);
  context.lineTo(x + halfWidth, baseY);
  context.fill();
}

function paintArrow(context: Context2d, arrow: string): void {
  context.translate(110, GUIDE.height / 2);
  context.strokeStyle = GUIDE.ink;
  context.lineWidth = 18;
  context.lineCap = 'round';
  context.beginPath();
  if (arrow === 'uturn') {
    context.moveTo(30, 70);
    context.arc(0, -10, 30, 0, Math.PI, true);
    context.lineTo(-30, 40);
    context.stroke();
    fillArrowHead(context, -30, 30, 30, 45);
    return;
  }
  if (arrow === 'right') context.rotate(Math.PI / 2);
  if (arrow === 'left') context.rotate(-Math.PI / 2);
  context.moveTo(0, 70);
  context.lineTo(0, -30);
  context.stroke();
  fillArrowHead(context, 0, -20, 45, -60);
}

function* paintGuideFace({ l1, l2, arrow }: GuideSignText, half: boolean): Generator<void, HTMLCanvasElement> {
  const { width, height } = GUIDE;
  const scale = half ? 0.5 : 1;
  const [canvas, context] = makeCanvas2d(width * scale, height * scale);
  context.scale(scale, scale);
  fillRect(context, GUIDE.green, 0, 0, width, height);
  strokeBorder(context, { width, height, color: GUIDE.border, line: 10, inset: 14 });
  context.fillStyle = GUIDE.ink;
  context.textAlign = 'left';
  const left = arrow ? 210 : 60;
  const room = width - left - 50;
  yield;

  yield* fitSignFont(context, l1, room, l2 ? 88 : 104);
  context.fillText(l1, left, l2 ? 96 : 132);
  if (l2) {
    yield;
    yield* fitSignFont(context, l2, room, 60, 700);
    context.fillText(l2, left, 180);
  }
  if (arrow) paintArrow(context, arrow);
  return canvas;
}

/** The green sign over or beside the highway. */
export function* paintGuideSign(text: GuideSignText, half: boolean): SignPainter {
  const canvas = yield* paintGuideFace(text, half);
  return signMaterial(canvas, SIGN_BRIGHTNESS.guide, () => runSync(paintGuideFace(text, half)));
}

function paintEndOfLimits(context: Context2d): void {
  context.save();
  context.beginPath();
  context.arc(ROUND.centre, ROUND.centre, 112, 0, Math.PI * 2);
  context.clip();
  context.strokeStyle = SIGN_BLACK;
  context.lineWidth = 9;
  context.beginPath();
  for (let bar = -2; bar <= 2; bar++) {
    context.moveTo(40 + 22 * bar, 250);
    context.lineTo(250 + 22 * bar, 40);
  }
  context.stroke();
  context.restore();
  strokeRing(context, SIGN_BLACK, 118, 6);
}

/** The speed limit, or its end when `kind` is `unlimited`. */
export function* paintRoundSign(kind: string): SignPainter {
  yield;
  const { size, centre } = ROUND;
  const [canvas, context] = makeCanvas2d(size, size);
  fillDisc(context, SIGN_WHITE, centre, centre, 120);
  if (kind === 'unlimited') {
    paintEndOfLimits(context);
  } else {
    strokeRing(context, '#d0202a', 104, 26);
    context.fillStyle = '#111';
    context.font = signFont(900, 96);
    context.fillText('110', centre, 134);
  }
  const material = signMaterial(canvas, SIGN_BRIGHTNESS.plain);
  material.transparent = true;
  return material;
}

/** The white panel with one line of text that hangs under another sign. */
export function* paintPlainSign(text: string): SignPainter {
  const [canvas, context] = makeCanvas2d(512, 128);
  fillRect(context, SIGN_WHITE, 0, 0, canvas.width, canvas.height);
  strokeBorder(context, { width: canvas.width, height: canvas.height, color: SIGN_BLACK, line: 8, inset: 6 });
  context.fillStyle = '#111';
  yield;
  yield* fitSignFont(context, text, 460, 64, 900);
  context.fillText(text, canvas.width / 2, 68);
  return signMaterial(canvas, SIGN_BRIGHTNESS.plain);
}
