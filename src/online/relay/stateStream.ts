/** Reports the player's car, and the computer drivers in this client's care, at a steady rate; and pings the relay. */
import { keepLast, percentile } from '@/base/collections/samples';
import { clamp, lerp, roundTo } from '@/base/maths';
import { isOpen, send } from './clientMessages';
import { countRoundTrip } from './link/netStats';
import type { MpClient, Timer } from './MpClient';
import type { Outgoing } from './relayRecords';
import { botStateRate, earlyStateRate, stateRate } from './relayTuning';

/** A car as it is reported. Callers keep one and refill it every frame. */
export type CarReport = Pick<Outgoing<'state'>, 'd' | 'x' | 'v' | 'b' | 'st' | 'w' | 'a'>;

const PING = { warmUps: 5, warmUpGapMs: 250, earlyGapMs: 300, gapMs: 2000 } as const;
const LATENCY = { tripsKept: 9, slowestTripMs: 1500, longestOneWay: 0.3 } as const;
/** A longer frame is a stall, and says nothing about the frame rate. */
const FRAME = { longest: 0.2, weight: 0.05 } as const;

export class StateStream {
  /** Seconds until the next state may go. */
  stateTimer = 0;
  /** Seconds until the next state of each computer driver may go, by its id. */
  readonly botTimers = new Map<number, number>();
  dtAvg = 1 / 60;
  /** The headlights flash, and the index of their colour. */
  readonly lights = { f: false, hc: 0 };
  /** How hard the helicopter is after this car, 0 to 3. */
  heli = 0;
  /** In a drift heat of the meet: whether this car spins on the spot, and its points. */
  qnExtra: { z: 0 | 1; p: number } | null = null;
  /** The spins of the others there, by player id. */
  readonly qnZ = new Map<number, 0 | 1>();
  /** The page time of the physics step that is being run; the frame loop sets it. */
  stepAt = 0;

  /** Pings on this socket. */
  pingN = 0;
  pingAt = 0;
  warmTimer: Timer;
  readonly latRtt: number[] = [];
  /** Seconds from here to the relay. */
  oneWay = 0;
}

/** For what must not wait: the end of a run, or where the player is once the link is back. */
export function sendStateNow(mp: MpClient, car: CarReport): void {
  mp.stream.stateTimer = Math.min(0, mp.stream.stateTimer);
  sendState(mp, 0, car);
}

/** Called every frame of the countdown and the race. */
export function sendState(mp: MpClient, dt: number, car: CarReport): void {
  const { match, stream, clock } = mp;
  if (!match) return;
  if (dt > 0 && dt < FRAME.longest) stream.dtAvg = lerp(stream.dtAvg, dt, FRAME.weight);
  stream.stateTimer -= dt;
  if (stream.stateTimer > 0) return;
  stream.stateTimer = nextStateIn(mp, match.players.length);

  const now = performance.now();
  const steppedAt = stream.stepAt > 0 && stream.stepAt <= now ? stream.stepAt : now;
  // What is undefined takes no room in the frame.
  send(mp, {
    t: 'state',
    ...motionOf(car),
    ...stream.lights,
    w: car.w || undefined,
    a: car.a || undefined,
    h: stream.heli || undefined,
    l: Math.round(stream.oneWay * 1000) || undefined,
    k: clock.ready ? clock.stamp(steppedAt) : undefined,
    ...(match.qn && stream.qnExtra),
  });
  if (now - stream.pingAt >= (stream.pingN < PING.warmUps ? PING.earlyGapMs : PING.gapMs)) ping(mp);
}

/** What a state was late by is taken off the next wait, or the rate would fall to a divisor of the frame rate. */
function nextStateIn({ stream, clock }: MpClient, players: number): number {
  if (!clock.ready) return 1 / earlyStateRate(players);
  const period = 1 / stateRate(players, 1 / stream.dtAvg, clock.rttJitter);
  return clamp(stream.stateTimer + period, 0, period);
}

function motionOf({ d, x, v, b, st }: CarReport): CarReport {
  return { d: roundTo(d, 2), x: roundTo(x, 2), v: roundTo(v, 2), b, st };
}

export function sendBot(mp: MpClient, id: number, dt: number, car: CarReport, force = false): void {
  if (!mp.match) return;
  const { botTimers } = mp.stream;
  const wait = (botTimers.get(id) ?? 0) - dt;
  const isDue = wait <= 0 || force;
  botTimers.set(id, isDue ? 1 / botStateRate(mp.match.players.length) : wait);
  if (isDue) send(mp, { t: 'botState', id, ...motionOf(car) });
}

/** A change goes out with the next frame: a flash is over sooner than a period. */
export function setLights({ stream }: MpClient, flashing: boolean, colourIndex: number): void {
  if (stream.lights.f === flashing && stream.lights.hc === colourIndex) return;
  stream.lights.f = flashing;
  stream.lights.hc = colourIndex;
  stream.stateTimer = 0;
}

/** Where little is said, only an answer shows that the link is alive. */
export function askForWord(mp: MpClient): void {
  if (performance.now() - Math.max(mp.heardAt, mp.stream.pingAt) >= PING.gapMs) ping(mp);
}

function ping(mp: MpClient): void {
  mp.stream.pingAt = performance.now();
  mp.stream.pingN++;
  send(mp, { t: 'ping', c: roundTo(mp.stream.pingAt, 1), k: 1 });
}

/** A few pings in a row, so that the clock is good before anything depends on it. */
export function warmClock(mp: MpClient): void {
  const socket = mp.ws;
  const pingAgain = (left: number): void => {
    if (mp.ws !== socket || !isOpen(mp)) return;
    ping(mp);
    if (left > 1) mp.stream.warmTimer = setTimeout(pingAgain, PING.warmUpGapMs, left - 1);
  };
  clearTimeout(mp.stream.warmTimer);
  pingAgain(PING.warmUps);
}

export function hearPong(mp: MpClient, sentAt: number, relayTime: number): void {
  if (sentAt <= 0) return;
  const { stream } = mp;
  const now = performance.now();
  mp.clock.add(sentAt, now, relayTime);
  const rtt = roundTo(now - sentAt, 1);
  countRoundTrip(mp.net, rtt);
  if (rtt < 0 || rtt >= LATENCY.slowestTripMs) return;
  keepLast(stream.latRtt, rtt, LATENCY.tripsKept);
  stream.oneWay = Math.min(LATENCY.longestOneWay, percentile(stream.latRtt, 0.5) / 2000);
}
