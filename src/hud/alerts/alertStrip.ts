/**
 * The icon style of the HUD. The text alerts go on being raised, unseen, and eight times a second the strip reads them
 * and shows a small card for each: no widget has to know that there are two styles.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { once } from '@/base/loading/once';
import type { Settings } from '@/shell/settings/settings';
import { activeLang, onLangChange } from '@/shell/text/texts';
import { NO_BAR, StripCards } from './StripCards';

const TICK_MS = 125;
const NITRO_FULL = 0.99;

let cards: StripCards | null = null;
let timer = 0;

const followLanguage = once(() => onLangChange(removeStrip));

export function setHudStyle(style: Settings['hudStyle']): void {
  const simple = style === 'simple';
  document.documentElement.classList.toggle('hs-simple', simple);
  window.clearInterval(timer);
  removeStrip();
  if (!simple) return;
  followLanguage();
  timer = window.setInterval(tickHudSimple, TICK_MS);
}

function removeStrip(): void {
  cards?.root.remove();
  cards = null;
}

const has = (element: Element | null, className: string): boolean => element?.classList.contains(className) ?? false;
const textOf = (element: Element | null | undefined): string => element?.textContent?.trim() ?? '';
const firstNumber = (element: Element | null | undefined): string => /\d+/.exec(textOf(element))?.[0] ?? '';
const styleNumber = (element: HTMLElement | null | undefined, name: string): number =>
  Number.parseFloat(element?.style.getPropertyValue(name) ?? '') || 0;

/** Null when it is hidden, or belongs to something that has not been loaded. */
function shown(id: string): HTMLElement | null {
  const element = document.getElementById(id);
  return element && isUnhidden(element) ? element : null;
}

function tickHudSimple(): void {
  const hud = shown('hud');
  if (!hud) return;
  cards ??= new StripCards();
  const page = document.documentElement;
  const min = has(page, 'ra-min');
  const all = !min && !has(page, 'ra-key');
  const extras = !has(page, 'a11y-simple');
  mirrorBehind(cards, min, all);
  mirrorHelicopter(cards, hud);
  mirrorPolice(cards, min);
  mirrorRoad(cards, all && extras);
  mirrorNitro(cards);
  mirrorPopup(cards, all);
  mirrorBoards(cards, !min && extras);
  const toasts = min ? 0 : elById('toast').childElementCount;
  cards.paintCard('toast', toasts > 0, toasts > 1 ? String(toasts) : '');
  mirrorPhase(cards);
}

function mirrorBehind(strip: StripCards, min: boolean, all: boolean): void {
  const alert = shown('rear-alert');
  const police = has(alert, 'police');
  const urgent = has(alert, 'urgent');
  strip.paintCard('police', police && (urgent || !min), firstNumber(alert), urgent ? 'hs-hot' : 'hs-warn');
  strip.paintCard('rival', alert !== null && !police && all, firstNumber(alert));
}

function mirrorHelicopter(strip: StripCards, hud: HTMLElement): void {
  const chip = hud.querySelector('.heli-chip:not(.hidden)');
  const fill = styleNumber(chip?.querySelector<HTMLElement>('.heli-bar b'), 'width') / 100;
  const active = has(chip, 'active');
  const inbound = has(chip, 'inbound');
  strip.paintCard('heli', active || inbound, inbound ? '...' : '', 'hs-hot', active ? fill : NO_BAR);
  strip.paintCard('heat', has(chip, 'heat'), '', has(chip, 'hot') ? 'hs-hot' : 'hs-warn', fill);
}

function mirrorPolice(strip: StripCards, min: boolean): void {
  const pursuit = min ? null : shown('pursuit');
  const tone = has(pursuit, 'danger') ? 'hs-hot' : 'hs-warn';
  strip.paintCard('chase', !!pursuit, textOf(elById('pursuit-time')), tone, styleNumber(elById('bust-fill'), '--bust'));

  const detector = shown('detector');
  const lit = detector?.getElementsByClassName('on').length;
  strip.paintCard('radar', has(detector, 'alert'), lit ? String(lit) : '', has(detector, 'k') ? 'hs-gold' : 'hs-hot');
}

function mirrorRoad(strip: StripCards, wanted: boolean): void {
  const ticker = wanted ? shown('ticker') : null;
  strip.paintCard('next', !!ticker, firstNumber(ticker?.querySelector('b')));
  const zone = wanted ? shown('zone-chip') : null;
  strip.paintCard('zone', !!zone);
  if (zone) strip.setTitle('zone', textOf(zone));
}

function mirrorNitro(strip: StripCards): void {
  const bar = elById('boost-bar');
  const burning = has(bar, 'active');
  const full = styleNumber(bar, '--nitro-fill') >= NITRO_FULL;
  strip.paintCard('nitro', burning || full, '', burning ? 'hs-purple' : 'hs-gold');
}

/** Only the Portuguese word for a near miss is known here; in other languages every plain popup passes for one. */
function mirrorPopup(strip: StripCards, wanted: boolean): void {
  const popup = wanted ? shown('popup') : null;
  const title = popup?.firstElementChild;
  const escaped = has(popup, 'escape');
  const police = has(popup, 'police');
  const nearMiss = !!popup && !escaped && !police && (activeLang() !== 'pt-BR' || /rasp/i.test(textOf(title)));
  strip.paintCard('combo', nearMiss, firstNumber(title) || '1', 'hs-purple');
  strip.paintCard('escape', escaped, '', 'hs-gold');
  strip.paintCard('cop', police, '', 'hs-hot');
}

function mirrorBoards(strip: StripCards, wanted: boolean): void {
  const goal = wanted ? shown('rank-goal') : null;
  const place = textOf(goal?.querySelector('#rg-pos')).replace(/[º#]/, '');
  strip.paintCard('goal', !!goal, place, has(goal, 'is-first') ? 'hs-gold' : '');

  const room = placeInRoom(shown('mp-board'));
  strip.paintCard('room', room !== '', room, room.startsWith('1/') ? 'hs-gold' : '');
  // Its other lines have numbers too, but none of those is the player's place.
  const free = wanted && !room ? firstNumber(shown('free-board')?.querySelector('.is-in, .is-win')) : '';
  strip.paintCard('free', free !== '', free);
}

/** "3/8" */
function placeInRoom(board: HTMLElement | null): string {
  if (!board || has(board, 'is-chip')) return textOf(board).replace('º', '');
  const place = textOf(board.querySelector('.row.me .pos'));
  const unlisted = Number(firstNumber(board.querySelector('.row.more:not(.mp-hide)')));
  return place && `${place}/${board.querySelectorAll('.row:not(.more)').length + unlisted}`;
}

function mirrorPhase(strip: StripCards): void {
  const chip = shown('phase-chip');
  const ready = has(chip, 'ready');
  strip.paintCard(
    'ghost',
    !!chip,
    ready ? 'ok' : firstNumber(chip),
    ready ? 'hs-purple' : '',
    styleNumber(chip, '--p'),
  );
}
