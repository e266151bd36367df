/**
 * Finds a rival's way through traffic. Ten times a second it tries ways of driving, the fastest first, until it knows
 * for its own lane and both next to it how fast it can go there without running into anybody in the next four seconds.
 */
import { LANE_COUNT } from '@/track/tuning';
import { isLane } from '@/traffic/lanes/laneRules';
import { GRID, type GridView, LaneGrid, type SpeedOption } from './laneGrid';

const SPEEDS = {
  least: 12,
  under: 0.5,
  faster: [20, 10, 0],
  slower: [6, 12, 20, 32, 50],
  braking: [3, 7, 14, 24],
} as const;
/** What a m/s² of braking costs, in m/s; and the braking that may be left to do where the view ends. */
const REACH = { usual: { weight: 2, braking: 10 }, ghost: { weight: 0.3, braking: 24 } } as const;
const SCORE = { change: 1.5, perFreeStep: 0.4, goal: 0.8, preference: 4 } as const;
const HORIZON = GRID.steps - 1;

interface CostedOption extends SpeedOption {
  cost: number;
}

/** One of the three lanes within reach; `option` is null while no way of driving opens it. */
interface Choice {
  lane: number;
  option: CostedOption | null;
  freeSteps: number;
}

export interface PlanView extends GridView {
  /** The speed that it would like to drive at. */
  readonly wanted: number;
  readonly ghost: boolean;
  readonly goal: number;
  /** The rival is in the middle of its lane, and may leave it. */
  readonly settled: boolean;
  allows(lane: number): boolean;
  /** How much it would rather be in that lane. */
  prefers(lane: number): number;
}

/** The answer, valid until the next plan. `speed` is infinite when nothing limits it. */
export interface LanePlan {
  goal: number;
  speed: number;
  rate: number;
  squeezed: boolean;
}

const optionCount = 1 + SPEEDS.faster.length + SPEEDS.slower.length * SPEEDS.braking.length;
const options: CostedOption[] = Array.from({ length: optionCount }, () => ({ speed: 0, rate: 0, cost: 0 }));
const [keepOn] = options;
/** The records of `options`, the cheapest first; only the first `triedCount` are current. */
const tried: CostedOption[] = [...options];
let triedCount = 0;

const grid = new LaneGrid();
const reachable = new Uint8Array(LANE_COUNT * GRID.steps);
/** In the order in which ties are decided. */
const choices: readonly Choice[] = [-1, 0, 1].map(() => ({ lane: 0, option: null, freeSteps: 0 }));
const [left, stay, right] = choices;
const plan: LanePlan = { goal: 0, speed: 0, rate: 0, squeezed: false };

function addOption(value: number, rate: number, wanted: number, weight: number): void {
  const option = options[triedCount];
  option.speed = Math.max(SPEEDS.least, Math.min(wanted, value));
  option.rate = rate;
  option.cost = wanted - option.speed + weight * rate;
  let place = triedCount++;
  for (; place > 0 && tried[place - 1].cost > option.cost; place--) tried[place] = tried[place - 1];
  tried[place] = option;
}

function listOptions({ probe, wanted, ghost }: PlanView): void {
  const { weight } = ghost ? REACH.ghost : REACH.usual;
  triedCount = 0;
  addOption(wanted, 0, wanted, weight);
  for (let i = 0; i < SPEEDS.faster.length; i++) {
    const speed = probe.speed + SPEEDS.faster[i];
    if (speed < wanted - SPEEDS.under) addOption(speed, 0, wanted, weight);
  }
  for (let i = 0; i < SPEEDS.slower.length; i++) {
    for (let j = 0; j < SPEEDS.braking.length; j++) {
      addOption(probe.speed - SPEEDS.slower[i], SPEEDS.braking[j], wanted, weight);
    }
  }
}

function isOpen(view: PlanView, lane: number, step: number): boolean {
  return isLane(lane) && view.allows(lane) && grid.isFree(lane, step);
}

const reaches = (lane: number, step: number): boolean => reachable[lane * GRID.steps + Math.min(step, HORIZON)] === 1;

/** Whether a change from a lane at a step ends in a cell from which the way goes on. */
function changeOpens(view: PlanView, from: number, to: number, step: number): boolean {
  if (!isOpen(view, to, step + 1) || !reaches(to, step + 2)) return false;
  return step === 0 && from === view.lane ? !grid.leavingBlocked : grid.isFree(from, step + 1);
}

function spreadBack(view: PlanView): void {
  const { braking } = view.ghost ? REACH.ghost : REACH.usual;
  for (let lane = 0; lane < LANE_COUNT; lane++) {
    reachable[lane * GRID.steps + HORIZON] = Number(isOpen(view, lane, HORIZON) && grid.need[lane] <= braking);
  }
  for (let step = HORIZON - 1; step >= 0; step--) {
    for (let lane = 0; lane < LANE_COUNT; lane++) {
      const isHere = step === 0 && lane === view.lane;
      const goesOn =
        reaches(lane, step + 1) || changeOpens(view, lane, lane - 1, step) || changeOpens(view, lane, lane + 1, step);
      reachable[lane * GRID.steps + step] = Number((isHere || isOpen(view, lane, step)) && goesOn);
    }
  }
}

function freeStepsFrom(lane: number, first: number): number {
  let step = first;
  while (step < GRID.steps && grid.isFree(lane, step)) step++;
  return step - first;
}

function take(choice: Choice, option: CostedOption, firstStep: number): void {
  choice.option = option;
  choice.freeSteps = freeStepsFrom(choice.lane, firstStep);
}

/** The rival may always stay, and leave its lane only from the middle. */
function mayTake(view: PlanView, choice: Choice): boolean {
  return choice === stay || (view.settled && isLane(choice.lane) && view.allows(choice.lane));
}

/** Answers whether a choice is still without a way of driving. */
function tryOption(view: PlanView, option: CostedOption): boolean {
  grid.fill(view, option);
  spreadBack(view);
  let isMissing = false;
  for (let i = 0; i < choices.length; i++) {
    const choice = choices[i];
    if (choice.option || !mayTake(view, choice)) continue;
    if (choice === stay && reaches(view.lane, 1)) take(choice, option, 1);
    else if (choice !== stay && changeOpens(view, view.lane, choice.lane, 0)) take(choice, option, 2);
    else isMissing = true;
  }
  return isMissing;
}

function bestChoice({ goal, prefers }: PlanView): Choice | null {
  let best: Choice | null = null;
  let lowest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < choices.length; i++) {
    const choice = choices[i];
    if (!choice.option) continue;
    const moves = choice === stay ? 0 : SCORE.change;
    const liked = (choice.lane === goal ? SCORE.goal : 0) + SCORE.preference * prefers(choice.lane);
    const score = choice.option.cost + moves - SCORE.perFreeStep * choice.freeSteps - liked;
    if (score >= lowest) continue;
    lowest = score;
    best = choice;
  }
  return best;
}

export function planLane(view: PlanView): LanePlan {
  left.lane = view.lane - 1;
  right.lane = view.lane + 1;
  stay.lane = view.lane;
  for (let i = 0; i < choices.length; i++) choices[i].option = null;
  listOptions(view);
  for (let i = 0; i < triedCount; i++) if (!tryOption(view, tried[i])) break;

  const best = bestChoice(view);
  plan.goal = view.lane;
  plan.speed = Number.POSITIVE_INFINITY;
  plan.rate = 0;
  plan.squeezed = !best?.option;
  if (!best?.option) return plan;
  plan.squeezed = best.option.speed < view.probe.speed - SPEEDS.under;
  if (best.option !== keepOn) {
    plan.speed = best.option.speed;
    plan.rate = best.option.rate;
  }
  if (view.settled) plan.goal = best.lane;
  return plan;
}
