/**
 * Remembers what moved on the road, so that it can play its part again. The very objects take part, not copies: a
 * pooled car is in one place at a time, and its paint and lamps of that moment are kept with the place. So nothing has
 * to be built, compiled or released for a replay.
 */
import type { Object3D } from 'three';
import { lerp } from '@/base/maths';
import { trafficCarOf } from '@/cars/traffic/trafficCars';
import type { StreetRivals } from '@/traffic/rivals/StreetRivals';
import { lerpAngle } from '../replayCamera';
import { type Costume, PropCostume, RivalCostume, TrafficCostume } from './costumes';

/** How an object stands in a sample: its index in the cast, its position and rotation, and what it looks like. */
const VALUES = 8;
const AT = { x: 1, y: 2, z: 3, turnX: 4, turnY: 5, turnZ: 6, look: 7 } as const;
const USUAL_OBJECTS = 40;
/** What was not seen for this long is in no frame any more. */
const FORGOTTEN_AFTER_S = 30;
/** A pooled car that comes again elsewhere is not to fly there. */
const LARGEST_STEP_M = 12;

/** The whole road at one moment. Its buffer grows with the busiest moment that it has held. */
export class RoadSample {
  count = 0;
  values = new Float32Array(VALUES * USUAL_OBJECTS);
}

class CastMember {
  seenAt = 0;
  /** The object was in the scene when the replay began. */
  present = true;

  constructor(
    readonly object: Object3D,
    readonly home: Object3D,
    readonly costume: Costume,
  ) {}
}

export class RoadCast {
  readonly sources: CastMember[] = [];
  readonly ids = new Map<Object3D, number>();
  /** The road as the replay found it. */
  readonly found = new RoadSample();

  constructor(
    /** Whatever shows in these takes part. */
    readonly homes: readonly Object3D[],
    readonly rivals: StreetRivals,
  ) {}
}

export function clearCast({ sources, ids }: RoadCast): void {
  sources.length = 0;
  ids.clear();
}

export function recordRoad(cast: RoadCast, sample: RoadSample, time: number): void {
  sample.count = 0;
  for (let h = 0; h < cast.homes.length; h++) {
    const { children } = cast.homes[h];
    for (let i = 0; i < children.length; i++) {
      if (children[i].visible) record(cast, sample, children[i], cast.homes[h], time);
    }
  }
}

function record(cast: RoadCast, sample: RoadSample, object: Object3D, home: Object3D, time: number): void {
  const id = cast.ids.get(object) ?? engage(cast, object, home, time);
  cast.sources[id].seenAt = time;
  if ((sample.count + 1) * VALUES > sample.values.length) {
    const grown = new Float32Array(2 * sample.values.length);
    grown.set(sample.values);
    sample.values = grown;
  }
  const { values } = sample;
  const { position, rotation } = object;
  let at = VALUES * sample.count++;
  values[at++] = id;
  values[at++] = position.x;
  values[at++] = position.y;
  values[at++] = position.z;
  values[at++] = rotation.x;
  values[at++] = rotation.y;
  values[at++] = rotation.z;
  values[at] = cast.sources[id].costume.read();
}

/** Roadblocks are made anew each time, so the places of those long gone are given away. */
function engage(cast: RoadCast, object: Object3D, home: Object3D, time: number): number {
  const { sources, ids, rivals } = cast;
  const free = sources.findIndex(({ seenAt }) => time - seenAt > FORGOTTEN_AFTER_S);
  const id = free < 0 ? sources.length : free;
  if (free >= 0) ids.delete(sources[free].object);
  const car = trafficCarOf(object);
  const rival = rivals.pool.find(({ group }) => group === object);
  const costume = car
    ? new TrafficCostume(car)
    : rival
      ? new RivalCostume(rival, rivals.detail)
      : new PropCostume(object);
  sources[id] = new CastMember(object, home, costume);
  ids.set(object, id);
  return id;
}

/** Before the first `showRoad`. What has left the road since comes back to the scene. */
export function enterStage(cast: RoadCast, time: number): void {
  recordRoad(cast, cast.found, time);
  for (const member of cast.sources) {
    member.present = member.object.parent === member.home;
    if (!member.present) member.home.add(member.object);
  }
}

/** Leaves the road as it was found. */
export function leaveStage(cast: RoadCast): void {
  for (const { object, home, costume, present } of cast.sources) {
    costume.rest?.();
    if (!present) home.remove(object);
  }
  showRoad(cast, cast.found, cast.found, 0, 0, 0);
}

/** `time` is the replay's, and `passedM` the road that has passed under the player since the last call. */
export function showRoad(
  cast: RoadCast,
  from: RoadSample,
  to: RoadSample,
  share: number,
  time: number,
  passedM: number,
): void {
  for (let i = 0; i < cast.sources.length; i++) cast.sources[i].object.visible = false;
  for (let i = 0; i < from.count; i++) {
    const { object, costume } = cast.sources[from.values[VALUES * i]];
    const lastZ = object.position.z;
    place(object, from, to, i, share);
    costume.wear(from.values[VALUES * i + AT.look], object.position.z, time, passedM - (object.position.z - lastZ));
  }
}

/** Somewhere between where the two samples have it. */
function place(object: Object3D, from: RoadSample, to: RoadSample, index: number, share: number): void {
  const a = from.values;
  const at = VALUES * index;
  const next = placeIn(to, a[at], index);
  const together = next >= 0 && Math.abs(to.values[next + AT.z] - a[at + AT.z]) < LARGEST_STEP_M;
  const b = together ? to.values : a;
  const bt = together ? next : at;

  object.position.set(
    lerp(a[at + AT.x], b[bt + AT.x], share),
    lerp(a[at + AT.y], b[bt + AT.y], share),
    lerp(a[at + AT.z], b[bt + AT.z], share),
  );
  object.rotation.set(
    lerpAngle(a[at + AT.turnX], b[bt + AT.turnX], share),
    lerpAngle(a[at + AT.turnY], b[bt + AT.turnY], share),
    lerpAngle(a[at + AT.turnZ], b[bt + AT.turnZ], share),
  );
  object.visible = true;
}

/** Where an object's values begin, which is nearly always where they began in the frame before; −1 without it. */
function placeIn({ values, count }: RoadSample, id: number, guess: number): number {
  for (let tried = 0; tried < count; tried++) {
    const at = VALUES * ((guess + tried) % count);
    if (values[at] === id) return at;
  }
  return -1;
}
