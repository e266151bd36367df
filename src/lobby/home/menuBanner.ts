/** The banner above the lobby's buttons, whatever it invites to. */
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { icon } from '@/shell/look/icon';
import './menuBanner.lazy.css';

/** A dot between two words, which ends a line and never begins one. */
const DOT = '\u00a0· ';

export interface BannerParts {
  icon: Markup;
  /** The column has room for one of the two titles. */
  long: string;
  short: string;
  /** After the title. */
  extra?: HtmlValue;
  sub: string;
  /** The call to action. */
  go: string;
}

export function bannerHtml({ icon: sign, long, short, extra, sub, go }: BannerParts): Markup {
  return html`<span class="evb-ico">${sign}</span>
    <span class="evb-txt">
      <b><span class="evb-long">${long}</span><span class="evb-short">${short}</span>${extra}</b>
      <small>${sub.replaceAll(' · ', DOT)}</small>
    </span>
    <span class="evb-go"><span>${go}</span>${icon('right')}</span>`;
}
