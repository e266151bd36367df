import { Mesh, type Object3D, OrthographicCamera, PerspectiveCamera, Scene, type WebGLRenderer } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import type { BuiltCar } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { buildCarriola } from './carriolaModel';
import { type KartOwner, setCarriolaOwner, setKartDolls } from './KartDriver';

const camera = new PerspectiveCamera(60);
let kart: BuiltCar;
let owners: KartOwner[];
let gone: number;
let outdated: boolean;
let now = 1000;

const piece = (name: string) => kart.group.getObjectByName(`carriola:${name}`) as Mesh;
const drivers = () => ['piloto', 'volante', 'boneco'].filter((name) => piece(name)?.visible);

/** Draws the kart from so far away, twice, for a doll takes a moment to come. */
async function drawFrom(metres: number, eye: Object3D = camera): Promise<string[]> {
  // The first frame asks for the doll, the pause below lets its promises settle, and the second
  // frame can show it.
  for (let frame = 0; frame < 2; frame++) {
    // The step must exceed the 4 ms within which the driver ignores repeated draws.
    now += 16;
    eye.position.z = metres;
    eye.updateMatrixWorld();
    const tray = piece('cacamba');
    const view = [{} as WebGLRenderer, new Scene(), eye as PerspectiveCamera] as const;
    tray.onBeforeRender(...view, tray.geometry, tray.material as never, null as never);
    await new Promise(setImmediate);
  }
  return drivers();
}

beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  owners = [];
  gone = 0;
  outdated = false;
  kart = buildCarriola({ ...LOOK_DEFAULTS, model: 'carriola' }, 'high');
  setKartDolls(async (owner) => {
    owners.push(owner);
    const root = Object.assign(new Mesh(), { name: 'carriola:boneco' });
    // The driver only calls `dispose` and does not detach the root itself, so the doll has to
    // leave the scene here.
    const dispose = () => {
      gone++;
      root.removeFromParent();
    };
    const isOutdated = () => outdated;
    return { root, dispose, update() {}, allowed: () => true, outdated: isOutdated };
  });
});

test('close by, the owner’s doll takes the seat, and gives it back from afar', async () => {
  expect(await drawFrom(5)).toEqual(['piloto', 'volante']);
  setCarriolaOwner(kart, 'self');
  expect(await drawFrom(5, new OrthographicCamera())).toEqual(['piloto', 'volante']);
  expect(owners).toEqual([]);

  // 40 m is beyond the 38 m at which a doll is first shown, whereas a doll already visible stays
  // up to 46 m. Hence 45 m gives two answers below, depending on what was shown before.
  expect(await drawFrom(40)).toEqual(['piloto', 'volante']);
  expect(await drawFrom(30)).toEqual(['volante', 'boneco']);
  expect(await drawFrom(45)).toEqual(['volante', 'boneco']);
  expect(await drawFrom(47)).toEqual(['piloto', 'volante']);
  expect(await drawFrom(45)).toEqual(['piloto', 'volante']);
  expect(owners).toEqual(['self']);
});

test('a doll that could not be fetched is asked for again with the next approach', async () => {
  const ask = vi.fn().mockRejectedValue(new Error('offline'));
  setKartDolls(ask);
  setCarriolaOwner(kart, 'self');
  await drawFrom(5);
  expect([await drawFrom(5), ask.mock.calls.length]).toEqual([['piloto', 'volante'], 1]);
  // Only a frame from out of range clears the failed attempt; staying close does not ask again.
  await drawFrom(60);
  await drawFrom(5);
  expect(ask).toHaveBeenCalledTimes(2);
});

test('an owner who has changed their looks sits down anew', async () => {
  setCarriolaOwner(kart, 'self');
  await drawFrom(5);
  outdated = true;
  // The call runs up to its first await at once, so exactly one frame sees the outdated doll. Were
  // the flag still set in the second frame, the new doll would be dropped too.
  const seen = drawFrom(5);
  outdated = false;
  expect([await seen, gone, owners]).toEqual([['volante', 'boneco'], 1, ['self', 'self']]);
});

test('nobody is in the way of whoever looks out of the kart', async () => {
  setCarriolaOwner(kart, 'self');
  await drawFrom(5);
  const { cockpit } = kart.group.userData;
  cockpit.hide();
  expect(await drawFrom(5)).toEqual([]);
  cockpit.show();
  expect(await drawFrom(5)).toEqual(['volante', 'boneco']);
});

test('another owner brings another doll, and a kart that goes takes its doll along', async () => {
  setCarriolaOwner(kart, 'self');
  await drawFrom(5);
  const owner = { av: null };
  setCarriolaOwner(kart, owner);
  // The elements are evaluated in order, so the first one shows that the old doll was disposed by
  // the change of owner, before another frame was drawn.
  expect([gone, await drawFrom(5), owners.at(-1)]).toEqual([1, ['volante', 'boneco'], owner]);
  disposeCarModel(kart);
  expect([gone, piece('boneco')]).toEqual([2, undefined]);
});
