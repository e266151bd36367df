// freeBoard=1: the board of free roam shows too, on a made-up ranking.
import { RANKING } from '../../screens/ranking';
import type { Setup } from '../race';

export default (async ({ game }) => {
  await game.screens.freeBoard.warm();
  game.screens.freeBoard.ui.start(RANKING, 'Ana');
}) satisfies Setup;
