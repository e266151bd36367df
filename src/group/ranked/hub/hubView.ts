/** What the hub's markup is made from, and why a player may not search for a duel now. */
import { MINUTE_MS, timeParts } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { fmtDayMonth, fmtNumber, fmtTimeOfDay } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { PledgeStore } from '../pledge/PledgeStore';
import type { RankedPlayer, RankedView } from '../rankedRecords';
import './homeTexts';

/** A refusal of the relay, or a lost link, during a search. */
export interface HubError {
  text: string;
  /** `update` asks for a newer app. */
  code: string;
  at: number;
}

export interface HubView {
  view: RankedView;
  pledges: PledgeStore;
  /** A confirmation is on its way. */
  pledging: boolean;
  isSignedIn: boolean;
  /** Players a side. */
  size: number;
  /** The size is that of the party. */
  isSizeFixed: boolean;
  party: { inParty: boolean; leader: boolean; n: number };
  error: HubError | null;
}

/** "2d 5h", and on the last day "5h 12min". */
export function seasonLeftText(end: number, now = serverNow()): string {
  const { d, h, m } = timeParts(end - now);
  return d > 0 ? `${d}d ${h}h` : `${h}h ${m}min`;
}

/** "S1 (31/12)" */
export function endRewardsLabel({ endRewards }: RankedView): string {
  return endRewards ? `${endRewards.season.toUpperCase()} (${fmtDayMonth(endRewards.at)})` : '';
}

export function endRewardsText(view: RankedView): string {
  return view.endRewards ? tr('rk.endRw', { end: endRewardsLabel(view) }) : '';
}

/** "5", "6,5" */
export const kmText = (metres = 0): string => fmtNumber(metres / 1000, { maximumFractionDigits: 1 });

export function goalKmText({ rules: { goals, goal }, me }: RankedView): string {
  return `${kmText((me && goals[me.tier]) ?? goal)} km`;
}

/** Empty when nothing keeps the player from searching. */
export function blockReason({ season, rules }: RankedView, me: RankedPlayer): string {
  const { ban, cooldown = 0, canPlay, runs } = me;
  const now = serverNow();
  if (ban) return tr('rk.block.ban');
  if (cooldown > now) {
    const at = fmtTimeOfDay(cooldown);
    return tr('rk.block.cool', { min: Math.max(1, Math.ceil((cooldown - now) / MINUTE_MS)), at });
  }
  if (canPlay) return season?.over ? tr('rk.block.over') : '';
  const min = rules.minRuns;
  return tr('rk.runs.left', { n: Math.max(1, min - runs), done: Math.min(runs, min), min });
}
