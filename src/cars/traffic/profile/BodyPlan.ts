/** The measurements that follow from a traffic profile, worked out once so that every part sits on the same body. */
import { Group } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { BODY_BEVEL, type ProfilePoint, SideProfile } from '@/cars/geometry/SideProfile';
import type { ProfileKind, TrafficProfile } from '@/cars/traffic/trafficProfiles';

const BUMPER_HEIGHT: Readonly<Record<ProfileKind, number>> = {
  sedan: 0.3,
  police: 0.3,
  hatch: 0.3,
  suv: 0.42,
  van: 0.34,
};
/** Body left above an arch. */
const WING_HEIGHT = 0.08;
/** The belt line is measured this far inside the cabin's ends. */
const BELT_INSET = 0.25;

export class BodyPlan {
  /** The model being built. */
  readonly group = new Group();
  readonly side: SideProfile;
  readonly frontAxleZ: number;
  readonly rearAxleZ: number;
  readonly axlesZ: readonly number[];
  /** In metres, at the belt. */
  readonly cabinWidth: number;
  /** The u of the cabin's base and of its roof, at the rear and the front. */
  readonly cabinU: { rear: number; front: number };
  readonly roofU: { rear: number; front: number };
  readonly roofY: number;
  readonly bumperY: { low: number; high: number };
  private readonly cabinFloorY: number;

  constructor(
    kind: ProfileKind,
    readonly profile: TrafficProfile,
  ) {
    const { cabin, clearance, wheelbase, wheelShift } = profile;
    const heights = cabin.map(([, v]) => v);
    this.side = new SideProfile(profile.body);
    this.frontAxleZ = -(wheelShift + wheelbase / 2);
    this.rearAxleZ = -(wheelShift - wheelbase / 2);
    this.axlesZ = [this.frontAxleZ, this.rearAxleZ];
    this.cabinWidth = profile.width * profile.cabinWidth;
    this.cabinU = { rear: cabin[0][0], front: cabin[cabin.length - 1][0] };
    this.roofU = { rear: cabin[1][0], front: cabin[cabin.length - 2][0] };
    this.roofY = Math.max(...heights);
    this.cabinFloorY = Math.min(...heights);
    this.bumperY = { low: clearance + 0.04, high: clearance + BUMPER_HEIGHT[kind] };
  }

  archRadius(axleZ: number): number {
    const { wheelR, archGap } = this.profile;
    return Math.min(wheelR + archGap + BODY_BEVEL, this.side.topY(-axleZ) - WING_HEIGHT - wheelR);
  }

  /** An arc over a wheel from front to back, with both feet at the body's lower edge for the radius `footRadius`. */
  archPoints(axleZ: number, radius: number, steps: number, footRadius = radius): ProfilePoint[] {
    const { wheelR, clearance } = this.profile;
    const foot = Math.asin(Math.min(0.99, (wheelR - clearance) / footRadius));
    return Array.from({ length: steps + 1 }, (_, step) => {
      const angle = lerp(-foot, Math.PI + foot, step / steps);
      return [-axleZ + radius * Math.cos(angle), wheelR + radius * Math.sin(angle)];
    });
  }

  /** The body narrows toward its ends and its shoulders, and swells around the wheels. */
  widthFactor(y: number, z: number): number {
    const out = Math.abs(z) / (this.profile.length / 2);
    const ends = 1 - 0.03 * smoothstep(0.74, 1.02, out) - 0.03 * smoothstep(0.93, 1.04, out);
    const shoulders = 1 - 0.05 * smoothstep(0.5, 1.05, y);
    const wings = Math.exp(-(((z - this.rearAxleZ) / 0.8) ** 2)) + Math.exp(-(((z - this.frontAxleZ) / 0.7) ** 2));
    return ends * shoulders * (1 + this.profile.hips * wings);
  }

  /** The x of the right flank. */
  flankX(y: number, z: number): number {
    return (this.profile.width / 2) * this.widthFactor(y, z);
  }

  /** The share of its width that the cabin keeps at this height. */
  tumble(y: number): number {
    return 1 - this.profile.tumble * clamp((y - this.cabinFloorY) / (this.roofY - this.cabinFloorY), 0, 1);
  }

  /** The x of the cabin's right side. */
  cabinX(y: number): number {
    return (this.cabinWidth / 2) * this.tumble(y);
  }

  /** The straight line where body ends and glass begins. */
  beltY(u: number): number {
    const rear = this.cabinU.rear + BELT_INSET;
    const front = this.cabinU.front - BELT_INSET;
    return lerp(this.side.topY(rear), this.side.topY(front), (u - rear) / (front - rear)) + BODY_BEVEL + 0.012;
  }

  /** Where the door mirrors are mounted. */
  get mirror(): { x: number; y: number; z: number } {
    const u = this.cabinU.front - 0.28;
    const y = this.beltY(u) + 0.07;
    return { x: this.cabinX(y) + 0.004, y, z: -u };
  }
}
