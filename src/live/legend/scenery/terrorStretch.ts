/**
 * The scenery of a terror stretch: dying street lamps, dead woods in a red mist, wrecks, bare bridges, a gas station
 * whose sign stutters, and somebody who is gone when the car comes near. The same seed always gives the same stretch.
 */
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  type Color,
  CylinderGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PlaneGeometry,
  Sprite,
  SpriteMaterial,
  type Texture,
} from 'three';
import { SIDES } from '@/track/routeModel';
import type { LendaProp, PropFrame } from '../legendRecords';
import {
  alwaysDrawn,
  type Dice,
  matrixOf,
  type Placement,
  PropMerger,
  PropOwner,
  placeInstances,
  propGlowTexture,
  RoadsideRow,
  roadsideX,
  seededDice,
  sideBy,
  textTexture,
} from './propKit';
import { carSilhouette, deadTreeGeometry, figureGeometry, lampPost } from './propShapes';

/** The woods repeat after this many metres. */
const BAND_TILE = 600;
/**
 * `warm` is a share of the lamps that are not dead. `lean` is the full span of the tilt in
 * radians, so a post tilts by 0.07 at most either way.
 */
const LAMPS = { from: 20, every: 48, dead: 0.55, warm: 0.5, lean: 0.14 } as const;
/**
 * For one band; two can be in view at once, so the usual woods draw up to 140 trees.
 */
const WOODS = { usual: { trees: 70, mist: 30 }, low: { trees: 36, mist: 14 } } as const;
const WRECKS = { every: 180, margin: 80 } as const;
const BRIDGES_AT = [0.14, 0.41, 0.63, 0.9] as const;
const FIGURES = { every: 260, margin: 120, atEdge: [0.3, 0.72], edgeVanishM: 22 } as const;
const MAST = { at: 0.55, x: 120, height: 74, glow: 7 } as const;
const STATION = { at: 0.82, x: 13 } as const;

/** What lights up, steadily or by turns. */
const GLOW = {
  dead: 0.02,
  warm: { calm: 0.35, usual: 0.55 },
  cold: { calm: 0.2, usual: 0.45 },
  sign: { calm: 0.55, on: 0.8, off: 0.08 },
} as const;

/** What a part of the stretch does in each frame; `travelled` is how far the car is into the stretch. */
type Motion = (frame: PropFrame, travelled: number) => void;

/** By metres into the stretch. */
type RoofLookup = (into: number) => boolean;

/**
 * Handed to the `add` functions below. They give still parts to `merger`, hang the others in
 * `owner.group` and, except for the bridges, return what must be done in each frame.
 */
interface Site {
  readonly length: number;
  readonly low: boolean;
  /** A tunnel has no room for what hangs over the road. */
  readonly isRoofed: RoofLookup;
  /**
   * A roll depends on the seed and its name, not on the order of calls. A new choice needs a name
   * that is not taken yet, or it repeats the other's value.
   */
  readonly dice: Dice;
  readonly owner: PropOwner;
  readonly merger: PropMerger;
  readonly glow: Texture;
  readonly iron: MeshLambertMaterial;
  readonly wood: MeshLambertMaterial;
  readonly concrete: MeshLambertMaterial;
  readonly post: BufferGeometry;
}

/** Lights with a loose contact: out for short, irregular moments. */
function flickers(time: number, phase: number): number {
  // The sum stays between -3 and 3, and the light is out above 1.2. At time 0 and phase 1 it is
  // 0.66 + 0.14 + 0.84 = 1.64, so the warm lamps are out.
  const wave = Math.sin(13.1 * time + 7 * phase) + Math.sin(7.3 * time + 3 * phase) + Math.sin(29.7 * time + phase);
  return wave > 1.2 ? 0 : 1;
}

function prepareSite(length: number, seed: string, low: boolean, isRoofed: RoofLookup): Site {
  const owner = new PropOwner();
  const lit = (color: number) => owner.own(new MeshLambertMaterial({ color }));
  return {
    length,
    low,
    isRoofed,
    dice: seededDice(seed),
    owner,
    merger: new PropMerger(),
    glow: owner.own(propGlowTexture()),
    iron: lit(0x23252a),
    wood: lit(0x2a1a12),
    concrete: lit(0x3a3b3e),
    post: owner.own(lampPost()),
  };
}

/**
 * Posts and arms are merged. The heads are sorted by their light into three instanced meshes, each
 * with its own material, so that one colour change reaches a whole sort.
 */
function addLamps({ length, isRoofed, dice, owner, merger, iron, post }: Site): Motion {
  const arm = owner.own(new BoxGeometry(2.4, 0.12, 0.12));
  const heads = { dead: [], warm: [], cold: [] } as Record<'dead' | 'warm' | 'cold', Placement[]>;
  for (let row = 0; LAMPS.from + LAMPS.every * row < length; row++) {
    const z = -(LAMPS.from + LAMPS.every * row);
    // A skipped row keeps its number, so the lamps after a tunnel keep their sides and rolls.
    if (isRoofed(-z)) continue;
    const side = row % 2 === 0 ? -1 : 1;
    const x = roadsideX(side, 2.4);
    merger.add(post, iron, { x, y: 4, z, rz: (dice('lean', row) - 0.5) * LAMPS.lean });
    // The arm runs from 0.1 m behind the post to 2.3 m towards the road. The head hangs under its
    // end: both meet at height 7.84.
    merger.add(arm, iron, { x: x - 1.1 * side, y: 7.9, z });
    const alive = dice('h2', row) < LAMPS.warm ? heads.warm : heads.cold;
    (dice('head', row) < LAMPS.dead ? heads.dead : alive).push({ x: x - 2.1 * side, y: 7.75, z });
  }

  const head = owner.own(new BoxGeometry(0.9, 0.18, 0.4));
  const lampOf = (places: readonly Placement[]): Color => {
    const material = owner.own(new MeshBasicMaterial());
    owner.group.add(placeInstances(head, material, places));
    // `setScalar` returns the material's own colour, not a copy, so what is later written to it
    // shows on the lamps.
    return material.color.setScalar(GLOW.dead);
  };
  lampOf(heads.dead);
  const warm = lampOf(heads.warm);
  const cold = lampOf(heads.cold);
  return ({ time, calm }) => {
    const w = calm ? GLOW.warm.calm : GLOW.warm.usual * flickers(time, 1);
    // Besides the flicker, a slow wave scales the light by 0.2 to 1, so it swells from 0.09 to
    // 0.45. In calm frames time plays no part.
    const c = calm ? GLOW.cold.calm : GLOW.cold.usual * flickers(0.7 * time, 2) * (0.6 + 0.4 * Math.sin(2 * time));
    warm.setRGB(w, 0.75 * w, 0.4 * w);
    cold.setRGB(0.8 * c, 0.9 * c, c);
  };
}

function treePlaces(dice: Dice, count: number): Placement[] {
  return Array.from({ length: count }, (_, i) => {
    const height = 7 + 9 * dice('th', i);
    const x = roadsideX(sideBy(dice('ts', i)), 9 + 40 * dice('tx', i));
    // The tree is 1 m tall around its middle, so `s` is its height. A 10 m tree has its middle at
    // 4.5 and its foot at -0.5.
    return { x, y: height / 2 - 0.5, z: -BAND_TILE * dice('tz', i), s: height };
  });
}

function mistPlaces(dice: Dice, count: number): Placement[] {
  return Array.from({ length: count }, (_, i) => {
    // Half of it goes into the offset from the road, so that no turn brings a patch onto the
    // asphalt: one 30 m wide lies at least 19 m beyond the edge, and its corners reach 17.5 m.
    const width = 14 + 16 * dice('mw', i);
    return {
      x: roadsideX(sideBy(dice('ms', i)), width / 2 + 4 + 24 * dice('mx', i)),
      y: 0.25 + 0.9 * dice('my', i),
      z: -BAND_TILE * dice('mz', i),
      ry: 3 * dice('mr', i),
      sx: width,
      sy: 1,
      sz: 0.6 * width,
    };
  });
}

/** Two bands of the same woods leapfrog each other: the car drives through one and sees the other ahead. */
function addWoods({ length, low, dice, owner, glow }: Site): Motion {
  const count = low ? WOODS.low : WOODS.usual;
  const tree = owner.own(deadTreeGeometry());
  const bark = owner.own(new MeshLambertMaterial({ color: 0x0b0908 }));
  const patch = owner.own(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2));
  const mist = owner.own(
    new MeshBasicMaterial({
      map: glow,
      transparent: true,
      opacity: 0.45,
      blending: AdditiveBlending,
      depthWrite: false,
    }),
  );
  mist.color.setRGB(0.55, 0.06, 0.07);
  // Rolled once for both bands. As they look alike, the first can take the second's place at 600
  // m, while the second goes on to 1200, without a visible jump.
  const trees = treePlaces(dice, count.trees);
  const patches = mistPlaces(dice, count.mist);
  const bands = [0, BAND_TILE].map((ahead) => {
    const group = new Group().add(placeInstances(tree, bark, trees), placeInstances(patch, mist, patches));
    owner.group.add(group);
    return { group, ahead };
  });
  return (_frame, travelled) => {
    // Before the start `travelled` is negative, and the bands wait at 0 and 600.
    const tile = Math.floor(Math.max(0, travelled) / BAND_TILE) * BAND_TILE;
    for (let i = 0; i < bands.length; i++) {
      const { group, ahead } = bands[i];
      group.position.z = -(tile + ahead);
      group.visible = tile + ahead < length;
    }
  };
}

/** Real car bodies, each with something nailed to its roof. */
function addWrecks({ length, dice, owner, merger, wood }: Site): Motion {
  const burnt = owner.own(new MeshLambertMaterial({ color: 0x0d0d0e }));
  const board = owner.own(new BoxGeometry(1.3, 0.04, 1.6).rotateZ(0.06));
  const bodies: [Placement[], Placement[]] = [[], []];
  const count = Math.round(length / WRECKS.every);
  for (let i = 0; i < count; i++) {
    // In 5000 m there are 28 wrecks, about 173 m apart. The random shift stays below 60 m, so they
    // remain in the order of the road, which `RoadsideRow` needs.
    const z = -(WRECKS.margin + (i * (length - 2 * WRECKS.margin)) / count + 60 * dice('co', i));
    const x = roadsideX(sideBy(dice('cs', i)), 3.1 + 1.2 * dice('cx', i));
    const ry = (dice('cr', i) - 0.5) * 1.1;
    const rz = (dice('ct', i) - 0.5) * 0.18;
    bodies[i % 2].push({ x, y: -0.12, z, ry, rz });
    // Shifted 0.3 m along the turned car's own z axis, so that the board stays over the same part
    // of the roof.
    merger.add(board, wood, { x: x + 0.3 * Math.sin(ry), y: 1.36, z: z + 0.3 * Math.cos(ry), ry, rz });
  }
  // The silhouettes are shared beyond this stretch, so `owner` must not get them.
  const sedans = new RoadsideRow(carSilhouette('sedan'), burnt, bodies[0]);
  const hatches = new RoadsideRow(carSilhouette('hatch'), burnt, bodies[1]);
  owner.group.add(sedans.mesh, hatches.mesh);
  return (_frame, travelled) => {
    sedans.update(travelled);
    hatches.update(travelled);
  };
}

function addBridges({ length, isRoofed, owner, merger, concrete }: Site): void {
  const deck = owner.own(new BoxGeometry(46, 1.3, 9));
  const pillar = owner.own(new BoxGeometry(1.2, 7.2, 1.6));
  for (const share of BRIDGES_AT) {
    const z = -share * length;
    if (isRoofed(-z)) continue;
    // The deck's underside is at 6.95 and the pillars reach 7.2, so their tops end inside it.
    merger.add(deck, concrete, { x: 0, y: 7.6, z });
    for (const side of SIDES) merger.add(pillar, concrete, { x: roadsideX(side, 3.4), y: 3.6, z });
  }
}

interface Figure extends Placement {
  /** The figure is gone once the car is this near. */
  vanishM: number;
}

function figurePlaces({ length, dice }: Site): Figure[] {
  const { every, margin, atEdge, edgeVanishM } = FIGURES;
  const count = Math.round(length / every);
  const standing = Array.from({ length: count }, (_, i) => ({
    x: roadsideX(sideBy(dice('fs', i)), 6 + 16 * dice('fx', i)),
    y: 0,
    z: -(margin + (i * (length - 2 * margin)) / count),
    vanishM: 40 + 25 * dice('fv', i),
  }));
  const near = atEdge.map((share) => ({
    x: roadsideX(sideBy(dice('stand', share)), 1.6),
    y: 0,
    z: -share * length,
    vanishM: edgeVanishM,
  }));
  return [...standing, ...near];
}

function addFigures(site: Site): Motion {
  const { owner } = site;
  const figures = figurePlaces(site);
  const black = owner.own(new MeshBasicMaterial({ color: 0x020203 }));
  const mesh = placeInstances(owner.own(figureGeometry()), black, figures);
  owner.group.add(mesh);
  return (_frame, travelled) => {
    for (let i = 0; i < figures.length; i++) {
      const figure = figures[i];
      // The distance turns negative behind the car, so a figure that was passed in one long step
      // goes too.
      if (figure.s === 0 || -figure.z - travelled >= figure.vanishM) continue;
      // Zero is both the scale that hides the figure and the mark that it is done. Until then `s`
      // is unset, which `matrixOf` reads as 1. Nothing sets it back, so a car that reverses finds
      // nobody.
      figure.s = 0;
      mesh.setMatrixAt(i, matrixOf(figure));
      mesh.instanceMatrix.needsUpdate = true;
    }
  };
}

function addMast({ length, dice, owner, glow }: Site): Motion {
  const x = roadsideX(sideBy(dice('tws')), MAST.x);
  const z = -MAST.at * length;
  const lattice = owner.own(new MeshBasicMaterial({ color: 0x15171b, wireframe: true }));
  const mast = alwaysDrawn(new Mesh(owner.own(new CylinderGeometry(0.6, 4, MAST.height, 4, 8, true)), lattice));
  // The 74 m cylinder is placed by its middle, so it reaches from -1 to 73, just below the beacon
  // at 74.
  mast.position.set(x, 36, z);
  const red = owner.own(
    new SpriteMaterial({ map: glow, color: 0xff2a1a, blending: AdditiveBlending, depthWrite: false, fog: false }),
  );
  const beacon = alwaysDrawn(new Sprite(red));
  beacon.position.set(x, MAST.height, z);
  beacon.scale.setScalar(MAST.glow);
  owner.group.add(mast, beacon);
  return ({ time }) => {
    // Rests at 0.25 for half of each period of about 4.8 s, and swells to 1 and back in the other
    // half.
    red.opacity = 0.25 + 0.75 * Math.max(0, Math.sin(1.3 * time));
  };
}

function addStation({ length, owner, merger, iron, wood, concrete, post }: Site): Motion {
  const x = roadsideX(1, STATION.x);
  const z = -STATION.at * length;
  merger.add(owner.own(new BoxGeometry(14, 0.6, 9)), concrete, { x: x + 4, y: 5.2, z });
  for (const dx of [-2.5, 10.5]) {
    // The 8 m post is shortened to 4.96 m, so its top at 4.98 ends just inside the roof, whose
    // underside is at 4.9.
    for (const dz of [-3, 3]) merger.add(post, iron, { x: x + dx, y: 2.5, z: z + dz, sx: 1.4, sy: 0.62, sz: 1.4 });
  }
  merger.add(owner.own(new BoxGeometry(9, 3.6, 6)), wood, { x: x + 15, y: 1.8, z: z - 2 });
  merger.add(post, iron, { x: x - 4, y: 3.2, z: z + 6, sy: 0.8 });

  const look = { ink: '#ffb35c', paper: '#120a06', font: 'bold 46px system-ui, sans-serif' };
  const letters = owner.own(textTexture(['POSTO', '24 H'], [256, 128], look));
  const neon = owner.own(new MeshBasicMaterial({ map: letters }));
  const sign = alwaysDrawn(new Mesh(owner.own(new PlaneGeometry(4, 2)), neon));
  sign.position.set(x - 4, 7.4, z + 6);
  // The plane faces the oncoming car; this turns it a little towards the road, which lies to its
  // left.
  sign.rotation.y = -0.5;
  owner.group.add(sign);
  return ({ time, calm }) => {
    const { calm: steady, on, off } = GLOW.sign;
    const stutter = flickers(0.9 * time, 5) ? on : off;
    neon.color.setScalar(calm ? steady : stutter);
  };
}

/** `start` and `length` in metres of the run. */
export function buildTerrorStretch(
  start: number,
  length: number,
  seed: string,
  low: boolean,
  isRoofed: RoofLookup = () => false,
): LendaProp {
  const site = prepareSite(length, seed, low, isRoofed);
  const { owner, merger } = site;
  const motions = [addLamps, addWoods, addWrecks, addFigures, addMast, addStation].map((add) => add(site));
  addBridges(site);
  // Has to follow the last `add`, bridges included: `build` makes meshes of what has been gathered
  // and empties the merger.
  merger.build(owner);
  return {
    group: owner.group,
    update(frame) {
      const travelled = frame.d - start;
      // The scenery slides past instead of the car moving through it: what stands 1500 m into the
      // stretch is at z = -100 when the car has come 1400 m.
      owner.group.position.z = travelled;
      for (let i = 0; i < motions.length; i++) motions[i](frame, travelled);
    },
    dispose: () => owner.dispose(),
  };
}
