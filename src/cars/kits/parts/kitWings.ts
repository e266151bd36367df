/** The factory's rear wings: an airfoil over the deck's edge, with its flap, gurney, end plates and dorsal fin. */
import { BoxGeometry, type BufferGeometry } from 'three';
import { lerp } from '@/base/maths';
import type { Outline } from '@/cars/catalogue/CarSpec';
import { evenly, extrudeAcross, type Vec3 } from '@/cars/fittings/shapes/solids';
import { RIGHT, SIDES } from '../shapes/PartMesh';
import { cachedGeometry, crease, extrudePlate, filletPolygon, foilShape, sidePlate } from '../shapes/partShapes';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';
import { addMounts, FOOT_SUNK_M, type Mounts, type WingPlane } from './wingMounts';

const FLAP = { insetM: 0.02, gapM: 0.012, thickShare: 0.13, camber: 0.18, kitAoa: 0.45 } as const;
const END_PLATE = { thickM: 0.01, aheadM: 0.03, cornerM: 0.035 } as const;
const FOIL_CREASE = 0.7;
const FIN_THICK_M = 0.012;

interface Flap {
  chord: number;
  aoa: number;
  /** The wing's own, unless given. */
  mat?: Finish;
}

interface EndPlate {
  h: number;
  len: number;
  /** How much of its height hangs below the wing. */
  down: number;
}

export interface Wing extends Mounts {
  mat: Finish;
  /** Also of the gurney; the mounts' unless given. */
  plateMat?: Finish;
  /** As a share of the body's width. It is cut to the width at the deck's edge. */
  span: number;
  chord: number;
  thick: number;
  /** How far it stands above the deck's edge, and its trailing edge behind it. */
  h: number;
  over: number;
  /** The angle by which the trailing edge is raised. */
  aoa: number;
  camber?: number;
  flap?: Flap;
  /** The height of a strip that stands on the last trailing edge. */
  gurney?: number;
  plate?: EndPlate;
}

function foil(kit: UniquePartBuilder, span: number, chord: number, thick: number, camber: number): BufferGeometry {
  const curveSegments = kit.n(6);
  return cachedGeometry(['foil', span.toFixed(3), chord, thick, camber, curveSegments], () =>
    crease(extrudeAcross(foilShape(chord, thick, camber), span, { curveSegments }), FOIL_CREASE),
  );
}

/** Answers the top of its trailing edge. */
function addFlap(kit: UniquePartBuilder, plane: WingPlane, { chord, aoa }: Flap, mat: Finish) {
  const thick = FLAP.thickShare * chord;
  const [up, back] = [(chord / 2) * Math.sin(aoa), (chord / 2) * Math.cos(aoa)];
  const y = plane.y + (Math.sin(plane.aoa) * plane.chord) / 2 + FLAP.gapM + up + 0.2 * plane.thick;
  const z = plane.z + plane.chord / 2 - 0.15 * chord + back - 0.01;
  kit.put(foil(kit, plane.span - 2 * FLAP.insetM, chord, thick, FLAP.camber), mat, [0, y, z], -aoa);
  return { y: y + up + thick, z: z + back };
}

function addEndPlates(kit: UniquePartBuilder, plane: WingPlane, { h, len, down }: EndPlate, mat: Finish): void {
  const { thickM, aheadM, cornerM } = END_PLATE;
  const [nose, up] = [-plane.chord / 2 - aheadM, h - down];
  // biome-ignore format: the lower edge, then the upper one
  const outline: Outline = [
    [nose, -0.5 * down], [nose + 0.6 * len, -down], [nose + len, -0.72 * down],
    [nose + len, up], [nose + 0.42 * len, 0.9 * up], [nose, 0.22 * up],
  ];
  for (const side of SIDES) {
    const plate = cachedGeometry(['plate', len, h, down, nose, kit.build.tier], () =>
      crease(sidePlate(filletPolygon(outline, cornerM, kit.n(3, 1)), thickM, kit.low ? 0 : 0.003), 0.35),
    );
    kit.put(plate, mat, [side * (plane.span / 2 + thickM / 2 - 0.002), plane.y + 0.4 * plane.thick, plane.z]);
  }
}

export function wing(kit: UniquePartBuilder, options: Wing): WingPlane {
  const { mat, chord, thick, aoa, camber = 0.12, flap, gurney, plate, plateMat = options.mountMat } = options;
  const { body } = kit;
  const deck = body.deckEdge(0);
  const deckHalf = Math.max(...[0.06, 0.2].map((below) => body.side(deck.y - below, deck.z - 0.12)));
  const span = Math.min(options.span * body.width, body.width, 2 * deckHalf + 0.02);
  const plane = { y: deck.y + options.h, z: deck.z + options.over - chord / 2, span, chord, thick, aoa };
  kit.silhouette(() => {
    kit.put(foil(kit, span, chord, thick, camber), mat, [0, plane.y, plane.z], -aoa);
    const edge = flap ? addFlap(kit, plane, flap, flap.mat ?? mat) : { y: plane.y + thick, z: plane.z + chord / 2 };
    if (gurney)
      kit.put(new BoxGeometry(0.995 * span, gurney, 0.006), plateMat, [0, edge.y + gurney / 2 - 0.01, edge.z - 0.002]);
    if (plate) addEndPlates(kit, plane, plate, plateMat);
    addMounts(kit, plane, options);
  });
  return plane;
}

/** The short form of a wing. A painted one is painted all over; any other has carbon mounts and plates. */
export interface WingKit extends Partial<Omit<Wing, 'flap' | 'plateMat'>> {
  mat: Finish;
  span: number;
  chord: number;
  h: number;
  mx: Wing['mx'];
  /** The chord of a flap. */
  flap?: number;
}

export function wingKit(kit: UniquePartBuilder, { flap, ...options }: WingKit, flapMat: Finish = 'carbon'): void {
  const trim = options.mat === 'paint*' ? options.mat : 'carbon';
  wing(kit, {
    thick: 0.15 * options.chord,
    over: 0,
    aoa: 0.06,
    mount: 'pedestal',
    mountMat: trim,
    plateMat: trim,
    mountW: 0.028,
    mountLen: 0.18,
    flap: flap ? { chord: flap, aoa: FLAP.kitAoa, mat: flapMat } : undefined,
    ...options,
  });
}

/** Its flap takes the player's colour too. */
export function carbonWingKit(kit: UniquePartBuilder, options: Omit<WingKit, 'mat'>): void {
  wingKit(kit, { mat: 'carbon*', mountLen: 0.2, ...options }, 'carbon*');
}

/** A fin along the centre line, which grows from `h0` to `h1` above the body. */
export function dorsalFin(kit: UniquePartBuilder, fin: Record<'z0' | 'z1' | 'h0' | 'h1', number>, mat: Finish): void {
  const edge = (height: (share: number) => number) =>
    evenly(0, 1, kit.n(10, 4)).map((share): Vec3 => {
      const z = lerp(fin.z0, fin.z1, share);
      return [0, kit.body.topY(0, z) + height(share), z];
    });
  const outline = [...edge(() => -FOOT_SUNK_M), ...edge((share) => lerp(fin.h0, fin.h1, share ** 0.8)).reverse()];
  kit.silhouette(() => extrudePlate(kit.mesh(mat), outline, RIGHT, FIN_THICK_M));
}
