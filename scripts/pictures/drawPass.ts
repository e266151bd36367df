// Draws the shop's pictures of the season pass: a ticket with the night road on it, and one for the levels that are sold.
// Run it with `npx tsx scripts/pictures/drawPass.ts` after a change, and commit what it writes.
import { join } from 'node:path';
import { type Canvas, createCanvas, GlobalFonts, type SKRSContext2D } from '@napi-rs/canvas';
import { ROOT, writePublicFile } from '../projectFiles';
import { paintNightRoad } from './nightRoad';

const FONT = 'node_modules/@fontsource/barlow-condensed/files/barlow-condensed-latin-700-normal.woff2';
const SIZE = { width: 360, height: 240 } as const;
/**
 * The ticket's middle is (34 + 146, 46 + 74) = (180, 120), the canvas's own, so the tilt turns it
 * on the spot. The tear falls at x = 34 + 292 − 78 = 248.
 */
const TICKET = { x: 34, y: 46, width: 292, height: 148, corner: 14, notch: 16, stub: 78 } as const;
const TILT = -0.09;
const COLOURS = { lamp: '#ffb640', ink: '#14120d', plate: '#f7f1e4', neon: '#c98bff' } as const;

/**
 * Only lays the path, clockwise from the end of the top left corner; the caller fills, clips or
 * strokes it. The notches run anticlockwise, which makes them bite into the ticket instead of
 * bulging out.
 */
function ticketShape(brush: SKRSContext2D): void {
  const { x, y, width, height, corner, notch, stub } = TICKET;
  const tear = x + width - stub;
  brush.beginPath();
  brush.moveTo(x + corner, y);
  brush.arc(tear, y, notch, Math.PI, 0, true);
  brush.arcTo(x + width, y, x + width, y + height, corner);
  brush.arcTo(x + width, y + height, x, y + height, corner);
  brush.arc(tear, y + height, notch, 0, Math.PI, true);
  brush.arcTo(x, y + height, x, y, corner);
  brush.arcTo(x, y, x + width, y, corner);
  brush.closePath();
}

/**
 * `x` is the text's middle, because `ticket` sets the alignment beforehand, and `y` is its
 * baseline.
 */
function write(brush: SKRSContext2D, text: string, size: number, x: number, y: number, colour: string): void {
  brush.font = `${size}px Sign`;
  brush.fillStyle = colour;
  brush.fillText(text, x, y);
}

/** The stub is torn off at the dashes. */
function paintStub(brush: SKRSContext2D, stubText: string): void {
  const { x, y, width, height, stub } = TICKET;
  const tear = x + width - stub;
  brush.fillStyle = COLOURS.lamp;
  brush.fillRect(tear, y, stub, height);
  brush.fillStyle = COLOURS.ink;
  // Eight dashes start at y = 70 to 168, and the last ends at 175, just short of the lower notch
  // at 178.
  for (let dash = y + 24; dash < y + height - 20; dash += 14) brush.fillRect(tear - 1.5, dash, 3, 7);
  write(brush, stubText, 54, tear + stub / 2, y + height / 2 + 19, COLOURS.ink);
}

function ticket(title: string, stubText: string): Canvas {
  const canvas = createCanvas(SIZE.width, SIZE.height);
  const brush = canvas.getContext('2d');
  const { x, y, width, height, stub } = TICKET;
  brush.textAlign = 'center';
  brush.translate(SIZE.width / 2, SIZE.height / 2);
  brush.rotate(TILT);
  brush.translate(-SIZE.width / 2, -SIZE.height / 2);

  brush.save();
  ticketShape(brush);
  // The glow has to come before the clip, which would cut it off. The blur then goes back to 0, or
  // the road's shapes would glow too.
  brush.shadowColor = COLOURS.neon;
  brush.shadowBlur = 22;
  brush.fill();
  brush.clip();
  brush.shadowBlur = 0;
  brush.translate(x, y);
  // The road is painted from the origin, hence the shift. Its nearest right lamp glows past the
  // 214 pixels it is given, so the stub is painted afterwards.
  paintNightRoad(brush, width - stub, height);
  brush.translate(-x, -y);
  paintStub(brush, stubText);
  brush.shadowColor = '#000';
  brush.shadowBlur = 10;
  write(brush, title, 60, x + (width - stub) / 2, y + 62, COLOURS.plate);
  brush.restore();

  // The road has replaced the path, so it is laid again. With the clip gone, the stroke keeps its
  // outer half.
  ticketShape(brush);
  brush.strokeStyle = COLOURS.plate;
  brush.lineWidth = 4;
  brush.stroke();
  return canvas;
}

GlobalFonts.registerFromPath(join(ROOT, FONT), 'Sign');
for (const [name, title, stubText] of [
  ['pass-s1', 'PASSE', 'S1'],
  ['pass-skip5', 'NÍVEIS', '+5'],
]) {
  writePublicFile(`shop/${name}.webp`, ticket(title, stubText).toBuffer('image/webp', 88));
}
