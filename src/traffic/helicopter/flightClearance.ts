/**
 * Keeps a flight inside its airspace, three times over: its target is bent into the free room well ahead of time, it
 * is pushed back when it drifts out all the same, and as a last resort it is put back.
 */
import { Vector3 } from 'three';
import { clamp, damp } from '@/base/maths';
import { AirLimits, AirQuery, airLimits } from './HeliAirspace';
import type { HeliFlight } from './HeliFlight';

/** Seconds of flight over which walls and spans count, more for the way back from far out, and a pad at both ends. */
const FORESIGHT = { walls: 1.4, perMetreOut: 0.08, spans: 3.2, padM: 18 } as const;
/** Room beyond `widestM` counts as that much: easing down from more would use up the whole foresight. */
const EASING = { tighter: 4.5, looser: 0.9, widestM: 240 } as const;
/** Up to `knee` of the room a target stays as it is; beyond, it is squeezed ever harder. */
const ROOM = { marginM: 1.5, noneBelowM: 0.5, knee: 0.72 } as const;
const PUSH = { foresight: 0.4, perMetre: 6, perSpeed: 2.5, upPerMetre: 5 } as const;
const GUARD = { reachM: 4, beyondM: 3.5, belowM: 2 } as const;

export class AirClearance {
  /** The limits, eased over time once `limInit` is set. */
  readonly lim = new AirLimits();
  limInit = false;
  readonly push = new Vector3();
}

const query = new AirQuery();
const limNow = new AirLimits();

/** Call it between choosing the target and pulling toward it. */
export function mindAirspace(flight: HeliFlight, dt: number): void {
  followLimits(flight, dt);
  bendTarget(flight);
  pushBack(flight);
}

function limitsAhead({ p, g, yaw, target, space }: HeliFlight): AirLimits {
  const d = space.road.worldDistance - p.z;
  const forward = Math.max(0, -g.z);
  const backward = Math.max(0, g.z);
  const walls = FORESIGHT.walls + FORESIGHT.perMetreOut * Math.abs(p.x);
  query.from = d - backward * walls - FORESIGHT.padM;
  query.to = d + forward * walls + FORESIGHT.padM;
  query.spansFrom = d - backward * FORESIGHT.spans - FORESIGHT.padM;
  query.spansTo = d + forward * FORESIGHT.spans + FORESIGHT.padM;
  query.height = Math.min(p.y, target.y);
  query.yaw = yaw;
  return airLimits(space, query, limNow);
}

function followLimits(flight: HeliFlight, dt: number): void {
  const { p, clearance } = flight;
  const { lim } = clearance;
  const now = limitsAhead(flight);
  if (!clearance.limInit) {
    clearance.limInit = true;
    Object.assign(lim, now);
    p.x = clamp(p.x, -lim.left, lim.right);
    p.y = Math.max(p.y, lim.floor);
  }
  lim.left = easeRoom(lim.left, now.left, dt);
  lim.right = easeRoom(lim.right, now.right, dt);
  lim.floor = damp(lim.floor, now.floor, now.floor > lim.floor ? EASING.tighter : EASING.looser, dt);
}

function easeRoom(room: number, now: number, dt: number): number {
  const { tighter, looser, widestM } = EASING;
  return damp(Math.min(room, widestM), Math.min(now, widestM), now < room ? tighter : looser, dt);
}

function roomOn({ left, right }: AirLimits, side: number): number {
  return (side < 0 ? left : right) - ROOM.marginM;
}

function bendTarget({ target, wanted, clearance: { lim } }: HeliFlight): void {
  target.y = Math.max(target.y, lim.floor);
  const side = target.x < 0 ? -1 : 1;
  const room = roomOn(lim, side);
  const knee = room < ROOM.noneBelowM ? room : ROOM.knee * room;
  const beyond = side * target.x - knee;
  if (beyond <= 0) return;
  const squeeze = room > knee ? Math.tanh(beyond / (room - knee)) : 1;
  target.x = side * (knee + (room - knee) * squeeze);
  if (wanted.x * side > 0) wanted.x *= 1 - squeeze ** 2;
}

function pushBack({ p, g, target, clearance: { lim, push } }: HeliFlight): void {
  const soonX = p.x + PUSH.foresight * g.x;
  push.set(0, Math.max(0, lim.floor - p.y) * PUSH.upPerMetre, 0);
  for (let side = -1; side <= 1; side += 2) {
    const beyond = side * soonX - roomOn(lim, side);
    if (beyond > 0) push.x -= side * (beyond * PUSH.perMetre + Math.max(0, side * g.x) * PUSH.perSpeed);
    // Still over the roadside, it must not sink onto it.
    if (side * p.x > roomOn(lim, side) + GUARD.beyondM) target.y = Math.max(target.y, p.y);
  }
}

/** Call it after the flight has moved. */
export function guardAirspace({ p, g, space }: HeliFlight): void {
  const d = space.road.worldDistance - p.z;
  query.from = query.spansFrom = d - GUARD.reachM;
  query.to = query.spansTo = d + GUARD.reachM;
  query.height = p.y;
  query.yaw = 0;
  const { left, right, floor } = airLimits(space, query, limNow);
  const x = clamp(p.x, -left - GUARD.beyondM, right + GUARD.beyondM);
  if ((p.x - x) * g.x > 0) g.x = 0;
  p.x = x;
  if (p.y >= floor - GUARD.belowM) return;
  p.y = floor - GUARD.belowM;
  g.y = Math.max(0, g.y);
}
