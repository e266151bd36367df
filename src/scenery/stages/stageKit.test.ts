import { Object3D, PerspectiveCamera, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { easeInOutCubic, easeOutBack, easeOutCubic } from '@/base/easing';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import {
  aimCamera,
  faceYaw,
  fitToSlot,
  glowStripTexture,
  iconTexture,
  softGlowTexture,
  stageBeamTexture,
} from './stageKit';
import { setStageQuality, stageOptions, stageStillUrl, weakStageDevice } from './stageOptions';

installCanvas();
afterEach(() => vi.stubGlobal('navigator', undefined));

const pixelAt = ({ image }: { image: unknown }, x: number, y: number) => [
  ...((image as HTMLCanvasElement).getContext('2d')?.getImageData(x, y, 1, 1).data ?? []),
];

function stageView() {
  const view = { camera: new PerspectiveCamera(32, 2), W: 800, H: 400 };
  view.camera.position.set(0, 2, 8);
  aimCamera(view, new Vector3(0, 0.5, 0), { x: 0.3, y: 0.1 });
  return view;
}

test('the easing curves stay put outside their range', () => {
  expect([-0.2, 0.5, 1.7].map(easeOutCubic)).toEqual([0, 0.875, 1]);
  expect([-1, 0.5, 0.75, 2].map(easeInOutCubic)).toEqual([0, 0.5, 0.9375, 1]);
  expect([0, 0.5, 3].map(easeOutBack)).toEqual([0, 1.15, 1].map((value) => expect.closeTo(value)));
});

test('the light textures fade the right way', () => {
  const beam = stageBeamTexture();
  // Row 0 has strength 0. Row 127 has strength 1, and column 32 is so near the middle that the
  // falloff still rounds to the full 210.
  expect([pixelAt(beam, 32, 0)[3], pixelAt(beam, 32, 127)[3]]).toEqual([0, 210]);
  // These two store their bottom row first.
  const [strip, glow] = [glowStripTexture(), softGlowTexture()].map(({ image }) => (image as ImageData).data);
  expect([strip[3] < 5, strip[strip.length - 1] > 220, glow[3], glow[4 * (32 * 64 + 32) + 3] > 130]).toEqual([
    true,
    true,
    0,
    true,
  ]);
});

test('an icon that does not load leaves the dark badge', async () => {
  vi.stubGlobal(
    'Image',
    class {
      decode = () => Promise.reject(new Error('broken'));
    },
  );
  // This pixel is the centre of the gradient's inner circle, so it shows the exact centre colour
  // as long as no icon is drawn over it.
  expect(pixelAt(await iconTexture('<svg', 0xff0000), 64, 56)).toEqual([0x2a, 0x21, 0x40, 255]);
});

test('an object is fitted into its slot, and never put behind the limit', () => {
  const view = stageView();
  const object = new Object3D();
  const fit = { host: { left: 100, top: 50, width: 800, height: 400 }, box: [-0.5, 0.5, 0, 1, 0, 0] } as const;
  // The offsets 0.3 and 0.1 add up to 0.4, which is not over 0.5, so aimCamera clears the view
  // offset.
  expect(view.camera.view).toBeNull();
  fitToSlot(view, object, { ...fit, slot: { left: 600, top: 250, width: 100, height: 150 } });
  object.updateMatrixWorld();
  const [foot, top] = [new Vector3(-0.5, 0, 0), new Vector3(0.5, 1, 0)].map((corner) =>
    object.localToWorld(corner).project(view.camera),
  );
  // The slot's centre is 600 − 100 + 50 = 550 and 94% of its width is 94, hence 503 to 597. The
  // foot is 250 − 50 + 150 − 4 = 346.
  expect([400 * (1 + foot.x), 400 * (1 + top.x), 200 * (1 - foot.y)].map(Math.round)).toEqual([503, 597, 346]);

  // The ray through a slot this high never meets the floor, so the object lands on the default
  // limit, and the tiny slot drives the scale to its lower bound.
  expect(fitToSlot(view, object, { ...fit, slot: { left: 400, top: 50, width: 2, height: 8 } })).toBe(0.15);
  expect(object.position.z).toBeCloseTo(-3.6);
  faceYaw(object, view.camera);
  expect(
    object.getWorldDirection(new Vector3()).angleTo(view.camera.position.clone().sub(object.position).setY(0)),
  ).toBeCloseTo(0);
});

// The two rows with a memory of 4 differ only in touch points, and the fourth row shows that touch
// alone is not enough.
test.each([
  [{ deviceMemory: 3 }, 'high', false, true],
  [{ deviceMemory: 4 }, 'low', false, false],
  [{ deviceMemory: 4, maxTouchPoints: 5 }, 'low', false, true],
  [{ maxTouchPoints: 5 }, 'medium', false, false],
  [{}, 'low', true, true],
] as const)('%o at %s with lite %s gets stills: %s', (device, quality, lite, weak) => {
  vi.stubGlobal('navigator', device);
  setStageQuality(
    () => quality,
    () => lite,
  );
  expect([weakStageDevice(), stageOptions().quality]).toEqual([weak, quality]);
});

test('without a page, a still keeps its relative address', () => {
  expect(stageStillUrl('bau')).toBe('./loja3d/bau.webp?v=dev');
});
