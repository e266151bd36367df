/**
 * The live view of a phase, for those who watch it in the room: one driver followed, the road around them, and the
 * order of the race. Frames come several times a second, so its elements stay and only their texts change: a list that
 * was written anew would swallow the taps on it.
 */
import { getOrMake } from '@/base/collections/getOrMake';
import { onPressIn, setShown, within } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { msToKmh } from '@/base/maths';
import { fmtInt, fmtPlace } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { whyText } from './tournamentLabels';
import { actHtml, type TournamentAct } from './tournamentPages';
import type { TvCar } from './tournamentRecords';
import { neighbour, stripDots, type TvRow, tvRows } from './tvRows';

/**
 * Limits the written order only. The buttons for the next and the previous driver still walk
 * through all rows.
 */
const MOST_ROWS = 60;

/**
 * Rounded down, so 1299.9 counts as 1299 until the next metre is full.
 */
const metres = (m: number): string => `${fmtInt(Math.floor(m))} m`;

type Parts = ReturnType<typeof buildParts>;

export class TournamentTv {
  readonly root = document.createElement('div');
  /** Whom the view follows; 0 for the leader to come. */
  private focus = 0;
  /**
   * In the order of the race, with the leader first; places are read from the index.
   */
  private rows: TvRow[] = [];
  private seconds = 0;
  private parts: Parts | null = null;
  /**
   * One line per place, not per driver: index 0 is first place. Lines are added as needed and
   * hidden when spare, until reset.
   */
  private readonly lines: HTMLElement[] = [];
  private readonly dots = new Map<number, HTMLElement>();

  /** Whom a button leads to, by its `data-act`. */
  private readonly presses: Readonly<Partial<Record<TournamentAct, (id: string) => void>>> = {
    foco: (id) => this.follow(Number(id)),
    // Without any rows the focus stays as it is.
    lider: () => this.follow(this.rows.at(0)?.id ?? this.focus),
    prox: () => this.follow(neighbour(this.rows, this.focus, 1)),
    ant: () => this.follow(neighbour(this.rows, this.focus, -1)),
  };

  constructor() {
    this.root.className = 'tn-tv';
    onPressIn(this.root, 'data-act', this.presses, ({ dataset }) => dataset.id ?? '');
  }

  /** For another room. */
  reset(): void {
    this.focus = 0;
    // The parts, lines and dots point to elements that are about to be removed, so all of them
    // must be let go together. The empty show at the end then builds a new view with its waiting
    // text.
    this.parts = null;
    this.lines.length = 0;
    this.dots.clear();
    this.root.replaceChildren();
    this.show([], 0, () => '');
  }

  show(cars: readonly TvCar[], seconds: number, nameOf: (id: number) => string): void {
    this.rows = tvRows(cars, nameOf);
    this.seconds = Math.floor(seconds);
    this.paint();
  }

  private follow(id: number): void {
    // Painted from the last frame's rows, so a tap answers without waiting for the next frame.
    this.focus = id;
    this.paint();
  }

  private paint(): void {
    const { rows } = this;
    const leader = rows.at(0);
    this.parts ??= buildParts(this.root);
    const { parts } = this;
    const { wait, view } = parts;
    setShown(wait, !leader);
    setShown(view, leader !== undefined);
    setText(wait, tr('torneio.waitStart'));
    if (!leader) return;
    // A driver who is no longer in the rows is replaced by the leader, and the choice is stored.
    // Starting from 0 with driver 7 in front, the view takes 7 and stays with 7 even after 3 has
    // passed. paintList reads the focus, so it must be stored before that.
    const followed = rows.find(({ id }) => id === this.focus) ?? leader;
    this.focus = followed.id;
    this.paintCard(parts, followed, leader);
    this.paintStrip(parts, followed);
    this.paintList(parts);
  }

  private paintCard({ name, facts, gap }: Parts, followed: TvRow, leader: TvRow): void {
    const { rows, seconds } = this;
    const { d, v, state } = followed;
    const speed = `${fmtInt(Math.round(msToKmh(v)))} km/h`;
    const how = state === 'run' ? [] : [whyText(state)];
    setText(name, followed.name);
    setText(facts, [fmtPlace(rows.indexOf(followed) + 1), metres(d), speed, ...how].join(' · '));
    // The distance to the leader: with the leader at 1500 and the followed driver at 1380.4, the
    // gap of 119.6 is shown as 120.
    const place =
      followed === leader
        ? tr('torneio.leading')
        : tr('torneio.behind', { m: fmtInt(Math.round(leader.d - d)), name: leader.name });
    const running = tr('torneio.racing', { n: rows.filter((row) => row.state === 'run').length });
    setText(gap, [place, running, `${seconds} s`].join(' · '));
  }

  /** Each driver keeps a dot, which glides from frame to frame. */
  private paintStrip({ strip }: Parts, followed: TvRow): void {
    const { dots } = this;
    const shown = stripDots(this.rows, followed);
    const ids = new Set(shown.map(({ id }) => id));
    // Dots of drivers who are off the strip go first. A Map allows entries to be deleted while it
    // is walked.
    for (const [id, dot] of dots) {
      if (ids.has(id)) continue;
      dot.remove();
      dots.delete(id);
    }
    for (const { id, along, across, runs } of shown) {
      const dot = getOrMake(dots, id, () => strip.appendChild(document.createElement('i')));
      dot.style.setProperty('--along', along.toFixed(1));
      dot.style.setProperty('--across', across.toFixed(1));
      dot.className = lineLook(id === followed.id, runs);
    }
  }

  private paintList({ list }: Parts): void {
    const { lines, focus } = this;
    const rows = this.rows.slice(0, MOST_ROWS);
    // With 3 lines and 5 rows, lines for places 4 and 5 are added; the place is written once, when
    // the line is built.
    while (lines.length < rows.length) lines.push(buildLine(list, lines.length + 1));
    // Walks the lines and not the rows, so that spare ones are hidden: with 5 lines and 2 rows,
    // the last three disappear.
    for (const [index, line] of lines.entries()) {
      const row = rows.at(index);
      setShown(line, row !== undefined);
      if (!row) continue;
      const runs = row.state === 'run';
      const button = within(line, 'button');
      // Another driver may hold this place now, so the id is renewed with every frame and a tap
      // leads to whoever is shown.
      button.dataset.id = String(row.id);
      button.className = `row ${lineLook(row.id === focus, runs)}`;
      // Child 0 is the place and stays; these indexes depend on the order of elements in
      // buildLine.
      setText(button.children[1], row.name);
      setText(button.children[2], runs ? metres(row.d) : `${metres(row.d)} · ${whyText(row.state)}`);
    }
  }
}

/**
 * The trim removes the gap that a missing half leaves: "me", "is-out", "me is-out" or nothing.
 */
const lineLook = (isFollowed: boolean, runs: boolean): string =>
  `${isFollowed ? 'me' : ''} ${runs ? '' : 'is-out'}`.trim();

/**
 * Puts both the waiting text and the live view into the root; paint then shows one and hides the
 * other.
 */
function buildParts(root: HTMLElement) {
  const wait = mountMarkup(html`<p class="tn-lead"></p>`, root);
  const view = mountMarkup(
    html`<div class="tn-live">
      <div class="tn-follow">
        <p class="tn-cam"><b translate="no"></b><small class="num"></small></p>
        <div class="tn-strip" aria-hidden="true"></div>
        <p class="tn-gap"></p>
        <div class="acts">${actHtml('ant', tr('torneio.prev'))}${actHtml('lider', tr('torneio.leader'))}${actHtml('prox', tr('torneio.next'))}</div>
      </div>
      <ol class="tn-order"></ol>
    </div>`,
    root,
  );
  const part = (selector: string) => within(view, selector);
  return {
    wait,
    view,
    name: part('.tn-cam > b'),
    facts: part('.tn-cam > small'),
    strip: part('.tn-strip'),
    gap: part('.tn-gap'),
    list: part('.tn-order'),
  };
}

function buildLine(list: HTMLElement, place: number): HTMLElement {
  // Built without an id, which paintList fills in during the same pass.
  const line = html`<li><button type="button" class="row" data-act="foco"><b class="num">${fmtPlace(place)}</b><span translate="no"></span><span class="num"></span></button></li>`;
  return mountMarkup(line, list);
}
