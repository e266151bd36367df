// What thumbnails of dressed cars cost: time, and what they leave on the GPU once the caches have filled.
import { ThumbJob } from '@/cars/thumbs/ThumbJob';
import { buildThumbStudio, renderThumb } from '@/cars/thumbs/thumbStudio';
import { dressedLook } from '../../game/measures/dressedLook';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

export default {
  about: 'Makes thumbnails and counts what stays behind: settling (how many first), count',
  async show(params) {
    const renderer = plainRenderer();
    const studio = buildThumbStudio({ renderer, quality: 'low' });
    const times: number[] = [];
    const heldAfter = async (count: number) => {
      for (let made = 0; made < count; made++) {
        const startedAt = performance.now();
        const result = await renderThumb(studio, dressedLook(times.length), new ThumbJob('', () => true, null, true));
        if (typeof result === 'string') throw new Error(`No picture: ${result}.`);
        times.push(performance.now() - startedAt);
      }
      return { ...renderer.info.memory };
    };
    // Both end on the same model with the same kit.
    const before = await heldAfter(params.number('settling', 48));
    return { before, after: await heldAfter(params.number('count', 108)), times };
  },
} satisfies Scene;
