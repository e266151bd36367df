/** Over the results of a race: who of the party is ready for the next one. */
import { elById, isLaidOut, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { wasRanked } from '../squad/squadAgain';
import type { PartyClient } from './link/PartyClient';

registerTexts({
  'race.sq.count': '<b>{r} de {n}</b> prontos para jogar de novo com o grupo',
  'race.sq.waiting': ' · Esperando {names}',
  'race.sq.leader': 'Toque em "Jogar de novo" para voltar ao lobby com o grupo.',
  'race.sq.leaderRk': 'Toque em "Jogar de novo": a busca começa quando todos estiverem prontos.',
  'race.sq.readyBtn': 'Pronto: jogar de novo com o grupo',
  'race.sq.readyBtnRk': 'Pronto: Ranqueada de novo com o grupo',
});

/** Every second. A private race leads back to its own room. */
export function paintResultReady(game: Game): void {
  const { party, online, screens } = game;
  if (!screens.results.ready) return;
  const strip = elById('mpr-squad');
  // One player online makes no group, so the strip needs at least two.
  const isGroup = switchOn('squad') && party.online.length > 1 && !online.lastMatch?.prace;
  // The strip goes with the button for another race: while that one has no place on the page, or
  // the player is driving, it stays hidden.
  const isShown = isGroup && !isDriving(game) && isLaidOut(elById('mpr-again'));
  setShown(strip, isShown);
  // Contents are built only for a visible strip. A hidden one keeps its old markup until the next
  // pass that shows it.
  if (isShown) redraw(strip, stripHtml(party, wasRanked(online.lastMatch)));
}

/**
 * Leaders get a hint and the others a button, which is disabled once they are ready.
 */
function stripHtml({ online, isLeader, me }: PartyClient, ranked: boolean): Markup {
  // The leader is never waited for and so counts as ready. With a leader and three others, one of
  // them ready, two are waiting: r is 4 - 2 = 2 and n is 4.
  const waiting = online.filter(({ lead, ready }) => !lead && !ready);
  const names = waiting.map(({ name }) => name).join(', ');
  const count = trHtml('race.sq.count', { r: online.length - waiting.length, n: online.length });
  // With nobody waiting, names is an empty string and the second part drops out.
  return html`<p data-spoken>${count}${names && trHtml('race.sq.waiting', { names })}</p>
    ${
      isLeader
        ? html`<small>${tr(ranked ? 'race.sq.leaderRk' : 'race.sq.leader')}</small>`
        : html`<button type="button" class="btn" id="mpr-squad-ready" ${me?.ready && 'disabled'}>${tr(ranked ? 'race.sq.readyBtnRk' : 'race.sq.readyBtn')}</button>`
    }`;
}
