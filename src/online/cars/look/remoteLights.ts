/** What the others see of a player's lights: the headlights' colour, their flashes, the hazard lights and the glow. */
import { AdditiveBlending, Color, Sprite, SpriteMaterial } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { themeNeon } from '@/cars/cosmetics/themeLines';
import { HazardLamps } from '@/cars/effects/HazardLamps';
import { makeNeonFx, themePulse } from '@/cars/effects/neonFx';
import type { CarLook } from '@/cars/look/carLook';
import { HEADLIGHT_COLORS, setHeadlightColor } from '@/cars/look/headlightColours';
import { headMat } from '@/cars/paint/lampMaterials';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { glowTexture } from '@/render/textures/glowTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { makeGroundGlow, playerGlowColor } from './playerGlow';

const FLARE = { width: 7, height: 3.2, y: 0.75, aheadM: 0.4 } as const;
/** The lamps themselves swing further than the eye would believe, so that a flash is seen from behind too. */
const FLASH = { switchesPerSecond: 7, lit: 2.2, dark: 0.08 } as const;
/** The sender repeats the signal every two seconds. */
const HAZARD_LASTS_S = 5;
const SEED = { ids: 97, step: 0.13 } as const;

function makeFlare(): Sprite {
  const light = { map: glowTexture(), blending: AdditiveBlending, depthWrite: false, fog: false };
  const flare = new Sprite(new SpriteMaterial(light));
  flare.scale.set(FLARE.width, FLARE.height, 1);
  flare.visible = false;
  return flare;
}

export class RemoteLights {
  /** The car's own copy of the lit lamp, which its headlights wear. */
  readonly lamp = headMat.clone();
  readonly flare = makeFlare();
  readonly glow;
  /** The glow's colour at rest. A themed neon pulses around it, each car in its own time. */
  readonly glowColor: Color;
  readonly theme;
  readonly seed: number;
  /** The petals, bubbles or sparks of a themed neon. */
  readonly cloud;
  /** Below 1 while the car is see-through. The glow dims by its colour, since by opacity it would leave its batch. */
  solidity = 1;
  /** The lamp still has the colour of a flash. */
  flashed = false;
  /** Made for the first signal, and when it runs out. */
  hazard: HazardLamps | null = null;
  hazardUntil = 0;

  constructor(playerId: number, { neon }: CarLook, model: BuiltCar) {
    this.glowColor = new Color(themeNeon(neon)?.hex ?? playerGlowColor(playerId));
    this.glow = makeGroundGlow(model);
    this.theme = model.neonFx;
    this.seed = (playerId % SEED.ids) * SEED.step;
    this.cloud = makeNeonFx(model.neonFx, model.width, model.length, true);
    this.setColor(0);
  }

  setColor(index: number): void {
    setHeadlightColor(this.lamp, index);
    this.flare.material.color.setHex(HEADLIGHT_COLORS[index].hex);
  }

  dispose(): void {
    this.lamp.dispose();
    this.glow.material.dispose();
    this.flare.material.dispose();
  }
}

/** Gives the car's lamps to a model that it is about to show. */
export function wearLamps({ lamp, flare }: RemoteLights, { headLights, length }: BuiltCar): void {
  for (const mesh of headLights) mesh.material = lamp;
  flare.position.set(0, FLARE.y, -length / 2 - FLARE.aheadM);
}

/** `clock` is the receive clock. From inside the car its flare would fill the windscreen. */
export function lightCar(car: RemoteCar, clock: number, isInside: boolean): void {
  const { lights } = car;
  const brightness = themePulse(lights.theme, lights.seed) * lights.solidity;
  lights.glow.material.color.copy(lights.glowColor).multiplyScalar(brightness);
  flash(car, clock, isInside);
  if (!lights.hazard) return;
  if (clock > lights.hazardUntil) lights.hazard.on = false;
  lights.hazard.update(clock);
}

/** The player has switched the hazard lights, or says again that they are on. */
export function signalHazard({ lights, group, model }: RemoteCar, on: boolean, clock: number): void {
  if (!on && !lights.hazard) return;
  lights.hazard ??= new HazardLamps(group);
  lights.hazard.fit(model.length, model.width);
  lights.hazard.on = on;
  lights.hazardUntil = clock + HAZARD_LASTS_S;
}

function flash({ lights, hc, flash: asked, st }: RemoteCar, clock: number, isInside: boolean): void {
  const flashing = asked && st === 'run';
  const lit = flashing && (a11yState.photo || Math.floor(clock * FLASH.switchesPerSecond) % 2 === 0);
  lights.flare.visible = lit && !isInside;
  if (flashing || lights.flashed) setHeadlightColor(lights.lamp, hc);
  if (flashing) lights.lamp.color.multiplyScalar(lit ? FLASH.lit : FLASH.dark);
  lights.flashed = flashing;
}
