// Models the petrol station behind the summary, bakes its light into vertex colours and writes the file that the game
// fetches. Run with `npx tsx scripts/models/posto.ts`.
import { Document, NodeIO, VertexLayout } from '@gltf-transform/core';
import { MathUtils } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { BakedSet, CAR, SET_YAW } from './posto/BakedSet';
import { addGround } from './posto/ground';
import { addShop } from './posto/shop';
import { addStation } from './posto/station';
import { addSurroundings } from './posto/surroundings';

const OUTPUT = 'src/scenery/stages/posto.glb';
const FULL_COLOUR = 0xffff;
/** Finer steps than these cannot be seen, and would make the compressed file half as large again. */
const STEPS = { metres: 1 / 512, colour: 16 } as const;

const inSteps = (value: number, step: number) => step * Math.round(value / step);

const set = new BakedSet();
for (const add of [addStation, addShop, addSurroundings, addGround]) add(set);

const file = new Document();
const buffer = file.createBuffer();
const scene = file.createScene();
const materials = { base: file.createMaterial('base'), glow: file.createMaterial('glow') };
const vectors = () => file.createAccessor('', buffer).setType('VEC3');

for (const [name, pieces] of set.bake()) {
  // The game turns the whole file half a turn.
  const { attributes, index } = mergeGeometries(pieces)
    .translate(-CAR.x, 0, -CAR.z)
    .rotateY(SET_YAW + Math.PI);
  const places = Float32Array.from(attributes.position.array, (value) => inSteps(value, STEPS.metres));
  const colours = Uint16Array.from(attributes.color.array, (value) =>
    Math.min(FULL_COLOUR, inSteps(MathUtils.clamp(value, 0, 1) * FULL_COLOUR, STEPS.colour)),
  );
  const primitive = file
    .createPrimitive()
    .setMaterial(name.endsWith('luz') ? materials.glow : materials.base)
    .setAttribute('POSITION', vectors().setArray(places))
    .setAttribute('COLOR_0', vectors().setArray(colours).setNormalized(true))
    .setIndices(file.createAccessor('', buffer).setArray(new Uint16Array(index?.array ?? [])));
  scene.addChild(file.createNode(name).setMesh(file.createMesh().addPrimitive(primitive)));
}
file.getRoot().setDefaultScene(scene);
await new NodeIO().setVertexLayout(VertexLayout.SEPARATE).write(OUTPUT, file);
