/**
 * Which materials can share a draw: those with the same signature, a text of everything but their base colour.
 * On the low tier the signature is coarse, and plain surfaces collapse into a handful of looks.
 */
import { Color, Material, MeshStandardMaterial, Texture, Vector2 } from 'three';
import { materialMarks } from '@/render/marks';
import { fogFactorOf } from '../bend/worldBend';

/** The values that games animate without recompiling; a material has those of its kind. */
export const LIVE_NUMBERS = [
  'roughness',
  'metalness',
  'envMapIntensity',
  'emissiveIntensity',
  'opacity',
  'shininess',
] as const;

type LiveValues = { emissive?: Color } & { [Key in (typeof LIVE_NUMBERS)[number]]?: number };

export type LiveMaterial = Material & LiveValues & { color?: Color };

export interface CoarseLook {
  readonly key: string;
  readonly roughness: number;
  readonly metalness: number;
  readonly envMapIntensity: number;
}

const LOOKS = {
  palette: { key: 'palette', roughness: 1, metalness: 1, envMapIntensity: 1.2 },
  metal: { key: 'metal', roughness: 0.22, metalness: 0.95, envMapIntensity: 1.4 },
  glass: { key: 'glass', roughness: 0.06, metalness: 0.4, envMapIntensity: 1.8 },
  gloss: { key: 'gloss', roughness: 0.22, metalness: 0.45, envMapIntensity: 1.5 },
  matte: { key: 'matte', roughness: 0.8, metalness: 0.08, envMapIntensity: 1 },
} as const;
const LOOK_LIMITS = { metalFrom: 0.8, glassBelow: 0.12, glossBelow: 0.4 } as const;

const STANDARD_KINDS = new Set([
  'MeshBasicMaterial',
  'MeshLambertMaterial',
  'MeshPhongMaterial',
  'MeshStandardMaterial',
]);

/** Maps that need no more of a vertex than its first texture coordinate, and those that may. */
const PLAIN_MAPS = ['map', 'alphaMap', 'specularMap', 'emissiveMap', 'roughnessMap', 'metalnessMap'];
const SHAPING_MAPS = ['aoMap', 'lightMap', 'normalMap', 'bumpMap', 'displacementMap'];
const ALL_MAPS = [...PLAIN_MAPS, ...SHAPING_MAPS, 'envMap'];

// biome-ignore format: one line per kind of setting
const SIGNED_FIELDS = [
  'type', 'transparent', 'opacity', 'side', 'alphaTest', 'alphaToCoverage', 'colorWrite', 'premultipliedAlpha',
  'blending', 'blendSrc', 'blendDst', 'blendEquation',
  'depthTest', 'depthWrite', 'depthFunc', 'polygonOffset', 'polygonOffsetFactor', 'polygonOffsetUnits',
  'toneMapped', 'dithering', 'fog', 'wireframe', 'flatShading',
  'emissive', 'emissiveIntensity', 'aoMapIntensity', 'lightMapIntensity', 'shininess', 'specular',
  'reflectivity', 'refractionRatio', 'combine', 'normalScale', 'bumpScale', 'displacementScale', 'defines',
  ...ALL_MAPS,
];
/** What a coarse look replaces. */
const FINISH_FIELDS = ['roughness', 'metalness', 'envMapIntensity'];

const LAYOUTS = {
  unlit: ['position'],
  lit: ['position', 'normal'],
  unlitMapped: ['position', 'uv'],
  litMapped: ['position', 'normal', 'uv'],
} as const;

const hookNumbers = new WeakMap<Material['onBeforeCompile'], number>();
let hooksSeen = 0;

export function isStandardKind(material: Material): boolean {
  return STANDARD_KINDS.has(material.type);
}

/** Its colour can move to the instance, so it may share a family with others. */
export function isCollapsible(material: Material): boolean {
  return isStandardKind(material) && !material.vertexColors;
}

export function hasOwnHook(material: Material): boolean {
  return material.onBeforeCompile !== Material.prototype.onBeforeCompile;
}

function hasAny(material: Material, maps: readonly string[]): boolean {
  return maps.some((map) => Reflect.get(material, map));
}

/** The vertex attributes that the material reads, the same list object for the same need; undefined means all. */
export function batchLayoutAttrs(material: Material): readonly string[] | undefined {
  if (!isCollapsible(material) || hasOwnHook(material) || hasAny(material, SHAPING_MAPS)) return undefined;
  const unlit = material.type === 'MeshBasicMaterial' && !hasAny(material, ['envMap']);
  if (hasAny(material, PLAIN_MAPS)) return unlit ? LAYOUTS.unlitMapped : LAYOUTS.litMapped;
  return unlit ? LAYOUTS.unlit : LAYOUTS.lit;
}

/** The look that stands in for the material on the low tier; none when its own values matter. */
export function coarseLookOf(material: Material): CoarseLook | undefined {
  if (!(material instanceof MeshStandardMaterial && isCollapsible(material))) return undefined;
  if (material.transparent || hasOwnHook(material)) return undefined;
  const { roughness, metalness, emissive, emissiveIntensity } = material;
  if (materialMarks(material).palette && roughness === 1 && metalness === 1) return LOOKS.palette;
  if (hasAny(material, ALL_MAPS) || (emissiveIntensity > 0 && emissive.getHex() !== 0)) return undefined;
  if (metalness >= LOOK_LIMITS.metalFrom) return LOOKS.metal;
  if (roughness < LOOK_LIMITS.glassBelow) return LOOKS.glass;
  return roughness < LOOK_LIMITS.glossBelow ? LOOKS.gloss : LOOKS.matte;
}

function textOf(value: unknown): string {
  if (typeof value === 'number') return String(Number(value.toFixed(5)));
  if (value instanceof Texture) return String(value.id);
  if (value instanceof Color) return value.toArray().map(textOf).join();
  if (value instanceof Vector2) return `${textOf(value.x)},${textOf(value.y)}`;
  return value === undefined || value === null ? '' : JSON.stringify(value);
}

function fieldsText(material: Material, fields: readonly string[]): string {
  return fields.map((field) => textOf(Reflect.get(material, field))).join('|');
}

function hookText(material: Material): string {
  if (!hasOwnHook(material)) return '';
  if (!hookNumbers.has(material.onBeforeCompile)) hookNumbers.set(material.onBeforeCompile, ++hooksSeen);
  return `${hookNumbers.get(material.onBeforeCompile)}:${material.customProgramCacheKey()}`;
}

function writeSignature(material: Material, coarse: boolean): string {
  if (!isCollapsible(material)) return `own:${material.uuid}`;
  const finish = (coarse && coarseLookOf(material)?.key) || fieldsText(material, FINISH_FIELDS);
  const mode = coarse ? 'c' : material.version;
  return [mode, hookText(material), finish, fieldsText(material, SIGNED_FIELDS), textOf(fogFactorOf(material))].join(
    '|',
  );
}

/** A signature with the state that it was written for. */
interface Signed {
  text: string;
  coarse: boolean;
  version: number;
  fog: number | null;
  live: LiveValues;
}

const signatures = new WeakMap<Material, Signed>();

function sameEmissive(a?: Color, b?: Color): boolean {
  return a && b ? a.equals(b) : a === b;
}

/** Written out: it runs for every material in every frame, and reading each by its name in a list is slower. */
function sameValues(a: LiveValues, b: LiveValues): boolean {
  return (
    a.opacity === b.opacity &&
    a.roughness === b.roughness &&
    a.metalness === b.metalness &&
    a.envMapIntensity === b.envMapIntensity &&
    a.emissiveIntensity === b.emissiveIntensity &&
    a.shininess === b.shininess &&
    sameEmissive(a.emissive, b.emissive)
  );
}

/** Cached, and written again when the material's version or one of its live values has changed. */
export function signatureOf(material: LiveMaterial, coarse: boolean): string {
  const signed = signatures.get(material);
  const sameProgram = signed?.coarse === coarse && signed.version === material.version;
  if (sameProgram && signed.fog === fogFactorOf(material) && sameValues(signed.live, material)) return signed.text;
  return sign(material, coarse);
}

function sign(material: LiveMaterial, coarse: boolean): string {
  const text = writeSignature(material, coarse);
  const live: LiveValues = { emissive: material.emissive?.clone() };
  for (const key of LIVE_NUMBERS) live[key] = material[key];
  signatures.set(material, { text, coarse, version: material.version, fog: fogFactorOf(material), live });
  return text;
}

export function sameLiveValues(a: LiveMaterial, b: LiveMaterial): boolean {
  return sameValues(a, b) && fogFactorOf(a) === fogFactorOf(b);
}
