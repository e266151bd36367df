/** The measurements that follow from a model's record and that every part of a build is placed by. */
import { axleStations, type CarSpec, cabinSpan, SPEC_DEFAULTS } from '@/cars/catalogue/CarSpec';
import { SideProfile } from '@/cars/geometry/SideProfile';

/** Bodywork left above an arch, and how far a tyre's outer wall stays inside the car's width. */
const FIT_M = { aboveArch: 0.07, tyreInset: 0.035 } as const;

/** A wheel arch: a half circle round the wheel's centre, which lies `wheelR` above the road. */
export interface Arch {
  z: number;
  r: number;
}

export interface CarMeasures {
  /** The drawn side outline; the shell's skin lies `BODY_BEVEL` outside it. */
  profile: SideProfile;
  /** The z of the front axle, which is negative, and of the rear one. */
  frontZ: number;
  rearZ: number;
  arches: readonly [front: Arch, rear: Arch];
  /** Station of the windscreen's base. */
  cabinFront: number;
  tireWidth: number;
  /** From the centre line to the middle of a wheel at stock stance. */
  halfTrack: number;
}

export function measureCar(spec: CarSpec): CarMeasures {
  const { wheelR, archGap = SPEC_DEFAULTS.archGap, tireWidth = SPEC_DEFAULTS.tireWidth } = spec;
  const profile = new SideProfile(spec.body, spec.boxy);
  const { front, rear } = axleStations(spec);
  const archOver = (axle: number): Arch => ({
    z: -axle,
    r: Math.min(wheelR + archGap, profile.topY(axle) - FIT_M.aboveArch - wheelR),
  });
  return {
    profile,
    frontZ: -front,
    rearZ: -rear,
    arches: [archOver(front), archOver(rear)],
    cabinFront: cabinSpan(spec).front,
    tireWidth,
    halfTrack: spec.width / 2 - FIT_M.tyreInset - tireWidth / 2,
  };
}
