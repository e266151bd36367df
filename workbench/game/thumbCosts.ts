// What thumbnails cost the real game: time, what they leave on the GPU, and what they change in its next frame.
import { stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookFrom } from '@/cars/owned/pageLooks';
import { ThumbJob } from '@/cars/thumbs/ThumbJob';
import { buildThumbStudio, renderThumb } from '@/cars/thumbs/thumbStudio';
import { perfInfo, renderFrame } from '@/render/GameRenderer';
import type { SceneParams } from '../scene';
import { realNow } from './BenchClock';
import type { Drive } from './Drive';

const MODELS = ['aero', 'kaze', 'duna', 'stallion'];
const STRIPE_KINDS = 'abcdefghijk';
const MENU_WARM_S = 20;

/** No two alike, and after a while nothing in them that a cache could keep for good. */
function dressedLook(nth: number) {
  const kit = nth % 3 === 0 ? 'stock' : 'unica';
  const fa1 = stripeCode({ ...stripeDefaults(STRIPE_KINDS[nth % STRIPE_KINDS.length]), p: nth % 34 });
  const stickers = { dk: 'tovan01', dt: `N${nth}` };
  return lookFrom({ model: MODELS[nth % MODELS.length], paint: 'red', wing: kit, bumperF: kit, fa1, ...stickers });
}

function framePixels({ game: { renderer } }: Drive): Uint32Array {
  const gl = renderer.renderer.getContext();
  const pixels = new Uint32Array(gl.drawingBufferWidth * gl.drawingBufferHeight);
  // The grain moves on with every frame.
  renderer.heatTime = 0;
  renderFrame(renderer);
  gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(pixels.buffer));
  return pixels;
}

export async function thumbCosts(drive: Drive, params: SceneParams) {
  const { renderer } = drive.game;
  await drive.advance(MENU_WARM_S);
  const studio = buildThumbStudio(renderer);
  const times: number[] = [];
  const picture = async (): Promise<void> => {
    const startedAt = realNow();
    const job = new ThumbJob('', null, true, () => true);
    const result = await drive.clock.runUntil(renderThumb(studio, dressedLook(times.length), job));
    if (typeof result === 'string') throw new Error(`No picture: ${result}.`);
    times.push(realNow() - startedAt);
  };
  const heldAfter = async (count: number) => {
    for (let made = 0; made < count; made++) await picture();
    const { geometries, textures } = perfInfo(renderer);
    return { geometries, textures };
  };
  const before = await heldAfter(params.number('settling', 24));
  const after = await heldAfter(params.number('count', 100));

  // The game runs on while a car is built, so the two frames are drawn right around the studio's own draw.
  const frames: Uint32Array[] = [];
  const { scene, film } = studio;
  const { develop } = film;
  Object.defineProperty(scene, 'environmentIntensity', { get: () => 1, set: () => frames.push(framePixels(drive)) });
  film.develop = (engine) => {
    frames.push(framePixels(drive));
    return develop.call(film, engine);
  };
  await picture();
  const changedPixels = frames[0].filter((pixel, index) => pixel !== frames[1][index]).length;
  return { before, after, times, changedPixels };
}
