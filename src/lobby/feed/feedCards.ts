/** Turns the news of the server into the cards of the lobby's message board. */
import type { feed } from '@/account/api/company/social';
import { PODIUM_PLACES, PRIZE_PLACES } from '@/account/ranking/boards';
import { html, type Markup } from '@/base/dom/html';
import { serverNow } from '@/base/serverClock';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import { dualPriceHtml } from '@/economy/currency';
import { luckShown } from '@/economy/luckGate';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDistance, fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { shopImageUrl } from '@/shop/shopImageUrl';

// Some keys are put together in the code, such as `soc.feed.${t}` or the six under `soc.feed.rec`,
// so a search for the whole key does not find their use.
registerTexts({
  'soc.feed.topSolo': '{nome} lidera o ranking com <b>{dist}</b>',
  'soc.feed.topSoloSub': 'Consegue passar?',
  'soc.feed.topChase': '{nome} fugiu <b>{dist}</b> da polícia',
  'soc.feed.topChaseSub': 'Recorde da Perseguição',
  'soc.feed.news': '<b>{item}</b> por {preco}',
  'soc.feed.newsSub': 'Na loja',
  'soc.feed.merit': '{nome} trocou cones por <b class="gold">{car}</b> nos Prêmios de Mérito',
  'soc.feed.spin': '{nome} ganhou <b class="gold">{car}</b> no Giro Corvena',
  'soc.feed.spinOld': '{nome} ganhou <b class="gold">{car}</b> no antigo Giro Corvena',
  'soc.feed.aCar': 'um carro',
  'soc.feed.aRareCar': 'um carro raro',
  'soc.feed.got': '{nome} ganhou <b>{item}</b>',
  'soc.feed.gotVip': '{nome} ganhou <b class="gold">VIP</b>',
  'soc.feed.becameVip': '{nome} virou <b class="gold">VIP</b>',
  'soc.feed.bought': '{nome} comprou <b>{item}</b>',
  'soc.feed.win': '{nome} venceu uma corrida online',
  'soc.feed.nthWin': '{n}ª vitória',
  'soc.feed.daily': '{nome} venceu o <b class="gold">Desafio do dia</b>',
  'soc.feed.passed': 'passou {nome}',
  'soc.feed.rec.take.chase': '{nome} pegou o {tier} da Perseguição',
  'soc.feed.rec.take.free': '{nome} pegou o {tier} da Pista livre',
  'soc.feed.rec.take.solo': '{nome} pegou o {tier} do Recorde',
  'soc.feed.rec.enter.chase': '{nome} entrou no {tier} da Perseguição',
  'soc.feed.rec.enter.free': '{nome} entrou no {tier} da Pista livre',
  'soc.feed.rec.enter.solo': '{nome} entrou no {tier} do Recorde',
  'soc.feed.now': 'agora',
  'soc.feed.agoMin': 'há {n} min',
  'soc.feed.agoH': 'há {n} h',
  'soc.feed.yesterday': 'ontem',
  'soc.feed.daysAgo': { one: 'há {n} dia', other: 'há {n} dias' },
});

/**
 * Taken from the return type of `feed`, so that a change in the server's answer shows up here as a
 * type error.
 */
type News = NonNullable<Awaited<ReturnType<typeof feed>>>;
type FeedEvent = News['events'][number];

export interface FeedCard {
  /** What somebody got, or a lower place; a win or a podium; the leader of a board; what the shop sells. */
  kind: 'buy' | 'rec' | 'top' | 'news';
  /** Where a press leads: the rankings, the ranked duel, or a bought item in the shop. */
  to?: 'ranking' | 'ranked' | { item: string };
  /**
   * Only the inside of the card; the board puts the button or the plain frame around it.
   */
  html: Markup;
}

const MOST_EVENTS = 14;
/** The packs that the board recommends, where the shop has them. */
const PACKS_SHOWN = ['trails:all', 'cars:jdm', 'cars:br', 'cars:all'] as const;
/** Between two cards about boards or the shop stand as many about people. */
const PEOPLE_IN_A_ROW = 2;
/**
 * The keys are the `t` of an event with an item, which picks the text directly.
 */
const ITEM_TEXTS = { buy: 'soc.feed.bought', gift: 'soc.feed.got' } as const;
const VIP_TEXTS = { buy: 'soc.feed.becameVip', gift: 'soc.feed.gotVip' } as const;
/** The kinds of item with a picture of their own, except for what belongs to an event. */
const PICTURED =
  /^(cars|pack|trails|paint|neon|rims?|kit|parts|wings?|bumpers?|exhausts?|skirt|hood|mirror|pass|plate):(?!.*hw\d\d)/;
/**
 * Looked up by the part of an item's id before the colon, for items without a picture.
 */
const KIND_ICONS = new Map([
  ['coins', 'gem'],
  ['vip', 'star'],
  ['car', 'car'],
  ['x', 'car'],
]);
/** What an app store sells at its own price. */
const PAID_ONLY = /^(coins:|starter$|comeback$)/;
const SECONDS = { now: 90, hour: 3600, day: 86_400 } as const;

/**
 * Turns one answer of the server into the whole row of cards. `now` is the server's time, because
 * the events carry that too and a wrong clock on the device would make their ages wrong.
 */
export function cardsOf({ events, tops }: News, catalogue: readonly ShopEntry[] = [], now = serverNow()): FeedCard[] {
  // Filtered before it is cut, so that events which may not be told do not use up any of the 14
  // places.
  const told = events.filter(mayTell).slice(0, MOST_EVENTS);
  return interleaved([...told.map((event) => eventCard(event, now)), ...leaderCards(tops), ...packCards(catalogue)]);
}

/**
 * Spins depend on the gate for luck. In a store build, purchases of what the store sells itself
 * are left out, while the same item as a gift is still told.
 */
function mayTell(event: FeedEvent): boolean {
  if (event.t === 'spin') return luckShown();
  return event.t !== 'buy' || !isStoreBuild() || !PAID_ONLY.test(event.item);
}

/**
 * Keeps the order within each of the two groups. Five cards about people (P) and two others (O)
 * become P P O P P O P.
 */
function interleaved(cards: readonly FeedCard[]): FeedCard[] {
  const isOfPerson = ({ kind }: FeedCard) => kind === 'buy' || kind === 'rec';
  const people = cards.filter(isOfPerson);
  const others = cards.filter((card) => !isOfPerson(card));
  const mixed: FeedCard[] = [];
  while (people.length + others.length > 0) {
    // An empty list gives nothing to `splice`, so the rest of the longer one simply follows. Both
    // lists are copies made by `filter`, and the caller's cards stay whole.
    mixed.push(...people.splice(0, PEOPLE_IN_A_ROW), ...others.splice(0, 1));
  }
  return mixed;
}

/**
 * Tells the events apart by what they carry: an item, a car, or else a win or a record. The order
 * of the checks also narrows the type for each helper.
 */
export function eventCard(event: FeedEvent, now: number): FeedCard {
  const nome = nameHtml(event.name);
  const time = timeAgoText(event.at, now);
  if ('item' in event) return itemCard(event, nome, time);
  if ('car' in event) return carCard(event, nome, time);
  if (event.t !== 'win') return recordCard(event, nome, time);
  const sub = `${tr('soc.feed.nthWin', { n: fmtInt(event.value) })} · ${time}`;
  return { kind: 'rec', to: 'ranking', html: contentHtml(icon('flag'), trHtml('soc.feed.win', { nome }), sub) };
}

function itemCard(
  { t, item, itemName: name }: Extract<FeedEvent, { item: string }>,
  nome: Markup,
  time: string,
): FeedCard {
  // Every VIP item shares one text that does not name it, whatever its length or variant.
  const keys = item.startsWith('vip:') ? VIP_TEXTS : ITEM_TEXTS;
  const text = trHtml(keys[t], { nome, item: dataText(name) });
  // `gift` or `shop` is only the sign for an item that has neither a picture nor an icon for its
  // kind.
  return { kind: 'buy', to: { item }, html: contentHtml(itemSign(item, t === 'gift' ? 'gift' : 'shop'), text, time) };
}

function carCard({ t, car: model }: Extract<FeedEvent, { car: string }>, nome: Markup, time: string): FeedCard {
  // While the merit prizes are switched on, a spin is told as one of the old wheel.
  const key: TextKey = t === 'spin' && switchOn('merito') ? 'soc.feed.spinOld' : `soc.feed.${t}`;
  const isTrade = t === 'merit';
  // Without a name the card still makes sense: 'um carro' for a trade, 'um carro raro' for a spin.
  const car = carName(model) ?? tr(isTrade ? 'soc.feed.aCar' : 'soc.feed.aRareCar');
  // Has no `to`, so the board shows it as plain text that cannot be pressed.
  return { kind: 'buy', html: contentHtml(icon(isTrade ? 'cone' : 'spin'), trHtml(key, { nome, car }), time) };
}

/** Only the day's challenge has no board to look at. */
function recordCard(event: Extract<FeedEvent, { t: 'rec' }>, nome: Markup, time: string): FeedCard {
  // Whom the record passed is not always known; the empty part is dropped before joining, so no
  // separator is left over.
  const sub = [fmtDistance(event.value), event.beat && tr('soc.feed.passed', { nome: event.beat }), time];
  const subLine = sub.filter(Boolean).join(' · ');
  if (event.board === 'daily') {
    return { kind: 'rec', html: contentHtml(icon('cup'), trHtml('soc.feed.daily', { nome }), subLine) };
  }
  // Taken apart only here, after the day's challenge has returned: `board` is then one of the
  // three that have texts.
  const { board, pos } = event;
  // First place is 'take', any other 'enter'. Place 1 in the chase gives the key
  // `soc.feed.rec.take.chase`.
  const text = trHtml(`soc.feed.rec.${pos === 1 ? 'take' : 'enter'}.${board}`, { nome, tier: tierHtml(pos) });
  // A place below the podium gets the quieter look of a purchase. Both kinds count as cards about
  // people when the board is mixed.
  return { kind: pos <= PODIUM_PLACES ? 'rec' : 'buy', to: 'ranking', html: contentHtml(icon('cup'), text, subLine) };
}

/**
 * One card for each board that has a leader; an empty board gives none.
 */
function leaderCards({ solo, chase }: News['tops']): FeedCard[] {
  const cardOf = (leader: typeof solo, board: 'topSolo' | 'topChase'): FeedCard[] => {
    if (!leader) return [];
    const text = trHtml(`soc.feed.${board}`, { nome: nameHtml(leader.name), dist: fmtDistance(leader.value) });
    return [{ kind: 'top', to: 'ranking', html: contentHtml(icon('cup'), text, tr(`soc.feed.${board}Sub`)) }];
  };
  return [...cardOf(solo, 'topSolo'), ...cardOf(chase, 'topChase')];
}

function packCards(catalogue: readonly ShopEntry[]): FeedCard[] {
  // Goes through the recommended packs, not the catalogue, so the cards keep the order of that
  // list and a pack that is not on sale is skipped.
  return PACKS_SHOWN.flatMap((id): FeedCard[] => {
    const pack = catalogue.find((entry) => entry.id === id);
    if (!pack) return [];
    const text = trHtml('soc.feed.news', { item: dataText(pack.name), preco: dualPriceHtml(pack) });
    return [{ kind: 'news', to: { item: id }, html: contentHtml(itemSign(id, 'shop'), text, tr('soc.feed.newsSub')) }];
  });
}

/**
 * Has no line for the time. It does not pass through `cardsOf`: the board sets it before the news
 * and keeps it when they change.
 */
export function rankedCard(content: Markup): FeedCard {
  return { kind: 'rec', to: 'ranked', html: html`${icon('cup')}<span>${content}</span>` };
}

/** The secret car stays one. Undefined for a car that is newer than this game. */
function carName(model: string): string | undefined {
  // The secret car is asked about first, so its name stays hidden even though the catalogue may
  // have it.
  return isSecretCar(model) ? '???' : CAR_SPECS[model]?.name;
}

function nameHtml(name: string): Markup {
  // `translate="no"` keeps the browser's translation from turning a player's name into other
  // words.
  return html`<b class="pf-link" data-profile="${name}" translate="no">${name}</b>`;
}

function tierHtml(place: number): Markup {
  // Names the smallest circle that the place belongs to: first place alone, then the podium, then
  // the places with a prize.
  if (place > PODIUM_PLACES) return html`<b>TOP ${PRIZE_PLACES}</b>`;
  return html`<b class="gold">TOP ${place === 1 ? 1 : PODIUM_PLACES}</b>`;
}

function itemSign(item: string, otherwise: string): Markup {
  // The starter pack borrows another picture. For the rest this is the item's own id, or false:
  // 'trails:all' has a picture, while an id with 'hw26' after the colon falls back to an icon.
  const picture = item === 'starter' ? 'gift-roleta' : PICTURED.test(item) && item;
  if (!picture) return icon(KIND_ICONS.get(item.split(':')[0]) ?? otherwise);
  return html`<img src="${shopImageUrl(picture)}" alt="" loading="lazy" decoding="async" draggable="false">`;
}

function contentHtml(sign: Markup, text: Markup, sub: string): Markup {
  return html`${sign}<span>${text}<small>${sub}</small></span>`;
}

function timeAgoText(at: number, now: number): string {
  // An event slightly ahead of `now` would have a negative age and counts as just happened.
  const seconds = Math.max(0, (now - at) / 1000);
  if (seconds < SECONDS.now) return tr('soc.feed.now');
  // Rounded, and told in minutes from 90 seconds on, so the first value is 2 and not 1.
  if (seconds < SECONDS.hour) return tr('soc.feed.agoMin', { n: Math.round(seconds / 60) });
  // 5400 seconds are 1.5 hours and read as 2; just under a day reads as 24.
  if (seconds < SECONDS.day) return tr('soc.feed.agoH', { n: Math.round(seconds / SECONDS.hour) });
  // Means an age of 24 to 48 hours, not the calendar's yesterday.
  if (seconds < 2 * SECONDS.day) return tr('soc.feed.yesterday');
  return tr('soc.feed.daysAgo', { n: Math.round(seconds / SECONDS.day) });
}
