/** The numbers that make up a doll's pose, each on a spring of its own. */
import { keysOf } from '@/base/fields';

/** Where each rests. Arms come as L and R: lift, swing outward, bend and roll; then curl, thumb and pointing finger. */
export const POSE_DEFAULTS = {
  yaw: 0,
  pitch: 0,
  roll: 0,
  lean: 0,
  tilt: 0,
  twist: 0,
  squash: 0,
  hop: 0,
  peekX: 0,
  peekZ: 0,
  legUp: 0,
  ikL: 0,
  ikR: 0,
  lL: 0.22,
  oL: 0,
  bL: 0.9,
  rL: 0,
  lR: 0.22,
  oR: 0,
  bR: 0.9,
  rR: 0,
  hcL: 0.35,
  thL: 0.3,
  pnL: 0,
  hcR: 0.35,
  thR: 0.3,
  pnR: 0,
  eyeO: 1,
  eyeS: 1,
  pupS: 1,
  pupX: 0,
  pupY: 0,
  jit: 0,
  winkR: 0,
  browLy: 0,
  browLt: 0,
  browRy: 0,
  browRt: 0,
  shL: 0,
  shR: 0,
  mOpen: 0,
  mW: 1,
  mCurve: 0.8,
  mTeeth: 0,
  mTongue: 0,
  cheek: 0.4,
} as const;

export type ChannelName = keyof typeof POSE_DEFAULTS;

/** How far a seated doll leans back by itself. */
export const REST_LEAN = -0.08;

/** A face follows its targets faster than a body. */
const FACE_CHANNELS: ReadonlySet<string> = new Set<ChannelName>([
  ...(['eyeO', 'eyeS', 'pupS', 'pupX', 'pupY', 'jit', 'winkR'] as const),
  ...(['browLy', 'browLt', 'browRy', 'browRt'] as const),
  ...(['mOpen', 'mW', 'mCurve', 'mTeeth', 'mTongue', 'cheek'] as const),
]);

const NAMES = keysOf(POSE_DEFAULTS);

/** The numbers of all channels, side by side. Written to fields of objects, each would be an object in every frame. */
class ChannelValues {
  readonly cur = new Float64Array(NAMES.length);
  readonly vel = new Float64Array(NAMES.length);
  readonly tgt = new Float64Array(NAMES.length);
  readonly next = new Float64Array(NAMES.length);
  readonly ov = new Float64Array(NAMES.length);
}

export class PoseChannel {
  readonly rest: number;
  readonly isFace: boolean;

  constructor(
    private readonly values: ChannelValues,
    private readonly nth: number,
  ) {
    const name = NAMES[nth];
    this.rest = name === 'lean' ? REST_LEAN : POSE_DEFAULTS[name];
    this.isFace = FACE_CHANNELS.has(name);
    this.cur = this.rest;
    this.tgt = this.rest;
  }

  /** The spring's value and speed. */
  get cur(): number {
    return this.values.cur[this.nth];
  }
  set cur(value: number) {
    this.values.cur[this.nth] = value;
  }

  get vel(): number {
    return this.values.vel[this.nth];
  }
  set vel(value: number) {
    this.values.vel[this.nth] = value;
  }

  get tgt(): number {
    return this.values.tgt[this.nth];
  }
  set tgt(value: number) {
    this.values.tgt[this.nth] = value;
  }

  /** The target that follows once the anticipation of a pose is over. */
  get next(): number {
    return this.values.next[this.nth];
  }
  set next(value: number) {
    this.values.next[this.nth] = value;
  }

  /** What a motion script adds in this frame. */
  get ov(): number {
    return this.values.ov[this.nth];
  }
  set ov(value: number) {
    this.values.ov[this.nth] = value;
  }

  /** What the doll shows. */
  get value(): number {
    const { cur, ov } = this.values;
    return cur[this.nth] + ov[this.nth];
  }
}

export type PoseChannels = Readonly<Record<ChannelName, PoseChannel>>;

export function makeChannels(): PoseChannels {
  const values = new ChannelValues();
  const channels = NAMES.map((name, nth) => [name, new PoseChannel(values, nth)]);
  return Object.fromEntries(channels) as Record<ChannelName, PoseChannel>;
}

/** Those of one arm, whichever it is. */
export interface ArmChannels {
  readonly lift: PoseChannel;
  readonly out: PoseChannel;
  readonly bend: PoseChannel;
  readonly roll: PoseChannel;
  readonly curl: PoseChannel;
  readonly thumb: PoseChannel;
  readonly point: PoseChannel;
  readonly shrug: PoseChannel;
  /** How much the hand goes where it reaches, and not where the rest says. */
  readonly reach: PoseChannel;
}

export function armChannels(pose: PoseChannels, side: 'L' | 'R'): ArmChannels {
  return {
    lift: pose[`l${side}`],
    out: pose[`o${side}`],
    bend: pose[`b${side}`],
    roll: pose[`r${side}`],
    curl: pose[`hc${side}`],
    thumb: pose[`th${side}`],
    point: pose[`pn${side}`],
    shrug: pose[`sh${side}`],
    reach: pose[`ik${side}`],
  };
}
