/**
 * One person in a car: a figure on a seat, and all that makes it feel the road, look around and play its part. The
 * modules beside this one hold what it does, `updateDoll` first of all.
 */
import type { Mesh, MeshStandardMaterial, Quaternion, SphereGeometry, Vector3 } from 'three';
import { Follower } from '@/base/Follower';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import { buildFigure, figureSteps } from '@/cars/figures/buildFigure';
import type { DollLook } from '@/cars/figures/dollLook';
import type { FigureRig } from '@/cars/figures/FigureRig';
import type { VoicePropId } from '../emotes';
import { HandReach } from './body/HandReach';
import type { HandProp, PassengerHost, PoseFx, PoseReach } from './dollRecords';
import { fitUnderRoof, headPoints } from './fit/figureMeasures';
import type { HeadProp } from './fit/headProps';
import { RimHold } from './fit/RimHold';
import { SteadyElbow } from './fit/SteadyElbow';
import { glanceToken } from './life/sharedGlance';
import { targetFor } from './poseModes';
import type { MotionScript } from './poses/motionScripts';
import { armChannels, makeChannels, type PoseChannel } from './poses/poseChannels';

/** In rising order of priority, but that a dance ranks with a reaction. */
export type DollMode = 'idle' | 'gag' | 'reaction' | 'dance' | 'slap' | 'eject';

/** A bubble or a sound that waits for its moment. */
export interface QueuedFx {
  readonly fx: PoseFx;
  next: number;
}

/** What the doll is acting out. */
class Act {
  mode: DollMode = 'idle';
  /** Seconds left of the mode, and of the counter-move at its start. */
  timer = 0;
  anticLeft = 0;
  /** Seconds since the pose went. */
  pt = 0;
  script: MotionScript | null = null;
  /** The one that moved the doll in the last frame. */
  lastScript: MotionScript | null = null;
  /** Stays until another pose brings one. */
  reach: PoseReach | null = null;
  /** The effects of a pose that has not gone yet. */
  pendingFx: readonly PoseFx[] | null = null;
  readonly fxQ: QueuedFx[] = [];
  prop: HandProp | null = null;
  eyeFlag: 'daze' | null = null;
  shakeT = 0;
  shakeK = 0;
}

/** The car's pull, as body, head and hair follow it one after the other. */
class Sway {
  readonly dLat = new Follower(7.5, 0.5);
  readonly dLon = new Follower(7, 0.5);
  readonly dHLat = new Follower(10.5, 0.42);
  readonly dHLon = new Follower(10, 0.42);
  readonly dBump = new Follower(22, 0.35);
  readonly hairLat = new Follower(8, 0.2);
  readonly hairLon = new Follower(8.5, 0.22);
}

/** Glances at the camera, and at what happens on the road. */
class Gaze {
  camLookT = 0;
  camDelay = 0;
  camBlend = 0;
  camYaw = 0;
  camPitch = 0;
  seenToken = glanceToken();
  poiBlend = 0;
  poiYawT = 0;
  poiPitchT = 0;
  readonly aimYaw = new Follower(7, 1);
  readonly aimPitch = new Follower(7, 1);
}

/** What a doll does by itself, with the seconds until it does so again. */
class Idling {
  lookAt: number;
  lookingPilot = false;
  yawDelay = 0;
  idleYaw = 0;
  sacc = 0.5;
  shiftAt: number;
  shiftK = 0;
  blinkAt: number;
  /** Seconds left of a blink. */
  blink = 0;
  gagCooldown: number;
  /** How long nothing has moved the doll. */
  calmT = 0;

  constructor(index: number) {
    this.gagCooldown = 4 + 8 * Math.random() + 3 * index;
    this.shiftAt = 5 + 6 * Math.random() + 1.7 * index;
    this.blinkAt = 1 + 3 * Math.random();
    this.lookAt = 1.5 + 4 * Math.random();
  }
}

/** What was so in the last frame. */
class Felt {
  scraping = false;
  crashed = false;
  boosting = false;
  policeNear = false;
  blitzNear = false;
  truckAhead = false;
}

/** The flight out through the roof. */
class EjectSeat {
  ejectCooldown = 0;
  /** On the seat, flying, back again. */
  ejectPhase: 0 | 1 | 2 = 0;
  /** The passenger stays away for longer. */
  ejectGone = false;
  /** The whole flight, in seconds. */
  ejectT = 2.8;
}

/** What others do to the doll, in seconds left. */
class Marks {
  /** The cold of the air conditioning, and the red of a slap. */
  acT = 0;
  slapT = 0;
  /** The skin does not have its own colour. */
  tinted = false;
  airbagMesh: Mesh<SphereGeometry, MeshStandardMaterial> | null = null;
  airbagT = 0;
}

/** The measures of head and torso that keep them inside the car. */
class Bounds {
  headPts: readonly Vector3[] = [];
  /** Behind the back. Measured on first use. */
  torsoPts: readonly Vector3[] | null = null;
  /** How deep the seated doll presses into its seat. */
  backRest: number | null = null;
  /** The scale of what is worn over the head. */
  propK = 1;
  readonly headProps = new Map<VoicePropId, HeadProp>();
}

/** The figure as it was built. */
class RestPose {
  readonly browL: number;
  readonly browR: number;
  readonly mouthL: number;
  readonly mouthR: number;
  readonly hip: Quaternion;
  readonly knee: Quaternion;
  readonly foot: Quaternion;

  constructor({ browL, browR, mouth, legR }: FigureRig) {
    this.browL = browL.position.y;
    this.browR = browR.position.y;
    this.mouthL = mouth.left.position.x;
    this.mouthR = mouth.right.position.x;
    this.hip = legR.hip.quaternion.clone();
    this.knee = legR.knee.quaternion.clone();
    this.foot = legR.foot.quaternion.clone();
  }
}

/** Where a hand holds the steering wheel: −1 is the left one. Both answers are in the world. */
export type DriverGrip = (side: -1 | 1, position: Vector3, turn: Quaternion) => void;

export interface PassengerOptions {
  /** A driver is built without a head, unless somebody else looks at them. */
  headed?: boolean;
  /** Built ahead, by `passengerSteps`. */
  figure?: FigureRig;
}

const SILENT: PassengerHost = { play() {}, fx() {}, glance() {} };
const STAGGER_S = 0.12;
const DRIVER_AHEAD_M = 0.1;
const SMALLEST = 0.6;
const HEAD_GAP_M = 0.045;

const figureOptions = ({ role, hipToFloor }: SeatSpot, headed: boolean) => ({
  driver: role === 'driver' && !headed,
  hipToFloor,
});

export class Passenger {
  readonly id: SeatSpot['role'];
  readonly isDriver: boolean;
  /** A driver with a head. */
  readonly headed: boolean;
  /** The seat's side: −1 is the left. */
  readonly ys: -1 | 1;
  /** The people of a car react one after the other. */
  readonly delay: number;
  readonly rig: FigureRig;
  readonly seat: SeatSpot;
  readonly host: PassengerHost;
  /** The scale at which the figure fits its seat. */
  readonly fit: number;
  readonly rest: RestPose;

  readonly pose = makeChannels();
  readonly channels: readonly PoseChannel[] = Object.values(this.pose);
  readonly armPose = { L: armChannels(this.pose, 'L'), R: armChannels(this.pose, 'R') } as const;
  readonly reaches = { L: new HandReach(-1), R: new HandReach(1) } as const;
  readonly elbows = { L: new SteadyElbow(), R: new SteadyElbow() } as const;
  /** A driver's. */
  readonly rimHolds = { L: new RimHold(), R: new RimHold() } as const;
  readonly act = new Act();
  readonly sway = new Sway();
  readonly gaze = new Gaze();
  readonly idling: Idling;
  readonly felt = new Felt();
  readonly eject = new EjectSeat();
  readonly marks = new Marks();
  readonly bounds = new Bounds();
  /** Reactions that wait for the doll's turn, the newest last. */
  readonly sigDelay: { left: number; readonly react: (doll: Passenger) => void }[] = [];

  /** Seconds since it was made. */
  time = 0;
  voiceId: VoicePropId | 'none' = 'none';
  /** How far the megaphone has come up to the mouth, from 0 to 1. */
  megaphoneUp = 0;
  /** Set by whoever hears this person on the voice chat. */
  talking = false;
  talkAmt = 0;
  /** Set by whoever puts the driver at a steering wheel. */
  driverGrip: DriverGrip | null = null;
  /** Its animation broke. It stays as it is. */
  broken = false;

  constructor(
    look: DollLook,
    seat: SeatSpot,
    host: PassengerHost = SILENT,
    index = 0,
    { headed = false, figure }: PassengerOptions = {},
  ) {
    this.id = seat.role;
    this.isDriver = seat.role === 'driver';
    this.headed = this.isDriver && headed;
    this.ys = seat.side;
    this.delay = index * STAGGER_S;
    this.seat = seat;
    this.host = host;
    this.idling = new Idling(index);
    this.rig = figure ?? buildFigure(look, figureOptions(seat, headed));
    this.rest = new RestPose(this.rig);

    const { root, armL, armR, head, neck, height } = this.rig;
    // An arm swings outward before it is lifted, so that raised hands stay on their own side.
    for (const { shoulder } of [armL, armR]) shoulder.rotation.order = 'XZY';
    for (const joint of [head, neck]) joint.rotation.order = 'YXZ';
    root.position.copy(seat.hip);
    if (this.isDriver) root.position.z -= DRIVER_AHEAD_M;
    this.bounds.headPts = headPoints(this.rig);
    const underRoof = fitUnderRoof(this.rig, seat, this.bounds.headPts);
    this.fit = Math.min(seat.fit, Math.max(SMALLEST, (seat.roofRoom - HEAD_GAP_M) / height), underRoof);
    root.scale.setScalar(this.fit);
    if (!this.headless) targetFor(this);
  }

  get ejecting(): boolean {
    return this.act.mode === 'eject';
  }

  /** The player's own body, seen from its eyes. */
  get headless(): boolean {
    return this.isDriver && !this.headed;
  }

  /** The caller takes the figure's root out of the scene. */
  dispose(): void {
    this.rig.dispose();
  }
}

/** In steps, for a figure takes longer than a frame has to spare. */
export function* passengerSteps(
  look: DollLook,
  seat: SeatSpot,
  host?: PassengerHost,
  index?: number,
  { headed = false }: Pick<PassengerOptions, 'headed'> = {},
): Generator<void, Passenger> {
  const figure = yield* figureSteps(look, figureOptions(seat, headed));
  yield;
  return new Passenger(look, seat, host, index, { headed, figure });
}
