// The pictures of the kinds of things that are won: gold, and what can be installed on a car.
import { Group, type Mesh, MeshStandardMaterial, type Object3D, type Vector3Tuple } from 'three';
import { meshesOf } from '@/render/stage/modelFiles';
import { CONTAINERS_MODEL_URL } from '@/scenery/stages/stageOptions';
import { type PictureStudio, resized, wholeView } from './PictureStudio';
import { SHOP_TAKES } from './shopPictures';
import { stagePiece } from './stagePictures';
import { wheelPicture } from './wheelPictures';

const TRUNK_MODEL_URL = new URL('../../src/economy/trunk/model/portamalas.glb', import.meta.url).href;
const SIZE = { width: 128, height: 128 };
const FROM: Vector3Tuple = [0.4, 0.45, 1];
const PINK = 0xff2bd6;
/** Beside the middle one, and behind it. */
const PLACES: readonly Vector3Tuple[] = [
  [0, 0, 0],
  [-0.72, 0, -0.5],
  [0.72, 0, -0.5],
];

/** The parts that take the item's colour are named for it. */
const isTinted = ({ name, parent }: Object3D): boolean => /_tint$/.test(name) || /_tint$/.test(parent?.name ?? '');

async function trunkThing(name: string, tint: number): Promise<Object3D> {
  const thing = await stagePiece(TRUNK_MODEL_URL, name, tint);
  const paint = new MeshStandardMaterial({ color: tint, metalness: 0.3, roughness: 0.35 });
  for (const mesh of meshesOf(thing).filter(isTinted) as Mesh[]) mesh.material = paint;
  return thing;
}

/** As many as there are, one before the others. */
function group(things: readonly Object3D[], apart: number): Group {
  const together = new Group();
  for (const [nth, thing] of things.entries()) {
    const [x, y, z] = PLACES[nth];
    together.add(thing);
    thing.position.set(x * apart, y * apart, z * apart);
  }
  return together;
}

async function coins(): Promise<Object3D> {
  const three = await Promise.all(PLACES.map(() => stagePiece(CONTAINERS_MODEL_URL, 'moeda', 0xffc94d)));
  return group(three, 0.17);
}

const SUBJECTS: Readonly<Record<string, () => Promise<Object3D>>> = {
  gold: coins,
  neon: () => trunkThing('neon', PINK),
  paint: () => trunkThing('lata', PINK),
  paintrgb: async () =>
    group(await Promise.all([0x2fd86a, 0xff3b4a, 0x3f8cff].map((hex) => trunkThing('lata', hex))), 0.12),
  plate: () => trunkThing('placa', PINK),
};

/** Light has no shape of its own, and is painted as the shop paints it; the cabin's things are in the shop as they are. */
const PAINTED: Readonly<Record<string, `shop/${string}`>> = {
  charm: 'shop/int-charm-dice',
  horn: 'shop/int-horn-truck',
  laser: 'shop/laser-farol',
  trail: 'shop/trail-blueflame',
};

export async function rewardPicture(studio: PictureStudio, kind: string): Promise<HTMLCanvasElement> {
  if (kind === 'rim') return wheelPicture(studio, 'rally', 4);
  const painted = await SHOP_TAKES.get(PAINTED[kind])?.(studio);
  if (painted) return resized(painted, { width: SIZE.width, height: (SIZE.width * painted.height) / painted.width });
  const subject = await SUBJECTS[kind]();
  return studio.photograph(subject, wholeView(subject, FROM, SIZE), SIZE);
}
