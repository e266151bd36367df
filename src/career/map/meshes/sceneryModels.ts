/** What stands beside the career's road, each as one low model with its colours in the vertices. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  PlaneGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { scaleColour } from '@/base/cssColor';
import { seededXorshift } from '@/base/seededGenerators';
import { type PieceBox, type PieceBuilder, type Place, tintGeometry } from './meshBuilders';

type Part = readonly [shape: BufferGeometry, colour: number];

/**
 * These are scratch objects, overwritten for each triangle in paintFaces, so their values mean
 * nothing once the next triangle begins.
 */
const centre = new Vector3();
const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
const tint = new Color();

/**
 * Takes ownership of the shapes passed in. Tinting strips index and texture coordinates from each,
 * because mergeGeometries needs the same attributes on all of them. The merge copies the numbers,
 * so the parts can be disposed of afterwards.
 */
function model(parts: readonly Part[]): BufferGeometry {
  const tinted = parts.map(([shape, colour]) => tintGeometry(shape, colour));
  const merged = mergeGeometries(tinted);
  for (const part of tinted) part.dispose();
  return merged;
}

const box = (w: number, h: number, d: number, x: number, y: number, z = 0) =>
  new BoxGeometry(w, h, d).translate(x, y, z);
/** Its middle is at the origin. */
const pole = (top: number, bottom: number, height: number, sides: number) =>
  new CylinderGeometry(top, bottom, height, sides);

/** Gives every triangle a colour of its own, by its middle and by how far it faces up. */
function paintFaces(
  geometry: BufferGeometry,
  colourOf: (middle: Vector3, up: number, firstVertex: number) => number,
): BufferGeometry {
  // White is only a placeholder. The call is needed because it drops the index, so that
  // neighbouring triangles share no vertices, and because it creates the colour attribute that the
  // loop overwrites.
  const painted = tintGeometry(geometry, 0xffffff);
  const position = painted.getAttribute('position');
  const colours = painted.getAttribute('color');
  for (let i = 0; i < position.count; i += 3) {
    a.fromBufferAttribute(position, i);
    b.fromBufferAttribute(position, i + 1);
    c.fromBufferAttribute(position, i + 2);
    // The callback receives this shared vector itself, so it must read the coordinates at once and
    // not keep it.
    centre
      .copy(a)
      .add(b)
      .add(c)
      .multiplyScalar(1 / 3);
    // Here b and c turn into edges of the triangle, so the middle has to be taken before. The
    // result is 1 for a face that looks straight up, 0 for an upright one and negative for one
    // that looks down.
    const up = b.sub(a).cross(c.sub(a)).normalize().y;
    tint.setHex(colourOf(centre, up, i));
    for (let corner = 0; corner < 3; corner++) colours.setXYZ(i + corner, tint.r, tint.g, tint.b);
  }
  return painted;
}

const LAMP = { body: 0x202326, head: 0x2a2d31, lens: 0xffffff } as const;

/** Its arm reaches toward negative x. Drawn unlit, so that only the white lens takes the colour of an instance. */
export function lampGeometry(height: number, arm: number): BufferGeometry {
  // The short slanted pole links the top of the post to the arm, which begins at x = -0.55. The
  // head overlaps the arm's far end by half a metre, and the lens sticks out 0.035 m under the
  // head, so it isn't buried inside.
  return model([
    [pole(0.07, 0.11, height, 8).translate(0, height / 2, 0), LAMP.body],
    [pole(0.16, 0.18, 0.5, 8).translate(0, 0.25, 0), LAMP.body],
    [
      pole(0.05, 0.06, 0.9, 8)
        .rotateZ(0.7)
        .translate(-0.28, height + 0.3, 0),
      LAMP.body,
    ],
    [box(arm, 0.08, 0.08, -0.55 - arm / 2, height + 0.62), LAMP.body],
    [box(0.8, 0.16, 0.36, -0.45 - arm, height + 0.56), LAMP.head],
    [box(0.66, 0.05, 0.28, -0.45 - arm, height + 0.47), LAMP.lens],
  ]);
}

const PALM = {
  trunk: { segments: 7, leanM: 1.3, heightM: 6.4, colours: [0x58472f, 0x6b5640] },
  fronds: { count: 9, width: 0.9, length: 3.4, droop: 1.9, fold: 0.25, rise: 0.35, oddShift: 0.2 },
  leaves: [0x3c7d42, 0x2f6b3a],
  coconuts: { count: 3, radius: 0.17, out: 0.25, colour: 0x4a3418 },
} as const;

/**
 * Bends a flat sheet into a leaf whose base is at the origin, so that the turns at the end pivot
 * about the top of the trunk. Odd fronds are turned a further 0.2 radians, which makes the gaps
 * between neighbours uneven.
 */
function frond(index: number): BufferGeometry {
  const { count, width, length, droop, fold, rise, oddShift } = PALM.fronds;
  const leaf = new PlaneGeometry(width, length, 2, 6);
  const position = leaf.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    // Runs from 0 at the base to 1 at the tip: y = -1.7 gives 0, y = 1.7 gives 1. At the tip the
    // leaf keeps a quarter of its width and hangs 1.9 m lower, before the rise tilts it up again.
    const t = position.getY(i) / length + 0.5;
    const across = position.getX(i);
    position.setXYZ(i, across * (1 - 0.75 * t), -droop * t * t - fold * Math.abs(across), length * t);
  }
  // The sheet's own normals still describe a flat plane, so they are worked out again from the
  // bent positions.
  leaf.computeVertexNormals();
  return leaf.rotateX(-rise).rotateY((2 * Math.PI * index) / count + (index % 2) * oddShift);
}

export function palmGeometry(): BufferGeometry {
  const { trunk, fronds, leaves, coconuts } = PALM;
  const parts: Part[] = [];
  // The trunk follows x = 1.3 s², y = 6.4 s, with s from 0 to 1. Each segment is as long as the
  // chord between two points of that curve, is tilted along it and centred on its middle. The
  // first leans by under 2 degrees, the last by about 21, and it ends at (1.3, 6.4), where the
  // fronds are attached.
  for (let i = 0; i < trunk.segments; i++) {
    const [from, to] = [i / trunk.segments, (i + 1) / trunk.segments];
    const dx = trunk.leanM * (to * to - from * from);
    const dy = trunk.heightM * (to - from);
    const segment = pole(0.2 - 0.06 * from, 0.24 - 0.06 * from, Math.hypot(dx, dy), 7)
      .rotateZ(-Math.atan2(dx, dy))
      .translate((trunk.leanM * (to * to + from * from)) / 2, (trunk.heightM * (from + to)) / 2, 0);
    parts.push([segment, trunk.colours[i % 2]]);
  }
  for (let i = 0; i < fronds.count; i++) {
    parts.push([frond(i).translate(trunk.leanM, trunk.heightM, 0), leaves[i % 2]]);
  }
  for (let i = 0; i < coconuts.count; i++) {
    const angle = (2 * Math.PI * i) / coconuts.count;
    const nut = new IcosahedronGeometry(coconuts.radius, 0).translate(
      trunk.leanM + coconuts.out * Math.cos(angle),
      trunk.heightM - coconuts.out,
      coconuts.out * Math.sin(angle),
    );
    parts.push([nut, coconuts.colour]);
  }
  return model(parts);
}

/** Radius, height, and height of the base above the ground. */
const PINE_CONES = [
  [2.3, 2.6, 1.3],
  [1.85, 2.3, 2.6],
  [1.4, 2, 3.8],
  [0.85, 1.8, 5],
] as const;
const PINE = { trunk: 0x5a4636, sides: 9, rings: 3, dark: 0x1f5634, light: 0x2a6a40, snow: 0xeef3fa } as const;

export function pineGeometry(snowy: boolean): BufferGeometry {
  // The entries of PINE_CONES must stay in order from the ground up, since each cone looks at the
  // base of the next to find how much of itself shows. The last one has no next and shows its full
  // height.
  const cones = PINE_CONES.map(([radius, height, baseY], i) => {
    const cone = new ConeGeometry(radius, height, PINE.sides, PINE.rings, true).translate(0, height / 2 + baseY, 0);
    // The next cone covers this one's top, and all the snow would lie under it.
    const shownM = (PINE_CONES[i + 1]?.[2] ?? baseY + height) - baseY;
    return paintFaces(cone, ({ y }) => {
      // Measured over the visible part, so covered faces can exceed 1. The lowest cone shows 1.3 m
      // of its 2.6 m: a face whose middle is 0.58 m above the base has level 0.44, which is snow
      // on a snowy tree and dark green otherwise.
      const level = (y - baseY) / shownM;
      if (snowy && level > 0.42) return PINE.snow;
      return level > 0.5 ? PINE.light : PINE.dark;
    });
  });
  const trunk = tintGeometry(pole(0.16, 0.26, 2, 6).translate(0, 1, 0), PINE.trunk);
  // The cones already carry a colour for each face, and model() would paint over them with a
  // single one, so the merge is done here.
  const merged = mergeGeometries([trunk, ...cones]);
  for (const part of [trunk, ...cones]) part.dispose();
  return merged;
}

export function deadTreeGeometry(): BufferGeometry {
  const bark = 0x16110f;
  // Each bough is tilted about its own middle and then moved so that its lower end sits inside the
  // trunk.
  return model([
    [pole(0.15, 0.3, 6, 5).translate(0, 3, 0), bark],
    [pole(0.07, 0.12, 2.6, 5).rotateZ(-0.9).translate(0.9, 4.2, 0), bark],
    [pole(0.06, 0.1, 2.2, 5).rotateZ(1).translate(-0.8, 4.9, 0), bark],
    [pole(0.04, 0.07, 1.6, 5).rotateZ(-0.5).rotateY(1.4).translate(0.2, 5.4, 0.5), bark],
  ]);
}

/** An instance's colour tints trunk and crown. */
export function cityTreeGeometry(): BufferGeometry {
  return model([
    [pole(0.1, 0.15, 2.6, 6).translate(0, 1.3, 0), 0x6a5440],
    [new IcosahedronGeometry(1.5, 1).scale(1, 0.85, 1).translate(0, 3.5, 0), 0xffffff],
    [new IcosahedronGeometry(1.05, 1).translate(0.55, 4.3, 0.3), 0xe4f0e0],
    [new IcosahedronGeometry(0.95, 1).translate(-0.6, 4, -0.35), 0xd0e2cc],
  ]);
}

export function rockGeometry(): BufferGeometry {
  // Unlike the other models here, this one gets no colour attribute and keeps its texture
  // coordinates. About half a unit of it lies below y = 0.
  return new IcosahedronGeometry(1, 0).translate(0, 0.35, 0);
}

const MOUNTAIN = { sides: 56, rings: 18, lean: 0.22, seeds: { plain: 17, snowy: 61 } } as const;

/**
 * The thresholds are tested from the top down. An undisturbed slope of the unit cone has an `up`
 * of about 0.71, so only the steep flanks of ridges fall below the limit and show dark rock.
 */
function snowyRock(level: number, up: number): number {
  if (level > 0.42) return up > 0.35 ? 0xc8d2e0 : 0x59606c;
  if (level > 0.22) return up > 0.45 ? 0xa9b5c6 : 0x4f5662;
  return 0x8d99ab;
}

function greenRock(level: number, up: number): number {
  // A steep face at this height fails the test and falls through to the bare rock colour of the
  // next line.
  if (level > 0.8 && up > 0.4) return 0xb9c3d1;
  if (level > 0.5) return up > 0.5 ? 0x3a4636 : 0x4b4a46;
  return level > 0.32 ? 0x2b3a2a : 0x1d3524;
}

/** One unit high and as wide in every direction; ridges run down from its peak. */
export function mountainGeometry(snowy: boolean): BufferGeometry {
  // The seeds are fixed for each variant. The four numbers drawn from them shift the waves below,
  // and p2 also shifts the colour bands.
  const random = seededXorshift(snowy ? MOUNTAIN.seeds.snowy : MOUNTAIN.seeds.plain);
  const [p0, p1, p2, p3] = Array.from({ length: 4 }, () => 6 * random());
  const cone = new ConeGeometry(1, 1, MOUNTAIN.sides, MOUNTAIN.rings, true).translate(0, 0.5, 0);
  const position = cone.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // The peak consists of many vertices at one point, where the angle has no meaning. Sent
    // through the waves, they could end at different heights and tear the tip open; here they all
    // move to the same spot.
    if (y > 0.999) {
      position.setX(i, MOUNTAIN.lean);
      continue;
    }
    // The waves multiply the angle by whole numbers only, so they meet without a step where it
    // jumps from π to -π.
    const angle = Math.atan2(z, x);
    const ridges =
      1 +
      0.2 * Math.sin(4 * angle + p0) +
      0.1 * Math.sin(9 * angle + p1 + 3 * y) +
      0.05 * Math.sin(21 * angle + p2 + 8 * y);
    // Only the positive half of the wave cuts in, and the cube narrows it: gullies take away 12%
    // of the radius at most.
    const radius = ridges * (1 - 0.12 * Math.max(0, Math.sin(13 * angle + p3 + 2 * y)) ** 3);
    const height = y * (1 + 0.08 * Math.sin(3 * angle + p1)) + 0.03 * Math.sin(17 * angle + 11 * y);
    // The shift grows with the height and reaches 0.22 at y = 1, in line with the peak set above.
    position.setXYZ(i, x * radius + MOUNTAIN.lean * y, height, z * radius);
  }
  const rockAt = snowy ? snowyRock : greenRock;
  const painted = paintFaces(cone, ({ x, y, z }, up, firstVertex) => {
    // The two waves move the level by up to 0.11, so that the colour bands don't run as straight
    // rings.
    const level = y + 0.07 * Math.sin(7 * Math.atan2(z, x) + p2) + 0.04 * Math.sin(40 * y);
    // Varies the brightness from triangle to triangle in a repeatable way, between 0.92 and just
    // under 1.08. First vertex 0 gives 0.92; first vertex 3 leaves a remainder of 89 and gives
    // about 1.07.
    return scaleColour(rockAt(level, up), 0.92 + (0.16 * ((firstVertex * 7919) % 97)) / 97);
  });
  // The normals still belong to the smooth cone. Without an index each triangle gets its own, so
  // the rock looks faceted.
  painted.computeVertexNormals();
  return painted;
}

const GANTRY = { steel: 0x50545c, board: 0x1f7a44, panel: 0x1a6a3a, mark: 0xe8efe8 } as const;
const STEEL_BEAMS: readonly PieceBox[] = [
  { colour: GANTRY.steel, size: [10, 0.22, 0.22], middle: [0, 6.1, 0] },
  { colour: GANTRY.steel, size: [10, 0.12, 0.12], middle: [0, 5, 0] },
];
/** Two boards, each with its panel and marks a little in front. */
const BOARDS: readonly PieceBox[] = [
  { colour: GANTRY.board, size: [3.8, 1.7, 0.16], middle: [1.6, 5.3, 0] },
  { colour: GANTRY.panel, size: [3.6, 1.5, 0.2], middle: [1.6, 5.3, 0] },
  { colour: GANTRY.mark, size: [3.3, 0.2, 0.24], middle: [1.6, 5.7, 0] },
  { colour: GANTRY.mark, size: [2.2, 0.2, 0.24], middle: [1.05, 5.1, 0] },
  { colour: GANTRY.mark, size: [0.5, 0.5, 0.24], middle: [3, 5.1, 0] },
  { colour: GANTRY.board, size: [2.6, 1.3, 0.16], middle: [-2, 5.4, 0] },
  { colour: GANTRY.mark, size: [2, 0.18, 0.24], middle: [-2, 5.6, 0] },
  { colour: GANTRY.mark, size: [1.3, 0.18, 0.24], middle: [-2.3, 5.2, 0] },
];

/** The signs over an expressway, at a point of the road and turned with it. */
export function addGantry(pieces: PieceBuilder, place: Place): void {
  // A new pole is needed for each side, because add() disposes of it. The shift to the side comes
  // before the place's turn, so the posts stay at the ends of the beams on a bend.
  for (const side of [-5, 5]) pieces.add(pole(0.16, 0.2, 6.4, 8).translate(side, 3.2, 0), GANTRY.steel, place);
  // Boards, panels and marks share the plane z = 0 and differ in depth: their faces lie 0.08, 0.1
  // and 0.12 m out, on both sides, so none coincide and flicker.
  for (const box of [...STEEL_BEAMS, ...BOARDS]) pieces.boxAt(place, box);
}
