/**
 * The order of an online race, on the left shoulder of the road. It is drawn four times a second on every device, so a
 * drawing writes only what is new. A touch opens it; folded away it is a small plate with the player's place.
 */
import { elById, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { mediaQuery } from '@/shell/device';
import type { Settings } from '@/shell/settings/settings';
import { fmtDistance, fmtPlace } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { type BoardRow, gapText, LINE_HTML, LiveBoardLine } from './liveBoardLines';
import './liveBoard.lazy.css';

registerTexts({
  'online.goalIn': 'Chegada em {d}',
  'online.chipAria': 'Sua posição na corrida. Toque para ver a classificação.',
  'online.moreAria': { one: 'Ver mais {n} piloto', other: 'Ver mais {n} pilotos' },
  'online.close': 'Fechar',
  'online.voices': 'Vozes',
  'online.voicesAria': 'Vozes da sala',
  'online.hide': 'Esconder',
  'online.hideAria': 'Esconder a classificação',
});

type BoardMode = Settings['mpBoard'];

const SCREENS = { big: '(min-width: 768px) and (min-height: 600px)', short: '(max-height: 500px)' } as const;
const ROWS = { open: { big: 8, other: 6, short: 4 }, closed: { big: 5, other: 3 } } as const;
/** The place of a passenger whose driver is not there. */
const NOWHERE = '–';
const STAYS_MS = { open: 7000, peek: 5000 } as const;

/** What it draws. It is kept for the drawing that follows a touch. */
interface BoardView {
  /** In race order. */
  rows: readonly BoardRow[];
  /** In metres: the race's distance, or 0, and what the player has driven of it. */
  goal: number;
  driven: number;
  /** Every row tells its own distance, and not the gap to the player. */
  spectating: boolean;
}

export class LiveBoard {
  private readonly el = mountMarkup(html`<div id="mp-board" class="hidden"></div>`, elById('hud-lcol'));
  private readonly bigScreen = mediaQuery(SCREENS.big);
  private readonly shortScreen = mediaQuery(SCREENS.short);
  private view: BoardView | null = null;

  private open = false;
  private openTimer = 0;
  /** The player has folded it into the plate. */
  private collapsed = false;
  /** The setting hides it, but the player has asked for it. */
  private peeking = false;
  private peekTimer = 0;

  /** What the present elements were made for. */
  private frame = '';
  private lines: LiveBoardLine[] = [];
  private goal: Element | null = null;

  constructor(
    private mode: BoardMode,
    private readonly toggleVoice: (id: number) => void,
  ) {
    elById('rank-goal').after(this.el);
    this.el.addEventListener('click', (event) => this.onTap(event));
    onLangChange(() => {
      this.frame = '';
      this.redraw();
    });
  }

  setBoard(view: BoardView): void {
    this.view = view;
    if (this.isFolded) this.paintChip(view.rows);
    else this.paintRows(view);
    setShown(this.el, true);
  }

  /** At the end of the match. */
  clear(): void {
    this.view = null;
    this.collapsed = false;
    this.close();
    setShown(this.el, false);
  }

  setBoardMode(mode: BoardMode): void {
    this.mode = mode;
    this.collapsed = false;
    this.endPeek();
    this.redraw();
  }

  private get isFolded(): boolean {
    return this.mode === 'hidden' ? !this.peeking : this.collapsed;
  }

  private redraw(): void {
    if (this.view) this.setBoard(this.view);
  }

  private onTap(event: Event): void {
    event.preventDefault();
    const target = event.target as Element;
    const voice = target.closest<HTMLButtonElement>('.mp-voice');
    if (this.isFolded) this.unfold();
    else if (voice) {
      this.toggleVoice(Number(voice.value));
      this.stayOpen();
    } else if (target.closest('.mp-hide')) this.fold();
    else this.toggleBoard();
  }

  private unfold(): void {
    this.collapsed = false;
    if (this.mode === 'hidden') this.peekBoard(STAYS_MS.peek);
    this.redraw();
  }

  private fold(): void {
    this.collapsed = this.mode === 'compact';
    this.close();
    this.redraw();
  }

  private close(): void {
    this.open = false;
    window.clearTimeout(this.openTimer);
    this.endPeek();
  }

  /** On a small screen it closes again by itself. */
  private toggleBoard(): void {
    this.open = !this.open;
    this.stayOpen();
    this.redraw();
  }

  private stayOpen(): void {
    window.clearTimeout(this.openTimer);
    if (this.open && !this.bigScreen?.matches)
      this.openTimer = window.setTimeout(() => this.toggleBoard(), STAYS_MS.open);
    if (this.peeking) this.peekBoard(this.open ? STAYS_MS.open : STAYS_MS.peek);
  }

  private peekBoard(ms: number): void {
    this.peeking = true;
    window.clearTimeout(this.peekTimer);
    this.peekTimer = window.setTimeout(() => this.fold(), ms);
  }

  private endPeek(): void {
    this.peeking = false;
    window.clearTimeout(this.peekTimer);
  }

  private paintChip(rows: readonly BoardRow[]): void {
    if (this.begin('chip')) {
      setHtml(this.el, html`<button type="button" class="mp-chip" aria-label="${tr('online.chipAria')}"></button>`);
      this.el.className = 'is-chip';
    }
    const chip = this.el.firstElementChild;
    const place = rows.findIndex(({ me }) => me) + 1;
    if (chip) setText(chip, `${place > 0 ? fmtPlace(place) : NOWHERE}/${rows.length}`);
  }

  /** The player's own row is always listed, however far down it is. */
  private paintRows({ rows, goal, driven, spectating }: BoardView): void {
    const limit = this.rowLimit();
    const mine = rows.find(({ me }) => me);
    const listed = rows.filter((row, index) => index < limit || row === mine);
    const hasVoices = rows.some(({ voice }) => voice);
    this.build(listed.length, rows.length - listed.length, goal > 0, hasVoices);
    if (this.goal) setText(this.goal, tr('online.goalIn', { d: fmtDistance(Math.max(0, goal - driven)) }));
    for (const [index, row] of listed.entries()) {
      const above = rows.indexOf(row);
      this.lines[index].show(row, above + 1, above > limit, gapText(row, mine, spectating), this.open);
    }
  }

  private rowLimit(): number {
    const { open, closed } = ROWS;
    const { matches: isBig } = this.bigScreen ?? { matches: true };
    if (!this.open) return isBig ? closed.big : closed.other;
    if (isBig) return open.big;
    return this.shortScreen?.matches ? open.short : open.other;
  }

  private build(listed: number, hidden: number, hasGoal: boolean, hasVoices: boolean): void {
    if (!this.begin(`${listed}|${hidden}|${hasGoal}|${hasVoices}|${this.open}`)) return;
    const rows = Array.from({ length: listed }, () => LINE_HTML);
    const more = this.open || hidden > 0 || hasVoices ? moreButton(this.open, hidden) : null;
    const hide = html`<button type="button" class="row more mp-hide" aria-label="${tr('online.hideAria')}">${tr('online.hide')}</button>`;
    setHtml(this.el, html`${hasGoal && html`<div class="goal"></div>`}${rows}<div class="mp-ctl">${more}${hide}</div>`);
    this.el.className = this.open ? 'is-open' : '';
    this.goal = this.el.querySelector('.goal');
    this.lines = [...this.el.querySelectorAll('.row:not(.more)')].map((el) => new LiveBoardLine(el));
  }

  /** Answers whether the elements have to be made anew. */
  private begin(frame: string): boolean {
    const isNew = frame !== this.frame;
    this.frame = frame;
    return isNew;
  }
}

function moreButton(open: boolean, hidden: number): Markup {
  const count = hidden > 0 && `+${hidden}`;
  if (!open) {
    const label = count ? tr('online.moreAria', { n: hidden }) : tr('online.voicesAria');
    return html`<button type="button" class="row more" aria-expanded="false" aria-label="${label}">${count || tr('online.voices')}</button>`;
  }
  const words = [count, tr('online.close')].filter(Boolean).join(' · ');
  return html`<button type="button" class="row more" aria-expanded="true">${words}</button>`;
}
