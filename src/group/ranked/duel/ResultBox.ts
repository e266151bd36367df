/** The ranked part of an online race's results: it counts the points up or down, and shows the new tier. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankTierLabel } from '@/account/ranking/rankTierLabel';
import { isLaidOut, setShown, within } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { a11yState } from '@/shell/a11y/a11yState';
import { ratingOnRanked } from '@/shell/ratingPrompt';
import { fmtInt } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { signed } from '../hub/rankedTabs';
import type { RankedOutcome } from '../rankedRecords';
import { tierBarPct } from '../tierSteps';
import { type DuelResult, EMBLEM_PX, resultHtml } from './resultHtml';

const COUNT_MS = { full: 1100, calm: 1 } as const;
const EMBLEM_SWAP_MS = 260;
/** The results may come on only after the crash has played out. */
const VISIBLE = { lookAgainMs: 200, tries: 150 } as const;

export class ResultBox {
  private readonly box = Object.assign(document.createElement('section'), { id: 'rk-res', className: 'hidden' });
  /** The duel that has been found last, and the one whose final result has been drawn. */
  private matchId = '';
  private resFor: string | null = null;

  constructor(private readonly game: Game) {}

  /** Another race begins; with an id, another duel. */
  clear(matchId = ''): void {
    this.matchId = matchId;
    this.resFor = null;
    setShown(this.box, false);
    this.box.closest('#mpresults')?.classList.remove('has-rk');
  }

  /** @param T players a side */
  async show(result: DuelResult, T: number): Promise<void> {
    const { id, err, me } = result;
    if (id && this.matchId && id !== this.matchId) return;
    if (!err && this.resFor === id) return;
    // As it was before this duel.
    const { view } = this.game.ranked;
    await this.mount();
    if (err || !me) {
      this.resFor = null;
      this.box.className = 'is-open';
      setHtml(this.box, html`<p data-spoken>${err || tr('rk.res.checking')}</p>`);
      return;
    }
    this.resFor = id;
    if (!me.void && !me.wo) ratingOnRanked(me.won);
    const outcome = me.void ? 'is-void' : me.won ? 'is-win' : 'is-loss';
    this.box.className = `${outcome} ${me.promo ? 'is-promo' : ''} ${me.demo ? 'is-demo' : ''}`;
    setHtml(this.box, resultHtml(result, view, T));
    await this.animate(me, id);
  }

  private async mount(): Promise<void> {
    const { results } = this.game.screens;
    await results.warm();
    const panel = document.getElementById('mpresults');
    panel?.querySelector('header')?.prepend(this.box);
    panel?.classList.add('has-rk');
  }

  private async animate(me: RankedOutcome, id: string): Promise<void> {
    for (let tries = 0; tries < VISIBLE.tries && !isLaidOut(this.box); tries++) await sleep(VISIBLE.lookAgainMs);
    const isStale = (): boolean => this.resFor !== id || !this.box.isConnected;
    const part = (name: string) => within(this.box, `.rk-res-${name}`);
    if (isStale()) return;

    const calm = a11yState.reduceMotion;
    const durationMs = calm ? COUNT_MS.calm : COUNT_MS.full;
    const startedAt = performance.now();
    const count = part('delta').firstElementChild as HTMLElement;
    for (let r = 0; r < 1; ) {
      await new Promise(requestAnimationFrame);
      if (isStale()) return;
      r = Math.min(1, (performance.now() - startedAt) / durationMs);
      const gained = Math.round(me.delta * (1 - (1 - r) ** 3));
      setText(count, gained === 0 && me.delta < 0 ? '−0' : signed(gained));
      setText(part('pr'), fmtInt(Math.round(me.before) + gained));
    }
    const bar = this.box.querySelector<HTMLElement>('.bar > i');
    bar?.style.setProperty('--v', `${tierBarPct(this.game.ranked.view?.tiers ?? [], me.pr).toFixed(1)}%`);
    if (!me.promo && !me.demo) return;
    part('emb').classList.add('is-leaving');
    await sleep(calm ? 0 : EMBLEM_SWAP_MS);
    if (isStale()) return;
    setHtml(part('emb'), rankEmblemSvg(me.tier, me.div, EMBLEM_PX));
    part('emb').className = `rk-res-emb ${me.promo ? 'is-rising' : 'is-dropping'}`;
    setText(part('tier'), rankTierLabel(me.tier, me.div));
  }
}
