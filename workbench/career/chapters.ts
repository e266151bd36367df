// The career's chapters as the map takes them, for a player who has won every fase before one.
import type { CarreiraMapChapter, CarreiraMapNode } from '@/career/map/CarreiraMap3d';
import { CARREIRA_CAPITULOS, CARREIRA_FASES } from '@/career/phases/careerPhases';
import { regionOf } from '@/career/rules/mapRegions';

export function careerChapters(current: number): CarreiraMapChapter[] {
  const nodes = CARREIRA_FASES.map((f, i): CarreiraMapNode => {
    const st = i < current ? 'done' : i === current ? 'cur' : 'lock';
    return { f, reg: regionOf(f).id, st, estrelas: i < current ? 1 + (i % 3) : 0 };
  });
  return CARREIRA_CAPITULOS.map(({ id, nome }) => ({ id, nome, nodes: nodes.filter(({ f }) => f.cap === id) }));
}
