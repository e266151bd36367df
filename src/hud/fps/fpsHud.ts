/** The frame counter that a player can switch on. While it is off it costs one test a frame. */
import { elById, isUnhidden, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { once } from '@/base/loading/once';
import { fmtDec1 } from '@/shell/text/formats';
import { MENU_BAR, menuCornerCovered, overlapsPauseButtons, placeInMenu, placeInRace } from './fpsHudLayout';
import { type FpsHudPrefs, loadFpsHudPrefs, parseFpsHudPrefs, saveFpsHudPrefs } from './fpsHudPrefs';

const SIZE_FACTOR = { s: 0.85, m: 1, l: 1.4 } as const;
const LEVEL_FROM_FPS = { ok: 50, mid: 28 } as const;
/**
 * A reading covers at least `lengthMs` of frames. A gap longer than `pauseMs` between two frames
 * discards the window instead of counting as one very slow frame.
 */
const WINDOW = { lengthMs: 500, pauseMs: 2000 } as const;
/** A screen that has just opened is still moving into place. */
const SECOND_LAYOUT_MS = 800;
const EDGE_PX = 4;
const WIDEST = { fps: 120, ms: 1000 } as const;

let prefs: FpsHudPrefs | undefined;
/** The player is dragging it into place, so it shows even when it is off. */
let placing = false;
/** The frames since `t0`; null while the counter is not shown. */
let frames: { t0: number; last: number; n: number } | null = null;
/**
 * `dirty` asks the next `layOut` to measure the place again. `againAt` is the time of the second
 * layout, and Infinity means none is due.
 */
const layoutState = { dirty: true, inRace: false, againAt: Infinity };

/**
 * Built on the first call and reused afterwards. The destructuring relies on the order of the
 * markup: the second child holds the rate and the fourth the frame time.
 */
const counter = once(() => {
  const root = document.createElement('div');
  root.id = root.className = 'fps-hud';
  root.setAttribute('aria-hidden', 'true');
  setHtml(root, html`<i></i><b>--</b><span>FPS</span><em></em>`);
  document.body.append(root);
  watchPage();
  const [, fps, , ms] = root.children;
  return { root, fps, ms };
});

function watchPage(): void {
  const markDirty = (): void => {
    layoutState.dirty = true;
  };
  // A class change on either screen lays the counter out at once, but only while it is shown. Size
  // changes merely mark the place stale until the next layout.
  const screens = new MutationObserver(() => frames && layOut());
  for (const id of ['hud', 'menu']) screens.observe(elById(id), { attributeFilter: ['class'] });
  const sizes = new ResizeObserver(markDirty);
  for (const item of document.querySelectorAll(`${MENU_BAR.left}, ${MENU_BAR.right}`)) sizes.observe(item);
  for (const type of ['resize', 'orientationchange']) addEventListener(type, markDirty);
}

export function fpsHudPrefs(): FpsHudPrefs {
  prefs ??= loadFpsHudPrefs();
  // A copy, so a caller can edit what it gets without altering the shared choices.
  return { ...prefs };
}

/**
 * Pass `store` as false to apply choices without saving them. Parsing comes first, so both storage
 * and page get checked values.
 */
export function setFpsHudPrefs(next: FpsHudPrefs, store = true): void {
  prefs = parseFpsHudPrefs(next);
  if (store) saveFpsHudPrefs(prefs);
  applyFpsHudPrefs();
}

/** Opens or closes the placing of the counter, and answers it. */
export function setFpsHudVisible(on: boolean): HTMLElement {
  placing = on;
  applyFpsHudPrefs();
  return counter().root;
}

export function applyFpsHudPrefs(): void {
  const { on, k, ms, x, y } = fpsHudPrefs();
  const active = on || placing;
  // Leaves before `counter()` is called, so a counter that is never switched on is never built.
  if (!active && !frames) return;
  // A window already running is kept. In a new one, `last` at -Infinity makes the first frame look
  // like the end of a pause, so the zero in `t0` never reaches a reading.
  frames = active ? (frames ?? { t0: 0, last: -Infinity, n: 0 }) : null;

  const { root, ms: frameTime } = counter();
  setShown(root, active);
  setShown(frameTime, ms);
  root.classList.toggle('is-edit', placing);
  root.classList.toggle('is-custom', x !== undefined);
  root.classList.remove('is-col');
  for (const [name, value] of Object.entries({ '--fps-k': SIZE_FACTOR[k], '--fx': x, '--fy': y })) {
    // An undefined coordinate becomes an empty string, which removes the property.
    root.style.setProperty(name, String(value ?? ''));
  }
  layoutState.dirty = true;
  if (active) layOut();
}

/** Once a game frame. */
export function fpsHudFrame(now: number): void {
  if (!frames) return;
  const paused = now - frames.last > WINDOW.pauseMs;
  const elapsedMs = now - frames.t0;
  frames.last = now;
  frames.n++;
  if (!paused && elapsedMs < WINDOW.lengthMs) return;
  // The frame that opens a window is not counted, so `n` equals the intervals since `t0`: 30
  // frames over 510 ms give 17 ms, shown as 59 FPS and level `ok`.
  if (!paused) showReading(elapsedMs / frames.n);
  frames.t0 = now;
  frames.n = 0;
}

const msText = (ms: number): string => `${fmtDec1(ms)} ms`;

function showReading(frameMs: number): void {
  // Laying out with each reading is also what notices that `againAt` has passed.
  layOut();
  const { root, fps, ms } = counter();
  const rate = Math.round(1000 / frameMs);
  const level = rate >= LEVEL_FROM_FPS.ok ? 'ok' : rate >= LEVEL_FROM_FPS.mid ? 'mid' : 'bad';
  setText(fps, String(rate));
  if (root.dataset.lv !== level) root.dataset.lv = level;
  if (prefs?.ms) setText(ms, msText(frameMs));
}

function layOut(): void {
  const { root } = counter();
  const hud = elById('hud');
  const inRace = isUnhidden(hud);
  const unwanted = inRace ? hud.classList.contains('rec-mode') : menuCornerCovered();
  const underPause = inRace && hud.classList.contains('is-paused') && overlapsPauseButtons(root);
  root.classList.toggle('is-off', !placing && unwanted);
  root.classList.toggle('is-under', !placing && underPause);
  noteScreen(inRace);
  if (!layoutState.dirty || prefs?.x !== undefined) return;

  const place = inRace ? placeInRace(root) : atWidest(() => placeInMenu(root));
  // `dirty` stays set when there is nothing to stand beside, so the next call tries again.
  if (!place) return;
  layoutState.dirty = false;
  root.style.setProperty('--fr', `${Math.max(EDGE_PX, Math.round(innerWidth - place.right))}px`);
  root.style.setProperty('--ft', `${Math.round(place.top)}px`);
}

function noteScreen(inRace: boolean): void {
  const now = performance.now();
  if (inRace === layoutState.inRace && now < layoutState.againAt) return;
  // A change of screen lays out now and again 800 ms later. When that second time comes the screen
  // is unchanged, so Infinity ends the series.
  layoutState.againAt = inRace === layoutState.inRace ? Infinity : now + SECOND_LAYOUT_MS;
  layoutState.inRace = inRace;
  layoutState.dirty = true;
}

function atWidest<Result>(measure: () => Result): Result {
  const { fps, ms } = counter();
  // The shown texts are put back in the same task, so the widest reading is measured without being
  // painted.
  const [fpsText, frameText] = [fps.textContent, ms.textContent];
  setText(fps, String(WIDEST.fps));
  setText(ms, msText(WIDEST.ms));
  const result = measure();
  setText(fps, fpsText);
  setText(ms, frameText);
  return result;
}
