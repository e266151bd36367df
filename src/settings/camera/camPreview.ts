/** The drive that the camera's preview plays over and over: up to speed, a burst of nitro, and back. */
import { elById } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { clamp, msToKmh, smoothstep } from '@/base/maths';
import type { Game } from '@/core/Game';
import { animateWhileSeen } from '../previewLoop';
import type { BlockView } from '../rows/rowKinds';
import { paintWords } from '../rows/rowViews';
import { CamPreviewPainter, type DemoDrive } from './CamPreviewPainter';
import { cameraOf } from './playerCamera';

const DEMO = { seconds: 8, startSpeed: 22, cruiseGain: 36, nitroGain: 40, namesNitroFrom: 0.3 } as const;
/** From when to when of the drive each part of it sets in, and lets go again. */
const TIMES = { cruise: [0, 2], nitro: [4.5, 5], nitroOff: [6, 6.6], surge: [4.5, 5.4], surgeOff: [6, 7.6] } as const;
/** The picture has the window's shape, so that it frames the road as the race will. */
const SIZE = {
  aspect: [0.45, 2.4],
  heightPx: [160, 320],
  windowShare: 0.36,
  usualWidthPx: 300,
  mostDensity: 2,
} as const;
const ACCENT_EVERY_S = 2;

export function mountCamPreview(root: HTMLElement, game: Game): BlockView {
  setHtml(
    root,
    html`<figure><canvas id="cam-canvas"></canvas>
      <figcaption><span class="kicker" data-words="cfg.cam.preview"></span><span id="cam-kmh"></span></figcaption>
    </figure>`,
  );
  const canvas = elById<HTMLCanvasElement>('cam-canvas');
  const label = elById('cam-kmh');
  const painter = new CamPreviewPainter(canvas);
  const drive: DemoDrive = { x: 0, steer: 0, speed: 0, boost: 0, scrollM: 0 };
  let clock = 0;
  let accentAge = 0;

  const fit = (): void => painter.setAspect(fitCanvas(canvas, root.clientWidth || SIZE.usualWidthPx));
  // The picture changes the height of what is watched, which a browser reports when it happens within the same frame.
  new ResizeObserver(() => requestAnimationFrame(fit)).observe(root);
  addEventListener('resize', fit);
  animateWhileSeen(root, (dt) => {
    clock = (clock + dt) % DEMO.seconds;
    accentAge = dt === 0 || accentAge > ACCENT_EVERY_S ? 0 : accentAge + dt;
    if (accentAge === 0) painter.setAccent(getComputedStyle(root).getPropertyValue('--accent').trim());
    playDemo(drive, clock, dt);
    setText(label, `${drive.boost > DEMO.namesNitroFrom ? 'Nitro · ' : ''}${Math.round(msToKmh(drive.speed))} km/h`);
    painter.draw(drive);
  });
  return {
    paint() {
      paintWords(root);
      painter.setCamera(cameraOf(game));
    },
  };
}

function playDemo(drive: DemoDrive, at: number, dt: number): void {
  const surge = smoothstep(...TIMES.surge, at) * (1 - smoothstep(...TIMES.surgeOff, at));
  drive.speed = DEMO.startSpeed + DEMO.cruiseGain * smoothstep(...TIMES.cruise, at) + DEMO.nitroGain * surge;
  drive.boost = smoothstep(...TIMES.nitro, at) * (1 - smoothstep(...TIMES.nitroOff, at));
  drive.scrollM += drive.speed * dt;
}

/** Answers the picture's aspect. */
function fitCanvas(canvas: HTMLCanvasElement, roomPx: number): number {
  const aspect = clamp(innerWidth / innerHeight, ...SIZE.aspect);
  const height = Math.min(roomPx / aspect, clamp(SIZE.windowShare * innerHeight, ...SIZE.heightPx));
  const density = Math.min(SIZE.mostDensity, devicePixelRatio);
  for (const [side, length] of [
    ['width', height * aspect],
    ['height', height],
  ] as const) {
    const pixels = Math.round(length * density);
    canvas.style[side] = `${length}px`;
    if (canvas[side] !== pixels) canvas[side] = pixels;
  }
  return aspect;
}
