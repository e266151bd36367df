/** The ranked duel on the online screen's form: the player's standing, and the drive while the mode is not open yet. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankPointsText, rankTierLabel } from '@/account/ranking/rankTierLabel';
import { elById, onClickIn } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { icon } from '@/shell/look/icon';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { PledgeStore } from '../pledge/PledgeStore';
import type { RankedState } from '../RankedState';
import type { RankedView } from '../rankedRecords';

// Draws the entry to ranked duels as one box: a card button, and under it a strip with the pledge
// count while the view is a preview and the drive is open. `paint` reads the shared ranked state
// anew, so it must be called after a change there. Presses leave through `onPress`, and the card
// itself changes nothing.
registerTexts({
  'rk.card.title': 'Duelo Ranqueado',
  'rk.card.new': 'Novo modo',
  'rk.card.offSub': 'De Asfalto a <b>Challenger</b> · prêmios por temporada',
  'rk.card.soon': 'Em breve',
  'rk.card.prevSub': 'Conheça os elos e as <b>recompensas</b>',
  'rk.card.season': 'Temporada ranqueada',
  'rk.card.login': 'Entre na conta para subir de ranque',
  'rk.pl.see': 'Ver o Duelo Ranqueado',
  'rk.pl.count': '<b>{n} / {goal}</b> <span class="rk-pl-w">pilotos </span>confirmados',
});

const EMBLEM_PX = 54;

export class RankedCard {
  /**
   * Exists from the start, so it can be painted before `place` puts it on the page.
   */
  private readonly box = Object.assign(document.createElement('div'), { id: 'rk-entry' });

  /** @param onPress of the card, or of the button that confirms */
  constructor(
    private readonly ranked: RankedState,
    onPress: (press: 'hub' | 'pledge') => void,
  ) {
    // One listener on the box outlives the buttons, which `paint` may replace.
    onClickIn(this.box, 'button', (button) => onPress(button.id === 'rk-strip-want' ? 'pledge' : 'hub'));
  }

  /** Onto the online screen, which must have been made. */
  place(): void {
    elById('mp-options').prepend(this.box);
  }

  /**
   * `isPledging` disables the confirming button while an answer is awaited.
   */
  paint(isPledging: boolean): void {
    const { view, pledges } = this.ranked;
    const hasDrive = view?.preview === true && pledges.open;
    redraw(this.box, html`${cardHtml(view)}${hasDrive && stripHtml(pledges, isPledging)}`);
  }
}

/**
 * Without a view the card only looks locked: it stays a working button, and the press can still
 * fetch the view.
 */
function cardHtml(view: RankedView | null): Markup {
  const [emblem, kicker, line, end] = cardParts(view);
  return html`<button type="button" class="${!view && 'locked'}" id="rk-card">${emblem}
    <span><small>${kicker}</small><b>${tr('rk.card.title')}</b><span>${line}</span></span>${end}</button>`;
}

/**
 * The parts are emblem, small heading, line and end mark. The order of the cases counts: a preview
 * hides the standing even if `me` is there, and a missing `me` invites the player to sign in.
 */
function cardParts(view: RankedView | null): [Markup, string, HtmlValue, Markup] {
  const soon = html`<span class="tag">${tr('rk.card.soon')}</span>`;
  const arrow = icon('right');
  const challenger = rankEmblemSvg('challenger', 0, EMBLEM_PX);
  if (!view) return [challenger, tr('rk.card.new'), trHtml('rk.card.offSub'), soon];
  const { preview, season, me } = view;
  if (preview) return [challenger, season?.name ?? tr('rk.card.new'), trHtml('rk.card.prevSub'), soon];
  if (!me) return [rankEmblemSvg('asfalto', 2, EMBLEM_PX), tr('rk.card.season'), tr('rk.card.login'), arrow];
  const standing = html`${rankTierLabel(me.tier, me.div)} · <b>${rankPointsText(me.pr)}</b>`;
  return [rankEmblemSvg(me.tier, me.div, EMBLEM_PX), season?.name ?? tr('rk.card.season'), standing, arrow];
}

function stripHtml(pledges: PledgeStore, isPledging: boolean): Markup {
  const count = trHtml('rk.pl.count', { n: fmtInt(pledges.n), goal: fmtInt(pledges.goal) });
  // Once the player has pledged, plain words take the button's place, so no second press is
  // possible here.
  const want = pledges.view?.pledged
    ? html`<span data-spoken>${tr('rk.pl.done')}</span>`
    : html`<button type="button" class="btn" id="rk-strip-want" ${isPledging && 'disabled'}>${tr('rk.pl.want')}</button>`;
  return html`<div id="rk-pledge-strip">
    <button type="button" id="rk-strip-see" aria-label="${tr('rk.pl.see')}"><span>${count}</span><span class="bar lamp"><i style="--v:${pledges.share}%"></i></span></button>${want}
  </div>`;
}
