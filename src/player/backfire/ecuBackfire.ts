/** The backfire of a tuned ECU: each kit has a pattern of its own, the same after every start of the game. */
import { lerp } from '@/base/maths';
import { drawWithin, seededRandom } from '@/base/seededGenerators';
import type { BackfireGenerator } from '../BackfireGenerator';
import type { BackfireFrame, Bang } from './bangs';

type Range = readonly [least: number, most: number];

/** One bang, always with flame. */
interface Shot {
  power: Range;
  burst?: number;
  /**
   * Left out, the shot fires every time.
   */
  chance?: number;
}

/** An overrun; a silent one only spits flame, while its sound comes from the burst of a shot. */
interface Run {
  seconds: Range;
  /**
   * The shortest wait between pops; each wait is this times a draw from 1 to 2, so 0.06 gives 0.06
   * to 0.12 s.
   */
  gap: number;
  flameChance: number;
  power: Range;
  silent?: boolean;
}

/**
 * A reaction that a kit leaves out stays quiet, except `launch`: without it the plain exhaust
 * takes over on the limiter.
 */
interface EcuKit {
  lift?: { shot?: Shot; run?: Run };
  release?: { shot?: Shot; run?: Run };
  upshift?: Shot;
  downshift?: Shot;
  launch?: { shot: Shot; gap: Range };
  /** One heavy shot, a while after a lift or a release. */
  delayed?: { shot: Shot; delay: Range; cooldown: number };
}

const FULL_SHOT: Shot = { power: [1, 1] };
const ECU_KITS: Readonly<Record<string, EcuKit>> = {
  // leve
  a: {
    lift: { run: { seconds: [0.5, 0.9], gap: 0.06, flameChance: 0.35, power: [0.35, 0.65] } },
    release: { run: { seconds: [0.25, 0.25], gap: 0.05, flameChance: 0.5, power: [0.4, 0.7] } },
  },
  // forte
  b: {
    lift: { run: { seconds: [0.9, 1.5], gap: 0.17, flameChance: 0.95, power: [0.75, 1] } },
    release: { run: { seconds: [0.55, 0.55], gap: 0.15, flameChance: 1, power: [0.8, 1] } },
    upshift: { power: [0.7, 0.9], chance: 0.4 },
  },
  // rajada
  c: {
    lift: {
      shot: { power: [0.7, 1], burst: -1 },
      run: { seconds: [1.6, 1.6], gap: 0.08, flameChance: 0.7, power: [0.4, 0.8], silent: true },
    },
    release: { shot: { power: [0.9, 0.9], burst: 0.6 } },
    upshift: { power: [0.8, 0.8], burst: 0.35 },
    downshift: { power: [0.7, 0.7], burst: 0.3, chance: 0.5 },
  },
  // 3step
  d: {
    lift: { run: { seconds: [0.45, 0.6], gap: 0.2, flameChance: 1, power: [0.8, 1] } },
    release: { shot: FULL_SHOT },
    launch: { shot: { power: [0.7, 1] }, gap: [0.2, 0.36] },
  },
  // pipoca
  e: {
    lift: {
      shot: { power: [0.7, 1], burst: -1 },
      run: { seconds: [0.85, 0.85], gap: 0.1, flameChance: 0.4, power: [0.4, 0.8], silent: true },
    },
    release: { shot: { power: [0.9, 0.9], burst: 0.5 } },
    downshift: { power: [0.7, 0.7], burst: 0.4 },
  },
  // bazuca
  f: { delayed: { shot: FULL_SHOT, delay: [1, 1.3], cooldown: 1.2 } },
};

const SEED = 60431;
const RUN = { firstPop: [0.01, 0.05], gapSpread: [1, 2], lastPower: 0.55, cutFromSeconds: 0.3 } as const;

export class EcuState {
  /**
   * A stream apart from `Math.random`. The pattern depends on the order of the draws, so an added
   * or moved draw changes all that follow.
   */
  readonly random = seededRandom(SEED);
  /**
   * Set when a kit starts an overrun and kept after it ends; `pop` reads its pattern from here.
   */
  run: Run | null = null;
  /** Seconds until the delayed shot, null when none is waiting. */
  shotIn: number | null = null;
  cooldown = 0;
}

/** Answers false when the fitted kit leaves this step to the plain exhaust. */
export function updateEcu(generator: BackfireGenerator, dt: number, frame: BackfireFrame): boolean {
  if (!Object.hasOwn(ECU_KITS, generator.ecu)) return false;
  const kit = ECU_KITS[generator.ecu];
  if (frame.launch) {
    // The kit is tested first because `launchDue` counts the timer down: without a launch pattern
    // the plain exhaust does that itself, and the timer would run twice as fast.
    if (kit.launch && generator.launchDue(dt)) {
      fire(generator, kit.launch.shot, 'launch');
      generator.launchTimer = drawWithin(generator.ecuState.random, kit.launch.gap);
    }
    // True between shots as well, or the plain exhaust would fill the gaps.
    return kit.launch !== undefined;
  }

  const { changes, overrun } = generator;
  if (kit.delayed) waitForShot(generator, kit.delayed, dt, frame);
  if (changes.lifted) react(generator, kit.lift);
  // Comes after the lift so that, when both fall in one step, the release's run replaces the
  // lift's. Kit "a" then crackles for 0.25 s rather than 0.5 to 0.9 s.
  if (changes.nitroReleased) react(generator, kit.release);
  // Judged by the full length, not by what is left: the 0.25 s release of kit "a" may finish, its
  // lift run may not.
  if (changes.pulling) overrun.cutIfLongerThan(RUN.cutFromSeconds);
  if (overrun.advance(dt)) pop(generator);
  if (changes.shiftedUp) fire(generator, kit.upshift, 'shift');
  if (changes.shiftedDown) fire(generator, kit.downshift, 'shift');
  return true;
}

function fire(generator: BackfireGenerator, shot: Shot | undefined, source: Bang['source']): void {
  const { bangs, ecu, ecuState, settings } = generator;
  // A chance of 0.4 fires on draws below 0.4. Shots without a chance take no draw for it.
  if (!shot || (shot.chance !== undefined && ecuState.random() >= shot.chance)) return;
  const power = drawWithin(ecuState.random, shot.power);
  // Flame follows `liftFlames`; the sound does not depend on `pops`.
  bangs.push({ power, flame: settings.liftFlames, sound: true, source, ecu, burst: shot.burst });
}

/**
 * The shot goes off at once, while the run only sets up the overrun, replacing one still going,
 * and leaves the pops to later steps.
 */
function react(generator: BackfireGenerator, reaction: EcuKit['lift']): void {
  const { ecuState, overrun } = generator;
  fire(generator, reaction?.shot, 'lift');
  if (!reaction?.run) return;
  ecuState.run = reaction.run;
  overrun.start(drawWithin(ecuState.random, reaction.run.seconds), drawWithin(ecuState.random, RUN.firstPop));
}

function pop({ bangs, ecu, ecuState: { random, run }, overrun, settings }: BackfireGenerator): void {
  // The overrun is shared with the plain exhaust, which starts it without setting a run.
  if (!run) return;
  // Pops fade towards 0.55 of their draw: halfway through, a draw of 0.8 gives 0.8 × 0.775 = 0.62.
  const power = drawWithin(random, run.power) * lerp(RUN.lastPower, 1, overrun.strength);
  // Draws before looking at the setting, so switching flames off leaves the rest of the pattern as
  // it was.
  const flame = random() < run.flameChance && settings.liftFlames;
  bangs.push({ power, flame, sound: !run.silent, source: 'lift', ecu });
  overrun.nextPop = run.gap * drawWithin(random, RUN.gapSpread);
}

function waitForShot(
  generator: BackfireGenerator,
  delayed: NonNullable<EcuKit['delayed']>,
  dt: number,
  frame: BackfireFrame,
): void {
  const { changes, ecuState: state } = generator;
  state.cooldown = Math.max(0, state.cooldown - dt);
  // A second lift while a shot is waiting keeps the first delay.
  if (changes.lifted || changes.nitroReleased) state.shotIn ??= drawWithin(state.random, delayed.delay);
  // Must follow the line above: nitro released with the throttle still down sets a delay, which is
  // cleared here in the same step.
  if (frame.throttle || frame.boosting) state.shotIn = null;
  if (state.shotIn === null) return;
  state.shotIn -= dt;
  if (state.shotIn > 0) return;
  state.shotIn = null;
  // A shot that comes due during the cooldown is dropped, not postponed; it takes another lift or
  // release to get one.
  if (state.cooldown > 0) return;
  state.cooldown = delayed.cooldown;
  fire(generator, delayed.shot, 'lift');
}
