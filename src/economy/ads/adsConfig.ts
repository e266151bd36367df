/** What the server says about rewarded videos: whether there are any, and for whom they have to be suitable. */
import { asRecord, oneOf, textOr } from '@/base/fields';

/** A spin or a cone, and a container that opens at once. */
export type AdPlacement = 'giro' | 'container_open';

export interface AdsConfig {
  /** The ad network's name of each placement, in the Android app. */
  units: Readonly<Record<AdPlacement, string>>;
  /** The player has to be asked before any advert is loaded. */
  consent: boolean;
  underAge: boolean;
  child: boolean;
  rating: 'G' | 'PG' | 'T' | 'MA';
  /** Adverts that know nothing about the player. */
  npa: boolean;
}

const UNIT_LENGTH = 120;

/** Null while there are no videos. Unless told otherwise, they have to suit a child. */
export function readAdsConfig(sent: unknown): AdsConfig | null {
  const { admob, units, consent, underAge, child, rating, npa } = asRecord(sent);
  if (admob !== true) return null;
  const android = asRecord(asRecord(units).android);
  return {
    units: {
      giro: textOr(android.giro, UNIT_LENGTH, ''),
      container_open: textOr(android.container_open, UNIT_LENGTH, ''),
    },
    consent: consent === true,
    underAge: underAge !== false,
    child: child !== false,
    rating: oneOf(rating, ['G', 'PG', 'T', 'MA'], 'G'),
    npa: npa !== false,
  };
}
