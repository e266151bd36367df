/**
 * The board of a free-roam room: how many are in it, the ten longest lives one after the other, and what this life
 * still has to drive to join them.
 */
import type { BoardRow } from '@/account/api/rankings';
import { bestFirst, entriesAhead, entryName, gapText, TOP } from '@/account/boards/boardEntries';
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { afterTwoFrames } from '@/base/frames';
import { fmtDistance, fmtPlace } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import markup from './freeRoomBoard.lazy.html?raw';
import './freeRoomBoard.lazy.css';

registerTexts({
  'race.fb.nobody': 'Ninguém ainda',
  'race.fb.beFirst': 'seja o 1º',
  'race.fb.room': 'Na sala {n}',
  'race.fb.extra': 'Vagas extras: apoiadores e convidados',
  'race.fb.toGo': 'faltam {d}',
  'race.fb.leader': '1º: {d} numa vida só',
  'race.fb.guestWin': 'Você: <b>1º</b> agora · <em>crie conta para valer</em>',
  'race.fb.win': 'Você é o 1º da pista livre!',
  'race.fb.me': 'Você: <b>{n}º</b> agora · 1º em {d}',
});
// Both texts name the length of the list, so they are registered apart with `top` filled in from
// TOP.
registerTexts(
  { 'race.fb.top10': 'Top {top} · ', 'race.fb.guestTop10': 'Crie conta para entrar no top {top}' },
  { top: TOP },
);

/**
 * The two units differ: `everyS` is compared with summed frame seconds, `fadeMs` goes to
 * setTimeout.
 */
const ROTATION = { everyS: 2.8, fadeMs: 260 } as const;
const GOAL_EVERY_S = 0.3;
/**
 * Drivers above this number are shown apart from the seats: 18 pilots read as 16/16 and +2.
 */
const ROOM_CAPACITY = 16;
/** At the start of a life the board names the record, not a place. */
const LEADER_LINE_BELOW_M = 200;
/**
 * An empty slot within a wording. setGoal finds it by its class and writes the distance into it,
 * so the words around it stay untouched.
 */
const GAP = html`<span class="fb-gap"></span>`;

interface Goal {
  className: string;
  words(rank: number, guest: boolean): Markup;
}

/**
 * setGoal tells these apart by identity, so they must stay single shared objects. The wordings are
 * functions because language and guest status are known only when the line is built.
 */
const GOALS = {
  outside: { className: '', words: () => html`${tr('race.fb.top10')}<em>${trHtml('race.fb.toGo', { d: GAP })}</em>` },
  empty: { className: '', words: (_, guest) => html`${guest && html`<em>${tr('race.fb.guestTop10')}</em>`}` },
  leader: { className: '', words: () => trHtml('race.fb.leader', { d: html`<em>${GAP}</em>` }) },
  win: { className: 'is-win', words: (_, guest) => trHtml(guest ? 'race.fb.guestWin' : 'race.fb.win') },
  inside: { className: 'is-in', words: (n) => trHtml('race.fb.me', { n, d: html`<em>${GAP}</em>` }) },
} satisfies Record<string, Goal>;

export class FreeRoomBoard {
  active = false;
  private readonly el = mountMarkup(markup, elById('hud-lcol'));
  private readonly room = elById('fb-room');
  private readonly row = elById('fb-row');
  private readonly goal = elById('fb-goal');
  private list: BoardRow[] = [];
  private guest = false;
  /**
   * The number last drawn; -1 means none, which no real count equals, so the next renderRoom
   * draws.
   */
  private pilots = -1;
  /** The entry in the row. */
  private idx = 0;
  private rotate = 0;
  private tick = 0;
  /** What the goal line was built for, and where its distance is written. */
  private shownGoal: Goal | null = null;
  private shownRank = 0;
  private gap: Element | null = null;

  constructor() {
    // Under the live board, whichever is made first.
    elById('toast').before(this.el);
    // The drawn markup holds words of the old language, so a change of language has to build it
    // anew.
    onLangChange(() => this.redraw());
  }

  /** A player without a name is a guest. */
  start(entries: readonly BoardRow[] | null, name: string | null): void {
    // The player's own entry goes out before the cut to TOP, so that an eleventh entry can move up
    // and nobody is told to overtake themselves.
    this.list = bestFirst(entries)
      .filter((entry) => entry.name !== name)
      .slice(0, TOP);
    this.guest = !name;
    this.active = true;
    // The show starts at the last place. An empty list gives -1, for which showRow finds no entry
    // and draws the invitation instead.
    this.idx = this.list.length - 1;
    this.rotate = this.tick = 0;
    this.redraw();
    setShown(this.el, true);
  }

  stop(): void {
    this.active = false;
    setShown(this.el, false);
  }

  /** `distanceM` is that of this life. */
  update(dt: number, distanceM: number, pilots = 0): void {
    if (!this.active) return;
    this.renderRoom(Math.max(0, pilots));
    this.rotate += dt;
    if (this.rotate > ROTATION.everyS && this.list.length > 1) this.rotateRow();
    this.tick += dt;
    // Frames add up until 0.3 s have passed; at 60 frames a second the goal line is thus renewed
    // about every 18th frame.
    if (this.tick < GOAL_EVERY_S) return;
    this.tick = 0;
    this.renderGoal(distanceM);
  }

  private redraw(): void {
    // Forgetting what was drawn makes the next renderRoom and renderGoal build their lines again.
    // The row keeps no such memory and is drawn at once.
    this.pilots = -1;
    this.shownGoal = null;
    this.showRow();
  }

  private renderRoom(pilots: number): void {
    if (pilots === this.pilots) return;
    const { classList } = this.room;
    // The class must be gone for a while before it returns, or its animation would not start
    // again. A first count after -1 or 0 gets no bump, nor does a falling one.
    classList.remove('bump');
    if (this.pilots > 0 && pilots > this.pilots) afterTwoFrames(() => classList.add('bump'));
    this.pilots = pilots;
    const seated = Math.min(ROOM_CAPACITY, pilots);
    const count = trHtml('race.fb.room', { n: html`<b>${seated}/${ROOM_CAPACITY}</b>` });
    const extra = pilots > seated && html` <small title="${tr('race.fb.extra')}">+${pilots - seated}</small>`;
    setHtml(this.room, html`${seated > 0 && html`<i></i>${count}${extra}`}`);
    classList.toggle('is-full', seated === ROOM_CAPACITY);
  }

  /** From the tenth up to the first, and round again. */
  private rotateRow(): void {
    this.rotate = 0;
    // Index 0 counts as the list's length: with ten entries it goes 9, 8, … 0, and then 10 - 1 = 9
    // again.
    this.idx = (this.idx || this.list.length) - 1;
    this.row.classList.add('out');
    // The old entry stays in place while it fades. showRow then sets the whole className, which
    // also takes `out` away.
    setTimeout(() => this.showRow(), ROTATION.fadeMs);
  }

  private showRow(): void {
    // The type is widened by hand because an index of -1 finds nothing in an empty list.
    const entry: BoardRow | undefined = this.list[this.idx];
    this.row.className = `fb-row${entry ? (this.idx === 0 ? ' is-first' : '') : ' is-empty'}`;
    setHtml(
      this.row,
      entry
        ? html`<i>${fmtPlace(this.idx + 1)}</i><b>${entryName(entry)}</b><span>${fmtDistance(entry.value)}</span>`
        : html`<b>${tr('race.fb.nobody')}</b><span>${tr('race.fb.beFirst')}</span>`,
    );
  }

  private renderGoal(distanceM: number): void {
    const { list } = this;
    // The order of the cases matters. Ten ahead means a full list, so its last entry exists and is
    // the one to reach. With three ahead the player is 4th, and the gap shown is the one to the
    // first.
    const ahead = entriesAhead(list, distanceM);
    if (ahead >= TOP) this.setGoal(GOALS.outside, gapText(list[TOP - 1].value, distanceM));
    else if (list.length === 0) this.setGoal(GOALS.empty);
    else if (distanceM < LEADER_LINE_BELOW_M) this.setGoal(GOALS.leader, fmtDistance(list[0].value));
    else if (ahead === 0) this.setGoal(GOALS.win);
    else this.setGoal(GOALS.inside, gapText(list[0].value, distanceM), ahead + 1);
  }

  /** The line is rebuilt when its wording changes, not when the distance moves. */
  private setGoal(goal: Goal, distance = '', rank = 0): void {
    // The rank belongs to the wording of `inside`, so going from 4th to 3rd rebuilds the line
    // although the goal is the same object.
    if (goal !== this.shownGoal || rank !== this.shownRank) {
      this.shownGoal = goal;
      this.shownRank = rank;
      this.goal.className = `fb-goal ${goal.className}`.trim();
      setHtml(this.goal, goal.words(rank, this.guest));
      // Rebuilding replaced the old slot. Wordings without a distance, such as `win`, leave null
      // here, and then nothing is written below.
      this.gap = this.goal.querySelector('.fb-gap');
    }
    if (this.gap) setText(this.gap, distance);
  }
}
