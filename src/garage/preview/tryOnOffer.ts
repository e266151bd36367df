/** What the try-on bar says of an item, and what its buttons do, by the item's prices and the player's wallet. */
import type { HtmlValue } from '@/base/dom/html';
import { PREMIUM_KIT_ITEM } from '@/cars/parts/partSlots';
import { type Currency, dualPriceHtml, fmtAmount, gemsHtml, goldHtml, walletAmount } from '@/economy/currency';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { allPrices } from '@/shop/prices';
import { has } from '@/shop/shopOwnership';
import '@/shop/texts/buyingTexts';

registerTexts({
  'loja.try.inPack': 'vem no {name}',
  'loja.try.kitOnly': 'só no Kit Premium',
  'loja.try.buyFor': 'Comprar por {amt}',
  'loja.try.missing': 'Faltam {amt}',
  'loja.try.loginToBuy': 'Entre na conta para comprar',
  'loja.try.seeShop': 'Ver na Loja',
  'loja.try.seeKit': 'Ver Kit Premium',
  'loja.try.orGoldNeed': 'ou {amt} · faltam {qty}',
  'loja.try.needBoth': 'faltam {gold} ou {gems}',
  'loja.try.vip': 'também vem no VIP',
  'loja.try.yours': 'já é seu',
  'loja.try.use': 'Usar',
});

/** One item that unlocks several choices. */
const PACK_KINDS = ['plate', 'laser', 'trails', 'rims', 'parts', 'pack'];
// biome-ignore format: one row
const KINDS_WITHOUT_VIP = ['tow', 'perso', 'tema', 'faixa', 'laserrgb', 'trail', 'ecu', 'filtro', 'turbo', 'fogo', 'fogo2'];
const ITEMS_WITHOUT_VIP = /^(kit|cars|nitro):/;

export interface Buyer {
  gold: number;
  gems: number;
  vip: boolean;
  owned: readonly string[];
}

export interface TryOnOffer {
  /** `shop` opens the item there; without `does` the button only says what is missing. */
  main: { label: HtmlValue; does?: Currency | 'shop' | 'wear' };
  /** The gem price, when gems would pay as well as the gold of the main button. */
  altGems?: number;
  notes: HtmlValue[];
}

/** Where the item can be bought otherwise, and where the missing money comes from. */
export function seeShop(key: TextKey = 'loja.try.seeShop'): TryOnOffer['main'] {
  return { label: tr(key), does: 'shop' };
}

function buyWith(currency: Currency, price: number): TryOnOffer['main'] {
  return {
    label: trHtml('loja.try.buyFor', { amt: (currency === 'gold' ? goldHtml : gemsHtml)(price) }),
    does: currency,
  };
}

function goldOnlyOffer(gold: number, buyer: Buyer | null): TryOnOffer {
  if (buyer && buyer.gold >= gold) return { main: buyWith('gold', gold), notes: [] };
  const label = buyer ? trHtml('loja.try.missing', { amt: goldHtml(gold - buyer.gold) }) : tr('loja.try.loginToBuy');
  return { main: { label }, notes: [goldHtml(gold), tr('loja.goldByPlaying')] };
}

function shortfall(gold: number, gems: number, buyer: Buyer): HtmlValue {
  if (buyer.gold === 0 && buyer.gems === 0) return null;
  const missingGems = gemsHtml(gems - buyer.gems);
  if (gold === 0) return trHtml('loja.need', { qty: missingGems });
  return trHtml('loja.try.needBoth', { gold: goldHtml(gold - buyer.gold), gems: missingGems });
}

function priceOffer(entry: ShopEntry, buyer: Buyer | null): TryOnOffer {
  const [gold, gems] = [walletAmount(entry, 'gold'), walletAmount(entry, 'gems')];
  if (gems === 0) return gold > 0 ? goldOnlyOffer(gold, buyer) : { main: seeShop(), notes: [] };
  if (!buyer) return { main: seeShop('loja.loginToBuy'), notes: [dualPriceHtml(entry)] };

  const hasGems = buyer.gems >= gems;
  if (gold > 0 && buyer.gold >= gold) {
    const main = buyWith('gold', gold);
    return hasGems
      ? { main, altGems: gems, notes: [] }
      : { main, notes: [trHtml('loja.orAmt', { amt: gemsHtml(gems) })] };
  }
  if (!hasGems) return { main: seeShop(), notes: [dualPriceHtml(entry), shortfall(gold, gems, buyer)] };
  const orGold = trHtml('loja.try.orGoldNeed', { amt: goldHtml(gold), qty: fmtAmount(gold - buyer.gold) });
  return { main: buyWith('gems', gems), notes: [gold > 0 && orGold] };
}

/** `entry` is missing until the catalogue has come, and `buyer` for a guest. */
export function tryOnOffer(item: string, entry: ShopEntry | undefined, buyer: Buyer | null): TryOnOffer {
  // It was bought on another device, also in a pack, or here with an answer that got lost.
  if (buyer && has(item, buyer.owned, allPrices()))
    return { main: { label: tr('loja.try.use'), does: 'wear' }, notes: [tr('loja.try.yours')] };
  if (item === PREMIUM_KIT_ITEM)
    return {
      main: seeShop('loja.try.seeKit'),
      notes: [tr('loja.try.kitOnly'), entry?.gems ? gemsHtml(entry.gems) : null].filter(Boolean),
    };
  if (!entry) return { main: seeShop(), notes: [] };

  const offer = priceOffer(entry, buyer);
  const inPack = PACK_KINDS.includes(entry.kind) && tr('loja.try.inPack', { name: dataText(entry.name) });
  const inVip = !buyer?.vip && !KINDS_WITHOUT_VIP.includes(entry.kind) && !ITEMS_WITHOUT_VIP.test(item);
  return { ...offer, notes: [inPack, ...offer.notes, inVip && tr('loja.try.vip')].filter(Boolean) };
}
