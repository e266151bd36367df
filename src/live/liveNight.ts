/**
 * The menu's side of a live show: its banner, the count before it starts, the splash when it does, and the card at its
 * end with the gold that it brought. Each is seen once on a device, and never over a dialog; count and splash are seen on
 * every screen.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { html, stripMarkup } from '@/base/dom/html';
import { DAY_MS, SECOND_MS } from '@/base/durations';
import { readIdList, writeJson } from '@/base/storage';
import { overlayOpen } from '@/core/gameQueries';
import { COIN_ICON_HTML, fmtAmount } from '@/economy/currency';
import { noticeHold } from '@/lobby/noticeQueue';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { paintShowBanner } from './liveNightBanner';
import { LiveNightWarmup } from './liveNightWarmup';
import type { LiveDone, LiveShow } from './liveRecords';
import {
  fmtEventTime,
  liveModChips,
  liveThemeColors,
  makeShowPiece,
  removeAfter,
  showEventCountdown,
  showLayer,
  showLiveSplash,
} from './liveShow';
import { activeLiveMods, liveDone, liveNow, liveShows, onLiveChange, recheckLiveMods } from './liveState';

registerTexts({
  'show.started': 'Começou! Todas as salas',
  'show.chaos': '{minutes} min de caos',
  'show.goldChaos': 'Ouro x{mult} · {minutes} min de caos',
  'show.over': 'Fim do evento',
  'show.night': 'Noite de evento',
  'show.won': 'Você ganhou {gold} de ouro no evento',
  'show.thanks': 'Valeu por correr com a gente!',
  'show.next': 'Próxima: {title} · {time}',
});

const SEEN = { key: 'lv-show-seen', most: 30 } as const;
const BANNER_AHEAD_MS = 7 * DAY_MS;
/** From here on the show is followed by the second. */
const NEAR_MS = DAY_MS;
const COUNT = { from: 10, withinMs: 10_500 } as const;
/** Whoever comes later finds the banner, but no splash. */
const SPLASH = { withinMs: 120_000, staysMs: 3400 } as const;
const END_CARD_MS = 6500;
/** The lobby's popups wait for these pieces, as these wait for any dialog to close. */
const HOLD = { id: 'live-show', forCountMs: 2000 } as const;
/** A little after the full second, so that it has surely turned; and when no show is near. */
const TICK_MS = { afterSecond: 20, farAway: 30_000 } as const;
/** A race's countdown has time for so many pieces, from its third step on. */
const IN_COUNTDOWN = { from: 3, pieces: 8 } as const;

export class LiveNight {
  readonly warmup = new LiveNightWarmup();
  /** "s:" and the id of a show whose splash was shown on this device, "e:" for its end card. */
  private readonly seen = new Set(readIdList(SEEN.key).slice(-SEEN.most));
  /** The shows that were running while this page was open. */
  private readonly attended = new Set<string>();
  private lastCount = -1;
  private readonly countdown = { secondsLeft: 0, steps: 0 };
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    this.tick();
    const tickSoon = () => this.tickIn(0);
    onLiveChange(tickSoon);
    // At once, or the banner would be seen half translated.
    onLangChange(() => this.tick());
    document.addEventListener('visibilitychange', tickSoon);
  }

  /** In every step of a race's countdown, with the seconds that are left of it. */
  prepareInCountdown(secondsLeft: number): void {
    const { countdown } = this;
    if (secondsLeft > countdown.secondsLeft) countdown.steps = 0;
    countdown.secondsLeft = secondsLeft;
    countdown.steps++;
    // The first steps have enough to do, and the last ones belong to the start.
    if (countdown.steps < IN_COUNTDOWN.from || countdown.steps >= IN_COUNTDOWN.from + IN_COUNTDOWN.pieces) return;
    if (this.warmup.step()) countdown.steps = IN_COUNTDOWN.from + IN_COUNTDOWN.pieces;
  }

  private tickIn(ms: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.tick(), ms);
  }

  private tick(): void {
    const now = liveNow();
    const shows = liveShows();
    const live = shows.find(({ start }) => start <= now);
    const next = shows.find(({ start }) => start > now);
    const announced = live ?? (next && next.start - now <= BANNER_AHEAD_MS ? next : null);
    paintShowBanner(document.hidden ? null : announced, now);
    if (live) this.attended.add(live.id);
    if (!overlayOpen()) {
      this.countDown(next, now);
      if (live) this.greet(live, now);
      this.takeLeave(next);
    }

    const isNear = live || (next && next.start - now < NEAR_MS) || activeLiveMods().some(({ ev }) => ev !== undefined);
    this.tickIn(isNear ? SECOND_MS - (now % SECOND_MS) + TICK_MS.afterSecond : TICK_MS.farAway);
  }

  private countDown(next: LiveShow | undefined, now: number): void {
    const leftMs = next ? next.start - now : Infinity;
    const count = leftMs <= COUNT.withinMs ? Math.ceil(leftMs / SECOND_MS) : -1;
    if (next && count !== this.lastCount && count > 0 && count <= COUNT.from) {
      noticeHold(HOLD.id, HOLD.forCountMs);
      showEventCountdown(count, next);
    }
    this.lastCount = count;
  }

  private greet({ id, title, theme, start, until, mods, mult }: LiveShow, now: number): void {
    if (now - start >= SPLASH.withinMs || !this.isFirst(`s:${id}`)) return;
    recheckLiveMods();
    noticeHold(HOLD.id, SPLASH.staysMs);
    const minutes = Math.max(1, Math.round((until - start) / 60_000));
    showLiveSplash({
      kicker: tr('show.started'),
      title,
      sub: mult ? tr('show.goldChaos', { mult, minutes }) : tr('show.chaos', { minutes }),
      chips: liveModChips(mods),
      colors: liveThemeColors(theme),
      ms: SPLASH.staysMs,
    });
  }

  /**
   * One card at a time, and only in the menu: on the road it would hide the traffic, and the run that is being driven may
   * still add to the gold. A show that the player neither saw nor earned in ends unsaid.
   */
  private takeLeave(next: LiveShow | undefined): void {
    if (!isUnhidden(elById('menu'))) return;
    const ended = liveDone().find(({ id, gold }) => {
      const tookPart = gold > 0 || this.attended.has(id) || this.seen.has(`s:${id}`);
      return tookPart && !this.seen.has(`e:${id}`);
    });
    if (!ended || !this.isFirst(`e:${ended.id}`)) return;
    noticeHold(HOLD.id, END_CARD_MS);
    showEndCard(ended, next);
  }

  private isFirst(mark: string): boolean {
    if (this.seen.has(mark)) return false;
    this.seen.add(mark);
    writeJson(SEEN.key, [...this.seen].slice(-SEEN.most));
    return true;
  }
}

function showEndCard({ title, theme, gold }: LiveDone, next: LiveShow | undefined): void {
  const amount = html`<b class="amt">${COIN_ICON_HTML}${fmtAmount(gold)}</b>`;
  const piece = makeShowPiece(
    'lvs-end',
    liveThemeColors(theme),
    html`
      <small>${tr('show.over')}</small>
      <strong>${stripMarkup(title) || tr('show.night')}</strong>
      <p>${gold > 0 ? trHtml('show.won', { gold: amount }) : tr('show.thanks')}</p>
      ${next && html`<p class="next">${tr('show.next', { title: stripMarkup(next.title), time: fmtEventTime(next.start) })}</p>`}`,
  );
  piece.role = 'status';
  showLayer().append(piece);
  removeAfter(piece, END_CARD_MS);
}
