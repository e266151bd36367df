/** What another player's engine did last, and how it is heard: kept for as long as the car is in the match. */
import { ENGINE_SOUNDS, type EngineSound } from '@/cars/catalogue/engineSounds';
import { engineKitSound } from '@/cars/catalogue/engineSoundTuning';
import { engineKitFromLook } from '@/cars/upgrades/engineKit';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { BackfireGenerator } from '@/player/BackfireGenerator';
import type { BackfireFrame } from '@/player/backfire/bangs';
import { type GearState, gearCountOf } from '@/player/gears/gearTables';
import type { Settings } from '@/shell/settings/settings';
import type { CarVoice } from '@/sound/engine/engineVoice';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';
import type { OtherCar } from '@/sound/engine/exhaustSounds';
import type { RemotePartsEntry } from '@/sound/parts/RemotePartVoices';

const LONG_AGO = 99;

export class RemoteSound implements OtherCar, CarVoice {
  readonly key: string;
  readonly profile: EngineSound;
  readonly gears: number;
  readonly v8: boolean;
  /** In metres from the player: across the road, and in all. */
  x = 0;
  distanceM = 0;
  /** Its nearness, 0 while it is not heard. */
  level = 0;
  pan = 0;

  /** Its engine in this step, and in the one before. */
  readonly now: BackfireFrame = { throttle: false, boosting: false, gear: 0, rpm: 0, launch: false };
  wasOnThrottle = false;
  wasBoosting = false;
  lastGear = -1;
  readonly revs: GearState = { gear: 0, rpm: 0 };
  /** How far its turbo has spun up. */
  spool = 0;
  /** Its speed and acceleration, by which its throttle is guessed. */
  speed: number;
  acceleration = 0;
  sinceNitro = LONG_AGO;

  /** Seconds until it may let its turbo go or pop at a shift again, and until the next bang of a burnout. */
  turboCooldown = 0;
  shiftCooldown = 0;
  burnPop = 0;
  readonly backfire: BackfireGenerator;
  readonly parts: RemotePartsEntry;

  constructor({ id, look, showV }: RemoteCar, settings: Settings) {
    const kit = engineKitFromLook(look);
    this.key = `mp:${id}`;
    this.profile = engineKitSound(shapeEngineVoice(ENGINE_SOUNDS[look.model], look.model), kit);
    this.gears = gearCountOf(look.model);
    this.v8 = kit.v8;
    this.speed = showV;
    this.backfire = new BackfireGenerator(settings);
    const still = { x: 0, z: 0, d: 0, rpm: 0, throttle: false, boosting: false, gain: 0 };
    this.parts = { key: this.key, sx: look.sx, vol: this.profile.volume, ...still };
  }
}

const sounds = new WeakMap<RemoteCar, RemoteSound>();

export function remoteSoundOf(car: RemoteCar, settings: Settings): RemoteSound {
  let sound = sounds.get(car);
  if (!sound) {
    sound = new RemoteSound(car, settings);
    sounds.set(car, sound);
  }
  return sound;
}
