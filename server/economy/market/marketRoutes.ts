// The players' market: builds that one player shows and others buy for gems. The seller keeps car and look, so the
// same listing sells any number of times.
import * as v from 'valibot';
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { isRecord } from '@/base/fields';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { exclusiveVariant } from '@/cars/catalogue/exclusiveCars';
import {
  MARKET_RULES,
  type MarketBuyerPrice,
  type MarketListing,
  type MarketQuote,
  type MarketRules,
} from '@/economy/market/marketRecords';
import { filteredLook } from '@/garage/look/lettering';
import { cleanPresetName } from '@/garage/presets/savedLooks';
import { type Account, accountById, accountByName } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { lookSwitchesOf } from '../../garage/lookRights';
import { checkRoomForLook, saveBoughtLook } from '../../garage/presetRoutes';
import { deviceField, nameField, nonceField, text, wholeNumber } from '../../http/fields';
import { commonReason, defineReasons, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { DAY_MS } from '../../time/calendar';
import { ownedItems } from '../../wallet/items';
import { spend } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';
import { spendOnOthers } from '../welcomeLetter';
import { buildOf, lackingNames, missingItems, payoutOf, priceFor, priceOf } from './builds';
import {
  activeCount,
  addListing,
  endListing,
  type Listing,
  listingById,
  listingsOf,
  listingsOnSale,
  salesOf,
  salesTotal,
} from './listings';
import { paySeller } from './payouts';

const MOST_GEMS = 1e6;
/** Of an account. Each leaves two lines in the ledger for good, though the fee of what sells nothing comes back. */
const NEW_LISTINGS = { max: 50, perMs: DAY_MS } as const;

const reason = defineReasons({
  'market.gone': 'Esse anúncio saiu do Mercado.',
  'market.exclusive': 'Carro exclusivo não se vende no Mercado.',
  'market.lacking': 'Para vender, você precisa ter todas as peças desse carro.',
  'market.maxActive': 'Você já tem {max} anúncios. Tire um para anunciar outro.',
  'market.badName': 'Esse nome não passa no filtro. Escolha outro.',
  'market.priceMoved': 'O preço mudou. Confira e tente de novo.',
  'market.own': 'Esse anúncio é seu.',
  'market.sameDevice': 'Esse anúncio foi feito neste aparelho, por isso você não pode comprar dele.',
});

const idField = text(16);
const lookField = v.custom<object>(isRecord);
const COMMON = { currency: v.optional(v.literal('gems')), dev: deviceField };
const ACTS = v.variant('act', [
  v.object({
    act: v.literal('browse'),
    pack: v.optional(v.picklist(['all', 'free', 'jdm', 'de', 'br', 'us']), 'all'),
    sort: v.optional(v.picklist(['new', 'cheap', 'expensive']), 'new'),
    seller: v.optional(nameField, ''),
    ...COMMON,
  }),
  v.object({ act: v.literal('get'), id: idField, ...COMMON }),
  v.object({ act: v.literal('mine'), ...COMMON }),
  v.object({ act: v.literal('remove'), id: idField, ...COMMON }),
  v.object({ act: v.literal('quote'), look: lookField, ...COMMON }),
  v.object({
    act: v.literal('sell'),
    look: lookField,
    name: text(256),
    price: wholeNumber(0, MOST_GEMS),
    nonce: nonceField,
    ...COMMON,
  }),
  v.object({
    act: v.literal('buy'),
    id: idField,
    /** As it was shown. */
    price: v.optional(wholeNumber(0, MOST_GEMS)),
    nonce: nonceField,
    ...COMMON,
  }),
]);

type Order = v.InferOutput<typeof ACTS>;
type OrderTo<Act extends Order['act']> = Extract<Order, { act: Act }>;
type Request = RouteRequest<Order, 'anyone'>;

/** Each act answers its own part of it. */
interface MarketReply extends Partial<MarketQuote> {
  rules?: MarketRules;
  listings?: MarketListing[];
  listing?: MarketListing;
  /** Of all the player's listings: how many sales, and the gems that they brought. */
  sold?: number;
  earned?: number;
  /** The names of what the seller must own first. */
  missing?: string[];
  /** The buyer had everything, and paid nothing. */
  free?: boolean;
  /** The names of what the buyer was given. */
  got?: string[];
  forMe?: MarketBuyerPrice;
}

/** @param owned what the player who looks has, if anybody is signed in. Sellers see what others pay. */
function shown(backEnd: BackEnd, listing: Listing, accountId?: number, owned?: readonly string[]): MarketListing {
  const { id, name, look, build, price, exp, status } = listing;
  const mine = listing.accountId === accountId;
  const myPrice = owned && !mine ? priceFor(build, owned).price : price;
  return {
    id: String(id),
    name,
    model: build.model,
    seller: accountById(backEnd, listing.accountId).name,
    look,
    paint: look.paint,
    rim: look.rim,
    items: build.items,
    car: build.car,
    price,
    ...(myPrice !== price && { myPrice }),
    currency: 'gems',
    sales: salesOf(backEnd, id),
    mine,
    status,
    exp,
  };
}

function browse({ backEnd, account }: Request, { pack, sort, seller }: OrderTo<'browse'>): MarketReply {
  const nobody = 0;
  const sellerId = seller === '' ? null : (accountByName(backEnd, seller)?.id ?? nobody);
  const listings = listingsOnSale(backEnd, { pack, sort, sellerId });
  const owned = account ? ownedItems(backEnd, account.id) : undefined;
  return { rules: MARKET_RULES, listings: listings.map((each) => shown(backEnd, each, account?.id, owned)) };
}

function listingOf(backEnd: BackEnd, id: string): Listing {
  const listing = /^\d+$/.test(id) && listingById(backEnd, Number(id));
  if (!listing) throw refuse(reason('market.gone'), { status: 410 });
  return listing;
}

function open({ backEnd, account }: Request, { id }: OrderTo<'get'>): MarketReply {
  const listing = listingOf(backEnd, id);
  const owned = account ? ownedItems(backEnd, account.id) : [];
  const view = shown(backEnd, listing, account?.id, owned);
  return { listing: view.mine ? view : { ...view, forMe: priceFor(listing.build, owned) } };
}

function mine(backEnd: BackEnd, { id }: Account): MarketReply {
  const listings = listingsOf(backEnd, id).map((each) => shown(backEnd, each, id));
  return { rules: MARKET_RULES, listings, ...salesTotal(backEnd, id) };
}

function remove(backEnd: BackEnd, account: Account, id: string): MarketReply {
  const listing = listingOf(backEnd, id);
  if (listing.accountId !== account.id) throw refuse(reason('market.gone'), { status: 410 });
  endListing(backEnd, listing.id, 'removed');
  return {};
}

function quote(backEnd: BackEnd, account: Account, sent: object) {
  const look = filteredLook(sent, lookSwitchesOf(backEnd));
  const build = buildOf(backEnd, look);
  const missing = lackingNames(backEnd, account, build);
  const price = priceOf(build);
  const { car, items } = build;
  const costs = { price, payout: payoutOf(price), fee: MARKET_RULES.fee, active: activeCount(backEnd, account.id) };
  return { look, build, quoted: { car, items, ...costs, missing, currency: 'gems' as const } };
}

function sell(backEnd: BackEnd, account: Account, order: OrderTo<'sell'>): MarketReply {
  const { look, build, quoted } = quote(backEnd, account, order.look);
  const { price, active, missing } = quoted;
  const { fee, days, maxActive } = MARKET_RULES;
  const name = cleanPresetName(order.name) || CAR_SPECS[look.model].name;
  if (exclusiveVariant(look.model)) throw refuse(reason('market.exclusive'));
  if (missing.length > 0) throw refuse(reason('market.lacking'), { missing });
  if (active >= maxActive) throw refuse(reason('market.maxActive', { max: maxActive }));
  if (chatBlockReason(name)) throw refuse(reason('market.badName'));
  if (order.price !== price) throw refuse(reason('market.priceMoved'), { status: 409 });
  if (!backEnd.tally.take(`listings ${account.id}`, NEW_LISTINGS)) {
    throw refuse(commonReason('http.tooMany'), { status: 429 });
  }

  const exp = backEnd.clock.now() + days * DAY_MS;
  const id = addListing(backEnd, { accountId: account.id, dev: order.dev, name, look, build, price, fee, exp });
  spend(backEnd, account.id, 'gems', fee, `listing:${id}`);
  return {};
}

/** A second account on the seller's device would only move gems about. */
function checkBuyer({ backEnd, session }: Request, buyer: Account, listing: Listing, dev: string): void {
  const sellersDevices = [listing.dev, accountById(backEnd, listing.accountId).dev].filter(Boolean);
  if (listing.accountId === buyer.id) throw refuse(reason('market.own'));
  if ([dev, buyer.dev, session?.dev].some((device) => device && sellersDevices.includes(device))) {
    throw refuse(reason('market.sameDevice'), { status: 403 });
  }
}

function buy(request: Request, buyer: Account, order: OrderTo<'buy'>): MarketReply {
  const { backEnd, now } = request;
  const listing = listingOf(backEnd, order.id);
  if (listing.status !== 'active' || listing.exp <= now) throw refuse(reason('market.gone'), { status: 410 });
  checkBuyer(request, buyer, listing, order.dev);
  checkRoomForLook(backEnd, buyer.id);
  const forMe = priceFor(listing.build, ownedItems(backEnd, buyer.id));
  const { price } = forMe;
  if (order.price !== undefined && order.price !== price) {
    throw refuse(reason('market.priceMoved'), { status: 409, forMe });
  }

  const why = `market:${listing.id}` as const;
  const goods = missingItems(listing.build, forMe);
  spendOnOthers(backEnd, buyer.id, price, why);
  grant(backEnd, buyer.id, { items: goods.map(({ item }) => item) }, why);
  saveBoughtLook(backEnd, buyer.id, listing, listing.accountId);
  if (price > 0) paySeller(backEnd, buyer, listing, price);
  return { free: price === 0, got: goods.map(({ name }) => name) };
}

function carryOut(request: Request): MarketReply {
  const { backEnd, account, body: order } = request;
  if (order.act === 'browse') return browse(request, order);
  if (order.act === 'get') return open(request, order);
  if (!account) throw refuse(commonReason('http.signIn'), { status: 403 });
  if (order.act === 'mine') return mine(backEnd, account);
  if (order.act === 'remove') return remove(backEnd, account, order.id);
  if (order.act === 'quote') return quote(backEnd, account, order.look).quoted;
  return order.act === 'sell' ? sell(backEnd, account, order) : buy(request, account, order);
}

export const marketRoutes = {
  'POST /api/market': route({
    access: 'anyone',
    refusesEnded: true,
    body: ACTS,
    once: (order) => ('nonce' in order ? order.nonce : undefined),
    answersUser: true,
    handle: carryOut,
  }),
};
