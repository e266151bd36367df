/** In a career fase the race's two readouts tell how far the line is, and how the fase's own task goes. */
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Hud } from '@/hud/Hud';
import { fmtDec1 } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { CarreiraFase, CarreiraObjetivo } from '../rules/phaseRecord';

registerTexts({
  'carreira.hud.escapePt': 'Ponto de fuga',
  'carreira.hud.finish': 'Chegada',
  'carreira.hud.pos': 'Posição',
  'carreira.posOf': '{pos}º de {n}',
  'carreira.hud.time': 'Tempo',
  'carreira.hud.nm': 'Raspões',
  'carreira.hud.nitro': 'Nitro',
  'carreira.hud.escapes': 'Fugas',
  'carreira.hud.fuga': 'Fuga',
  'carreira.hud.escape': 'Escape',
  'carreira.hud.goal': 'Objetivo',
  'carreira.hud.noCrash': 'Sem bater',
  'carreira.hud.record': 'Recorde',
  'carreira.hud.dist': 'Distância',
});

const REPAINT_S = 0.2;

/** How the run stands. */
export interface RunTally {
  position: number;
  clock: number;
  nearMisses: number;
  boostTime: number;
  escapes: number;
}

type Stat = readonly [label: string, value: string];

/** The objective in the player's words of the moment; null for one that says nothing on the way. */
function statOf(goal: CarreiraObjetivo, { rivais }: CarreiraFase, tally: RunTally): Stat | null {
  switch (goal.k) {
    case 'pos':
      return [tr('carreira.hud.pos'), tr('carreira.posOf', { pos: tally.position, n: rivais.length + 1 })];
    case 'tempo':
      return [tr('carreira.hud.time'), `${fmtDec1(Math.max(0, goal.max - tally.clock))} s`];
    case 'raspoes':
      return [tr('carreira.hud.nm'), `${tally.nearMisses}/${goal.min}`];
    case 'nitro':
      return [tr('carreira.hud.nitro'), `${fmtDec1(tally.boostTime)}/${goal.min} s`];
    case 'nitroMax':
      return [tr('carreira.hud.nitro'), `${fmtDec1(tally.boostTime)}/${goal.max} s`];
    case 'fugas':
      return [tr('carreira.hud.escapes'), `${tally.escapes}/${goal.min}`];
    case 'chegar':
      return null;
  }
}

const HEADLINES = new Set(['pos', 'tempo']);
/** Shown only where no other objective is. */
const MODEST = new Set(['nitroMax', 'fugas']);

function chipStat(fase: CarreiraFase, tally: RunTally): Stat {
  let shown: Stat | null = null;
  for (const goal of fase.vitoria) {
    if (shown && MODEST.has(goal.k)) continue;
    shown = statOf(goal, fase, tally) ?? shown;
    if (HEADLINES.has(goal.k)) break;
  }
  if (shown) return shown;
  if (fase.policia.modo === 'perseguicao') return [tr('carreira.hud.fuga'), tr('carreira.hud.escape')];
  return [tr('carreira.hud.goal'), tr('carreira.hud.noCrash')];
}

export class CareerChip {
  private fase: CarreiraFase | null = null;
  private wait = 0;
  private readonly distanceLabel = elById('hud-distance').previousElementSibling;
  /** What the right-hand readout showed before. */
  private record = '';

  constructor(private readonly hud: Hud) {}

  show(fase: CarreiraFase): void {
    const { best, bestLabel } = this.hud.readouts;
    if (!this.fase) this.record = best.textContent ?? '';
    this.fase = fase;
    this.wait = 0;
    const isPursuit = fase.policia.modo === 'perseguicao';
    if (this.distanceLabel)
      setText(this.distanceLabel, tr(isPursuit ? 'carreira.hud.escapePt' : 'carreira.hud.finish'));
    for (const element of [best, bestLabel]) element.classList.add('cr-stat');
  }

  hide(): void {
    if (!this.fase) return;
    this.fase = null;
    const { best, bestLabel } = this.hud.readouts;
    for (const element of [best, bestLabel]) element.classList.remove('cr-stat');
    setText(bestLabel, tr('carreira.hud.record'));
    setText(best, this.record);
    if (this.distanceLabel) setText(this.distanceLabel, tr('carreira.hud.dist'));
  }

  /** In every step of a running race; it writes to the page when something has changed. */
  update(dt: number, tally: RunTally): void {
    this.wait -= dt;
    if (!this.fase || this.wait > 0) return;
    this.wait = REPAINT_S;
    const { best, bestLabel } = this.hud.readouts;
    const [label, value] = chipStat(this.fase, tally);
    setText(bestLabel, label);
    setText(best, value);
  }
}
