/** The numbers of the second pass: its levels and its prices. */
import { HOUR_MS } from '@/base/durations';

export const PASSE2_CONFIG = {
  tiers: 100,
  xpPerTier: 400,
  premiumGems: 500,
  plusGems: 750,
  plusLevels: 20,
  /** From Premium to Plus. */
  upGems: 250,
  skipGems: 200,
  skipLevels: 10,
  /** In percent. */
  xpBoost: { premium: 10, plus: 20 },
  brl: { premium: 9.9, plus: 14.9 },
  /** How long a kit that ended during a run still counts for it. */
  kitGraceMs: 2 * HOUR_MS,
} as const;
