/**
 * What the pole camera is made of: black, or one of three skins. A skin dyes the dark parts, draws a moving pattern along
 * the pole, and sheds petals, bubbles or sparks from the camera.
 */
import { Color, type MeshStandardMaterial, Vector3 } from 'three';
import { once } from '@/base/loading/once';
import { emitFlameBits } from '@/render/effects/sparks/flameBits';
import type { NitroParticle } from '@/render/exhaust/nitroColors';
import { materialMarks, type ShaderSource } from '@/render/marks';
import { pmatMaterial } from '@/render/surfaces/pmatMaterial';
import { a11yState } from '@/shell/a11y/a11yState';
import type { GapcamInst } from './gapcamModel';

interface GapcamSkin {
  /** What the shader knows it by. */
  readonly kind: number;
  readonly colour: number;
  readonly particle: NitroParticle;
  /** Particles a second. */
  readonly rate: number;
  /** The particles come in bursts. */
  readonly burst?: { readonly everyS: number; readonly lastsS: number };
}

const SKINS: Readonly<Record<string, GapcamSkin>> = {
  s: { kind: 1, colour: 0xffa3c8, particle: 'petal', rate: 3 },
  t: { kind: 2, colour: 0x7cff1e, particle: 'bubble', rate: 2.4 },
  e: { kind: 3, colour: 0x3aa8ff, particle: 'spark', rate: 14, burst: { everyS: 1.3, lastsS: 0.25 } },
};

const ENVIRONMENT = 0.9;
const PUFF = { othersShare: 0.6, underEyeM: 0.06, strength: 0.8 } as const;
/** Backwards, and a little down. */
const PUFF_DIRECTION = new Vector3(0, -0.2, 1);
const CLOCK_WRAPS_S = 1000;

/** The patterns of all skins run on one clock. */
const PATTERN = { uGtT: { value: 0 }, uGtCalm: { value: 0 } };

const UNIFORMS = /* glsl */ `
uniform float uGtT;
uniform float uGtCalm;
uniform float uGtKind;
uniform vec3 uGtCol;
`;

// Glass, light rings and bare metal keep their colour.
const DYE = /* glsl */ `
float skinMask = ( 1.0 - smoothstep( 0.1, 0.32, max( diffuseColor.r, max( diffuseColor.g, diffuseColor.b ) ) ) )
  * ( surfaceKind == 5 ? 0.0 : 1.0 );
diffuseColor.rgb = mix( diffuseColor.rgb, uGtCol * ( uGtKind > 2.5 ? 0.16 : 0.62 ), 0.9 * skinMask );
$&`;

// The pole runs along y from its foot: "around" is the way round it in metres.
const SKIN_PATTERN = /* glsl */ `$&
{
  float y = vSurfaceAt.y;
  float radius = max( length( vSurfaceAt.xz ), 0.001 );
  float angle = atan( vSurfaceAt.x, vSurfaceAt.z );
  float around = angle * radius;
  if ( uGtKind < 1.5 ) {
    float chance = fract( sin( 12.9898 * floor( y / 0.07 ) ) * 43758.5453 );
    vec2 p = vec2( mod( around - 0.2 * chance + 0.05, 0.1 ) - 0.05, ( fract( y / 0.07 ) - 0.5 ) * 0.07 );
    float reach = 0.0105 * ( 0.55 + 0.45 * abs( cos( 2.5 * ( atan( p.y, p.x ) + 6.28 * chance ) ) ) );
    float flower = ( 1.0 - smoothstep( 0.85 * reach, reach, length( p ) ) ) * step( chance, 0.7 ) * skinMask;
    diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 1.0, 0.92, 0.96 ), 0.85 * flower );
    totalEmissiveRadiance += uGtCol * 0.25 * flower;
  } else if ( uGtKind < 2.5 ) {
    float column = floor( 3.0 * angle );
    float chance = fract( sin( 41.31 * column + 3.7 ) * 43758.5453 );
    float phase = fract( 3.2 * y + uGtT * ( 0.35 + 0.3 * chance ) + 5.0 * chance );
    float lane = 1.0 - smoothstep( 0.004, 0.009, abs( mod( around + 0.02, 0.04 ) - 0.02 ) );
    float drop = lane * smoothstep( 0.0, 0.05, phase ) * ( 1.0 - smoothstep( 0.05, 0.22, phase ) );
    float pulse = 0.65 + 0.35 * sin( 2.6 * uGtT + 4.0 * y );
    totalEmissiveRadiance += uGtCol * ( 1.6 * drop + 0.05 * pulse ) * skinMask;
  } else {
    float moving = 1.0 - uGtCalm;
    float zigzag = ( abs( fract( 6.0 * y + floor( 6.0 * uGtT ) * 0.37 * moving ) - 0.5 ) - 0.25 ) * 1.4;
    float boltAngle = 7.0 * y - 2.2 * uGtT * moving + zigzag;
    float off = abs( fract( ( angle - boltAngle ) / 6.2831 ) - 0.5 ) * 6.2831 * radius;
    float bolt = 1.0 - smoothstep( 0.0015, 0.0045, off );
    float flicker = mix( 0.6 + 0.6 * step( 0.4, fract( 9.0 * uGtT + y ) ), 1.0, uGtCalm );
    diffuseColor.rgb = mix( diffuseColor.rgb, vec3( 0.85, 0.95, 1.0 ), 0.8 * bolt * skinMask );
    totalEmissiveRadiance += uGtCol * ( 2.4 * bolt * flicker + 0.03 ) * skinMask;
  }
}
`;

function drawSkin(shader: ShaderSource, { kind, colour }: GapcamSkin): void {
  Object.assign(shader.uniforms, PATTERN, { uGtKind: { value: kind }, uGtCol: { value: new Color(colour) } });
  shader.fragmentShader =
    UNIFORMS +
    shader.fragmentShader
      .replace('#include <roughnessmap_fragment>', DYE)
      .replace('#include <emissivemap_fragment>', SKIN_PATTERN);
}

/** Names a material of the gap camera, which moves in every frame and so is never drawn in a batch. */
function named(material: MeshStandardMaterial, name: string): MeshStandardMaterial {
  material.name = name;
  materialMarks(material).noBatch = true;
  return material;
}

export const gapcamMaterial = once(() =>
  named(pmatMaterial({ key: 'gapcam', envMapIntensity: ENVIRONMENT }), 'gapcam'),
);

const skinned = new Map<string, MeshStandardMaterial>();

/** The skins share one program; an unknown code is the plain black. */
export function gapcamThemeMaterial(code: string): MeshStandardMaterial {
  const skin = SKINS[code];
  if (!skin) return gapcamMaterial();
  let material = skinned.get(code);
  if (!material) {
    const extra = (shader: ShaderSource) => drawSkin(shader, skin);
    material = named(pmatMaterial({ key: 'gapcam-tema', envMapIntensity: ENVIRONMENT, extra }), `gapcam-${code}`);
    skinned.set(code, material);
  }
  return material;
}

const place = new Vector3();

function rateNow({ rate, burst }: GapcamSkin, seconds: number): number {
  return burst && seconds % burst.everyS >= burst.lastsS ? 0 : rate;
}

/** Lets the skin's particles go, after the pole has swung. `others`: it is another player's. */
export function puffGapcam(inst: GapcamInst, dt: number, others: boolean): void {
  const skin = SKINS[inst.tema];
  if (!skin || !(dt > 0)) return;
  const seconds = (performance.now() / 1000) % CLOCK_WRAPS_S;
  PATTERN.uGtT.value = seconds;
  PATTERN.uGtCalm.value = a11yState.photo || a11yState.reduceMotion ? 1 : 0;
  inst.fxAcc += dt * rateNow(skin, seconds) * (others ? PUFF.othersShare : 1);
  if (inst.fxAcc < 1) return;
  const count = Math.floor(inst.fxAcc);
  inst.fxAcc -= count;
  inst.eye.getWorldPosition(place).y -= PUFF.underEyeM;
  emitFlameBits(skin.particle, place, PUFF_DIRECTION, PUFF.strength, count, others);
}
