/** The painted skins of the avenue: blocks of flats, the glass bands of an office tower, and a wall of graffiti. */
import type { Texture } from 'three';
import { textSeededRandom } from '@/base/seededGenerators';
import { fillDisc, fillRect } from '@/render/textures/brush';
import { kitCanvas, kitCanvasTexture } from '@/scenery/kit/kitCanvas';

type Context = CanvasRenderingContext2D;
/**
 * Each call moves the sequence on, so adding, dropping or reordering a draw changes everything
 * painted after it.
 */
type Draw = ReturnType<typeof textSeededRandom>;

/** One repeat of the facade covers 12 × 24 m. */
const RESIDENCE = { width: 256, height: 512, pxPerM: 256 / 12, storeys: 8, storeyM: 3, stains: 40 } as const;
/**
 * A storey is 256 / 5 = 51.2 px high, and the 18.4 px spandrel leaves 32.8 px of glass.
 */
const BANDS = { px: 256, storeys: 5, spandrelPx: 18.4, panePx: 32, mullionEveryPx: 16 } as const;
const GRAFFITI = { width: 512, height: 128, blotches: 80, tags: 9, strokes: 5 } as const;
const SPRAY_COLORS = ['#ff3d7f', '#22d3ee', '#a3e635', '#facc15', '#a78bfa', '#fb923c', '#f43f5e', '#34d399'];

function seededTexture(
  width: number,
  height: number,
  seed: string,
  paint: (ctx: Context, draw: Draw) => void,
): Texture {
  // Runs once now and again whenever the texture is repainted. The generator is made in here so
  // that each run starts from the same seed and repeats the same picture on a fresh canvas.
  const painted = () => {
    const [canvas, ctx] = kitCanvas(width, height);
    if (ctx) paint(ctx, textSeededRandom(seed));
    return canvas;
  };
  return kitCanvasTexture(painted(), true, painted);
}

/**
 * With even draws, 62% of the windows stay dark, 28.5% are warm (0.38 × 0.75) and the rest split
 * evenly between two cold tints. Every threshold takes a new draw, so a window uses one to three
 * of them.
 */
function livingRoomLight(draw: Draw): string {
  if (draw() >= 0.38) return '#1b1f26';
  if (draw() < 0.75) return '#ffd27e';
  return draw() < 0.5 ? '#d8ecff' : '#7aa6ff';
}

function bedroomLight(draw: Draw): string {
  if (draw() >= 0.28) return '#191c22';
  return draw() < 0.8 ? '#ffcf74' : '#cfe0ff';
}

/** Two flats, each with a balcony and a bedroom, and the stairwell between them. */
function paintStorey(ctx: Context, draw: Draw, top: number): void {
  // Measures below are in metres from the storey's left and top edges, with y running down.
  const m = RESIDENCE.pxPerM;
  fillRect(ctx, 'rgba(0,0,0,0.18)', 0, top + RESIDENCE.storeyM * m - 2, RESIDENCE.width, 2);
  for (const x of [1.2 * m, 7.2 * m]) {
    const width = 2.6 * m;
    fillRect(ctx, livingRoomLight(draw), x, top + 0.5 * m, width, 1.9 * m);
    // The rail and the balcony floor go over the lit window, 2 px wider on both sides; the floor
    // starts where the window ends, at 0.5 + 1.9 = 2.4 m.
    fillRect(ctx, 'rgba(30,30,32,0.75)', x - 2, top + 1.75 * m, width + 4, 2);
    fillRect(ctx, 'rgba(30,30,32,0.75)', x - 2, top + 2.4 * m, width + 4, 3);
  }
  for (const x of [4.3 * m, 10.3 * m]) fillRect(ctx, bedroomLight(draw), x, top + 0.9 * m, 1.1 * m, 1.2 * m);
  fillRect(ctx, draw() < 0.5 ? '#e9e2c8' : '#202329', 5.8 * m, top + 1.2 * m, 0.4 * m, 0.8 * m);
}

export function residenceTexture(white: boolean, seed: number): Texture {
  const { width, height, pxPerM, storeys, storeyM, stains } = RESIDENCE;
  // Both arguments are in the seed, so the white and the brown facade of one number differ in
  // stains and lit windows too.
  return seededTexture(width, height, `resid${seed}${white}`, (ctx, draw) => {
    fillRect(ctx, white ? '#262624' : '#251f19', 0, 0, width, height);
    for (let stain = 0; stain < stains; stain++) {
      fillRect(ctx, `rgba(60,50,40,${draw(0.03, 0.08)})`, draw(0, width), draw(0, height), draw(2, 6), draw(20, 90));
    }
    const pilaster = white ? 'rgba(255,255,255,0.05)' : 'rgba(255,240,215,0.05)';
    for (const x of [0, width / 2]) fillRect(ctx, pilaster, x, 0, pxPerM / 2, height);
    // Storeys count up from the ground: the first has its top at 512 - 64 = 448 and the eighth at
    // 0, which fills the canvas exactly. They come last, so stains and pilasters stay behind the
    // windows.
    for (let storey = 1; storey <= storeys; storey++) paintStorey(ctx, draw, height - storey * storeyM * pxPerM);
  });
}

export function glassBandsTexture(): Texture {
  const { px, storeys, spandrelPx, panePx, mullionEveryPx } = BANDS;
  const storeyPx = px / storeys;
  const glassPx = storeyPx - spandrelPx;
  return seededTexture(px, px, 'bands', (ctx, draw) => {
    for (let storey = 1; storey <= storeys; storey++) {
      const top = px - storey * storeyPx;
      fillRect(ctx, '#3a3d3c', 0, top + glassPx, px, spandrelPx);
      fillRect(ctx, '#0f3a44', 0, top, px, glassPx);
      for (let x = 0; x < px; x += panePx) {
        if (draw() >= 0.55) continue;
        // The lit part leaves 2 px of dark glass on either side of its 32 px pane.
        fillRect(ctx, draw() < 0.7 ? 'rgba(190,232,255,0.85)' : 'rgba(255,230,170,0.8)', x + 2, top + 2.4, 28, 27.2);
      }
      // Drawn after the panes, because every second mullion crosses the middle of one.
      for (let x = 0; x <= px; x += mullionEveryPx) fillRect(ctx, 'rgba(10,20,24,0.8)', x, top, 1.5, glassPx);
    }
  });
}

function paintTag(ctx: Context, draw: Draw, x: number, y: number): void {
  const size = draw(20, 40);
  // An offset of up to `size` either way, scaled by `share`; strokes end flatter than they are
  // wide.
  const stray = (share = 1) => draw(-1, 1) * size * share;
  const spray = () => SPRAY_COLORS[Math.floor(draw(0, SPRAY_COLORS.length))];
  ctx.beginPath();
  ctx.moveTo(x - size, y + stray(0.5));
  for (let stroke = 0; stroke < GRAFFITI.strokes; stroke++) {
    ctx.quadraticCurveTo(x + stray(), y + stray(), x + stray(), y + stray(0.8));
  }
  // One path is stroked twice, first wide and dark, then narrower in colour. Widths of 16 to 22
  // under 9 to 14 leave a dark rim of 1 to 6.5 px.
  ctx.strokeStyle = '#111';
  ctx.lineWidth = draw(16, 22);
  ctx.stroke();
  ctx.strokeStyle = spray();
  ctx.lineWidth = draw(9, 14);
  ctx.stroke();
  if (draw() < 0.5) fillDisc(ctx, spray(), x + stray(), y + stray(), draw(6, 14));
}

export function graffitiTexture(): Texture {
  const { width, height, blotches, tags } = GRAFFITI;
  return seededTexture(width, height, 'grafite', (ctx, draw) => {
    fillRect(ctx, '#7d7a74', 0, 0, width, height);
    for (let blotch = 0; blotch < blotches; blotch++) {
      fillRect(ctx, `rgba(40,40,40,${draw(0.04, 0.12)})`, draw(0, width), draw(0, height), draw(4, 30), draw(4, 30));
    }
    // Set once here for the strokes of all the tags.
    ctx.lineJoin = 'round';
    ctx.lineCap = 'round';
    for (let tag = 0; tag < tags; tag++) {
      // Tags sit in nine equal slots of about 57 px, the first centred near 28, and the 14 px of
      // jitter cannot swap neighbours.
      paintTag(ctx, draw, ((tag + 0.5) * width) / tags + draw(-14, 14), height * draw(0.35, 0.65));
    }
  });
}
