/** The boot screen's bar, which fills as the start passes its marks, and the screen's way off the page. */
import { afterTwoFrames } from '@/base/frames';
import { bootMark, onBootMark } from '@/base/perfLog';

/** Roughly each stage's share of the time on a slow phone. */
export const STAGE_WEIGHTS = {
  css: 3,
  asfalto: 2,
  game: 24,
  reflexos: 5,
  'shaders-cena': 6,
  'desenho-teste': 22,
  shaders: 3,
  'carro-shaders': 3,
  '1o-quadro': 18,
} as const;
const BOOT_WEIGHTS: Readonly<Record<string, number>> = { ...STAGE_WEIGHTS, menu: 2 };
const TOTAL_WEIGHT = Object.values(BOOT_WEIGHTS).reduce((sum, weight) => sum + weight);
/** The download is over by the time that this code runs, and it counts too. */
const DOWNLOAD_SHARE = 0.22;
const FADE_OUT_MS = 600;

export function bootBar(): void {
  const bar = document.getElementById('boot-bar');
  // The apps' opening draws a bar of its own.
  if (!bar || document.documentElement.classList.contains('app-boot')) return;
  const fill = document.createElement('span');
  fill.className = 'boot-fill';
  fill.setAttribute('aria-hidden', 'true');
  bar.prepend(fill);

  let passedWeight = 0;
  const paint = (): void => {
    fill.style.transform = `scaleX(${DOWNLOAD_SHARE + ((1 - DOWNLOAD_SHARE) * passedWeight) / TOTAL_WEIGHT})`;
  };
  afterTwoFrames(paint);
  const stopListening = onBootMark((name) => {
    if (!(name in BOOT_WEIGHTS)) return;
    passedWeight += BOOT_WEIGHTS[name];
    paint();
    if (name === 'menu') stopListening();
  });
}

export function hideBootScreen(): void {
  const screen = document.getElementById('boot');
  screen?.classList.add('done');
  bootMark('menu');
  setTimeout(() => screen?.remove(), FADE_OUT_MS);
}
