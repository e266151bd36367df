/**
 * The outside script that tells an ad network which campaigns bring players. It is loaded only once the visitor has
 * agreed, and nothing reaches it before. The site's pages and the game share the answer, so nobody is asked twice.
 */
import { readText, writeText } from '@/base/storage';

/** Settings of the build. Without them nothing is loaded, and nobody is asked. */
const PIXEL = {
  id: import.meta.env?.VITE_ADS_PIXEL_ID ?? '',
  script: import.meta.env?.VITE_ADS_PIXEL_SCRIPT ?? '',
} as const;

export const CONSENT_KEY = 'corvena.adsConsent';
/** The script looks up the visitor's address before it takes events, which is slow on a weak connection. */
const RETRY = { everyMs: 700, times: 20 } as const;

export type AdsConsent = 'yes' | 'no';

/** What the script and this module leave on the page for each other. */
interface PixelPage {
  tikTokPixelId?: string;
  ttq?: { track?: (event: string, data: object) => void };
  /** The script has been added. */
  __corvenaPixel?: boolean;
}
const page = globalThis as PixelPage;

export function hasPixel(): boolean {
  return PIXEL.id !== '' && PIXEL.script !== '';
}

/** Null until the player has answered. */
export function adsConsent(): AdsConsent | null {
  const answer = readText(CONSENT_KEY);
  return answer === 'yes' || answer === 'no' ? answer : null;
}

export function keepAdsConsent(answer: AdsConsent): void {
  writeText(CONSENT_KEY, answer);
}

export function loadPixel(): void {
  if (!hasPixel() || page.__corvenaPixel) return;
  page.__corvenaPixel = true;
  page.tikTokPixelId = PIXEL.id;
  document.head.append(
    Object.assign(document.createElement('script'), { src: PIXEL.script, async: true, defer: true }),
  );
}

/** Waits for the script, and gives up when it does not come. */
export function tellPixel(event: string, data: object = {}, tries = 0): void {
  if (adsConsent() !== 'yes' || !page.__corvenaPixel) return;
  if (page.ttq?.track) {
    try {
      page.ttq.track(event, data);
    } catch {
      // Its troubles are not the player's.
    }
  } else if (tries < RETRY.times) {
    setTimeout(() => tellPixel(event, data, tries + 1), RETRY.everyMs);
  }
}
