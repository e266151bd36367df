/** The starting grid, or the two sides of a duel, over the whole screen until the countdown of a race that was found. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { shownTags } from '@/account/tags/nameLine';
import { badgeChipsHtml, clanTagHtml, styledName } from '@/account/tags/playerName';
import { pageRoot } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { afterTwoFrames } from '@/base/frames';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import type { CarLook } from '@/cars/look/carLook';
import { fillThumbsFromCache } from '@/cars/thumbs/carThumbs';
import { thumbAttr, thumbPaintHex } from '@/cars/thumbs/thumbKey';
import type { RankedMatch } from '@/group/ranked/rankedRecords';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import type { MatchRecord, RosterEntry } from '../relay/relayRecords';
import { shownCarName } from '../screens/driverRow';
import { entryMeta, entryTitle, standingText } from './entryTexts';
import { fitGrid } from './gridFit';
import { legiblePaint } from './legiblePaint';

/**
 * How long the element outlives the loss of its `on` class.
 */
const FADE_MS = 420;
const EMBLEM_PX = 56;

/**
 * Puts itself into the page when it is made. It goes either through `fadeOut`, which removes it
 * later, or through `remove` at once; a second removal finds nothing left to do.
 */
export class EntradaSplash {
  private readonly el: HTMLElement;
  /**
   * Kept because the grid is fitted anew at each resize, when the match is no longer at hand.
   */
  private readonly players: number;

  constructor(match: MatchRecord, startsInMs: number, onSkip: () => void) {
    this.players = match.players.length;
    this.el = mountMarkup(splashHtml(match, startsInMs), pageRoot());
    this.el.querySelector('button')?.addEventListener('click', onSkip);
    addEventListener('resize', this.fit);
    // Fitted before the first picture, so the grid does not appear in one layout and jump to
    // another. The element has to exist by now, as `fit` writes to it.
    this.fit();
    // A picture that has to be made first would cost the race its own preparations.
    void fillThumbsFromCache(this.el);
    // The page is drawn without the class first, which gives a transition a state to start from.
    afterTwoFrames(() => this.el.classList.add('on'));
  }

  /**
   * Until the timer ends, the element still lies over the page and takes touches, so whoever calls
   * this can let go of the splash at once.
   */
  fadeOut(): void {
    this.el.classList.remove('on');
    setTimeout(() => this.remove(), FADE_MS);
  }

  /**
   * Without taking the listener off, the window would hold on to the splash and go on fitting an
   * element that has left the page.
   */
  remove(): void {
    removeEventListener('resize', this.fit);
    this.el.remove();
  }

  /**
   * An arrow function in a field keeps `this`, and gives adding and removing the listener the very
   * same function.
   */
  private readonly fit = (): void => {
    const fit = fitGrid(this.players, innerWidth, innerHeight);
    const { classList, style } = this.el;
    classList.toggle('is-single', fit.columns === 1);
    classList.toggle('no-cars', !fit.withCars);
    classList.toggle('no-tags', !fit.withTags);
    classList.toggle('is-dense', fit.dense);
    style.setProperty('--columns', String(fit.columns));
    // Names of custom properties are case-sensitive, so the stylesheet has to read `--rowHeight`
    // as it is written here. These three are lengths in pixels, while `--columns` is a bare
    // number.
    for (const name of ['width', 'rowHeight', 'gap'] as const) style.setProperty(`--${name}`, `${fit[name]}px`);
  };
}

/**
 * A match with `rk` is shown as a duel, any other as a grid. The bar's animation lasts as long as
 * the wait, so with 5000 ms left it ends just when the countdown is due.
 */
function splashHtml(match: MatchRecord, startsInMs: number): Markup {
  return html`<section id="entrada-splash" class="${match.rk && 'is-duel'}" aria-label="${tr('race.ent.grid')}">
    <header><h1 translate="no">${entryTitle(match)}</h1><p>${entryMeta(match)}</p></header>
    ${match.rk ? duelHtml(match, match.rk) : gridHtml(match)}
    <footer>
      <span>${tr('race.ent.start')}</span>
      <span class="es-time"><i style="animation-duration:${Math.round(startsInMs)}ms"></i></span>
      <button type="button" class="ghost">${tr('race.ent.skipBtn')}</button>
    </footer>
  </section>`;
}

function gridHtml({ players, id }: MatchRecord): Markup {
  // Sorted in a copy, because `sort` works in place and would reorder the players of the match
  // that the rest of the game holds.
  const grid = [...players].sort((a, b) => a.slot - b.slot);
  return html`<ol>${grid.map((player) => slotHtml(player, player.id === id))}</ol>`;
}

function duelHtml(match: MatchRecord, { team, teams }: RankedMatch): Markup {
  // Keeps the order of the match's players, not that of `ids`. An id without a player adds
  // nothing.
  const sideHtml = (ids: readonly number[]): Markup =>
    html`<ul>${match.players.filter(({ id }) => ids.includes(id)).map((player) => duellistHtml(player, match))}</ul>`;
  // The player's own team comes first, whichever it is: `1 - team` turns 0 into 1 and 1 into 0, so
  // this holds for two teams only.
  return html`<div class="es-duel">${sideHtml(teams[team])}<b aria-hidden="true">${tr('race.ent.versus')}</b>${sideHtml(teams[1 - team])}</div>`;
}

function duellistHtml(player: RosterEntry, match: MatchRecord): Markup {
  const { look, name, id } = player;
  // May be missing for a player, who then gets no emblem.
  const standing = match.rk?.pr[id];
  const isMe = id === match.id;
  return html`<li class="${isMe && 'me'}">
    ${standing && rankEmblemSvg(standing.tier, standing.div, EMBLEM_PX)}
    <span class="es-who"><span class="es-name">${clanTagHtml(player)}${styledName(name, player)}</span>
    <small>${[isMe && tr('race.you'), standingText(match, id)].filter(Boolean).join(' · ')}</small>
    <small translate="no">${shownCarName(look.model)}</small></span>
    ${carHtml(look)}
  </li>`;
}

function slotHtml(player: RosterEntry, isMe: boolean): Markup {
  const { look, name, slot } = player;
  // The filter drops the `false` of everybody else, so no separator stands before the name of the
  // car.
  const about = [isMe && tr('race.you'), shownCarName(look.model)].filter(Boolean).join(' · ');
  // Slots count from 0 and places from 1, so slot 0 shows as 1.
  return html`<li class="${isMe && 'me'}">
    <b>${slot + 1}</b>${carHtml(look)}
    <span class="es-who"><span class="es-name">${clanTagHtml(player)}${styledName(name, player)}</span><small translate="no">${about}</small></span>
    <span class="es-tags">${badgeChipsHtml(shownTags(player))}</span>
  </li>`;
}

/** Until there is a picture of it, the outline of a car in its paint. Of the secret car there never is one. */
function carHtml(look: CarLook): Markup {
  // Leaves before the paint and the thumb's attribute are written, so the page carries neither for
  // this car.
  if (isSecretCar(look.model)) return html`<span class="es-car is-secret">?</span>`;
  return html`<span class="es-car" ${thumbAttr(look)} style="--paint-colour:${legiblePaint(thumbPaintHex(look))}">${icon('car')}</span>`;
}
