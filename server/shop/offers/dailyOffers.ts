// The offers of the day: what they hold, and which one an account sees. An offer follows from its id alone, so one that
// is paid after midnight is still delivered as it was shown.
import { brasiliaDay, endOfDay } from '@/base/brasilia';
import type { ExclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { type DailyOffer, OFFER_LIMITS, type OfferKind } from '@/shop/catalogue/shopEntry';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';
import { ownedItems, owns } from '../../wallet/items';
import { type CatalogueEntry, catalogueEntry, itemHeld } from '../catalogue';
import { picksThatRemain } from '../goods';
import { hasBought, offersBoughtSince } from './offerLog';

export const OFFER_ID = 'od:';

/** Store products cannot take any price, so the offers share a few. */
export const OFFER_TIERS = { p990: 9.9, p1990: 19.9, p2990: 29.9 } as const;
type OfferTier = keyof typeof OFFER_TIERS;

/** The supporters' offer shows at weekends, until it has been bought. */
const WEEKEND = [0, 6];
/** Whoever has all but so many of an offer's items sees another one. */
const NEARLY_OWNED = 1;

interface Contents {
  name: string;
  tier: OfferTier;
  items?: readonly string[];
  packPick?: boolean;
  exclPick?: ExclusiveTier;
  gems: number;
  vipDays?: number;
}

const DAYS: Readonly<Record<string, Contents>> = {
  neon: { name: 'Noite neon', tier: 'p990', items: ['neon:rgb', 'trail:neon', 'laser:farol'], gems: 100 },
  garagem: { name: 'Garagem cheia', tier: 'p2990', packPick: true, gems: 200, vipDays: 3 },
  pista: { name: 'Dia de pista', tier: 'p990', items: ['wing:swan', 'bumper:jdm', 'rim:mesh3'], gems: 80 },
  rubi: { name: 'Achado Rubi', tier: 'p1990', exclPick: 'red', gems: 200, vipDays: 7 },
  cromo: { name: 'Espelho da noite', tier: 'p990', items: ['paint:chrome2', 'rim:deep3', 'exhaust:quad'], gems: 80 },
  colecao: { name: 'Pacote de colecionador', tier: 'p2990', packPick: true, exclPick: 'red', gems: 100 },
  fogo: { name: 'Rua em chamas', tier: 'p990', items: ['trail:blueflame', 'paint:chameleon', 'exhaust:big'], gems: 80 },
  ouro: { name: 'Brilho de ouro', tier: 'p2990', exclPick: 'gold', gems: 150 },
};
const SUPPORTERS = 'sc';
const FOR_SUPPORTERS: Contents = {
  name: 'Obrigado, apoiador',
  tier: 'p1990',
  items: ['rims:all'],
  exclPick: 'red',
  gems: 300,
  vipDays: 15,
};

const ROTATION = Object.keys(DAYS);

function turnOf(day: string): number {
  return Math.floor(Date.parse(day) / DAY_MS) % ROTATION.length;
}

/** @param key of the contents; an offer's id is its day and this */
function entryOf(day: string, key: string, odKind: OfferKind): CatalogueEntry | null {
  const contents = key === SUPPORTERS ? FOR_SUPPORTERS : Object.hasOwn(DAYS, key) && DAYS[key];
  if (!contents) return null;
  const { name, tier, items = [], packPick, exclPick, gems, vipDays } = contents;
  return {
    id: `${OFFER_ID}${day}:${key}`,
    kind: 'bundle',
    name,
    price: OFFER_TIERS[tier],
    od: tier,
    odKind,
    items: items.map((id) => ({ id, name: catalogueEntry(id)?.name ?? id, owned: false })),
    bundleGems: gems,
    ...(packPick && { bundlePackPick: true }),
    ...(exclPick && { bundleExclPick: exclPick }),
    ...(vipDays && { vipDays }),
  };
}

export function offerById(id: string): CatalogueEntry | null {
  const [, day, key] = /^od:(\d{4}-\d\d-\d\d):(\w+)$/.exec(id) ?? [];
  return day ? entryOf(day, key, key === SUPPORTERS ? 'sc' : 'day') : null;
}

function keyFor(backEnd: BackEnd, accountId: number, day: string): { key: string; odKind: OfferKind } {
  const isWeekend = WEEKEND.includes(new Date(day).getUTCDay());
  if (isWeekend && owns(backEnd, accountId, 'tag:supporter') && !hasBought(backEnd, accountId, `:${SUPPORTERS}`)) {
    return { key: SUPPORTERS, odKind: 'sc' };
  }
  const owned = ownedItems(backEnd, accountId);
  const isWorth = (key: string) => {
    const { items = [], packPick, exclPick } = DAYS[key];
    const canChoose =
      (packPick && picksThatRemain(owned, 'pack') > 0) || (exclPick && picksThatRemain(owned, exclPick) > 0);
    return canChoose || items.filter((item) => !itemHeld(item, owned)).length > NEARLY_OWNED;
  };
  const first = turnOf(day);
  const inOrder = ROTATION.map((_, i) => ROTATION[(first + i) % ROTATION.length]);
  const key = inOrder.find(isWorth) ?? inOrder[0];
  return { key, odKind: key === inOrder[0] ? 'day' : 'reserve' };
}

/** The offer that the account sees today, or null when it has bought enough of them. */
export function offerOfDay(backEnd: BackEnd, accountId: number): DailyOffer | null {
  const now = backEnd.clock.now();
  const day = brasiliaDay(now);
  const ends = endOfDay(day);
  const boughtIn = (days: number) => offersBoughtSince(backEnd, accountId, ends - days * DAY_MS).length;
  if (boughtIn(1) >= OFFER_LIMITS.aDay || boughtIn(OFFER_LIMITS.days) >= OFFER_LIMITS.most) return null;

  const { key, odKind } = keyFor(backEnd, accountId, day);
  const entry = entryOf(day, key, odKind);
  if (!entry) return null;
  const owned = ownedItems(backEnd, accountId);
  const items = (entry.items ?? []).map((item) => ({ ...item, owned: itemHeld(item.id, owned) }));
  return { ...entry, items, ends } as DailyOffer;
}
