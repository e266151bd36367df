/**
 * Runs inside the page's head, before the first paint and before any module: it dresses the boot screen for the
 * running event and in the player's colour, and marks an app's launch for the opening. It can import nothing.
 */

const EVENT_CACHE_MS = 6 * 60 * 60 * 1000;
const THEME_ID = /^[a-z0-9-]{2,24}$/;
const COLOUR_ID = /^[a-z]+$/;
const OPENING_PARAMETERS = ['1', 'play', 'ios', 'android'];

function showEventTheme(): void {
  const { at, serverNow, event } = JSON.parse(localStorage.getItem('corvena.events') ?? '{}');
  const theme = event?.theme?.id;
  const ageMs = Date.now() - at;
  const running = ageMs >= 0 && ageMs < EVENT_CACHE_MS && serverNow + ageMs < event?.end;
  if (
    running &&
    typeof theme === 'string' &&
    THEME_ID.test(theme) &&
    localStorage.getItem('corvena.evVisual') !== 'off'
  ) {
    document.documentElement.classList.add(`ev-t-${theme}`);
  }
}

function showUiColour(): void {
  // Nothing is stored for violet, the default.
  const colour = localStorage.getItem('corvena.uicor') ?? '';
  if (COLOUR_ID.test(colour)) document.documentElement.dataset.uicor = colour;
}

/** Once for each launch of an app. `?app=1` shows the opening in any browser. */
function markForOpening(): void {
  const forced = OPENING_PARAMETERS.includes(new URLSearchParams(location.search).get('app') ?? '');
  if (!forced && (!navigator.userAgent.includes('CorvenaApp') || sessionStorage.getItem('corvena.appBoot'))) return;
  const { classList } = document.documentElement;
  classList.add('app-boot');
  const { motion, photo } = JSON.parse(localStorage.getItem('corvena.a11y') ?? '{}');
  if (motion === 'on' || photo) classList.add('ab-calm');
}

for (const step of [showEventTheme, showUiColour, markForOpening]) {
  try {
    step();
  } catch {
    // Storage is blocked or holds junk: the plain boot screen will do.
  }
}

export {};
