/** Lifts a low body smoothly over its axles, so that no wheel arch breaks through the hood. */
import { getOrMake } from '@/base/collections/getOrMake';
import { axleStations, type CarSpec, type Point2 } from '@/cars/catalogue/CarSpec';
import { SideProfile } from '@/cars/geometry/SideProfile';

const FIT = { aboveTyreM: 0.14, spreadM: 0.9, knotGapM: 0.12 } as const;

const fitted = new Map<string, CarSpec>();

function liftOverAxles(spec: CarSpec): CarSpec {
  const profile = new SideProfile(spec.body, spec.boxy);
  const need = 2 * spec.wheelR + FIT.aboveTyreM;
  const lifts = Object.values(axleStations(spec))
    .map((axle) => ({ axle, lift: need - profile.topY(axle) }))
    .filter(({ lift }) => lift > 0);
  if (lifts.length === 0) return spec;

  const lifted = ([s, y]: Point2): Point2 => [
    s,
    lifts.reduce((height, { axle, lift }) => height + lift * Math.exp(-(((s - axle) / FIT.spreadM) ** 2)), y),
  ];
  const body = spec.body.map((point, i) => (i === 0 || i === spec.body.length - 1 ? point : lifted(point)));
  // Without a point of its own near the axle, the outline would cut under the lift there.
  for (const { axle } of lifts) {
    const ahead = body.findIndex(([s], i) => i > 0 && i < body.length - 1 && s > axle);
    if (ahead > 1 && Math.min(body[ahead][0] - axle, axle - body[ahead - 1][0]) > FIT.knotGapM) {
      body.splice(ahead, 0, [axle, need]);
    }
  }
  return { ...spec, body, cabin: spec.cabin.map(lifted) };
}

export function wheelFitSpec(spec: CarSpec): CarSpec {
  return getOrMake(fitted, spec.id, () => liftOverAxles(spec));
}
