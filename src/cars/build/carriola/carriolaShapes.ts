/** The kart's measurements and colours, and the vertex-coloured primitives that all its pieces are made of. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  SphereGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { pointAlong, type Vec3 } from '@/cars/fittings/shapes/solids';

export const KART = {
  wheelR: 0.34,
  halfTrack: 0.74,
  frontZ: -1.15,
  rearZ: 1.2,
  /** The rim of the tray. */
  beltY: 1.02,
  floorY: 0.49,
  hip: [0, 0.84, 0.62],
  steerCentre: [0, 1.15, -0.06],
  steerR: 0.18,
  columnFoot: [0, 0.4, -1.1],
} as const;

// biome-ignore format: the barrow, then the seat, then its driver
export const CARRIOLA_COLORS = {
  rust: 0x6e3a1c, rustDark: 0x3e2414, iron: 0x4a4744, rubber: 0x141414, rimSteel: 0x8a8a86,
  grip: 0x1c1c1c, wheelRim: 0x222222, lampBody: 0x2a2a2a,
  bucket: 0xd8d6cf, bucketBand: 0x2f6fd0,
  shirt: 0x24375e, trousers: 0x55575c, skin: 0x4a2e20, hood: 0x5d86c2, sleeveBand: 0xd9dde4, shoes: 0x1a1a1c,
} as const;

export type KartColor = keyof typeof CARRIOLA_COLORS;

/** Plain triangles without texture coordinates, all in one colour. */
export function tinted(shape: BufferGeometry, colour: KartColor | Color): BufferGeometry {
  const piece = (shape.index ? shape.toNonIndexed() : shape).deleteAttribute('uv');
  const linear = (colour instanceof Color ? colour : new Color(CARRIOLA_COLORS[colour])).toArray();
  const colours = Array.from({ length: piece.attributes.position.count }, () => linear).flat();
  return piece.setAttribute('color', new Float32BufferAttribute(colours, 3));
}

interface TubeShape {
  r: number;
  /** The radius at its far end. */
  endR?: number;
  sides: number;
  capped?: boolean;
}

export function tube(from: Vec3, to: Vec3, colour: KartColor, { r, endR = r, sides, capped }: TubeShape) {
  const span = new Vector3(...to).sub(new Vector3(...from));
  const upright = new CylinderGeometry(endR, r, span.length(), sides, 1, !capped).translate(0, span.length() / 2, 0);
  return tinted(pointAlong(upright, span).translate(...from), colour);
}

export function box(size: Vec3, at: Vec3, colour: KartColor, tiltX = 0): BufferGeometry {
  return tinted(new BoxGeometry(...size).rotateX(tiltX).translate(...at), colour);
}

export function ball(r: number, at: Vec3, scale: Vec3, colour: KartColor, segments: readonly [number, number]) {
  return tinted(new SphereGeometry(r, ...segments).scale(...scale).translate(...at), colour);
}

export function joined(pieces: BufferGeometry[]): BufferGeometry {
  const geometry = mergeGeometries(pieces);
  geometry.computeBoundingSphere();
  return geometry;
}

/** What `make` gives for the left side, then for the right. */
export function onEachSide(make: (side: number) => BufferGeometry[]): BufferGeometry[] {
  return [-1, 1].flatMap(make);
}
