/** What a picture is drawn on, and its way from there into a small file. Twice the size does for multisampling. */
import { SRGBColorSpace, type WebGLRenderer, WebGLRenderTarget } from 'three';
import { treatAsScreen } from '@/render/engineInternals';
import { flippedBytes } from '@/render/textures/byteImages';
import { halveCanvas, makeCanvas } from '@/render/textures/canvasTextures';

export const PICTURE = { width: 360, height: 210, type: 'image/webp', quality: 0.86 } as const;
const FILM = { width: 2 * PICTURE.width, height: 2 * PICTURE.height } as const;

function dataUrlOf(file: Blob): Promise<unknown> {
  return new Promise((done) => {
    const reader = new FileReader();
    reader.onloadend = () => done(reader.result);
    reader.readAsDataURL(file);
  });
}

export class ThumbFilm {
  readonly target = treatAsScreen(new WebGLRenderTarget(FILM.width, FILM.height, { colorSpace: SRGBColorSpace }));

  /** Reads what was drawn without holding up the GPU. Answers a data URL, if the browser's encoder gives one. */
  async develop(engine: WebGLRenderer): Promise<unknown> {
    const { width, height } = FILM;
    const data = new Uint8ClampedArray(width * height * 4);
    await engine.readRenderTargetPixelsAsync(this.target, 0, 0, width, height, data);
    const [canvas, context] = makeCanvas(width, height);
    const image = context.createImageData(width, height);
    image.data.set(flippedBytes({ width, height, data }));
    context.putImageData(image, 0, 0);
    const picture = halveCanvas(canvas);
    const file = await new Promise<Blob | null>((done) => picture.toBlob(done, PICTURE.type, PICTURE.quality));
    return file && dataUrlOf(file);
  }
}
