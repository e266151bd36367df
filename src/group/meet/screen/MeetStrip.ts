/** What the meet puts over a heat: the lap or the drift time, short notes, and the night's board for who watches. */
import { elById, isUnhidden, setShown, within } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import type { MeetMatch, MeetRoom } from '@/group/meet/meetRecords';
import type { CambioHud } from '@/player/gears/CambioHud';
import { tnCountdown } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { ownTime } from './meetCard';
import { fmtClock, fmtPts, fmtSecs, ordinal } from './meetFormats';

const NOTE_MS = 1800;
/** Thousandths that change in every frame are no better read than these. */
const WRITE_EVERY_MS = 50;
const USUAL_DRIFT_MS = 90_000;
/** Of the gear's range. */
const SHIFT = { lateFrom: 0.97, goodFrom: 0.88 } as const;
const UNDER_BOARD_PX = 8;

type Upshift = CambioHud['upshift'];

export class MeetStrip {
  private readonly strip = elById('qn-race');
  private readonly noteLine = elById('qn-note');
  private readonly board = elById('qn-hud');
  private readonly fields = {
    title: within(this.strip, 'b'),
    lap: within(this.strip, 'span'),
    time: within(this.strip, 'strong'),
    best: within(this.strip, 'small'),
  };
  private race: MeetMatch | null = null;
  private writtenAt = 0;
  private noteTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    elById('hud-stack').prepend(this.strip);
  }

  /** Of a lap race or a drift heat; null takes it away. */
  raceHud(race: MeetMatch | null): void {
    this.race = race;
    setShown(this.strip, race !== null);
    if (!race) return;
    setText(this.fields.title, tr(race.kind === 'drift' ? 'quinta.prova.drift' : 'quinta.local.kartodromo'));
    setText(this.fields.best, '');
    this.writtenAt = 0;
    this.raceTick(0, 0, 0);
  }

  /** Seconds of the present lap and laps driven; or seconds and points of a drift heat. */
  raceTick(t: number, lap: number, pts: number): void {
    const { race, fields } = this;
    const now = performance.now();
    if (!race || now - this.writtenAt < WRITE_EVERY_MS) return;
    this.writtenAt = now;
    if (race.kind === 'drift') {
      setText(fields.lap, tnCountdown((race.dur ?? USUAL_DRIFT_MS) - t * 1000));
      setText(fields.time, fmtPts(pts));
    } else {
      const { laps = 3 } = race;
      setText(fields.lap, tr('quinta.lapOf', { k: Math.min(laps, lap + 1), laps }));
      setText(fields.time, fmtClock(Math.max(0, t)));
    }
  }

  lapDone(lap: number, laps: number, lapTimes: readonly number[]): void {
    const driven = lapTimes.filter((time) => time > 0);
    if (driven.length > 0) setText(this.fields.best, tr('quinta.bestLapT', { time: fmtSecs(Math.min(...driven)) }));
    if (lap >= laps) this.note(html`${tr('quinta.lastLap')}`);
  }

  /** A new note takes the place of the one before. */
  note(text: Markup, look = ''): void {
    const { noteLine } = this;
    clearTimeout(this.noteTimer);
    noteLine.className = look;
    setHtml(noteLine, text);
    this.noteTimer = setTimeout(() => setShown(noteLine, false), NOTE_MS);
  }

  /** What the ring of the gearbox calls perfect is never early here. */
  shiftNote({ rpm, limiter, perfect }: Readonly<Upshift>): void {
    if (limiter || rpm >= SHIFT.lateFrom) this.note(html`${tr('quinta.shiftLate')}`, 'is-late');
    else if (perfect || rpm >= SHIFT.goodFrom) this.note(html`${tr('quinta.shiftOk')}`, 'is-good');
    else this.note(html`${tr('quinta.shiftEarly')}`, 'is-early');
  }

  get isBoardOn(): boolean {
    return isUnhidden(this.board);
  }

  /** The board beside a heat that the player watches; null takes it away. */
  showBoard(room: MeetRoom | null): void {
    setShown(this.board, room !== null);
    if (!room) return;
    redraw(this.board, watchedHtml(room));
    this.placeHud();
  }

  /** Below the order of the race, where that is shown. */
  placeHud(): void {
    if (!this.isBoardOn) return;
    const order = document.getElementById('mp-board');
    const above = order && screenBox(order);
    this.board.style.top = above?.height ? `${Math.round(above.bottom) + UNDER_BOARD_PX}px` : '';
  }
}

function watchedHtml({ heat, hprova, board, me, pos }: MeetRoom): Markup {
  const isDrift = hprova === 'drift';
  const lines = isDrift
    ? [...heat]
        .sort((a, b) => (b.pts ?? 0) - (a.pts ?? 0))
        .map(({ name, pts = 0 }, index) => ({ place: index + 1, name, score: fmtPts(pts) }))
    : board.top.map((entry) => ({ place: entry.pos, name: entry.name, score: fmtSecs(entry.t) }));
  return html`<h3>${tr(isDrift ? 'quinta.driftLive' : 'quinta.title')}</h3>
    ${lines.length === 0 && html`<p>${tr('quinta.noTimesHud')}</p>`}
    <ol>${lines.map(({ place, name, score }) => html`<li><i>${ordinal(place)}</i><span translate="no">${name}</span><b>${score}</b></li>`)}</ol>
    ${!isDrift && me.best > 0 && html`<p>${trHtml('quinta.you', { v: ownTime(me) })}</p>`}
    ${pos > 0 && html`<p>${tr('quinta.hudPos', { pos: ordinal(pos) })}</p>`}`;
}
