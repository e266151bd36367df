/** The stretches of land that the scenery is planted on: one for each fase, and a few more beyond both ends. */
import type { CarreiraMap3d, CarreiraMapNode } from '../CarreiraMap3d';
import { STEP_M } from '../roadCurve';

export interface MapSpot {
  /** The depth of its middle. */
  readonly z: number;
  /** The fase whose land it is, or the nearest one. */
  readonly nd: CarreiraMapNode;
  /** The index of its fase; below 0, or beyond the last fase, where there is none. */
  readonly i: number;
}

const BEYOND = 6;

/** No fase lies beyond the ends, so no police waits there. */
function withoutPolice(node: CarreiraMapNode): CarreiraMapNode {
  return { ...node, f: { ...node.f, policia: { modo: 'sem' } } };
}

export function spotList(map: CarreiraMap3d): readonly MapSpot[] {
  map.spots ??= listSpots(map);
  return map.spots;
}

function listSpots({ stages, nodes, o }: CarreiraMap3d): MapSpot[] {
  const count = stages.length;
  if (count === 0) return [];
  const spots: MapSpot[] = [];
  const first = withoutPolice(nodes[0]);
  const last = withoutPolice(nodes[count - 1]);
  for (let k = BEYOND; k > 0; k--) spots.push({ z: stages[0].p.z + STEP_M * k, nd: first, i: -k });
  stages.forEach(({ p }, i) => {
    spots.push({ z: p.z, nd: nodes[i], i });
  });
  for (let k = 1; k <= BEYOND; k++) {
    spots.push({ z: stages[count - 1].p.z - STEP_M * k, nd: last, i: count - 1 + k });
  }
  const { near } = o;
  return near ? spots.filter(({ i }) => i >= near.i0 && i <= near.i1) : spots;
}
