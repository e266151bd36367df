/** Lays out one chunk of Children's Day: pinwheels by the barrier, and balloons, bunting and toy blocks behind them. */
import { lerp } from '@/base/maths';
import { SIDES } from '@/track/routeModel';
import type { Band, Verge } from '../decorTools';
import type { Plot } from '../SeasonDecor';
import type { ToyPaint, ToyShape } from './toyShapes';

type Yard = Verge<ToyPaint, ToyShape>;
type Toy = (yard: Yard, side: number, band: Band) => void;

const COLOURS = ['cY', 'cP', 'cB', 'cG', 'cO'] as const;
const BULBS = ['bY', 'bP', 'bB', 'bG'] as const;

/** How many stand on one side of a chunk, on average, and how far beyond the shoulder. */
const LAYOUT = {
  pinwheels: { add: addPinwheels, usual: 1.2, low: 0.6, band: [1.9, 4.2] },
  balloons: { add: addBalloons, usual: 1, low: 0.5, band: [6.2, 10] },
  towers: { add: addTower, usual: 0.9, low: 0.3, band: [7, 18] },
  sandPinwheels: { add: addPinwheels, usual: 1, low: 0.5, band: [2.5, 7] },
  sandBlocks: { add: addBlocks, usual: 0.8, low: 0.3, band: [2.5, 7] },
  cityPinwheels: { add: addPinwheels, usual: 1.1, low: 0.6, band: [2, 3.6] },
  cityBlocks: { add: addBlocks, usual: 0.7, low: 0.3, band: [2.2, 3.8] },
} as const satisfies Record<string, { add: Toy; usual: number; low: number; band: Band }>;
/**
 * A pole is one unit high before scaling, so its top is at 3.2 and the cord hangs just below it.
 * In the middle the cord sags to 3.15 - 0.55 = 2.6.
 */
const BUNTING = { band: [6, 8], poleScale: [1.2, 3.2, 1.2], cordY: 3.15, sagM: 0.55, everyM: 0.6, fewest: 6 } as const;
/**
 * Of the field variants 0 to 3, this one has neither bulbs along the barrier nor bunting.
 */
const UNLIT_VARIANT = 3;

/**
 * Each call uses up one number of the yard's dice, so adding or moving a call changes all that is
 * laid out after it.
 */
const anyColour = (yard: Yard): ToyPaint => COLOURS[yard.pick(COLOURS.length)];

/**
 * Sets a short row of pinwheels, each next one 0.45 m further from the road and about 0.7 m
 * further along. All of them are still: `spin` is just the angle at which the blades are merged.
 */
function addPinwheels(yard: Yard, side: number, band: Band): void {
  const firstZ = yard.zPick();
  const firstX = yard.xPick(side, band);
  const count = 1 + yard.pick(yard.low ? 2 : 3);
  for (let k = 0; k < count; k++) {
    const x = firstX + 0.45 * k * side;
    const z = firstZ - 0.7 * k + yard.jitter(0.3);
    const height = yard.draw(0.62, 0.08);
    const spin = yard.draw(0, Math.PI);
    // The pole shape is one unit high with its foot at 0, so the y scale is its height in metres,
    // and the hub can sit at `height`.
    yard.place('pole', 'pole', [x, 0, z], { scale: [0.5, height, 0.5] });
    for (let blade = 0; blade < 4; blade++) {
      // The blades stand 3 cm in front of the pole's axis, so that the thinned pole does not cut
      // through them. The hub goes a little further forward, over the point where they meet.
      yard.place(anyColour(yard), 'blade', [x, height + 0.02, z + 0.03], { roll: spin + (blade * Math.PI) / 2 });
    }
    yard.place('bY', 'hub', [x, height + 0.02, z + 0.05]);
  }
  // The patch lies 2 cm above the ground, so that the two surfaces do not flicker through each
  // other.
  yard.place(yard.random() < 0.5 ? 'glowP' : 'glowB', 'glow', [firstX + 0.4 * side, 0.02, firstZ - 0.6], {
    scale: 2.6,
  });
}

function addBlock(yard: Yard, x: number, z: number, scale: number): void {
  yard.place(anyColour(yard), 'block', [x, 0, z], { yaw: yard.draw(0, 1.5), scale });
}

function addBlocks(yard: Yard, side: number, band: Band): void {
  const z = yard.zPick(2);
  const x = yard.xPick(side, band);
  const size = yard.draw(0.45, 0.15);
  addBlock(yard, x, z, size);
  // The second block is smaller and lies on the far side of the first, away from the road.
  if (yard.random() < 0.6) addBlock(yard, x + 0.55 * side, z - 0.4, 0.8 * size);
}

function addTower(yard: Yard, side: number, band: Band): void {
  const z = yard.zPick(2);
  const x = yard.xPick(side, band);
  const floors = 1 + yard.pick(3);
  // `y` is the top of the stack so far. Three floors have scales 1, 0.82 and 0.64, so they start
  // at 0, 1 and 1.82. This works because a block is one unit high and stands on its foot.
  for (let k = 0, y = 0; k < floors; k++) {
    const scale = 1 - 0.18 * k;
    const colour = anyColour(yard);
    yard.place(colour, 'block', [x + yard.jitter(0.15), y, z + yard.jitter(0.15)], { yaw: yard.draw(0, 1.5), scale });
    y += scale;
  }
  if (yard.random() < 0.7) addBlock(yard, x + 1.2 * side, z - 0.8, 0.7);
}

function addBalloons(yard: Yard, side: number, band: Band): void {
  const z = yard.zPick(2);
  const x = yard.xPick(side, band);
  const height = yard.draw(2.4, 0.5);
  const count = yard.low ? 3 : 4 + yard.pick(2);
  yard.place('pole', 'pole', [x, 0, z], { scale: [1, height, 1] });
  for (let k = 0; k < count; k++) {
    // The balloons share the circle evenly, and each is then turned by up to 0.5 radians. With
    // five, neighbours stay at least 1.26 - 0.5 = 0.76 radians apart.
    const angle = yard.draw((2 * Math.PI * k) / count, 0.5);
    const radius = yard.draw(0.28, 0.12);
    const colour = anyColour(yard);
    // The lift of at least 0.45 puts the lowest balloon's knot at about the top of the pole.
    const at = [x + radius * Math.cos(angle), yard.draw(height + 0.45, 0.45), z + radius * Math.sin(angle)] as const;
    yard.place(colour, 'balloon', at, { yaw: yard.draw(0, 6), scale: yard.draw(0.85, 0.3) });
  }
  yard.place('glowP', 'glow', [x, 0.02, z], { scale: 3.4 });
}

function addBunting(yard: Yard, side: number): void {
  const { band, poleScale, cordY, sagM, everyM, fewest } = BUNTING;
  const nearZ = yard.zPick(6);
  const nearX = yard.xPick(side, band);
  // The far pole stands further out as well as further along, so the line runs slantwise away from
  // the road.
  const farX = nearX + side * yard.draw(6, 3);
  const farZ = nearZ - yard.draw(3, 5);
  yard.place('pole', 'pole', [nearX, 0, nearZ], { scale: poleScale });
  yard.place('pole', 'pole', [farX, 0, farZ], { scale: poleScale });

  // A pennant's upper edge runs along its z, and must lie on the cord.
  const yaw = Math.atan2(farX - nearX, farZ - nearZ);
  const gaps = Math.max(fewest, Math.floor(Math.hypot(farX - nearX, farZ - nearZ) / everyM));
  // Starting at 1 and stopping before `gaps` keeps the pennants off both poles: 12 gaps carry 11
  // pennants.
  for (let k = 1; k < gaps; k++) {
    const way = k / gaps;
    const [x, y, z] = [lerp(nearX, farX, way), cordY - sagM * Math.sin(Math.PI * way), lerp(nearZ, farZ, way)];
    yard.place(COLOURS[k % COLOURS.length], 'flag', [x, y, z], { yaw });
    // Every second pennant gets a bulb. `k` is even here, so `k / 2` is a whole index: 2, 4, 6 and
    // 8 pick bulbs 1, 2, 3 and 0.
    if (k % 2 === 0) yard.place(BULBS[(k / 2) % BULBS.length], 'bulb', [x, y + 0.02, z]);
  }
}

/**
 * A layout entry serves twice: its two averages tell the yard how often to run, and its band tells
 * the toy where to stand. The toys are laid out in the order given, which also fixes their dice.
 */
function scatter(yard: Yard, side: number, ...toys: (keyof typeof LAYOUT)[]): void {
  for (const layout of toys.map((toy) => LAYOUT[toy])) yard.scatter(layout, () => layout.add(yard, side, layout.band));
}

function dressField(yard: Yard, side: number, variant: number): void {
  scatter(yard, side, 'pinwheels');
  // The light string draws no random numbers, so leaving it out does not shift the toys that
  // follow.
  if (!yard.low && variant !== UNLIT_VARIANT) yard.lightString(side, 'bulb', BULBS);
  scatter(yard, side, 'balloons', 'towers');
  if (!yard.low && variant % 2 === 0) addBunting(yard, side);
}

/**
 * A beach gets the full field on the positive side and the smaller sand toys on the other. The
 * remaining zone types are dressed as a field on both sides.
 */
export function dressForChildren(yard: Yard, { type, variant }: Plot): void {
  if (type === 'city') {
    for (const side of SIDES) scatter(yard, side, 'cityPinwheels', 'cityBlocks');
  } else if (type === 'beach') {
    dressField(yard, 1, variant);
    scatter(yard, -1, 'sandPinwheels', 'sandBlocks');
  } else {
    for (const side of SIDES) dressField(yard, side, variant);
  }
}
