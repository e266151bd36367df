/**
 * A picture of the game as the player sees it, for a bug report. The 3D view can be copied from its canvas; the
 * interface over it cannot be read back from the page, so `pagePainter` paints it again.
 */
import { screenBox } from '@/base/dom/screenBox';
import { drawingSurface, encodeUnderBudget, LONGEST_SIDE_PX, type ShotImage } from './imageFile';
import { type PageHook, paintPage } from './pagePainter';

const NIGHT = '#07070c';
const PROBE = { px: 8, frames: 14 } as const;

type Surface = CanvasRenderingContext2D;

let running: Promise<ShotImage | null> | null = null;

/**
 * Never rejects. Whoever asks while a picture is being taken gets that one.
 * @param without elements that are left out, with all that they hold
 * @param hook changes the page for the picture
 */
export function captureBugShot(without: readonly (Element | null)[], hook?: PageHook): Promise<ShotImage | null> {
  running ??= capture(without, hook)
    .catch(() => null)
    .finally(() => {
      running = null;
    });
  return running;
}

async function capture(without: readonly (Element | null)[], hook?: PageHook): Promise<ShotImage | null> {
  const [width, height] = [innerWidth, innerHeight];
  if (!width || !height) return null;
  const scale = Math.min(Math.max(1, devicePixelRatio || 1), LONGEST_SIDE_PX / Math.max(width, height));
  const layer = (fill?: string) => drawingSurface(width * scale, height * scale, fill);

  const canvas = document.querySelector<HTMLCanvasElement>('canvas#game');
  const frame = layer(NIGHT);
  const hasFrame = canvas !== null && (await grabCanvasFrame(canvas, frame, scale));
  const [interfaceLayer, pictures] = [layer(), layer()];
  const isPainted = await paintPage(
    { surface: interfaceLayer, pictures, scale, canvas, frame: hasFrame ? frame.canvas : null, without },
    hook,
  ).then(
    () => true,
    () => false,
  );

  const tries = isPainted ? [[interfaceLayer, pictures], [interfaceLayer]] : [];
  if (hasFrame) tries.push([frame]);
  for (const layers of tries) {
    const shot = await compose(layers, layer(NIGHT)).catch(() => null);
    if (shot) return shot;
  }
  return null;
}

/** Rejects when a picture from another site has made a layer unreadable. */
async function compose(layers: readonly Surface[], whole: Surface): Promise<ShotImage | null> {
  for (const { canvas } of layers) whole.drawImage(canvas, 0, 0);
  return encodeUnderBudget(whole);
}

/**
 * The drawing buffer can be read only in the frame that drew it, and a frame may be skipped: then it reads black, and
 * the next one is tried.
 */
async function grabCanvasFrame(source: HTMLCanvasElement, target: Surface, scale: number): Promise<boolean> {
  if (source.width === 0 || source.height === 0) return false;
  const { px } = PROBE;
  const probe = drawingSurface(px, px);
  for (let tried = 0; tried < PROBE.frames; tried++) {
    await new Promise(requestAnimationFrame);
    try {
      probe.drawImage(source, 0, 0, px, px);
      const { data } = probe.getImageData(0, 0, px, px);
      if (!data.some((value, index) => index % 4 < 3 && value > 0)) continue;
      const { left, top, width, height } = screenBox(source);
      target.drawImage(source, left * scale, top * scale, width * scale, height * scale);
      return true;
    } catch {
      return false;
    }
  }
  return false;
}
