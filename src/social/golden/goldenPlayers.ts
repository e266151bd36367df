/** Tells of players with a golden ticket: each one once in a browser session, so that a famous guest is no nuisance. */
import { goldenNameHtml } from '@/account/tags/goldenTicket';
import { readSessionJson, writeSessionText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { onlineName } from '@/online/queue/entrant';
import type { RosterEntry } from '@/online/relay/relayRecords';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({ 'gt.here': '✦ {name} <em>(Bilhete Dourado)</em> está nesta sala' });

const SEEN_KEY = 'corvena.gtSeen';
const MOST = { stored: 40, toasts: 2 } as const;

/** "l:" and a name for the card in the menu, "r:" for the toast in a room. */
const seen = new Set<string>();

/** Answers whether the player is new, and notes them. */
export function meetGolden(place: 'l' | 'r', name: string): boolean {
  const stored = seen.size === 0 ? readSessionJson(SEEN_KEY) : null;
  if (Array.isArray(stored)) for (const key of stored) seen.add(String(key));
  const key = `${place}:${name.toLowerCase()}`;
  if (seen.has(key)) return false;
  seen.add(key);
  writeSessionText(SEEN_KEY, JSON.stringify([...seen].slice(-MOST.stored)));
  return true;
}

/** To whoever shares a room with them. Answers how many were announced. */
export function announceGoldenPlayers(
  game: Game,
  players: readonly Pick<RosterEntry, 'name' | 'gt' | 'bot'>[],
): number {
  if (!switchOn('bilheteDourado')) return 0;
  const ownName = onlineName(game).toLowerCase();
  let told = 0;
  for (const { name, gt, bot } of players) {
    if (told === MOST.toasts) break;
    if (!gt || bot || !name || name.toLowerCase() === ownName || !meetGolden('r', name)) continue;
    showToast(game.hud, trHtml('gt.here', { name: goldenNameHtml(name) }));
    told++;
  }
  return told;
}
