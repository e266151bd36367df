/** What the event's panel shows: the prizes that only it has, its missions, its gold shop, and what else is on offer. */
import { badgeChipsHtml } from '@/account/tags/playerName';
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { fmtAmount, fmtBRL, gemsHtml, goldHtml } from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDayMonth, fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { eventHero } from './eventArt';
import type { EventMission, EventOffer, EventPack, EventRecord, EventShopItem, MissionProgress } from './eventRecords';
import { bannerTitle, shortItemName, timeLeft } from './eventWords';

/** The running event, or the last one while its prizes wait. */
export interface ShownEvent {
  ev: EventRecord;
  /**
   * The player's progress only. Texts, goals and rewards are in the event's own missions; the two
   * are matched by id, and an entry may be missing.
   */
  missions: readonly MissionProgress[];
  leftover: boolean;
  /**
   * Read only when leftover is true; a running event carries 0 here.
   */
  claimUntil: number;
}

/**
 * Everything about the player that the panel needs, gathered anew by EventsUi for each drawing.
 * The functions below take it as it is and change nothing, so a press shows its effect only at the
 * next drawing.
 */
export interface PanelView {
  shown: ShownEvent;
  preview: boolean;
  loggedIn: boolean;
  owned: OwnedList;
  gold: number;
  /** The mission that is being claimed, or the item that is being bought. */
  busy: string;
}

/** What a button of the panel does; the mission or item stands beside it, as `data-of`. */
export type PanelPress = 'close' | 'claim' | 'buy' | 'shop' | 'login';

interface Button {
  press: PanelPress;
  of?: string;
  label: HtmlValue;
  disabled?: boolean;
  /** The player has too little gold: a press says by how much. */
  short?: boolean;
}

const METRES_A_KM = 1000;
const TENTHS = 10;

/**
 * The id joins the press and its target, so the same button keeps its id from one drawing to the
 * next. Targets must be unique for each press, or two buttons would share an id.
 */
function button({ press, of = '', label, disabled, short }: Button): Markup {
  const marks = html`${disabled && 'disabled'} ${short && html`data-short="1"`}`;
  return html`<button type="button" class="btn" id="ev-${press}-${of}" data-ev="${press}" data-of="${of}" ${marks}>${label}</button>`;
}

const isTag = (item: string): boolean => item.startsWith('tag:');

/** A colour or a tag shows itself. */
function lookOf(item: string): Markup | null {
  // An item is written as its kind, a colon and an id, so `neon:abc` looks up the neon `abc`.
  // Other kinds, and ids without a look, give null, and the row shows words alone.
  const [kind, id = ''] = item.split(':');
  if (kind === 'tag') return badgeChipsHtml([id]);
  const look = kind === 'neon' ? eventNeon(id) : kind === 'paint' ? eventPaint(id) : undefined;
  return look ? html`<i class="ev-sw ${kind === 'neon' && 'is-neon'}" style="--c:${cssColor(look.hex)}"></i>` : null;
}

/**
 * Gold goes before an item if a reward names both, and a reward with neither shows nothing.
 */
function rewardHtml({ gold, item, name }: EventMission['reward']): HtmlValue {
  if (gold) return goldHtml(gold);
  if (!item) return null;
  // A tag is its own name.
  const words = isTag(item) ? tr('evento.tagName') : name ? dataText(name) : tr('evento.exclusive');
  return [lookOf(item), html`<span>${words}</span>`];
}

function progressText({ stat, goal }: EventMission, value: number): string {
  // Distances are kept in metres. 14,960 m becomes floor(149.6) / 10 = 14.9, so an unfinished
  // mission of 15 km does not read as full.
  if (stat === 'distance') {
    // Cut and not rounded: "15 / 15 km" is said of a mission that is done.
    const km = Math.floor((value * TENTHS) / METRES_A_KM) / TENTHS;
    return `${fmtNumber(km)} / ${fmtNumber(Math.floor(goal / METRES_A_KM))} km`;
  }
  const [a, b] = [fmtNumber(value), fmtNumber(goal)];
  if (stat === 'daily') return tr('evento.days', { a, b });
  return stat === 'boostTime' ? `${a} / ${b} s` : `${a} / ${b}`;
}

/**
 * The order of the tests matters: a claimed mission is also done, so it has to be caught first.
 * Signing in is asked for only once there is something to claim.
 */
function missionState(view: PanelView, mission: EventMission, { value, done, claimed }: MissionProgress): HtmlValue {
  if (claimed) return html`<b class="ev-done">${tr('evento.claimed')}</b>`;
  if (!done) return html`<span class="num">${progressText(mission, value)}</span>`;
  if (!view.loggedIn) return button({ press: 'login', of: mission.id, label: tr('evento.loginClaim') });
  const claiming = view.busy === mission.id;
  const label = tr(claiming ? 'evento.claiming' : 'evento.claim');
  return button({ press: 'claim', of: mission.id, label, disabled: claiming });
}

function missionHtml(view: PanelView, mission: EventMission): Markup {
  const { missions } = view.shown;
  // A mission without progress counts as untouched, so the panel can list every mission to a
  // player who has none recorded.
  const own = missions.find(({ id }) => id === mission.id) ?? { id: '', value: 0, done: false, claimed: false };
  // Progress may run past the goal. With a goal of 3 and a value of 5, the bar reports 3 and fills
  // to 100%; with a value of 2 it reports 2 and fills to 67%.
  const value = Math.min(mission.goal, own.value);
  const percent = Math.min(100, Math.round((own.value / mission.goal) * 100));
  const text = dataText(mission.text);
  return html`<li class="evm ${own.done && 'is-done'} ${own.claimed && 'is-claimed'}">
    <p><b>${text}</b><span class="ev-reward">${rewardHtml(mission.reward)}</span></p>
    <div class="bar ${own.done && 'way'}" role="progressbar" aria-label="${text}" aria-valuemax="${mission.goal}"
      aria-valuenow="${value}" style="--v:${percent}%"><i></i></div>
    <div class="ev-state">${missionState(view, mission, own)}</div>
  </li>`;
}

interface Prize {
  item: string;
  name: string;
  how: string;
}

/** An item that both a mission and the shop give is named once, as the mission's. */
function prizesOf({ ev, leftover }: ShownEvent): Prize[] {
  // Missions that pay only gold drop out here, as they have no item to show.
  const won = ev.missions.flatMap(({ reward: { item, name = tr('evento.exclusive') } }) =>
    item ? [{ item, name, how: tr('evento.howMission') }] : [],
  );
  const sold = ev.shop.map(({ item, name, gold }) => ({
    item,
    name,
    how: tr('evento.howShop', { n: fmtAmount(gold) }),
  }));
  // Mission prizes stand before the shop's, and the filter below keeps the first of each item, so
  // the mission's wording wins. For an event that is over the shop's items are left out.
  const prizes = leftover ? won : [...won, ...sold];
  return prizes.filter(({ item }, i) => prizes.findIndex((other) => other.item === item) === i);
}

function prizeHtml({ owned }: PanelView, { item, name, how }: Prize): Markup {
  const has = owned.includes(item);
  const title = isTag(item) ? tr('evento.tagName') : shortItemName(name);
  return html`<li class="${has && 'is-got'}">${lookOf(item)}<span><b>${title}</b>
    <small>${has ? tr('evento.yours') : how}</small></span></li>`;
}

/**
 * Owning the item is looked at before anything else, so it takes the place of both buttons. Too
 * little gold does not disable the button but marks it as short; gold equal to the price is
 * enough.
 */
function shopRow(view: PanelView, { item, name, desc, gold }: EventShopItem): Markup {
  const { owned, loggedIn, busy } = view;
  const buy = loggedIn
    ? button({ press: 'buy', of: item, label: goldHtml(gold), disabled: busy === item, short: view.gold < gold })
    : button({ press: 'login', of: item, label: tr('evento.loginBuy') });
  const action = owned.includes(item) ? html`<b class="ev-done">${tr('evento.yours')}</b>` : buy;
  return row([lookOf(item), words(dataText(name), dataText(desc)), action]);
}

/**
 * The gem price is always given and gold is an optional second one. The old gold price appears
 * only beside a current one, so the two sides stay comparable.
 */
function offerRow({ item, name, gems, wasGems, gold, wasGold }: EventOffer): Markup {
  const was = html`<s aria-label="${tr('evento.priceWas')}">${gemsHtml(wasGems)}${gold && wasGold && [' · ', goldHtml(wasGold)]}</s>`;
  const now = html`<span aria-label="${tr('evento.priceNow')}">${gemsHtml(gems)}${gold && [' · ', goldHtml(gold)]}</span>`;
  return row([
    html`<span><b>${dataText(name)}</b><small>${was} ${now}</small></span>`,
    button({ press: 'shop', of: item, label: tr('evento.seeShop') }),
  ]);
}

/**
 * The price is in reais, not in gems or gold. The button only leads to the shop, as it does for an
 * offer.
 */
function packRow({ item, name, desc, price }: EventPack): Markup {
  return row([
    words(dataText(name), dataText(desc)),
    html`<b class="num">${fmtBRL(price)}</b>`,
    button({ press: 'shop', of: item, label: tr('evento.see') }),
  ]);
}

/**
 * These two are constants that functions above them use. That works because those functions run
 * only after the module has loaded; a call while it loads would fail.
 */
const row = (content: HtmlValue): Markup => html`<li class="row">${content}</li>`;
const words = (name: string, text: string): Markup => html`<span><b>${name}</b><small>${text}</small></span>`;

/** Nothing when there is nothing to list. */
function list(title: HtmlValue, rows: readonly Markup[], className = ''): HtmlValue {
  // Without rows the result is false, so the heading disappears together with its list.
  return rows.length > 0 && html`<h3>${title}</h3><ul class="${className}">${rows}</ul>`;
}

function missionList(view: PanelView): HtmlValue {
  const { missions } = view.shown.ev;
  if (missions.length === 0) return html`<p class="ev-note">${tr('evento.noMissions')}</p>`;
  const rows = missions.map((mission) => missionHtml(view, mission));
  // This button has no target, which keeps its id apart from the sign-in buttons of single
  // missions.
  const signIn = !view.loggedIn && button({ press: 'login', label: tr('evento.loginCount') });
  return [list(trHtml('evento.secMissions'), rows, 'ev-missions'), signIn];
}

function shopList(view: PanelView): HtmlValue {
  const { ev } = view.shown;
  const sub = view.loggedIn ? trHtml('evento.shopSubHave', { g: goldHtml(view.gold) }) : tr('evento.shopSub');
  const title = html`${tr('evento.shopTitle', { name: dataText(ev.name) })} <small>${sub}</small>`;
  return list(
    title,
    ev.shop.map((item) => shopRow(view, item)),
  );
}

function rangeText({ ev, leftover, claimUntil }: ShownEvent): string {
  if (leftover) return tr('evento.ended', { time: timeLeft(claimUntil) });
  // As the end is exclusive, the last day is taken from one millisecond before it, while the time
  // left counts to the end itself.
  return tr('evento.range', { a: fmtDayMonth(ev.start), b: fmtDayMonth(ev.end - 1), time: timeLeft(ev.end) });
}

/** Once an event is over, only its missions still pay. */
export function panelHtml(view: PanelView): Markup {
  const { shown, preview } = view;
  const { ev, leftover } = shown;
  const hero = eventHero(ev.theme.id);
  const prizes = prizesOf(shown).map((prize) => prizeHtml(view, prize));
  // In a store build the packs are emptied, and list() then drops their heading too.
  const packs = isStoreBuild() ? [] : ev.packs;
  const onOffer = !leftover && [
    shopList(view),
    list(trHtml('evento.secOffers'), ev.offers.map(offerRow)),
    list(tr('evento.secPack'), packs.map(packRow)),
  ];
  return html`${hero}
    <header>
      <div><p class="kicker">${tr('evento.kicker')} · ${rangeText(shown)}</p><h2 id="ev-title">${bannerTitle(ev)}</h2></div>
      <button type="button" class="ico-btn" id="ev-close" data-ev="close" aria-label="${tr('evento.close')}">${icon('x')}</button>
    </header>
    ${preview && html`<p class="ev-note">${tr('evento.adminPreview')}</p>`}
    ${list(trHtml('evento.secPrizes'), prizes, 'ev-prizes')}
    ${missionList(view)}
    ${onOffer}
    <p class="ev-note">${tr('evento.note')}</p>`;
}
