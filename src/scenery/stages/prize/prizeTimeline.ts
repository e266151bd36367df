/**
 * When what happens in a prize reveal, in seconds since its start. The charge stops the clock of the opening: the prize
 * lands, shakes for as long as it is worth, and only then goes on to open.
 */
import { easeInOutCubic, easeOutBack, easeOutCubic } from '@/base/easing';
import type { PrizeModel, StageSpec } from '../rewardStage';

/** By how much the prize is worth. */
const CHARGES = [
  { seconds: 0.45, amplitude: 0.014 },
  { seconds: 0.65, amplitude: 0.022 },
  { seconds: 0.95, amplitude: 0.034 },
  { seconds: 1.35, amplitude: 0.05 },
] as const;
const TIERS: Readonly<Record<PrizeModel, 0 | 1 | 2 | 3>> = {
  cofre_p: 0,
  cofre_m: 1,
  cofre_g: 2,
  cofre_l: 3,
  presente: 1,
  pacote: 0,
};
const SPARKS_FROM_TIER = 2;

const FULL = { revealS: 1.7, chargeFromS: 0.35, dropPace: 1 } as const;
const INTRO = { revealS: 0.7, chargeFromS: 0.21, dropPace: 0.6, chargeS: 0.25 } as const;

export interface PrizeTiming {
  /** When the prize is open, on the clock of the opening. */
  readonly revealS: number;
  readonly chargeFromS: number;
  readonly chargeS: number;
  readonly amplitude: number;
  /** Below 1 the prize lands sooner. */
  readonly dropPace: number;
  readonly sparks: boolean;
}

export function prizeTiming({ model, intro, calm, photo, quality }: StageSpec): PrizeTiming {
  const tier = TIERS[model];
  const { seconds, amplitude } = CHARGES[tier];
  const { revealS, chargeFromS, dropPace } = intro ? INTRO : FULL;
  const charges = !calm && quality !== 'low';
  const chargeS = intro ? INTRO.chargeS : seconds;
  const sparks = charges && !photo && tier >= SPARKS_FROM_TIER;
  return { revealS, chargeFromS, dropPace, chargeS: charges ? chargeS : 0, amplitude, sparks };
}

/** The clock of the opening, which stands while the prize charges. */
export function openingClock({ chargeFromS, chargeS }: PrizeTiming, seconds: number): number {
  return seconds < chargeFromS ? seconds : Math.max(chargeFromS, seconds - chargeS);
}

export function isCharging({ chargeFromS, chargeS }: PrizeTiming, seconds: number): boolean {
  return seconds >= chargeFromS && seconds < chargeFromS + chargeS;
}

/** Grows during the charge, and is gone shortly after. */
export function chargeGlow({ chargeFromS, chargeS }: PrizeTiming, seconds: number): number {
  const since = seconds - chargeFromS;
  if (chargeS === 0 || since < 0) return 0;
  return since < chargeS ? easeOutCubic(since / chargeS) : Math.max(0, 1 - (since - chargeS) / 0.45);
}

/** How far the lid or the door has moved. */
export function lidProgress(model: PrizeModel, clock: number): number {
  if (model === 'pacote') return easeOutBack((clock - 0.25) / 0.45);
  return model === 'presente' ? easeOutBack((clock - 0.6) / 0.6) : easeOutCubic((clock - 0.8) / 0.6);
}

/** The wheel on a vault's door. */
export const dialTurn = (clock: number): number => easeInOutCubic((clock - 0.4) / 0.45) * 3 * Math.PI;
