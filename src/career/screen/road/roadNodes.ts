/** Where the player stands on the career's road, worked out from the server's state for both roads and for the card. */
import type { CarreiraEstado } from '../../careerRecords';
import type { CardNode, CareerSummary } from '../../careerState';
import type { NodeState } from '../../map/CarreiraMap3d';
import { CARREIRA_CAPITULOS, CARREIRA_FASES } from '../../phases/careerPhases';
import { CARREIRA_PROCURADO } from '../../rules/careerTables';
import type { CarreiraCapitulo, CarreiraFase } from '../../rules/phaseRecord';
import { faseLiberada } from '../../rules/phaseRules';
import { faseName } from '../careerNames';

/** How many fases before and after the current one the card shows. */
const CARD_WINDOW = { before: 3, after: 4 } as const;

export interface RoadNode {
  readonly fase: CarreiraFase;
  /** Its place in the career, from 0. */
  readonly index: number;
  /** Whether the fase is won, current, open or locked. */
  readonly st: NodeState;
  /** The estrelas won, 0 to 3. */
  readonly e: number;
}

/** A chapter without fases has been announced, and cannot be driven yet. */
export interface RoadChapter {
  readonly capitulo: CarreiraCapitulo;
  readonly nodes: readonly RoadNode[];
}

/** Of a guest. */
export const NO_CAREER: CarreiraEstado = {
  v: 0,
  fases: {},
  atual: CARREIRA_FASES[0].id,
  pecas: [],
  eq: {},
  procurado: { lv: 0, n: 0, por: CARREIRA_PROCURADO.porNivel },
  catalogo: [],
  repeteHoje: 0,
  repeteDia: 0,
  tent: null,
};

function stateOf({ fases, atual }: CarreiraEstado, fase: CarreiraFase): NodeState {
  if (fases[fase.id]?.e >= 1) return 'done';
  if (fase.id === atual) return 'cur';
  return faseLiberada(fase, fases) ? 'open' : 'lock';
}

export function roadNodes(view: CarreiraEstado): RoadNode[] {
  return CARREIRA_FASES.map((fase, index) => {
    return { fase, index, st: stateOf(view, fase), e: view.fases[fase.id]?.e ?? 0 };
  });
}

export function roadChapters(view: CarreiraEstado): RoadChapter[] {
  const nodes = roadNodes(view);
  return CARREIRA_CAPITULOS.map((capitulo) => {
    return { capitulo, nodes: nodes.filter(({ fase }) => fase.cap === capitulo.id) };
  });
}

/** From 0. */
export function currentIndex({ atual }: CarreiraEstado): number {
  return Math.max(0, nodeIndex(atual));
}

/** -1 for the escape race, which has no place on the road. */
export function nodeIndex(id: string): number {
  return CARREIRA_FASES.findIndex((fase) => fase.id === id);
}

export function estrelasWon({ fases }: CarreiraEstado): number {
  return Object.values(fases).reduce((sum, { e }) => sum + e, 0);
}

export function estrelasPossible(): number {
  const ofFase = ({ estrelas: [second, third] }: CarreiraFase) => (third.length > 0 ? 3 : second.length > 0 ? 2 : 1);
  return CARREIRA_FASES.reduce((sum, fase) => sum + ofFase(fase), 0);
}

export const cardNode = ({ index, st, e }: RoadNode): CardNode => ({ n: index + 1, st, e });

/** The fases that the card shows. */
export function cardWindow(view: CarreiraEstado): RoadNode[] {
  const current = currentIndex(view);
  return roadNodes(view).slice(Math.max(0, current - CARD_WINDOW.before), current + CARD_WINDOW.after + 1);
}

export function summaryOf(view: CarreiraEstado): CareerSummary {
  const current = currentIndex(view);
  return {
    id: view.atual,
    atual: current + 1,
    nome: faseName(CARREIRA_FASES[current]),
    estrelas: estrelasWon(view),
    total: estrelasPossible(),
    win: cardWindow(view).map(cardNode),
  };
}
