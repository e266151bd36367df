/**
 * Keeps the lobby readable on every screen: one scale factor for all of its columns, and style variables that say
 * where the free middle is. Everything is measured and written in one pass per frame at most.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { clamp } from '@/base/maths';
import { onBootMark } from '@/base/perfLog';
import { isIosDevice, mediaQuery } from '@/shell/device';
import { requestViewportFix } from '@/shell/page/viewportFix';

/** The viewport at which the lobby has its natural size, and how far it may grow. */
const ZOOM = {
  min: 0.78,
  lying: { width: 640, height: 360, max: 2.2 },
  upright: { width: 390, height: 700, max: 1.35 },
} as const;
/** Kept free between the top bar and the side column's first card. */
const CARD_GAP_PX = 8;
/** What a note in the dock gives up, one after the other, until its words fit. */
const SHORTER_NOTES = ['short', 'tiny', 'off'] as const;
/**
 * What gives way when the side column is full, one step after the other. The event's switch hangs over the column, below
 * the top bar, and so do the keys that a new player reads. Some steps are also taken for a friend's sake.
 */
const LOBBY_FIT_ORDER = [
  { id: 'rot-hint', fit: 'off', forFriends: true },
  { id: 'rm-card-menu', fit: 'off', forFriends: true },
  { id: 'menu-keys', fit: 'off', forFriends: false },
  { id: 'night-note', fit: 'off', forFriends: true },
  { id: 'lvs-banner', fit: 'min', forFriends: true },
  { id: 'cm-peek', fit: 'min', forFriends: true },
  { id: 'fgoals', fit: 'min', forFriends: true },
  { id: 'cm-peek', fit: 'off', forFriends: true },
  { id: 'duo-banner', fit: 'off', forFriends: true },
  { id: 'ev-vis', fit: 'off', forFriends: false },
  { id: 'lvs-banner', fit: 'tiny', forFriends: true },
  { id: 'rk-mbar', fit: 'off', forFriends: true },
  { id: 'lobby-friends', fit: 'off', forFriends: false },
  { id: 'lvs-banner', fit: 'off', forFriends: false },
  { id: 'lobby-rail', fit: 'min', forFriends: false },
  // It leads a beginner from race to race.
  { id: 'fgoals', fit: 'off', forFriends: false },
  // An event has no other door.
  { id: 'ev-banner', fit: 'off', forFriends: false },
] as const;
const FRIEND = '.lf-list > :not(.lf-empty)';
/** The letters of the last line may hang out of it. */
const HANGS_OUT_PX = 3;
/** Anything lower is a screen-reader title or an empty box. */
const LEAST_HEIGHT_PX = 2;

const layout = { isSeen: false, passRequested: false, viewport: '' };

export function lobbyZoom(width: number, height: number): number {
  const { min, lying, upright } = ZOOM;
  if (width < height) return clamp(Math.min(width / upright.width, height / upright.height), min, upright.max);
  // At half the rate of the height: a big screen should show more road, not only bigger buttons.
  return clamp(Math.min(0.5 + (0.5 * height) / lying.height, width / lying.width), min, lying.max);
}

export function installLobbyLayout(): void {
  const menu = elById('menu');
  window.addEventListener('resize', lobbyRelayout);
  window.addEventListener('orientationchange', lobbyRelayout);
  window.visualViewport?.addEventListener('resize', requestPass);
  mediaQuery(`(resolution: ${window.devicePixelRatio}dppx)`)?.addEventListener('change', lobbyRelayout);
  document.addEventListener('visibilitychange', requestPass);
  document.fonts?.addEventListener('loadingdone', requestPass);
  // The columns slide in, so where they rest is known only afterwards.
  menu.addEventListener('animationend', requestPass);

  const sizes = new ResizeObserver(requestPass);
  for (const region of menu.querySelectorAll('.lz')) sizes.observe(region);
  const changes = new MutationObserver(requestPass);
  changes.observe(elById('lobby-side'), { childList: true, subtree: true, attributeFilter: ['class'] });
  changes.observe(elById('lobby-dock'), { characterData: true, subtree: true, attributeFilter: ['class'] });
  for (const element of [menu, document.documentElement]) changes.observe(element, { attributeFilter: ['class'] });

  lobbyRelayout();
  // The boot screen hides a lobby that changes all the time, and every pass makes the browser lay it out several times.
  onBootMark((name) => {
    if (name !== 'menu') return;
    layout.isSeen = true;
    // At once: the screen begins to fade before the next frame, which a slow phone draws late.
    layOut();
  });
}

function lobbyRelayout(): void {
  markNotchSide();
  const viewport = `${window.innerWidth}x${window.innerHeight}@${window.devicePixelRatio}`;
  if (viewport === layout.viewport) return;
  layout.viewport = viewport;
  requestViewportFix();
  requestPass();
}

function requestPass(): void {
  if (layout.passRequested || !layout.isSeen) return;
  layout.passRequested = true;
  requestAnimationFrame(() => {
    layout.passRequested = false;
    layOut();
  });
}

function layOut(): void {
  const zoom = lobbyZoom(window.innerWidth, window.innerHeight);
  writeVariable('--lz', String(Number(zoom.toFixed(3))));
  if (!isUnhidden(elById('menu'))) return;
  const barBottom = menuTopbarBottom();
  if (barBottom > 0) {
    writePixels('--lz-tb', barBottom / zoom);
    writePixels('--lobby-top', barBottom);
  }
  syncLobbyVars();
  fitLobbySide(zoom);
  if (barBottom > 0) alignLobbySide(barBottom);
  fitDockNotes();
}

function fitDockNotes(): void {
  for (const note of elById('lobby-dock').querySelectorAll<HTMLElement>(':scope > .hot-note')) {
    delete note.dataset.fit;
    const words = note.firstElementChild as HTMLElement;
    for (const step of SHORTER_NOTES) if (words.scrollWidth > words.clientWidth + 1) note.dataset.fit = step;
  }
}

function fitLobbySide(zoom: number): void {
  const steps = LOBBY_FIT_ORDER.map((step) => ({ ...step, card: document.getElementById(step.id) }));
  for (const { card } of steps) delete card?.dataset.fit;
  const startColumn = (): void => writePixels('--lobby-side-top', menuTopbarBottom('withSwitch') / zoom);
  startColumn();
  for (const { card, fit, forFriends } of steps) {
    if (!card || isKept(card)) continue;
    if (!sideOverflows() && !(forFriends && !friendsListFits())) continue;
    card.dataset.fit = fit;
    startColumn();
  }
}

/** What the player has unfolded stays, and so do friends. */
const isKept = (card: Element): boolean => card.classList.contains('is-asked') || card.querySelector(FRIEND) !== null;

/** Lying, the cards stand on the ground and grow out of the column's top. Upright, they grow out of the shell. */
function sideOverflows(): boolean {
  const side = elById('lobby-side');
  if (isUpright()) {
    // The entries above the cards are pressed together before the shell itself is too full.
    const filled = [side.parentElement as HTMLElement, elById('lobby-rail')];
    return filled.some(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + HANGS_OUT_PX);
  }
  const cards = [...side.children].filter(({ clientHeight }) => clientHeight > LEAST_HEIGHT_PX);
  const ceiling = Math.max(topOf(side), screenBox(elById('menu-keys')).bottom);
  return Math.min(...cards.map(topOf)) < ceiling - 1;
}

/** One friend can be seen, if there is any. */
function friendsListFits(): boolean {
  const first = elById('lobby-side').querySelector(FRIEND);
  const list = first?.parentElement;
  return !list || isUpright() || screenBox(first).bottom <= screenBox(list).bottom + 1;
}

const isUpright = (): boolean => window.innerWidth < window.innerHeight;

const topOf = (element: Element): number => screenBox(element).top;

/** The lowest edge of the bar and of whatever hangs out of it; 0 while it is not laid out. An event's switch hangs lower. */
export function menuTopbarBottom(withSwitch?: 'withSwitch'): number {
  const parts = `.menu-topbar, .tb-left > *, .tb-right > ${withSwitch ? '*' : ':not(.ev-vis)'}`;
  const boxes = [...elById('menu').querySelectorAll(parts)].map(screenBox);
  return boxes[0].height < LEAST_HEIGHT_PX ? 0 : Math.max(...boxes.map((box) => box.bottom));
}

/** How much of each edge the columns take. Upright they stand below the car, not beside it. */
function syncLobbyVars(): void {
  const upright = isUpright();
  const side = screenBox(elById('lobby-side'));
  const rail = screenBox(elById('lobby-rail'));
  if (side.width > 0) writePixels('--lobby-side-x', upright ? 0 : window.innerWidth - side.left);
  if (rail.width > 0) writePixels('--lobby-rail-x', upright ? 0 : rail.right);
}

/** Pushes the side column's first card below the top bar, also when the bar grows. */
function alignLobbySide(barBottom: number): void {
  const cards = [...elById('lobby-side').querySelectorAll<HTMLElement>(':scope > :not(.brand)')];
  const [first] = cards.filter((card) => card.offsetHeight > LEAST_HEIGHT_PX).sort((a, b) => topOf(a) - topOf(b));
  for (const card of cards) if (card !== first) setCardMargin(card, 0);
  if (!first) return;
  const scale = screenBox(first).height / first.offsetHeight;
  const naturalTop = topOf(first) - cardMargin(first) * scale;
  setCardMargin(first, Math.max(0, Math.ceil((barBottom + CARD_GAP_PX - naturalTop) / scale)));
}

function cardMargin(card: HTMLElement): number {
  return Number(card.dataset.sqTop ?? 0);
}

function setCardMargin(card: HTMLElement, px: number): void {
  if (px === cardMargin(card)) return;
  card.style.marginTop = px > 0 ? `${px}px` : '';
  if (px > 0) card.dataset.sqTop = String(px);
  else delete card.dataset.sqTop;
}

/** A lying iPhone reports the same inset on both sides, though its notch is on only one. */
function markNotchSide(): void {
  const lyingIos = isIosDevice() && window.innerWidth > window.innerHeight;
  const angle = lyingIos ? (window.orientation ?? screen.orientation?.angle) : 0;
  document.documentElement.classList.toggle('notch-l', angle === 90);
  document.documentElement.classList.toggle('notch-r', angle === -90 || angle === 270);
}

function writePixels(name: string, px: number): void {
  writeVariable(name, `${Math.round(px)}px`);
}

/** A variable on the root restyles the whole page, so the same value is never written twice. */
function writeVariable(name: string, value: string): void {
  const { style } = document.documentElement;
  if (style.getPropertyValue(name) !== value) style.setProperty(name, value);
}
