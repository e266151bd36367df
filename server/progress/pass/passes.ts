// What each account has reached and collected in each season pass. The classic pass and the second one share this record,
// since levels, Premium and claims mean the same in both.
import { PASSE2_CONFIG } from '@/progress/pass/passe2/passe2Config';
import type { PassTrack } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { defineReasons } from '../../http/reasons';
import { raiseDeed } from '../achievements/deeds';

export const XP_PER_LEVEL = PASSE2_CONFIG.xpPerTier;

/** Why a level gives nothing now. */
export const levelReason = defineReasons({
  'pass.future': 'Você ainda não chegou neste nível.',
  'pass.locked': 'Libere o Premium para pegar esta recompensa.',
  'pass.wait': 'O ouro deste nível vem quando você chegar nele jogando.',
  'pass.full': 'Você já está no último nível do Passe.',
});

export interface Pass {
  /** From playing. */
  xp: number;
  /** Levels. They give items and gems, but gold only once they are reached by playing too. */
  bought: number;
  premium: boolean;
  plus: boolean;
  /** Premium, and XP, that came from the classic pass. */
  inherited: boolean;
  converted: number;
  /** The level that was reached while the club opened the premium track. */
  clubTier: number;
  /** By track, the levels whose reward has been paid, and those whose gold has. */
  claimed: Record<PassTrack, number[]>;
  gold: Record<PassTrack, number[]>;
  /** How many of the levels after the last have been paid. */
  extra: Record<PassTrack, number>;
}

export const newPass = (): Pass => ({
  xp: 0,
  bought: 0,
  premium: false,
  plus: false,
  inherited: false,
  converted: 0,
  clubTier: 0,
  claimed: { free: [], premium: [] },
  gold: { free: [], premium: [] },
  extra: { free: 0, premium: 0 },
});

/** Undefined until something was earned, bought or collected in that season. */
export function storedPass({ store }: BackEnd, accountId: number, season: string): Pass | undefined {
  return store.get<Pass>`SELECT * FROM passes WHERE account_id = ${accountId} AND season = ${season}`;
}

export function savePass(backEnd: BackEnd, accountId: number, season: string, pass: Pass): void {
  const { xp, bought, premium, plus, inherited, converted, clubTier, claimed, gold, extra } = pass;
  backEnd.store.run`
    INSERT OR REPLACE INTO passes VALUES (${accountId}, ${season}, ${xp}, ${bought}, ${premium}, ${plus}, ${inherited},
      ${converted}, ${clubTier}, ${claimed}, ${gold}, ${extra})`;
  raiseDeed(backEnd, accountId, 'passTier', standing(pass, Infinity).tier);
}

/** `xp` and `tier` with the bought levels; `earned` is the level that was reached by playing alone. */
export function standing({ xp, bought }: Pick<Pass, 'xp' | 'bought'>, levels: number) {
  const all = xp + bought * XP_PER_LEVEL;
  return {
    xp: all,
    tier: Math.min(levels, Math.floor(all / XP_PER_LEVEL)),
    earned: Math.min(levels, Math.floor(xp / XP_PER_LEVEL)),
  };
}

/** Of a walk over all who have that pass, in the order of their ids: 0 after the last one. */
export function nextPlayer({ store }: BackEnd, season: string, lastId: number): number {
  return store.count`
    SELECT account_id FROM passes WHERE season = ${season} AND account_id > ${lastId} ORDER BY account_id LIMIT 1`;
}
