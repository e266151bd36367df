/**
 * The coach of a first run. It gives one lesson at a time, drives for a player who hesitates, and hands the wheel
 * back at the first touch. Every lesson passed is stored, so that a run that was cut short goes on where it stopped.
 */
import type { Settings } from '@/shell/settings/settings';
import { trackOnce } from '@/site/ads/installAttribution';
import { assist, CoachAssist, type RoadView } from './coachAssist';
import { render } from './coachBox';
import {
  COACH_DEMO_SECONDS,
  COACH_IDLE_SECONDS,
  type CoachStep,
  type Lesson,
  ONB_CHASE_HOLD,
  ONB_POPUP_RACES,
  ONB_STEP_TIMEOUT,
  ONB_STEPS,
  readOnboardState,
  saveOnboardState,
} from './onboardState';

export interface CoachStart {
  /** The player must hold the throttle. */
  manual: boolean;
  steerMode: Settings['steer'];
  device: 'keys' | 'pad' | 'touch';
  chase: boolean;
  /** The run is filmed, and ends in a tunnel. */
  film: boolean;
}

/** What the player does in this step. */
export class CoachInput {
  steer = 0;
  throttle = false;
  boost = false;
  brake = false;
  /** Their own flash of the headlights, not a demonstration's. */
  flash = false;
  /** The nitro burns. */
  boosting = false;
  manual = false;
}

export class CoachView implements RoadView {
  px = 0;
  cars: RoadView['cars'] = [];
  /** How many cars have ever moved aside for a flash. */
  yields = 0;
  /** Metres to the film's tunnel; −1 without one. */
  tunnel = -1;
  inTunnel = false;
}

export interface CoachHost {
  /** A step begins, a demonstration starts or ends, or the hold is released. */
  onStep(step: CoachStep, demo: boolean): void;
  onFillBoost(): void;
  onFlash(on: boolean): void;
  onDone(wasReplay: boolean): void;
  /** The first race has ended with the tutorial done. */
  onUnlock(): void;
}

const NO_DEMO = -1;
const LEARNERS_TRAFFIC = 0.45;
const STEERS = { atAll: 0.15, clearly: 0.3 } as const;
/** In seconds. */
const PASSES_AFTER = { pedal: 1.2, eachSide: 0.04, go: 4, goInReplay: 2.6, goAfterSkip: 1.8 } as const;
const TUNNEL_SHOWN_BY_M = 50;

/** How far the player has come with the step at hand. Times are in seconds. */
class StepProgress {
  stepT = 0;
  /** Of the step's action: throttle, nitro, or staying ahead. */
  held = 0;
  left = 0;
  right = 0;
  idle = 0;
  demoT = NO_DEMO;
  /** The player took over from a demonstration. */
  ceded = false;
  /** The count of yields when the step began. */
  yields0 = Number.POSITIVE_INFINITY;
  /** The distance that the box names; −1 for none. */
  tunnelLeft = -1;
  /** The lanes that a demonstration makes for, and whether it is on its way back. */
  laneGoal: number | null = null;
  laneBack = false;
  dodgeGoal: number | null = null;
}

export class Onboarding {
  readonly data = readOnboardState();
  /** The player asked for the tutorial again; the next start takes this up. */
  armed = false;
  /** This run repeats a finished tutorial, and stores nothing. */
  replay = false;
  /** The tutorial has been driven, and the lobby has not been shown since. */
  tourDue = false;
  /** This run goes on with a tutorial that was cut short. */
  resumed = false;
  options: CoachStart = { manual: true, steerMode: 'buttons', device: 'touch', chase: false, film: false };
  order: readonly Lesson[] = [];
  /** Null outside a coached run. */
  step: CoachStep | null = null;
  progress = new StepProgress();

  /** The film's opening keeps the coach waiting. */
  hold = false;
  /** The car is in the tunnel, and the coach waits for the film to close. */
  filmEnd = false;
  keysOpen = false;
  /** A demonstration holds the headlight flash. */
  assistFlash = false;

  readonly input = new CoachInput();
  readonly view = new CoachView();
  readonly command = new CoachAssist();

  constructor(readonly host: CoachHost) {}

  get active(): boolean {
    return this.step !== null;
  }
  get races(): number {
    return this.data.races;
  }
  get fresh(): boolean {
    return this.races === 0;
  }
  get pending(): boolean {
    return !this.data.tut.done;
  }
  get wanted(): boolean {
    return this.pending || this.armed;
  }
  get simpleEnd(): boolean {
    return this.races <= ONB_POPUP_RACES;
  }
  get popupsAllowed(): boolean {
    return this.races >= ONB_POPUP_RACES;
  }
  get trafficScale(): number {
    return this.active ? LEARNERS_TRAFFIC : 1;
  }
  get filmOn(): boolean {
    return this.active && this.options.film;
  }
  get demo(): boolean {
    return this.progress.demoT !== NO_DEMO;
  }
  /** Whole seconds that the police must still be kept behind. */
  get chaseLeft(): number {
    return Math.max(1, Math.ceil(ONB_CHASE_HOLD - this.progress.held));
  }
}

/** Answers whether this run is coached. */
export function startCoach(onb: Onboarding, options: CoachStart): boolean {
  if (!onb.wanted) return false;
  onb.options = { ...options, film: options.film && options.chase };
  onb.replay = !onb.pending;
  onb.tourDue ||= !onb.replay;
  onb.armed = onb.filmEnd = onb.hold = onb.keysOpen = false;
  const offered: Partial<Record<Lesson, boolean>> = {
    gas: options.manual,
    chase: options.chase,
    heli: onb.options.film,
  };
  onb.order = ONB_STEPS.filter((lesson) => offered[lesson] ?? true);

  const passed = onb.replay ? [] : onb.data.tut.steps;
  const first = onb.order.find((lesson) => !passed.includes(lesson));
  onb.resumed = passed.length > 0 && first !== undefined;
  enter(onb, first ?? 'go');
  return true;
}

function enter(onb: Onboarding, step: CoachStep, skipped = false): void {
  endDemo(onb);
  onb.step = step;
  onb.progress = new StepProgress();
  if (step === 'boost') onb.host.onFillBoost();
  if (step === 'go' && !onb.replay) {
    onb.data.tut.done = true;
    saveOnboardState(onb.data);
    if (!skipped) trackOnce('tutorial');
  }
  announce(onb);
}

function announce(onb: Onboarding): void {
  render(onb);
  if (onb.step) onb.host.onStep(onb.step, onb.demo);
}

export function pass(onb: Onboarding, lesson: Lesson): void {
  const { steps } = onb.data.tut;
  if (!onb.replay && !steps.includes(lesson)) {
    steps.push(lesson);
    saveOnboardState(onb.data);
  }
  onb.resumed = false;
  enter(onb, onb.order[onb.order.indexOf(lesson) + 1] ?? 'go');
}

/** One step of a running race, with `input` and `view` filled in. Answers what a demonstration does, if one runs. */
export function updateCoach(onb: Onboarding, dt: number): CoachAssist | null {
  const { step, progress } = onb;
  if (!step || onb.hold) return null;
  progress.stepT += dt;
  if (step === 'go') {
    if (!onb.filmEnd && progress.stepT > (onb.replay ? PASSES_AFTER.goInReplay : PASSES_AFTER.go)) finish(onb);
    return null;
  }
  progress.yields0 = Math.min(progress.yields0, onb.view.yields);
  watchPlayer(onb, step, dt);
  const command = onb.demo ? demonstrate(onb, step, dt) : null;
  if (!isLearned(onb, step, dt, command)) return command;
  onb.filmEnd = step === 'heli';
  pass(onb, step);
  return null;
}

/** Holding the throttle down says nothing of a player, except where that is the lesson. */
export function playerActs({ input, step }: Onboarding): boolean {
  const presses = input.boost || input.brake || input.flash || (input.throttle && step === 'gas');
  return presses || Math.abs(input.steer) > STEERS.atAll;
}

function watchPlayer(onb: Onboarding, lesson: Lesson, dt: number): void {
  const { progress } = onb;
  if (playerActs(onb)) {
    progress.idle = 0;
    if (!onb.demo) return;
    progress.ceded = true;
    endDemo(onb);
    announce(onb);
    return;
  }
  if (!onb.keysOpen) progress.idle += dt;
  if (onb.demo || progress.idle <= COACH_IDLE_SECONDS[lesson]) return;
  progress.demoT = 0;
  progress.laneGoal = progress.dodgeGoal = null;
  progress.laneBack = false;
  announce(onb);
}

function demonstrate(onb: Onboarding, lesson: Lesson, dt: number): CoachAssist {
  const command = assist(onb, lesson, onb.view);
  setAssistFlash(onb, command.flash);
  onb.progress.demoT += dt;
  if (onb.progress.demoT > COACH_DEMO_SECONDS[lesson]) {
    endDemo(onb);
    announce(onb);
  }
  return command;
}

function endDemo(onb: Onboarding): void {
  onb.progress.demoT = NO_DEMO;
  onb.progress.idle = 0;
  setAssistFlash(onb, false);
}

function setAssistFlash(onb: Onboarding, on: boolean): void {
  if (on === onb.assistFlash) return;
  onb.assistFlash = on;
  onb.host.onFlash(on);
}

/** Counts this step's share of the lesson. A demonstration's deeds count like the player's own. */
function isLearned(onb: Onboarding, lesson: Lesson, dt: number, command: CoachAssist | null): boolean {
  const { progress, input, view } = onb;
  switch (lesson) {
    case 'gas':
      if (input.throttle || command?.throttle || !input.manual) progress.held += dt;
      return progress.held > PASSES_AFTER.pedal;
    case 'lane':
      return steersBothWays(progress, command?.steer ?? input.steer, dt);
    case 'graze':
      return progress.stepT > ONB_STEP_TIMEOUT;
    case 'boost':
      if (input.boosting) progress.held += dt;
      return progress.held > PASSES_AFTER.pedal;
    case 'flash':
      return view.yields > progress.yields0 || progress.stepT > ONB_STEP_TIMEOUT;
    case 'chase':
      return staysAhead(onb, dt);
    case 'heli':
      countDownToTunnel(onb);
      return view.inTunnel;
  }
}

function steersBothWays(progress: StepProgress, steer: number, dt: number): boolean {
  if (steer < -STEERS.clearly) progress.left += dt;
  if (steer > STEERS.clearly) progress.right += dt;
  return Math.min(progress.left, progress.right) > PASSES_AFTER.eachSide;
}

function staysAhead(onb: Onboarding, dt: number): boolean {
  const shown = onb.chaseLeft;
  onb.progress.held += dt;
  if (onb.chaseLeft !== shown) render(onb);
  return onb.progress.held >= ONB_CHASE_HOLD;
}

function countDownToTunnel(onb: Onboarding): void {
  const { progress, view } = onb;
  const left = view.tunnel < 0 ? -1 : Math.ceil(view.tunnel / TUNNEL_SHOWN_BY_M) * TUNNEL_SHOWN_BY_M;
  if (left === progress.tunnelLeft) return;
  progress.tunnelLeft = left;
  render(onb);
}

/** Whether a crash would leave the run going. */
export function forgive({ active, step, replay, filmEnd }: Onboarding): boolean {
  return active && (step !== 'go' || replay || filmEnd);
}

export function crashed(onb: Onboarding): void {
  if (onb.step !== 'chase') return;
  onb.progress.held = 0;
  render(onb);
}

export function nearMiss(onb: Onboarding): void {
  if (onb.step === 'graze') pass(onb, 'graze');
}

export function setHold(onb: Onboarding, hold: boolean): void {
  if (hold === onb.hold) return;
  onb.hold = hold;
  endDemo(onb);
  if (hold) render(onb);
  else announce(onb);
}

export function toggleKeys(onb: Onboarding): void {
  onb.keysOpen = !onb.keysOpen;
  render(onb);
}

export function skipCoach(onb: Onboarding): void {
  if (!onb.active) return;
  onb.hold = onb.filmEnd = false;
  if (onb.replay) {
    finish(onb);
    return;
  }
  enter(onb, 'go', true);
  onb.progress.stepT = PASSES_AFTER.go - PASSES_AFTER.goAfterSkip;
}

export function finishFilm(onb: Onboarding): void {
  if (onb.filmEnd) finish(onb);
}

function finish(onb: Onboarding): void {
  const wasReplay = onb.replay;
  stopCoach(onb);
  onb.host.onDone(wasReplay);
}

export function stopCoach(onb: Onboarding): void {
  if (!onb.active) return;
  endDemo(onb);
  onb.step = null;
  onb.replay = onb.filmEnd = onb.hold = false;
  render(onb);
}
