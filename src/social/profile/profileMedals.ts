/** The medals for kilometres on a profile: little road signs, green once they are earned. */
import type { ProfileReply } from '@/account/api/company/social';
import { html, type Markup } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { kmTo, medalsShown } from './kmMedals';

/**
 * Builds the medal section of a profile from the server's reply. medalsShown chooses the medals
 * and the next goal, and a medal pairs a short sign with a full name for screen readers. Only the
 * owner also gets a line on how far the next goal is.
 */
const LEGEND_FROM_KM = 100_000;

export function medalsHtml({ profile, medalSteps, medalGold, rel }: ProfileReply): Markup {
  const { shown, next } = medalsShown(profile.medals, medalSteps);
  const medals = shown.map((km) => medalHtml(km, profile.medals.includes(km)));
  return html`<section class="pf-medals">
    <h4 class="kicker">${tr('pf.medalTitle')}</h4><ul>${medals}</ul>
    ${rel === 'self' && html`<p>${goalText(next, profile.odo, medalGold)}</p>`}
  </section>`;
}

function medalHtml(km: number, isEarned: boolean): Markup {
  const name = tr(isEarned ? 'pf.medalOn' : 'pf.medalOff', { km: fmtInt(km) });
  const marks = [isEarned && 'is-on', km >= LEGEND_FROM_KM && 'is-legend'].filter(Boolean).join(' ');
  return html`<li class="${marks}"><b aria-hidden="true">${shortKm(km)}</b><span class="sr">${name}</span></li>`;
}

/**
 * 100 stays as it is, 5000 becomes 5 in the text for thousands, and 1,000,000 becomes 1 in the
 * text for millions.
 */
function shortKm(km: number): string {
  if (km >= 1e6) return tr('pf.million', { n: fmtInt(km / 1e6) });
  return km >= 1000 ? tr('pf.thousand', { n: fmtInt(km / 1000) }) : fmtInt(km);
}

function goalText(next: number | undefined, metres: number, prizes: Readonly<Record<number, number>>): string {
  if (next === undefined) return tr('pf.medalAll');
  const left = kmTo(next, metres);
  // A step without gold, or with 0, leaves the prize out of the sentence.
  const prize = prizes[next] ? tr('pf.medalPrize', { gold: fmtInt(prizes[next]) }) : '';
  return tr(left === 1 ? 'pf.medalLeft1' : 'pf.medalLeftN', { n: fmtInt(left), km: fmtInt(next), prize });
}
