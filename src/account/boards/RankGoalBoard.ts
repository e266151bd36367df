/**
 * Turns a ranking into the goal of a run: the place that this distance would earn, and the metres to the next name.
 * Its lines are rebuilt only when the place changes; in between, only the distances in them count down.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { fmtPlace } from '@/shell/text/formats';
import { onLangChange, registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import type { BoardRow, DailyInfo } from '../api/rankings';
import { bestFirst, entriesAhead, entryName, gapText, TOP } from './boardEntries';
import { ClimbCheer } from './ClimbCheer';

registerTexts(
  {
    'race.rg.own': '{d} para o seu recorde (você é {n}º)',
    'race.rg.win': 'Você é o 1º do ranking!',
    'race.rg.next': '{d} para passar {name} ({n}º)',
    'race.rg.top10': '{d} para o top {top}',
    'race.rg.inTop10': 'No top {top}',
    'race.rg.first': '{d} para o 1º, {name}',
  },
  { top: TOP },
);

const REFRESH_S = 0.25;
const LAST_NUMBERED_RANK = 100;
/** Further down, names go by too quickly to be worth a toast each. */
const PASS_TOLD_UP_TO_RANK = 20;
/** Where a line's distance is written. */
const GAP = html`<em></em>`;

interface Line {
  className: string;
  words: Markup;
  /** The distance that it counts down to. */
  goalM?: number;
}

export class RankGoalBoard {
  active = false;
  private readonly el = elById('rank-goal');
  private readonly place = elById('rg-pos');
  private readonly lines = elById('rg-lines');
  private readonly cheer = new ClimbCheer(this.el, elById('rg-burst'));
  /** Everybody but the player, best first. */
  private list: BoardRow[] = [];
  /** The list is only the top of a longer board. */
  private cut = false;
  private myBest = 0;
  private myRank = 0;
  private timer = 0;
  private lastRank = 0;
  /** What the lines were built for. */
  private shownRank = 0;
  private shownOwn = false;
  private gaps: { el: Element; goalM: number }[] = [];

  constructor(private readonly onPass: (name: string, rank: number) => void) {
    onLangChange(() => {
      this.shownRank = 0;
    });
  }

  /** `meta` tells the player's standing where the entries do not reach down to it. */
  start(entries: readonly BoardRow[] | null, name: string | null, meta?: Pick<DailyInfo, 'players' | 'me'> | null) {
    const sorted = bestFirst(entries);
    const mine = sorted.findIndex((entry) => entry.name === name);
    this.myBest = sorted[mine]?.value ?? meta?.me?.value ?? 0;
    this.myRank = mine >= 0 ? mine + 1 : (meta?.me?.pos ?? 0);
    this.cut = (meta?.players ?? 0) > sorted.length;
    this.list = sorted.filter((entry) => entry.name !== name);
    this.active = this.list.length > 0;
    this.timer = this.lastRank = this.shownRank = 0;
    setShown(this.el, this.active);
    if (this.active) this.render(0);
  }

  stop(): void {
    this.active = false;
    this.cheer.stop();
    setShown(this.el, false);
  }

  update(dt: number, distanceM: number): void {
    if (!this.active) return;
    this.timer += dt;
    if (this.timer < REFRESH_S) return;
    this.timer = 0;
    this.render(distanceM);
  }

  private render(distanceM: number): void {
    const rank = entriesAhead(this.list, distanceM) + 1;
    const chasesOwn = distanceM < this.myBest;
    if (rank !== this.shownRank || chasesOwn !== this.shownOwn) this.rebuild(rank, chasesOwn);
    for (const { el, goalM } of this.gaps) setText(el, gapText(goalM, distanceM));
    if (rank < this.lastRank) {
      this.cheer.celebrate(rank);
      if (rank <= PASS_TOLD_UP_TO_RANK) this.onPass(this.list[rank - 1].name, rank);
    }
    this.lastRank = rank;
  }

  private rebuild(rank: number, chasesOwn: boolean): void {
    this.shownRank = rank;
    this.shownOwn = chasesOwn;
    setText(this.place, this.placeText(rank));
    this.el.classList.toggle('is-first', rank === 1);
    const lines = [...(chasesOwn ? [this.ownLine()] : []), ...this.goalLines(rank)];
    setHtml(this.lines, html`${lines.map(({ className, words }) => html`<li class="${className}">${words}</li>`)}`);
    const holders = this.lines.getElementsByTagName('em');
    this.gaps = lines.flatMap(({ goalM }) => goalM ?? []).map((goalM, index) => ({ el: holders[index], goalM }));
  }

  private placeText(rank: number): string {
    if (rank > LAST_NUMBERED_RANK) return `${LAST_NUMBERED_RANK}+`;
    return this.cut && rank > this.list.length ? `${rank}+` : fmtPlace(rank);
  }

  private ownLine(): Line {
    return { className: 'rg-own', words: trHtml('race.rg.own', { d: GAP, n: this.myRank }), goalM: this.myBest };
  }

  private goalLines(rank: number): Line[] {
    if (rank === 1) return [{ className: 'rg-win', words: trHtml('race.rg.win') }];
    const towards = (className: string, key: TextKey, place: number): Line => {
      const entry = this.list[place - 1];
      const words = trHtml(key, { d: GAP, name: html`<b>${entryName(entry)}</b>`, n: place });
      return { className, words, goalM: entry.value };
    };
    const next = rank - 1;
    const lines = [towards('rg-next', 'race.rg.next', next)];
    if (next > TOP) lines.push(towards('rg-top', 'race.rg.top10', TOP));
    else if (rank <= TOP) lines.push({ className: 'rg-ok', words: trHtml('race.rg.inTop10') });
    if (next > 1) lines.push(towards('rg-first', 'race.rg.first', 1));
    return lines;
  }
}
