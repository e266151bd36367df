/**
 * Flat shapes for light that falls on the road. They hug the lit part of their texture, since transparent pixels cost
 * a phone as much as visible ones.
 */
import { BufferGeometry, Euler, Float32BufferAttribute, Quaternion } from 'three';
import { LruMap } from '@/base/collections/LruMap';
import { lerp } from '@/base/maths';
import { spriteDisc } from './particles';

/** Under-glow and headlight beams are drawn after the road's own light pools. */
export const GROUND_LIGHT_ORDER = 1.5;

const CACHED_DISCS = 256;
/** Shares of the texture's width; the margin keeps the beam's filtered edge inside the shape. */
const BEAM = { nearWidth: 0.25, margin: 3 / 128 } as const;

const discs = new LruMap<string, BufferGeometry>(CACHED_DISCS);
const levelEuler = new Euler();
const levelRotation = new Quaternion();

/** An elliptical pool out of a `width` × `depth` texture rectangle. Shared: never dispose it. */
export function lightPoolDisc(width: number, depth: number, radius = 0.9): BufferGeometry {
  const key = `${width}|${depth}|${radius}`;
  let disc = discs.get(key);
  if (!disc) {
    disc = spriteDisc(radius / 2)
      .scale(width, depth, 1)
      .rotateX(-Math.PI / 2);
    discs.set(key, disc);
  }
  return disc;
}

/**
 * A trapezoid cut out of the beam texture: narrow at z = +length / 2, full width at the far end. The caller owns it.
 * In several `sections` it follows the world bend over a crest, where one flat piece would sink into the asphalt.
 */
export function lightBeamQuad(width: number, length: number, sections = 1): BufferGeometry {
  const positions: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  for (let row = 0; row <= sections; row++) {
    const along = row / sections;
    const half = lerp(BEAM.nearWidth / 2 + BEAM.margin, 0.5, along);
    if (row < sections) index.push(...[0, 1, 2, 2, 1, 3].map((corner) => 2 * row + corner));
    for (const across of [-half, half]) {
      positions.push(across * width, 0, (0.5 - along) * length);
      normals.push(0, 1, 0);
      uvs.push(0.5 + across, along);
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(positions, 3))
    .setAttribute('normal', new Float32BufferAttribute(normals, 3))
    .setAttribute('uv', new Float32BufferAttribute(uvs, 2))
    .setIndex(index);
}

/** The local rotation that keeps a decal flat on the road under a body that is turned by `body`. */
export function groundLevelQuat(body: Euler, keepRoll: boolean, out: Quaternion): Quaternion {
  levelRotation.setFromEuler(levelEuler.set(0, body.y, keepRoll ? body.z : 0, body.order));
  return out.setFromEuler(body).invert().multiply(levelRotation);
}
