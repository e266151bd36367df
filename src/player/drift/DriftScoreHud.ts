/** The drift score over the race: angle, points and multiplier, how the chain stands, and a note on what just happened. */
import { elById } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import type { DriftModel } from './DriftModel';
import { CHAIN_PHASE, type DriftEvent } from './model/driftChain';

registerTexts({
  'race.d2.bronze': 'BRONZE',
  'race.d2.chain': 'EMENDE',
  'race.d2.exit': 'SAÍDA LIMPA {medal}',
  'race.d2.gold': 'OURO',
  'race.d2.lost': 'PERDEU',
  'race.d2.pts': '{n} pts',
  'race.d2.saving': 'GUARDANDO',
  'race.d2.side': 'RASPÃO DE LADO +{n}',
  'race.d2.silver': 'PRATA',
  'race.d2.spin': 'RODOU',
  'race.d2.wall': 'RENTE AO MURO',
});

const MEDALS = ['race.d2.bronze', 'race.d2.silver', 'race.d2.gold'] as const;
const PHASE_TAGS: Readonly<Record<number, TextKey>> = {
  [CHAIN_PHASE.chaining]: 'race.d2.chain',
  [CHAIN_PHASE.saving]: 'race.d2.saving',
};

interface NoteKind {
  /** While a note shows, one of lower priority is dropped. */
  priority: number;
  style: '' | 'good' | 'bad';
  text(event: DriftEvent): string;
}

const points = (value: number): string => fmtInt(Math.round(value));

const NOTES: Readonly<Record<DriftEvent['kind'], NoteKind>> = {
  side: { priority: 1, style: '', text: ({ value }) => tr('race.d2.side', { n: points(value) }) },
  wall: { priority: 1, style: '', text: () => tr('race.d2.wall') },
  exit: { priority: 1, style: 'good', text: exitText },
  saved: { priority: 2, style: 'good', text: savedText },
  giro360: { priority: 2, style: 'good', text: ({ value }) => `360! +${points(value)}` },
  lost: { priority: 3, style: 'bad', text: () => tr('race.d2.lost') },
  spin: { priority: 3, style: 'bad', text: () => tr('race.d2.spin') },
};
const NOTE_MS = { minor: 1100, major: 1600, majorFromPriority: 2 } as const;
/** The figures run too fast to read anyway, and every write costs a phone a layout. */
const FIGURES_EVERY_MS = 50;

function exitText({ value: level }: DriftEvent): string {
  return tr('race.d2.exit', { medal: level > 0 ? tr(MEDALS[level - 1]) : '' }).trim();
}

function savedText({ value, nitro }: DriftEvent): string {
  const percent = Math.round(nitro * 100);
  return percent > 0 ? `+${percent}% NITRO` : `+${points(value)}`;
}

export class DriftScoreHud {
  private readonly root = elById('d2-hud');
  private readonly angle = elById('d2-ang');
  private readonly points = elById('d2-pts');
  private readonly mult = elById('d2-mult');
  private readonly fill = elById('d2-fill');
  private readonly tag = elById('d2-tag');
  private readonly note = elById('d2-note');

  private noteUntil = 0;
  /** 0 while no note shows. */
  private notePrio = 0;
  private figuresAt = -Infinity;
  private readonly drawn = { angle: -1, points: -1, mult: -1, phase: -1, fill: -1 };

  /** `model` is null while the tyre model does not drive. Whoever calls this empties the model's events. */
  update(model: DriftModel | null, nowMs: number): void {
    if (!model) {
      this.hide();
      return;
    }
    const { events, chain } = model;
    for (let i = 0; i < events.length; i++) this.showNote(events[i], nowMs);
    if (nowMs >= this.noteUntil) this.endNote();
    const shown = chain.phase !== CHAIN_PHASE.idle || model.engaged || this.notePrio > 0;
    this.root.classList.toggle('on', shown);
    if (!shown || (chain.phase === this.drawn.phase && nowMs - this.figuresAt < FIGURES_EVERY_MS)) return;
    this.figuresAt = nowMs;
    this.drawFigures(model);
    this.drawChain(model);
  }

  private hide(): void {
    this.root.classList.toggle('on', false);
    this.endNote();
  }

  private drawFigures({ chain, drifting, angleDeg }: DriftModel): void {
    const { drawn } = this;
    const angle = drifting && chain.phase === CHAIN_PHASE.drifting ? Math.round(angleDeg) : null;
    const whole = chain.points >= 1 ? Math.round(chain.points) : 0;
    const mult = chain.phase === CHAIN_PHASE.idle ? 1 : chain.mult;
    if ((angle ?? -1) !== drawn.angle) setText(this.angle, angle === null ? '' : `${angle}°`);
    if (whole !== drawn.points) setText(this.points, whole > 0 ? fmtInt(whole) : '');
    if (mult !== drawn.mult) setText(this.mult, mult > 1 ? `x${mult}` : '');
    drawn.angle = angle ?? -1;
    drawn.points = whole;
    drawn.mult = mult;
  }

  /** The bar runs out while another drift could join the chain, and fills again while the chain is saved. */
  private drawChain({ chain: { phase, phaseK } }: DriftModel): void {
    const { drawn, root } = this;
    const chaining = phase === CHAIN_PHASE.chaining;
    const saving = phase === CHAIN_PHASE.saving;
    if (phase !== drawn.phase) {
      root.classList.toggle('chain', chaining);
      root.classList.toggle('saving', saving);
      setText(this.tag, chaining || saving ? tr(PHASE_TAGS[phase]) : '');
    }
    const fill = Math.round(100 * (chaining ? 1 - phaseK : Number(saving) * phaseK)) / 100;
    if (fill !== drawn.fill) this.fill.style.transform = `scaleX(${fill})`;
    drawn.phase = phase;
    drawn.fill = fill;
  }

  /** The note's markup is new each time, which is what starts its animation again. */
  private showNote(event: DriftEvent, nowMs: number): void {
    const { priority, style, text } = NOTES[event.kind];
    if (nowMs < this.noteUntil && priority < this.notePrio) return;
    this.notePrio = priority;
    this.noteUntil = nowMs + (priority >= NOTE_MS.majorFromPriority ? NOTE_MS.major : NOTE_MS.minor);
    setHtml(this.note, html`<span class="${style}">${text(event)}</span>`);
  }

  private endNote(): void {
    if (this.notePrio > 0) this.note.replaceChildren();
    this.notePrio = 0;
  }
}

/** The drift's lines of the summary. A line with nothing to tell is left out. */
export function paintDriftBest(best: number, spins = 0): void {
  paintResultLine('go-drift-spins', spins > 0 ? String(spins) : null);
  paintResultLine('go-drift-best', best > 0 ? tr('race.d2.pts', { n: points(best) }) : null);
}

function paintResultLine(id: string, value: string | null): void {
  const figure = elById(id);
  figure.parentElement?.classList.toggle('hidden', value === null);
  setText(figure, value ?? '');
}
