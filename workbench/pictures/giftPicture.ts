// The gift of cars: the hero of the card that asks for a new version, and of the sheet that gives a pack away.
import { Group, type Vector3Tuple } from 'three';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { PACK_MODELS } from '@/cars/catalogue/modelIds';
import { lookFrom } from '@/cars/owned/pageLooks';
import { PRIZES_MODEL_URL } from '@/scenery/stages/stageOptions';
import { type PictureStudio, wholeView } from './PictureStudio';
import { stagePiece } from './stagePictures';

const SIZE = { width: 960, height: 384 };
const FROM: Vector3Tuple = [0, 0.3, -1];
const GIFT = { height: 1.9, z: -3.1, glow: 0xffd98a } as const;
/** The first car of each pack, from left to right as they are seen. */
const PARKED = [
  { pack: 'br', paint: 'yellow', x: 3.3, z: 2.3, turn: 0.55 },
  { pack: 'jdm', paint: 'red', x: 1.75, z: -0.6, turn: 0.35 },
  { pack: 'de', paint: 'silver', x: -1.75, z: -0.6, turn: -0.35 },
  { pack: 'us', paint: 'navy', x: -3.3, z: 2.3, turn: -0.55 },
] as const;

export async function giftPicture(studio: PictureStudio): Promise<HTMLCanvasElement> {
  const scene = new Group();
  const cars = PARKED.map(({ pack, paint, x, z, turn }) => {
    const car = buildPlayerModel(
      lookFrom({ model: PACK_MODELS[pack][0], paint, wheels: 'silver', neon: 'off' }),
      'high',
    );
    car.glow.visible = car.reflection.visible = false;
    car.group.position.set(x, 0, z);
    car.group.rotation.y = turn;
    scene.add(car.group);
    return car;
  });
  const gift = await stagePiece(PRIZES_MODEL_URL, 'presente', GIFT.glow);
  gift.scale.setScalar(GIFT.height);
  gift.position.z = GIFT.z;
  scene.add(gift);
  const picture = studio.photograph(scene, wholeView(scene, FROM, SIZE), SIZE);
  for (const car of cars) disposeCarModel(car);
  return picture;
}
