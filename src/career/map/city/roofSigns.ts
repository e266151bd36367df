/** The neon signs on the roofs: one texture for all, and the frame that holds a sign up toward the road. */
import { type CanvasTexture, PlaneGeometry } from 'three';
import { drawWithin } from '@/base/seededGenerators';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import type { CityDraft, Side } from './cityGrid';

/** Names of shops, which are the same in every language. */
const NAMES = [
  'HOTEL',
  'FARMÁCIA 24H',
  'LANCHES',
  'BAR DO ZÉ',
  'PADARIA',
  'AUTO PEÇAS',
  'CINE LUX',
  'PIZZARIA',
  'MOTO PEÇAS',
  'ACADEMIA',
  'POSTO 24H',
  'CORVENA',
] as const;
/**
 * Looked up, so that the list can be put in another order. `addRoofSign` takes it as its index.
 */
export const HOTEL_SIGN = NAMES.indexOf('HOTEL');
const NEON = ['#ff4fd8', '#4fe3ff', '#ffcf4f', '#ff5a4f', '#9d7bff', '#5cff9d'] as const;

/**
 * Two columns of six hold exactly the twelve names; one more would need another row. The cells are
 * four times as wide as high, and `signPlane` relies on that shape.
 */
const ATLAS = { columns: 2, rows: 6, cell: [512, 128], anisotropy: 16, ground: '#07070a' } as const;
const PLATE = { colour: '#0c0b10', at: [6, 6, 500, 116] } as const;
const FRAME = { at: [14, 14, 484, 100], width: 5, alpha: 0.85 } as const;
const LETTERS = {
  font: '"Barlow Condensed", "Arial Narrow", Arial, sans-serif',
  weight: 800,
  px: 78,
  leastPx: 30,
  lessPx: 4,
  width: 440,
  at: [256, 66],
  glow: 18,
  core: 0.85,
} as const;

/**
 * Pauses before each name, so the caller can spread the painting over time. The texture is made
 * once all the cells are painted.
 */
export function* signAtlasTexture(): Generator<void, CanvasTexture> {
  const [cellW, cellH] = ATLAS.cell;
  const [canvas, context] = makeCanvas(ATLAS.columns * cellW, ATLAS.rows * cellH);
  context.fillStyle = ATLAS.ground;
  context.fillRect(0, 0, canvas.width, canvas.height);
  for (const [index, name] of NAMES.entries()) {
    yield;
    // Restoring undoes the move to the cell and also what `paintSign` leaves set, such as its
    // alpha, which would make the next plate translucent.
    context.save();
    // Cells fill row by row: index 5 goes to column 1, row 2, at 512, 256. `signPlane` must count
    // in the same way.
    context.translate((index % ATLAS.columns) * cellW, Math.floor(index / ATLAS.columns) * cellH);
    paintSign(context, name, NEON[index % NEON.length]);
    context.restore();
  }
  const texture = atlasTexture(canvas);
  texture.anisotropy = ATLAS.anisotropy;
  return texture;
}

function paintSign(context: CanvasRenderingContext2D, name: string, neon: string): void {
  context.fillStyle = PLATE.colour;
  context.fillRect(...PLATE.at);
  context.strokeStyle = neon;
  context.lineWidth = FRAME.width;
  context.globalAlpha = FRAME.alpha;
  context.strokeRect(...FRAME.at);
  context.globalAlpha = 1;

  let px: number = LETTERS.px;
  const setFont = () => {
    context.font = `${LETTERS.weight} ${px}px ${LETTERS.font}`;
  };
  // The font is set again after each step, because the measured width depends on it. The size
  // falls from 78 by 4 and stops at 30, even if the name is still too wide.
  for (setFont(); context.measureText(name).width > LETTERS.width && px > LETTERS.leastPx; setFont()) {
    px -= LETTERS.lessPx;
  }
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.shadowColor = neon;
  context.shadowBlur = LETTERS.glow;
  context.fillStyle = neon;
  context.fillText(name, ...LETTERS.at);
  // The second pass lays sharp, nearly white letters over the glowing ones, so the blur has to be
  // off.
  context.shadowBlur = 0;
  context.globalAlpha = LETTERS.core;
  context.fillStyle = '#fff';
  context.fillText(name, ...LETTERS.at);
}

/** A sign that faces +z, with its middle at the origin. */
function signPlane(index: number, width: number): PlaneGeometry {
  const plane = new PlaneGeometry(width, width / 4);
  const uv = plane.getAttribute('uv');
  const [column, row] = [index % ATLAS.columns, Math.floor(index / ATLAS.columns)];
  for (let i = 0; i < uv.count; i++) {
    // Rows count from the top of the canvas but v from the bottom, hence the flip. Index 5 gets u
    // from 0.5 to 1 and v from 0.5 to 0.667.
    uv.setXY(i, (column + uv.getX(i)) / ATLAS.columns, 1 - (row + 1 - uv.getY(i)) / ATLAS.rows);
  }
  return plane;
}

const SIGN = {
  width: [4.5, 8.5],
  most: 9,
  /** From the middle of the roof toward the road, as a share of its width. */
  towardRoad: 0.3,
  legM: 1.4,
  post: { at: 0.35, behind: 0.15, size: 0.14, colour: 0x24262b },
  board: { behind: 0.12, margin: 0.25, depth: 0.18, colour: 0x15161a },
} as const;

interface Roof {
  readonly side: Side;
  readonly x: number;
  readonly z: number;
  readonly w: number;
  readonly ry: number;
}

/** Puts a sign on a roof at height `y`: the one with this index, or a random one. */
export function addRoofSign(city: CityDraft, { side, x, z, w, ry }: Roof, y: number, index?: number): void {
  const { rnd } = city.o;
  const { post, board } = SIGN;
  // Index 0 is a valid sign, so only a missing index may lead to a draw. A given one leaves that
  // random number for whatever comes next.
  const shown = index ?? Math.floor(rnd() * NAMES.length);
  const width = Math.min(SIGN.most, drawWithin(rnd, SIGN.width));
  const height = width / 4;
  const aside = SIGN.towardRoad * w * side;
  // The step toward the road is turned along with the house, and the sign a quarter turn further.
  // With `side` 1, `ry` 0 and `w` 10, it stands 3 m along +x and faces +x.
  const foot = { x: x + aside * Math.cos(ry), y, z: z - aside * Math.sin(ry), ry: ry + (side * Math.PI) / 2 };

  // The posts run up behind the board to the sign's top edge: a sign 6 m wide is 1.5 high, so they
  // measure 2.9.
  const postH = SIGN.legM + height;
  for (const end of [-1, 1]) {
    city.pecas.boxAt(foot, {
      size: [post.size, postH, post.size],
      colour: post.colour,
      middle: [end * post.at * width, postH / 2, -post.behind],
    });
  }
  const middleH = SIGN.legM + height / 2;
  // The board's front lies 0.03 m behind the letters, so the two don't flicker, and it hides most
  // of the posts' depth.
  city.pecas.boxAt(foot, {
    size: [width + board.margin, height + board.margin, board.depth],
    colour: board.colour,
    middle: [0, middleH, -board.behind],
  });
  // All signs are later merged into one mesh, so each plane carries its place in its own vertices.
  // It is turned first, while its middle is still at the origin.
  city.letreiros.push(
    signPlane(shown, width)
      .rotateY(foot.ry)
      .translate(foot.x, y + middleH, foot.z),
  );
}
