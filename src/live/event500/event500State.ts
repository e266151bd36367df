/**
 * The 500 km run as this device knows it. The server reports it now and then; in between the leader drives on at the
 * last speed. The clock behind that stands still while nobody sees the game, so the event neither runs ahead nor ends.
 */
import { asRecord, isFiniteNumber, numberIn, oneOf, textOr } from '@/base/fields';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { devParam } from '@/shell/launch/devParams';
import { E5_REPORT_S, E5_RUN, type E5Phase, type E5State } from './event500Records';

const NAME_MAX = 20;
const SPEED_MAX = 200;
const MORE_MAX = 99;
const DEMO = { name: 'Piloto', speedMax: 5000, crashS: 14 } as const;

/** The run of a developer's own page address. */
interface Demo extends Pick<E5State, 'n' | 'd' | 'v' | 'more'> {
  crashS: number;
  startMs: number;
}

const held = {
  report: null as E5State | null,
  reportedAtMs: 0,
  /** Names are compared without their letter case. */
  reportedName: '',
  localName: '',
  localM: 0,
  /** As it was last given. */
  localNameGiven: '',
  paused: false,
};
/** What readers get. It is asked for in every frame, so it is one record that changes. */
const shown: E5State = { n: '', d: 0, v: 0, st: 'live', more: 0 };

/** Counts only the time in which the game is seen and runs. */
const clock = once(() => {
  let unseenMs = 0;
  let unseenSince: number | null = null;
  const follow = () => {
    const isUnseen = held.paused || document.hidden;
    if (isUnseen === (unseenSince !== null)) return;
    if (unseenSince !== null) unseenMs += performance.now() - unseenSince;
    unseenSince = isUnseen ? performance.now() : null;
  };
  document.addEventListener('visibilitychange', follow);
  follow();
  return { follow, now: () => (unseenSince ?? performance.now()) - unseenMs };
});

const demo = once((): Demo | null => {
  const km = Number(devParam('evento500'));
  if (!(km > 0)) return null;
  const crash = devParam('cai');
  return {
    n: textOr(devParam('nome'), NAME_MAX, '') || DEMO.name,
    d: Math.min(km * 1000, E5_RUN.toM),
    v: clamp(Number(devParam('v')) || 0, 0, DEMO.speedMax),
    more: Math.max(0, Math.trunc(Number(devParam('mais')) || 0)),
    crashS: crash === undefined ? Infinity : Number(crash) > 1 ? Number(crash) : DEMO.crashS,
    startMs: clock().now(),
  };
});

/** A developer watches a made-up run, so the server is neither asked nor told. */
export const e5DemoOn = (): boolean => demo() !== null;

/** Takes the server's report; none, or one without a runner, ends the event. */
export function setE5State(report: unknown): void {
  if (e5DemoOn()) return;
  const { n, d, v, st, more } = asRecord(report);
  const hasRunner = typeof n === 'string' && n !== '' && isFiniteNumber(d);
  held.reportedAtMs = clock().now();
  held.report = hasRunner
    ? {
        n: n.slice(0, NAME_MAX),
        d: clamp(d, E5_RUN.fromM, E5_RUN.toM),
        v: numberIn(v, 0, SPEED_MAX, 0),
        st: oneOf(st, ['boom', 'end'], 'live'),
        more: Math.trunc(numberIn(more, 0, MORE_MAX, 0)),
      }
    : null;
  held.reportedName = held.report?.n.toLowerCase() ?? '';
}

/** The player's own run, whose distance is known exactly. */
export function setE5Local(name: string | null | undefined, distance: number | null | undefined): void {
  held.localM = name && isFiniteNumber(distance) ? distance : 0;
  if (!name || name === held.localNameGiven) return;
  held.localNameGiven = name;
  held.localName = name.toLowerCase();
}

export function setE5Paused(paused: boolean): void {
  held.paused = paused;
  clock().follow();
}

/** The event as it is now, or none. The record is the same one at every call. */
export function e5State(): Readonly<E5State> | null {
  const scenario = demo();
  return scenario ? demoState(scenario) : reportedState();
}

function demoState({ n, d, v, more, crashS, startMs }: Demo): E5State | null {
  const ageS = (clock().now() - startMs) / 1000;
  const reached = Math.min(d + v * Math.min(ageS, crashS), E5_RUN.toM);
  if (reached < E5_RUN.fromM) return null;
  return show(n, reached, v, ageS >= crashS ? 'end' : reached >= E5_RUN.toM ? 'boom' : 'live', more);
}

function reportedState(): E5State | null {
  if (!held.report) return null;
  const ageS = (clock().now() - held.reportedAtMs) / 1000;
  if (ageS > E5_REPORT_S.trustedFor) {
    held.report = null;
    return null;
  }
  const { n, d, v, st, more } = held.report;
  return show(n, st === 'live' ? liveDistance(held.report, ageS) : d, v, st, more);
}

function liveDistance({ d, v }: E5State, ageS: number): number {
  const isOwnRun = held.localM >= E5_RUN.fromM && held.localName === held.reportedName;
  return Math.min(isOwnRun ? held.localM : d + v * Math.min(ageS, E5_REPORT_S.aheadAtMost), E5_RUN.toM);
}

function show(n: string, d: number, v: number, st: E5Phase, more: number): E5State {
  shown.n = n;
  shown.d = d;
  shown.v = v;
  shown.st = st;
  shown.more = more;
  return shown;
}
