/**
 * Runs inside the page, right after the boot screen: it explains the wait while the game's code is still on its way.
 * It can import nothing, so it carries its own translations.
 */

const SLOW_AFTER_MS = 7000;
const VERY_SLOW_AFTER_MS = 18_000;
const CHECK_EVERY_MS = 1000;

const CAPTIONS: Record<string, readonly [slow: string, verySlow: string]> = {
  pt: ['Internet lenta · baixando o jogo', '1ª vez demora · depois é rápido'],
  es: ['Internet lenta · descargando el juego', 'La 1ª vez tarda · después es rápido'],
  en: ['Slow connection · downloading the game', 'First time is slow · then it is fast'],
};

function explainSlowConnection(caption: Element): void {
  const usual = caption.textContent;
  const [slow, verySlow] = CAPTIONS[navigator.language.slice(0, 2)] ?? CAPTIONS.pt;
  const startedAt = Date.now();
  const timer = setInterval(() => {
    const arrived = performance.getEntriesByName('corvena:js').length > 0 || !caption.isConnected;
    if (arrived) clearInterval(timer);
    const waitedMs = arrived ? 0 : Date.now() - startedAt;
    const apology = waitedMs < VERY_SLOW_AFTER_MS ? slow : verySlow;
    const text = waitedMs < SLOW_AFTER_MS ? usual : apology;
    // The boot screen is a live region: a write is read aloud, even of the same words.
    if (caption.textContent !== text) caption.textContent = text;
  }, CHECK_EVERY_MS);
}

const bootCaption = document.querySelector('#boot p');
if (bootCaption && 'getEntriesByName' in performance) explainSlowConnection(bootCaption);

export {};
