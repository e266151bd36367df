// Models the petrol station behind the summary, bakes its light into vertex colours and writes the file that the game
// fetches. Run with `npx tsx scripts/models/posto.ts`.
import { Document, NodeIO } from '@gltf-transform/core';
import { MathUtils } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { BakedSet, CAR, SET_YAW } from './posto/BakedSet';
import { addGround } from './posto/ground';
import { addShop } from './posto/shop';
import { addStation } from './posto/station';
import { addSurroundings } from './posto/surroundings';

const OUTPUT = 'src/scenery/stages/posto.glb';
const FULL_COLOUR = 0xffff;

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
  const colours = Uint16Array.from(attributes.color.array, (value) => MathUtils.clamp(value, 0, 1) * FULL_COLOUR);
  const primitive = file
    .createPrimitive()
    .setMaterial(name.endsWith('luz') ? materials.glow : materials.base)
    .setAttribute('POSITION', vectors().setArray(new Float32Array(attributes.position.array)))
    .setAttribute('COLOR_0', vectors().setArray(colours).setNormalized(true))
    .setIndices(file.createAccessor('', buffer).setArray(new Uint16Array(index?.array ?? [])));
  scene.addChild(file.createNode(name).setMesh(file.createMesh().addPrimitive(primitive)));
}
file.getRoot().setDefaultScene(scene);
await new NodeIO().write(OUTPUT, file);
