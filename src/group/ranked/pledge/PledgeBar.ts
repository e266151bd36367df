/**
 * The button at the head of the lobby's list: how many have confirmed the ranked duel, or that it is open. It keeps the
 * count fresh while somebody can see it, and passes the announcements on.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { icon } from '@/shell/look/icon';
import { nearestBeat } from '@/shell/serverBeat';
import { fmtInt } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { openRankedHub } from '../rankedEntry';
import type { PledgeMark, PledgeStore } from './PledgeStore';
import './pledgeBar.lazy.css';

registerTexts({
  'rk.bar.open': 'Duelo Ranqueado liberado',
  'rk.bar.openAria': 'Duelo Ranqueado liberado: jogar',
  'rk.bar.play': 'Jogar',
  'rk.bar.count': 'Duelo Ranqueado: <b>{n}/{goal}</b> confirmados',
  'rk.bar.confirm': 'Confirmar',
  'rk.bar.aria': 'Duelo Ranqueado: {n} de {goal} pilotos confirmados. {state}',
  'rk.bar.ariaDone': 'Você confirmou.',
  'rk.bar.ariaTap': 'Toque para confirmar.',
  'rk.pl.done': 'Você confirmou ✓',
  'rk.t.prefix': '<strong>Duelo Ranqueado</strong> · {msg}',
  'rk.feed.open': '<b class="gold">DUELO RANQUEADO LIBERADO!</b> Bora subir do Asfalto ao Challenger',
  'rk.feed.tap': 'Toque para jogar',
  'rk.feed.n': '<b>{n} pilotos</b> já confirmaram o <b class="gold">Duelo Ranqueado</b>',
  'rk.feed.left': 'Faltam {n} · chama a galera!',
});

/**
 * `open` and `drive` are the waits between questions, ten minutes once the duel is unlocked and
 * one minute before; `gap` is the 15 seconds within which a return to the page asks nothing new.
 */
const POLL_MS = { open: 600_000, drive: 60_000, gap: 15_000 } as const;

export class PledgeBar {
  private readonly el = Object.assign(document.createElement('button'), {
    id: 'rk-mbar',
    type: 'button',
    className: 'hidden',
  });
  private timer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Minus infinity makes the first poll pass the gap test, since the time since the last question
   * is then infinite.
   */
  private askedAt = -Infinity;
  private readonly store: PledgeStore;

  constructor(private readonly game: Game) {
    this.store = game.ranked.pledges;
    // `onMark` is a single slot, not a set like `changes`: assigning it elsewhere would silence
    // these toasts. The 'open' news stands alone, other marks get the duel's name in front.
    this.store.onMark = ({ k, text }) => {
      showToast(game.hud, k === 'open' ? html`<strong>${text}</strong>` : trHtml('rk.t.prefix', { msg: text }));
    };
    this.store.changes.add(() => this.paint());
    onLangChange(() => this.paint());
    this.el.addEventListener('click', () => openRankedHub(game));
    elById('menu-list').prepend(this.el);
    // Coming back to the page asks at once instead of waiting for the timer, unless the last
    // question is under 15 seconds old.
    document.addEventListener('visibilitychange', () => !document.hidden && this.poll(true));
    this.poll(true);
  }

  /** `isReturn`: the page has just come on, and may have been asked a moment ago. */
  private poll(isReturn = false): void {
    // A return to the page can come while a timer is pending. Without clearing it, each return
    // would start another chain of polls beside the first.
    clearTimeout(this.timer);
    const now = performance.now();
    // A hidden page asks nothing, yet the timer below is still set, so the chain goes on. The gap
    // holds for returns alone; a poll from the timer ignores it. Leaving and returning 5 seconds
    // after a question sends no second one.
    if (!document.hidden && !(isReturn && now - this.askedAt < POLL_MS.gap)) {
      this.askedAt = now;
      void this.store.load();
    }
    // `load` is not awaited, so the wait follows what the store knew before the new answer; an
    // unlocking that has just arrived changes the rhythm from the next poll on.
    const nextAt = nearestBeat(now + (this.store.unlocked ? POLL_MS.open : POLL_MS.drive));
    this.timer = setTimeout(() => this.poll(), nextAt - now);
  }

  private paint(): void {
    const { store, el, game } = this;
    const isShown = store.open || store.unlocked;
    // Must come before the early return: null is what takes the card off the board when the bar is
    // hidden. The feed may not have been built yet, hence the `?.`.
    game.screens.liveFeed.inst?.setRanked(isShown ? feedHtml(store.latestMark()) : null);
    setShown(el, isShown);
    if (!isShown) return;
    const isDone = store.view?.pledged === true;
    // Unlocked outweighs confirmed: the label and the content then speak of playing, though
    // 'is-done' may still be set beside 'is-open'.
    el.classList.toggle('is-open', store.unlocked);
    el.classList.toggle('is-done', isDone);
    const count = { n: fmtInt(store.n), goal: fmtInt(store.goal) };
    el.ariaLabel = store.unlocked
      ? tr('rk.bar.openAria')
      : tr('rk.bar.aria', { ...count, state: tr(isDone ? 'rk.bar.ariaDone' : 'rk.bar.ariaTap') });
    redraw(el, store.unlocked ? openHtml() : driveHtml(store, isDone));
  }
}

const goHtml = (text: string): Markup => html`<span class="rk-go">${text}${icon('right')}</span>`;

const openHtml = (): Markup => html`<b class="live">${tr('rk.bar.open')}</b>${goHtml(tr('rk.bar.play'))}`;

/**
 * `share` goes into the style as a percentage, so it has to be on a scale of 100: 45 becomes
 * "--v:45%".
 */
function driveHtml({ n, goal, share }: PledgeStore, isDone: boolean): Markup {
  return html`<span>${trHtml('rk.bar.count', { n: fmtInt(n), goal: fmtInt(goal) })}</span>
    ${goHtml(tr(isDone ? 'rk.pl.done' : 'rk.bar.confirm'))}
    <span class="bar lamp"><i style="--v:${share}%"></i></span>`;
}

/** Null takes the card off the message board. */
function feedHtml(mark: PledgeMark | undefined): Markup | null {
  if (!mark) return null;
  if (mark.k === 'open') return html`${trHtml('rk.feed.open')}<small>${tr('rk.feed.tap')}</small>`;
  // The count may run past the goal: with 230 of 200 this says that 0 are missing, not -30.
  const left = fmtInt(Math.max(0, mark.goal - mark.n));
  return html`${trHtml('rk.feed.n', { n: fmtInt(mark.n) })}<small>${tr('rk.feed.left', { n: left })}</small>`;
}
