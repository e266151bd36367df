/** The career's road as the 3D map takes it. */
import type { CarreiraEstado } from '../../careerRecords';
import type { CarreiraMapChapter, CarreiraMapNode } from '../../map/CarreiraMap3d';
import { regionOf } from '../../rules/mapRegions';
import { chapterName } from '../careerNames';
import { type RoadNode, roadChapters, roadNodes } from './roadNodes';

/**
 * The map gets the region's id alone, worked out from the fase.
 */
const mapNode = ({ fase, st, e }: RoadNode): CarreiraMapNode => ({ f: fase, reg: regionOf(fase).id, st, estrelas: e });

export const mapNodes = (view: CarreiraEstado): CarreiraMapNode[] => roadNodes(view).map(mapNode);

export function mapChapters(view: CarreiraEstado): CarreiraMapChapter[] {
  return roadChapters(view).map(({ capitulo, nodes }) => {
    // A chapter without fases counts as one still to come, and MapOverlay marks it with a lock.
    // Its name is already in the player's language when the map gets it.
    return { id: capitulo.id, nome: chapterName(capitulo), futuro: nodes.length === 0, nodes: nodes.map(mapNode) };
  });
}
