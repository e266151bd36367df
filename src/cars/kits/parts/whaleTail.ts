/** The tray that covers a rear engine's lid and overhangs the tail, with a rubber lip round it and a grille in it. */
import { Vector2 } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import type { Point2 } from '@/cars/catalogue/CarSpec';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { type BodyProbes, zOn } from '../BodyProbes';
import { column, moved, UP } from '../shapes/PartMesh';
import { ridge, slatShares } from '../shapes/surfacePatch';
import type { UniquePartBuilder } from '../UniquePartBuilder';
import { closeBetween, SUNK_M } from './surfaceSpoilers';

/** The lip's section from inside to outside: how far out, how far up, and its share of the lip's height. */
// biome-ignore format: one section a line
const LIP_SECTIONS = {
  coarse: [[-0.028, -0.003, 0], [-0.013, 0, 1], [0.009, 0, 0.6], [0.01, -0.014, 0]],
  fine: [[-0.03, -0.003, 0], [-0.025, 0, 0.75], [-0.01, 0, 1], [0.004, 0, 0.85], [0.009, 0, 0.3], [0.01, -0.014, 0], [-0.004, -0.02, 0]],
} as const;
/** The lip begins at this share of the tray's length, and this high. */
const LIP_START = { along: 0.4, heightM: 0.012 } as const;
const GRILLE = { across: 0.4, from: 0.44, to: 0.8, liftM: 0.003 } as const;
// biome-ignore format: a drawing reads best with its points side by side
const LOUVRE: readonly Vec3[] = [[0, 0.002, -0.006], [0, 0.011, 0.004], [0, 0.002, 0.008]];

interface WhaleTail {
  /** How far it reaches ahead of the deck's edge, and behind it. */
  len: number;
  over: number;
  h: number;
  /** Its half-width at the front and at the rear. */
  hwF: number;
  hwR: number;
  corner: number;
  lip: number;
}

/** Both skins at a place of the tray: `across` runs from −1 to 1, `along` from 0 at the front to 1. */
type Tray = (across: number, along: number) => { top: Vec3; bottom: Vec3 };

function measureTray(body: BodyProbes, { len, over, h, hwF, hwR, corner }: WhaleTail): Tray {
  const deck = body.deckEdge(0);
  const [frontZ, rearZ] = [deck.z - len, deck.z + over];
  const rearHalf = Math.min(hwR, body.side(deck.y - 0.06, deck.z - 0.12) - 0.06);
  const radius = Math.min(corner, 0.5 * rearHalf, 0.4 * (len + over));
  const deckLine = evenly(0, rearHalf, 6).map((x): Point2 => [x, body.deckEdge(x).z]);
  const camber = (x: number) => 0.8 * (body.topY(x, frontZ + 0.08) - body.topY(0, frontZ + 0.08));
  const frontY = body.topY(0, frontZ);
  return (across, along) => {
    const z = lerp(frontZ, rearZ, along);
    const intoCorner = Math.max(0, z - rearZ + radius);
    const cut = radius - Math.sqrt(Math.max(0, radius ** 2 - intoCorner ** 2));
    const x = across * (lerp(Math.min(hwF, rearHalf), rearHalf, smoothstep(0, 0.6, along)) - cut);
    const free = lerp(frontY, deck.y + h, along ** 0.9) + camber(x) - 0.012 * smoothstep(0.8, 1, Math.abs(across));
    if (z > zOn(deckLine, x) - 0.004) {
      return { top: [x, free, z], bottom: [x, free - lerp(0.03, 0.045, smoothstep(0.6, 1, along)), z] };
    }
    const lid = body.topY(x, z);
    return { top: [x, Math.max(free, lid + 0.004), z], bottom: [x, lid - SUNK_M, z] };
  };
}

/** Sweeps the lip along a path that runs down the left side, across the rear and up the right side. */
function addLip(kit: UniquePartBuilder, path: readonly { point: Vec3; height: number }[]): void {
  const section = LIP_SECTIONS[kit.low ? 'coarse' : 'fine'];
  const outwards = path.map((_, k): Vec3 => {
    const [x, , z] = moved(path[Math.min(path.length - 1, k + 1)].point, path[Math.max(0, k - 1)].point, -1);
    const normal = new Vector2(-z, x).normalize();
    return [normal.x, 0, normal.y];
  });
  const rows = section.map(([out, up, share]) =>
    path.map(({ point, height }, k) => moved(moved(point, outwards[k], out), UP, up + share * height)),
  );
  const core = path.map(({ point, height }, k) => moved(moved(point, outwards[k], -0.012), UP, 0.2 * height));
  const mesh = kit.mesh('matte');
  const vertices = rows.map((row) => mesh.row(row));
  for (let j = 1; j < rows.length; j++) {
    mesh.strip(vertices[j - 1], vertices[j], (k) => moved(moved(rows[j - 1][k], rows[j][k]), core[k], -2));
  }
  for (const [end, next] of [
    [0, 1],
    [path.length - 1, path.length - 2],
  ]) {
    const { point, height } = path[end];
    mesh.fan(column(rows, end), moved(point, path[next].point, -1), moved(point, UP, 0.3 * height));
  }
}

function addGrille(kit: UniquePartBuilder, tray: Tray): void {
  const { across, from, to, liftM } = GRILLE;
  const line = (along: number) => evenly(-across, across, kit.n(8, 3)).map((at) => tray(at, along).top);
  const rows = evenly(from, to, kit.n(6, 3)).map((along) => line(along).map((point) => moved(point, UP, liftM)));
  kit.mesh('grille').sheet(rows, UP);
  if (kit.low) return;
  for (const share of slatShares(kit.hi ? 9 : 6)) ridge(kit.mesh('dark'), line(lerp(from, to, share + 0.5)), LOUVRE);
}

export function whaleTail(kit: UniquePartBuilder, options: WhaleTail): void {
  const tray = measureTray(kit.body, options);
  // The rows crowd towards the rear, where the corners are.
  const alongs = evenly(1, 0, kit.n(12, 5)).map((left) => 1 - left ** 1.5);
  const grid = alongs.map((along) => evenly(-1, 1, kit.n(16, 6)).map((across) => tray(across, along)));
  const [top, bottom] = (['top', 'bottom'] as const).map((skin) => grid.map((row) => row.map((at) => at[skin])));

  const lipAlong = (place: number) =>
    column(top, place)
      .map((point, j) => ({ point, height: lerp(LIP_START.heightM, options.lip, smoothstep(0.45, 1, alongs[j])) }))
      .filter((_, j) => alongs[j] >= LIP_START.along);
  const rear = top[top.length - 1].slice(1, -1).map((point) => ({ point, height: options.lip }));
  kit.silhouette(() => {
    closeBetween(kit.mesh('paint*'), top, bottom);
    addLip(kit, [...lipAlong(0), ...rear, ...lipAlong(-1).reverse()]);
  });
  addGrille(kit, tray);
}
