/** A first guess at how much the device can draw, from its GPU's name, its memory, its cores and its screen. */
import { getOrMake } from '@/base/collections/getOrMake';
import { deviceNavigator, isIosDevice, isTouchFirst } from './device';

/** From weakest to strongest. */
export const QUALITY_TIERS = ['low', 'medium', 'high'] as const;
export type QualityTier = (typeof QUALITY_TIERS)[number];

type GlContext = WebGLRenderingContext | WebGL2RenderingContext;

/** Browsers that hide the device's memory or cores are not punished for it. */
const UNREPORTED = { cores: 8, memoryGb: 8 } as const;
const ADRENO = { high: 650, medium: 610, oldFlagshipFrom: 540, oldFlagshipBelow: 600 } as const;
const MALI = { high: 700, medium: 68 } as const;
const PHONE = { lowMemoryGb: 2, lowCores: 4, highMemoryGb: 6 } as const;
const DESKTOP = { mediumMemoryGb: 4, mediumCores: 2 } as const;
/** Sides of the screen in CSS pixels. */
const APPLE_SCREEN = { tabletShort: 700, highTabletLong: 1112, lowPhoneLong: 600, mediumPhoneLong: 760 } as const;

/** Firefox tells who made a phone's GPU, and makes up the model: "Mali-G51, or similar". */
const MADE_UP_MODEL = /(adreno|mali).*, or similar/i;

const rendererNames = new WeakMap<GlContext, string>();
let guessedTier: QualityTier | undefined;

/** Guessed on the first call and kept for the page. */
export function gpuTier(gl?: GlContext | null): QualityTier {
  guessedTier ??= guessTier(gl);
  return guessedTier;
}

/** One tier down; low stays low. */
export function tierBelow(tier: QualityTier): QualityTier {
  return tier === 'high' ? 'medium' : 'low';
}

/** A phone so weak that even the low tier is too much. */
export function isLiteDevice(gl?: GlContext | null): boolean {
  if (gpuTier(gl) !== 'low' || !isTouchFirst()) return false;
  const name = glRendererName(gl);
  // A browser that hides the model also compiles in its own way, whatever the phone is.
  const hasSlowDriver = compilesSerially(gl) && !MADE_UP_MODEL.test(name);
  return (isStarvedPhone() || hasSlowDriver) && (rendererTier(name, true) ?? 'low') === 'low';
}

/** The tier up to which smooth races may lead. For a GPU that we don't know, the first guess is no limit. */
export function highestTier(gl?: GlContext | null): QualityTier {
  const name = glRendererName(gl);
  const isGuess = isTouchFirst() && !isAppleTouch(name, true) && rendererTier(name, true) === null;
  return isGuess ? phoneLimit() : gpuTier(gl);
}

export function isAppleTouch(gl?: GlContext | null): boolean;
export function isAppleTouch(rendererName: string, touchFirst: boolean): boolean;
export function isAppleTouch(source?: GlContext | string | null, touchFirst = isTouchFirst()): boolean {
  if (!touchFirst) return false;
  return isIosDevice() || /apple/i.test(typeof source === 'string' ? source : glRendererName(source));
}

/** The GPU's name, or the empty text. Without a context it borrows one for a moment. */
export function glRendererName(gl?: GlContext | null): string {
  if (!gl) return borrowedRendererName();
  return getOrMake(rendererNames, gl, readRendererName);
}

/** What a GPU's name alone says, or null for one that we don't know. */
export function rendererTier(rendererName: string, touchFirst: boolean): QualityTier | null {
  const name = rendererName.toLowerCase();
  if (/swiftshader|llvmpipe|software|basic render/.test(name)) return 'low';
  if (MADE_UP_MODEL.test(name)) return null;
  const adreno = /adreno\D*(\d{3})/.exec(name);
  if (adreno) return adrenoTier(Number(adreno[1]));
  if (name.includes('immortalis')) return 'high';
  const mali = /mali-g(\d+)/.exec(name);
  if (mali) return maliTier(Number(mali[1]));
  if (/mali-t|powervr|videocore|vivante/.test(name)) return 'low';
  if (name.includes('xclipse')) return 'medium';
  if (name.includes('apple')) return touchFirst ? 'medium' : 'high';
  if (name.includes('intel')) return name.includes('arc') ? 'high' : 'medium';
  return /nvidia|geforce|rtx|gtx|radeon|amd/.test(name) ? 'high' : null;
}

function adrenoTier(model: number): QualityTier {
  if (model >= ADRENO.high) return 'high';
  const oldFlagship = model >= ADRENO.oldFlagshipFrom && model < ADRENO.oldFlagshipBelow;
  return model >= ADRENO.medium || oldFlagship ? 'medium' : 'low';
}

function maliTier(model: number): QualityTier {
  if (model >= MALI.high) return 'high';
  return model >= MALI.medium ? 'medium' : 'low';
}

function guessTier(gl: GlContext | null | undefined): QualityTier {
  const touchFirst = isTouchFirst();
  const name = glRendererName(gl);
  if (isAppleTouch(name, touchFirst)) return appleScreenTier();
  const named = rendererTier(name, touchFirst);
  if (!touchFirst) {
    const modest = memoryGb() <= DESKTOP.mediumMemoryGb || cores() <= DESKTOP.mediumCores;
    return capTier(named ?? 'high', modest ? 'medium' : 'high');
  }
  const tier = capTier(named ?? 'medium', phoneLimit());
  return compilesSerially(gl) ? capTier(tier, named ? 'medium' : 'low') : tier;
}

/** Every Apple GPU reports the same name, so the screen has to tell the generation. */
function appleScreenTier(): QualityTier {
  const short = Math.min(screen.width, screen.height);
  const long = Math.max(screen.width, screen.height);
  if (short >= APPLE_SCREEN.tabletShort) return long >= APPLE_SCREEN.highTabletLong ? 'high' : 'medium';
  if (long <= APPLE_SCREEN.lowPhoneLong) return 'low';
  return long <= APPLE_SCREEN.mediumPhoneLong ? 'medium' : 'high';
}

function capTier(tier: QualityTier, cap: QualityTier): QualityTier {
  return QUALITY_TIERS.indexOf(tier) <= QUALITY_TIERS.indexOf(cap) ? tier : cap;
}

function cores(): number {
  return deviceNavigator().hardwareConcurrency || UNREPORTED.cores;
}

function memoryGb(): number {
  return deviceNavigator().deviceMemory || UNREPORTED.memoryGb;
}

/** What memory and cores allow, whatever the GPU. */
function phoneLimit(): QualityTier {
  if (isStarvedPhone()) return 'low';
  return memoryGb() < PHONE.highMemoryGb ? 'medium' : 'high';
}

function isStarvedPhone(): boolean {
  return memoryGb() <= PHONE.lowMemoryGb || cores() <= PHONE.lowCores;
}

/** Such a driver freezes the page for every new shader, so it should be given few. */
function compilesSerially(gl: GlContext | null | undefined): boolean {
  try {
    return gl ? !gl.getExtension('KHR_parallel_shader_compile') : false;
  } catch {
    return false;
  }
}

function readRendererName(gl: GlContext): string {
  try {
    const debugInfo = gl.getExtension('WEBGL_debug_renderer_info');
    return String(gl.getParameter(debugInfo ? debugInfo.UNMASKED_RENDERER_WEBGL : gl.RENDERER) ?? '');
  } catch {
    return '';
  }
}

function borrowedRendererName(): string {
  try {
    const gl = document.createElement('canvas').getContext('webgl');
    if (!gl) return '';
    const name = readRendererName(gl);
    gl.getExtension('WEBGL_lose_context')?.loseContext();
    return name;
  } catch {
    return '';
  }
}
