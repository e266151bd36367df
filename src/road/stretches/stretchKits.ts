/** The materials of the descent and of the bridge with its port. Each set is made on first use and kept for good. */
import { AdditiveBlending, DoubleSide, MeshLambertMaterial, type Texture } from 'three';
import { fillRect } from '@/render/textures/brush';
import { atlasTexture, tiledTexture } from '@/render/textures/canvasTextures';
import { radialTexture } from '@/render/textures/GradTex';
import { registerKitMaterials } from '@/scenery/kit/faintEmissive';
import { kitCanvas } from '@/scenery/kit/kitCanvas';
import { lit, moonlit, plant, unlit } from '@/scenery/kit/kitMaterials';
import type { LinearRgb } from '@/track/routeModel';

const CONTAINER_COLOURS = [0x3d7fae, 0xa8382a, 0x2f6b3a, 0xc2601d, 0x8a8f94, 0xc9c7bf, 0x7a2638, 0x1d3f74];
const NIGHT_GAIN = { forest: 5.5, ground: 8, silver: 3, water: 5, floodlit: 3 } as const;
const white = (alpha: number) => `rgba(255,255,255,${alpha})`;

class DescentKitMaterials {
  readonly mist = Object.assign(unlit([0.075, 0.09, 0.095], mistTexture()), {
    transparent: true,
    opacity: 0.35,
    depthWrite: false,
  });
  /** The two greens of the forest, and the ground under it. */
  readonly mata = plant(lit(0x1d3824, 0x020503), NIGHT_GAIN.forest);
  readonly mata2 = plant(lit(0x24402a, 0x030604), NIGHT_GAIN.forest);
  readonly mataChao = plant(lit(0x0e1a11, 0x010201), NIGHT_GAIN.ground);
  readonly grama = plant(lit(0x18261b, 0x010201), NIGHT_GAIN.ground);
  readonly rocha = moonlit(lit(0x2a2925, 0x020202), NIGHT_GAIN.ground);
  readonly embauba = Object.assign(moonlit(lit(0x55615a, 0x050706), NIGHT_GAIN.silver), { side: DoubleSide });
  /** The headlights of cars on the other road, and the heads of lamps. */
  readonly farol = unlit([2.4, 2.3, 2]);
  readonly led = unlit([2.6, 2.6, 2.4]);
}

class BridgeKitMaterials {
  private readonly reflection = reflectionTexture();
  private readonly corrugation = corrugationTexture();

  readonly agua = moonlit(lit(0x0a1626, 0x030810), NIGHT_GAIN.water);
  /** The stay cables, the LED strips, and the concrete of towers and deck. */
  readonly estai = unlit([0.5, 0.54, 0.64]);
  readonly ledTorre = unlit([0.9, 1, 1.35]);
  readonly torre = lit(0xb8b8b4, 0x2a2a2c);
  /** Lights mirrored in the water. */
  readonly reflexoQuente = this.reflectionOf([1.3, 0.8, 0.35]);
  readonly reflexoFrio = this.reflectionOf([0.6, 0.8, 1.2]);

  // The far shore: towers with their windows, tanks, a flare.
  readonly predio = lit(0x23262e, 0x07080b);
  readonly janelas = unlit([1.5, 1.1, 0.6]);
  readonly janelasFrias = unlit([0.75, 0.95, 1.35]);
  readonly tanque = lit(0x9a9d9e, 0x1a1c1e);
  readonly tocha = unlit([3.2, 1.4, 0.3]);

  // The port: containers, a shed's sign, the crane.
  readonly conteiner = CONTAINER_COLOURS.map((color) =>
    moonlit(new MeshLambertMaterial({ color, emissive: 0x050505, map: this.corrugation }), NIGHT_GAIN.floodlit),
  );
  readonly letreiro = unlit([0.25, 0.75, 1.3]);
  readonly guindaste = moonlit(lit(0x9c3326, 0x1a0805), NIGHT_GAIN.floodlit);

  private reflectionOf(colour: LinearRgb) {
    const glow = { transparent: true, opacity: 0.8, blending: AdditiveBlending, depthWrite: false };
    return Object.assign(unlit(colour, this.reflection), glow);
  }
}

let descent: DescentKitMaterials | null = null;
let bridge: BridgeKitMaterials | null = null;

export function downhillKit(): DescentKitMaterials {
  descent ??= registerKitMaterials(new DescentKitMaterials());
  return descent;
}

export function bridgeKit(): BridgeKitMaterials {
  bridge ??= registerKitMaterials(new BridgeKitMaterials());
  return bridge;
}

function mistTexture(): Texture {
  // biome-ignore format: from the centre to the rim
  return radialTexture(128, [[0, white(1)], [0.45, white(0.55)], [1, white(0)]], { inner: 4 });
}

/** Brightest near the light, fading toward the viewer and toward both sides. */
function reflectionTexture(): Texture {
  const [width, height] = [16, 128];
  const [canvas, ctx] = kitCanvas(width, height);
  if (ctx) {
    const along = ctx.createLinearGradient(0, 0, 0, height);
    along.addColorStop(0, white(0));
    along.addColorStop(0.15, white(0.9));
    along.addColorStop(1, white(0));
    fillRect(ctx, along, 0, 0, width, height);
    const across = ctx.createLinearGradient(0, 0, width, 0);
    for (const at of [0, 0.5, 1]) across.addColorStop(at, white(at === 0.5 ? 0 : 1));
    ctx.globalCompositeOperation = 'destination-out';
    fillRect(ctx, across, 0, 0, width, height);
  }
  return atlasTexture(canvas);
}

/** One rib of a container's wall: its shadow, then its lit crest. */
function corrugationTexture(): Texture {
  const [canvas, ctx] = kitCanvas(32, 8);
  if (ctx) {
    fillRect(ctx, '#d8d8d8', 0, 0, 32, 8);
    fillRect(ctx, '#8a8a8a', 0, 0, 9, 8);
    fillRect(ctx, '#ffffff', 12, 0, 6, 8);
  }
  return tiledTexture(canvas);
}
