/**
 * Where a visit comes from: an ad's campaign, or a creator's link. The site's pages and the game keep it on the device
 * in the same records, so that it lasts from the first page to the new account. (An invitation is in `deviceId.ts`.)
 */
import { isCreatorCode } from '@/account/creator/creatorCode';
import { DAY_MS } from '@/base/durations';
import { isFiniteNumber, type RawRecord } from '@/base/fields';
import { readRecord, removeKey, writeJson } from '@/base/storage';
import { CAMPAIGN_KEYS, type Campaign, LONGEST_VALUE } from './funnelTable';

const KEPT = { campaign: 'corvena.utm', creator: 'corvena.apoio', lifetimeMs: 30 * DAY_MS } as const;

const isFresh = ({ at }: RawRecord): boolean => isFiniteNumber(at) && Date.now() - at < KEPT.lifetimeMs;

/** The parameters that are there and not empty. */
function campaignOf(stored: (key: string) => unknown): Campaign {
  const found = CAMPAIGN_KEYS.flatMap((key) => {
    const value = stored(key);
    return typeof value === 'string' && value ? [[key, value.slice(0, LONGEST_VALUE)]] : [];
  });
  return Object.fromEntries(found);
}

export function campaignIn(query: URLSearchParams): Campaign {
  return campaignOf((key) => query.get(key));
}

/** Replaces an older campaign as a whole; a query without one changes nothing. */
export function captureCampaign(query = new URLSearchParams(location.search)): void {
  const campaign = campaignIn(query);
  if (Object.keys(campaign).length > 0) writeJson(KEPT.campaign, { at: Date.now(), ...campaign });
}

/** The latest campaign of the last 30 days, or an empty record. */
export function campaignParams(): Campaign {
  const stored = readRecord(KEPT.campaign);
  return isFresh(stored) ? campaignOf((key) => stored[key]) : {};
}

/** A creator's link, which waits for its visitor to have an account. */
export interface CreatorLink {
  code: string;
  at: number;
  /** The server has counted the visit. */
  hit: boolean;
}

export function keptCreatorLink(): CreatorLink | null {
  const stored = readRecord(KEPT.creator);
  const { code, at, hit } = stored;
  return isCreatorCode(code) && isFresh(stored) ? { code, at: Number(at), hit: hit === true } : null;
}

export function keepCreatorLink(link: CreatorLink): void {
  writeJson(KEPT.creator, link);
}

export function forgetCreatorLink(): void {
  removeKey(KEPT.creator);
}
