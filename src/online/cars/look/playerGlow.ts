/** The light on the road under another player's car. Its colour follows from the player, so that it stays the same. */
import { AdditiveBlending, type BufferGeometry, Mesh, MeshBasicMaterial } from 'three';
import { once } from '@/base/loading/once';
import type { BuiltCar } from '@/cars/build/builtCar';
import { GROUND_LIGHT_ORDER, lightPoolDisc } from '@/render/effects/groundLights';
import { objectMarks } from '@/render/marks';
import { type GradientStops, radialTexture } from '@/render/textures/GradTex';

export const PLAYER_GLOW_COLORS = [0x9d5cff, 0x2fe0ff, 0xff3dc8, 0x5cff9d, 0xffa13d, 0x4f7bff] as const;

/** Neighbouring ids must not get neighbouring colours, so they are spread by a large odd factor. */
const SPREAD = 2654435761;
const OPACITY = 0.7;
const POOL = { widthShare: 1.5, leastWidthM: 1.8, lengthShare: 1.25, heightM: 0.04 } as const;
const TEXTURE = { size: 64, inner: 2, outer: 31 } as const;
const FALL_OFF: GradientStops = [
  [0, 'rgba(255, 255, 255, 0.7)'],
  [0.5, 'rgba(255, 255, 255, 0.4)'],
  [1, 'rgba(255, 255, 255, 0)'],
];

const glowMap = once(() => radialTexture(TEXTURE.size, FALL_OFF, TEXTURE));

export type GroundGlow = Mesh<BufferGeometry, MeshBasicMaterial>;

export function playerGlowColor(playerId: number): number {
  return PLAYER_GLOW_COLORS[(Math.imul(playerId, SPREAD) >>> 0) % PLAYER_GLOW_COLORS.length];
}

/** The material belongs to the car, and the shape to all of them. */
export function makeGroundGlow({ width, length }: BuiltCar): GroundGlow {
  const material = new MeshBasicMaterial({
    map: glowMap(),
    transparent: true,
    opacity: OPACITY,
    blending: AdditiveBlending,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -8,
  });
  const glow = new Mesh(lightPoolDisc(1, 1, TEXTURE.outer / (TEXTURE.size / 2)), material);
  objectMarks(glow).sharedGeo = true;
  glow.renderOrder = GROUND_LIGHT_ORDER;
  glow.position.y = POOL.heightM;
  glow.scale.set(Math.max(POOL.leastWidthM, width) * POOL.widthShare, 1, length * POOL.lengthShare);
  return glow;
}
