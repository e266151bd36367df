import { MeshPhysicalMaterial, PerspectiveCamera } from 'three';
import { expect, test, vi } from 'vitest';
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { chooseDetail, RivalDetail, setLite, warmLites } from './rivalDetail';
import { StreetRival } from './streetRivalCars';

installCanvas();

const rival = new StreetRival('aero', buildPlayerModel(LOOK_DEFAULTS, 'low', { far: true, density: 'micro' }));
const materials = () => meshesUnder(rival.build.group).map(({ material }) => material);

test('a rival turns lite only once its shaders are compiled at every level, and turns back whole', async () => {
  const full = materials();
  const detail = new RivalDetail();
  const levels: unknown[] = [];
  const warmUp = async (succeeds: boolean) => {
    // `push` returns the new length, so the comparison is always true and `succeeds` alone decides
    // the answer.
    detail.warmLite = async () => levels.push(rival.build.far?.tier) > 0 && succeeds;
    // A failed warm-up blocks the next for 3000 ms; zero lets it start at once.
    detail.retryAt = 0;
    warmLites(detail, [rival]);
    // `warming` is set before `warmLites` returns, so this cannot pass too early.
    await vi.waitUntil(() => !detail.warming);
  };
  setLite(detail, [rival], true);
  await warmUp(false);
  expect(materials()).toEqual(full);

  await warmUp(true);
  // The failed run stopped after level 0; the second went through 0 and 2.
  expect(levels).toEqual([0, 0, 2]);
  expect(materials().some((material) => material instanceof MeshPhysicalMaterial)).toBe(false);
  setLite(detail, [rival], false);
  expect(materials()).toEqual(full);
});

test('far down the road it is its hull', () => {
  const detail = Object.assign(new RivalDetail(), { camera: new PerspectiveCamera(60), viewportHeight: 400 });
  const levels = [-8, -60, -8].map((z) => {
    rival.group.position.z = z;
    chooseDetail(detail, rival);
    return rival.build.far?.tier;
  });
  expect(levels).toEqual([0, 2, 0]);
});
