/**
 * The three neon themes that move: falling petals, rising bubbles and flashing sparks under the car, and the pulse of
 * the neon's light. The particles are animated on the GPU from fixed seeds and one shared clock.
 */
import {
  AdditiveBlending,
  BufferGeometry,
  Float32BufferAttribute,
  Material,
  Points,
  PointsMaterial,
  Sphere,
  Vector3,
} from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import type { NeonFxKind } from '@/cars/build/builtCar';
import { particleLevel } from '@/render/effects/particles';
import { bubbleTexture, petalTexture } from '@/render/effects/sprites';
import { materialMarks, objectMarks } from '@/render/marks';
import { glowTexture } from '@/render/textures/glowTextures';
import { a11yState } from '@/shell/a11y/a11yState';

type Theme = Exclude<NeonFxKind, 0>;

/**
 * The key goes to the shader as `uNeonTheme`, where the thresholds 1.5 and 2.5 pick the motion: 1
 * falls, 2 rises, anything above flashes. A further theme needs its own branch there and in
 * `themePulse`, or it would behave as the sparks do.
 */
const THEMES = {
  1: { id: 'sakura', particles: 26, size: 0.15, color: 0xffa8d2, sprite: petalTexture },
  2: { id: 'toxico', particles: 18, size: 0.11, color: 0x9dff3a, sprite: bubbleTexture },
  3: { id: 'tempestade', particles: 14, size: 0.2, color: 0x8ccfff, sprite: glowTexture },
} as const;
/**
 * The smallest share in use is 14 * 0.5 = 7 sparks, so with these figures the floor of 6 only
 * sizes the cloud of `warmNeonFx`.
 */
const COUNT = { least: 6, lowShare: 0.5, remoteShare: 0.7 } as const;
const CLOUD = { leastWidthM: 1.4, widthShare: 0.92, leastLengthM: 3, lengthShare: 0.86 } as const;
/**
 * Keeps the shader's time small enough for float precision. The cycles don't divide it evenly, so
 * particles jump once at each wrap.
 */
const WRAP_SECONDS = 1000;

/**
 * Every theme's shader holds these very objects, so write to `value` and never replace the objects
 * themselves.
 */
const clock = { uNeonT: { value: 0 }, uNeonCalm: { value: 0 } };

const DECLARATIONS = /* glsl */ `
uniform float uNeonT;
uniform float uNeonCalm;
uniform float uNeonTheme;
attribute vec4 aSeed; // across, rhythm, along, phase
varying vec2 vNeon; // brightness, turn
`;

// In a space where x and z run from -0.5 to 0.5 under the car, and y is in metres.
const MOVE = /* glsl */ `
float t = uNeonT;
float rate = 0.22 + 0.18 * aSeed.y;
float cycle = fract( t * rate + aSeed.w );
vec3 transformed = vec3( aSeed.x - 0.5, 0.0, aSeed.z - 0.5 );
float grown = 1.0;
vNeon = vec2( 1.0, 0.0 );
if ( uNeonTheme < 1.5 ) {
  float fall = clamp( cycle / 0.8, 0.0, 1.0 );
  transformed.y = mix( 0.3, 0.035, smoothstep( 0.0, 1.0, fall ) );
  transformed.x += 0.05 * sin( 1.7 * t + PI2 * aSeed.w ) * ( 1.0 - fall );
  transformed.z += 0.03 * cos( 1.3 * t + PI2 * aSeed.y ) * ( 1.0 - fall );
  vNeon.x = smoothstep( 0.0, 0.08, cycle ) * ( 1.0 - smoothstep( 0.86, 1.0, cycle ) ) * ( 0.75 + 0.25 * fall );
  // By the petal's own age: by the clock, its turn would unwind faster and faster as the minutes pass.
  float age = cycle / rate;
  vNeon.y = age * ( 1.2 + 2.0 * aSeed.y ) * ( 1.0 - fall ) + PI2 * aSeed.w;
  grown = 0.75 + 0.5 * aSeed.y;
} else if ( uNeonTheme < 2.5 ) {
  float risen = clamp( cycle / 0.9, 0.0, 1.0 );
  transformed.y = 0.03 + 0.2 * risen;
  vNeon.x = smoothstep( 0.0, 0.1, cycle ) * ( 0.6 + 9.0 * max( 0.0, cycle - 0.9 ) ) * step( cycle, 0.97 );
  grown = 0.5 + 0.8 * risen;
} else {
  float beat = t * ( 0.9 + aSeed.y ) + 7.0 * aSeed.w;
  vec2 spot = vec2( fract( sin( 12.9898 * floor( beat ) + 78.233 * aSeed.x ) * 43758.5453 ) );
  spot.y = fract( 17.13 * spot.x + aSeed.z );
  transformed.xz = mix( spot - 0.5, transformed.xz, uNeonCalm );
  transformed.y = 0.035 + 0.06 * mix( spot.y, 0.5, uNeonCalm );
  float flash = ( 1.0 - smoothstep( 0.0, 0.12, fract( beat ) ) ) * ( 0.6 + 0.4 * step( 0.5, fract( 23.0 * t + spot.x ) ) );
  vNeon.x = mix( 1.6 * flash, 0.35, uNeonCalm );
  grown = mix( 0.6 + 0.9 * spot.x, 0.5, uNeonCalm );
}
// The body hides all that stays under it: petals and bubbles drift out past the sills, and sparks strike beside them.
if ( uNeonTheme < 2.5 ) transformed.x += sign( aSeed.x - 0.5 ) * ( 0.1 + 0.3 * cycle );
else transformed.x += sign( transformed.x ) * 0.35;
`;

/**
 * Turns the sprite about its middle by `vNeon.y`. Brightness scales the colour and leaves alpha
 * alone: under additive blending black adds nothing, so a dark particle is invisible.
 */
const SHADE = /* glsl */ `
vec2 spriteUv = mat2( cos( vNeon.y ), sin( vNeon.y ), -sin( vNeon.y ), cos( vNeon.y ) ) * ( gl_PointCoord - 0.5 ) + 0.5;
diffuseColor *= texture2D( map, vec2( spriteUv.x, 1.0 - spriteUv.y ) );
diffuseColor.rgb *= vNeon.x;
`;

/**
 * One material a theme, shared by all its clouds: a change to one shows on every car that wears
 * the theme.
 */
const materials = new Map<Theme, PointsMaterial>();
const seedGeometries = new Map<string, BufferGeometry>();

/** Of a neon's or a laser's id; 0 for a plain colour. */
export function themeIndex(id: string): NeonFxKind {
  return ([1, 2, 3] as const).find((theme) => THEMES[theme].id === id) ?? 0;
}

/**
 * Feeds both the shader and `themePulse`, so that light and particles keep the same time: 1003.5
 * seconds become 3.5. Calm slows the pulse and holds the sparks to a steady glow in place, while
 * petals and bubbles move on as before.
 */
export function setNeonFxTime(seconds: number): void {
  clock.uNeonT.value = seconds % WRAP_SECONDS;
  clock.uNeonCalm.value = a11yState.photo || a11yState.reduceMotion ? 1 : 0;
}

/** The factor on the neon's light. `phase` keeps several cars from pulsing in step. */
export function themePulse(theme: NeonFxKind, phase = 0): number {
  const time = clock.uNeonT.value + 1.7 * phase;
  const calm = clock.uNeonCalm.value === 1;
  if (theme === 0) return 1;
  if (theme === 1) return 0.84 + 0.16 * Math.sin(time * (calm ? 1 : 1.9));
  if (theme === 2) return 0.78 + 0.22 * Math.sin(time * (calm ? 1.2 : 2.6));
  // Calm returns before the strikes below, so the light never flickers for someone who asked for
  // less motion. It sways between 0.78 and 0.94.
  if (calm) return 0.86 + 0.08 * Math.sin(1.4 * time);
  // A strike comes about every 1.2 units of time (1 / 0.83) and lasts a tenth of that, during
  // which the light flips between two levels some 22 times a second.
  const striking = (0.83 * time + 0.37 * phase) % 1 < 0.1;
  if (striking) return Math.sin(70 * time) > 0 ? 1.75 : 1.05;
  return 0.74 + 0.08 * Math.sin(5 * time);
}

/**
 * The generator starts from theme and count alone, so equal arguments give an equal layout. The
 * order of the `random()` calls is part of that: one more or one fewer shifts every particle after
 * it.
 */
function makeSeeds(theme: Theme, count: number): BufferGeometry {
  const random = seededXorshift(2654435769 ^ (7919 * theme + count));
  const seeds: number[] = [];
  for (let i = 0; i < count; i++) {
    // Bubbles and sparks stay low, where the middle of the car would hide them.
    const nearSill = theme !== 1 && random() < 0.6;
    // Near a sill this gives 0.02 to 0.10 or 0.90 to 0.98, otherwise 0.1 to 0.9. The shader
    // subtracts 0.5, so the sign tells it which side to push the particle out to.
    const across = nearSill ? (random() < 0.5 ? 0.06 : 0.94) + (random() - 0.5) * 0.08 : 0.1 + 0.8 * random();
    // The phases are spread evenly and then jittered, lest the particles start in step. They may
    // pass 1, which the shader's `fract` takes in its stride.
    seeds.push(across, random(), 0.08 + 0.84 * random(), i / count + 0.3 * random());
  }
  // The positions are all zero and only tell three.js how many points to draw; the shader works
  // out the real ones from `aSeed`.
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(3 * count, 3))
    .setAttribute('aSeed', new Float32BufferAttribute(seeds, 4));
  // Computed from those zero positions, the sphere would have no radius.
  geometry.boundingSphere = new Sphere(new Vector3(), 1);
  return geometry;
}

function makeMaterial(theme: Theme): PointsMaterial {
  const { size, color, sprite } = THEMES[theme];
  // Fog stays off because it would mix its own colour into dark fragments, and additive blending
  // would then add that to the scene. Without depth writes the particles don't cut holes in one
  // another.
  const light = { transparent: true, blending: AdditiveBlending, depthWrite: false, fog: false };
  const material = new PointsMaterial({ name: `neonFx-${theme}`, map: sprite(), size, color, ...light });
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    // The clock is shared by reference, while the theme's number belongs to this material alone.
    Object.assign(shader.uniforms, clock, { uNeonTheme: { value: theme } });
    // These strings must match the text of three's points shader exactly, for `replace` leaves the
    // source unchanged without a word when it finds nothing. `grown` is declared by `MOVE`, so
    // both replacements stand or fall together.
    shader.vertexShader = (DECLARATIONS + shader.vertexShader)
      .replace('#include <begin_vertex>', MOVE)
      .replace('gl_PointSize = size;', 'gl_PointSize = size * grown;');
    shader.fragmentShader = `varying vec2 vNeon;\n${shader.fragmentShader}`.replace(
      '#include <map_particle_fragment>',
      SHADE,
    );
  };
  // One key lets the themes share a single program. That holds only while their sources are
  // identical, so a difference between themes has to travel through a uniform.
  material.customProgramCacheKey = () => 'neon-fx';
  materialMarks(material).noBatch = true;
  return material;
}

function makeCloud(theme: Theme, count: number): Points {
  const key = `${theme}:${count}`;
  const geometry = seedGeometries.get(key) ?? makeSeeds(theme, count);
  const material = materials.get(theme) ?? makeMaterial(theme);
  seedGeometries.set(key, geometry);
  materials.set(theme, material);
  // Culling is off because the shader moves the points away from where the geometry says they are.
  // Each car gets its own `Points`, which leaves its scale free to differ.
  const cloud = Object.assign(new Points(geometry, material), { name: 'neonFx', frustumCulled: false, renderOrder: 2 });
  objectMarks(cloud).sharedGeo = true;
  return cloud;
}

/** Null without a theme, and for another player's car while particles are low. */
export function makeNeonFx(theme: NeonFxKind, width: number, length: number, remote = false): Points | null {
  const low = particleLevel() === 'low';
  if (theme === 0 || (remote && low)) return null;
  const share = low ? COUNT.lowShare : remote ? COUNT.remoteShare : 1;
  // Another player's petals come to 26 * 0.7 = 18.2, so 18; one's own at the low level to 13.
  const cloud = makeCloud(theme, Math.max(COUNT.least, Math.round(THEMES[theme].particles * share)));
  // A car 1.2 m wide counts as 1.4 and gets 1.288. The y scale stays 1, since the shader gives
  // heights in metres.
  cloud.scale.x = Math.max(CLOUD.leastWidthM, width) * CLOUD.widthShare;
  cloud.scale.z = Math.max(CLOUD.leastLengthM, length) * CLOUD.lengthShare;
  return cloud;
}

/** Its geometry and material are shared, and stay. */
export function removeNeonFx(cloud: Points | null): void {
  cloud?.removeFromParent();
}

/** For compiling the shader that all themes share. */
export function warmNeonFx(): Points {
  // Any theme would do, as a uniform picks the branch. The material stays cached for the first
  // real cloud of theme 1.
  return makeCloud(1, COUNT.least);
}
