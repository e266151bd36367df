// The road and the land behind it. It runs along x with its centre line at z = 0; whoever looks stands at positive z.
// A district of forty metres is built anew for every stretch, from one seed, so that no two are alike.
import {
  BoxGeometry,
  BufferGeometry,
  Float32BufferAttribute,
  IcosahedronGeometry,
  MathUtils,
  PlaneGeometry,
} from 'three';
import { type Random, seededRandom } from '@/base/seededGenerators';
import { type Finish, finish, type Model } from '../bench/Model';
import { plainBox, rod } from '../bench/shapes';

/** Long enough for thirty levels on an upright phone, where each takes the most road. */
const REACH = { from: -40, to: 320 } as const;
/**
 * REACH spans 360 metres, nine whole districts; a length that doesn't divide it would make the
 * land run past the end of the wall.
 */
const DISTRICT = 40;
/**
 * `half` runs from the centre line to the edge of the asphalt, and `kerb` is half the kerb's
 * width, so the kerb covers 3.55 to 3.79.
 */
const ROAD = { half: 3.55, kerb: 0.12, verge: 4.7 } as const;
/**
 * Distances from the middle of the wall to its face, so the foot is 0.6 thick and the top 0.18.
 */
const WALL_LIFT = { foot: 0.3, waist: 0.16, top: 0.09 } as const;

const ASPHALT = finish([0x16151c, 0x141319, 0x17161e], 'concrete');
const KERB = finish([0x55525a, 0x45434a], 'concrete');
const PAINT = finish(0x8f8a7e, 'paint');
const VERGE = finish([0x0d1311, 0x0b100f], 'rubber');
const FIELD = finish([0x080a0e, 0x07090c], 'rubber');
const BUSH = finish([0x10201a, 0x0d1a15, 0x13261e], 'rubber');
const TRUNK = finish(0x1c1614, 'wood');
const POLE = finish(0x24242b, 'iron');
const HILL = finish(0x0c0b14, 'rubber');
const FACADES = [0x12111c, 0x16131d, 0x0f1118, 0x18141a].map((colour) => finish(colour, 'concrete'));
const CONCRETE = finish([0x4a4850, 0x44424a], 'concrete');

const lamp = (colour: number): Finish => ({ colour });
const WINDOWS = [0xffc77a, 0xffdca6, 0xff9f52, 0xa9d8ff].map(lamp);
const SODIUM = lamp(0xffb562);
const REFLECTOR = lamp(0xb8722e);

/**
 * A plane is made facing +z, so it is laid on its back to face up. Each `from` has to be less than
 * its `to`, or the size turns negative. `alongX` cuts the length: 40 metres in 10 gives pieces of
 * 4.
 */
function flat(fromX: number, toX: number, fromZ: number, toZ: number, y: number, alongX = 1): BufferGeometry {
  const [width, depth] = [toX - fromX, toZ - fromZ];
  return new PlaneGeometry(width, depth, alongX, 1)
    .rotateX(-Math.PI / 2)
    .translate(fromX + width / 2, y, fromZ + depth / 2);
}

function addRoadway(land: Model, x: number): void {
  const end = x + DISTRICT;
  land.add(flat(x, end, -ROAD.half, ROAD.half, 0, 10), ASPHALT);
  for (const side of [-1, 1]) {
    land.add(plainBox([DISTRICT, 0.16, 2 * ROAD.kerb], [x + DISTRICT / 2, 0.04, side * (ROAD.half + ROAD.kerb)]), KERB);
    // The line's half width is added after the side is applied, which keeps the smaller z first on
    // both sides. Lying 0.006 above the asphalt keeps the two from flickering through each other.
    land.add(flat(x, end, side * 2.95 - 0.05, side * 2.95 + 0.05, 0.006), PAINT);
  }
  // Two metres of paint and two of gap, ten dashes in a district. The last begins at x + 37 and
  // the next district's first at x + 41, so the rhythm runs on across the border.
  for (let dash = x + 1; dash < end; dash += 4) land.add(flat(dash, dash + 2, -0.07, 0.07, 0.006), PAINT);
  land.add(flat(x, end, -ROAD.verge - 4, -ROAD.half, 0.02, 10), VERGE);
  // The panels reach below the ground, so there must be none before them.
  land.add(flat(x, end, ROAD.half, 7.5, 0.02, 10), VERGE);
  land.add(flat(x, end, -74, -ROAD.verge - 4, 0, 10), FIELD);
}

function addBush(land: Model, random: Random, x: number, z: number, size: number): void {
  const bush = new IcosahedronGeometry(size, 0).scale(1.2, 0.8, 1).rotateY(6 * random());
  // The centre is set lower than the bush's own half height, so its underside sinks into the
  // ground and no gap shows.
  land.add(bush, BUSH, [x, 0.45 * size, z]);
}

/** A palm bends with the wind, and its leaves hang. */
function addPalm(land: Model, random: Random, x: number, z: number): void {
  const height = 3 + 1.8 * random();
  const lean = 0.8 * (random() - 0.5);
  land.add(rod([x, 0, z], [x + lean, height, z], 0.11, 5), TRUNK);
  const corners: number[] = [];
  const leaves = 8;
  for (let leaf = 0; leaf < leaves; leaf++) {
    // Eight leaves stand 45 degrees apart, and chance turns each by less than half of that, so
    // they never change places.
    const angle = (2 * Math.PI * (leaf + 0.5 * random())) / leaves;
    const [dx, dz] = [Math.cos(angle), Math.sin(angle)];
    // A point of the leaf, `out` from the trunk, `up` from its top and `side` across the leaf.
    // `lean` is added so that the crown sits on the bent trunk.
    const at = (out: number, up: number, side: number) => [
      x + lean + dx * out - dz * side,
      height + up,
      z + dz * out + dx * side,
    ];
    // The leaf rises 0.25 to its widest point at 0.9 out and drops to 0.55 below the crown at its
    // tip.
    const [root, left, right, tip] = [at(0, 0, 0), at(0.9, 0.25, 0.2), at(0.9, 0.25, -0.2), at(1.8, -0.55, 0)];
    corners.push(...root, ...left, ...right, ...right, ...left, ...tip);
    // The same two triangles wound the other way, so the leaf can be seen from below as well as
    // from above.
    corners.push(...root, ...right, ...left, ...left, ...right, ...tip);
  }
  land.add(new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3)), BUSH);
}

/** The lamps of the avenue behind the fields. */
function addStreetLamp(land: Model, x: number, z: number): void {
  land.add(plainBox([0.1, 4.4, 0.1], [x, 2.2, z]), POLE);
  land.add(plainBox([0.9, 0.08, 0.1], [x + 0.4, 4.4, z]), POLE);
  land.add(plainBox([0.5, 0.1, 0.24], [x + 0.7, 4.33, z]), SODIUM);
}

function addHouse(land: Model, random: Random, x: number, z: number): void {
  // The power pushes chance towards zero, so low houses are more common; heights run from 1.4 to
  // 4.5.
  const [width, height, depth] = [2.4 + 2.6 * random(), 1.4 + 3.1 * random() ** 1.4, 2.5];
  land.add(new BoxGeometry(width, height, depth), FACADES[Math.floor(random() * FACADES.length)], [x, height / 2, z]);
  const details = land.fixedPart('hi_janelas');
  // A house 3 wide and 2 high gets three columns and two floors.
  const [columns, floors] = [Math.floor(width / 0.8), Math.floor(height / 0.8)];
  for (let floor = 0; floor < floors; floor++) {
    for (let column = 0; column < columns; column++) {
      // About a third of the windows are lit, and the dark ones have no geometry.
      if (random() > 0.36) continue;
      const pane = new PlaneGeometry(0.3, 0.36);
      // Chance puts about half of the lit windows in the land itself and the others in the part
      // `hi_janelas`.
      const home = random() < 0.5 ? land : details;
      // Panes sit in the middle of their columns, at -1, 0 and 1 for a width of 3, and 0.02 in
      // front of the wall so that they don't sink into it.
      home.add(pane, WINDOWS[Math.floor(random() * WINDOWS.length)], [
        x + (column + 0.5) * (width / columns) - width / 2,
        0.5 + floor * 0.78,
        z + depth / 2 + 0.02,
      ]);
    }
  }
}

/** Low enough for the moon to stand over them. */
function addHills(land: Model, random: Random, x: number): void {
  const corners: number[] = [];
  // Depends on the place along the road and not on the district, so the ridge meets at the same
  // height where two districts touch. It stays between 0.5 and 3.5.
  const heightAt = (at: number) => 2 + 0.9 * Math.sin(0.11 * at) + 0.6 * Math.sin(0.29 * at + 1);
  const step = 4;
  for (let at = x; at < x + DISTRICT; at += step) {
    const [low, high] = [heightAt(at), heightAt(at + step)];
    // Two triangles to a step, wound to face the road, with the ridge a metre farther back than
    // the foot.
    corners.push(at, 0, -66, at + step, 0, -66, at + step, high, -67);
    corners.push(at, 0, -66, at + step, high, -67, at, low, -67);
  }
  land.add(new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3)), HILL);
  for (let light = 0; light < 7; light++) {
    const at = x + DISTRICT * random();
    land.add(new PlaneGeometry(0.3, 0.2), WINDOWS[light % WINDOWS.length], [at, 0.4 + random(), -65.8]);
  }
}

function addDistrict(land: Model, random: Random, x: number): void {
  const anywhere = () => x + DISTRICT * random();
  addRoadway(land, x);
  addHills(land, random, x);
  for (let bush = 0; bush < 9; bush++) {
    addBush(land, random, anywhere(), MathUtils.lerp(-9, -14, random()), 0.5 + 0.5 * random());
  }
  for (let palm = 0; palm < 3; palm++) addPalm(land, random, anywhere(), MathUtils.lerp(-13, -22, random()));
  // Lamps stand at 5, 15, 25 and 35, so the ten metres between them hold across the border too.
  for (let lamps = 0; lamps < 4; lamps++) addStreetLamp(land, x + 5 + 10 * lamps, -27);
  for (let house = 0; house < 9; house++) {
    // Two rows by turns, so neighbours in a row start 8.8 apart. Chance brings them no closer than
    // 5.28, more than the widest house, so houses of one district don't run into each other.
    addHouse(land, random, x + 4.4 * (house + 0.8 * random()), house % 2 === 0 ? -34 : -44);
  }
}

export function addLand(land: Model): void {
  // One generator serves all districts in turn: the land is the same on every run, yet no district
  // repeats the last. An added or dropped draw changes all that is built after it.
  const random = seededRandom(21);
  for (let x: number = REACH.from; x < REACH.to; x += DISTRICT) addDistrict(land, random, x);
}

/** A concrete barrier one unit high, which the game makes as high as it needs. */
export function addWall(wall: Model): void {
  const { foot, waist, top } = WALL_LIFT;
  const profile = [
    [foot, 0],
    [foot, 0.12],
    [waist, 0.4],
    [top, 1],
    [-top, 1],
    [-waist, 0.4],
    [-foot, 0.12],
    [-foot, 0],
  ];
  // Triangles of all pieces are gathered here and become one geometry at the end.
  const corners: number[] = [];
  for (let x: number = REACH.from; x < REACH.to; x += 4) {
    // Pieces repeat every 4 metres but are 3.94 long, which leaves a joint of 0.06 between them.
    const end = x + 3.94;
    for (let n = 1; n < profile.length; n++) {
      const [[z0, y0], [z1, y1]] = [profile[n - 1], profile[n]];
      // The profile climbs the near side, crosses the top and goes down the far side. That order
      // makes its seven strips face outwards; turned round, they would face into the wall.
      corners.push(x, y0, z0, end, y0, z0, end, y1, z1, x, y0, z0, end, y1, z1, x, y1, z1);
    }
    // At this height the sloping face is about 0.113 from the middle, and the reflector reaches
    // from 0.115 to 0.145, just in front of it.
    wall.add(plainBox([0.5, 0.07, 0.03], [x + 2, 0.8, 0.13]), REFLECTOR);
  }
  wall.add(new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3)), CONCRETE);
}
