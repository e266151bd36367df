// Models the parts of the descent, the deep tunnel and the bridge, and writes them to the file that the game fetches.
// Run with `npx tsx scripts/models/biomas3.ts`. Parts that stand on an edge are made for the right side of the road.
import { Document, NodeIO } from '@gltf-transform/core';
import {
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  QuadraticBezierCurve3,
  Shape,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';
import { mergeGeometries, mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Biomas3PartName } from '@/road/stretches/biomeModels';
import type { Point, Size } from '@/scenery/chunk/ChunkBuilder';

type Outline = readonly (readonly [x: number, y: number])[];

const OUTPUT = 'src/road/stretches/biomas3.glb';
const SIDES = [-1, 1];
/** Barriers and railings are laid end to end in sections of this length. */
const SECTION_M = 4;
const BORE = { half: 8.8, spring: 4.8, crown: 10.2 };
const FAN = { radius: 0.6, length: 3.6, underVault: 1.6 };
const TOWER = { x: 11.6, lean: 2.4, foot: -48, top: 128 };
const GATE = { spring: 34, rise: 13, top: 51 };

const box = (size: Size, centre: Point) => new BoxGeometry(...size).translate(...centre);

/** A cross-section drawn out along z, `depth` metres about `z`. */
function prism(outline: Outline, depth: number, z = 0): BufferGeometry {
  const shape = new Shape(outline.map(([x, y]) => new Vector2(x, y)));
  return new ExtrudeGeometry(shape, { depth, bevelEnabled: false }).translate(0, 0, z - depth / 2);
}

/** Completes the right half of an outline with its mirror image. */
const mirrored = (half: Outline): Outline => [...half, ...half.map(([x, y]) => [-x, y] as const).reverse()];

const pipe = (radius: number, length: number, sides: number) =>
  new CylinderGeometry(radius, radius, length, sides, 1, true).rotateX(Math.PI / 2);

function railing(x: number, fromY: number, railsY: number[]): BufferGeometry[] {
  const topY = Math.max(...railsY);
  return [
    ...SIDES.map((end) => box([0.06, topY - fromY, 0.06], [x, (fromY + topY) / 2, (end * SECTION_M) / 4])),
    ...railsY.map((y) => pipe(y === topY ? 0.04 : 0.022, SECTION_M, 4).translate(x, y, 0)),
  ];
}

/** The tunnel's opening, from its right foot over the crown to its left, grown by `margin`. */
function arch(margin: number): Outline {
  const half = BORE.half + margin;
  const rise = BORE.crown - BORE.spring + margin;
  const curve = Array.from({ length: 25 }, (_, step) => {
    const angle = (Math.PI * step) / 24;
    return [half * Math.cos(angle), BORE.spring + rise * Math.sin(angle)] as const;
  });
  return [[half, 0], ...curve, [-half, 0]];
}

const towerX = (y: number) => TOWER.x - (TOWER.lean * y) / TOWER.top;

/** A band up one leg of the tower, narrowing from `footWidth` to `topWidth`. */
function legOutline(side: number, fromY: number, footWidth: number, topWidth: number): Outline {
  const [footX, topX] = [side * towerX(fromY), side * towerX(TOWER.top)];
  return [
    [footX - footWidth / 2, fromY],
    [footX + footWidth / 2, fromY],
    [topX + topWidth / 2, TOWER.top],
    [topX - topWidth / 2, TOWER.top],
  ];
}

/** The underside of the beam that the road passes through, from the right leg to the left, lowered by `drop`. */
function gateArch(drop: number): Outline {
  return Array.from({ length: 13 }, (_, step) => {
    const angle = (Math.PI * step) / 12;
    return [
      (towerX(GATE.spring) - 1.4 - drop) * Math.cos(angle),
      GATE.spring + (GATE.rise - drop) * Math.sin(angle),
    ] as const;
  });
}

const lampArm = new QuadraticBezierCurve3(new Vector3(0, 10, 0), new Vector3(0, 12.05, 0), new Vector3(2.8, 12.05, 0));

// biome-ignore format: one outline a line
const PARTS: Record<Biomas3PartName, BufferGeometry[]> = {
  gc_jersey: [prism([[0, 0], [0.52, 0], [0.4, 0.82], [0.2, 0.82], [0.14, 0.33], [0, 0.09]], SECTION_M - 0.04)],
  gc_grade: railing(0.3, 0.82, [1.14, 1.45]),
  pt_parapeito: railing(0.2, 0.5, [0.75, 1, 1.25]),

  ds_poste: [
    new CylinderGeometry(0.2, 0.24, 0.9, 6).translate(0, 0.45, 0),
    new CylinderGeometry(0.07, 0.14, 10, 6, 1, true).translate(0, 5, 0),
    new TubeGeometry(lampArm, 5, 0.07, 5),
    box([1, 0.12, 0.38], [3.15, 12.02, 0]),
  ],
  ds_poste_luz: [box([0.8, 0.1, 0.3], [3.15, 11.91, 0])],

  // Both hang from their origin.
  vd_cabeca: [prism(mirrored([[1.3, -3], [2.1, -2.1], [6.5, -0.9], [6.5, 0]]), 2.2)],
  vd_coluna: [prism(mirrored([[0.95, -0.9], [1.3, -0.55], [1.3, 0.55], [0.95, 0.9]]), 10, 5).rotateX(Math.PI / 2)],

  tn_ventilador: [
    pipe(FAN.radius, FAN.length, 12),
    new CylinderGeometry(FAN.radius + 0.08, FAN.radius + 0.08, 0.7, 12).rotateX(Math.PI / 2),
    ...SIDES.map((end) => box([0.5, FAN.underVault - 0.4, 0.08], [0, FAN.underVault / 2 + 0.3, end])),
  ],
  tn_ventilador_boca: SIDES.map((end) => new CircleGeometry(FAN.radius, 12).translate(0, 0, (end * FAN.length) / 2)),
  tn_nicho: [...SIDES.map((end) => box([0.3, 2.9, 0.25], [-0.15, 1.45, 1.8 * end])), box([0.36, 0.3, 4], [-0.18, 3.05, 0])],
  tn_nicho_fundo: [box([0.04, 2.9, 3.4], [-0.03, 1.45, 0])],
  tn_nicho_sos: [box([0.25, 1, 0.7], [-0.16, 1.35, 1]), box([0.9, 0.45, 0.08], [-0.5, 3.55, 1.8])],
  // A little wider than the bore, which runs through it.
  tn_portal: [prism([...arch(0.05), [-48.8, 0], [-48.8, 26], [48.8, 26], [48.8, 0]], 1.5, -0.75)],
  tn_portal_aro: [
    prism([...arch(0), ...[...arch(1.1)].reverse()], 1.6, 0.8),
    // A fan of ribs stands out from the ring, to be seen between the walls of the trench.
    ...[-3, -2, -1, 0, 1, 2, 3].map((rib) => box([0.45, 9, 1], [0, 11.6, 0.5]).rotateZ(0.17 * rib).translate(0, 4.2, 0)),
    // Buttresses and ledges break up the face around the ring.
    ...SIDES.flatMap((side) => [12, 19, 41, 48].map((x) => box([1, 26, 0.9], [side * x, 13, 0.45]))),
    ...[20.6, 25.6].map((y) => box([97.6, 0.8, 1.2], [0, y, 0.6])),
  ],

  pt_torre: [
    ...SIDES.map((side) => prism(legOutline(side, TOWER.foot, 3.8, 2.4), 5)),
    ...[-4.5, 92, 123].map((y) => box([2 * towerX(y), 3, 3], [0, y, 0])),
    prism([...gateArch(0), [-towerX(GATE.top), GATE.top], [towerX(GATE.top), GATE.top]], 3.4),
    ...SIDES.map((lean) => box([34, 1.1, 1.6], [0, 0, 0]).rotateZ(lean).translate(0, 107.5, 0)),
    ...SIDES.map((side) => new CylinderGeometry(0.2, 1.5, 1.3, 4).translate(side * towerX(TOWER.top), TOWER.top + 0.65, 0)),
  ],
  pt_torre_luz: [
    ...SIDES.map((side) => prism(legOutline(side, 3, 0.5, 0.4), 5.2)),
    prism([...gateArch(0.05), ...[...gateArch(-0.4)].reverse()], 3.6),
  ],
};

/** One indexed shape with positions and normals; the parts have no textures. */
function weld(pieces: BufferGeometry[]): BufferGeometry {
  const soups = pieces.map((piece) => (piece.index ? piece.toNonIndexed() : piece).deleteAttribute('uv'));
  return mergeVertices(mergeGeometries(soups));
}

const file = new Document();
const buffer = file.createBuffer();
const scene = file.createScene();
const vectors = (values: ArrayLike<number>) =>
  file.createAccessor('', buffer).setType('VEC3').setArray(new Float32Array(values));

for (const [name, pieces] of Object.entries(PARTS)) {
  const { attributes, index } = weld(pieces);
  const primitive = file
    .createPrimitive()
    .setAttribute('POSITION', vectors(attributes.position.array))
    .setAttribute('NORMAL', vectors(attributes.normal.array))
    .setIndices(file.createAccessor('', buffer).setArray(new Uint16Array(index?.array ?? [])));
  scene.addChild(file.createNode(name).setMesh(file.createMesh().addPrimitive(primitive)));
}
file.getRoot().setDefaultScene(scene);
await new NodeIO().write(OUTPUT, file);
