/** The car's lights: the headlight and its beam on the road, lamps and brake lights, underglow, and the flasher. */
import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  PointLight,
  type Points,
  SpotLight,
  type Texture,
} from 'three';
import { clamp } from '@/base/maths';
import { makeNeonFx, removeNeonFx, themePulse } from '@/cars/effects/neonFx';
import { brakeMat, headMat, headOffMat, tailMat, tailOffMat } from '@/cars/paint/lampMaterials';
import { rgbColor } from '@/cars/paint/paintClock';
import { GROUND_LIGHT_ORDER, groundLevelQuat, lightBeamQuad, lightPoolDisc } from '@/render/effects/groundLights';
import { glowTexture, headBeamTexture, headPoolTexture } from '@/render/textures/glowTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { type LampPlaces, measureLamps } from './model/lampPlaces';
import type { PlayerCar } from './PlayerCar';

/** How far and how bright the headlight is; `facho` is its beam on the road: width and length scale, opacity. */
export interface HeadlightReach {
  dist: number;
  ang: number;
  forca: number;
  fachoL: number;
  fachoC: number;
  fachoOp: number;
}

const LOW_BEAM: Readonly<HeadlightReach> = { dist: 90, ang: 0.55, forca: 30, fachoL: 1, fachoC: 1, fachoOp: 0.1 };
const HIGH_BEAM: Readonly<HeadlightReach> = { dist: 170, ang: 0.5, forca: 70, fachoL: 1.1, fachoC: 1.6, fachoOp: 0.2 };
const FLASHER_SWITCHES_PER_SECOND = 12;

const HEADLIGHT = { color: 0xfff1d6, penumbra: 0.8, decay: 1.3, y: 1.1, z: -1.8, aimZ: -30 } as const;
/** Keeps the tail from being a black shape against the lit road. */
const REAR_FILL = { color: 0xc8d8ff, intensity: 9, distance: 9, decay: 2, y: 3.2, z: 4.2 } as const;
const ROAD_BEAM = { w: 18, len: 28, sections: 4, y: 0.05, behindLampsM: 0.5, gain: 6.5 } as const;
const LOBBY_BEAM = {
  len: 7,
  w: 2.4,
  open: 0.075,
  opacity: 0.3,
  y: 0.045,
  behindLampM: 0.15,
  lampSpread: 0.34,
} as const;
/** Much wider than the car, which hides the bright middle from the camera behind it. */
const UNDERGLOW = { w: 4.6, len: 8, y: 0.04, opacity: 0.55, gain: 1.3 } as const;
/** Lamps that shine into the camera are dimmed, or their bloom would hide the car. */
const LAMP = { whiten: 0.25, gain: 2.6, inLobby: 0.27, dimFacing: 0.68, beamDimFacing: 0.8, facingStep: 0.01 } as const;
const TAIL = {
  braking: { material: brakeMat, glow: 0.9, reflection: 0.95 },
  lit: { material: tailMat, glow: 0.5, reflection: 0.45 },
  off: { material: tailOffMat, glow: 0, reflection: 0 },
} as const;

const WHITE = new Color(0xffffff);

function groundLight(geometry: BufferGeometry, map: Texture, opacity: number): Mesh<BufferGeometry, MeshBasicMaterial> {
  const look = { map, opacity, transparent: true, blending: AdditiveBlending, depthWrite: false };
  const mesh = new Mesh(geometry, new MeshBasicMaterial(look));
  mesh.renderOrder = GROUND_LIGHT_ORDER;
  return mesh;
}

function lobbyBeamPair() {
  const geometry = lightBeamQuad(LOBBY_BEAM.w, LOBBY_BEAM.len).translate(0, 0, -LOBBY_BEAM.len / 2);
  const left = groundLight(geometry, headBeamTexture(), LOBBY_BEAM.opacity);
  left.renderOrder = 1;
  return { left, right: left.clone() };
}

export class CarLights {
  readonly spot = new SpotLight(HEADLIGHT.color, 0, LOW_BEAM.dist, LOW_BEAM.ang, HEADLIGHT.penumbra, HEADLIGHT.decay);
  readonly rearFill = new PointLight(REAR_FILL.color, 0, REAR_FILL.distance, REAR_FILL.decay);
  readonly beam = groundLight(
    lightBeamQuad(ROAD_BEAM.w, ROAD_BEAM.len, ROAD_BEAM.sections),
    headPoolTexture(),
    LOW_BEAM.fachoOp,
  );
  /** The beam is levelled about the car's centre: about its own, far ahead, a dive would sink it under the road. */
  readonly beamMount = new Group().add(this.beam);
  readonly under = groundLight(lightPoolDisc(UNDERGLOW.w, UNDERGLOW.len), glowTexture(), UNDERGLOW.opacity);
  /** The petals, bubbles or sparks of a themed neon. */
  neonFxMesh: Points | null = null;
  /** In the lobby, two short beams stand in for the long one. */
  readonly lobbyBeams = lobbyBeamPair();
  /** This car's own copy of the lit lamp, so that it can take a colour and be dimmed. */
  readonly headLampMat = headMat.clone();
  readonly lampBase = headMat.color.clone();

  readonly farol = { ...LOW_BEAM };
  /** The z of the lamps' front line. */
  beamFront = -PLAYER_CAR_TUNING.length / 2;
  /** Factors from 0 to 1: the scene's own dimming, and that of lamps and beam when the camera faces them. */
  lightDim = 1;
  lampFace = 1;
  beamFace = 1;
  lightsOff = false;
  /** The laser stays on although the lights are off. */
  laserOnly = false;
  shown = true;
  /** The showroom has lights of its own. */
  studio = false;
  lobbyGlare = false;
  lobbyBeamsOn = true;
  /** Seconds that the flasher has run, −1 while it is off. */
  flashT = -1;
  flashHigh = false;

  get flashing(): boolean {
    return this.flashT >= 0;
  }
}

/** Lights hang on the root, which is always in the scene: a changing number of lights would recompile every shader. */
export function installLights(car: PlayerCar, headlight: boolean): void {
  const { beam, beamMount, lobbyBeams, rearFill, spot, under } = car.lights;
  spot.position.set(0, HEADLIGHT.y, HEADLIGHT.z);
  spot.target.position.z = HEADLIGHT.aimZ;
  rearFill.position.set(0, REAR_FILL.y, REAR_FILL.z);
  under.position.y = UNDERGLOW.y;
  beam.position.y = ROAD_BEAM.y;
  beam.material.color.copy(spot.color).multiplyScalar(ROAD_BEAM.gain);
  lobbyBeams.left.material.color.copy(spot.color);
  car.root.add(spot, spot.target, rearFill);
  car.visual.add(under, beamMount, lobbyBeams.left, lobbyBeams.right);
  setHeadlight(car, headlight);
}

/** Fits the lights to the model that has just been put on the car. */
export function fitLights(car: PlayerCar): void {
  const { lights, model } = car;
  if (!model) return;
  lights.under.visible = model.neonColor !== null;
  if (model.neonColor) lights.under.material.color.copy(model.neonColor).multiplyScalar(UNDERGLOW.gain);
  removeNeonFx(lights.neonFxMesh);
  lights.neonFxMesh = makeNeonFx(model.neonFx, model.width, model.length);
  if (lights.neonFxMesh) car.visual.add(lights.neonFxMesh);

  const spreadM = LOBBY_BEAM.lampSpread * model.width;
  const noseZ = -model.length / 2;
  placeBeams(lights, measureLamps(model) ?? { l: { x: -spreadM, z: noseZ }, r: { x: spreadM, z: noseZ } });
  setBrakeLights(car, car.braking);
  syncLights(car);
}

function placeBeams(lights: CarLights, { l, r }: LampPlaces): void {
  const { left, right } = lights.lobbyBeams;
  lights.beamFront = Math.min(l.z, r.z);
  lights.beam.position.x = (l.x + r.x) / 2;
  left.position.set(l.x, LOBBY_BEAM.y, l.z + LOBBY_BEAM.behindLampM);
  right.position.set(r.x, LOBBY_BEAM.y, r.z + LOBBY_BEAM.behindLampM);
  left.rotation.y = LOBBY_BEAM.open;
  right.rotation.y = -LOBBY_BEAM.open;
}

/** Makes every front light agree with the state; each setter below ends here. */
export function syncLights(car: PlayerCar): void {
  const { lights } = car;
  const { beam, flashing, lobbyBeams, lobbyGlare, spot } = lights;
  const present = lights.shown && !lights.studio && !car.slot.building;
  const shining = flashing ? lights.flashHigh : !lights.lightsOff;
  const reach = flashing ? HIGH_BEAM : lights.farol;

  spot.intensity =
    present && shining && !lobbyGlare ? reach.forca * lights.lightDim * (flashing ? 1 : lights.beamFace) : 0;
  spot.distance = reach.dist;
  spot.angle = reach.ang;
  lights.rearFill.intensity = present ? REAR_FILL.intensity : 0;

  const nearEndZ = lights.beamFront + (flashing ? -1 : 1) * ROAD_BEAM.behindLampsM;
  beam.visible = shining && !lights.studio && !lobbyGlare;
  beam.material.opacity = reach.fachoOp * (flashing ? 1 : lights.lightDim * lights.beamFace);
  beam.scale.set(reach.fachoL, 1, reach.fachoC);
  beam.position.z = nearEndZ - (ROAD_BEAM.len / 2) * reach.fachoC;
  lobbyBeams.left.visible = lobbyBeams.right.visible =
    present && lobbyGlare && lights.lobbyBeamsOn && !lights.lightsOff;

  lights.headLampMat.color.copy(lights.lampBase).multiplyScalar((lobbyGlare ? LAMP.inLobby : 1) * lights.lampFace);
  if (car.model?.laser) car.model.laser.visible = !lights.lightsOff || lights.laserOnly;
  // A phasing car wears one material all over, its lamps too.
  if (car.model && !car.slot.phasing) dress(car.model.headLights, shining ? lights.headLampMat : headOffMat);
}

function dress(lamps: readonly Mesh[], material: Material): void {
  for (let i = 0; i < lamps.length; i++) lamps[i].material = material;
}

function fade({ material }: Mesh, opacity: number): void {
  if (!Array.isArray(material)) material.opacity = opacity;
}

export function setBrakeLights({ lights, model }: PlayerCar, on: boolean): void {
  if (!model) return;
  const tail = on ? TAIL.braking : lights.lightsOff ? TAIL.off : TAIL.lit;
  dress(model.tailLights, tail.material);
  fade(model.glow, tail.glow);
  fade(model.reflection, tail.reflection);
}

/** Whether the car has real lights at all; weak devices make do with the painted beam. */
export function setHeadlight(car: PlayerCar, on: boolean): void {
  car.lights.spot.visible = car.lights.rearFill.visible = on;
  syncLights(car);
}

export function setShown(car: PlayerCar, shown: boolean): void {
  car.lights.shown = car.visual.visible = shown;
  syncLights(car);
}

export function setStudio(car: PlayerCar, studio: boolean): void {
  car.lights.studio = studio;
  syncLights(car);
}

export function setLightsOff(car: PlayerCar, off: boolean): void {
  car.lights.lightsOff = off;
  car.lights.laserOnly = false;
  setBrakeLights(car, car.braking);
  syncLights(car);
}

/** With the lights off, brings the laser back alone. Answers false when there is none, or it is on already. */
export function showLaserOnly(car: PlayerCar): boolean {
  const { lights } = car;
  if (!lights.lightsOff || lights.laserOnly || !car.model?.laser) return false;
  lights.laserOnly = true;
  syncLights(car);
  return true;
}

export function setHeadColor(car: PlayerCar, hex: number): void {
  const { beam, lampBase, lobbyBeams, spot } = car.lights;
  spot.color.setHex(hex);
  beam.material.color.setHex(hex).multiplyScalar(ROAD_BEAM.gain);
  lobbyBeams.left.material.color.setHex(hex);
  lampBase.setHex(hex).lerp(WHITE, LAMP.whiten).multiplyScalar(LAMP.gain);
  syncLights(car);
}

export function setLobbyGlare(car: PlayerCar, on: boolean, beamsOn = true): void {
  const { lights } = car;
  if (lights.lobbyGlare === on && lights.lobbyBeamsOn === beamsOn) return;
  lights.lobbyGlare = on;
  lights.lobbyBeamsOn = beamsOn;
  syncLights(car);
}

/** `facing` is 1 when the camera looks straight into the lamps. */
export function setLampFacing(car: PlayerCar, facing: number): void {
  const { lights } = car;
  const share = clamp(facing, 0, 1);
  const lampFace = 1 - LAMP.dimFacing * share;
  const change = Math.abs(lampFace - lights.lampFace);
  if (change === 0 || (change < LAMP.facingStep && lampFace !== 1)) return;
  lights.lampFace = lampFace;
  lights.beamFace = 1 - LAMP.beamDimFacing * share;
  syncLights(car);
}

export function setLightDim(car: PlayerCar, dim: number): void {
  const lightDim = clamp(dim, 0, 1);
  if (lightDim === car.lights.lightDim) return;
  car.lights.lightDim = lightDim;
  syncLights(car);
}

/** Takes the reach that suits the road's brightness; called on every step. */
export function setFarolClaridade(car: PlayerCar, reach: Readonly<HeadlightReach>): void {
  const { farol } = car.lights;
  const sameLight = farol.dist === reach.dist && farol.ang === reach.ang && farol.forca === reach.forca;
  if (sameLight && farol.fachoL === reach.fachoL && farol.fachoC === reach.fachoC && farol.fachoOp === reach.fachoOp)
    return;
  Object.assign(farol, reach);
  syncLights(car);
}

export function setFlash(car: PlayerCar, on: boolean): void {
  const { lights } = car;
  if (lights.flashing === on) return;
  lights.flashT = on ? 0 : -1;
  lights.flashHigh = on;
  syncLights(car);
}

/** Advances the flasher and the cycling or pulsing neon. For photosensitive players the flasher stays on instead of blinking. */
export function tickLights(car: PlayerCar, dt: number): void {
  const { lights, model } = car;
  if (model?.neonColor) {
    const colour = model.neonRgb ? rgbColor : model.neonColor;
    lights.under.material.color.copy(colour).multiplyScalar(UNDERGLOW.gain * themePulse(model.neonFx));
  }
  if (!lights.flashing) return;
  lights.flashT += dt;
  lights.flashHigh = a11yState.photo || Math.floor(FLASHER_SWITCHES_PER_SECOND * lights.flashT) % 2 === 0;
  syncLights(car);
}

/** Light on the road must not tip into it with the body. */
export function levelGround({ lights, model, visual }: PlayerCar): void {
  lights.beamMount.quaternion.copy(groundLevelQuat(visual.rotation, false, lights.under.quaternion));
  model?.reflection.quaternion.copy(lights.under.quaternion);
}
