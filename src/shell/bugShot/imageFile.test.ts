// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

const KB = 1024;

/** A browser whose pictures weigh what `weigh` says. */
async function encoderOf(weigh: (width: number, quality: number) => number, writesWebp = true) {
  const asked: string[] = [];
  // Only what `drawingSurface` and `encodeUnderBudget` touch is stood in for, and `canvas` must be
  // the real element because its width is what `weigh` receives.
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (this: HTMLCanvasElement) {
    return { canvas: this, drawImage() {}, fillRect() {} } as never;
  });
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(function (this: HTMLCanvasElement, take, type, q) {
    asked.push(`${type?.slice(6)} ${q} ${this.width}`);
    const bytes = new Uint8Array(weigh(this.width, Number(q)));
    // An encoder that lacks WebP answers with a PNG instead of failing, and the blob's type is the
    // only sign of it.
    take(new Blob([bytes], { type: writesWebp ? type : type?.replace('webp', 'png') }));
  });
  // Imported here, after `resetModules`, so that each test starts with a module that has not yet
  // learnt whether WebP can be written.
  const { drawingSurface, encodeUnderBudget } = await import('./imageFile');
  return { asked, encode: () => encodeUnderBudget(drawingSurface(1000, 500)) };
}

beforeEach(() => {
  vi.resetModules();
  vi.restoreAllMocks();
});

// Both limits are inclusive: 150 KB passes at once, 195 KB only after the third quality. Four
// sizes at three qualities make the 12 tries.
test.each([
  ['light enough at a lower quality', (_: number, quality: number) => (quality > 0.6 ? 151 : 150) * KB, 1000, 2],
  ['a little too heavy at the lowest', () => 195 * KB, 1000, 3],
  ['light enough once smaller', (width: number) => (width > 800 ? 196 : 150) * KB, 800, 4],
  ['too heavy at any size', () => 196 * KB, undefined, 12],
])('a picture %s', async (_, weigh, width, tries) => {
  const { asked, encode } = await encoderOf(weigh);
  expect((await encode())?.w).toBe(width);
  expect(asked).toHaveLength(tries);
});

test('a browser that cannot write WebP is asked for it only once', async () => {
  const { asked, encode } = await encoderOf(() => KB, false);
  await encode();
  await encode();
  expect(asked).toEqual(['webp 0.72 1000', 'jpeg 0.72 1000', 'jpeg 0.72 1000']);
});
