/** Lamps and grilles are drawn flat, in front or rear view. These limits keep each drawing on its own end of the car. */
import type { Slab, SurfaceField } from '@/cars/body/panelSplitter';
import type { CarSpec } from '@/cars/catalogue/CarSpec';

const END = {
  /** How far the surface may face away from its end. */
  facingAway: 0.45,
  beyondWheelM: 0.12,
  aboveFloorM: 0.02,
  slabBeyondWheelM: 0.07,
  /** This far off its end, a drawing cannot matter even to the coarsest triangle, and is not worked out. */
  ignoreBeyondM: 0.3,
} as const;

export interface CarEnd {
  /** The z, just clear of the wheel, at which this end begins. */
  startZ: number;
  /** The field, confined to this end. */
  limit(field: SurfaceField): SurfaceField;
  /** Where along the car a horizontal band on this end is cut. */
  slabIn: Slab;
}

/** `sign` is that of z at this end: −1 for the nose. */
export function carEnd(spec: CarSpec, axleZ: number, sign: -1 | 1): CarEnd {
  const startZ = axleZ + sign * (spec.wheelR + END.beyondWheelM);
  const slabZ = axleZ + sign * (spec.wheelR + END.slabBeyondWheelM);
  const floorY = spec.clearance + END.aboveFloorM;
  return {
    startZ,
    slabIn: sign < 0 ? ['z', -Infinity, slabZ] : ['z', slabZ, Infinity],
    limit: (field) => (point) => {
      const beyond = sign * (point.z - startZ);
      const limit = Math.min(END.facingAway + sign * point.nz, beyond, point.y - floorY);
      return beyond < -END.ignoreBeyondM ? limit : Math.min(limit, field(point));
    },
  };
}
