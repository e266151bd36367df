/**
 * Chooses the display mode for a race in the Android app: it asks, checks that the system obeyed, judges the mode by
 * the frames that follow, and remembers which held. In the menu the display gets its own rate back.
 */
import { numberIn } from '@/base/fields';
import {
  ABOVE_60_HZ,
  fastHz,
  hzFrameMs,
  hzNear60Multiple,
  isSameMode,
  type RefreshRatePort,
  refreshRatePort,
} from './refreshRates';

export interface HzFrame {
  now: number;
  /** The interval since the frame before, in ms. */
  iv: number;
  /** A race is running and was drawn. */
  valid: boolean;
  /** The game is not in the menu. */
  race: boolean;
  /** Frames a second; 0 for no cap. */
  cap: number;
  /** Steady pacing is on. */
  steady: boolean;
  /** The display's period as the game measures it, in ms. */
  P: number;
}

declare global {
  interface Window {
    /** For trying modes by hand from a remote console. */
    CorvenaNative?: object;
  }
}

const NO_CHANGE = 0;
const PHASE = { idle: 0, asked: 1, running: 2 } as const;
const POLL_MS = { confirming: 300, otherwise: 2000 } as const;
/** A report from before the display has settled says nothing about the request. */
const REQUEST = { settleMs: 400, patienceMs: 4000, toleranceHz: 4, giveBackAfterMs: 800 } as const;
const LEAST_PLAUSIBLE_HZ = 20;
const MOST_FAILURES = 2;
/** Factors are of the interval that the mode should give. */
const JUDGING = {
  windowMs: 1000,
  missFactor: 1.5,
  keepsUpFactor: 1.12,
  goodFactor: 1.08,
  goodMissShare: 0.1,
  heldAfterMs: 10_000,
  try60AfterMs: 3000,
  /** At 120 Hz a slower game is paced better than it would be at 60. */
  try60FromFps: 57,
  verySlowFactor: 1.55,
  slow: { graceMs: 6000, badWindows: 3 },
  verySlow: { graceMs: 3000, badWindows: 2 },
} as const;

export class RefreshRateManager {
  /** Null until the plugin has answered. */
  modes: number[] | null = null;
  has60 = false;
  fast = 0;
  /** The rate asked for, 0 for none, and why. */
  want = 0;
  why: '' | 'cap' | 'best' | 'try' = '';
  phase: (typeof PHASE)[keyof typeof PHASE] = PHASE.idle;
  /** When the phase or the judging began. */
  since = 0;
  /** The pacer was told again once the display had settled. */
  retuned = false;
  /** The display's own rate, and the one that it is believed to run at. */
  native = 0;
  cur = 0;
  /** The last rate reported, and when that report was asked for. */
  disp = 0;
  dispAt = -Infinity;
  askAt = -Infinity;
  pollAt = 0;
  polling = false;
  /** The system ignored a request, and is not asked again. */
  refused = false;
  menuAt = 0;
  /** The first decision of this race was taken. */
  started = false;
  /** Rates that held, failures by rate, and the rates that failed in this race. */
  readonly ok = new Set<number>();
  readonly fail = new Map<number, number>();
  readonly tried = new Set<number>();
  /** The judging window; `bad` counts bad windows in a row and `okMs` the time of the good ones. */
  readonly w = { t0: 0, n: 0, sum: 0, miss: 0, bad: 0, okMs: 0 };

  constructor(readonly port: RefreshRatePort) {
    void learnModes(this);
  }
}

/** Null outside the Android app. */
export function makeRefreshRateManager(): RefreshRateManager | null {
  const port = refreshRatePort();
  if (!port) return null;
  const setRefreshRate = (hz: unknown) => port.set(numberIn(hz, 0, Infinity, 0));
  // Unlike an assignment, this does not throw where the app has made the name read-only.
  Reflect.set(window, 'CorvenaNative', { ...window.CorvenaNative, setRefreshRate, getRefreshRate: port.info });
  return new RefreshRateManager(port);
}

async function learnModes(manager: RefreshRateManager): Promise<void> {
  const { hz, modes } = await manager.port.info();
  takeReport(manager, hz, 0);
  manager.has60 = modes.some((mode) => isSameMode(mode, 60));
  manager.fast = fastHz(modes);
  manager.modes = modes;
}

function takeReport(manager: RefreshRateManager, hz: number, askedAt: number): void {
  if (hz <= 0) return;
  manager.disp = hz;
  manager.dispAt = askedAt;
}

async function poll(manager: RefreshRateManager, now: number, everyMs: number): Promise<void> {
  manager.polling = true;
  takeReport(manager, (await manager.port.info()).hz, now);
  manager.polling = false;
  manager.pollAt = now + everyMs;
}

/** A display that has never told its rate is not to be switched: nobody could see whether it obeys. */
function hasFreshReport({ disp, dispAt, askAt }: RefreshRateManager): boolean {
  return disp > 0 && dispAt >= askAt + REQUEST.settleMs;
}

function mayTry(manager: RefreshRateManager, hz: number): boolean {
  return !manager.tried.has(hz) && (manager.fail.get(hz) ?? 0) < MOST_FAILURES;
}

/** The rate to pace by; 0 while it is unknown. */
export function screenHz(manager: RefreshRateManager): number {
  return !hasFreshReport(manager) && manager.cur > 0 ? manager.cur : manager.disp;
}

/** Once a frame. Answers the rate that the pacer must now be tuned to, or 0 for no change. */
export function stepRefreshRate(manager: RefreshRateManager, frame: HzFrame): number {
  if (!manager.modes) return NO_CHANGE;
  const confirming = frame.race && manager.phase === PHASE.asked;
  if (!manager.polling && frame.now >= manager.pollAt) {
    void poll(manager, frame.now, confirming ? POLL_MS.confirming : POLL_MS.otherwise);
  }
  if (!frame.race) return restInMenu(manager, frame.now);

  manager.menuAt = 0;
  const measuredHz = frame.P > 0 ? 1000 / frame.P : 0;
  if (manager.want === 0) learnNativeRate(manager, measuredHz);
  if (manager.refused || manager.native === 0 || (!manager.has60 && manager.fast === 0)) return NO_CHANGE;
  if (confirming) return confirm(manager, frame.now, measuredHz);
  if (!manager.started) return hasFreshReport(manager) ? chooseForRace(manager, frame) : NO_CHANGE;
  return manager.why !== 'cap' && frame.steady ? judge(manager, frame) : NO_CHANGE;
}

/** A short stay in the menu between two races is not worth two switches. */
function restInMenu(manager: RefreshRateManager, now: number): number {
  if (manager.started) manager.tried.clear();
  manager.started = false;
  manager.w.t0 = manager.w.bad = 0;
  if (manager.want === 0) return NO_CHANGE;
  manager.menuAt ||= now;
  return now - manager.menuAt >= REQUEST.giveBackAfterMs ? ask(manager, 0, now) : NO_CHANGE;
}

function learnNativeRate(manager: RefreshRateManager, measuredHz: number): void {
  const reported = manager.disp > LEAST_PLAUSIBLE_HZ ? manager.disp : 0;
  const rate = (hasFreshReport(manager) ? reported : 0) || manager.native || reported || measuredHz;
  if (rate > LEAST_PLAUSIBLE_HZ) manager.native = manager.cur = Math.round(rate);
}

function restartJudging(manager: RefreshRateManager, now: number): void {
  manager.since = now;
  manager.w.t0 = manager.w.bad = manager.w.okMs = 0;
}

function ask(manager: RefreshRateManager, hz: number, now: number, why: RefreshRateManager['why'] = ''): number {
  const target = hz || manager.native;
  const changes = target !== manager.cur;
  manager.want = hz;
  manager.why = hz > 0 ? why : '';
  manager.phase = hz === 0 ? PHASE.idle : changes ? PHASE.asked : PHASE.running;
  manager.cur = target;
  manager.askAt = now;
  manager.pollAt = now + REQUEST.settleMs;
  manager.retuned = false;
  manager.menuAt = 0;
  restartJudging(manager, now);
  void manager.port.set(hz);
  return changes ? target : NO_CHANGE;
}

function chooseForRace(manager: RefreshRateManager, { now, cap, steady }: HzFrame): number {
  const { has60, native, fast, ok } = manager;
  manager.started = true;
  manager.since = now;
  manager.w.okMs = 0;
  const capDivides60 = cap >= 1 && 60 % cap === 0;
  if (has60 && native > ABOVE_60_HZ && capDivides60 && mayTry(manager, 60)) return ask(manager, 60, now, 'cap');
  const best = [60, fast].find((hz) => ok.has(hz));
  return steady && best && best !== native ? ask(manager, best, now, 'best') : NO_CHANGE;
}

function confirm(manager: RefreshRateManager, now: number, measuredHz: number): number {
  const elapsedMs = now - manager.since;
  if (!manager.retuned && elapsedMs >= REQUEST.settleMs) {
    manager.retuned = true;
    return manager.cur === manager.native ? NO_CHANGE : manager.cur;
  }
  const fresh = hasFreshReport(manager);
  if (!fresh && elapsedMs < REQUEST.patienceMs) return NO_CHANGE;
  if (Math.abs((fresh ? manager.disp : measuredHz) - manager.cur) > REQUEST.toleranceHz) {
    manager.refused = true;
    return ask(manager, 0, now);
  }
  manager.phase = PHASE.running;
  restartJudging(manager, now);
  return NO_CHANGE;
}

function judge(manager: RefreshRateManager, { now, iv, valid }: HzFrame): number {
  const { w } = manager;
  if (valid && w.t0 > 0) {
    w.n++;
    w.sum += iv;
    if (iv > JUDGING.missFactor * hzFrameMs(manager.cur)) w.miss++;
    if (now - w.t0 < JUDGING.windowMs) return NO_CHANGE;
  }
  const complete = valid && w.t0 > 0;
  const averageMs = w.sum / w.n;
  const missShare = w.miss / w.n;
  w.t0 = valid ? now : 0;
  w.n = w.sum = w.miss = 0;
  return complete ? judgeWindow(manager, now, averageMs, missShare) : NO_CHANGE;
}

function judgeWindow(manager: RefreshRateManager, now: number, averageMs: number, missShare: number): number {
  const { w, cur } = manager;
  const expectedMs = hzFrameMs(cur);
  const keepsUp = manager.want === 0 && averageMs <= (1000 / cur) * JUDGING.keepsUpFactor;
  const patience = averageMs > expectedMs * JUDGING.verySlowFactor ? JUDGING.verySlow : JUDGING.slow;
  if (keepsUp || now - manager.since < patience.graceMs) {
    w.bad = 0;
    return NO_CHANGE;
  }
  const try60 = isWorthTrying60(manager, 1000 / averageMs);
  if (averageMs > expectedMs * JUDGING.goodFactor || missShare > JUDGING.goodMissShare) {
    return ++w.bad < patience.badWindows ? NO_CHANGE : leaveFailedMode(manager, now, try60);
  }
  w.bad = 0;
  w.okMs += JUDGING.windowMs;
  if (w.okMs >= JUDGING.heldAfterMs) manager.ok.add(cur);
  return try60 && w.okMs >= JUDGING.try60AfterMs ? ask(manager, 60, now, 'try') : NO_CHANGE;
}

function isWorthTrying60(manager: RefreshRateManager, fps: number): boolean {
  const pacedBetterNow = hzNear60Multiple(manager.cur) && fps < JUDGING.try60FromFps;
  return manager.cur !== 60 && manager.has60 && fps <= ABOVE_60_HZ && !pacedBetterNow && mayTry(manager, 60);
}

function leaveFailedMode(manager: RefreshRateManager, now: number, try60: boolean): number {
  const { cur, fast, fail } = manager;
  manager.w.bad = 0;
  fail.set(cur, (fail.get(cur) ?? 0) + 1);
  manager.ok.delete(cur);
  manager.tried.add(cur);
  if (cur === 60 && fast > 0 && mayTry(manager, fast)) {
    return ask(manager, fast === manager.native ? 0 : fast, now, 'try');
  }
  if (try60) return ask(manager, 60, now, 'try');
  return manager.want > 0 ? ask(manager, 0, now) : NO_CHANGE;
}

/** A snapshot for the performance report. */
export function refreshStats(manager: RefreshRateManager) {
  return {
    pedido: manager.want,
    nativa: manager.native,
    tela: Math.round(manager.disp) || undefined,
    fase: manager.phase,
    motivo: manager.why,
    seguraram: [...manager.ok],
    falhas: Object.fromEntries(manager.fail),
    recusou: manager.refused,
    modos: manager.modes,
  };
}
