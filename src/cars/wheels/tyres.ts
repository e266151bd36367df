/** The tyres of player cars: a lathed section for each kind, and a painted tread that repeats around it. */
import { type BufferGeometry, type CanvasTexture, type Material, MeshStandardMaterial, RepeatWrapping } from 'three';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { paintedTexture } from '@/cars/paint/paintedTexture';
import { axleLathe, type Section } from './axleShapes';
import type { TyreKind } from './wheelOptions';

interface TyreDesign {
  /** Half widths of the section's six points from bead to tread, as shares of the tyre's half width. */
  bulge: readonly number[];
  /** How far the bead and the three shoulder points sink below their radius on a full-profile tyre. */
  beadDrop: number;
  shoulderDrops: readonly number[];
  /** The line painted around the sidewall. */
  stripe: string;
  repeats: number;
  paintTread: (pen: CanvasRenderingContext2D) => void;
}

/** The drawing runs around the tyre in x and across it in y; the flat of the tread is the band from `top` down. */
const TREAD = { width: 64, height: 224, top: 80, band: 64, rubber: '#26282c', groove: '#040405' } as const;
const BEAD_HEIGHT = 0.012;

function paintGrooves(pen: CanvasRenderingContext2D, places: readonly number[]): void {
  for (const across of places) pen.fillRect(0, TREAD.top + TREAD.band * across - 2, TREAD.width, 4);
}

function paintStreet(pen: CanvasRenderingContext2D): void {
  paintGrooves(pen, [0.25, 0.5, 0.75]);
  pen.strokeStyle = '#08080a';
  pen.lineWidth = 3;
  pen.beginPath();
  for (let rib = 0; rib < 4; rib++) {
    pen.moveTo(12.8, TREAD.top + 16 * rib);
    pen.lineTo(38.4, TREAD.top + 16 * (rib + 1));
  }
  pen.stroke();
}

function paintSemislick(pen: CanvasRenderingContext2D): void {
  paintGrooves(pen, [0.3, 0.7]);
  for (const y of [78, 131.6]) pen.fillRect(19.2, y, 5, 14.4);
}

function paintDrift(pen: CanvasRenderingContext2D): void {
  for (let rib = 0; rib < 4; rib++) {
    const y = TREAD.top + 16 * rib;
    pen.fillRect(rib % 2 ? 0 : 32, y + 2, 7, 12);
    pen.fillRect(0, y + 14, TREAD.width, 3);
  }
  pen.fillRect(0, TREAD.top, TREAD.width, 3);
  for (const y of [60.8, 144]) pen.fillRect(16, y, 6, 19.2);
}

function paintSlick(pen: CanvasRenderingContext2D): void {
  const sheen = pen.createLinearGradient(0, TREAD.top, 0, TREAD.top + TREAD.band);
  sheen.addColorStop(0, 'rgba(255,255,255,0)');
  sheen.addColorStop(0.5, 'rgba(255,255,255,0.05)');
  sheen.addColorStop(1, 'rgba(255,255,255,0)');
  pen.fillStyle = sheen;
  pen.fillRect(0, TREAD.top, TREAD.width, TREAD.band);
}

const TYRES: Record<TyreKind, TyreDesign> = {
  street: {
    bulge: [0.9, 0.99, 1.02, 0.98, 0.9, 0.78],
    beadDrop: 0,
    shoulderDrops: [0.022, 0.006, 0],
    stripe: '#2a2c30',
    repeats: 28,
    paintTread: paintStreet,
  },
  semislick: {
    bulge: [0.92, 0.99, 1, 0.99, 0.93, 0.82],
    beadDrop: 0,
    shoulderDrops: [0.018, 0.004, 0],
    stripe: '#bfc3c9',
    repeats: 16,
    paintTread: paintSemislick,
  },
  slick: {
    bulge: [0.9, 0.98, 1.01, 0.97, 0.88, 0.7],
    beadDrop: 0,
    shoulderDrops: [0.03, 0.01, 0.001],
    stripe: '#d8a526',
    repeats: 1,
    paintTread: paintSlick,
  },
  drift: {
    bulge: [1.02, 0.96, 0.9, 0.84, 0.8, 0.74],
    beadDrop: 0.004,
    shoulderDrops: [0.016, 0.004, 0],
    stripe: '#3a3c42',
    repeats: 22,
    paintTread: paintDrift,
  },
};

const tyreMats = new Map<TyreKind, MeshStandardMaterial>();

function isTyreKind(kind: string): kind is TyreKind {
  return Object.hasOwn(TYRES, kind);
}

function knownKind(kind: string): TyreKind {
  return isTyreKind(kind) ? kind : 'street';
}

/** From the inner bead over the tread to the outer one. `profile` is 1 for a full sidewall and less for a low one. */
function tyreSection(design: TyreDesign, radius: number, rim: number, halfWidth: number, profile: number): Section {
  const bead = rim + BEAD_HEIGHT;
  const wall = radius - bead;
  const low = profile < 1;
  const rounding = low ? 0.75 * profile : profile;
  const radii = [
    bead - design.beadDrop * rounding,
    bead + (low ? 0.4 : 0.25) * wall,
    bead + (low ? 0.6 : 0.5) * wall,
    ...design.shoulderDrops.map((drop) => radius - drop * rounding),
  ];
  const half = (side: number): Section => radii.map((at, i) => [at, side * design.bulge[i] * halfWidth]);
  const flat = (design.bulge[5] * halfWidth) / 2;
  return [...half(-1), [radius, -flat], [radius, 0], [radius, flat], ...[...half(1)].reverse()];
}

export function tyreGeometry(
  kind: string,
  radius: number,
  rim: number,
  width: number,
  lowProfile: boolean,
  segments: number,
): BufferGeometry {
  const sizes = [radius, rim, width].map((size) => size.toFixed(4));
  return sharedPiece(`tyre:${knownKind(kind)}:${sizes}:${lowProfile}:${segments}`, () => {
    const profile = lowProfile ? Math.min(1, (radius - rim - BEAD_HEIGHT) / (0.3 * radius - BEAD_HEIGHT)) : 1;
    return axleLathe(tyreSection(TYRES[knownKind(kind)], radius, rim, width / 2, profile), segments);
  });
}

function treadTexture(kind: TyreKind): CanvasTexture | null {
  const { stripe, paintTread, repeats } = TYRES[kind];
  const texture = paintedTexture(TREAD.width, TREAD.height, 4, (pen) => {
    pen.fillStyle = TREAD.rubber;
    pen.fillRect(0, 0, TREAD.width, TREAD.height);
    pen.fillStyle = kind === 'slick' ? '#1b1c1f' : '#2a2c31';
    pen.fillRect(0, 64, TREAD.width, 96);
    pen.fillStyle = stripe;
    for (const y of [24, 200]) pen.fillRect(0, y - 1.5, TREAD.width, 3);
    pen.fillStyle = TREAD.groove;
    paintTread(pen);
  });
  if (!texture) return null;
  texture.wrapS = RepeatWrapping;
  texture.repeat.x = repeats;
  return texture;
}

export function tyreMat(id: string): MeshStandardMaterial {
  const kind = knownKind(id);
  let material = tyreMats.get(kind);
  if (!material) {
    const map = treadTexture(kind);
    const roughness = kind === 'slick' ? 0.5 : 0.88;
    material = new MeshStandardMaterial({ map, color: map ? 0xffffff : TREAD.rubber, roughness, metalness: 0 });
    tyreMats.set(kind, material);
  }
  return material;
}

export function isTyreMat(material: Material): boolean {
  return [...tyreMats.values()].some((tyre) => tyre === material);
}
