/**
 * The one set of materials that the road and its roadside are made of. A chunk costs a draw per material, so builders
 * pick from here and make none of their own. Colours above 1 are lights: they feed the glow.
 */
import { DoubleSide, MeshBasicMaterial, MeshLambertMaterial, MeshStandardMaterial, type Texture, Vector2 } from 'three';
import { randRange } from '@/base/maths';
import { withPolyOffset } from '@/cars/paint/carMaterials';
import { ASPHALT } from '@/render/surfaces/asphalt';
import { makeCanvas, tiledTexture } from '@/render/textures/canvasTextures';
import { groundNoiseTexture, windowGridTexture } from '@/render/textures/cityTextures';
import { beamTexture, rimGlowTexture } from '@/render/textures/glowTextures';
import { roadTextures } from '@/render/textures/roadTextures';
import { type StreetKit, streetKit } from '@/scenery/city/StreetKit';
import { registerKitMaterials } from '@/scenery/kit/faintEmissive';
import {
  groundLight,
  groundPaint,
  lit,
  moonlit,
  moonlitGreen,
  plant,
  standard,
  unlit,
} from '@/scenery/kit/kitMaterials';
import { registerRoadDetail } from '@/scenery/materials/roadDetail';
import { setDefine } from '@/scenery/materials/shaderEdits';
import type { LinearRgb } from '@/track/routeModel';

/** The values that the road's look changes while driving, as they are on a dry night with all effects on. */
export const KIT_BASE = {
  asphalt: { colour: 0xb4b8c4, roughness: 1, reflection: 1.1 },
  /** The grass texture is all but black. This makes the fields as bright as the lawns of other stretches. */
  groundGain: 60,
  line: [0.74, 0.74, 0.7],
  bright: [1.25, 1.25, 1.12],
  amber: [2, 0.92, 0.13],
  tunnelLight: [2.1, 1.5, 0.8],
  tunnelStrip: [1, 0.9, 0.74],
  opacity: { pool: 0.42, tunnelPool: 0.22, lampStreak: 0.8, tunnelStreak: 0.55 },
} as const;

/** What lies on the asphalt, from the bottom up; each is drawn over the one before, however far away. */
const DECAL = { paint: 1, pool: 2, streak: 3 } as const;
const NIGHT_GAIN = { leaf: 2.8, trunk: 1.6 } as const;
const WINDOWS_SEED = 3;
const SEA = { sizePx: 256, water: '#0a1d3e', glints: 160 } as const;

export class WorldMaterials {
  readonly glowTex = rimGlowTexture();
  private readonly streakTex = beamTexture();

  // The road.
  readonly asphalt: MeshStandardMaterial;
  readonly line = registerRoadDetail(groundPaint(KIT_BASE.line, DECAL.paint), 'line');
  /** White road studs. */
  readonly bright = groundPaint(KIT_BASE.bright, DECAL.paint);
  /** Amber studs and reflectors. */
  readonly amber = groundPaint(KIT_BASE.amber, DECAL.paint);
  readonly tar = withPolyOffset(
    new MeshBasicMaterial({ color: 0x050506, transparent: true, opacity: 0.38, depthWrite: false }),
    DECAL.pool,
  );

  // What is built beside and over it.
  readonly metal = new MeshStandardMaterial({
    color: 0x9aa2ae,
    metalness: 0.85,
    roughness: 0.32,
    envMapIntensity: 1.2,
  });
  readonly dark = standard(0x2c3038, 0.5, 0.6);
  readonly concrete = registerRoadDetail(standard(0x6a6c72, 0.92, 0), 'concrete');
  readonly concreteLight = registerRoadDetail(standard(0x8a8c92, 0.88, 0), 'concrete');
  readonly sidewalk = registerRoadDetail(standard(0x7c7972, 0.9, 0), 'sidewalk');
  readonly portal = registerRoadDetail(lit(0x8a867e), 'concrete');

  // Lamps, and their light on the ground.
  readonly lampHead = unlit([3.2, 2.3, 1.3]);
  readonly pool = this.poolOf([1, 0.72, 0.42], KIT_BASE.opacity.pool);
  readonly lampStreak = this.streakOf([1.3, 0.9, 0.5], KIT_BASE.opacity.lampStreak);

  // The city.
  readonly windows = unlit([1.1, 1.1, 1.1]);
  readonly cityWindows = unlit([0.62, 0.62, 0.66]);
  readonly cityLight = unlit([2.4, 1.8, 1]);
  readonly beacon = unlit([4, 0.2, 0.15]);
  /** Pink, cyan, orange. */
  readonly neon = [unlit([1.5, 0.26, 1.2]), unlit([0.1, 0.95, 1.6]), unlit([1.7, 0.68, 0.08])];
  readonly neonStreaks = [
    this.streakOf([1.08, 0.18, 0.84], 0.7),
    this.streakOf([0.18, 0.9, 1.14], 0.7),
    this.streakOf([1.14, 0.6, 0.15], 0.7),
  ];
  readonly street: StreetKit;

  // Land and sea.
  readonly ground = registerRoadDetail(
    new MeshLambertMaterial({ color: 0x6a7a70, map: groundNoiseTexture() }),
    'grass',
  );
  readonly sand = lit(0xc8b48a, 0x2a2418);
  readonly sea = unlit([1.7, 1.7, 1.9], seaTexture());
  readonly mountain = lit(0x141a18);
  readonly leaf = registerRoadDetail(plant(lit(0x325a33, 0x08120a), NIGHT_GAIN.leaf), 'foliage');
  readonly palm = registerRoadDetail(
    plant(new MeshLambertMaterial({ color: 0x4f7a3e, emissive: 0x0e1a0b, side: DoubleSide }), NIGHT_GAIN.leaf),
    'foliage',
  );
  readonly trunk = moonlit(lit(0x5a4632, 0x0d0a07), NIGHT_GAIN.trunk);

  // Tunnels.
  readonly tunnelWall = registerRoadDetail(lit(0x8a8882, 0x2c2a26), 'tunnel');
  readonly tunnelBand = registerRoadDetail(lit(0x8a8882, 0x2c2a26), 'tunnel');
  readonly tunnelLight = unlit(KIT_BASE.tunnelLight);
  readonly tunnelPool = this.poolOf([1, 0.62, 0.3], KIT_BASE.opacity.tunnelPool);
  readonly tunnelStreak = this.streakOf([1.2, 0.75, 0.35], KIT_BASE.opacity.tunnelStreak);
  readonly tunnelGuide = unlit([0.55, 0.62, 0.72]);
  readonly tunnelStrip = unlit(KIT_BASE.tunnelStrip);
  readonly exitSign = unlit([0.06, 0.55, 0.2]);
  readonly hydrant = standard(0xb01818, 0.5, 0.2);

  constructor(anisotropy: number, lowScenery: boolean) {
    const surface = roadTextures();
    const windows = windowGridTexture(WINDOWS_SEED, lowScenery);
    for (const texture of [surface.map, windows, this.sea.map]) {
      if (texture) texture.anisotropy = anisotropy;
    }
    this.asphalt = new MeshStandardMaterial({
      ...surface,
      normalScale: new Vector2(0.45, 0.45),
      color: KIT_BASE.asphalt.colour,
      roughness: KIT_BASE.asphalt.roughness,
      metalness: 0.05,
      envMapIntensity: KIT_BASE.asphalt.reflection,
    });
    setDefine(this.asphalt, ASPHALT, true);
    registerRoadDetail(this.asphalt, 'asphalt');
    moonlitGreen(this.ground.color, KIT_BASE.groundGain);
    this.windows.map = windows;
    this.cityWindows.map = windows;
    this.street = streetKit(anisotropy, this.pool, lowScenery);
    registerKitMaterials(this);
  }

  private poolOf(colour: LinearRgb, opacity: number): MeshBasicMaterial {
    return groundLight(colour, this.glowTex, { opacity, layer: DECAL.pool });
  }

  private streakOf(colour: LinearRgb, opacity: number): MeshBasicMaterial {
    return groundLight(colour, this.streakTex, { opacity, layer: DECAL.streak });
  }
}

/** Dark water with moonlit glints. */
function seaTexture(): Texture {
  const [canvas, context] = makeCanvas(SEA.sizePx, SEA.sizePx);
  context.fillStyle = SEA.water;
  context.fillRect(0, 0, SEA.sizePx, SEA.sizePx);
  for (let glint = 0; glint < SEA.glints; glint++) {
    const y = randRange(0, SEA.sizePx);
    const x = randRange(0, SEA.sizePx);
    const length = randRange(6, 46);
    context.fillStyle = `rgba(150, 185, 255, ${randRange(0.08, 0.38)})`;
    context.fillRect(x, y, length, 1.5);
  }
  return tiledTexture(canvas);
}
