/** Lays out one chunk of Halloween: lit pumpkins by the barrier, and graves, dead trees and mist further out. */
import { CHUNK_LENGTH, SIDES } from '@/track/routeModel';
import type { Band, Verge } from '../decorTools';
import type { Plot } from '../SeasonDecor';
import { FACE, type HalloweenPaint, type HalloweenShape } from './halloweenShapes';

type Patch = Verge<HalloweenPaint, HalloweenShape>;

/** How many stand on one side of a chunk, on average, and how far beyond the shoulder. */
const LAYOUT = {
  pumpkins: { usual: 1.6, low: 0.8, band: [1.9, 4.2] },
  sandPumpkins: { usual: 1.2, low: 0.6, band: [2.5, 8] },
  cityPumpkins: { usual: 1.4, low: 0.7, band: [2, 4] },
  trees: { usual: 1.3, low: 0.5, band: [10, 46] },
  graves: { usual: 1, low: 0.3, band: [5.5, 9.5] },
  mist: { usual: 0.9, low: 0.9, band: [5.5, 30] },
  giant: { band: [15, 21] },
} as const;
/** A string of lights that never ends would stop being noticed. */
const UNLIT_VARIANT = 3;
const SMOOTH_FROM_SCALE = 2;

/**
 * The draws come from a generator that HalloweenDecor seeds by key, so adding, removing or
 * reordering one alters whatever is laid out after it.
 */
function addPumpkin(patch: Patch, x: number, z: number, side: number, scale: number): void {
  const towardRoad = -side * patch.draw(0.35, 0.25);
  const forward = FACE.forwardM * scale;
  const shape = scale > SMOOTH_FROM_SCALE ? 'pumpkinBig' : 'pumpkin';
  // The face is a separate piece, pushed out from the centre along its own yaw. So it looks toward
  // the road although the pumpkin beneath is turned at random.
  const faceAt = [x + forward * Math.sin(towardRoad), FACE.y * scale, z + forward * Math.cos(towardRoad)] as const;
  patch.place('pumpkin', shape, [x, 0, z], { yaw: patch.draw(0, 6), scale });
  patch.place('stem', 'stem', [x, 0, z], { scale });
  patch.place('face', 'face', faceAt, { yaw: towardRoad, scale });
}

function addCluster(patch: Patch, side: number, band: Band): void {
  const z = patch.zPick();
  const x = patch.xPick(side, band);
  const count = 1 + patch.pick(patch.low ? 2 : 3);
  for (let k = 0; k < count; k++) {
    // The row is centred on the cluster: three pumpkins stand at -0.75, 0 and 0.75 times the side.
    // It runs aslant, since x shifts by 0.4 of that, or 0.3 m at either end.
    const along = (k - (count - 1) / 2) * 0.75 * side;
    addPumpkin(patch, x + 0.4 * along, z + along + patch.jitter(0.9), side, patch.draw(0.75, 0.5));
  }
  patch.place('glowO', 'sheet', [x, 0.02, z], { scale: 3.2 });
  // The sheets lie at different heights, 0.02 and 0.025 here and 0.03 under a giant, because
  // overlapping ones at equal height would flicker. On low about half the clusters do without the
  // second.
  if (!patch.low || patch.random() < 0.5)
    patch.place('glowP', 'sheet', [x + 2.5 * side, 0.025, z - 1.5], { scale: 6.5 });
}

function addClusters(patch: Patch, side: number, layout: { usual: number; low: number; band: Band }): void {
  patch.scatter(layout, () => addCluster(patch, side, layout.band));
}

function addTree(patch: Patch, side: number): void {
  const shape = patch.random() < 0.5 ? 'tree' : 'tree2';
  const at = [patch.xPick(side, LAYOUT.trees.band), 0, -patch.draw(0, CHUNK_LENGTH)] as const;
  patch.place('tree', shape, at, { yaw: patch.draw(0, 6), scale: patch.draw(0.8, 0.6) });
}

function addGrave(patch: Patch, side: number): void {
  const z = -patch.draw(2, 44);
  const x = patch.xPick(side, LAYOUT.graves.band);
  patch.place('grave', 'grave', [x, 0, z], { yaw: patch.jitter(0.5), scale: patch.draw(0.9, 0.3) });
}

/** However it is turned, its near edge stays inside the band: mist never lies on the road. */
function addMist(patch: Patch, side: number): void {
  if (patch.low) return;
  const [from, to] = LAYOUT.mist.band;
  const [length, width, yaw] = [patch.draw(12, 10), patch.draw(7, 5), patch.jitter(0.4)];
  // This is half of the room the turned sheet takes up across the road. A length of 16, a width of
  // 8 and a yaw of 0.2 give about 8.6, so its centre stays at least 5.5 + 8.6 = 14.1 m out.
  const reach = (length * Math.cos(yaw) + width * Math.abs(Math.sin(yaw))) / 2;
  // The maximum keeps the band from running backwards if the reach should exceed it.
  const x = patch.xPick(side, [from + reach, Math.max(to, from + reach)]);
  const at = [x, patch.draw(0.35, 0.5), -patch.draw(0, CHUNK_LENGTH)] as const;
  patch.place('mist', 'sheet', at, { yaw, scale: [length, 1, width] });
}

function addGiant(patch: Patch): void {
  const side = patch.random() < 0.5 ? -1 : 1;
  const x = patch.xPick(side, LAYOUT.giant.band);
  const z = -patch.draw(6, 36);
  // A giant goes through addPumpkin like the small ones, where its scale selects the smoother
  // shape and carries stem and face along.
  addPumpkin(patch, x, z, side, patch.draw(4.2, 1.2));
  patch.place('glowO', 'sheet', [x, 0.03, z], { scale: 12 });
}

function dressField(patch: Patch, side: number, { type, variant }: Plot): void {
  addClusters(patch, side, LAYOUT.pumpkins);
  // The lights depend on the variant alone, so both sides of a field are lit or dark together.
  if (!patch.low && variant !== UNLIT_VARIANT) patch.lightString(side, 'bulb', ['bulbO', 'bulbP']);
  patch.scatter(LAYOUT.trees, () => addTree(patch, side));
  if (type !== 'beach') patch.scatter(LAYOUT.graves, () => addGrave(patch, side));
  patch.scatter(LAYOUT.mist, () => addMist(patch, side));
}

/**
 * The road type decides everything: a city gets pumpkins only, a beach a full field on side 1 and
 * just pumpkins on the sand at side -1, and any other road a field on both sides.
 */
export function dressForHalloween(patch: Patch, plot: Plot): void {
  if (plot.type === 'city') {
    for (const side of SIDES) addClusters(patch, side, LAYOUT.cityPumpkins);
  } else if (plot.type === 'beach') {
    dressField(patch, 1, plot);
    addClusters(patch, -1, LAYOUT.sandPumpkins);
  } else {
    for (const side of SIDES) dressField(patch, side, plot);
    // The giant comes last, so its draws leave the rest of the patch as it is without one.
    if (plot.big) addGiant(patch);
  }
}
