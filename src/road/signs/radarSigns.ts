/** The speed cameras that some online races place along the road: a gantry, and a warning sign twice before it. */
import {
  BoxGeometry,
  Group,
  type Material,
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
} from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { objectMarks } from '@/render/marks';
import { type Context2d, fillDisc, fillRect, strokeBorder } from '@/render/textures/brush';
import { placedMesh } from '@/road/pieces/specialBuilders';
import { makeCanvas2d, SIGN_BRIGHTNESS, signFont, signMaterial } from '@/scenery/signs/signPainters';
import { CHUNK_LENGTH, type Side } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';

/** The materials of the world's kit that a radar is built from. */
export type RadarKit = Readonly<Record<'metal' | 'dark' | 'bright', Material>>;

/** Metres before the gantry. */
const RADAR_WARNINGS = [300, 100] as const;
/**
 * Metres from the outer edge of the shoulder to the post of the sign.
 */
const WARNING_OFF_SHOULDER_M = 1.8;
/**
 * Twice as wide as high, like the planes of 4.4 × 2.2 and 3.4 × 1.7 that carry it, so the
 * lettering is not stretched.
 */
const PLATE = { width: 512, height: 256, ink: '#111', white: '#f2f2f2', red: '#c81e1e', yellow: '#f5c400' } as const;

/** There are only three, so they are never evicted. */
const plates = new Map<'gantry' | number, MeshBasicMaterial>();

function write(context: Context2d, text: string, font: string, x: number, y: number): void {
  context.font = font;
  context.fillStyle = PLATE.ink;
  context.fillText(text, x, y);
}

/**
 * The white disc goes over the red one and leaves a ring 22 pixels wide (92 − 70), so the order of
 * the two matters.
 */
function paintPlate(face: 'gantry' | number): MeshBasicMaterial {
  const { width, height } = PLATE;
  const [canvas, context] = makeCanvas2d(width, height);
  fillRect(context, face === 'gantry' ? PLATE.white : PLATE.yellow, 0, 0, width, height);
  strokeBorder(context, { width, height, color: PLATE.ink, line: 10, inset: 8 });
  if (face === 'gantry') {
    fillDisc(context, PLATE.red, 116, 128, 92);
    fillDisc(context, PLATE.white, 116, 128, 70);
    write(context, '220', signFont(800, 62), 116, 132);
    write(context, 'RADAR', signFont(800, 44), 360, 100);
    write(context, '220 km/h', signFont(700, 34), 360, 160);
  } else {
    write(context, 'RADAR', signFont(800, 92), 256, 92);
    write(context, `${face} m`, signFont(800, 76), 256, 184);
  }
  return signMaterial(canvas, SIGN_BRIGHTNESS.plain);
}

/**
 * Keyed by the face itself: a warning's distance is both its key and the number painted on it.
 */
function plateOf(face: 'gantry' | number): MeshBasicMaterial {
  return getOrMake(plates, face, paintPlate);
}

/**
 * The posts stand 0.9 beyond `edgeX`, and the beam ends 1 beyond it, inside their thickness. Lens
 * and plate sit on the +z side, which faces the oncoming driver because the road runs towards −z.
 */
function gantry(kit: RadarKit, edgeX: number): Group {
  const post = (side: number): Mesh =>
    placedMesh(new BoxGeometry(0.4, 7.2, 0.4), kit.metal, [side * (edgeX + 0.9), 3.6, 0]);
  const beam = placedMesh(new BoxGeometry(2 * edgeX + 2, 0.5, 0.5), kit.metal, [0, 7, 0]);
  const housing = placedMesh(new BoxGeometry(1.5, 0.9, 0.9), kit.dark, [0, 6.2, 0]);
  const lens = placedMesh(new BoxGeometry(0.5, 0.35, 0.1), kit.bright, [0, 6.2, 0.48]);
  const plate = placedMesh(new PlaneGeometry(4.4, 2.2), plateOf('gantry'), [-0.55 * edgeX, 8.4, 0.3]);
  return new Group().add(post(-1), post(1), beam, housing, lens, plate);
}

/**
 * The plate's lower edge, at 3.05, overlaps the top of the post at 3.4, and its 0.12 forward keeps
 * it clear of the post's front at 0.08.
 */
function warningSign(kit: RadarKit, distanceM: number): Group {
  const post = placedMesh(new BoxGeometry(0.16, 3.4, 0.16), kit.metal, [0, 1.7, 0]);
  const plate = placedMesh(new PlaneGeometry(3.4, 1.7), plateOf(distanceM), [0, 3.9, 0.12]);
  return new Group().add(post, plate);
}

/** Adds the gantries and warnings that fall into the chunk, marked special so that they are disposed with it. */
export function placeRadars(
  chunk: Object3D,
  index: number,
  radars: readonly number[],
  kit: RadarKit,
  shoulderAt: (routeM: number, side: Side) => number,
): void {
  // From the middle of the road to the outer edge of the shoulder on one side.
  const edgeAt = (routeM: number, side: Side) => ROAD_HALF_WIDTH + shoulderAt(routeM, side);
  const place = (routeM: number, x: number, build: () => Group): void => {
    // The start of a chunk belongs to it and its end to the next, so a structure right on a border
    // is built once. The test precedes `build`, so nothing is made for other chunks.
    const intoChunkM = routeM - index * CHUNK_LENGTH;
    if (intoChunkM < 0 || intoChunkM >= CHUNK_LENGTH) return;
    const structure = build();
    structure.position.set(x, 0, -intoChunkM);
    structure.traverse((node) => {
      objectMarks(node).special = true;
    });
    chunk.add(structure);
  };
  for (const radarM of radars) {
    // The gantry is centred on the road, so it takes the wider of the two shoulders; with the
    // narrower, one post would stand on the other shoulder.
    place(radarM, 0, () => gantry(kit, Math.max(edgeAt(radarM, -1), edgeAt(radarM, 1))));
    for (const beforeM of RADAR_WARNINGS) {
      // A radar at 1000 m has its signs at 700 and 900 m, often in earlier chunks than its gantry,
      // which is why each position is tested by itself. A sign before the start of the route has a
      // negative position and falls into no chunk from 0 on.
      const signM = radarM - beforeM;
      place(signM, edgeAt(signM, 1) + WARNING_OFF_SHOULDER_M, () => warningSign(kit, beforeM));
    }
  }
}
