/** The view of the hub while the relay looks for opponents: for how long, among whom, and in which band of points. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankPointsText } from '@/account/ranking/rankTierLabel';
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { clamp, clockText } from '@/base/maths';
import type { Game } from '@/core/Game';
import { canMinimize } from '@/online/queue/bar/minimisedQueue';
import { switchOn } from '@/shell/launch/launchSwitches';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { mayPlayCasual } from '../rankedQueue';
import type { RankedMsg } from '../rankedRecords';
import './searchTexts';

export type QueueNews = Extract<RankedMsg, { a: 'q' }>;

const TICK_MS = 1000;
/** A search that has not reached the relay by then has failed. */
const GIVE_UP_S = 4;
const EMBLEM_PX = 92;
const USUAL_PR = 1000;
const SCALE = { least: 900, most: 2200, aboveOwn: 400 } as const;
/** Seconds of waiting from which the search says that it takes others too. */
const WIDER_AFTER_S = [20, 60] as const;
const STATUS_TEXTS: readonly TextKey[] = ['rk.s.st0', 'rk.s.st1', 'rk.s.st2'];

export class SearchView {
  /** The relay's last word. It outlives a hidden hub. */
  private lastQ: QueueNews | null = null;
  private startedAt = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  /** @param onLost the search is over, though nobody has ended it */
  constructor(
    private readonly game: Game,
    private readonly onLost: () => void,
  ) {}

  start(size: number): void {
    this.lastQ = null;
    this.startedAt = Date.now();
    setText(elById('rk-s-title'), tr('rk.s.duel', { n: size }));
    setHtml(elById('rk-qinfo'), html`${tr('rk.s.connecting')}`);
    this.run();
  }

  stop(): void {
    clearInterval(this.timer);
  }

  /** The hub is open again. */
  resume(): void {
    this.run();
  }

  hear(news: QueueNews): void {
    this.lastQ = news;
    this.paint();
  }

  private run(): void {
    this.stop();
    this.timer = setInterval(() => this.tick(), TICK_MS);
    this.paint();
    this.tick();
  }

  private tick(): void {
    const { mp, party } = this.game;
    const seconds = Math.floor((Date.now() - this.startedAt) / 1000);
    if (seconds >= GIVE_UP_S && !mp.searching && !party.partyGo) {
      this.stop();
      this.onLost();
      return;
    }
    setText(elById('rk-clock'), clockText(seconds));
  }

  private paint(): void {
    const { lastQ, game } = this;
    const me = game.ranked.view?.me;
    setHtml(elById('rk-radar-me'), me ? rankEmblemSvg(me.tier, me.div, EMBLEM_PX) : html``);
    paintBand(lastQ?.pr ?? me?.pr ?? USUAL_PR, lastQ);
    setText(elById('rk-st'), tr(statusKey(lastQ?.w ?? 0)));
    setShown(elById('rk-casual'), lastQ?.casual === true && mayPlayCasual(game));
    setShown(elById('rk-min'), canMinimize(game));
    if (lastQ) setHtml(elById('rk-qinfo'), html`${trHtml('rk.s.q', { n: lastQ.n, T: lastQ.T })}${estimateText(lastQ)}`);
  }
}

function paintBand(pr: number, news: QueueNews | null): void {
  const { style } = elById('rk-waiting');
  const at = (points: number): string => `${bandShare(points, pr).toFixed(1)}%`;
  style.setProperty('--mine', at(pr));
  style.setProperty('--lo', at(news?.lo ?? pr));
  style.setProperty('--hi', at(news?.hi ?? pr));
  setText(elById('rk-lo'), news ? rankPointsText(news.lo) : '');
  setText(elById('rk-hi'), news ? rankPointsText(news.hi) : '');
}

/** Where so many points lie on the bar, in per cent, for a player with `own`. */
export function bandShare(points: number, own: number): number {
  const top = Math.max(SCALE.most, own + SCALE.aboveOwn);
  return ((clamp(points, SCALE.least, top) - SCALE.least) / (top - SCALE.least)) * 100;
}

export function statusKey(waitedS: number): TextKey {
  return STATUS_TEXTS[WIDER_AFTER_S.filter((seconds) => waitedS >= seconds).length];
}

function estimateText({ est }: QueueNews): string {
  if (est > 0) return ` · ${tr('rk.s.est', { t: etaText(est) })}`;
  return switchOn('squad') ? ` · ${tr('rk.s.estimating')}` : '';
}

/** "12 s", "2 min" */
export function etaText(seconds: number): string {
  return seconds < 60 ? `${Math.max(1, Math.round(seconds))} s` : `${Math.round(seconds / 60)} min`;
}
