/** The paints that are more than a colour: chrome, pearl, event, ranked, season and theme paints, made on demand. */
import {
  Color,
  type Material,
  MeshPhysicalMaterial,
  type MeshPhysicalMaterialParameters,
  type MeshStandardMaterial,
  type Texture,
} from 'three';
import { warmGateOn, warmTimed, warmWhenFree } from '@/base/loading/warmGate';
import { parseSeasonLook, seasonColors } from '@/cars/cosmetics/rankingSeasons';
import { preparoActive } from '@/render/warmup/preparo';
import { bareMat, coatedMat } from './carMaterials';
import { RGB_PAINT } from './paintClock';
import { type PaintAnimation, SpecialPaintMode, withSpecialShader } from './specialPaintShader';

/**
 * Plain data that mixPaint turns into a material. A layer that is left out is not passed on at
 * all.
 */
interface PaintRecipe {
  /**
   * The last two become clearcoatRoughness and envMapIntensity. The first three go to coatedMat as
   * they are.
   */
  base: readonly [color: number, metalness: number, roughness: number, coatRoughness: number, environment: number];
  /**
   * Without a third entry mixPaint takes a roughness of 1, as for rkc-mestre.
   */
  sheen?: readonly [strength: number, color: number, roughness?: number];
  /**
   * Without a range mixPaint takes 100 to 400 nm, as for ghost. Three uses only the upper end
   * where there is no thickness map, and mixPaint sets none, so the film of ghost is 400 nm thick.
   */
  iridescence?: readonly [strength: number, ior: number, thicknessNm?: [number, number]];
  /**
   * May be a Color as well as a hex number, because the podium paint darkens its main colour by
   * calculation.
   */
  emissive?: readonly [color: number | Color, intensity: number];
  animation?: PaintAnimation;
}

const { paletteShift, rainbow, phantom, challenger, sakura, toxic, storm } = SpecialPaintMode;

/**
 * Looked up by id in makePaint. Where there is an animation, the shader overwrites the base
 * colour, so the palette decides what is seen: excl-gold shows its three palette colours and not
 * 0xf0bf4a. Metalness, roughness and the other layers still count.
 */
const RECIPES: Readonly<Record<string, PaintRecipe>> = {
  rainbow_s1: { base: [0xffffff, 0.55, 0.24, 0.04, 1.5], animation: { mode: rainbow } },
  chrome: { base: [0xdfe4ea, 1, 0.06, 0.02, 1.9] },
  chrome2: { base: [0xe9edf2, 1, 0.03, 0.01, 1.65] },
  chameleon: { base: [0x2a1f7a, 0.7, 0.22, 0, 1.6], iridescence: [1, 1.9, [250, 900]] },
  hw26_abobora: { base: [0xff6400, 0.5, 0.26, 0.05, 1.5], sheen: [0.45, 0x7a2fd6, 0.4], emissive: [0x3a1400, 0.5] },
  hw26_assombrada: {
    base: [0x3a1652, 0.55, 0.3, 0.05, 1.4],
    sheen: [0.45, 0x2fe08a, 0.35],
    iridescence: [0.5, 1.4, [300, 700]],
    emissive: [0x140820, 0.6],
  },
  kids26_algodao: {
    base: [0xff7cc8, 0.35, 0.2, 0.04, 1.6],
    sheen: [0.5, 0x5fd8ff, 0.35],
    iridescence: [0.7, 1.5, [200, 600]],
    emissive: [0x2a0820, 0.5],
  },
  rks1_turbo: { base: [0x2b2d36, 0.62, 0.3, 0.06, 1.5], sheen: [0.7, 0x8b3dff, 0.35] },
  rks1_chall: {
    base: [0xc9b4ff, 0.55, 0.22, 0.03, 1.5],
    sheen: [0.4, 0xe9fbff, 0.35],
    animation: { mode: challenger, palette: [0xd9cdff, 0x8fd0ff, 0x5b34e6] },
  },
  rks1_nitro: { base: [0x7fd8ff, 0.72, 0.2, 0.04, 1.8], iridescence: [0.35, 1.4, [180, 420]] },
  'rkc-mestre': {
    base: [0x5b2bd8, 0.7, 0.22, 0.05, 1.8],
    sheen: [0.6, 0xf3c552],
    animation: { mode: paletteShift, palette: [0x5b2bd8, 0x8b3dff, 0x3a1a8c], speed: 0.04, flake: 2 },
  },
  'rkc-gm': {
    base: [0x8e0a14, 0.7, 0.24, 0.06, 1.8],
    sheen: [0.55, 0xf3c552],
    animation: { mode: paletteShift, palette: [0x8e0a14, 0xc8102e, 0x4a0610], speed: 0.04, flake: 2 },
  },
  'rkc-chall': {
    base: [0x14121c, 0.8, 0.18, 0.03, 1.9],
    sheen: [0.8, 0xf3c552],
    emissive: [0x1a0a33, 0.35],
    animation: { mode: paletteShift, palette: [0x14121c, 0x3a1a8c, 0x5a4210], speed: 0.05, flake: 2.4 },
  },
  'rkc-neon': {
    base: [0xc2187a, 0.7, 0.2, 0.04, 1.8],
    sheen: [0.7, 0x2de2ff],
    animation: { mode: paletteShift, palette: [0xc2187a, 0x7a2bd8, 0x1fa8d8], speed: 0.05, flake: 2.2 },
  },
  'rkc-vento': {
    base: [0x2a3036, 0.75, 0.22, 0.05, 1.7],
    sheen: [0.6, 0x3fe0c0],
    animation: { mode: paletteShift, palette: [0x2a3036, 0x1f6f66, 0x3a4048], speed: 0.04, flake: 2 },
  },
  'excl-gold': {
    base: [0xf0bf4a, 0.75, 0.26, 0.07, 1.8],
    animation: { mode: paletteShift, palette: [0xe6a82e, 0xc8741a, 0xf3d48a], speed: 0.05, flake: 2.2 },
  },
  'excl-red': {
    base: [0x9c0616, 0.68, 0.24, 0.07, 1.8],
    sheen: [0.6, 0xff3a4a],
    animation: { mode: paletteShift, palette: [0x8e0414, 0xc8102e, 0xb0125a], speed: 0.045, flake: 1.8 },
  },
  phantom: { base: [0x07070b, 0.45, 0.3, 0.05, 0.85], sheen: [0.25, 0x3a2f80, 0.5], animation: { mode: phantom } },
  sakura: {
    base: [0xf4a6c4, 0.38, 0.2, 0.04, 1.55],
    sheen: [0.5, 0xffe4ef, 0.35],
    animation: { mode: sakura, palette: [0xf7aecb, 0xfff2f7, 0xe27aa6], speed: 0.08, flake: 0.12 },
  },
  col_sakura_noite: {
    base: [0x3a1028, 0.5, 0.24, 0.05, 1.4],
    sheen: [0.45, 0xff6aa8, 0.4],
    animation: { mode: sakura, palette: [0x2a0a1c, 0xff7ab4, 0x4a1234], speed: 0.08, flake: 0.9 },
  },
  toxico: {
    base: [0x7cff1e, 0.32, 0.26, 0.05, 1.35],
    sheen: [0.4, 0xd8ff6a, 0.4],
    animation: { mode: toxic, palette: [0x1f6a06, 0x8cff1c, 0xd6ff5a], speed: 0.35, flake: 0.3 },
  },
  col_radioativo: {
    base: [0x0f2a0a, 0.45, 0.3, 0.05, 1.2],
    sheen: [0.4, 0x7cff1e, 0.4],
    animation: { mode: toxic, palette: [0x050c03, 0x163a0a, 0x9dff2a], speed: 0.35, flake: 1.1 },
  },
  tempestade: {
    base: [0x141f36, 0.45, 0.26, 0.04, 1.15],
    sheen: [0.35, 0x6cb8ff, 0.4],
    animation: { mode: storm, palette: [0x050a14, 0x25395c, 0x8fd4ff], speed: 0.25, flake: 1 },
  },
  col_supercelula: {
    base: [0x0b1a24, 0.5, 0.28, 0.05, 1.2],
    sheen: [0.4, 0xb98cff, 0.4],
    animation: { mode: storm, palette: [0x03090c, 0x1b4650, 0xd2b0ff], speed: 0.32, flake: 1.45 },
  },
  ghost: { base: [0xe6fbff, 0.35, 0.12, 0.02, 2], emissive: [0x2ec8ff, 0.22], iridescence: [1, 1.6] },
};

/** The champion's and the podium's paint take their colours from their season. */
function seasonRecipe(id: string): PaintRecipe | null {
  // Null here ends in null from specialPaintMat, so an id that is neither a recipe nor a season's
  // paint counts as no paint.
  const reward = parseSeasonLook(id);
  if (reward?.kind !== 'paint') return null;
  const colors = seasonColors(reward.n);
  const main = new Color(colors.main).getHex();
  const glow = new Color(colors.glow).getHex();
  // The champion's paint is animated and built on the season's glow, with the main colour as
  // sheen. Any other tier falls through to the still paint below, built on the main colour.
  if (reward.tier === 'camp') {
    return {
      base: [glow, 0.78, 0.22, 0.04, 1.9],
      sheen: [0.7, main],
      animation: { mode: paletteShift, palette: [glow, main, 0xb9821b], speed: 0.05, flake: 2.4 },
    };
  }
  // The emissive light is the main colour times 0.45, then times the intensity 0.25: about 0.11 of
  // it in linear light.
  return {
    base: [main, 0.7, 0.24, 0.05, 1.7],
    sheen: [0.55, 0xdfe4ea, 0.35],
    emissive: [new Color(main).multiplyScalar(0.45), 0.25],
  };
}

/**
 * Gathers the optional layers as parameters, has coatedMat make the material, and adds the shader
 * if the recipe is animated.
 */
function mixPaint({ base, sheen, iridescence, emissive, animation }: PaintRecipe): MeshPhysicalMaterial {
  const [color, metalness, roughness, clearcoatRoughness, envMapIntensity] = base;
  const layers: MeshPhysicalMaterialParameters = { clearcoatRoughness, envMapIntensity };
  // Assigns straight into the parameters, so a layer that is absent leaves no key behind; three
  // warns about a parameter that is present but undefined.
  if (sheen) [layers.sheen, layers.sheenColor, layers.sheenRoughness = 1] = sheen;
  if (iridescence) {
    const [strength, ior, thickness = [100, 400]] = iridescence;
    layers.iridescence = strength;
    layers.iridescenceIOR = ior;
    [layers.iridescenceThicknessMinimum, layers.iridescenceThicknessMaximum] = thickness;
  }
  if (emissive) [layers.emissive, layers.emissiveIntensity] = emissive;
  const paint = coatedMat(color, metalness, roughness, layers);
  // Comes last because withSpecialShader looks at the finished sheen to decide whether it must add
  // an invisible one.
  return animation ? withSpecialShader(paint, animation) : paint;
}

/**
 * Makes a new material at each call; specialPaintMat keeps it. The two finishes without a recipe
 * come first, then the recipes, then the season paints.
 */
function makePaint(id: string): MeshStandardMaterial | null {
  if (id === 'matte') return bareMat(0x18191b, 0.2, 0.82);
  if (id === 'carriola-ferrugem') {
    // Vertex colours multiply the base colour, so the rust pattern depends on a mesh that brings a
    // colour attribute.
    return new MeshPhysicalMaterial({
      color: 0x8a4520,
      metalness: 0.4,
      roughness: 0.85,
      envMapIntensity: 0.55,
      vertexColors: true,
    });
  }
  // A plain lookup would also find what objects inherit: the id 'constructor' would give a
  // function instead of a recipe.
  const recipe = Object.hasOwn(RECIPES, id) ? RECIPES[id] : seasonRecipe(id);
  if (!recipe) return null;
  const paint = mixPaint(recipe);
  // The bake comes before chromeEnv is read. It cannot set the map itself here, as this paint is
  // not yet in the map of paints. With nothing baked the map stays null and the paint reflects the
  // scene's environment.
  if (id === MIRROR_PAINT) {
    bakeChromeEnv();
    paint.envMap = chromeEnv;
  }
  return paint;
}

/**
 * One material per id, so cars with the same paint share it. setChromeEnv also asks here whether
 * the mirror paint exists yet.
 */
const paints = new Map<string, MeshStandardMaterial>();

/** Null for a plain colour and for any id that is no paint. */
export function specialPaintMat(id: string): MeshStandardMaterial | null {
  // This one belongs to the clock, which recolours it at each update, so it is not kept in the
  // map.
  if (id === 'rgb') return RGB_PAINT;
  const paint = paints.get(id) ?? makePaint(id);
  if (paint) paints.set(id, paint);
  return paint;
}

/**
 * The RGB paint has no special uniforms, since the clock writes its colour directly, and has to be
 * named here.
 */
export function isAnimatedPaint(material: Material): boolean {
  return material === RGB_PAINT || 'special' in material.userData;
}

/** A perfect mirror shows too plainly what the night's blurred environment is, so this paint has one of its own. */
const MIRROR_PAINT = 'chrome2';
const CHROME_ENV_POLL_MS = 1000;

let chromeEnv: Texture | null = null;
/**
 * Not null means that a bake is still owed and that the wait for idle time is already running.
 */
let pendingChromeEnv: (() => Texture) | null = null;

function bakeChromeEnv(): void {
  const bake = pendingChromeEnv;
  // Cleared before the bake runs, so whichever caller comes first, the idle job or the paint, does
  // the work and the other finds nothing. A bake that throws is not tried again until setChromeEnv
  // gives a new one.
  pendingChromeEnv = null;
  if (!bake) return;
  try {
    chromeEnv = bake();
  } catch {
    // The paint then mirrors the scene's own environment.
    return;
  }
  // Finds the paint only if it was made before this bake; otherwise makePaint picks the map up
  // from chromeEnv.
  const paint = paints.get(MIRROR_PAINT);
  if (!(paint instanceof MeshPhysicalMaterial)) return;
  paint.envMap = chromeEnv;
  paint.needsUpdate = true;
}

function bakeChromeEnvWhenIdle(): void {
  // Ends the polling once the paint itself has caused the bake.
  if (!pendingChromeEnv) return;
  // While the gate is off or the preparation is active, looks again after a second. Once the job
  // is handed over, the polling stops.
  if (warmGateOn() && !preparoActive()) warmWhenFree(2, () => warmTimed(bakeChromeEnv));
  else setTimeout(bakeChromeEnvWhenIdle, CHROME_ENV_POLL_MS);
}

/** Gives the mirror paint a way to bake its environment: in idle time, or at once when the paint is needed. */
export function setChromeEnv(bake: () => Texture): void {
  // Read before the new function is stored, or it would always be true. A second call during the
  // wait only swaps the function, which is read when the bake runs, and starts no second round of
  // polling.
  const waiting = pendingChromeEnv !== null;
  pendingChromeEnv = bake;
  if (paints.has(MIRROR_PAINT)) bakeChromeEnv();
  else if (!waiting) bakeChromeEnvWhenIdle();
}
