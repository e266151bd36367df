/** From the results of a race back to the squad, and after a ranked duel into the next one as soon as all are ready. */
import { engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { unlockSound } from '@/sound/soundCore';
import { send } from '../party/link/partyLink';
import { loadSquadMode, squadRoomSize } from './squadModes';

registerTexts({
  'race.sq.rkWait': '<strong>Ranqueada de novo</strong> · o grupo entra na fila assim que todos estiverem prontos',
  'race.sq.rkReady':
    '<strong>Pronto</strong> · o grupo entra na fila da Ranqueada quando o líder também tocar em "Ranqueada de novo"',
});

const WAIT_MS = 120_000;

/** A duel for points; not a phase of a tournament, nor a heat of the meet. */
export const wasRanked = (match: MatchRecord | null): boolean => Boolean(match?.rk) && !match?.tn && !match?.qn;

/** "Again", in a party. */
export function squadAgain(game: Game): void {
  const { party, online, commands, hud } = game;
  const ranked = wasRanked(online.lastMatch);
  if (!party.isLeader) send(party, { t: 'ready', on: true, sq: 1 });
  commands.toMenu();
  if (!ranked) return;
  if (party.isLeader) armRkAgain(game);
  else showToast(hud, trHtml('race.sq.rkReady'));
}

function armRkAgain(game: Game): void {
  const { squad, hud } = game;
  squad.rkAgainUntil = performance.now() + WAIT_MS;
  squad.rkAgainMode = loadSquadMode();
  rkAgainTick(game);
  if (squad.rkAgainUntil > 0) showToast(hud, trHtml('race.sq.rkWait'));
}

/** Every second. */
export function rkAgainTick(game: Game): void {
  const { squad, party, state, audio } = game;
  if (squad.rkAgainUntil === 0) return;
  if (!mayWait(game)) {
    squad.rkAgainUntil = 0;
    return;
  }
  if (state !== 'menu' || party.online.some(({ lead, ready, busy }) => !lead && (!ready || busy))) return;
  squad.rkAgainUntil = 0;
  unlockSound(audio);
  send(party, { t: 'start', mode: 'ranked', size: squadRoomSize('ranked', party.online.length) });
}

/** The leader has not turned to something else. */
function mayWait(game: Game): boolean {
  const { squad, party } = game;
  const isInTime = performance.now() < squad.rkAgainUntil && loadSquadMode() === squad.rkAgainMode;
  return isInTime && party.isLeader && party.online.length > 1 && !engagement(game);
}
