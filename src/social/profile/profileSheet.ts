/** What a player's profile shows, from the car down to the buttons. */
import type { ProfileReply } from '@/account/api/company/social';
import { kmText, profileHeadHtml, statCellHtml } from '@/account/profile/profileHead';
import { monthText } from '@/account/profile/profileTexts';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { thumbAttr, thumbHtml } from '@/cars/thumbs/thumbKey';
import { normalizePerf } from '@/cars/upgrades/carPerf';
import { perfLineHtml } from '@/cars/upgrades/perfTexts';
import { platformBadgeHtml } from '@/online/platformBadges';
import { PLATFORM_CODES } from '@/online/relay/relayRecords';
import { shownCarName } from '@/online/screens/driverRow';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { fmtDistance, fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { pastSeasonsHtml } from './pastSeasons';
import { medalsHtml } from './profileMedals';

/**
 * Turns a ProfileReply into the markup of the profile sheet, without keeping state or sending
 * anything. profileHtml puts the whole together from smaller parts, and the relation in rel
 * decides between the owner's buttons and those for others. The parts for likes and friendship are
 * exported too, so that they can be redrawn alone inside pf-likes and pf-friend. A button that
 * leads to an action names it in data-pf, with one of the ProfilePress words.
 */
type Profile = ProfileReply['profile'];

/** What a button does, as its `data-pf` says. */
export type ProfilePress =
  'login' | 'add' | 'accept' | 'gift' | 'party' | 'like' | 'liked' | 'market' | 'report' | 'replays' | 'lv' | 'ach';

/** "12.345" no longer fits in the largest type. */
const LONGEST_SHORT_KM = 5;
const HEART_PATH = 'M12 20C5.5 15.4 3 12 3 8.7a4.8 4.8 0 0 1 9-2.3 4.8 4.8 0 0 1 9 2.3c0 3.3-2.5 6.7-9 11.3z';
/**
 * The same outline is drawn twice, so that styles can treat the path with class f apart from the
 * other.
 */
const HEART = html`<svg class="ico pf-heart" viewBox="0 0 24 24"><path class="f" d="${HEART_PATH}"/><path d="${HEART_PATH}"/></svg>`;

/** While there is nobody to show yet, or at all. */
export function noteHtml(name: string, text: string): Markup {
  // The heading has the same id as in the full profile, so the name is found in one place
  // whichever of the two is shown.
  return html`<p class="kicker">${tr('pf.kicker')}</p>
    <h3 class="pf-name" id="pf-name" translate="no">${name}</h3><p role="status">${text}</p>`;
}

export function profileHtml(reply: ProfileReply, isSignedIn: boolean): Markup {
  const { profile, rel } = reply;
  const isSelf = rel === 'self';
  // The owner is tested first: a player with gt set still reads the kicker for one's own profile.
  const kicker = tr(isSelf ? 'pf.kickerSelf' : profile.gt ? 'pf.kickerGuest' : 'pf.kicker');
  // In the head, lv comes after the spread, so with the 'niveis' switch off the level passed on is
  // 0 whatever the reply says. The message line pf-msg stands outside the likes and friend parts,
  // and so survives when either is redrawn.
  return html`${carHtml(profile)}
    <div class="pf-who">
      ${profileHeadHtml({ ...profile, lv: switchOn('niveis') ? profile.lv : 0 }, { kicker, nameId: 'pf-name', levelOpens: isSelf })}
      <div class="pf-facts"><p>${factsHtml(reply)}</p><div id="pf-likes">${likesHtml(reply, isSignedIn)}</div></div>
    </div>
    <div class="pf-figures">${statsHtml(profile)}${switchOn('conquistas') && extraHtml(profile.extra, isSelf)}${pastSeasonsHtml(profile.seasonBest)}${medalsHtml(reply)}</div>
    <div class="pf-acts">
      ${isSelf ? ownActsHtml() : othersActsHtml(reply, isSignedIn)}
      ${profile.listings > 0 && listingsHtml(profile.listings)}
      <p class="acc-msg" id="pf-msg" role="status"></p>
      ${!isSelf && html`<button type="button" class="cv-sec" data-pf="report">${tr('pf.report')}</button>`}
    </div>`;
}

function carHtml({ look, perf }: Profile): Markup {
  // Without a look the performance line is left out too, even if the reply has perf.
  if (!look) return html`<div class="pf-car"><p>${tr('pf.noCar')}</p></div>`;
  return html`<div class="pf-car">${thumbHtml(thumbAttr(look))}<b translate="no">${shownCarName(look.model)}</b></div>
    ${switchOn('perf') && perf && html`<div class="pf-perf">${perfLineHtml(normalizePerf(perf))}</div>`}`;
}

/**
 * The value of where is also the end of a text key, so a new value needs its own text. A platform
 * code that is not in PLATFORM_CODES becomes undefined.
 */
function factsHtml({ profile, where }: ProfileReply): HtmlValue {
  return [
    html`<span>${tr('pf.since', { date: monthText(profile.since) })}</span>`,
    where && html`<span class="${where !== 'off' && 'live'}">${tr(`pf.where.${where}`)}</span>`,
    platformBadgeHtml(oneOf(profile.pf, PLATFORM_CODES, undefined)),
  ];
}

function statsHtml({ odo, stats }: Profile): Markup {
  const km = kmText(odo);
  // The length counts the separator as well: "12.345" has six characters and gets the smaller
  // type, "9,9" has three and does not.
  const kmCell = statCellHtml(
    html`${km}<small> km</small>`,
    tr('pf.kmTotal'),
    km.length > LONGEST_SHORT_KM ? 'pf-km is-long' : 'pf-km',
  );
  // The distance is shown even when the other figures are withheld.
  if (!stats) return html`<ul class="pf-stats">${kmCell}</ul><p class="pf-private">${tr('pf.private')}</p>`;
  const { best, wins, races, bestChase, bestFree } = stats;
  // Record, wins and races appear even at zero; the chase and free records only once there is one.
  return html`<ul class="pf-stats">${kmCell}
    ${statCellHtml(fmtDistance(best), tr('pf.record'))}
    ${statCellHtml(fmtInt(wins), tr(wins === 1 ? 'pf.win1' : 'pf.winN'))}
    ${statCellHtml(fmtInt(races), tr('pf.races'))}
    ${bestChase > 0 && statCellHtml(fmtDistance(bestChase), tr('pf.chase'))}
    ${bestFree > 0 && statCellHtml(fmtDistance(bestFree), tr('pf.free'))}
  </ul>`;
}

function extraHtml(extra: Profile['extra'], isSelf: boolean): Markup {
  // maxNear decides on the whole list: while it is undefined, the average, esc and the top car
  // stay away too. A maxNear of 0 counts as present.
  const { ach, achTotal, maxAvg = 0, maxNear, esc, topCar, topCarRuns = 0 } = extra;
  const count = { a: ach, b: achTotal };
  // The owner's achievements are a button that opens their screen; for other players the same
  // count is a plain line.
  return html`${
    maxNear !== undefined &&
    html`<ul class="pf-stats">
      ${maxAvg > 0 && statCellHtml(`${fmtInt(maxAvg)} km/h`, tr('pf.maxAvg'))}
      ${statCellHtml(fmtInt(maxNear), tr('pf.maxNear'))}
      ${statCellHtml(fmtInt(esc ?? 0), tr('pf.esc'))}
      ${topCar && statCellHtml(shownCarName(topCar), tr('pf.topCar', { n: fmtInt(topCarRuns) }))}
    </ul>`
  }
  ${
    isSelf
      ? html`<button type="button" class="row pf-ach" data-pf="ach">${icon('cup')}
          <span><b>${tr('pf.ach')}</b><small>${tr('pf.achOf', count)}</small></span>${icon('right')}</button>`
      : html`<p class="pf-ach">${tr('pf.achLine', count)}</p>`
  }`;
}

function listingsHtml(n: number): Markup {
  return html`<button type="button" class="row" data-pf="market">${icon('market')}
    <span><b>${tr('pf.market')}</b><small>${tr('pf.forSale', { n })}</small></span></button>`;
}

function ownActsHtml(): Markup {
  return html`<button type="button" class="row" data-pf="replays">
      ${icon('film')}<span><b>${tr('rpl.btn')}</b><small>${tr('rpl.btnDesc')}</small></span>
    </button>
    <p>${tr('pf.selfNote')}</p>`;
}

/** @param isFresh the player has liked it just now */
export function likesHtml({ profile, rel, liked }: ProfileReply, isSignedIn: boolean, isFresh = false): Markup {
  const n = fmtInt(profile.likes);
  // One's own likes are only a count, with no button to press.
  if (rel === 'self') {
    const words = tr(profile.likes === 1 ? 'pf.like1' : 'pf.likeN');
    return html`<p class="pf-like">${HEART}${profile.likes > 0 ? html`<b>${n}</b> ${words}` : tr('pf.likeZero')}</p>`;
  }
  // The order matters: a given like comes first, then a signed-in player may like, and anybody
  // else is led to the login.
  const press: ProfilePress = liked ? 'liked' : isSignedIn ? 'like' : 'login';
  // aria-pressed needs the word "false" as much as "true", hence the String call.
  return html`<button type="button" class="chip pf-like ${isFresh && 'just-liked'}" id="pf-like" data-pf="${press}"
    aria-pressed="${String(liked)}" aria-label="${tr(liked ? 'pf.likedAria' : 'pf.likeAria', { n })}">
    ${HEART}${tr(liked ? 'pf.liked' : 'pf.likeBtn')} <b>${n}</b></button>`;
}

export function friendHtml({ rel }: ProfileReply, isSignedIn: boolean): Markup {
  if (rel === 'friend') {
    return html`${doneHtml(tr('pf.friends'))}
      <button type="button" class="btn" data-pf="gift">${icon('gift')}${tr('pf.gift')}</button>`;
  }
  // A request already sent leaves just a disabled button, so it cannot be pressed a second time.
  if (rel === 'out') return doneHtml(tr('pf.sent'));
  // A request from the other player makes this the button that accepts it. Otherwise asking takes
  // an account, so a visitor who is not signed in gets the login.
  const press: ProfilePress = rel === 'in' ? 'accept' : isSignedIn ? 'add' : 'login';
  return html`<button type="button" class="primary" id="pf-friend-go" data-pf="${press}">
    ${icon('plus')}${tr(rel === 'in' ? 'pf.accept' : 'pf.add')}</button>`;
}

function othersActsHtml(reply: ProfileReply, isSignedIn: boolean): Markup {
  // The wrapper stays while its content is replaced after a request, and the party button beside
  // it is not touched.
  return html`<div id="pf-friend">${friendHtml(reply, isSignedIn)}</div>
    <button type="button" class="btn" data-pf="party">${icon('party')}${tr('pf.party')}</button>`;
}

function doneHtml(text: string): Markup {
  return html`<button type="button" class="btn" disabled>${icon('ok')}${text}</button>`;
}
