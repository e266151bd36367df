// The container at the end of a run. What drops while every bay is taken waits for a later run, in the order in which
// it came; where chance decides, nothing drops then.
import { brasiliaDay } from '@/base/brasilia';
import { keysOf } from '@/base/fields';
import type { ContainerTier, NextDrop } from '@/economy/containers/containerRecords';
import type { BackEnd } from '../../BackEnd';
import type { Run } from '../../runs/runLog';
import { isMember } from '../../shop/club/clubs';
import { switchOn } from '../../status/switches';
import { byShare } from '../odds';
import { addContainer, containersInBays, isFixed } from './containers';
import { DROP_RULES, isLucky, scheduleOf } from './dropRules';
import { TIER_IDS, TIERS } from './tiers';

const TIER_SHARES = TIER_IDS.map((id) => ({ id, pct: TIERS[id].pct }));

interface DropDay {
  day: string;
  /** Valid runs, and the containers that they brought. */
  runs: number;
  drops: number;
  /** The valid runs since the last container, also of the days before. */
  runsWithout: number;
  waiting: ContainerTier[];
}

export function baysOf(backEnd: BackEnd, accountId: number): number {
  return DROP_RULES.slots + (isMember(backEnd, accountId) ? DROP_RULES.clubSlots : 0);
}

function today(backEnd: BackEnd, accountId: number): DropDay {
  const day = brasiliaDay(backEnd.clock.now());
  const last = backEnd.store.get<DropDay>`SELECT * FROM container_drops WHERE account_id = ${accountId}`;
  if (last?.day === day) return last;
  return { day, runs: 0, drops: 0, runsWithout: last?.runsWithout ?? 0, waiting: last?.waiting ?? [] };
}

/** The next that the player can count on. */
export function nextDrop(backEnd: BackEnd, accountId: number): NextDrop {
  const { day, runs, waiting } = today(backEnd, accountId);
  if (waiting.length > 0) return { day: { r: waiting[0], run: runs + 1, left: 1 } };
  const schedule = scheduleOf(day);
  const run = keysOf(schedule)
    .map(Number)
    .find((number) => number > runs);
  return run ? { day: { r: schedule[run], run, left: run - runs } } : {};
}

/** A step of the run report. It names the container for the player. */
export function dropContainer(backEnd: BackEnd, { accountId, distance }: Run) {
  if (!switchOn(backEnd, 'containers') || distance < DROP_RULES.minDistance) return undefined;
  const before = today(backEnd, accountId);
  const state = { ...before, runs: before.runs + 1 };
  const hasRoom = containersInBays(backEnd, accountId) < baysOf(backEnd, accountId);
  const r = isFixed(backEnd) ? scheduledDrop(state, hasRoom) : drawnDrop(backEnd, state, hasRoom);
  saveDay(backEnd, accountId, {
    ...state,
    drops: state.drops + Number(Boolean(r)),
    runsWithout: r ? 0 : state.runsWithout + 1,
  });
  if (!r) return undefined;
  addContainer(backEnd, accountId, r, 'Corrida');
  return { r, name: TIERS[r].name };
}

/** Notes in `waiting` what this run brings, and takes out what there is a bay for. */
function scheduledDrop({ day, runs, waiting }: DropDay, hasRoom: boolean): ContainerTier | undefined {
  const due = scheduleOf(day)[runs];
  if (due) waiting.push(due);
  return hasRoom ? waiting.shift() : undefined;
}

function drawnDrop({ random }: BackEnd, state: DropDay, hasRoom: boolean): ContainerTier | undefined {
  if (!hasRoom || !isLucky(state, random.fraction())) return undefined;
  return byShare(TIER_SHARES, random.fraction()).id;
}

function saveDay({ store }: BackEnd, accountId: number, state: DropDay): void {
  const { day, runs, drops, runsWithout, waiting } = state;
  store.run`
    INSERT OR REPLACE INTO container_drops VALUES (${accountId}, ${day}, ${runs}, ${drops}, ${runsWithout}, ${waiting})`;
}
