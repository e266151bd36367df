/** Three lamps that ride with the player's car, and light it wherever it is shown as a piece of work. */
import { Color, Group, PointLight } from 'three';

const RANGE_M = 20;
const DECAY = 2;
const LAMPS = {
  key: { colour: 0xfff1e0, intensity: 80, at: [2.5, 6, 2.5] },
  rim: { colour: 0x8fb4ff, intensity: 55, at: [-3.6, 2.6, -3] },
  fill: { colour: 0xffffff, intensity: 35, at: [0, 3.2, 6.5] },
} as const;
/** How much of an event's glow falls on the rim light. */
const EVENT_SHARE = 0.6;

function makeLamp({ colour, intensity, at }: (typeof LAMPS)[keyof typeof LAMPS]): PointLight {
  const lamp = new PointLight(colour, intensity, RANGE_M, DECAY);
  lamp.position.fromArray(at);
  return lamp;
}

export class ShowroomLamps {
  readonly group = new Group();
  readonly rim = makeLamp(LAMPS.rim);
  /** The last request. The lamps themselves may still wait for their shaders, or be too much for the device. */
  showroomWant = false;
  /** The lamps shine through uniforms of their own, so that switching them compiles nothing. */
  patched = false;

  constructor() {
    this.group.add(makeLamp(LAMPS.key), this.rim, makeLamp(LAMPS.fill));
    this.group.visible = false;
  }
}

/** A running event colours the light that draws the car's outline. */
export function tintRim({ rim }: ShowroomLamps, glow: string | undefined): void {
  rim.color.set(LAMPS.rim.colour);
  if (glow) rim.color.lerp(new Color(glow), EVENT_SHARE);
}
