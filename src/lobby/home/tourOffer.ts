/** When the lobby shows a new player round: on the way back from the tutorial. */
import { sleep } from '@/base/frames';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'race.tut.falke': 'Ficou salvo do jeito que você montou. As peças com o selo Só no tutorial continuam na Loja.',
});

const AFTER_MS = 450;

/** Whoever drove the tutorial in parts that are not theirs is told what became of the car. */
export async function offerLobbyTour(game: Game): Promise<void> {
  const { onb, starter, look } = game;
  const hadLentParts = starter.tutTried;
  if (onb.fresh || onb.pending || !(onb.tourDue || hadLentParts)) return;
  onb.tourDue = starter.tutTried = false;
  await sleep(AFTER_MS);
  if (!isInLobby(game)) return;
  const tour = await import('../lobbyTour').catch(() => null);
  if (!tour || !isInLobby(game)) return;
  if (hadLentParts) tour.showLobbyTour(tr('race.tut.falke'), CAR_SPECS[look.model].name);
  else tour.showLobbyTour();
}
