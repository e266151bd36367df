/** When the lobby shows a new player round: on the way back from the tutorial. */
import { sleep } from '@/base/frames';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { Game } from '@/core/Game';
import { isInLobby } from '@/core/gameQueries';
import { registerTexts, tr } from '@/shell/text/texts';
import { noticeHold, releaseNoticeHold } from '../noticeQueue';

registerTexts({
  'race.tut.falke': 'Ficou salvo do jeito que você montou. As peças com o selo Só no tutorial continuam na Loja.',
});

const AFTER_MS = 450;
/** It is downloaded only now. */
const HOLD = { id: 'tour', mostMs: 8000 } as const;

/** Whoever drove the tutorial in parts that are not theirs is told what became of the car. */
export async function offerLobbyTour(game: Game): Promise<void> {
  const { onb, starter, look } = game;
  const hadLentParts = starter.tutTried;
  if (onb.fresh || onb.pending || !(onb.tourDue || hadLentParts)) return;
  onb.tourDue = starter.tutTried = false;
  // A tip that opened meanwhile would end up under it.
  noticeHold(HOLD.id, HOLD.mostMs);
  await sleep(AFTER_MS);
  const tour = isInLobby(game) && (await import('../lobbyTour').catch(() => null));
  releaseNoticeHold(HOLD.id);
  if (!tour || !isInLobby(game)) return;
  if (hadLentParts) tour.showLobbyTour(tr('race.tut.falke'), CAR_SPECS[look.model].name);
  else tour.showLobbyTour();
}
