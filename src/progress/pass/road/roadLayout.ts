/**
 * Places the scene behind the page, cell by cell. Levels run to the right over a road seen from its side, or, on an
 * upright phone, down the screen over a road seen along its length.
 */
import { MathUtils, type Object3D, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CarPath } from './RoadCar';
import type { RoadCell, RoadCol } from './roadColumns';
import { ALONG_Z, LYING_FLAT, type RoadLayers } from './roadLayers';
import type { Box, RoadView } from './roadView';

/** What of the road a layout moves. */
export interface RoadStage {
  view: RoadView;
  layers: RoadLayers;
  /**
   * Must not be empty: the first column stands for all when the view is aimed.
   */
  cols: readonly RoadCol[];
  wall: Object3D;
  moon: Object3D;
  /** How far the track is scrolled. */
  scroll: { left: number; top: number };
}

/** The size of a sign's face in the model, and where its floodlights hang. */
const FACE = { width: 3.8, height: 4.4, lampX: 0.27, lampY: 2.62 } as const;
/**
 * Half the distance between the two lit edges, measured on z when lying and on x when upright.
 */
const EDGE_Z = 3.2;
const LOWEST_FOOT = 0.05;

/**
 * Sizes are in world units, except those named `px` or ending in `Px`, which are screen pixels,
 * and `moon.x`, a share of the canvas width. The moon's `leastY` and `loneY` are pixels too.
 */
const LYING = {
  lens: { fov: 22, near: 0.5, far: 400, pitch: 13 },
  unitsPerLevel: 4,
  loneGapPx: 18,
  billboard: { z: [-16, -4.9], belowCellPx: 14, behind: 0.02, foot: 2.36, haloAhead: 0.7, halo: 3.4 },
  panel: { z: 7.7, haloUp: 0.15, haloAhead: 0.2, haloWidth: 1.2, haloHeight: 1.6 },
  wall: { z: 7.2, aboveCellPx: 5, height: [0.25, 3] },
  moon: { x: 0.86, leastY: 14, loneY: 15, z: -70, px: 11, leastScale: 0.5 },
  marker: { z: -3.95, belowNodePx: 2 },
  edgeGap: 1.1,
  pool: { z: -0.4, y: 0.015, longer: 1.6, across: 6.6 },
  car: { y: 0.5, z: 2, comesFrom: 8 },
} as const;

const UPRIGHT = {
  lens: { fov: 18, near: 1, far: 600, pitch: 42 },
  nodeUnits: 8.2,
  haloSize: 3.2,
  panelHalo: { up: 2.35, width: 1.2, height: 1.4 },
  edgeGap: 1.6,
  pool: { y: 0.015, longer: 2, across: 7.6 },
  car: { below: 0.1, comesFrom: 20 },
} as const;

const HIDDEN = 0;
/**
 * Scratch vectors shared by all the functions below. A layer composes its matrix at once in `add`,
 * so `at` can be reused straight away, but `a` and `b` hold only until the next conversion that
 * writes to them.
 */
const a = new Vector3();
const b = new Vector3();
const at = new Vector3();
const anchor = new Vector3();

const middleX = ({ left, right }: Box) => (left + right) / 2;
const middleY = ({ top, bottom }: Box) => (top + bottom) / 2;

/**
 * Only rewinds the slots. What is drawn changes when the layers are committed, which no layout
 * does itself.
 */
function clearLayers(layers: RoadLayers): void {
  for (const layer of Object.values(layers)) layer.clear();
}

/** Finds the columns in view, with one more at either end; the others have no places. */
function showColumns({ view, cols }: RoadStage, isInView: (col: RoadCol) => boolean): void {
  for (const col of cols) {
    const box = view.boxOf(col.el);
    col.cx = middleX(box);
    col.cy = middleY(box);
    col.shown = isInView(col);
    // Slots are handed out afresh in each layout, so an old number could point to another level's
    // light. `RoadLayer.paint` ignores −1.
    col.post = col.edge = col.pool = -1;
    for (const cell of [col.cells.premium, col.cells.free]) cell.sign = cell.halo = -1;
  }
}

/**
 * A missing cell also has the light "none", so cells that pass this have an element.
 */
const hasSign = ({ light }: RoadCell) => light !== 'none';

/** Where the car comes from and goes to: from the level before the current one. */
function carPath(cols: readonly RoadCol[], placeOf: (col: RoadCol) => number, comesFrom: number): CarPath {
  // With no current level `findIndex` gives −1, which becomes the first column.
  const current = Math.max(
    0,
    cols.findIndex(({ now }) => now),
  );
  const to = placeOf(cols[current]);
  // With the current level at 12 and the one before at 8, the car drives from 8 to 12. A lying
  // first level at 2 has none before it, so the car comes from 2 − 8 = −6.
  return { from: current > 0 ? placeOf(cols[current - 1]) : to - comesFrom, to };
}

// Lying

export function layoutLying(stage: RoadStage): CarPath {
  const { view, layers, cols } = stage;
  const [first, second] = cols;
  const firstBox = view.boxOf(first.el);
  // The distance between two left edges already includes the gap; a lone column has to add it to
  // its own width.
  const pitch = second ? view.boxOf(second.el).left - firstBox.left : firstBox.right - firstBox.left + LYING.loneGapPx;
  // Every conversion from pixels to places below depends on this aim, so it comes first.
  aimAcross(stage, pitch);
  const billboardZ = placeBackground(stage);

  // With a pitch of 100 and a canvas 800 wide, centres from −100 to 900 count as in view.
  showColumns(stage, ({ cx }) => cx > -pitch && cx < view.W + pitch);
  clearLayers(layers);
  for (const col of cols) {
    if (!col.shown) continue;
    if (hasSign(col.cells.premium)) placeBillboard(stage, col.cells.premium, billboardZ);
    if (hasSign(col.cells.free)) placePanel(stage, col.cells.free);
    placeMarker(stage, col);
    placeRoadLights(stage, col, pitch);
  }
  const { y, z, comesFrom } = LYING.car;
  // `showColumns` sets `cx` on hidden columns too, so the path is right even when the current
  // level is scrolled away.
  return carPath(cols, ({ cx }) => view.xUnder(cx, y, z), comesFrom);
}

/** The road's centre line runs half-way between the level's number and the free cells. */
function aimAcross({ view, cols, scroll }: RoadStage, pitch: number): void {
  const { node } = cols[0];
  const numberEnd = view.boxOf(node).bottom;
  const rowEnd = node.parentElement ? view.boxOf(node.parentElement).bottom : numberEnd;
  // Pixels per unit: a pitch of 120 gives 30.
  view.k0 = pitch / LYING.unitsPerLevel;
  view.aim({
    ...LYING.lens,
    focus: { x: (scroll.left + view.W / 2) / view.k0, z: 0 },
    at: { x: view.W / 2, y: (numberEnd + rowEnd) / 2 },
  });
}

/** Answers how far back the billboards stand. */
function placeBackground({ view, cols, wall, moon }: RoadStage): number {
  const { W } = view;
  const { premium, free } = cols[0].cells;
  const premiumBox = premium.el && view.boxOf(premium.el);
  if (free.el) {
    const { z, aboveCellPx, height } = LYING.wall;
    const top = view.onDepth(W / 2, view.boxOf(free.el).top - aboveCellPx, z, a).y;
    // The wall's top follows a line just above the free cell, within limits; without a free cell
    // the wall keeps its last height.
    wall.scale.y = clamp(top, height[0], height[1]);
  }
  const { x, leastY, loneY, z, px, leastScale } = LYING.moon;
  // Half-way between the canvas top and the premium cell, but at least 14 pixels down: a cell at
  // 60 gives 30, one at 20 gives 14. This writes the position that the next line measures the
  // scale at.
  view.onDepth(x * W, Math.max(leastY, premiumBox ? premiumBox.top / 2 : loneY), z, moon.position);
  moon.scale.setScalar(Math.max(leastScale, px / view.scaleAt(moon.position.x, moon.position.y, z)));

  const { z: depths, belowCellPx } = LYING.billboard;
  if (!premiumBox) return depths[1];
  // The billboards stand where the ground shows just below the premium cell. A depth of −20 is
  // held to −16, and −2 to −4.9.
  return clamp(view.onGround(W / 2, premiumBox.bottom + belowCellPx, a).z, depths[0], depths[1]);
}

/** The cell's corners at a depth: the upper left one in `a`, the lower right one in `b`. */
function cornersAt(view: RoadView, cell: Element, z: number): void {
  const { left, top, right, bottom } = view.boxOf(cell);
  view.onDepth(left, top, z, a);
  view.onDepth(right, bottom, z, b);
}

function placeBillboard({ view, layers }: RoadStage, cell: RoadCell, z: number): void {
  const { behind, foot, haloAhead, halo } = LYING.billboard;
  if (!cell.el) return;
  cornersAt(view, cell.el, z);
  // Stretches the model's face to the cell: 5.7 units wide gives 5.7 / 3.8 = 1.5.
  const [sx, sy] = [(b.x - a.x) / FACE.width, (a.y - b.y) / FACE.height];
  cell.at.set((a.x + b.x) / 2, (a.y + b.y) / 2, z - behind);
  layers.outFrame.add(cell.at, sx, sy);
  // Only the light's slot is kept, as the frame has no colour of its own to change.
  cell.sign = layers.outLight.add(cell.at, sx, sy);
  const footY = cell.at.y - foot * sy;
  // The legs are scaled to the height of the sign's foot. At or below 0.05 that becomes 0, and the
  // `&&`s bring all three scales to 0, so nothing is drawn.
  const legs = footY > LOWEST_FOOT ? footY : HIDDEN;
  layers.outLegs.add(at.copy(cell.at).setY(footY), legs && sx, legs, legs && 1);

  const [lampX, lampY] = [FACE.width * FACE.lampX * sx, cell.at.y + FACE.lampY * sy];
  // Two halos, one per floodlight, but only the left one's slot is kept; the right one takes the
  // next slot if there is room. With a panel's single halo that makes three per level, as the
  // layer's size allows for.
  cell.halo = layers.halo.add(at.set(cell.at.x - lampX, lampY, z + haloAhead), halo, halo);
  layers.halo.add(at.setX(cell.at.x + lampX), halo, halo);
}

function placePanel({ view, layers }: RoadStage, cell: RoadCell): void {
  const { z, haloUp, haloAhead, haloWidth, haloHeight } = LYING.panel;
  if (!cell.el) return;
  cornersAt(view, cell.el, z);
  const width = b.x - a.x;
  const [sx, sy] = [width / FACE.width, (a.y - b.y) / FACE.height];
  cell.at.set((a.x + b.x) / 2, (a.y + b.y) / 2, z);
  layers.panFrame.add(cell.at, sx, sy);
  cell.sign = layers.panLight.add(cell.at, sx, sy);
  cell.halo = layers.halo.add(at.set(cell.at.x, a.y + haloUp, z + haloAhead), width * haloWidth, haloHeight);
}

/** The post ends at the number, which is its head. */
function placeMarker({ view, layers }: RoadStage, col: RoadCol): void {
  const { z, belowNodePx } = LYING.marker;
  const box = view.boxOf(col.node);
  view.onDepth(middleX(box), box.bottom - belowNodePx, z, a);
  const height = a.y > LOWEST_FOOT ? a.y : HIDDEN;
  // Gives 0 for a hidden post and 1 for any other, so no flat disc is left on the ground.
  const width = height && 1;
  at.set(a.x, 0, z);
  layers.marco.add(at, width, height, width);
  // The eye keeps its full height on posts of 1 or more and is squashed on shorter ones: a post of
  // 0.4 gives it 0.4.
  col.post = layers.marcoEye.add(at, width, Math.min(1, height), width);
}

function placeRoadLights({ view, layers }: RoadStage, col: RoadCol, pitch: number): void {
  for (const z of [-EDGE_Z, EDGE_Z]) {
    // A level covers fewer units nearer the camera, so each edge is measured at its own depth. At
    // 30 pixels per unit, a pitch of 120 gives 4 − 1.1 = 2.9; the gap separates neighbouring
    // levels.
    const length = pitch / view.scaleAt(view.camera.position.x, 0, z) - LYING.edgeGap;
    const slot = layers.edge.add(at.set(view.xUnder(col.cx, 0, z), 0.02, z), Math.max(0.5, length), 1);
    // The far edge is the one remembered.
    if (z < 0) col.edge = slot;
  }
  const { z, y, longer, across: width } = LYING.pool;
  at.set(view.xUnder(col.cx, 0, 0), y, z);
  // The pool is 4 + 1.6 = 5.6 long, so it overlaps its neighbours and the light has no breaks.
  col.pool = layers.pool.add(at, LYING.unitsPerLevel + longer, width, 1, LYING_FLAT);
}

// Upright

export function layoutUpright(stage: RoadStage): CarPath {
  const { view, layers, cols, scroll } = stage;
  const [first, second] = cols;
  // The pitch is taken from two columns, so this layout needs at least that many.
  const pitch = view.boxOf(second.el).top - view.boxOf(first.el).top;
  const roadBox = view.boxOf(first.node.parentElement ?? first.node);
  const roadX = middleX(roadBox);
  view.k0 = (roadBox.right - roadBox.left) / UPRIGHT.nodeUnits;
  // Seen from 42° above, a length along z shrinks on screen to sin 42°, about 0.67. At 40 pixels
  // per unit, one unit along the road covers some 27 pixels, and the scroll is divided by that.
  const flattened = Math.sin(MathUtils.degToRad(UPRIGHT.lens.pitch));
  const focus = { x: 0, z: (scroll.top + view.H / 2) / (view.k0 * flattened) };
  view.aim({ ...UPRIGHT.lens, focus, at: { x: roadX, y: view.H / 2 } });

  showColumns(stage, ({ cy }) => cy > -pitch && cy < view.H + pitch);
  clearLayers(layers);
  for (const col of cols) {
    if (!col.shown) continue;
    const { premium, free } = col.cells;
    if (hasSign(premium)) placeFacingBillboard(stage, premium);
    if (hasSign(free)) placeFacingPanel(stage, free);
    placeStretch(stage, col, roadX, pitch);
  }
  const { below, comesFrom } = UPRIGHT.car;
  // The car waits a tenth of a pitch below the level's centre.
  return carPath(cols, ({ cy }) => view.onGround(roadX, cy + below * pitch, a).z, comesFrom);
}

/** Stands on the ground under the cell's lower edge and faces the camera. Answers its size. */
function fitToCell(view: RoadView, cell: RoadCell): { width: number; height: number } {
  if (!cell.el) return { width: 0, height: 0 };
  const box = view.boxOf(cell.el);
  view.onGround(middleX(box), box.bottom, anchor);
  view.onFacing(box.left, box.top, anchor, a);
  view.onFacing(box.right, box.bottom, anchor, b);
  cell.at.lerpVectors(a, b, 0.5);
  b.sub(a);
  // The diagonal from the upper left to the lower right corner is split along the camera's axes.
  // It runs downwards, hence the minus for the height.
  return { width: b.dot(view.right), height: -b.dot(view.up) };
}

function placeFacingBillboard({ view, layers }: RoadStage, cell: RoadCell): void {
  const { width, height } = fitToCell(view, cell);
  const [sx, sy] = [width / FACE.width, height / FACE.height];
  const turn = view.camera.quaternion;
  layers.outFrame.add(cell.at, sx, sy, 1, turn);
  cell.sign = layers.outLight.add(cell.at, sx, sy, 1, turn);
  const size = UPRIGHT.haloSize * sx;
  at.copy(cell.at).addScaledVector(view.up, FACE.lampY * sy);
  at.addScaledVector(view.right, -FACE.lampX * width);
  cell.halo = layers.halo.add(at, size, size, 1, turn);
  // `at` is already at the left lamp, so twice the offset reaches the right one: for a width of
  // 3.8, −1.026 and then +2.052.
  layers.halo.add(at.addScaledVector(view.right, 2 * FACE.lampX * width), size, size, 1, turn);
}

function placeFacingPanel({ view, layers }: RoadStage, cell: RoadCell): void {
  const { width, height } = fitToCell(view, cell);
  const [sx, sy] = [width / FACE.width, height / FACE.height];
  const turn = view.camera.quaternion;
  layers.panFrame.add(cell.at, sx, sy, 1, turn);
  cell.sign = layers.panLight.add(cell.at, sx, sy, 1, turn);
  const { up, width: haloWidth, height: haloHeight } = UPRIGHT.panelHalo;
  at.copy(cell.at).addScaledVector(view.up, up * sy);
  cell.halo = layers.halo.add(at, width * haloWidth, haloHeight * sy, 1, turn);
}

function placeStretch({ view, layers }: RoadStage, col: RoadCol, roadX: number, pitch: number): void {
  // Measured half-way to the neighbours on either side, so that stretches meet although
  // perspective makes equal pixels cover unequal ground.
  const from = view.onGround(roadX, col.cy - pitch / 2, a).z;
  const to = view.onGround(roadX, col.cy + pitch / 2, b).z;
  const [middle, length] = [(from + to) / 2, to - from];
  for (const x of [-EDGE_Z, EDGE_Z]) {
    // The edge's box is long in x, and the turn lays that length along z. The gap is taken off,
    // but at least 0.5 remains.
    const slot = layers.edge.add(at.set(x, 0.02, middle), Math.max(0.5, length - UPRIGHT.edgeGap), 1, 1, ALONG_Z);
    if (x < 0) col.edge = slot;
  }
  const { y, longer, across: width } = UPRIGHT.pool;
  // Once flat, the plane's second size runs along z, so the order is across and then along, the
  // reverse of the lying road.
  col.pool = layers.pool.add(at.set(0, y, middle), width, length + longer, 1, LYING_FLAT);
}
