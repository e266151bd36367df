/** The club among the shop's passes, and how long a membership still runs. */
import type { AccountClient } from '@/account/AccountClient';
import { html, type Markup } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { isIosApp, isPlayBuild } from '@/shell/appShell';
import { fmtDayMonth } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import type { ClubeRecord } from '../catalogue/paymentRecords';
import { vip3dAttrs } from '../showcase/showcaseState';
import { clubName } from '../texts/clubName';
import '../texts/purchaseTexts';
import { type ClubeChannel, type ClubeStore, clubeOffered } from './clubStore';
import './clubeCard.lazy.css';

/**
 * Renders the club's card for the shop and words what is left of a membership. The card first asks
 * clubeOffered about this build's channel and the player's membership, and gives null where the
 * answer is no. The line under the name then comes from the account's own record, while the
 * store's answer decides only the small line above it. Days are counted from the server's clock.
 */
export function clubeChannel(): ClubeChannel {
  if (isIosApp()) return 'ios';
  return isPlayBuild() ? 'play' : 'site';
}

/** Begun days count whole. */
export function clubeDaysLeft({ until }: ClubeRecord): number {
  // An end 25 hours away gives 2 and one an hour away gives 1. A past end gives 0, not a negative
  // count.
  return Math.max(0, Math.ceil((until - serverNow()) / DAY_MS));
}

export function daysLeftText(club: ClubeRecord): string {
  const n = clubeDaysLeft(club);
  return n === 1 ? tr('clube.daysLeft1') : tr('clube.daysLeft', { n });
}

function cardLine(club: ClubeRecord | undefined): string {
  // No record and an inactive one end here alike, so the end date below is read from an active
  // membership only.
  if (!club?.active) return tr('clube.cardLine');
  const until = tr('clube.activeUntil', { date: fmtDayMonth(club.until) });
  return `${until} · ${club.auto ? tr('clube.autoRenew') : daysLeftText(club)}`;
}

/** Null where the club is not offered. A member sees it also where the store has said that it cannot sell it. */
export function clubeCardHtml({ user }: Pick<AccountClient, 'user'>, store: ClubeStore | null): Markup | null {
  const club = user?.clube;
  const isActive = club?.active === true;
  if (!clubeOffered(clubeChannel(), isActive)) return null;
  // Without a store answer, without clubeSub or with its kind 'nr', the card takes the
  // 'clube.kick30' line.
  const renews = store?.clubeSub && store.clubeSub.kind !== 'nr';
  return html`<button type="button" class="club-card ${isActive && 'is-on'}" data-clube>
    <span class="vip-badge" ${vip3dAttrs('clube')}></span>
    <span class="club-card-text">
      <span class="kicker">${tr(renews ? 'clube.monthly' : 'clube.kick30')}</span>
      <b>${clubName()}</b>
      <span>${cardLine(club)}</span>
    </span>
    <span class="btn">${tr(isActive ? 'clube.see' : 'clube.discover')}</span>
  </button>`;
}
