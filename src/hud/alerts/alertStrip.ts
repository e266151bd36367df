/**
 * The icon style of the HUD. The text alerts go on being raised, unseen, and eight times a second the strip reads them
 * and shows a small card for each: no widget has to know that there are two styles.
 */
import { elById, isUnhidden } from '@/base/dom/elements';
import { once } from '@/base/loading/once';
import type { Settings } from '@/shell/settings/settings';
import { onLangChange } from '@/shell/text/texts';
import { isLeftOut } from './alertFilters';
import { type CardKey, type CardLook, StripCards } from './StripCards';

const TICK_MS = 125;
/**
 * A little below 1, so that a bar that is full but for a rounding error still counts.
 */
const NITRO_FULL = 0.99;

/**
 * Null until the first tick that finds the HUD shown, and again after each removal; the tick
 * builds the strip when it needs one.
 */
let cards: StripCards | null = null;
let timer = 0;

/**
 * Wrapped in `once` because `setHudStyle` calls it at each switch to the simple style, and
 * listeners must not pile up. The listener stays after a switch back, when there is no strip left
 * for it to remove.
 */
const followLanguage = once(() => onLangChange(removeStrip));

/**
 * The old interval is cleared before a new one starts, so choosing the simple style twice leaves
 * one timer. The cards appear a tick later, not at once.
 */
export function setHudStyle(style: Settings['hudStyle']): void {
  const simple = style === 'simple';
  document.documentElement.classList.toggle('hs-simple', simple);
  window.clearInterval(timer);
  removeStrip();
  if (!simple) return;
  followLanguage();
  timer = window.setInterval(tickHudSimple, TICK_MS);
}

/**
 * Also serves as the way to rebuild: while the timer runs, the next tick makes a new strip, with
 * its titles in the new language.
 */
function removeStrip(): void {
  cards?.root.remove();
  cards = null;
}

/**
 * These readers take a missing element as having no class, no text and no number, so the cards
 * below can chain them without checks of their own.
 */
const has = (element: Element | null, className: string): boolean => element?.classList.contains(className) ?? false;
const textOf = (element: Element | null | undefined): string => element?.textContent?.trim() ?? '';
/**
 * Takes the first run of digits and nothing around it: "POLÍCIA · 40 m" gives "40". Without digits
 * it gives an empty string.
 */
const firstNumber = (element: Element | null | undefined): string => /\d+/.exec(textOf(element))?.[0] ?? '';
/**
 * Reads the inline style alone, not the style sheet. `parseFloat` drops a unit, and its NaN for an
 * unset property becomes 0.
 */
const styleNumber = (element: HTMLElement | null | undefined, name: string): number =>
  Number.parseFloat(element?.style.getPropertyValue(name) ?? '') || 0;

/** Null when it is hidden or left out, or belongs to something that has not been loaded. */
function shown(id: string): HTMLElement | null {
  const element = document.getElementById(id);
  return element && isUnhidden(element) && !isLeftOut(element) ? element : null;
}

/**
 * While the HUD is hidden nothing is read or painted. Otherwise each card is painted on each tick,
 * also with null, which is how a card learns that its alert has gone.
 */
function tickHudSimple(): void {
  if (!shown('hud')) return;
  cards ??= new StripCards();
  for (const key of CARD_KEYS) cards.paintCard(key, CARD_LOOKS[key]());
}

/** What each card says of its alert; null while there is nothing to say. */
const CARD_LOOKS: Record<CardKey, () => CardLook | null> = {
  // This card and `rival` read the same alert and split it by the class `police`, so at most one
  // of them has something to say.
  police() {
    const alert = shown('rear-alert');
    return has(alert, 'police')
      ? { text: firstNumber(alert), tone: has(alert, 'urgent') ? 'hs-hot' : 'hs-warn' }
      : null;
  },
  rival() {
    const alert = shown('rear-alert');
    return alert && !has(alert, 'police') ? { text: firstNumber(alert) } : null;
  },
  // `inbound` is tested first and so wins over `active`; it shows dots in place of a fill.
  heli() {
    const chip = heliChip();
    if (has(chip, 'inbound')) return { text: '...', tone: 'hs-hot' };
    return has(chip, 'active') ? { tone: 'hs-hot', fill: heliFill(chip) } : null;
  },
  heat() {
    const chip = heliChip();
    return has(chip, 'heat') ? { tone: has(chip, 'hot') ? 'hs-hot' : 'hs-warn', fill: heliFill(chip) } : null;
  },
  chase() {
    const pursuit = shown('pursuit');
    if (!pursuit) return null;
    const tone = has(pursuit, 'danger') ? 'hs-hot' : 'hs-warn';
    return { text: textOf(elById('pursuit-time')), tone, fill: styleNumber(elById('bust-fill'), '--bust') };
  },
  // The number is the count of lit elements in the detector. With none lit the card still shows,
  // but without a number.
  radar() {
    const detector = shown('detector');
    if (!detector || !has(detector, 'alert')) return null;
    const lit = detector.getElementsByClassName('on').length;
    return { text: lit > 0 ? String(lit) : '', tone: has(detector, 'k') ? 'hs-gold' : 'hs-hot' };
  },
  next() {
    const ticker = shown('ticker');
    return ticker && { text: firstNumber(ticker.querySelector('b')) };
  },
  zone() {
    const zone = shown('zone-chip');
    return zone && { title: textOf(zone) };
  },
  // Use comes before fullness, so a full bar that is being spent is purple, not gold. A bar that
  // is neither in use nor full has no card.
  nitro() {
    const bar = elById('boost-bar');
    if (has(bar, 'active')) return { tone: 'hs-purple' };
    return styleNumber(bar, '--nitro-fill') >= NITRO_FULL ? { tone: 'hs-gold' } : null;
  },
  // Takes the popups that `escape` and `cop` do not. One without a number in its first child
  // counts as 1.
  combo() {
    const popup = shownPopup();
    if (!popup || has(popup, 'escape') || has(popup, 'police')) return null;
    return { text: firstNumber(popup.firstElementChild) || '1', tone: 'hs-purple' };
  },
  escape: () => (has(shownPopup(), 'escape') ? { tone: 'hs-gold' } : null),
  cop: () => (has(shownPopup(), 'police') ? { tone: 'hs-hot' } : null),
  // The pattern is not global, so it strips the first mark alone: "3º" becomes "3".
  goal() {
    const goal = shown('rank-goal');
    if (!goal) return null;
    const text = textOf(goal.querySelector('#rg-pos')).replace(/[º#]/, '');
    return { text, tone: has(goal, 'is-first') ? 'hs-gold' : '' };
  },
  // The slash matters: "1/8" is gold, while "10/12" is not.
  room() {
    const text = placeInRoom(shown('mp-board'));
    return text ? { text, tone: text.startsWith('1/') ? 'hs-gold' : '' } : null;
  },
  // Gives way to the room's board: as soon as that yields a place, this card has nothing to say.
  free() {
    // Its other lines have numbers too, but none of those is the player's place.
    const text = firstNumber(shown('free-board')?.querySelector('.is-in, .is-win'));
    return text && !placeInRoom(shown('mp-board')) ? { text } : null;
  },
  // The first toast answers for all of them to the player's filters. One toast shows no number;
  // two show "2".
  toast() {
    const toasts = elById('toast').children;
    if (toasts.length === 0 || isLeftOut(toasts[0])) return null;
    return { text: toasts.length > 1 ? String(toasts.length) : '' };
  },
  ghost() {
    const chip = shown('phase-chip');
    if (!chip) return null;
    const fill = styleNumber(chip, '--p');
    return has(chip, 'ready') ? { text: 'ok', tone: 'hs-purple', fill } : { text: firstNumber(chip), fill };
  },
};
/**
 * In the order in which the looks are written above, which is also the order of painting. The cast
 * is needed because `Object.keys` answers plain strings.
 */
const CARD_KEYS = Object.keys(CARD_LOOKS) as CardKey[];

/** Its icons are the same whichever alerts the player wants. */
const heliChip = (): Element | null => elById('hud').querySelector('.heli-chip:not(.hidden)');
/**
 * The bar's width is a percentage, so "45%" becomes 0.45, on the same scale as the other fills.
 * Without a chip or a bar it is 0.
 */
const heliFill = (chip: Element | null): number =>
  styleNumber(chip?.querySelector<HTMLElement>('.heli-bar b'), 'width') / 100;

/** Where only what matters appears, even the popups that do have no icon. */
const shownPopup = (): Element | null => (has(document.documentElement, 'ra-key') ? null : shown('popup'));

/** "3/8" */
function placeInRoom(board: HTMLElement | null): string {
  // A missing board gives an empty text, and so no card. A board in its chip form already is the
  // short text and needs no counting.
  if (!board || has(board, 'is-chip')) return textOf(board).replace('º', '');
  const place = textOf(board.querySelector('.row.me .pos'));
  // Without a visible row of this kind the text is empty, and `Number('')` is 0, so the total is
  // just the listed rows.
  const unlisted = Number(firstNumber(board.querySelector('.row.more:not(.mp-hide)')));
  return place && `${place}/${board.querySelectorAll('.row:not(.more)').length + unlisted}`;
}
