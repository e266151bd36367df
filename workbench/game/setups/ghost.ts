// ghost=approach, countdown, race, win or lose: the ghost car's duel, as its demonstration has it.
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { initFantasma } from '@/flow/specialModes';
import type { Setup } from '../race';

/**
 * Each value stops the same sequence at a later point, so `win` passes through the approach, the
 * countdown and the race before its result is sent.
 */
export default (async (drive, params) => {
  const wanted = params.text('ghost', '');
  if (!wanted) return;
  const { fantasma } = drive.game;
  await drive.clock.runUntil(initFantasma(drive.game, true));
  finishAllJobs();
  const { duel } = fantasma;
  duel?.onMsg({ a: 'approach', ms: 15_000 });
  if (wanted === 'approach') return;
  await drive.advance(3);
  duel?.onMsg({ a: 'start', crash: false });
  if (wanted === 'countdown') return;
  await drive.until(() => duel?.phase === 'race');
  // Whatever was not handled above ends here, and all but `win` count as a loss, a misspelt word
  // too.
  if (wanted !== 'race') duel?.onMsg({ a: 'result', result: wanted === 'win' ? 'win' : 'lose', granted: true });
}) satisfies Setup;
