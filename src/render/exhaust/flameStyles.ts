/** What exhaust fire looks like: the styles that kits sell, and the cones and materials that every car shares. */
import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  Color,
  ConeGeometry,
  DoubleSide,
  MeshBasicMaterial,
} from 'three';
import { once } from '@/base/loading/once';
import { lerp } from '@/base/maths';
import { materialMarks } from '@/render/marks';
import type { NitroParticle } from './nitroColors';

/** Width and length against the plain flame; the core's against its flame. */
interface FlameShape {
  readonly w: number;
  readonly l: number;
  readonly coreW: number;
  readonly coreL: number;
}

export interface FlameStyle extends FlameShape {
  /** Linear, and above 1 so that they bloom. An animation moves `outside` toward `second`. */
  readonly outside: Color;
  readonly second?: Color;
  readonly core: Color;
  readonly anim?: 'pulse' | 'rgb' | 'zap';
  readonly bits?: NitroParticle;
  /** Throws sparks with every flame, however small. */
  readonly sparks?: boolean;
  /** Longer bangs, and this many times the after-fire. */
  readonly long?: number;
  /** Fires twice at every upshift. */
  readonly shift?: boolean;
}

export const PLAIN_FLAME: FlameShape = { w: 1, l: 1, coreW: 0.5, coreL: 0.6 };
export const NITRO_FLAME_OPACITY = 0.68;
export const NITRO_CORE_FIRE_OPACITY = 0.62;
export const FIRE_OPACITY = 0.95;

const CONE = { nitroRadiusM: 0.17, fireRadiusM: 0.2, sides: 10, glowAtBase: 0.75, glowAtTip: 0.04 } as const;

const rgb = (r: number, g: number, b: number): Color => new Color(r, g, b);

function style(outside: Color, core: Color, rest: Partial<FlameStyle>): FlameStyle {
  return { ...PLAIN_FLAME, outside, core, ...rest };
}

/** By the code of a look's flame kit. */
export const FLAME_STYLES: ReadonlyMap<string, FlameStyle> = new Map(
  Object.entries({
    a: style(rgb(0.35, 1.1, 3), rgb(2.2, 2.8, 3.2), { w: 0.62, l: 1.75 }),
    b: style(rgb(1.8, 0.35, 3), rgb(2.8, 2.2, 3.2), { l: 1.15 }),
    c: style(rgb(0.45, 2.6, 0.55), rgb(2.4, 3, 2.2), { l: 1.15 }),
    d: style(rgb(2.2, 0.62, 0.08), rgb(0.35, 0.9, 3), { w: 1.05, l: 1.2, coreW: 0.55, coreL: 1.45 }),
    e: style(rgb(2.6, 1.55, 0.25), rgb(3, 2.6, 1.6), { w: 0.95, l: 1.2, sparks: true }),
    f: style(rgb(2.7, 0.95, 0.16), rgb(3, 2.5, 1.4), { l: 1.3, coreL: 0.62, long: 1.7, sparks: true }),
    g: style(rgb(2.5, 0.42, 0.06), rgb(3, 2.1, 0.45), { w: 1.1, l: 1.2, coreW: 0.55, coreL: 1.35, shift: true }),
    h: style(rgb(1.7, 0.28, 3), rgb(2.9, 2.3, 3.2), { w: 0.95, l: 1.25, second: rgb(3, 0.32, 1.7), anim: 'pulse' }),
    i: style(rgb(0.22, 0.7, 3.2), rgb(2.5, 2.85, 3.2), { w: 0.45, l: 2.25, coreW: 0.42, coreL: 0.85 }),
    j: style(rgb(3, 0.4, 0.4), rgb(2.7, 2.6, 2.7), { w: 0.95, l: 1.25, anim: 'rgb' }),
    k: style(rgb(3, 0.9, 1.75), rgb(3, 2.5, 2.8), { l: 1.2, coreL: 0.62, bits: 'petal' }),
    l: style(rgb(1.2, 3, 0.1), rgb(2.4, 3, 1.4), {
      l: 1.2,
      coreL: 0.62,
      second: rgb(2.3, 3, 0.15),
      anim: 'pulse',
      bits: 'bubble',
    }),
    m: style(rgb(0.35, 1.3, 3.2), rgb(2.6, 2.9, 3.2), {
      w: 0.9,
      l: 1.3,
      coreW: 0.45,
      coreL: 0.7,
      second: rgb(1.9, 2.6, 3.2),
      anim: 'zap',
      bits: 'spark',
    }),
  }),
);

export function flameMaterial(color: Color, opacity: number): MeshBasicMaterial {
  const material = new MeshBasicMaterial({
    color,
    opacity,
    vertexColors: true,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
  });
  // Flames are rewritten in every frame; a batch would copy them each time.
  materialMarks(material).noBatch = true;
  return material;
}

/** Open, with its base at z = 0 and its tip at z = 1. It fades on the way, or it would be a white spike of any colour. */
function flameCone(radiusM: number): BufferGeometry {
  const cone = new ConeGeometry(radiusM, 1, CONE.sides, 1, true).rotateX(Math.PI / 2).translate(0, 0, 0.5);
  const position = cone.getAttribute('position');
  const glows = Float32Array.from({ length: 3 * position.count }, (_, value) =>
    lerp(CONE.glowAtBase, CONE.glowAtTip, position.getZ(Math.floor(value / 3))),
  );
  return cone.setAttribute('color', new BufferAttribute(glows, 3));
}

/** Shared by every car for the life of the page. */
export const ensureFlameParts = once(() => ({
  nitroCone: flameCone(CONE.nitroRadiusM),
  fireCone: flameCone(CONE.fireRadiusM),
  nitroCore: flameMaterial(rgb(1.3, 1.35, 1.5), 0.6),
  challengeCore: flameMaterial(new Color(0xe9e2ff), 0.32),
  fireOutside: flameMaterial(rgb(2.2, 0.62, 0.08), FIRE_OPACITY),
  fireCore: flameMaterial(rgb(2.4, 1.5, 0.35), FIRE_OPACITY),
}));
