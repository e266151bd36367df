/** What the panel splitter works with: regions unfolded into an ordered list of cuts (channels). */
import type { RegionSpec, Slab, SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';
import type { Axis } from '@/cars/geometry/SurfaceProbeGrid';
import { FIRST_SLOT } from './PointTable';

export const DEFAULT_DETAIL = 0.015;
/** A `detail` from 1 up means that the border is only clipped, never refined. */
export const UNREFINED = 9;

export interface Channel {
  key: string;
  field: SurfaceField;
  /** Where a point's row keeps this field's value; channels of one field share it. */
  slot: number;
  threshold: number;
  detail: number;
  tol: number;
  minSize: number;
  extraDepth: number;
  thin: boolean;
  cover: boolean;
  keep: boolean;
  pass: boolean;
  slab: Slab | null;
  /** What presses the channel in or out. */
  relief?: ReliefChannel;
}

export interface ReliefChannel {
  channel: Channel;
  width: number;
  depth: number;
  axis: Axis;
  smooth: boolean;
  vn: boolean;
  along?: (z: number) => number;
}

export interface ChannelSet {
  fields: SurfaceField[];
  channels: Channel[];
}

/** The two planes of a slab as fields. Outside `slabIn` both are constant, so that nothing is cut there. */
function slabPlanes([axis, low, high]: Slab, slabIn?: Slab): SurfaceField[] {
  const cutHere = (p: SurfacePoint) => !slabIn || (p[slabIn[0]] > slabIn[1] && p[slabIn[0]] < slabIn[2]);
  return [(p) => (cutHere(p) ? p[axis] - low : -1), (p) => (cutHere(p) ? high - p[axis] : 1)];
}

export function channelsOf(regions: readonly RegionSpec[]): ChannelSet {
  const set: ChannelSet = { fields: [], channels: [] };
  const add = (region: RegionSpec): Channel => {
    const { key, field, threshold = 0, detail = DEFAULT_DETAIL, tol = 0, minSize = 0, slab = null } = region;
    const { thin = false, cover = false, keep = false, pass = false, extraDepth = 0 } = region;
    if (!set.fields.includes(field)) set.fields.push(field);
    const slot = FIRST_SLOT + set.fields.indexOf(field);
    const channel = { key, field, slot, threshold, detail, tol, minSize, extraDepth, thin, cover, keep, pass, slab };
    set.channels.push(channel);
    return channel;
  };
  for (const region of regions) {
    const { key, field, threshold = 0, detail, tol, minSize, relief, slab } = region;
    const width = Math.max(0.001, relief?.width ?? 0.01);
    const steps = relief ? Math.max(1, Math.round(relief.steps ?? 1)) : 0;
    // Contour cuts across the ramp of a relief give its slope vertices to stand on.
    for (let k = steps; k >= 1; k--) {
      add({ key, field, detail, tol, minSize, threshold: threshold + (width * k) / steps, pass: true });
    }
    if (slab && !region.pass) {
      for (const plane of slabPlanes(slab, region.slabIn)) add({ key, field: plane, detail: UNREFINED, pass: true });
    }
    const channel = add(region);
    if (!relief) continue;
    const smooth = steps > 1;
    const { depth, axis = 'z', vn = false, along } = relief;
    channel.relief = { channel, width, depth, axis, smooth, vn: smooth && vn, along };
  }
  return set;
}
