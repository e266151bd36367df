/** In a career fase the race's two readouts tell how far the line is, and how the fase's own task goes. */
import { elById } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Hud } from '@/hud/Hud';
import { fmtDec1 } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { CarreiraFase, CarreiraObjetivo } from '../rules/phaseRecord';
import { nitroText, placeText } from '../screen/careerNames';

registerTexts({
  'carreira.hud.escapePt': 'Ponto de fuga',
  'carreira.hud.finish': 'Chegada',
  'carreira.hud.pos': 'Posição',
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

type Goal = Exclude<CarreiraObjetivo, { k: 'chegar' }>;

/** The objective in the player's words of the moment. */
function statOf(goal: Goal, fase: CarreiraFase, tally: RunTally): Stat {
  switch (goal.k) {
    case 'pos':
      return [tr('carreira.hud.pos'), placeText(fase, tally.position)];
    case 'tempo':
      return [tr('carreira.hud.time'), `${fmtDec1(Math.max(0, goal.max - tally.clock))} s`];
    case 'raspoes':
      return [tr('carreira.hud.nm'), `${tally.nearMisses}/${goal.min}`];
    case 'nitro':
      return [tr('carreira.hud.nitro'), `${nitroText(fase, tally.boostTime)}/${goal.min} s`];
    case 'nitroMax':
      return [tr('carreira.hud.nitro'), `${nitroText(fase, tally.boostTime)}/${goal.max} s`];
    case 'fugas':
      return [tr('carreira.hud.escapes'), `${tally.escapes}/${goal.min}`];
  }
}

const COUNTS = { raspoes: 'nearMisses', nitro: 'boostTime', fugas: 'escapes' } as const;

/** What can be done on the way is shown until it is done, and then what is decided at the line: the place or the time. */
function chipStat(fase: CarreiraFase, tally: RunTally): Stat {
  const { vitoria } = fase;
  const goal =
    vitoria.find((goal) => 'min' in goal && tally[COUNTS[goal.k]] < goal.min) ??
    vitoria.find(({ k }) => k === 'pos' || k === 'tempo') ??
    vitoria.find(({ k }) => k !== 'chegar');
  if (goal && goal.k !== 'chegar') return statOf(goal, fase, tally);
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
