/** What warns of a glitch zone: things that have come loose from the road and hang in the air, and a billboard of noise. */
import {
  BoxGeometry,
  ConeGeometry,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  NearestFilter,
  PlaneGeometry,
  type Texture,
} from 'three';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import type { GlitchZone, LendaProp } from '../legendRecords';
import {
  alwaysDrawn,
  type Dice,
  matrixOf,
  type Placement,
  PropMerger,
  PropOwner,
  placeInstances,
  roadsideX,
  seededDice,
  sideBy,
} from './propKit';
import { carSilhouette, lampPost } from './propShapes';

/**
 * The shards of the zone come in one set for each of these; the first also colours the floating
 * cones.
 */
export const GLITCH_PALETTE = [0xff2bd6, 0x2bff88, 0x2be0ff] as const;

/** Each colour, up to which roll of the dice. */
const NOISE = [
  { below: 0.25, colour: '#ff2bd6' },
  { below: 0.5, colour: '#2bff88' },
  { below: 0.7, colour: '#101018' },
  { below: 0.85, colour: '#2be0ff' },
  { below: 1, colour: '#e8e8e8' },
] as const;

/**
 * Metres past the first sign: the cars hang at 200, 680 and 1,160.
 */
const FLOATING_CARS = { count: 3, from: 200, every: 480, y: 1.5 } as const;
const DOUBLED_LAMP = { at: 900, offsets: [0, 0.7] } as const;
/**
 * From 100 to 1,300 m past the first sign. `turn` and `spin` are radians a second.
 */
const TUMBLING = { count: 7, from: 100, every: 200, size: 1.8, turn: 0.4, spin: 0.25 } as const;
/**
 * One pixel of noise for each column and row; 16 by 8 has the same shape as the board of 10 by 5
 * m.
 */
const BILLBOARD = { at: 450, columns: 16, rows: 8 } as const;
/**
 * Swings 1.6 m to either side of its middle, once in about 7 seconds.
 */
const SWAYING_CAR = { at: 1000, beside: 2.2, by: 1.6, rate: 0.9 } as const;

/** A still picture of a lost signal. */
function pixelNoiseTexture(dice: Dice, width: number, height: number): Texture {
  const [canvas, context] = makeCanvas(width, height);
  for (let x = 0; x < width; x++) {
    for (let y = 0; y < height; y++) {
      const roll = dice(x, y);
      // The limits rise, so the first one above the roll decides: 0.6 passes 0.25 and 0.5 and
      // takes the colour of 0.7. Each colour's share is the gap to the limit before it.
      context.fillStyle = NOISE.find(({ below }) => roll < below)?.colour ?? '';
      context.fillRect(x, y, 1, 1);
    }
  }
  const texture = atlasTexture(canvas);
  // Nearest filtering keeps hard squares; smoothing would blur these few pixels into a wash of
  // colour.
  texture.magFilter = NearestFilter;
  texture.minFilter = NearestFilter;
  texture.generateMipmaps = false;
  return texture;
}

/** Cars upside down, and a street lamp that stands there twice. */
function addLooseThings(owner: PropOwner, dice: Dice, grey: MeshLambertMaterial): void {
  const merger = new PropMerger();
  for (let car = 0; car < FLOATING_CARS.count; car++) {
    merger.add(carSilhouette('sedan'), grey, {
      x: roadsideX(car % 2 === 0 ? -1 : 1, 6 + 2 * car),
      y: FLOATING_CARS.y,
      z: -(FLOATING_CARS.from + FLOATING_CARS.every * car),
      ry: 3 * dice('fr', car),
      rz: Math.PI,
    });
  }
  // A basic material takes no light, so the lamp heads look lit in the dark.
  const amber = owner.own(new MeshBasicMaterial({ color: 0xffd49a }));
  const post = owner.own(lampPost());
  const head = owner.own(new BoxGeometry(0.9, 0.18, 0.4));
  for (const offset of DOUBLED_LAMP.offsets) {
    // The second lamp stands 0.7 m aside and 0.28 m further on, close enough to look like a double
    // image of the first.
    const x = roadsideX(-1, 2.4) - offset;
    const z = -DOUBLED_LAMP.at - 0.4 * offset;
    merger.add(post, grey, { x, y: 4, z });
    merger.add(head, amber, { x: x + 1.3, y: 7.8, z });
  }
  // Only after the last `add`, since this turns what has been gathered into meshes.
  merger.build(owner);
}

interface Tumbling extends Placement {
  /** Its turn at time 0. */
  fromX: number;
  fromY: number;
}

function tumblingPlace(dice: Dice, i: number): Tumbling {
  const { from, every, size } = TUMBLING;
  // Numbers 0, 3 and 6 hang over the road, up to 4 m from its middle; the others hang beside it.
  const overRoad = i % 3 === 0;
  return {
    x: overRoad ? (dice('ox', i) - 0.5) * 8 : roadsideX(sideBy(dice('os', i)), 1 + 6 * dice('ox', i)),
    y: 4 + 4 * dice('oy', i),
    z: -(from + every * i),
    fromX: 3 * dice('a', i),
    fromY: 3 * dice('b', i),
    s: size,
  };
}

/** Cones and cubes, by turns. */
function addTumbling(owner: PropOwner, dice: Dice, grey: MeshLambertMaterial): (time: number) => void {
  // Seven places: the even ones become four cones, the odd ones three cubes. Each set shares the
  // place objects, so `turnTo` writes straight into them.
  const places = Array.from({ length: TUMBLING.count }, (_, i) => tumblingPlace(dice, i));
  const neon = owner.own(new MeshBasicMaterial({ color: GLITCH_PALETTE[0] }));
  const sets = [
    { shape: new ConeGeometry(0.5, 1.2, 6), material: neon, of: places.filter((_, i) => i % 2 === 0) },
    { shape: new BoxGeometry(1.2, 1.2, 1.2), material: grey, of: places.filter((_, i) => i % 2 === 1) },
  ].map(({ shape, material, of }) => ({ of, mesh: placeInstances(owner.own(shape), material, of) }));
  owner.group.add(...sets.map(({ mesh }) => mesh));

  // The turn is worked out from the time and not added up, so it does not depend on the frame
  // rate.
  const turnTo = (time: number): void => {
    for (const { of, mesh } of sets) {
      for (let i = 0; i < of.length; i++) {
        of[i].rx = of[i].fromX + TUMBLING.turn * time;
        // Neighbours within a set spin opposite ways.
        of[i].ry = of[i].fromY + (i % 2 === 1 ? 1 : -1) * TUMBLING.spin * time;
        mesh.setMatrixAt(i, matrixOf(of[i]));
      }
      mesh.instanceMatrix.needsUpdate = true;
    }
  };
  // In calm `update` never turns them, so they need their first pose here.
  turnTo(0);
  return turnTo;
}

function addBillboard(owner: PropOwner, dice: Dice): void {
  const noise = owner.own(pixelNoiseTexture(dice, BILLBOARD.columns, BILLBOARD.rows));
  const lit = owner.own(new MeshBasicMaterial({ map: noise, side: DoubleSide }));
  const board = alwaysDrawn(new Mesh(owner.own(new PlaneGeometry(10, 5)), lit));
  board.position.set(roadsideX(1, 2.5), 7, -BILLBOARD.at);
  board.rotation.y = -0.35;
  owner.group.add(board);
}

/** Stands from `zone.signs` up to the zone itself. */
export function buildGlitchSigns(zone: GlitchZone): LendaProp {
  const owner = new PropOwner();
  const { group } = owner;
  // Seeded with the zone's own key, so that building the same zone again gives the same things in
  // the same places.
  const dice = seededDice(`gs${zone.k}`);
  const grey = owner.own(new MeshLambertMaterial({ color: 0x4a4f5a }));
  addLooseThings(owner, dice, grey);
  const tumble = addTumbling(owner, dice, grey);
  addBillboard(owner, dice);
  // A mesh of its own, because it moves by itself and could not do so once merged.
  const swaying = alwaysDrawn(
    new Mesh(carSilhouette('hatch'), owner.own(new MeshLambertMaterial({ color: 0x7a2030 }))),
  );
  swaying.position.set(roadsideX(1, 2), 0, -SWAYING_CAR.at);
  group.add(swaying);
  return {
    group,
    update({ d, time, calm }) {
      // Things are placed once, relative to the first sign, and the group slides past the car.
      // With signs at 30,000 the group is at -400 when `d` is 29,600; at 30,450 the billboard,
      // built at -450, is level with the car.
      group.position.z = d - zone.signs;
      if (!calm) tumble(time);
      swaying.position.x = roadsideX(1, SWAYING_CAR.beside) + SWAYING_CAR.by * Math.sin(SWAYING_CAR.rate * time);
    },
    // Whatever was handed to `owner.own` is released here, so a new geometry, material or texture
    // has to go through it.
    dispose: () => owner.dispose(),
  };
}
