/** The pieces that tell of a live show, in the menu and in a race alike: its splash, chips, colours and times. */
import { elById, isUnhidden, pageRoot } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, stripMarkup } from '@/base/dom/html';
import { DAY_MS, SECOND_MS } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { motionCalm, uiPhotoSafe } from '@/shell/menu/motionGates';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDate, fmtDayMonth, fmtTimeOfDay } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { GOLD_MODS, LIVE_MOD_EMOJI, LIVE_MOD_NAMES, LIVE_THEMES } from './liveMods';
import type { LiveModId, LiveShow } from './liveRecords';
import './liveShow.lazy.css';

registerTexts({ 'show.in': '{title} em' });

const SPLASH_MS = 3200;
const COUNT_MS = 1100;
/** So long before it, the day of the week says enough. */
const WEEKDAY_WITHIN_MS = 6 * DAY_MS;
const UNKNOWN_ICON = '⚡';
/** The second colour of a host's event lies so far from their own, in degrees. */
const HUE_STEP = 50;

export type ThemeColors = readonly [string, string];

export interface LiveSplash {
  kicker: string;
  title: string;
  sub?: string;
  chips?: Markup;
  colors: ThemeColors;
  /** How long it stays. */
  ms?: number;
}

/** "09:05" in the last hour, "3h07" in the last day, and nothing before that. */
export function fmtCountdown(leftMs: number): string {
  const seconds = Math.max(0, Math.ceil(leftMs / 1000));
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${twoDigits(minutes)}:${twoDigits(seconds % 60)}`;
  return seconds * SECOND_MS < DAY_MS ? `${Math.floor(minutes / 60)}h${twoDigits(minutes % 60)}` : '';
}

/** "sex 20:00", or "24/12 20:00" when that is not this week; by the device's clock. */
export function fmtEventTime(at: number): string {
  const isSoon = at - Date.now() < WEEKDAY_WITHIN_MS;
  const day = isSoon ? fmtDate(at, { weekday: 'short' }).replace('.', '') : fmtDayMonth(at);
  return `${day} ${fmtTimeOfDay(at)}`;
}

/** Of a show's theme, or of the host whose event it is. */
export function liveThemeColors(theme: string, hue?: number): ThemeColors {
  if (hue !== undefined) return [`hsl(${hue} 95% 58%)`, `hsl(${(hue + HUE_STEP) % 360} 100% 70%)`];
  return Object.hasOwn(LIVE_THEMES, theme) ? LIVE_THEMES[theme as keyof typeof LIVE_THEMES] : LIVE_THEMES.abuso;
}

/** @param sent what the server calls a modifier that this version does not know */
export const liveModName = (id: LiveModId, sent: string = id): string =>
  stripMarkup(dataText(LIVE_MOD_NAMES[id] ?? sent));

export function liveModChips(ids: readonly LiveModId[], className = 'lvs-chip'): Markup {
  return html`${ids.map((id) => {
    const icon = html`<i aria-hidden="true">${LIVE_MOD_EMOJI[id] ?? UNKNOWN_ICON}</i>`;
    const gold = GOLD_MODS.includes(id) ? ' gold' : '';
    return html`<span class="${className}${gold}">${icon}${liveModName(id)}</span>`;
  })}`;
}

/** Over every screen, and told to nobody who cannot see it: the banner says the same in words. */
export function showLayer(): HTMLElement {
  const standing = document.getElementById('lvs-layer');
  if (standing) return standing;
  const layer = document.createElement('div');
  layer.id = 'lvs-layer';
  layer.ariaHidden = 'true';
  pageRoot().append(layer);
  return layer;
}

/** A piece of the show. Nothing in a calm one travels, and nothing in a soft one glows. */
export function makeShowPiece(className: string, [a, b]: ThemeColors, content: HtmlValue): HTMLElement {
  const piece = document.createElement('div');
  piece.className = className;
  piece.classList.toggle('calm', motionCalm());
  piece.classList.toggle('soft', uiPhotoSafe());
  piece.style.setProperty('--a', a);
  piece.style.setProperty('--b', b);
  setHtml(piece, html`${content}`);
  return piece;
}

export function removeAfter(element: Element, ms: number): void {
  setTimeout(() => element.remove(), ms);
}

export function splashContent({ kicker, title, sub, chips }: Omit<LiveSplash, 'colors'>): Markup {
  return html`
    <small>${stripMarkup(kicker)}</small>
    <strong>${stripMarkup(title)}</strong>
    ${sub && html`<em>${stripMarkup(sub)}</em>`}
    ${chips && html`<div class="lvs-chips">${chips}</div>`}`;
}

let shownSplash: HTMLElement | null = null;
let shownCount: HTMLElement | null = null;

/** Says in large letters that something begins. In a race it stands among the messages of the road. */
export function showLiveSplash(splash: LiveSplash): void {
  shownSplash?.remove();
  const piece = makeShowPiece('lvs-splash', splash.colors, splashContent(splash));
  piece.role = 'status';
  const inRace = isUnhidden(elById('hud'));
  piece.classList.toggle('in-race', inRace);
  ((inRace && document.getElementById('hud-stack')) || showLayer()).append(piece);
  removeAfter(piece, splash.ms ?? SPLASH_MS);
  shownSplash = piece;
}

export function countContent(title: string, count: string): Markup {
  return html`<small>${tr('show.in', { title: stripMarkup(title) })}</small><b>${count}</b>`;
}

/** Once a second, in the last ones before a show. */
export function showEventCountdown(secondsLeft: number, { title, theme }: LiveShow): void {
  shownCount?.remove();
  shownCount = makeShowPiece('lvs-count', liveThemeColors(theme), countContent(title, String(secondsLeft)));
  showLayer().append(shownCount);
  removeAfter(shownCount, COUNT_MS);
}
