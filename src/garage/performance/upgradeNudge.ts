/** Until the tuning tab has been opened once, a dot says that the player's gold would already buy an upgrade. */
import type { AccountClient } from '@/account/AccountClient';
import { canTune, levelsOf, perfTableOf } from '@/account/api/carPerformance';
import { setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import { PERF_PARTS } from '@/cars/upgrades/carPerf';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';

// Decides whether the dot is due and paints it on the garage button and on the tuning tab.
// `paintPerfNudge` compares the player's gold with the next level of each part; `markPerfSeen`
// ends the dot for good by setting a mark in storage.
registerTexts({ 'gar.pf.nudge': 'Dá para melhorar o carro' });

const KEYS = { seen: 'corvena.perfSeen', hint: 'corvena.perfHint' } as const;
const DOT_HOLDERS = '#btn-garage .mi-label, #garage-tabs [data-tab="perf"]';

/** The marks that the storage refused. */
const unstored = new Set<string>();

/**
 * A mark that could not be written still counts until the page is reloaded, so the dot does not
 * come back during the visit.
 */
const isMarked = (key: string) => unstored.has(key) || readText(key) === '1';

function mark(key: string): void {
  if (!writeText(key, '1')) unstored.add(key);
}

const perfSeen = () => isMarked(KEYS.seen);
/**
 * Whoever has opened the tab no longer needs the hint, so either mark will do.
 */
export const perfHintSeen = () => isMarked(KEYS.hint) || perfSeen();
export const markPerfHint = () => mark(KEYS.hint);

export function markPerfSeen(): void {
  if (perfSeen()) return;
  mark(KEYS.seen);
  showDots(false);
}

function canAffordPerfUp(account: AccountClient, model: string): boolean {
  if (!account.user || !switchOn('perf') || account.perfOff || !canTune(account, model)) return false;
  const { gold } = account.user;
  const levels = levelsOf(account, model);
  const { gems, goldRatio } = perfTableOf(account);
  // A part at its top level has no next price: Infinity keeps it from counting as affordable. At 2
  // gems and a ratio of 20, the next level needs 40 gold.
  return PERF_PARTS.some((part) => (gems[levels[part] + 1] ?? Infinity) * goldRatio <= gold);
}

export function paintPerfNudge(account: AccountClient, model: string): void {
  showDots(!perfSeen() && canAffordPerfUp(account, model));
}

function showDots(shown: boolean): void {
  for (const holder of document.querySelectorAll(DOT_HOLDERS)) {
    const dot = holder.querySelector('.pfm-nudge');
    if (dot) setShown(dot, shown);
    else if (shown)
      mountMarkup(html`<i class="menu-dot pfm-nudge" role="img" aria-label="${tr('gar.pf.nudge')}"></i>`, holder);
  }
}
