// The classic pass of an account: where it stands, and what can be collected. It grows until the second pass opens, and
// what it owes can be collected for ever.
import type { PassState, PassTrack } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { switchOn } from '../../status/switches';
import { owns } from '../../wallet/items';
import { earn } from '../../wallet/ledger';
import { CLASSIC, CLASSIC_PREMIUM, CLASSIC_TRACKS, insteadOfHeld } from './classicTracks';
import { levelReason, newPass, type Pass, savePass, standing, storedPass, XP_PER_LEVEL } from './passes';
import { type Haul, pay } from './passPay';

const TRACKS: readonly PassTrack[] = ['free', 'premium'];

const reason = defineReasons({ 'pass.taken': 'Esta recompensa já foi resgatada.' });

export interface ClassicPass extends Pass {
  accountId: number;
}

/** A guest sees an empty one. */
export function classicPassOf(backEnd: BackEnd, accountId: number | null): ClassicPass {
  if (accountId === null) return { ...newPass(), accountId: 0 };
  const pass = storedPass(backEnd, accountId, CLASSIC.season) ?? newPass();
  return { ...pass, accountId, premium: owns(backEnd, accountId, CLASSIC_PREMIUM) };
}

const save = (backEnd: BackEnd, pass: ClassicPass) => savePass(backEnd, pass.accountId, CLASSIC.season, pass);

export const classicPassOpen = (backEnd: BackEnd) => !switchOn(backEnd, 'passe2');

/** Every level after the last gives the gold of both tracks. */
function extraLevels(pass: Pass): number {
  return Math.max(0, Math.floor(standing(pass, CLASSIC.levels).xp / XP_PER_LEVEL) - CLASSIC.levels);
}

function extraGold(pass: Pass, track: PassTrack): number {
  const isOpen = track === 'free' || pass.premium;
  return isOpen ? (extraLevels(pass) - pass.extra[track]) * CLASSIC.gold[track] : 0;
}

export function classicPassState(backEnd: BackEnd, pass: ClassicPass): PassState {
  const { xp, tier, earned } = standing(pass, CLASSIC.levels);
  return {
    name: CLASSIC.name,
    ends: new Date(CLASSIC.endsAt).toISOString(),
    active: classicPassOpen(backEnd),
    tiers: CLASSIC.levels,
    tier,
    earnedTier: earned,
    xp,
    xpPerTier: XP_PER_LEVEL,
    free: CLASSIC_TRACKS.free,
    rewards: CLASSIC_TRACKS.premium,
    claimedFree: pass.claimed.free,
    claimedPremium: pass.claimed.premium,
    premium: pass.premium,
    item: CLASSIC_PREMIUM,
    goldPerTier: CLASSIC.gold,
    claimedGoldFree: pass.gold.free,
    claimedGoldPremium: pass.gold.premium,
    extraTier: extraLevels(pass),
    extraXp: tier === CLASSIC.levels ? xp % XP_PER_LEVEL : 0,
    exGoldFree: extraGold(pass, 'free'),
    exGoldPremium: extraGold(pass, 'premium'),
  };
}

/** What a cell still gives: its reward, its gold, or both. Gold comes only by playing. */
function due(pass: Pass, level: number, track: PassTrack) {
  const { tier, earned } = standing(pass, CLASSIC.levels);
  const reward = CLASSIC_TRACKS[track][level];
  const isOpen = level <= tier && (track === 'free' || pass.premium);
  const rewardWaits = track === 'free' && reward?.gold !== undefined && level > earned;
  return {
    reward: isOpen && reward && !rewardWaits && !pass.claimed[track].includes(level) ? reward : null,
    gold: isOpen && level <= earned && !pass.gold[track].includes(level),
  };
}

/** Answers whether there was anything to collect. */
function collect(backEnd: BackEnd, pass: ClassicPass, level: number, track: PassTrack, haul: Haul): boolean {
  const { reward, gold } = due(pass, level, track);
  const why = `pass:${CLASSIC.season}:${track}:${level}` as const;
  if (reward) {
    pass.claimed[track].push(level);
    pay(backEnd, pass.accountId, reward, { why, haul, insteadOf: insteadOfHeld });
  }
  if (gold) {
    pass.gold[track].push(level);
    pay(backEnd, pass.accountId, { gold: CLASSIC.gold[track] }, { why, haul, insteadOf: insteadOfHeld });
  }
  return reward !== null || gold;
}

/** Throws the refusal for a cell that gives nothing now. */
export function claimClassicCell(
  backEnd: BackEnd,
  pass: ClassicPass,
  level: number,
  track: PassTrack,
  haul: Haul,
): void {
  if (level > standing(pass, CLASSIC.levels).tier) throw refuse(levelReason('pass.future'), { status: 409 });
  if (track === 'premium' && !pass.premium) throw refuse(levelReason('pass.locked'), { status: 403 });
  if (!collect(backEnd, pass, level, track, haul)) {
    const isPaid = pass.gold[track].includes(level);
    throw refuse(isPaid ? reason('pass.taken') : levelReason('pass.wait'), { status: 409 });
  }
  save(backEnd, pass);
}

/** Answers the gold. */
export function claimClassicExtra(backEnd: BackEnd, pass: ClassicPass): number {
  const gold = TRACKS.reduce((sum, track) => sum + extraGold(pass, track), 0);
  earn(backEnd, pass.accountId, 'gold', gold, `pass:${CLASSIC.season}:extra`);
  for (const track of TRACKS) if (extraGold(pass, track) > 0) pass.extra[track] = extraLevels(pass);
  save(backEnd, pass);
  return gold;
}

export function claimClassicAll(backEnd: BackEnd, pass: ClassicPass, haul: Haul): void {
  for (let level = 1; level <= CLASSIC.levels; level++) {
    for (const track of TRACKS) if (collect(backEnd, pass, level, track, haul)) haul.n++;
  }
  haul.gold += claimClassicExtra(backEnd, pass);
}

export function classicPassOwes(pass: ClassicPass): boolean {
  return TRACKS.some((track) => {
    const cellOwes = (level: number) => Object.values(due(pass, level, track)).some(Boolean);
    return extraGold(pass, track) > 0 || Array.from({ length: CLASSIC.levels }, (_, i) => i + 1).some(cellOwes);
  });
}

export function addClassicXp(backEnd: BackEnd, accountId: number, xp: number): void {
  const pass = classicPassOf(backEnd, accountId);
  save(backEnd, { ...pass, xp: pass.xp + xp });
}

/** From the shop. */
export function addClassicLevels(backEnd: BackEnd, accountId: number, levels: number): void {
  const pass = classicPassOf(backEnd, accountId);
  const room = CLASSIC.levels - standing(pass, CLASSIC.levels).tier;
  if (room === 0) throw refuse(levelReason('pass.full'), { status: 409 });
  save(backEnd, { ...pass, bought: pass.bought + Math.min(levels, room) });
}
