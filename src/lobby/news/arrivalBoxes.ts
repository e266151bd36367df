/** What can arrive in a box: a release, new goods, the week's warehouse. Each has a label outside and a summary inside. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { SECOND_MS, timeParts } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { timeLeft } from '@/base/timeLeft';
import { thumbHtml } from '@/cars/thumbs/thumbKey';
import { dualPriceHtml } from '@/economy/currency';
import type { Rarity } from '@/economy/reveal/rarities';
import { carModelOf, carThumbAttr } from '@/garage/icons/itemPictures';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { trBrt } from '@/shell/text/serverTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { type ReleaseSummary, releaseName } from './releaseNotes';

// The ch.gp.* keys are put together at run time from the state (open, closed, guest) and from
// when, luck or merit. A search for a full key finds only this table, and a new state needs all
// three.
registerTexts({
  'ch.news': 'Novidades',
  'ch.newsGo': 'Ver todas as novidades',
  'ch.shop': 'Loja atualizada',
  'ch.shopKicker': 'Loja',
  'ch.shopCount': { one: '1 item novo', other: '{n} itens novos' },
  'ch.shopFresh': '<b>Chegou na loja:</b> {list}',
  'ch.shopDeals': 'Ofertas de hoje',
  'ch.shopGo': 'Ir para a loja',
  'ch.gp': 'Galpão da semana',
  'ch.gpForYou': '-{off}% · só para você',
  'ch.gpSoon': 'Abre na quinta',
  'ch.gpGo': 'Abrir o Galpão',
  'ch.gpLogin': 'Entrar na conta',
  'ch.gp.open.when': 'Até domingo, 23:59',
  'ch.gp.open.luck': '{n} cubos lacrados, só seus. Abrir é grátis e o preço aparece antes de pagar. Fecha em {left}.',
  'ch.gp.open.merit': '{n} ofertas à vista, nada sorteado. O preço aparece antes de pagar. Fecha em {left}.',
  'ch.gp.closed.when': 'Toda quinta, 00:00',
  'ch.gp.closed.luck': 'Fechado agora. Abre em {left} com {n} ofertas novas só suas, a {off}% do preço.',
  'ch.gp.closed.merit': 'Fechado agora. Abre em {left} com {n} ofertas novas, a {off}% do preço.',
  'ch.gp.guest.when': 'Toda quinta',
  'ch.gp.guest.luck':
    '{n} ofertas só suas, com {off}% de desconto, de quinta a domingo. Entre na sua conta para abrir.',
  'ch.gp.guest.merit':
    '{n} ofertas da semana, à vista, com {off}% de desconto, de quinta a domingo. Entre na sua conta para abrir.',
});

interface Item {
  id: string;
  name: string;
}

/**
 * The was-prices are handed to dualPriceHtml as a second pair beside the deal's own gold and gems.
 */
interface Deal extends Item {
  gold?: number;
  gems?: number;
  wasGold?: number;
  wasGems?: number;
}

interface Shop {
  deals: readonly Deal[];
  fresh: readonly Item[];
}

interface Warehouse {
  logged: boolean;
  open: boolean;
  /** Until it closes and until it opens, in ms from `stamp`. */
  left: number;
  opensIn: number;
  /**
   * The Date.now() of the moment the two durations were received. They are never counted down
   * themselves; timeLeft works out the rest from this stamp, so the three must be replaced
   * together.
   */
  stamp: number;
  /** Percent. */
  off: number;
  slots: number;
}

/**
 * A part that is missing or null gets no box. The shop may also come with both lists empty, which
 * boxesOf treats the same way.
 */
export interface ChegouRecord {
  release?: ReleaseSummary | null;
  shop?: Shop | null;
  galpao?: Warehouse | null;
}

export interface Box {
  k: 'news' | 'shop' | 'galpao';
  r: Rarity;
  icon: string;
  title: string;
  sub: string;
  /** Made when the box opens, so that its countdown is fresh. */
  content(): Markup;
}

const NEWS = { items: 3, longest: 150, ellipsis: '...' } as const;

/**
 * The order of the pushes is the order of the boxes: news, shop, warehouse.
 */
export function boxesOf({ release, shop, galpao }: ChegouRecord): Box[] {
  const boxes: Box[] = [];
  if (release) boxes.push(newsBox(release));
  if (shop && shop.deals.length + shop.fresh.length > 0) boxes.push(shopBox(shop));
  if (galpao) boxes.push(warehouseBox(galpao));
  return boxes;
}

/**
 * The button may be false, which is how the closed warehouse goes without a door.
 */
function contentHtml(kicker: string, title: string, body: HtmlValue, button: HtmlValue): Markup {
  return html`<header><small>${kicker}</small><h3>${title}</h3></header><div class="ch-body">${body}</div>${button}`;
}

/**
 * The action is only written into data-a; whoever listens for clicks has to know each of these
 * names. 'login' is the one that is not also the kind of a box.
 */
function doorHtml(action: Box['k'] | 'login', label: string): Markup {
  return html`<button type="button" class="btn" data-a="${action}">${label}</button>`;
}

function newsBox({ canal, versao, data, titulo, itens }: ReleaseSummary): Box {
  const name = releaseName(canal, versao);
  const items = itens.slice(0, NEWS.items).map((item) => html`<li>${shortened(item)}</li>`);
  const body = html`<ul class="news-items">${items}</ul>`;
  const content = () => contentHtml(`${name} · ${data}`, titulo, body, doorHtml('news', tr('ch.newsGo')));
  return { k: 'news', r: 'raro', icon: 'spark', title: tr('ch.news'), sub: name, content };
}

/**
 * The limit includes the ellipsis. An item of 150 characters stays whole; one of 151 is cut to
 * 147, loses any space at the end and gets the three dots, so it never exceeds 150.
 */
function shortened(item: string): string {
  const { longest, ellipsis } = NEWS;
  return item.length > longest ? item.slice(0, longest - ellipsis.length).trimEnd() + ellipsis : item;
}

function shopBox({ deals, fresh }: Shop): Box {
  const list = fresh.map(({ name }) => dataText(name)).join(', ');
  // An empty list leaves false in its place instead of a heading with nothing under it. boxesOf
  // has already made sure that at least one of the two has something.
  const body = [
    fresh.length > 0 && html`<p>${trHtml('ch.shopFresh', { list })}</p>`,
    deals.length > 0 && html`<h4 class="kicker">${tr('ch.shopDeals')}</h4><ul>${deals.map(dealHtml)}</ul>`,
  ];
  const title = tr('ch.shop');
  // New goods take precedence on the label; the deals are named only when there are none.
  const sub = fresh.length > 0 ? tr('ch.shopCount', { n: fresh.length }) : tr('ch.shopDeals');
  const content = () => contentHtml(tr('ch.shopKicker'), title, body, doorHtml('shop', tr('ch.shopGo')));
  return { k: 'shop', r: 'épico', icon: 'shop', title, sub, content };
}

/**
 * Goods with a car model are drawn from the car thumbnails, all others from the shop image filed
 * under their id.
 */
function dealHtml(deal: Deal): Markup {
  const model = carModelOf(deal.id);
  const picture = model ? thumbHtml(carThumbAttr(model), 'ch-car') : html`<img src="${shopImageUrl(deal.id)}" alt="">`;
  return html`<li class="ch-deal">
    ${picture}<b>${dataText(deal.name)}</b>
    ${dualPriceHtml(deal, { gold: deal.wasGold, gems: deal.wasGems })}
  </li>`;
}

/**
 * Label and rarity are fixed here, while the inside waits for content(), since only the inside
 * holds a countdown that ages.
 */
function warehouseBox(warehouse: Warehouse): Box {
  const { open, off } = warehouse;
  const sub = open ? tr('ch.gpForYou', { off }) : tr('ch.gpSoon');
  const content = () => warehouseHtml(warehouse);
  return { k: 'galpao', r: open ? 'lendário' : 'raro', icon: 'box', title: tr('ch.gp'), sub, content };
}

function warehouseHtml({ logged, open, left, opensIn, stamp, off, slots }: Warehouse): Markup {
  // Being signed out outweighs everything: a guest gets the guest texts whatever `open` says.
  const state = logged ? (open ? 'open' : 'closed') : 'guest';
  // Counts towards closing while open and towards opening otherwise. It is markup, so it goes
  // through trHtml as the value of {left}; the guest texts have no such place and leave it out.
  const countdown = html`<b class="ch-left">${countdownText(timeLeft(open ? left : opensIn, stamp))}</b>`;
  const body = [
    state === 'open' && html`<p class="ch-big">-${off}%</p>`,
    html`<p>${trHtml(`ch.gp.${state}.${switchOn('merito') ? 'merit' : 'luck'}`, { n: slots, off, left: countdown })}</p>`,
  ];
  // A guest is sent to sign in, a player to the open warehouse; when it is closed this is false
  // and no button appears.
  const door = logged ? open && doorHtml('galpao', tr('ch.gpGo')) : doorHtml('login', tr('ch.gpLogin'));
  return contentHtml(trBrt(`ch.gp.${state}.when`), tr('ch.gp'), body, door);
}

/** "1 d 1 h", "1 h 01 min", "0 min". */
export function countdownText(ms: number): string {
  // Rounded up to whole seconds first, so that a few milliseconds gone do not cost a whole minute:
  // 3,599,400 ms becomes 3,600,000 and reads "1 h 00 min", not "59 min". From one day on the
  // minutes are dropped.
  const { d, h, m } = timeParts(Math.ceil(ms / SECOND_MS) * SECOND_MS);
  if (d > 0) return `${d} d ${h} h`;
  return h > 0 ? `${h} h ${twoDigits(m)} min` : `${m} min`;
}
