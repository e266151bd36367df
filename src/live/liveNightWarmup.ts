/**
 * Lays out the pieces of a show once, all but invisible, before anybody has to see them: the first splash or count in a
 * race would otherwise stall a weak phone. One piece a step, in countdowns and in the idle menu.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { type HtmlValue, html } from '@/base/dom/html';
import { afterTwoFrames } from '@/base/frames';
import { GOLD_MODS, LIVE_MOD_IDS } from './liveMods';
import type { LiveModId, LiveShow } from './liveRecords';
import { countContent, liveModChips, liveThemeColors, makeShowPiece, showLayer, splashContent } from './liveShow';
import { liveShows } from './liveState';

type ShownPart = Pick<LiveShow, 'id' | 'title' | 'theme' | 'mods' | 'mult'>;

interface Piece {
  className: string;
  content: HtmlValue;
  /** Of the race's own layer, whose styles may not be there yet. */
  ofRace?: boolean;
}

/** Chips that fit into one piece. */
const CHIP_ROW = 6;
/** Without a show in sight the pieces of any one are laid out, but not in the first moments. */
const ANY_SHOW_AFTER_MS = 45_000;
const ANY_SHOW: ShownPart = { id: '*', title: 'Noite de evento', theme: '', mods: [...LIVE_MOD_IDS], mult: 2 };
/** A text is slow to draw only where a letter is new, so all digits are in the first one. */
const DIGITS = '0123456789';

export class LiveNightWarmup {
  private readonly warmed = new Set<string>();
  private job: { id: string; pieces: Piece[] } | null = null;
  private anyShowFrom = 0;

  /** Answers true when there is nothing left to lay out, or nothing that can be laid out now. */
  step(): boolean {
    this.job ??= this.nextJob();
    if (!this.job) return this.warmed.has(ANY_SHOW.id) || isUnhidden(elById('hud'));
    const { id, pieces } = this.job;
    if (!layOut(pieces[0])) return true;
    pieces.shift();
    if (pieces.length === 0) {
      this.warmed.add(id);
      this.job = null;
    }
    return false;
  }

  private nextJob(): LiveNightWarmup['job'] {
    const show = liveShows().find(({ id }) => !this.warmed.has(id)) ?? this.anyShow();
    return show && { id: show.id, pieces: piecesOf(show) };
  }

  private anyShow(): ShownPart | null {
    if (this.warmed.has(ANY_SHOW.id) || isUnhidden(elById('hud'))) return null;
    this.anyShowFrom ||= performance.now() + ANY_SHOW_AFTER_MS;
    return performance.now() < this.anyShowFrom ? null : ANY_SHOW;
  }
}

function rowsOf(mods: readonly LiveModId[]): LiveModId[][] {
  const rows = Math.ceil(mods.length / CHIP_ROW);
  return Array.from({ length: rows }, (_, row) => mods.slice(row * CHIP_ROW, (row + 1) * CHIP_ROW));
}

/** In the order in which a show needs them. */
function piecesOf({ title, mods, mult }: ShownPart): Piece[] {
  const splash = { kicker: 'Começou! Todas as salas', title, sub: `Ouro x${mult ?? ''} · ${DIGITS} min de caos` };
  const strip = html`
    <p class="lv-ev"><i class="lv-live"></i><span>${title} começa em</span>
      <b class="lv-mult">OURO x${mult ?? 2}</b><b class="lv-left">00:00 1h05</b></p>`;
  const chips = rowsOf(mods.filter((mod) => !GOLD_MODS.includes(mod)));
  return [
    ...rowsOf(mods).map((row) => ({
      className: 'lvs-splash',
      content: splashContent({ ...splash, chips: liveModChips(row) }),
    })),
    { className: 'lvs-count', content: countContent(title, DIGITS) },
    { className: 'lv-hud', content: strip, ofRace: true },
    ...chips.map((row) => ({ className: 'lv-hud', content: liveModChips(row, 'lv-chip has-i') })),
    { className: 'lv-banner live', content: html`<p>⚡ Ao vivo agora<small>${title}</small></p>` },
    { className: 'lv-glitch', content: html`<p class="g-msg">ERRO 404: freio não encontrado... 3%</p>` },
  ];
}

/** Answers false when the piece has no style yet. */
function layOut({ className, content, ofRace }: Piece): boolean {
  const holder = document.createElement('div');
  holder.className = 'lvs-warming';
  const piece = makeShowPiece(className, liveThemeColors(''), content);
  piece.classList.add('calm');
  holder.append(piece);
  showLayer().append(holder);
  const isStyled = !ofRace || getComputedStyle(piece).display !== 'block';
  // Asking for a measure makes the browser lay it out at once.
  void holder.offsetHeight;
  afterTwoFrames(() => holder.remove());
  return isStyled;
}
