/** The faint wisps that rise round a car in the phantom paint. They move on the GPU; all such cars share one cloud. */
import { BufferGeometry, Float32BufferAttribute, Material, Points, PointsMaterial, Sphere, Vector3 } from 'three';
import { objectMarks } from '@/render/marks';
import { radialSpriteStrip } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';

const WISPS = { all: 72, sparse: 24, onFlanks: 0.7, color: 0xa9b3e6, size: 1.5, opacity: 0.3 } as const;
const SPRITE_SIZE = 64;
// biome-ignore format: share of the radius, and alpha
const SPRITE_ALPHA = [[0, 0.55], [0.4, 0.28], [0.75, 0.07], [1, 0]] as const;

/** Written by the paint clock. */
export const AURA_UNIFORMS = { uAuraT: { value: 0 }, uAuraCalm: { value: 0 } };

const DECLARATIONS = /* glsl */ `
uniform float uAuraT;
uniform float uAuraCalm;
attribute vec4 aSeed; // phase, rate, size, angle
varying float vWispFade;
`;

/**
 * The leading `$&` puts the replaced include back, so `transformed` begins at the wisp's start
 * point. The fade is zero at both ends of a life, which hides the jump back to the start. Calm
 * cuts the pace to 18% and the climb from 1.15 to 0.45.
 */
const RISE = /* glsl */ `$&
float life = fract( aSeed.x + uAuraT * aSeed.y * mix( 1.0, 0.18, uAuraCalm ) );
float curl = aSeed.w + 2.4 * life;
transformed += vec3(
  sign( position.x ) * 0.12 * life + 0.06 * sin( curl ),
  life * mix( 1.15, 0.45, uAuraCalm ),
  0.08 * cos( curl ) - 0.18 * life
);
vWispFade = smoothstep( 0.0, 0.25, life ) * ( 1.0 - smoothstep( 0.55, 1.0, life ) );
`;

/**
 * Remembered even before a cloud exists, and applied once one is built.
 */
const switches = { dense: true, shown: true };
let cloud: { geometry: BufferGeometry; material: PointsMaterial } | null = null;

/**
 * A repeatable number from 0 up to 1. Each trait of a wisp takes its own `k`; sharing one would
 * tie two traits together.
 */
function hash(wisp: number, k: number): number {
  const value = Math.sin(127.1 * wisp + 311.7 * k) * 43758.5453;
  return value - Math.floor(value);
}

/** In a space where the car's sides and ends are at ±1, and its roof at 1. */
function wispStart(wisp: number): number[] {
  // About 70% start along the flanks, at 0.92 to 1.17 from the middle; the rest start off the
  // front or rear, at 0.95 to 1.10.
  const side = hash(wisp, 1) < 0.5 ? -1 : 1;
  const [across, along, y] = [hash(wisp, 3), hash(wisp, 4), 0.35 * hash(wisp, 5)];
  return hash(wisp, 2) < WISPS.onFlanks
    ? [side * (0.92 + 0.25 * across), y, 2 * along - 1]
    : [2 * across - 1, y, side * (0.95 + 0.15 * along)];
}

function wispSeed(wisp: number): number[] {
  // In the order the shader reads them: phase, rate, size, angle. Rates of 0.05 to 0.12 make a
  // life last about 8 to 20 units of `uAuraT`.
  return [hash(wisp, 6), 0.05 + 0.07 * hash(wisp, 7), 0.6 + 0.8 * hash(wisp, 8), 6.283 * hash(wisp, 9)];
}

function wispGeometry(): BufferGeometry {
  const wisps = Array.from({ length: WISPS.all }, (_, wisp) => wisp);
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(wisps.flatMap(wispStart), 3))
    .setAttribute('aSeed', new Float32BufferAttribute(wisps.flatMap(wispSeed), 4));
  // Set by hand because these points are culled, and a sphere computed from the start points would
  // miss how far the shader lifts and drifts them.
  geometry.boundingSphere = new Sphere(new Vector3(0, 0.6, 0), 2.2);
  return geometry;
}

function wispMaterial(): PointsMaterial {
  const { color, size, opacity } = WISPS;
  const map = dataTexture(radialSpriteStrip(SPRITE_SIZE, [SPRITE_ALPHA]), SPRITE_SIZE, SPRITE_SIZE, { srgb: true });
  const material = new PointsMaterial({ map, color, size, opacity, transparent: true, depthWrite: false });
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    Object.assign(shader.uniforms, AURA_UNIFORMS);
    // `life` in the size formula is declared by `RISE`, so the second replacement depends on the
    // first.
    shader.vertexShader = (DECLARATIONS + shader.vertexShader)
      .replace('#include <begin_vertex>', RISE)
      .replace('gl_PointSize = size;', 'gl_PointSize = size * aSeed.z * ( 0.55 + 0.9 * life );');
    // The fade goes into alpha, as this material blends normally and darkening the colour would
    // leave dark smudges.
    shader.fragmentShader = `varying float vWispFade;\n${shader.fragmentShader}`.replace(
      '#include <map_particle_fragment>',
      '$&\ndiffuseColor.a *= vWispFade;',
    );
  };
  material.customProgramCacheKey = () => 'phantom-aura';
  return material;
}

/** `dense` follows the reflections option, and `shown` the animated paints. */
export function switchAura(change: Partial<typeof switches>): void {
  Object.assign(switches, change);
  if (!cloud) return;
  // Keeps the first 24 of 72 wisps. Their places are hashed rather than sorted, so the thinner
  // cloud still surrounds the car.
  cloud.geometry.setDrawRange(0, switches.dense ? WISPS.all : WISPS.sparse);
  cloud.material.visible = switches.shown;
}

export function makePhantomAura(length: number, width: number, height: number): Points {
  cloud ??= { geometry: wispGeometry(), material: wispMaterial() };
  // Changes no switch, but brings a cloud that has just been built into line with choices made
  // earlier.
  switchAura(switches);
  const aura = Object.assign(new Points(cloud.geometry, cloud.material), { name: 'phantomAura', renderOrder: 2 });
  // Sides and ends lie at ±1, hence the halves, while the roof lies at 1 and takes the full
  // height: a car 2 wide and 4.6 long gets 1 and 2.3.
  aura.scale.set(width / 2, height, length / 2);
  objectMarks(aura).sharedGeo = true;
  return aura;
}
