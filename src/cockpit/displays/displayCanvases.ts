/** What the cabin's screens never change: their scales, labels and map, painted once, and the digits to write with. */
import { CanvasTexture, type Texture } from 'three';
import { once } from '@/base/loading/once';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';

/**
 * Paints two sorts of texture that the display shader combines: a background for each kind of
 * screen, and one strip of glyphs. `displayBackground` sizes a canvas by the kind's aspect, lays a
 * dark gradient, then hands a `ScreenPainter` to the painter that `PAINTERS` names. The shader
 * adds needles, bars and numbers on top by its own copies of the same proportions, so a dial,
 * column or frame moved here must be moved there too. Canvas heights count from the top, the
 * shader's from the bottom: the dial's centre is 0.48 here and 0.52 there.
 */
export type DisplayKind = 'cluster' | 'gt' | 'center';

/** Width over height. */
export const DISPLAY_ASPECT: Readonly<Record<DisplayKind, number>> = { cluster: 2.7, gt: 2.1, center: 1.75 };

const FONTS = '"Segoe UI", "Roboto", "Helvetica Neue", Arial, sans-serif';
/** Screens are read at a slant. */
const ANISOTROPY = 8;

/**
 * The order is a contract: the shader takes digit 7 from cell 7, so the ten digits must come first
 * and in sequence.
 */
const DIGIT_GLYPHS = '0123456789N-';
/** The shader finds a digit by its number, in an atlas of a power of two of cells. */
export const ATLAS_CELLS = 16;
const CELL = { width: 96, height: 144, baseline: 0.54, squeeze: 0.92 } as const;

export const digitAtlas = once((): Texture => {
  const [canvas, context] = makeCanvas(ATLAS_CELLS * CELL.width, CELL.height);
  context.fillStyle = '#000';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = '#fff';
  context.font = `italic 700 130px ${FONTS}`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const [i, glyph] of [...DIGIT_GLYPHS].entries()) {
    // `setTransform` replaces the previous matrix, so the squeeze does not add up from glyph to
    // glyph. The origin lands in the middle of the cell: glyph 3 is centred at 3.5 * 96 = 336 px.
    context.setTransform(CELL.squeeze, 0, 0, 1, (i + 0.5) * CELL.width, CELL.baseline * CELL.height);
    context.fillText(glyph, 0, 0);
  }
  // No colour space is set, so the shader reads the red channel as plain coverage, 0 for black and
  // 1 for white.
  const atlas = new CanvasTexture(canvas);
  atlas.anisotropy = ANISOTROPY;
  return atlas;
});

/** Paints with the screen's height as the unit of length, which `h` is, and `w` its width. */
class ScreenPainter {
  constructor(
    readonly context: CanvasRenderingContext2D,
    readonly w: number,
    readonly h: number,
  ) {}

  /**
   * Only `size` is a share of the height; `x` and `y` are canvas pixels. The alignment is whatever
   * the context holds at the time.
   */
  text(text: string, x: number, y: number, size: number, colour: string, weight = 600): void {
    const { context, h } = this;
    context.font = `${weight} ${Math.round(size * h)}px ${FONTS}`;
    context.fillStyle = colour;
    context.fillText(text, x, y);
  }

  /**
   * `draw` only adds to the path. The path is begun before it and stroked once after it, and
   * `width` is in pixels.
   */
  stroke(colour: string | CanvasGradient, width: number, draw: (context: CanvasRenderingContext2D) => void): void {
    const { context } = this;
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.beginPath();
    draw(context);
    context.stroke();
  }
}

/**
 * Angles run clockwise on a canvas: from the lower left, over the top, to the lower right, with a
 * quarter turn open below. Forty ticks with a label at every fifth give the numbers 0 to 8.
 */
const DIAL = { ticks: 40, labelEvery: 5, redFrom: 0.875, startsAt: 0.75 * Math.PI, sweep: 1.5 * Math.PI } as const;

function paintDial(painter: ScreenPainter): void {
  const { w, h } = painter;
  const [x, y, radius] = [w / 2, 0.48 * h, 0.44 * h];
  // A stroke spreads to both sides of its path, so a radius of 0.405 h and a width of 0.07 h cover
  // 0.37 to 0.44 h, the very ring that the shader fills.
  painter.stroke('rgba(120,140,170,0.16)', 0.07 * h, (line) =>
    line.arc(x, y, radius - 0.035 * h, DIAL.startsAt, DIAL.startsAt + DIAL.sweep),
  );
  for (let tick = 0; tick <= DIAL.ticks; tick++) {
    const share = tick / DIAL.ticks;
    const angle = DIAL.startsAt + DIAL.sweep * share;
    const major = tick % DIAL.labelEvery === 0;
    // Strictly greater: tick 35 is exactly 0.875 and stays plain, as does its label 7. Ticks 36 to
    // 40 and label 8 are red.
    const red = share > DIAL.redFrom;
    const at = (inward: number) => {
      const reach = radius - inward * h;
      return [x + reach * Math.cos(angle), y + reach * Math.sin(angle)] as const;
    };
    const plain = major ? 'rgba(230,236,245,0.85)' : 'rgba(200,210,225,0.45)';
    painter.stroke(red ? 'rgba(255,70,70,0.9)' : plain, (major ? 0.009 : 0.005) * h, (line) => {
      line.moveTo(...at(major ? 0.115 : 0.095));
      line.lineTo(...at(0.08));
    });
    if (!major) continue;
    const colour = red ? 'rgba(255,90,90,0.95)' : 'rgba(220,228,240,0.8)';
    painter.text(String(tick / DIAL.labelEvery), ...at(0.165), 0.06, colour);
  }
  painter.text('km/h', x, 0.68 * h, 0.055, 'rgba(170,185,205,0.75)');
  painter.text('x1000 rpm', x, 0.81 * h, 0.04, 'rgba(150,165,190,0.55)');
}

function paintCluster(painter: ScreenPainter): void {
  const { w, h } = painter;
  paintDial(painter);
  // The dial keeps 1.08 heights in the middle and the rest is halved: (2.7 - 1.08) / 2 = 0.81
  // heights a side. The shader works out its `column` in the same way.
  const side = (w - 1.08 * h) / 2;
  painter.stroke('rgba(120,140,170,0.12)', 2, (line) => {
    for (const x of [side, w - side]) {
      line.moveTo(x, 0.12 * h);
      line.lineTo(x, 0.88 * h);
    }
  });
  painter.text('NITRO', side / 2, 0.12 * h, 0.06, 'rgba(170,185,205,0.75)', 700);
  painter.text('MARCHA', w - side / 2, 0.12 * h, 0.06, 'rgba(170,185,205,0.75)', 700);
}

function paintWheelScreen(painter: ScreenPainter): void {
  const { w, h } = painter;
  // The labels stand at 0.16 and 0.84 of the width because the shader centres the speed and the
  // nitro gauge there.
  painter.text('KM/H', 0.16 * w, 0.82 * h, 0.08, 'rgba(150,165,190,0.6)', 700);
  painter.text('N2O', 0.84 * w, 0.82 * h, 0.08, 'rgba(150,165,190,0.6)', 700);
  painter.stroke('rgba(120,140,170,0.18)', 2, (line) => line.rect(0.3 * w, 0.14 * h, 0.4 * w, 0.74 * h));
}

function paintMap(painter: ScreenPainter): void {
  const { context, w, h } = painter;
  painter.stroke('rgba(70,90,120,0.35)', 3, (line) => {
    for (let street = 0; street < 9; street++) {
      const y = h * (0.1 + 0.11 * street);
      // The sine of the index bends each street differently, yet gives the same map at every
      // painting.
      line.moveTo(0, y + 20 * Math.sin(street));
      line.bezierCurveTo(0.3 * w, y - 40, 0.6 * w, y + 50, w, y - 10);
    }
    for (let street = 0; street < 7; street++) {
      const x = w * (0.08 + 0.15 * street);
      line.moveTo(x, 0);
      line.bezierCurveTo(x + 40, 0.3 * h, x - 30, 0.7 * h, x + 20, h);
    }
  });
  const route = context.createLinearGradient(0, h, w, 0);
  route.addColorStop(0, '#3fd2ff');
  route.addColorStop(1, '#b44dff');
  context.lineCap = 'round';
  painter.stroke(route, 10, (line) => {
    line.moveTo(0.5 * w, 0.95 * h);
    line.bezierCurveTo(0.48 * w, 0.6 * h, 0.62 * w, 0.45 * h, 0.58 * w, 0.08 * h);
  });
  paintArrow(painter);
  // The header comes after streets, route and arrow, since it has to cover the route's upper end
  // at 0.08 h.
  context.fillStyle = 'rgba(8,12,20,0.85)';
  context.fillRect(0, 0, w, 0.13 * h);
  context.textAlign = 'left';
  painter.text('Rodovia corvena  ·  sentido litoral', 0.04 * w, 0.065 * h, 0.065, 'rgba(220,230,245,0.9)');
  context.textAlign = 'right';
  painter.text('N', 0.96 * w, 0.065 * h, 0.065, 'rgba(220,230,245,0.9)');
}

/** The car. */
function paintArrow({ context, w, h }: ScreenPainter): void {
  context.fillStyle = '#fff';
  context.beginPath();
  context.moveTo(0.5 * w, 0.78 * h);
  context.lineTo(0.47 * w, 0.86 * h);
  context.lineTo(0.5 * w, 0.84 * h);
  context.lineTo(0.53 * w, 0.86 * h);
  context.fill();
}

const PAINTERS: Readonly<Record<DisplayKind, (painter: ScreenPainter) => void>> = {
  cluster: paintCluster,
  gt: paintWheelScreen,
  center: paintMap,
};

/**
 * Paints anew at each call; `displayMaterial` keeps its material for each kind, and so calls this
 * once per kind.
 */
export function displayBackground(kind: DisplayKind): Texture {
  const h = kind === 'center' ? 512 : 384;
  const w = Math.round(h * DISPLAY_ASPECT[kind]);
  const [canvas, context] = makeCanvas(w, h);
  const night = context.createLinearGradient(0, 0, 0, h);
  night.addColorStop(0, '#05070c');
  night.addColorStop(1, '#020305');
  context.fillStyle = night;
  context.fillRect(0, 0, w, h);
  // `ScreenPainter.text` relies on these two settings, so they must come before the painter runs.
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  PAINTERS[kind](new ScreenPainter(context, w, h));
  const texture = atlasTexture(canvas);
  texture.anisotropy = ANISOTROPY;
  return texture;
}
