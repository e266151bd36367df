/**
 * The materials that every kind of stretch shares: lamps, paint, trees, signs and snow. There is one material per
 * role for the whole page, so that a chunk merges into a handful of meshes.
 */
import { type Material, type MeshBasicMaterial, MeshLambertMaterial, type Texture } from 'three';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import { fillPolygon, fillRect } from '@/render/textures/brush';
import { tiledTexture } from '@/render/textures/canvasTextures';
import { makeReliefMaterial } from '@/scenery/materials/relief';
import { registerRoadDetail } from '@/scenery/materials/roadDetail';
import type { LinearRgb } from '@/track/routeModel';
import { registerKitMaterials } from './faintEmissive';
import { kitCanvas } from './kitCanvas';
import { groundLight, groundPaint, kitMaterialList, lit, moonlit, plant, standard, unlit } from './kitMaterials';
import { signAtlasTexture } from './signAtlas';
import { snowFadeIn, snowFadeOut } from './snowFade';

/** What this kit borrows from the road's materials. */
interface LampTextures {
  glowTex: Texture;
  lampStreak: { map: Texture | null };
}

const LAMP_STREAK = { opacity: 0.8, layer: 3 } as const;
const SNOW_GLOW = { deep: 0x1a2436, thin: 0x0a1018 } as const;
/** Near pines are the brighter ones, or a forest would be one flat green. */
const NIGHT_GAIN = { grass: 2.7, crown: 2, pine: 1.8, pineNear: 3.4, snowPine: 7, berm: 3.2, paving: 4 } as const;
/** The glow of white concrete under floodlights. */
const FLOODLIT = { bright: 0x565c6e, dim: 0x363a48 } as const;
const CALCADAO = { px: 128, bands: 2, bandTop: 16, bandBottom: 40, swing: 14, sampleEvery: 4 } as const;

/** The black and white waves of a seafront pavement. */
function calcadaoTexture(): Texture {
  const { px, bands, bandTop, bandBottom, swing, sampleEvery } = CALCADAO;
  const [canvas, ctx] = kitCanvas(px, px);
  const wave = (y: number) =>
    Array.from({ length: px / sampleEvery + 1 }, (_, i): [number, number] => {
      const x = i * sampleEvery;
      return [x, y + swing * Math.sin((2 * Math.PI * x) / px)];
    });
  if (ctx) {
    fillRect(ctx, '#c9c2b2', 0, 0, px, px);
    for (let y = 0; y < px; y += px / bands) {
      fillPolygon(ctx, '#26231f', [...wave(y + bandTop), ...wave(y + bandBottom).reverse()]);
    }
  }
  return tiledTexture(canvas);
}

const foliage = (color: number, emissive: number, gain: number) =>
  registerRoadDetail(plant(lit(color, emissive), gain), 'foliage');
const snow = (color: number, emissive: number) => snowFadeOut(lit(color, emissive));
const snowOnGround = (color: number, emissive: number) => withPolyOffset(snow(color, emissive), 1);
const beyondFog = (rgb: LinearRgb) => Object.assign(unlit(rgb), { fog: false });

export class SceneryKitMaterials {
  // Street lamps: the head, the pool of light under it and its streak on the asphalt.
  readonly warmHead = unlit([3.4, 2, 0.85]);
  readonly coldHead = unlit([2.3, 2.7, 3.3]);
  readonly warmPool: MeshBasicMaterial;
  readonly coldPool: MeshBasicMaterial;
  readonly warmStreak: MeshBasicMaterial;
  readonly coldStreak: MeshBasicMaterial;

  // Markers and road paint.
  readonly yellow = unlit([0.78, 0.58, 0.04]);
  readonly black = unlit([0.035, 0.035, 0.035]);
  readonly red = unlit([2.6, 0.12, 0.08]);
  readonly white = unlit([0.8, 0.8, 0.76]);
  readonly paintYellow = groundPaint([0.72, 0.55, 0.06], 1);
  readonly paintWhite = groundPaint([0.8, 0.8, 0.76], 1);
  readonly busLane = groundPaint([0.17, 0.045, 0.035], 1);

  // The land and what grows on it.
  readonly grass = registerRoadDetail(plant(lit(0x1f3824), NIGHT_GAIN.grass), 'grass');
  readonly ipe = registerRoadDetail(lit(0xb08f2a, 0x1c1404), 'foliage');
  readonly crown = foliage(0x3d6a3a, 0x0a160c, NIGHT_GAIN.crown);
  readonly crown2 = foliage(0x4f6c36, 0x0f180a, NIGHT_GAIN.crown);
  readonly pine = foliage(0x21412b, 0x040a06, NIGHT_GAIN.pine);
  readonly pineNear = foliage(0x2a5434, 0x050c07, NIGHT_GAIN.pineNear);
  readonly rock = lit(0x34322e);
  readonly berm = moonlit(lit(0x3a2f24), NIGHT_GAIN.berm);
  readonly ridge = makeReliefMaterial('morro');

  // What is built beside and over the road.
  readonly monument = lit(0xd9d5cb, FLOODLIT.bright);
  readonly monumentDim = lit(0x8e8b84, FLOODLIT.dim);
  readonly kiosk = lit(0x6d5a40);
  readonly shopGlow = [unlit([1.05, 0.74, 0.4]), unlit([0.7, 0.88, 1.05]), unlit([1.1, 0.55, 0.26])];
  readonly glass = unlit([0.09, 0.14, 0.18]);
  readonly uplight = unlit([1.6, 1.75, 2.1]);
  readonly tunnelSoft = unlit([1.15, 0.82, 0.45]);
  readonly tunnelDark = lit(0x4e4a42);
  readonly tunnelDarkBand = lit(0x5c574c);
  readonly farCity = beyondFog([1.5, 1.02, 0.5]);
  readonly farCold = beyondFog([0.75, 0.95, 1.4]);
  readonly sidewalk = registerRoadDetail(standard(0x77746e, 0.88, 0), 'sidewalk');
  readonly wallPaint = standard(0x9c968a, 0.92, 0);
  readonly shed = registerRoadDetail(lit(0x6f7470), 'metal');
  readonly calcadao = moonlit(new MeshLambertMaterial({ color: 0x8a8680, map: calcadaoTexture() }), NIGHT_GAIN.paving);

  // The snow pass.
  readonly snow = snow(0xdfe7f2, SNOW_GLOW.deep);
  readonly snowThin = snow(0x5c6470, SNOW_GLOW.thin);
  readonly snowBank = snow(0xeef3fa, SNOW_GLOW.deep);
  readonly snowWall = snowFadeOut(makeReliefMaterial('neveMuro', { color: 0xd3deec, emissive: SNOW_GLOW.deep }));
  readonly ice = snow(0x86b2dc, SNOW_GLOW.deep);
  readonly snowPack = snowOnGround(0xc4ceda, SNOW_GLOW.thin);
  readonly snowPatch = snowOnGround(0xdfe7f2, SNOW_GLOW.deep);
  readonly snowPatchThin = snowOnGround(0x5c6470, SNOW_GLOW.thin);
  readonly snowTrack = snowOnGround(0x9aa6b7, SNOW_GLOW.thin);
  readonly snowPine = plant(lit(0x0f2219), NIGHT_GAIN.snowPine);
  readonly snowStake = lit(0xd8641c, 0x2a1004);
  readonly snowRidge = snowFadeIn(makeReliefMaterial('pico', { emissive: SNOW_GLOW.thin }));

  // Made on first read, because asking for the atlas finishes painting it on the spot.
  #atlas: MeshBasicMaterial | null = null;
  #atlasDecal: MeshBasicMaterial | null = null;

  constructor({ glowTex, lampStreak }: LampTextures) {
    this.warmPool = groundLight([1, 0.6, 0.28], glowTex);
    this.coldPool = groundLight([0.62, 0.8, 1.05], glowTex);
    this.warmStreak = groundLight([1.3, 0.78, 0.36], lampStreak.map, LAMP_STREAK);
    this.coldStreak = groundLight([0.8, 1, 1.3], lampStreak.map, LAMP_STREAK);
  }

  /** Standing signs of the sign atlas. */
  get atlas(): MeshBasicMaterial {
    this.#atlas ??= unlit([1.1, 1.1, 1.1], signAtlasTexture());
    return this.#atlas;
  }

  /** Cells of the sign atlas painted on the road. */
  get atlasDecal(): MeshBasicMaterial {
    this.#atlasDecal ??= withPolyOffset(unlit([0.9, 0.9, 0.9], signAtlasTexture()), 1);
    return this.#atlasDecal;
  }
}

let kit: SceneryKitMaterials | null = null;

/** The page's one scenery kit, made from the road materials of the first call. */
export function sceneryKit(roadKit: LampTextures): SceneryKitMaterials {
  kit ??= registerKitMaterials(new SceneryKitMaterials(roadKit));
  return kit;
}

/** Every material of the kit, for the shader warm-up. */
export function sceneryKitMaterialList(roadKit: LampTextures): Material[] {
  const materials = sceneryKit(roadKit);
  return [materials.atlas, materials.atlasDecal, ...kitMaterialList(materials)];
}
