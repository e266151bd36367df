// All that follows from a finished run, in order and in one transaction. A feature adds its step, and the fields that
// it has to tell the player.
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import { remindOfAddress } from '../account/recovery/addressReminder';
import type { BackEnd } from '../BackEnd';
import { dropContainer } from '../economy/containers/drops';
import { wordedList } from '../http/reasons';
import { type CaughtGifts, goldFactor, payLiveMods } from '../live/mods/liveEarnings';
import { awardAchievements } from '../progress/achievements/achievements';
import { noteDeedsOfRun } from '../progress/achievements/deeds';
import { missionsCompletedBy } from '../progress/events/eventProgress';
import { travelOn } from '../progress/journey/journeys';
import { earnXpOfRun } from '../progress/levels/earnXp';
import { progressOfRun } from '../progress/runProgress';
import { enterScore } from '../ranking/scores';
import { driveForClan } from '../social/clans/clanWeeks';
import { earn } from '../wallet/ledger';
import { rewardInvitation } from './invitations';
import { awardKmMedals } from './kmMedals';
import { goldOfRun } from './runGold';
import { goldOnDayOf, logRun, type Run } from './runLog';

interface Told {
  /** Games report the first life of each visit to a free road as an online race. It counts as both. */
  free: boolean;
  lvg?: CaughtGifts;
}

/** @param address from which it was reported */
export function settleRun(backEnd: BackEnd, run: Run, address: string, { free, lvg: caught = {} }: Told) {
  const { gold, live } = logAndPay(backEnd, run, caught);
  addToKmBoards(backEnd, run);
  rewardInvitation(backEnd, run, address);
  earnXpOfRun(backEnd, run);
  const isFreeLife = free || run.mode === 'free';
  noteDeedsOfRun(backEnd, run, isFreeLife);
  remindOfAddress(backEnd, run.accountId);
  const { ready, freeSpin, milestone, progress } = progressOfRun(backEnd, run, isFreeLife);
  return {
    gold,
    live,
    kmMedal: awardKmMedals(backEnd, run.accountId),
    container: dropContainer(backEnd, run),
    freeSpin,
    milestone,
    progress,
    j10: travelOn(backEnd, run),
    ach: awardAchievements(backEnd, run.accountId),
    ...wordedList({ ready, evReady: missionsCompletedBy(backEnd, run) }),
  };
}

function logAndPay(backEnd: BackEnd, run: Run, caught: CaughtGifts) {
  const earnedBefore = goldOnDayOf(backEnd, run);
  const gold = goldOfRun(run, earnedBefore, goldFactor(backEnd, run));
  earn(backEnd, run.accountId, 'gold', gold, `run:${logRun(backEnd, run, gold)}`);
  const added = gold - goldOfRun(run, earnedBefore);
  return { gold, live: payLiveMods(backEnd, run, caught, { all: gold, added }) };
}

function addToKmBoards(backEnd: BackEnd, { accountId, distance, seconds, model, startedAt }: Run): void {
  if (isSecretCar(model)) return;
  enterScore(backEnd, 'km', { accountId, value: distance, seconds, car: model, startedAt });
  driveForClan(backEnd, { accountId, startedAt, metres: distance });
}
