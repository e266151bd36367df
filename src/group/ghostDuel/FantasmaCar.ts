/**
 * The ghost itself: a black car without a driver, with a flag on its tail and a violet light around it. There is one for
 * the life of the page.
 */
import { AdditiveBlending, Group, type Object3D, Sprite, SpriteMaterial } from 'three';
import { once } from '@/base/loading/once';
import { runSync, type Steps } from '@/base/loading/slicedJobs';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, CarTier } from '@/cars/build/builtCar';
import { otherCarLod } from '@/cars/build/carDetail';
import { setModelFar } from '@/cars/build/carLod';
import { loadLookModules } from '@/cars/build/lookModules';
import { SECRET_CAR_ID } from '@/cars/catalogue/exclusiveCars';
import { liteSwapMerge } from '@/cars/lite/liteMaterials';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { radialTexture } from '@/render/textures/GradTex';
import { bakeFantasmaLite } from './bakeFantasmaLite';
import { makeFantasmaFlag } from './ghostFlag';

// biome-ignore format: one line for each side of it
const fantasmaLook: CarLook = {
  ...LOOK_DEFAULTS, model: SECRET_CAR_ID, repaint: SECRET_CAR_ID,
  paint: '#0a0a0d', wheels: '#0c0c0e', rim: 'stock', tire: 'slick', rimSize: 0, offset: 0, wing: 'stock', stance: 'low',
  neon: 'purple', trail: 'ghost', laser: 'off', plateText: '???', plateStyle: 'mercosul',
};

/** On the tail, with its cloth across the car: whoever is behind sees the skull. */
const FLAG = { backShare: 0.46, y: 0.46 } as const;
/** A glow on the road, which would cut off a larger one in a hard line. */
const GLOW = { pixels: 64, width: 8.5, height: 1.9, y: 0.95, colour: 0x8b3dff } as const;
const HUE = { violet: 0.76, swing: 0.12, rate: 2.3, saturation: 0.9, lightness: 0.56 } as const;
const FLICKER = { usual: 0.72, swing: 0.14, rate: 9 } as const;
const FAR_M = 55;
const YAW_SHARE = 0.05;

const fantasmaGlowTexture = once(() =>
  radialTexture(GLOW.pixels, [
    [0, 'rgba(255,255,255,1)'],
    [0.4, 'rgba(255,255,255,0.35)'],
    [1, 'rgba(255,255,255,0)'],
  ]),
);

const densityOf = (tier: CarTier): CarTier | undefined => (tier === 'low' ? 'micro' : undefined);

/** Resolves when the model can be built at its best. */
export async function preloadGhost(): Promise<void> {
  const tier = otherCarLod();
  await Promise.all([preloadBody(fantasmaLook.model, tier, densityOf(tier)), loadLookModules(fantasmaLook)]);
}

/** For `runSliced`. */
export function* modelSteps(): Generator<void, BuiltCar> {
  const tier = otherCarLod();
  if (tier !== 'low') return yield* buildPlayerModelSteps(fantasmaLook, tier, { far: true });
  const model = yield* buildPlayerModelSteps(fantasmaLook, tier, { density: densityOf(tier) });
  yield* liteSwapMerge(model);
  yield;
  bakeFantasmaLite(model);
  return model;
}

export class FantasmaCar {
  readonly group = new Group();
  private readonly flag = makeFantasmaFlag();
  private readonly glow: Sprite;
  private clock = 0;
  private isFar = false;

  /** Without a model it is built at once. */
  constructor(
    parent: Object3D,
    private readonly model: BuiltCar = runSync(modelSteps() as Steps<BuiltCar>),
  ) {
    this.glow = new Sprite(
      new SpriteMaterial({ map: fantasmaGlowTexture(), blending: AdditiveBlending, depthWrite: false }),
    );
    this.glow.scale.set(GLOW.width, GLOW.height, 1);
    this.glow.position.y = GLOW.y;
    this.glow.material.color.setHex(GLOW.colour);
    this.flag.group.position.set(0, FLAG.y, FLAG.backShare * model.length);
    this.group.add(model.group, this.flag.group, this.glow);
    parent.add(this.group);
  }

  get length(): number {
    return this.model.length;
  }

  set visible(visible: boolean) {
    this.group.visible = visible;
  }

  setTransform(x: number, ahead: number, yaw: number): void {
    this.group.position.set(x, 0, -ahead);
    this.group.rotation.y = -yaw * YAW_SHARE;
    const isFar = Math.abs(ahead) > FAR_M;
    if (isFar !== this.isFar) setModelFar(this.model, isFar);
    this.isFar = isFar;
  }

  /** `speed` turns the wheels. */
  update(dt: number, speed: number): void {
    this.clock += dt;
    const { clock, glow, flag, model } = this;
    flag.time.value = clock;
    const wave = (Math.sin(HUE.rate * clock) + 1) / 2;
    glow.material.color.setHSL(HUE.violet - HUE.swing * wave, HUE.saturation, HUE.lightness);
    glow.material.opacity = FLICKER.usual + FLICKER.swing * Math.sin(FLICKER.rate * clock);
    for (let i = 0; i < model.wheels.length; i++) model.wheels[i].rotation.x -= (speed / model.wheelR) * dt;
  }
}
