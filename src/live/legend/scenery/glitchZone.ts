/** The scenery of a glitch zone: shards, blocks of wire, pieces of road in the air, signs that make no sense, and gems. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  type InstancedMesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PlaneGeometry,
  TetrahedronGeometry,
  Vector3,
} from 'three';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import type { GlitchZone, GlitchZoneProp, PropFrame } from '../legendRecords';
import { GemTrail } from './GemTrail';
import { GLITCH_PALETTE } from './glitchSigns';
import {
  type Dice,
  matrixOf,
  type Placement,
  PropMerger,
  PropOwner,
  paintLines,
  placeInstances,
  roadsideX,
  seededDice,
  sideBy,
} from './propKit';

/**
 * One row for each sign. Their number also sets the height of the atlas, the share of a cell and
 * the spacing along the zone.
 */
const GLITCH_SIGNS = [
  ['R0D0V1A ▒▒▒', 'km NaN'],
  ['SAÍDA', '¿¿¿ ███'],
  ['VEL. MÁX', 'undefined'],
  ['BEM-VINDO A', 'NULL'],
  ['RETORNO', 'ERR 404'],
] as const;
const SIGN_CELL = { width: 256, height: 128, paper: '#0b5a2a', ink: '#e8fff2', font: 'bold 40px monospace' } as const;
/**
 * Twice as wide as high, like a cell of 256 by 128, so the letters are not stretched.
 */
const SIGN_BOARD = { width: 4.4, height: 2.2 } as const;

/** How many of each colour, and how they bob. */
const SHARDS = { usual: 30, low: 15, radius: 1.4, bobM: 0.8, rate: 0.6, phase: 2 } as const;
const BLOCKS = { usual: 44, low: 22, colours: [0x2bff88, 0xff2bd6] } as const;
/**
 * A slab is 10 m long and a dash 3 m, so dashes centred at -3 and 2 reach from -4.5 to 3.5 and
 * stay on it.
 */
const SLABS = { count: 10, size: [6, 0.3, 10], outlines: [0xff3ddc, 0x3dffd0], dashesAt: [-3, 2] } as const;

/**
 * What the builders of one zone share. They draw from the same dice under different words, which
 * keeps their rolls apart.
 */
interface Site {
  readonly length: number;
  readonly low: boolean;
  readonly dice: Dice;
  readonly owner: PropOwner;
  readonly merger: PropMerger;
}

type Motion = (frame: PropFrame) => void;

/**
 * One scratch colour will do, since `setColorAt` copies its values into the buffer.
 */
const tint = new Color();

/** Instances of one shape, each in a colour of its own. */
function addColoured(
  { owner }: Site,
  shape: BufferGeometry,
  look: { wireframe?: boolean; side?: typeof DoubleSide },
  places: readonly (Placement & { colour: number })[],
): InstancedMesh {
  const mesh = placeInstances(owner.own(shape), owner.own(new MeshBasicMaterial(look)), places);
  places.forEach(({ colour }, i) => void mesh.setColorAt(i, tint.setHex(colour)));
  owner.group.add(mesh);
  return mesh;
}

function addShards(site: Site): Motion {
  const { dice, length, low } = site;
  // Three colours of 30 make 90 shards, or 45 on a low setting. A colour shares one phase, so its
  // shards rise and sink together.
  const shards = GLITCH_PALETTE.flatMap((colour, c) =>
    Array.from({ length: low ? SHARDS.low : SHARDS.usual }, (_, j) => ({
      x: roadsideX(sideBy(dice('ss', c, j)), 1.5 + 26 * dice('sx', c, j)),
      y: 1 + 14 * dice('sy', c, j),
      z: -length * dice('sz', c, j),
      rx: 6 * dice('ra', c, j),
      ry: 6 * dice('rb', c, j),
      s: 0.5 + 2.5 * dice('sc', c, j),
      colour,
      phase: SHARDS.phase * c,
    })),
  );
  const mesh = addColoured(site, new TetrahedronGeometry(SHARDS.radius), { side: DoubleSide }, shards);
  const { instanceMatrix } = mesh;
  return ({ time, calm }) => {
    // In calm the shards stay at the height they last had.
    if (calm) return;
    // Only the height changes, so one number is written for each shard and the turn and size in
    // its matrix are left alone.
    for (let i = 0; i < shards.length; i++) {
      const { y, phase } = shards[i];
      // The height in the matrix of instance i.
      instanceMatrix.array[16 * i + 13] = y + SHARDS.bobM * Math.sin(SHARDS.rate * time + phase);
    }
    // Without this flag three.js would not send the new heights to the graphics card.
    instanceMatrix.needsUpdate = true;
  };
}

/** Buildings of wire: every other one floats over the road. */
function addBlocks(site: Site): void {
  const { dice, length, low } = site;
  const count = low ? BLOCKS.low : BLOCKS.usual;
  // Spread evenly: 44 blocks over 3,200 m stand about 73 m apart, the first one half a step in.
  const blocks = Array.from({ length: count }, (_, i) => {
    const height = 8 + 30 * dice('bh', i);
    // A floating block is lifted by 16 m above half its height, so its underside is at 16 m
    // however tall it is.
    const floats = i % 2 === 0;
    return {
      x: floats ? (dice('bu', i) - 0.5) * 30 : roadsideX(1, 6 + 20 * dice('bx', i)),
      y: height / 2 + (floats ? 16 : 0),
      z: (-(i + 0.5) * length) / count,
      ry: (dice('br', i) - 0.5) * 0.4,
      sx: 8 + 8 * dice('bw', i),
      sy: height,
      sz: 10,
      colour: BLOCKS.colours[i % 3 === 0 ? 1 : 0],
    };
  });
  // A cube of side 1, so the scale of each place is its size in metres.
  addColoured(site, new BoxGeometry(), { wireframe: true }, blocks);
}

/** Pieces of road in the air, with their lane marks and a false outline. */
function addSlabs(site: Site): void {
  const { dice, length, owner, merger } = site;
  const asphalt = owner.own(new MeshLambertMaterial({ color: 0x2a2b30 }));
  const paint = owner.own(new MeshBasicMaterial({ color: 0xd9d6cf }));
  const box = owner.own(new BoxGeometry());
  const [sx, sy, sz] = SLABS.size;
  // Tilted by at most 0.4 radians either way. No size is kept here, because the dashes need the
  // bare position and turn.
  const slabs = Array.from({ length: SLABS.count }, (_, i) => ({
    x: (dice('ax', i) - 0.5) * 14,
    y: 7 + 5 * dice('ay', i),
    z: (-(i + 0.5) * length) / SLABS.count,
    rx: (dice('aa', i) - 0.5) * 0.8,
    rz: (dice('ab', i) - 0.5) * 0.8,
    colour: SLABS.outlines[i % 2],
  }));
  for (const slab of slabs) {
    merger.add(box, asphalt, { ...slab, sx, sy, sz });
    for (const along of SLABS.dashesAt) {
      // The offset is in the slab's own tilted frame. Its upper face is 0.15 above the middle, so
      // a dash 0.02 thick centred at 0.16 lies right on it.
      const { x, y, z } = new Vector3(0, 0.16, along).applyMatrix4(matrixOf(slab));
      merger.add(box, paint, { ...slab, x, y, z, sx: 0.16, sy: 0.02, sz: 3 });
    }
  }
  const outlines = slabs.map((slab) => ({ ...slab, sx, sy, sz }));
  // Slightly larger than the slab: scaled by 6, 0.3 and 10 it measures 6.12 by 0.48 by 10.1 m, so
  // the wire does not sink into the faces.
  addColoured(site, new BoxGeometry(1.02, 1.6, 1.01), { wireframe: true }, outlines);
}

function signAtlas() {
  const { width, height, paper, ink, font } = SIGN_CELL;
  // The cells lie one below the other: five of 128 make a canvas of 256 by 640.
  const [canvas, context] = makeCanvas(width, height * GLITCH_SIGNS.length);
  context.fillStyle = paper;
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = ink;
  context.font = font;
  GLITCH_SIGNS.forEach((lines, i) => void paintLines(context, lines, [width, height, i * height]));
  return atlasTexture(canvas);
}

/** A board that shows one cell of the atlas. */
function signBoard(cell: number): BufferGeometry {
  const board = new PlaneGeometry(SIGN_BOARD.width, SIGN_BOARD.height);
  const { uv } = board.attributes;
  const share = 1 / GLITCH_SIGNS.length;
  // Texture height runs upwards while the cells are counted from the top. With five cells, cell 0
  // covers 0.8 to 1 and cell 4 covers 0 to 0.2.
  for (let i = 0; i < uv.count; i++) uv.setY(i, 1 - (cell + 1 - uv.getY(i)) * share);
  return board;
}

function addSigns({ dice, length, owner, merger }: Site): void {
  const face = owner.own(new MeshBasicMaterial({ map: owner.own(signAtlas()) }));
  const steel = owner.own(new MeshLambertMaterial({ color: 0x55585f }));
  const post = owner.own(new CylinderGeometry(0.1, 0.1, 5, 4, 1, true));
  const x = roadsideX(1, 3.2);
  for (let i = 0; i < GLITCH_SIGNS.length; i++) {
    // In a zone of 3,200 m a sign comes every 640 m, the first at 384 and the last at 2,944.
    const z = (-(i + 0.6) * length) / GLITCH_SIGNS.length;
    merger.add(owner.own(signBoard(i)), face, { x, y: 5.4, z, ry: -0.15, rz: (dice('sr', i) - 0.5) * 0.5 });
    // The post is 5 m long and placed by its middle, so 2.5 puts its foot on the ground.
    merger.add(post, steel, { x, y: 2.5, z });
  }
}

export function buildGlitchZone(zone: GlitchZone, low: boolean, noGems: boolean): GlitchZoneProp {
  const owner = new PropOwner();
  const merger = new PropMerger();
  // Length and places count from the start of the zone, so everything is built at or behind zero
  // along z.
  const site: Site = { length: zone.end - zone.start, low, dice: seededDice(`gz${zone.k}`), owner, merger };
  const bobShards = addShards(site);
  addBlocks(site);
  addSlabs(site);
  addSigns(site);
  // Slabs and signs have only been gathered so far; this has to follow both. Shards and blocks add
  // their own meshes.
  merger.build(owner);
  // Made in either case, because `collect` asks it; `noGems` only keeps its mesh out of the scene
  // and spares its update.
  const gems = new GemTrail(zone, owner);
  if (!noGems) owner.group.add(gems.mesh);
  return {
    group: owner.group,
    collect: (px, d) => gems.collect(px, d),
    update(frame) {
      // At the start of the zone the group is at 0 and then slides towards the viewer: after 384 m
      // the first sign is level with the car.
      owner.group.position.z = frame.d - zone.start;
      bobShards(frame);
      if (!noGems) gems.update(frame);
    },
    dispose: () => owner.dispose(),
  };
}
