/** A fase of either road, as a screen reader says it. */
import { registerTexts, tr } from '@/shell/text/texts';
import { faseName } from '../careerNames';
import type { RoadNode } from './roadNodes';

registerTexts({
  'carreira.nodeLabel': 'Fase {n}: {name}. {st}',
  'carreira.locked': 'Bloqueada',
  'carreira.available': 'Disponível',
  'carreira.chap': 'Capítulo {n}',
  'carreira.soon': 'Em breve',
});

/**
 * One estrela or more takes precedence over the state, so a fase with e of 2 is read with its
 * count. Without any, 'cur' and 'open' alike read as available and just 'lock' reads as locked.
 */
export function nodeLabel({ fase, index, st, e }: RoadNode): string {
  const state = e > 0 ? tr('carreira.starsOf', { n: e }) : tr(st === 'lock' ? 'carreira.locked' : 'carreira.available');
  return tr('carreira.nodeLabel', { n: index + 1, name: faseName(fase), st: state });
}
