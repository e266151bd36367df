// One heat of the meet, as a race of the relay. Times, laps and drift points are the driver's own, but never better than
// what the relay saw of the car.
import type { MeetResult, MeetRoom, MeetTrial } from '@/group/meet/meetRecords';
import { TRIAL_RULES, type TrialRules } from '@/group/meet/meetTrials';
import { DRIFT_MODEL_TUNING } from '@/player/drift/driftModelTuning';
import type { Heard } from '../../online/frames/clientFrames';
import type { RoadFeatures } from '../../online/frames/serverFrames';
import type { Contest, RaceResult } from '../../online/race/contest';
import type { Race } from '../../online/race/Race';
import type { Racer } from '../../online/race/Racer';
import type { RaceRules } from '../../online/race/raceRules';
import { quickestTime } from '../../runs/fastestCar';
import { SECOND_MS } from '../../time/calendar';

/** The last state before a line may lie this far before it, and its time this long before it was told. */
const LINE = { metresShort: 30, secondsEarly: 0.6 } as const;
/** Whoever came no farther has not started. */
const STARTED_METRES = 5;

const { pontos: POINTS, giro360: SPIN } = DRIFT_MODEL_TUNING;
/** What the longest chain brings at most: a second of sliding, and a spin beside another car. */
const MOST_POINTS = {
  aSecond:
    POINTS.multMax *
    (POINTS.porSegundo * POINTS.velAltaFator * (1 + POINTS.estabilidade) * POINTS.muroFator +
      SPIN.pontos / SPIN.espera),
  atOnce: POINTS.multMax * (SPIN.pontos + POINTS.tavexoPontos),
} as const;

interface Run {
  /** When the last line was crossed, on the race's clock. */
  lapEnd: number;
  laps: number;
  bestLap?: number;
  time?: number;
  points: number;
  /** Why the game's own account of the end was not taken. */
  why?: 'recusado' | 'distancia';
}

export class Heat implements Contest {
  readonly road: RoadFeatures = { fx: { biomes: false, perf: true } };
  race: Race | null = null;
  private readonly trial: TrialRules;
  private readonly runs = new Map<Racer, Run>();
  /** Of a lap race, all its laps. */
  private readonly goal: number;

  constructor(
    readonly prova: MeetTrial,
    readonly seed: number,
    /** A broken one is to be driven again. What it has brought until then stands. */
    private readonly decided: (results: ReadonlyMap<number, MeetResult>, isBroken: boolean) => void,
  ) {
    this.trial = TRIAL_RULES[prova];
    const { goal, lap = 0, laps = 0 } = this.trial;
    this.goal = goal || lap * laps;
  }

  rules(): RaceRules {
    return {
      goal: this.goal,
      compare: (a, b) => b.driven - a.driven,
      judge: (seconds) => seconds >= this.trial.longestS,
      hadMark: () => false,
    };
  }

  matchFields() {
    const { name: _, cars: __, longestS: ___, ...shown } = this.trial;
    // The line of a circuit is crossed again and again, so the game itself ends those heats.
    return { goal: shown.goal, qn: { prova: this.prova, ...shown } };
  }

  /** What the pit is told of the cars on the track. */
  get shown(): MeetRoom['heat'] {
    const { kind } = this.trial;
    return (this.race?.racers ?? []).map((racer) => {
      const { time, points, laps } = this.runOf(racer);
      const { name } = racer.car.entry;
      if (kind === 'drift') return { name, pts: points };
      return kind === 'voltas' ? { name, laps: Math.min(laps + 1, this.trial.laps ?? 1) } : { name, time };
    });
  }

  note(race: Race, racer: Racer, { p = 0 }: Heard<'state'>, now: number): void {
    if (this.trial.kind === 'drift') this.takePoints(racer, p, (now - race.goAt) / SECOND_MS);
  }

  hear(race: Race, racer: Racer, frame: Heard, now: number): void {
    const { lap, laps = 0 } = this.trial;
    const run = this.runOf(racer);
    if (frame.t !== 'lap' || !lap || racer.reason !== null || frame.k !== run.laps + 1 || frame.k > laps) return;
    const seconds = (now - race.goAt) / SECOND_MS;
    const end = racer.crossedAt(frame.k * lap, run.lapEnd + frame.time, seconds, LINE.secondsEarly);
    // Of the lap before, the end may have been heard of late.
    const time = Math.max(frame.time, end - run.lapEnd);
    const ok =
      racer.d >= frame.k * lap - LINE.metresShort &&
      time >= racer.fastest.secondsBetween(run.laps * lap, frame.k * lap);
    run.laps++;
    run.lapEnd = end;
    if (ok) run.bestLap = Math.min(time, run.bestLap ?? time);
    racer.player?.send({ t: 'qn', now, ev: 'volta', k: frame.k, ok, time, best: run.bestLap ?? 0 });
  }

  takeDone(race: Race, racer: Racer, { reason, time, pts = 0 }: Heard<'done'>, now: number): boolean {
    if (reason !== 'finish') return false;
    const seconds = (now - race.goAt) / SECOND_MS;
    const { kind, dur = 0 } = this.trial;
    const run = this.runOf(racer);
    if (kind === 'drift') {
      if (seconds >= dur / SECOND_MS - LINE.secondsEarly) this.takePoints(racer, pts, seconds);
      else run.why = 'recusado';
    } else if (racer.driven < this.goal - LINE.metresShort) run.why = 'distancia';
    else if (kind === 'tempo') this.takeTime(racer, racer.crossedAt(this.goal, time, seconds, LINE.secondsEarly));
    racer.end('finish', run.time ?? seconds);
    return true;
  }

  settle(_: Race, { order, seconds, fallen }: RaceResult): void {
    const results = order.map((racer) => [racer.accountId ?? 0, this.resultOf(racer, seconds)] as const);
    this.decided(new Map(results), fallen.length > 0);
  }

  private takeTime(racer: Racer, time: number): void {
    const run = this.runOf(racer);
    if (time >= quickestTime(racer.fastest.power, this.goal)) run.time = time;
    else run.why = 'recusado';
  }

  private takePoints(racer: Racer, points: number, seconds: number): void {
    const run = this.runOf(racer);
    if (points > MOST_POINTS.atOnce + MOST_POINTS.aSecond * Math.max(0, seconds)) run.why = 'recusado';
    else run.points = Math.max(run.points, Math.round(points));
  }

  private resultOf(racer: Racer, endedAt: number): MeetResult {
    const { prova } = this;
    const { why, time, bestLap, laps, points } = this.runOf(racer);
    if (!why && !racer.isImpossible) {
      if (bestLap) return { ok: true, prova, time: bestLap, voltas: laps };
      if (time) return { ok: true, prova, time };
      if (points > 0) return { ok: true, prova, pts: points };
    }
    return { ok: false, prova, why: why ?? faultOf(racer, endedAt) };
  }

  private runOf(racer: Racer): Run {
    const run = this.runs.get(racer) ?? { lapEnd: 0, laps: 0, points: 0 };
    this.runs.set(racer, run);
    return run;
  }
}

function faultOf({ reason, isImpossible, isCutOff, driven, time }: Racer, endedAt: number): string {
  if (isImpossible) return 'recusado';
  if (reason === 'left' && isCutOff) return 'caiu';
  if (driven < STARTED_METRES) return 'wo';
  return reason === 'end' && time === endedAt ? 'tempo' : (reason ?? 'end');
}
