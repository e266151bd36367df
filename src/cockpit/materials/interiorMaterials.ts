/**
 * Makes the surfaces of every cabin. Equal orders get the same material, which lets the builder merge all pieces of
 * one material into one draw, and all kinds share one program. None is ever freed.
 */
import { Color, type Material, MeshBasicMaterial, MeshPhysicalMaterial, MeshStandardMaterial } from 'three';
import { gfxTier } from '@/render/quality/gfxOptions';
import { cabinLight } from './cabinLight';
import { patchInteriorShader } from './interiorShader';

interface Preset {
  /** The kind's number in the shader. */
  code: number;
  roughness: number;
  metalness?: number;
  clearcoat?: number;
  clearcoatRoughness?: number;
  sheen?: number;
  /** How strongly the cabin's own light shows. */
  fill?: number;
  mirrors?: boolean;
  /** Its sheen is broad, as of loose fibres. */
  fluffy?: boolean;
}

const PRESETS = {
  leather: { code: 1, roughness: 0.52, clearcoat: 0.12, clearcoatRoughness: 0.45, sheen: 0.35 },
  perforated: { code: 2, roughness: 0.55, clearcoat: 0.1, clearcoatRoughness: 0.5, sheen: 0.35 },
  quilted: { code: 3, roughness: 0.52, clearcoat: 0.1, clearcoatRoughness: 0.5, sheen: 0.35 },
  suede: { code: 4, roughness: 0.95, sheen: 1, fluffy: true },
  carbon: { code: 5, roughness: 0.38, metalness: 0.25, clearcoat: 1, clearcoatRoughness: 0.03, fill: 0.8 },
  alu: { code: 6, roughness: 0.3, metalness: 1, fill: 0.6, mirrors: true },
  piano: { code: 7, roughness: 0.06, clearcoat: 1, clearcoatRoughness: 0.02, fill: 0.6, mirrors: true },
  wood: { code: 8, roughness: 0.42, clearcoat: 1, clearcoatRoughness: 0.04 },
  plastic: { code: 9, roughness: 0.72, sheen: 0.15 },
  rubber: { code: 10, roughness: 0.92 },
  carpet: { code: 11, roughness: 1, sheen: 0.6, fluffy: true },
  grille: { code: 12, roughness: 0.45, metalness: 0.85, fill: 0.7 },
  chrome: { code: 13, roughness: 0.1, metalness: 1, fill: 0.4, mirrors: true },
  headliner: { code: 14, roughness: 0.95, sheen: 0.8, fill: 1.2, fluffy: true },
} as const satisfies Record<string, Preset>;

export type SurfaceKind = keyof typeof PRESETS;

export interface MaterialOptions {
  /** Colours are 24-bit sRGB numbers. */
  color: number;
  /** The seams of quilting and the veins of wood; `color` unless given. */
  color2?: number;
  roughness?: number;
  metalness?: number;
  clearcoat?: number;
  sheen?: number;
  fill?: number;
}

/**
 * A surface without a clear coat or sheen gets this much of both. It can't be seen, and keeps the surface in the one
 * program, which the library would otherwise compile again for every mix of the two.
 */
const TRACE = 1e-6;
/** A lacquered surface without its clear coat is duller than it was below it. */
const UNCOATED = { rougher: 1.6, least: 0.08 } as const;
const ENVIRONMENT = { mirror: 1.25, plain: 0.9 } as const;
const WHITE = new Color(1, 1, 1);
/** Every other kind gets its colour by the engine's own uniform alone. */
const VEINED: readonly SurfaceKind[] = ['wood', 'quilted'];
/** One colour for all that don't read it, or it would be sent anew with each material that is drawn. */
const UNREAD = new Color(0, 0, 0);

const materials = new Map<string, MeshStandardMaterial>();
/** By colour. */
const threads = new Map<number, MeshStandardMaterial>();
/** Each lite surface as its vertices would tell it: roughness, metalness, kind and fill. */
const looks = new WeakMap<Material, readonly number[]>();
/** By how much they mirror, which is all that the vertices don't tell. */
const joined = new Map<number, MeshStandardMaterial>();
let lite = false;

/** Whether materials made from now on go without clear coat and sheen. */
export function setLiteMaterials(on: boolean): void {
  lite = on;
}

function keyOf(kind: SurfaceKind, options: MaterialOptions): string {
  const { color, color2, roughness, metalness, clearcoat, sheen, fill } = options;
  return [lite ? 'L' : 'H', kind, color, color2, roughness, metalness, clearcoat, sheen, fill].join('|');
}

export function interiorMaterial(kind: SurfaceKind, options: MaterialOptions): MeshStandardMaterial {
  const key = keyOf(kind, options);
  const made = materials.get(key);
  if (made) return made;

  const preset: Preset = PRESETS[kind];
  const material = lite ? liteSurface(kind, options) : fullSurface(kind, options);
  const fill = options.fill ?? preset.fill ?? 1;
  const isVeined = VEINED.includes(kind);
  const own = {
    uCkKind: { value: preset.code },
    uCkA: { value: isVeined ? material.color : UNREAD },
    uCkB: { value: isVeined ? new Color(options.color2 ?? options.color) : UNREAD },
    uCkFill: {
      get value() {
        return cabinLight.uCkFill.value * fill;
      },
    },
  };
  patchInteriorShader(material, own, lite ? 'ck-int-l' : 'ck-int');
  material.name = `interior:${kind}`;
  materials.set(key, material);
  if (lite && !isVeined) looks.set(material, [material.roughness, material.metalness, preset.code, fill]);
  return material;
}

/** What a piece wears to be drawn together with others of any colour and kind. */
export interface JoinedSurface {
  material: MeshStandardMaterial;
  /** What the surface writes at each vertex of the piece, the same at all of them. */
  attributes: { ckColor: readonly number[]; ckLook: readonly number[] };
}

/** Null for what is no lite surface, or has veins: two colours are more than a vertex tells. */
export function joinedSurface(surface: Material): JoinedSurface | null {
  const ckLook = looks.get(surface);
  if (!ckLook || !(surface instanceof MeshStandardMaterial)) return null;
  const { color, envMapIntensity } = surface;
  let material = joined.get(envMapIntensity);
  if (!material) {
    material = new MeshStandardMaterial({ name: 'interior:joined', envMapIntensity });
    material.defines = { ...material.defines, CK_JOINED: '' };
    patchInteriorShader(material, {}, 'ck-int-l');
    joined.set(envMapIntensity, material);
  }
  return { material, attributes: { ckColor: color.toArray(), ckLook } };
}

function baseOf(kind: SurfaceKind, { color, roughness, metalness }: MaterialOptions) {
  const preset: Preset = PRESETS[kind];
  return {
    color,
    roughness: roughness ?? preset.roughness,
    metalness: metalness ?? preset.metalness ?? 0,
    envMapIntensity: preset.mirrors ? ENVIRONMENT.mirror : ENVIRONMENT.plain,
  };
}

function liteSurface(kind: SurfaceKind, options: MaterialOptions): MeshStandardMaterial {
  const material = new MeshStandardMaterial(baseOf(kind, options));
  const wasCoated = kind === 'piano' || kind === 'carbon';
  if (wasCoated) material.roughness = Math.max(UNCOATED.least, UNCOATED.rougher * material.roughness);
  return material;
}

function fullSurface(kind: SurfaceKind, options: MaterialOptions): MeshPhysicalMaterial {
  const preset: Preset = PRESETS[kind];
  const material = new MeshPhysicalMaterial(baseOf(kind, options));
  material.clearcoat = Math.max(TRACE, options.clearcoat ?? preset.clearcoat ?? 0);
  material.clearcoatRoughness = preset.clearcoatRoughness ?? 1;
  material.sheen = Math.max(TRACE, options.sheen ?? preset.sheen ?? 0);
  material.sheenRoughness = preset.fluffy ? 0.75 : 0.45;
  material.sheenColor.copy(material.color).lerp(WHITE, kind === 'suede' ? 0.35 : 0.2);
  return material;
}

/** For the seams of seats, dashboards and steering wheels. */
export function threadMaterial(color: number): MeshStandardMaterial {
  let material = threads.get(color);
  if (!material) {
    material = new MeshStandardMaterial({ name: 'interior:thread', color, roughness: 0.62, metalness: 0 });
    material.emissive.copy(material.color).multiplyScalar(0.06);
    threads.set(color, material);
  }
  return material;
}

/** Lamps are brighter than any surface, for the glow around them. On the low tier none is drawn, and all would be white. */
export function lampGain(): number {
  return gfxTier() === 'low' ? 0.4 : 1;
}

/** Light strips of a linear colour. Belongs to the cabin that asks. */
export function ledMaterial(color: Color, k: number): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ name: 'interior:led' });
  material.color.copy(color).multiplyScalar(k * lampGain());
  return material;
}
