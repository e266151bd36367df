/** The kinds of material that sky effects are made of. The warm-up compiles one of each, so no effect may add another. */
import {
  AdditiveBlending,
  BackSide,
  Color,
  LineBasicMaterial,
  MeshBasicMaterial,
  PointsMaterial,
  ShaderMaterial,
  SpriteMaterial,
  type Texture,
} from 'three';
import { IN_THE_SKY } from '@/scenery/sky/skyTuning';

/**
 * Additive blending only adds light: black parts of a texture vanish, and glows that overlap look
 * the same in whichever order they are drawn.
 */
const GLOWING = { ...IN_THE_SKY, blending: AdditiveBlending } as const;

const AURORA_VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/**
 * The wave's amplitudes add up to 1, so the lower hem stays between 0.11 and 0.29 of the height.
 * With the wave at 0, light rises from 0.14 to 0.215 and fades out towards 0.95. `ends` hides the
 * cut edges of the cylinder. Strength multiplies the colour, since alpha is fixed at 1.
 */
const AURORA_FRAGMENT = /* glsl */ `
uniform float uT, uK, uSeed;
uniform vec3 uA, uB;
varying vec2 vUv;
void main() {
  float x = 10.0 * vUv.x + uSeed;
  float wave = 0.5 * sin(1.3 * x + 0.21 * uT) + 0.3 * sin(2.9 * x - 0.13 * uT + 1.7) + 0.2 * sin(6.1 * x + 0.33 * uT);
  float hem = 0.2 + 0.09 * wave;
  float band = smoothstep(hem - 0.06, hem + 0.015, vUv.y) * (1.0 - smoothstep(hem + 0.02, 0.95, vUv.y));
  float rays = 0.6 + 0.4 * sin(11.0 * x + 4.0 * wave + 0.25 * uT);
  float ends = smoothstep(0.0, 0.18, vUv.x) * (1.0 - smoothstep(0.82, 1.0, vUv.x));
  gl_FragColor = vec4(mix(uA, uB, smoothstep(hem, 0.85, vUv.y)) * band * rays * ends * uK, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;

/** A curtain of light on the inside of a cylinder. `uT` is its clock and `uK` its strength. */
export function auroraMaterial(lower: number, upper: number, seed: number): ShaderMaterial {
  return new ShaderMaterial({
    ...GLOWING,
    side: BackSide,
    vertexShader: AURORA_VERTEX,
    fragmentShader: AURORA_FRAGMENT,
    uniforms: {
      uT: { value: 0 },
      uK: { value: 0 },
      uSeed: { value: seed },
      uA: { value: new Color(lower) },
      uB: { value: new Color(upper) },
    },
  });
}

/**
 * The viewer is inside the cylinder, so its back faces are the ones to draw.
 */
export const glowBand = (color: number, map: Texture) =>
  new MeshBasicMaterial({ ...GLOWING, color, map, side: BackSide });

/**
 * Without attenuation the size is in pixels, so distant points don't shrink to nothing.
 */
export const glowPoints = (color: number, sizePx: number, map: Texture | null) =>
  new PointsMaterial({ ...GLOWING, color, map, size: sizePx, sizeAttenuation: false });

export const glowLines = (color: number) => new LineBasicMaterial({ ...GLOWING, color });

export const glowSprite = (color: number, map: Texture) => new SpriteMaterial({ ...GLOWING, color, map });

export const solidSprite = (color: number, map: Texture) => new SpriteMaterial({ ...IN_THE_SKY, color, map });
