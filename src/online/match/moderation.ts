/** The staff's way from a match to their panel: on a player whom they have just met there. */
import type { Game } from '@/core/Game';
import { vibrate } from '@/shell/device';
import { registerTexts } from '@/shell/text/texts';

registerTexts({
  'race.mod.btn': 'Moderar',
  'race.mod.aria': 'Moderar {name}',
});

const VIBRATION_MS = 12;

export function canModerate({ account, online }: Game): boolean {
  return Boolean(account.user?.eqRole) && online.match !== null && !online.watchOnly;
}

export function openModerar(game: Game, name: string): void {
  if (!name || !canModerate(game)) return;
  vibrate(VIBRATION_MS);
  void game.screens.equipe.ui.open(name);
}
