// wake=7: a duel, in which the car has been so many seconds in the slipstream of one in Halloween paint. left=0.7: and has
// left it so many seconds ago.
import { Duellist } from '../Duellist';
import type { Setup } from '../race';

export default (async (drive, params) => {
  const other = new Duellist(drive);
  await drive.until(({ halloween }) => halloween.hwWither?.level);
  await drive.advance(params.number('wake', 7));
  const left = params.number('left', 0);
  if (left === 0) return;
  other.isAhead = false;
  await drive.until(({ draft }) => !draft.charged);
  await drive.advance(left);
}) satisfies Setup;
