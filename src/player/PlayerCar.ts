/**
 * The player's car: everything it knows about itself. It stays at z = 0 and moves only across the road, while the
 * world passes at its `speed`. A new car is bare and drives without page or GPU; `mountCar` gives it a body.
 */
import { Group } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import type { DriveMultipliers } from '@/cars/upgrades/driveMultipliers';
import type { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { BodyMotion } from './carBody';
import { CrashTumble } from './carCrash';
import { NitroStyle } from './carExhaust';
import { CarLights } from './carLights';
import { CarPower } from './carPower';
import { RoadContact } from './carWalls';
import type { DriftModel } from './drift/DriftModel';
import { DriftAssist } from './drift/driftAssist';
import { DriftModelLink } from './drift/driftModelLink';
import type { Gearbox } from './gears/Gearbox';
import { ModelSlot } from './model/carModelSlot';
import { RaceCopy } from './model/raceCopy';

/** How this run is driven; set by the game from the settings and the mode. */
class DrivingRules {
  /** Steering softens toward a car alongside. */
  assist = true;
  manualThrottle = true;
  infiniteBoost = false;
  /** The second bottle is in use. */
  dualNitro = false;
  /** Holding brake and nitro at a crawl refills the bottle. */
  burnoutRefill = false;
}

export class PlayerCar {
  /** Collision size, the same for every model. */
  readonly width: number = PLAYER_CAR_TUNING.width;
  readonly length: number = PLAYER_CAR_TUNING.length;

  /** Metres from the centre line, negative to the left. */
  x = 0;
  speed = 0;
  topSpeed = 0;
  /** Lateral speed of this step. */
  vx = 0;
  /** The filtered steering value, −1 to 1. */
  steer = 0;

  /** Nitro in the first and the second bottle, 0 to 1. */
  boost: number = NITRO_TUNING.start;
  boost2 = 0;
  boosting = false;
  braking = false;
  /** The engine is on load: the pedal with hysteresis, for sound and exhaust pops. */
  throttle = false;
  pedal = 0;
  /** Where the automatic throttle wants the pedal. */
  autoPedal = 1;
  /** Turbo spool, 0 to 1. */
  spoolK = 0;

  scraping = false;
  onShoulder = false;
  crashed = false;

  /** Speed of the slipstream that the car sits in, else 0. */
  draftSpeed = 0;
  /** Metres to the nearest car alongside, written by the traffic. */
  readonly sideClear = { l: Infinity, r: Infinity };
  /** Attached while the player shifts by hand. */
  gearbox: Gearbox | null = null;
  /** The tyre model, when it is armed for this run; on drift tyres it takes over from the drift assist. */
  drift2: DriftModel | null = null;

  readonly rules = new DrivingRules();
  readonly power = new CarPower();
  readonly road = new RoadContact();
  readonly body = new BodyMotion();
  readonly tumble = new CrashTumble();
  readonly driftAssist = new DriftAssist();
  readonly driftLink = new DriftModelLink();

  /** Stands on the road at (x, 0, 0) and never turns. */
  readonly root = new Group();
  /** The body: it carries yaw, roll, pitch and lift, and joins `root` once there is a model to show. */
  readonly visual = new Group();
  /** The model on screen: the full one or its race copy. */
  model: BuiltCar | null = null;
  readonly slot = new ModelSlot();
  readonly raceCopy = new RaceCopy();
  readonly lights = new CarLights();
  /** Comes and goes with the full model. */
  exhaust: ExhaustFx | null = null;
  readonly nitroStyle = new NitroStyle();

  /** The driving multipliers in force. */
  get perf(): DriveMultipliers {
    const { power } = this;
    return power.hyper && power.perfOn ? power.perfHyper : power.perfNormal;
  }
}
