/**
 * The ads pixel of the site's pages outside the game, with the banner that asks for it. Until the visitor has answered,
 * events wait; they are sent after a "yes" and forgotten after a "no".
 */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText } from '@/base/storage';
import { type AdsConsent, CONSENT_KEY, hasPixel, keepAdsConsent, loadPixel, tellPixel } from './pixel';
import './pagePixel.lazy.css';

declare global {
  interface Window {
    corvenaTrack?: (event: string, data?: object) => void;
  }
}

/**
 * While the question is open, the first ten events are kept and later ones are dropped, so the
 * list cannot grow without bound on a page left unanswered.
 */
const MOST_WAITING = 10;

/** These pages are written in one language each, without the game's texts. */
const TEXTS = {
  en: {
    label: 'Ad cookies',
    reason: 'We use cookies to see where players come from and improve our ads. ',
    more: 'Learn more',
    no: 'Decline',
    yes: 'Accept',
  },
  pt: {
    label: 'Cookies de anúncio',
    reason: 'Usamos cookies para medir de onde vêm os jogadores e melhorar os anúncios. ',
    more: 'Saiba mais',
    no: 'Recusar',
    yes: 'Aceitar',
  },
} as const;

const waiting: [event: string, data?: object][] = [];

/**
 * Reads the stored answer on every call instead of remembering it, so one function serves before
 * and after the choice: it queues while the answer is null, sends after "yes" and drops after
 * "no".
 */
function corvenaTrack(event: string, data?: object): void {
  if (!hasPixel()) return;
  const answer = readText(CONSENT_KEY);
  if (answer === 'yes') tellPixel(event, data);
  else if (answer === null && waiting.length < MOST_WAITING) waiting.push([event, data]);
}

function ask(): void {
  // A page language such as "en-US" gets the English words; any other, or none, gets the
  // Portuguese ones.
  const words = /^en/i.test(document.documentElement.lang) ? TEXTS.en : TEXTS.pt;
  const banner = mountMarkup(
    html`<div class="consent" role="dialog" aria-label="${words.label}">
      <p>${words.reason}<a href="/privacidade.html">${words.more}</a></p>
      <div class="consent-actions">
        <button type="button" class="consent-no">${words.no}</button>
        <button type="button" class="consent-yes">${words.yes}</button>
      </div>
    </div>`,
    document.body,
  );
  document.body.classList.add('has-consent');
  const choose = (answer: AdsConsent) => {
    keepAdsConsent(answer);
    banner.remove();
    document.body.classList.remove('has-consent');
    // This class was set in the page's head to keep room for the banner, which is no longer
    // needed.
    document.documentElement.classList.remove('pre-consent');
    // Empties the list before the answer is looked at, so a "no" discards the events as well.
    const events = waiting.splice(0);
    if (answer === 'no') return;
    // Has to come before the loop, because tellPixel drops events until the script has been added.
    // Once it has, tellPixel itself retries until the script is ready.
    loadPixel();
    for (const event of events) corvenaTrack(...event);
  };
  for (const answer of ['no', 'yes'] as const) {
    banner.querySelector(`.consent-${answer}`)?.addEventListener('click', () => choose(answer), { once: true });
  }
}

window.corvenaTrack = corvenaTrack;
const answer = readText(CONSENT_KEY);
if (answer === 'yes') loadPixel();
else if (answer === null && hasPixel()) ask();
