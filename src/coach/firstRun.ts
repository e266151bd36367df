/** Counts a device's races, and lets the lobby grow with them: one button at first, then entries marked as new. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { askAdsConsent } from '@/site/ads/adsPixel';
import { requestTrackingOnce } from '@/site/ads/installAttribution';
import type { Onboarding } from './Onboarding';
import { MOST_RACES, NEW_ENTRIES, ONB_POPUP_RACES, saveOnboardState } from './onboardState';

registerTexts({ 'lobby.run': 'Correr', 'lobby.play': 'Jogar', 'dica.new': 'Novo' });

/** In races. */
const UNTIL = { novice: 5, nothingIsNew: 20 } as const;

export function applyMenu(onb: Onboarding): void {
  const { races, fresh, pending } = onb;
  const { classList } = document.documentElement;
  classList.toggle('onb-fresh', fresh);
  classList.toggle('onb-early', !fresh && races < ONB_POPUP_RACES && pending);
  classList.toggle('onb-novato', !fresh && races < UNTIL.novice);
  classList.toggle('onb-mp-new', isNew(onb, 'btn-multiplayer', NEW_ENTRIES['btn-multiplayer']));
  word(elById('start-label'), fresh ? 'lobby.run' : 'lobby.play');
  for (const [id, fromRaces] of Object.entries(NEW_ENTRIES)) tagEntry(id, isNew(onb, id, fromRaces));
}

function isNew(onb: Onboarding, id: string, fromRaces: number): boolean {
  return onb.races >= fromRaces && onb.races < UNTIL.nothingIsNew && !seenItem(onb, id);
}

/** With its key on it, the element follows a change of language by itself. */
function word(element: HTMLElement, key: TextKey): void {
  element.dataset.i18n = key;
  setText(element, tr(key));
}

function tagEntry(id: string, shown: boolean): void {
  const label = document.querySelector(`#${id} .mi-label`);
  const tag = label?.querySelector('.new-tag');
  if (tag) setShown(tag, shown);
  else if (label && shown) {
    const made = label.appendChild(document.createElement('span'));
    made.className = 'new-tag';
    word(made, 'dica.new');
  }
}

function keep(onb: Onboarding): void {
  saveOnboardState(onb.data);
  applyMenu(onb);
}

export function seenItem({ data }: Onboarding, id: string): boolean {
  return data.seen.includes(id);
}

export function markSeen(onb: Onboarding, id: string): void {
  if (seenItem(onb, id)) return;
  onb.data.seen.push(id);
  keep(onb);
}

/** Without a word: for a run that ends in the lobby. */
export function addRace(onb: Onboarding): void {
  onb.data.races = Math.min(MOST_RACES, onb.races + 1);
  keep(onb);
  if (onb.races === 1) askAdsConsent();
  requestTrackingOnce();
}

/** For a race that ends on its summary. After the first, the player is told what now waits in the lobby. */
export function countRace(onb: Onboarding): void {
  const unlocks = onb.fresh && !onb.pending;
  addRace(onb);
  if (unlocks) onb.host.onUnlock();
}

/** Leaving a first run for the menu ends the tutorial for good. Call it before the coach is stopped. */
export function quit(onb: Onboarding): void {
  if (!onb.active || onb.replay) return;
  onb.data.tut.done = true;
  keep(onb);
}

/** A tutorial that was left for the menu counts as the first race all the same. */
export function settle(onb: Onboarding): void {
  if (!onb.active && onb.fresh && !onb.pending) addRace(onb);
}

/** Takes over the races of an account that has played elsewhere. Answers whether there was anything to take over. */
export function adopt(onb: Onboarding, races: number): boolean {
  if (onb.active || (!onb.fresh && !onb.pending)) return false;
  onb.data.races = Math.max(onb.races, Math.min(MOST_RACES, Math.max(ONB_POPUP_RACES, Math.floor(races))));
  onb.data.tut.done = true;
  keep(onb);
  return true;
}

/** Whoever has played on another device is not taught again on this one. */
export function adoptAccount({ onb, state, account: { user } }: Game): void {
  if (user && state === 'menu' && (user.races > 0 || user.best > 0 || user.odo > 0)) adopt(onb, user.races);
}
