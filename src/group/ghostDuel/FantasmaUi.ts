/** The ghost's duel over the race: the card with its challenge and its outcome, and the bar with both on their way. */
import { elById, onClick, pageRoot, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { DUEL, type DuelPhase, type DuelResult, type DuelView } from './duelView';
import type { FantasmaDuel } from './FantasmaDuel';
import markup from './fantasma.lazy.html?raw';
import './fantasma.lazy.css';

registerTexts({
  'evento.fm.refuse': 'RECUSAR',
  'evento.fm.accept': 'ACEITAR',
  'evento.fm.ask': 'Aceita o desafio?',
  'evento.fm.ready': 'Prepare-se',
  'evento.fm.go': 'VAI',
  'evento.fm.win': 'Você venceu',
  'evento.fm.lose': 'Ele sumiu na neblina',
  'evento.fm.tag': 'A tag ??? é sua para sempre.',
  'evento.fm.next': 'Talvez na próxima noite.',
  'evento.fm.demoWin': 'Demonstração: sem a tag de verdade.',
  'evento.fm.demo': 'Demonstração.',
});

/** Of the card's ring, as its markup draws it. */
const RING_RADIUS = 34;
const CIRCUMFERENCE = 2 * Math.PI * RING_RADIUS;
const UNKNOWN = '???';
/** So many steps along the bar and in the ring are worth a write. */
const STEPS = { offerMs: 100, way: 400 } as const;

function lineOf({ result, granted, demo }: DuelResult): string {
  if (result === 'lose') return tr(demo ? 'evento.fm.demo' : 'evento.fm.next');
  if (demo) return tr('evento.fm.demoWin');
  return granted ? tr('evento.fm.tag') : '';
}

class FantasmaUi {
  /** The one that was shown last: the player's taps are for it. */
  private duel: FantasmaDuel | null = null;
  private readonly root = mountMarkup(markup, pageRoot());
  private readonly card = elById('fm-card');
  private readonly arc = elById<SVGCircleElement>('fm-arc');
  private readonly num = elById('fm-num');
  private readonly title = elById('fm-title');
  private readonly sub = elById('fm-sub');
  private readonly dotYou = elById('fm-you');
  private readonly dotGhost = elById('fm-ghost');
  private shownPhase: DuelPhase = 'idle';
  /** The steps at which the view was last written. */
  private lastN = Number.NaN;
  private lastGhost = Number.NaN;
  private lastProgress = -1;

  constructor() {
    this.arc.style.strokeDasharray = String(CIRCUMFERENCE);
    this.setProgress(0);
    onClick('fm-accept', () => this.duel?.accept());
    onClick('fm-refuse', () => this.duel?.refuse());
    this.card.addEventListener('click', () => {
      if (this.shownPhase === 'result') this.duel?.dismiss();
    });
    // A finger on the card must not steer.
    this.card.addEventListener('pointerdown', (event) => event.stopPropagation());
  }

  /** Called every frame of a duel. */
  render(duel: FantasmaDuel, view: DuelView): void {
    this.duel = duel;
    if (view.phase !== this.shownPhase) this.enter(view);
    if (view.result) this.showResult(view.result);
    const n = Math.round(
      view.phase === 'approach' ? view.n / STEPS.offerMs : view.phase === 'race' ? view.n * STEPS.way : view.n,
    );
    const ghost = Math.round(view.ghost * STEPS.way);
    if (n === this.lastN && ghost === this.lastGhost) return;
    this.lastN = n;
    this.lastGhost = ghost;
    if (view.phase === 'approach') this.setProgress(1 - view.n / DUEL.offerMs);
    else if (view.phase === 'countdown') setText(this.num, view.n > 0 ? String(view.n) : tr('evento.fm.go'));
    else if (view.phase === 'race') {
      place(this.dotYou, view.n);
      place(this.dotGhost, view.ghost);
    }
  }

  private enter({ phase }: DuelView): void {
    this.shownPhase = phase;
    this.lastN = this.lastGhost = Number.NaN;
    const hasCard = phase === 'approach' || phase === 'countdown' || phase === 'result';
    setShown(this.card, hasCard);
    // They would ask for the same place.
    if (hasCard) setShown(elById('tip'), false);
    setShown(elById('fm-bar'), phase === 'race');
    setShown(elById('fm-acts'), phase === 'approach');
    setShown(this.num, phase !== 'result');
    for (const id of ['fm-won', 'fm-lost']) setShown(elById(id), false);
    this.root.classList.remove('is-win', 'is-lose');
    if (phase === 'approach') {
      this.write('evento.fm.ask');
      setText(this.num, UNKNOWN);
      setText(elById('fm-yes'), tr('evento.fm.accept'));
      setText(elById('fm-no'), tr('evento.fm.refuse'));
    } else if (phase === 'countdown') {
      this.write('evento.fm.ready');
      this.setProgress(1);
    }
  }

  private showResult(result: DuelResult): void {
    const won = result.result === 'win';
    this.root.classList.add(won ? 'is-win' : 'is-lose');
    setShown(elById(won ? 'fm-won' : 'fm-lost'), true);
    this.setProgress(won ? 1 : 0);
    this.write(won ? 'evento.fm.win' : 'evento.fm.lose', lineOf(result));
  }

  private write(title: TextKey, line = ''): void {
    setText(this.title, tr(title));
    setText(this.sub, line);
    setShown(this.sub, line !== '');
  }

  private setProgress(share: number): void {
    const offset = Math.round(2 * CIRCUMFERENCE * (1 - clamp(share, 0, 1))) / 2;
    if (offset === this.lastProgress) return;
    this.lastProgress = offset;
    this.arc.style.strokeDashoffset = String(offset);
  }
}

/** One serves all duels of the page, since only one of them runs at a time. */
export const duelOverlay = once(() => new FantasmaUi());

function place(dot: HTMLElement, share: number): void {
  dot.style.transform = `translateX(${(100 * clamp(share, 0, 1)).toFixed(2)}%)`;
}
