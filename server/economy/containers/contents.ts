// What is in a container. With the schedule it is known from the start and the player chooses; without it, everything
// is drawn at the opening, by the odds that the rules sheet shows.
import type { ContainerContents, ContainerPrizeItem, ContainerTier } from '@/economy/containers/containerRecords';
import type { BackEnd } from '../../BackEnd';
import { type CatalogueEntry, entriesOnSale, itemHeld } from '../../shop/catalogue';
import { GOLD_PER_GEM } from '../../shop/priceList';
import { drawn } from '../../shop/reducedPrices';
import { ownedItems } from '../../wallet/items';
import { byShare } from '../odds';
import { pieceCategory } from '../trunk/pieces';
import { OPTIONS, TIER_IDS, TIERS } from './tiers';

export interface KnownContents extends ContainerContents {
  gold: number;
  alt: number;
  options: { id: string; name: string }[];
}

/** Single pieces that fit the tier. A pack is no piece. */
function piecesOf(backEnd: BackEnd, tier: ContainerTier): CatalogueEntry[] {
  const { from, to } = TIERS[tier].pieceGems;
  return entriesOnSale(backEnd).filter(
    ({ id, gems = 0, includes }) => !includes && pieceCategory(id) !== null && gems >= from && gems <= to,
  );
}

/** The gold that stands for a piece: half of what the shop takes. */
const goldFor = ({ gems = 0 }: CatalogueEntry) => (gems * GOLD_PER_GEM) / 2;

/** What everybody finds in a container of that day. */
export function contentsOfDay(backEnd: BackEnd, tier: ContainerTier, day: string): KnownContents {
  const pieces = drawn(piecesOf(backEnd, tier), OPTIONS, `corvena-container-${tier}-${day}`);
  return {
    gold: TIERS[tier].gold,
    alt: Math.min(...pieces.map(goldFor)),
    options: pieces.map(({ id, name }) => ({ id, name })),
  };
}

/** The most gold that a container can bring on that day, where its contents are known before. */
export function mostGoldOfDay(backEnd: BackEnd, day: string): number {
  const contents = TIER_IDS.map((tier) => contentsOfDay(backEnd, tier, day));
  return Math.max(...contents.map(({ gold, alt }) => gold + alt));
}

/** A piece that the account has already turns into gold. */
export function drawPrize(backEnd: BackEnd, accountId: number, tier: ContainerTier): ContainerPrizeItem {
  const { random } = backEnd;
  const { gold } = byShare(TIERS[tier].prizes, random.fraction());
  if (gold) return { kind: 'gold', amount: gold };
  const piece = random.pick(piecesOf(backEnd, tier));
  const { id, name } = piece;
  const told = { id, name, cat: pieceCategory(id) ?? '' };
  const isHeld = itemHeld(id, ownedItems(backEnd, accountId));
  return isHeld ? { kind: 'dupe', amount: goldFor(piece), ...told } : { kind: 'item', ...told };
}
