/** What the start waits for. Every wait is capped: a slow or missing file delays the game, and never blocks it. */
import { afterTwoFrames } from '@/base/frames';
import { settledWithin } from '@/render/warmup/timeLimit';

const CAPS = { sheetMs: 20_000, fontsMs: 1200 } as const;
/** The faces of the lobby and of the lettering on cars and signs. */
const BOOT_FONTS = [
  '800 20px "Barlow Condensed"',
  '700 20px "Barlow Condensed"',
  '600 20px "Barlow Condensed"',
  '500 16px Barlow',
];

export function twoFrames(): Promise<void> {
  return new Promise(afterTwoFrames);
}

/** The page asks for its sheets as "print", so that they do not hold up the boot screen. */
export async function bootSheets(): Promise<void> {
  await Promise.all([...document.querySelectorAll<HTMLLinkElement>('link[data-boot-css]')].map(applySheet));
}

async function applySheet(link: HTMLLinkElement): Promise<void> {
  if (link.media !== 'all' && !link.sheet) {
    const arrival = new Promise((resolve) => {
      link.addEventListener('load', resolve);
      link.addEventListener('error', resolve);
    });
    await settledWithin(arrival, CAPS.sheetMs);
  }
  link.media = 'all';
}

export function bootFonts(): Promise<void> {
  return settledWithin(Promise.allSettled(BOOT_FONTS.map((font) => document.fonts?.load(font))), CAPS.fontsMs);
}
