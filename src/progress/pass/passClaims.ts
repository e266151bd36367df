/** What the passes and the day have waiting for the player: the number on the lobby's badge. */
import type { PassState, PassTrack, ProgressState } from './passRecords';

const TRACKS: readonly PassTrack[] = ['free', 'premium'];

const levelsUpTo = (last: number) => Array.from({ length: Math.max(0, last) }, (_, index) => index + 1);

/** The day's reward can be collected, or that of a mission. */
export function dayWaits({ daily, missions }: ProgressState): boolean {
  return daily.can || missions.some(({ done, claimed }) => done && !claimed);
}

/** The gold that every level pays besides its rewards. Only levels that were played up to pay it. */
export function passGoldClaims(pass: PassState) {
  const { tier, earnedTier = tier, premium, goldPerTier, claimedGoldFree = [], claimedGoldPremium = [] } = pass;
  const goldOf = (track: PassTrack) => Math.max(0, Math.floor(goldPerTier?.[track] ?? 0));
  const per = { free: goldOf('free'), premium: goldOf('premium') };
  const earned = Math.min(earnedTier, tier);
  const paid = (level: number, track: PassTrack) =>
    (track === 'free' ? claimedGoldFree : claimedGoldPremium).includes(level);
  const ready = (level: number, track: PassTrack) =>
    per[track] > 0 && (track === 'free' || premium) && level <= earned && !paid(level, track);
  return { per, earned, paid, ready };
}

/** Whether a level's reward may be collected. Free gold of a bought level waits until the level is played up to. */
export function rewardReady(pass: PassState, level: number, track: PassTrack): boolean {
  const { tier, earnedTier = tier, premium, free, rewards, claimedFree, claimedPremium } = pass;
  if (track === 'premium') return premium && level <= tier && level in rewards && !claimedPremium.includes(level);
  return level in free && !claimedFree.includes(level) && level <= (free[level].gold ? earnedTier : tier);
}

export function countPassClaims(progress: ProgressState | null): number {
  if (!progress) return 0;
  const { daily, missions, pass, waitsInSecond = 0 } = progress;
  const gold = passGoldClaims(pass);
  const perTrack = TRACKS.flatMap((track) => [
    ...levelsUpTo(pass.tier).filter((level) => rewardReady(pass, level, track)),
    ...levelsUpTo(gold.earned).filter((level) => gold.ready(level, track)),
  ]);
  const missionsDone = missions.filter(({ done, claimed }) => done && !claimed).length;
  const extra = Number(pass.exGoldFree > 0 || pass.exGoldPremium > 0);
  return Number(daily.can) + missionsDone + perTrack.length + extra + waitsInSecond;
}

/** Cells with something to collect; one that pays several things counts once. */
export function countCells(pass: PassState): number {
  const gold = passGoldClaims(pass);
  const isReady = (level: number, track: PassTrack) => rewardReady(pass, level, track) || gold.ready(level, track);
  return TRACKS.flatMap((track) => levelsUpTo(Math.min(pass.tier, pass.tiers)).filter((level) => isReady(level, track)))
    .length;
}
