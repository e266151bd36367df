// Models the coin and the gem that fly into the wallet, and writes the file that the game fetches. Both are 0.26 across
// and face +z. Run with `npx tsx scripts/models/prizes.ts`.
import { Document, NodeIO } from '@gltf-transform/core';
import { type BufferGeometry, Color, ExtrudeGeometry, LatheGeometry, Shape, Vector2 } from 'three';

const OUTPUT = 'src/scenery/stages/premios.glb';
const RADIUS = 0.13;

interface Piece {
  shape: BufferGeometry;
  /** Its triangles take these in turn, two at a time. */
  colours: readonly number[];
}

/** Roughness, metalness and kind. Little metal: over the page there is hardly anything for it to mirror. */
const SURFACE = { gold: [0.36, 0.12, 7], gem: [0.12, 0.1, 7] } as const;

/** Turned about the upright axis. The profile is in radii, from the bottom up. */
function turned(sides: number, ...profile: [out: number, up: number][]): BufferGeometry {
  const points = profile.map(([out, up]) => new Vector2(out, up).multiplyScalar(RADIUS));
  return new LatheGeometry(points, sides);
}

/** The curve marker's arrow, struck through the coin so that it stands out on both sides. */
function chevron(leftAt: number): BufferGeometry {
  // biome-ignore format: an outline
  const outline = [[0, -0.42], [0.24, -0.42], [0.52, 0], [0.24, 0.42], [0, 0.42], [0.28, 0]];
  const shape = new Shape(outline.map(([x, y]) => new Vector2(x + leftAt, y).multiplyScalar(RADIUS)));
  const depth = 0.27 * RADIUS;
  return new ExtrudeGeometry(shape, { depth, bevelEnabled: false }).translate(0, 0, -depth / 2);
}

function coin(): Piece[] {
  const upright = (...profile: [number, number][]) => turned(20, ...profile).rotateX(Math.PI / 2);
  return [
    { shape: upright([0, -0.08], [0.76, -0.08]), colours: [0xffbe22] },
    { shape: upright([0.76, 0.08], [0, 0.08]), colours: [0xffbe22] },
    { shape: upright([0.76, -0.08], [0.82, -0.15], [0.95, -0.15], [1, -0.1]), colours: [0xffe066] },
    { shape: upright([1, 0.1], [0.95, 0.15], [0.82, 0.15], [0.76, 0.08]), colours: [0xffe066] },
    { shape: upright([1, -0.1], [1, 0.1]), colours: [0xffc94d, 0xc98a14] },
    { shape: chevron(-0.44), colours: [0xffe6a3] },
    { shape: chevron(-0.02), colours: [0xffe6a3] },
  ];
}

function gem(): Piece[] {
  return [
    { shape: turned(8, [0, -0.95], [1, 0.2]), colours: [0x3f9fd0, 0x8fe4ff] },
    { shape: turned(8, [1, 0.2], [1, 0.27]), colours: [0xe6fbff] },
    { shape: turned(8, [1, 0.27], [0.56, 0.72]), colours: [0xb9f0ff, 0x62c8f2] },
    { shape: turned(8, [0.56, 0.72], [0, 0.72]), colours: [0xe6fbff] },
  ];
}

const file = new Document();
const buffer = file.createBuffer();
const scene = file.createScene();
const material = file.createMaterial('base');
const vectors = (values: number[]) =>
  file.createAccessor('', buffer).setType('VEC3').setArray(new Float32Array(values));

function addModel(name: string, pieces: readonly Piece[], surface: readonly number[]): void {
  const corners = pieces.flatMap(({ shape, colours }) => {
    const { position } = (shape.index ? shape.toNonIndexed() : shape).attributes;
    return Array.from({ length: position.count }, (_, corner) => ({
      at: [position.getX(corner), position.getY(corner), position.getZ(corner)],
      colour: new Color(colours[Math.floor(corner / 6) % colours.length]).toArray(),
    }));
  });
  const primitive = file
    .createPrimitive()
    .setMaterial(material)
    .setAttribute('POSITION', vectors(corners.flatMap(({ at }) => at)))
    .setAttribute('COLOR_0', vectors(corners.flatMap(({ colour }) => colour)))
    .setAttribute('_MAT', vectors(corners.flatMap(() => surface)));
  scene.addChild(file.createNode(name).setMesh(file.createMesh().addPrimitive(primitive)));
}

addModel('moeda', coin(), SURFACE.gold);
addModel('diamante', gem(), SURFACE.gem);
file.getRoot().setDefaultScene(scene);
await new NodeIO().write(OUTPUT, file);
