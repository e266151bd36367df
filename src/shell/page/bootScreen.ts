/**
 * Runs inside the page, right after the boot screen: it explains the wait while the game's code is still on its way,
 * and shows a phone the way to the app. It can import nothing, so it carries its own translations.
 */

const SLOW_AFTER_MS = 7000;
const VERY_SLOW_AFTER_MS = 18_000;
const CHECK_EVERY_MS = 1000;
const APP_LINK_AFTER_MS = 10_000;

const CAPTIONS: Record<string, readonly [usual: string, slow: string, verySlow: string]> = {
  pt: ['Preparando a pista', 'Internet lenta · baixando o jogo', '1ª vez demora · depois é rápido'],
  es: ['Preparando la pista', 'Internet lenta · descargando el juego', 'La 1.ª vez tarda · después es rápido'],
  en: ['Getting the road ready', 'Slow connection · downloading the game', 'First time is slow · then it is fast'],
};

const APP_LINK_TEXTS: Record<string, Readonly<Record<'lead' | 'ios' | 'android', string>>> = {
  pt: { lead: 'Prefere o app? ', ios: 'Baixar na App Store', android: 'Baixar app Android' },
  es: { lead: '¿Prefieres la app? ', ios: 'Descargar en App Store', android: 'Descargar app Android' },
  en: { lead: 'Prefer the app? ', ios: 'Get it on the App Store', android: 'Get the Android app' },
};
const APP_PAGES = { ios: import.meta.env.VITE_APP_STORE_URL, android: import.meta.env.VITE_PLAY_URL && './baixar/' };

const language = navigator.language.slice(0, 2);
const { userAgent = '', maxTouchPoints } = navigator;

function explainSlowConnection(caption: Element): void {
  const [usual, slow, verySlow] = CAPTIONS[language] ?? CAPTIONS.pt;
  const startedAt = Date.now();
  // The boot screen is a live region: a write is read aloud, even of the same words.
  const say = (text: string): void => {
    if (caption.textContent !== text) caption.textContent = text;
  };
  say(usual);
  const timer = setInterval(() => {
    const arrived = performance.getEntriesByName('corvena:js').length > 0 || !caption.isConnected;
    if (arrived) clearInterval(timer);
    const waitedMs = arrived ? 0 : Date.now() - startedAt;
    const apology = waitedMs < VERY_SLOW_AFTER_MS ? slow : verySlow;
    say(waitedMs < SLOW_AFTER_MS ? usual : apology);
  }, CHECK_EVERY_MS);
}

function offerApp(screen: Element): void {
  // An iPad poses as a Macintosh.
  const isIos = /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
  const phone = isIos ? 'ios' : /android/i.test(userAgent) && 'android';
  if (!phone || !APP_PAGES[phone] || userAgent.includes('CorvenaApp') || screen.classList.contains('done')) return;
  const texts = APP_LINK_TEXTS[language] ?? APP_LINK_TEXTS.pt;
  const link = Object.assign(document.createElement('a'), { className: 'cv-sec boot-app', href: APP_PAGES[phone] });
  if (isIos) {
    link.target = '_blank';
    link.rel = 'noopener';
  }
  link.textContent = texts.lead + texts[phone];
  link.addEventListener('click', () => (globalThis as { nfx?: (step: string) => void }).nfx?.('lapp'));
  screen.append(link);
}

const bootScreen = document.getElementById('boot');
const bootCaption = document.getElementById('boot-caption');
// An app carries the game inside it: there is no download to wait for.
if (bootScreen && bootCaption && !document.documentElement.classList.contains('app-boot')) {
  if ('getEntriesByName' in performance) explainSlowConnection(bootCaption);
  setTimeout(() => offerApp(bootScreen), APP_LINK_AFTER_MS);
}

export {};
