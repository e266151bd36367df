/** What the descent, the deep tunnel and the bridge share on the road: a yellow edge, boards, missing studs and grime. */
import type { Material, MeshBasicMaterial } from 'three';
import { once } from '@/base/loading/once';
import { parkMillerFromInt } from '@/base/seededGenerators';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import { type GradientStops, GradTex } from '@/render/textures/GradTex';
import { MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { every, LANE_CENTRE_X, STUD } from '@/road/pieces/roadFurniture';
import { buildGantry, GANTRY_INTO_CHUNK_M } from '@/road/signs/speedGantry';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { FACE_TOP, FACES_X_TOP, FACES_Z_TOP } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { kitCanvas, kitCanvasTexture } from '@/scenery/kit/kitCanvas';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { unlit } from '@/scenery/kit/kitMaterials';
import { addWarningBoard, LANE_DIVIDER_X } from '@/scenery/kit/roadsidePieces';
import { SIGN_CELL, signAtlasPlane } from '@/scenery/kit/signAtlas';
import { type BiomeId, CHUNK_LENGTH, type LinearRgb, SIDES } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { b3Builds } from './stretchLayers';
import { b3Wear } from './stretchMolds';

/**
 * Both decals share one blot texture and differ only in colour. Black also serves for drips and
 * tyre marks in every biome.
 */
interface Stains {
  brown: MeshBasicMaterial;
  black: MeshBasicMaterial;
}

const EDGE_LINE_X = ROAD_HALF_WIDTH + 0.05;
/**
 * The edge entries reuse EDGE_LINE_X itself, which lets addRoadStains tell them from the lane
 * dividers by exact comparison.
 */
const PAINTED_LINES_X = [-EDGE_LINE_X, EDGE_LINE_X, ...LANE_DIVIDER_X];
const BOARD = { yellow: '#f2c21b', white: '#ffffff', ink: '#111111' } as const;
const WARNINGS: Partial<Record<BiomeId, readonly { z: number; lines: string[]; background: string }[]>> = {
  descida: [
    { z: -10, lines: ['DECLIVE ACENTUADO', 'USE FREIO MOTOR'], background: BOARD.yellow },
    { z: -40, lines: ['CURVAS SINUOSAS', 'PRÓXIMOS 3 km'], background: BOARD.yellow },
  ],
  tunel: [
    { z: -10, lines: ['TÚNEL', 'ACENDA OS FARÓIS'], background: BOARD.yellow },
    { z: -40, lines: ['PROIBIDO MUDAR', 'DE FAIXA NO TÚNEL'], background: BOARD.white },
  ],
};
/** A word in every lane before the descent. It is read from low above the road, so it is far longer than wide. */
const SLOW = {
  word: 'DEVAGAR',
  width: 2.6,
  length: 5.5,
  z: -17,
  y: 0.016,
  px: 256,
  fontPx: 100,
  capitals: 0.72,
} as const;
/** The share of studs that full wear has knocked out. */
const STUDS_LOST = { edge: 0.35, divider: 0.33 } as const;
const BLOTS = { px: 64, count: 70, seed: 91 } as const;
/**
 * Compared strictly, so the wear of 0.6 stays below it. Of the values b3Wear gives, 0.72, 0.82 and
 * 0.85 pass.
 */
const DIRTY_SHOULDER_ABOVE = 0.6;

/**
 * Runs once for each half of a chunk. Wear goes into the scenery half because it varies with mold,
 * variant and parity: the road half is recorded with variant 0 and, in these tunnels and descents,
 * with even false. What depends on role or curve goes into the road half, since the scenery half
 * blanks the role or replaces it.
 */
export function decorateB3Road(piece: PieceContext): void {
  const { b, K, c } = piece;
  if (piece.part === 'cenario') {
    // Wear belongs to the base section alone; without this test each further section would record
    // the same studs and stains again.
    if (b3Builds(piece, 'base')) b.atTier(TIER.mid, () => addWear(piece, b3Wear(c)));
    return;
  }
  for (const offset of [-0.11, 0.11]) {
    b.box([0.1, 0.02, CHUNK_LENGTH], K.paintYellow, [offset - EDGE_LINE_X, 0.013, MID_Z], { faces: FACES_X_TOP });
  }
  if (c.biome === 'descida' && (c.role === 'b3-aviso' || c.role === 'b3-fim')) buildGantry(piece, -GANTRY_INTO_CHUNK_M);
  if (c.role === 'b3-aviso') {
    for (const { z, lines, background } of WARNINGS[c.biome] ?? []) {
      addWarningBoard(piece, 1, z, lines, background, BOARD.ink);
    }
  }
  if (c.biome === 'descida' && c.role === 'b3-aviso') paintSlowWords(piece);
  if (c.biome === 'descida' && c.piece === 'curva') markCurve(piece);
}

function paintSlowWords({ b }: PieceContext): void {
  const { width, length, y, z } = SLOW;
  // The plane is cached under its name, so a changed width or length needs no second geometry as
  // long as all lanes share one size.
  const word = kitGeometry('slowWord', () => flatPlane(width, length));
  for (const x of LANE_CENTRE_X) b.add(word, slowPaint(), [x, y, z]);
}

function paintSlow(): HTMLCanvasElement {
  const { word, px, fontPx, capitals } = SLOW;
  const [canvas, context] = kitCanvas(px, px);
  if (context) {
    context.fillStyle = '#ffffff';
    context.font = `900 ${fontPx}px Arial, sans-serif`;
    // Stretches the capitals to the full height of the canvas: they are taken as 72 px tall, and
    // 256 / 72 scales them by about 3.56. The baseline at 72 is scaled too and lands on the bottom
    // edge, while the last argument of fillText squeezes the word into 256 px of width.
    context.scale(1, px / (capitals * fontPx));
    context.fillText(word, 0, capitals * fontPx, px);
  }
  return canvas;
}

export const slowPaint = once(() => {
  const paint = unlit([0.62, 0.62, 0.6], kitCanvasTexture(paintSlow(), false, paintSlow));
  return withPolyOffset(Object.assign(paint, { transparent: true, depthWrite: false }), 2);
});

/** Chevrons on the outside of the curve, and bars on its shoulder where it begins. */
function markCurve(piece: PieceContext): void {
  const { b, k, K, c, ex, tOf } = piece;
  // A positive sign puts the outside on the left, at negative x, and also mirrors the chevron
  // below.
  const outside = -c.sign;
  for (const z of every(12)) {
    const x = ex(outside, tOf(z), 0.25);
    b.box([0.08, 1.1, 0.08], k.dark, [x, 1.35, z]);
    // The post is 0.08 m thick, so its near face is 0.04 m in front of z; at 0.06 m the plate
    // clears it by 2 cm.
    b.add(signAtlasPlane(SIGN_CELL.chevron, 1.6, 0.4, c.sign > 0), K.atlas, [x - 0.05 * outside, 2, z + 0.06]);
  }
  if (c.role !== 'b3-curva') return;
  b.atTier(TIER.mid, () => {
    for (const z of every(3, 2)) {
      const shoulder = piece.shoulder(outside, tOf(z));
      // A bar is 0.3 m shorter than the shoulder is wide, so this limit keeps it at least 0.3 m
      // long and its length from turning negative. A shoulder of 1 m gets a bar of 0.7 m.
      if (shoulder < 0.6) continue;
      const at: Point = [outside * (ROAD_HALF_WIDTH + shoulder / 2), 0.013, z];
      b.box([shoulder - 0.3, 0.02, 0.4], K.paintYellow, at, { faces: FACE_TOP, yaw: 0.5 * outside });
    }
  });
}

function addWear(piece: PieceContext, wear: number): void {
  const { b, k, c, mold } = piece;
  // Seeded from mold and variant, so a recorded mold loses the same edge studs every time. At wear
  // 0.6 each stud goes with a chance of 0.35 * 0.6 = 0.21.
  const random = parkMillerFromInt(77 + 10 * mold + c.variant);
  const studFaces = { faces: FACES_Z_TOP };
  for (const z of every(12)) {
    if (wear > 0 && random() < STUDS_LOST.edge * wear) continue;
    b.box([0.14, 0.05, 0.1], k.amber, [-EDGE_LINE_X, STUD.y, z], studFaces);
  }
  // Divider studs take no random draws: a sine of lane, row and this phase decides, and the phase
  // shifts the pattern between molds and between odd and even chunks. At wear 0 the limit is 0 and
  // no stud is lost.
  const phase = 1.7 * mold + 0.9 * Number(c.even);
  for (const x of LANE_DIVIDER_X) {
    STUD.zs.forEach((z, row) => {
      const lost = Math.abs(Math.sin(7.3 * x + 3.1 * row + phase)) < STUDS_LOST.divider * wear;
      if (!lost) b.box(STUD.size, k.bright, [x, STUD.y, z], studFaces);
    });
  }
  if (wear > 0) addRoadStains(piece, wear);
}

function addRoadStains({ b, c, mold }: PieceContext, wear: number): void {
  // One sequence feeds every stain below, so an added, removed or reordered draw changes all the
  // stains after it.
  const random = parkMillerFromInt(
    1000 + 7 * mold + 131 * c.variant + Number(c.even) + (c.piece === 'viaduto' ? 57 : 0),
  );
  const draw = (min: number, max: number) => min + (max - min) * random();
  const { brown, black } = stainMaterials();
  const grime = c.biome === 'tunel' ? black : brown;
  // Each kind of stain has its own height, from 0.026 to 0.029 m, so that overlapping kinds do not
  // lie in the same plane and flicker.
  const stain = (material: Material, [width, length]: [number, number], at: Point, yaw: number) =>
    b.add(flatPlane(width, length), material, at, { yaw });
  const anywhere = () => -draw(0, CHUNK_LENGTH);

  // Drips in the wheel tracks.
  for (const trackX of LANE_CENTRE_X.flatMap((x) => SIDES.map((wheel) => x + 0.85 * wheel))) {
    // Greater wear keeps more of the tracks: 0.6 gives a chance of 0.7, and 0.85 gives 0.825.
    if (random() > 0.4 + 0.5 * wear) continue;
    const [length, width] = [draw(10, 40), draw(0.55, 0.85)];
    // Half the length is kept free at both ends, so a drip of 40 m is centred 20 to 28 m into a
    // chunk of 48 m. The other stains may reach past the chunk's end.
    const at: Point = [trackX + draw(-0.1, 0.1), 0.027, -draw(length / 2, CHUNK_LENGTH - length / 2)];
    stain(black, [width, length], at, draw(-0.01, 0.01));
  }
  // Dirt over the paint.
  for (const x of PAINTED_LINES_X) {
    // At wear 0.38 an edge line gets round(2.28) = 2 patches and a divider round(1.14) = 1.
    for (let left = Math.round((Math.abs(x) === EDGE_LINE_X ? 6 : 3) * wear); left > 0; left--) {
      stain(grime, [draw(0.5, 1.1), draw(1.2, 5.2)], [x + draw(-0.175, 0.175), 0.028, anywhere()], draw(-0.2, 0.2));
    }
  }
  // Tyres that crossed a line.
  for (let left = Math.round(5 * wear); left > 0; left--) {
    const x = PAINTED_LINES_X[Math.floor(draw(0, PAINTED_LINES_X.length))];
    stain(black, [0.42, draw(0.6, 2.8)], [x + draw(-0.04, 0.04), 0.029, anywhere()], draw(-0.15, 0.15));
  }
  for (let left = wear > DIRTY_SHOULDER_ABOVE ? 3 : 0; left > 0; left--) {
    stain(grime, [draw(0.9, 2.1), draw(3, 9)], [-draw(7.6, 8.1), 0.026, anywhere()], draw(0, 0.5));
  }
}

let stains: Stains | null = null;

/**
 * The shader warm-up and the road stains both come through here and so get the same two materials.
 */
export function stainMaterials(): Stains {
  stains ??= makeStains();
  return stains;
}

function makeStains(): Stains {
  const random = parkMillerFromInt(BLOTS.seed);
  const image = new GradTex(BLOTS.px, BLOTS.px);
  const soft: GradientStops = [
    [0, 'rgba(255,255,255,0.9)'],
    [1, 'rgba(255,255,255,0)'],
  ];
  for (let blot = 0; blot < BLOTS.count; blot++) {
    // Centres stay 8 px inside the 64 px canvas and radii run from 3 to 12 px. The fixed seed
    // makes the texture the same on every start.
    const [x, y, radius] = [8 + 48 * random(), 8 + 48 * random(), 3 + 9 * random()];
    image.radial(x, y, 0, radius, soft, [x - radius, y - radius, 2 * radius, 2 * radius]);
  }
  const map = image.texture();
  const decal = (colour: LinearRgb) =>
    withPolyOffset(Object.assign(unlit(colour, map), { transparent: true, opacity: 0.8, depthWrite: false }), 3);
  return { brown: decal([0.055, 0.048, 0.038]), black: decal([0.03, 0.03, 0.03]) };
}
