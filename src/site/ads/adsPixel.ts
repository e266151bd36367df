/** The game's side of the ads pixel: when a player in a browser is asked, and which events are told. No app has one. */
import { privacyPageUrl } from '@/account/terms/termsPages';
import { setShown } from '@/base/dom/elements';
import { inAppShell, isStoreBuild } from '@/shell/appShell';
import { captureCampaign } from '../visitOrigin';
import { type AdsConsent, adsConsent, hasPixel, keepAdsConsent, loadPixel, tellPixel } from './pixel';

interface PixelItem {
  /** In reais. */
  value?: number;
  content_id?: string;
  content_name?: string;
}

let asked = false;

const inBrowser = (): boolean => !inAppShell() && !isStoreBuild();

/** At the start. Nobody is asked before the first race. */
export function initCampaignAndPixel(hasRaced: boolean): void {
  if (isStoreBuild()) return;
  captureCampaign();
  if (!inBrowser()) return;
  if (adsConsent() === 'yes') loadPixel();
  else if (hasRaced) askAdsConsent();
}

/** Once, while there is no answer. */
export function askAdsConsent(): void {
  if (asked || !hasPixel() || !inBrowser() || adsConsent()) return;
  asked = true;
  openConsent((answer) => {
    if (answer === 'yes') loadPixel();
  });
}

/**
 * The page's one question about ads. The answer is kept before it is told.
 * @param reason stands before the link to the privacy page, in place of the page's own words
 */
export function openConsent(onAnswer: (answer: AdsConsent) => void, reason = ''): void {
  const question = document.getElementById('cookie-consent');
  const words = question?.querySelector('p')?.firstChild;
  if (!question) return;
  if (reason && words instanceof Text) words.data = reason;
  question.querySelector('a')?.setAttribute('href', privacyPageUrl());
  const answered = new AbortController();
  const answer = (choice: AdsConsent) => {
    answered.abort();
    keepAdsConsent(choice);
    setShown(question, false);
    onAnswer(choice);
  };
  for (const choice of ['yes', 'no'] as const) {
    const button = document.getElementById(`cookie-${choice}`);
    button?.addEventListener('click', () => answer(choice), { signal: answered.signal });
  }
  setShown(question, true);
}

export function pixelEvent(event: string, data?: object): void {
  if (inBrowser()) tellPixel(event, data);
}

export function pixelPurchase(event: string, { value, content_id, content_name }: PixelItem = {}): void {
  const price = value === undefined ? {} : { price: value };
  pixelEvent(event, {
    ...(value !== undefined && { value, currency: 'BRL' }),
    ...(content_id && {
      contents: [{ content_id, content_name, quantity: 1, ...price }],
      content_type: 'product',
    }),
  });
}
