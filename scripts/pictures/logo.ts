// The wordmark: seven wide letters of road paint that lean into the wind, a lane line under them, and the three
// arrows of a curve marker. The letters are strokes of our own, not a typeface.
import { Path2D, type SKRSContext2D } from '@napi-rs/canvas';

export const LOGO = { width: 900, height: 155 } as const;
export const COLOURS = {
  paint: '#f6f1e4',
  neon: '#8b3dff',
  neonText: '#b690ff',
  lamp: '#ffb640',
  asphalt: '#08090a',
} as const;

const LETTER = { height: 100, stroke: 24, gap: 15 } as const;
const LEAN = Math.tan((16 * Math.PI) / 180);

/** Each letter's width and its middle line. Diagonals run past the top and the bottom, where they are cut flat. */
const LETTERS: Record<string, readonly [width: number, line: string]> = {
  C: [82, 'M82 12H34Q12 12 12 34V66Q12 88 34 88H82'],
  O: [92, 'M34 12H58Q80 12 80 34V66Q80 88 58 88H34Q12 88 12 66V34Q12 12 34 12Z'],
  R: [88, 'M12 100V12H56Q76 12 76 34Q76 56 56 56H12M46 56L82 112'],
  V: [88, 'M5 -12L44 102L83 -12'],
  E: [78, 'M78 12H12V88H78M12 50H68'],
  N: [90, 'M12 100V0M78 100V0M9 -6L81 106'],
  A: [94, 'M6 112L47 -2L88 112M24 76H70'],
};

export function lean(brush: SKRSContext2D, height: number): void {
  brush.transform(1, 0, -LEAN, 1, LEAN * height, 0);
}

/** Answers the width of the word. */
export function paintWord(brush: SKRSContext2D, word: string): number {
  brush.save();
  brush.clip(new Path2D(`M-50 0H2000V${LETTER.height}H-50Z`));
  brush.strokeStyle = COLOURS.paint;
  brush.lineWidth = LETTER.stroke;
  brush.miterLimit = 8;
  let width = 0;
  for (const letter of word) {
    const [letterWidth, line] = LETTERS[letter];
    brush.stroke(new Path2D(line));
    brush.translate(letterWidth + LETTER.gap, 0);
    width += letterWidth + LETTER.gap;
  }
  brush.restore();
  return width - LETTER.gap;
}

export function paintLaneLine(brush: SKRSContext2D, width: number, dashes: number): void {
  const gap = 14;
  const pitch = (width + gap) / dashes;
  brush.fillStyle = COLOURS.lamp;
  for (let dash = 0; dash < dashes; dash++) brush.fillRect(dash * pitch, LETTER.height + 16, pitch - gap, 10);
}

function paintChevrons(brush: SKRSContext2D, left: number): void {
  brush.save();
  brush.translate(left, 0);
  brush.fillStyle = COLOURS.neonText;
  for (const opacity of [1, 0.66, 0.36]) {
    brush.globalAlpha = opacity;
    brush.fill(new Path2D('M0 0H26L58 50L26 100H0L32 50Z'));
    brush.translate(43, 0);
  }
  brush.restore();
}

/** Fills `LOGO`'s box from the brush's origin. */
export function paintLogo(brush: SKRSContext2D): void {
  brush.save();
  brush.translate(14, 14);
  lean(brush, LETTER.height);
  const width = paintWord(brush, 'CORVENA');
  paintChevrons(brush, width + 16);
  paintLaneLine(brush, width, 7);
  brush.restore();
}
