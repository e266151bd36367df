/** One driver's line, as the line-up, a private lobby and the results show it. */
import { leadsToProfile } from '@/account/profile/profileLinks';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import { tr } from '@/shell/text/texts';
import './driverRow.lazy.css';
import './onlineTexts';

interface DriverRow {
  place: HtmlValue;
  name: HtmlValue;
  /** The line is the player's own. */
  isMe: boolean;
  /** What stands below the name. */
  below: HtmlValue;
  score?: HtmlValue;
  /** Further classes. */
  marks?: string;
}

export function driverRowHtml({ place, name, isMe, below, score, marks = '' }: DriverRow): Markup {
  return html`<li class="row ${isMe && 'me'} ${marks}">
    <b class="num">${place}</b>
    <span><b class="mp-name">${name}${isMe && html`<i>${tr('online.you')}</i>`}</b><small>${below}</small></span>${score}
  </li>`;
}

/** A name that opens its player's profile. */
export function profileLinkHtml(name: string, shown: HtmlValue = name): Markup {
  return html`<span ${leadsToProfile(name)}>${shown}</span>`;
}

/** Nobody learns from a list what the secret car is called. */
export function shownCarName(model: string): string {
  return isSecretCar(model) ? '???' : (CAR_SPECS[model]?.name ?? '');
}
