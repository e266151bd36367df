// goal=1: the run is driven against a made-up ranking.
import { RANKING } from '../../screens/ranking';
import type { Setup } from '../race';

export default (({ game }, params) => {
  if (params.flag('goal')) game.rankGoal.start(RANKING, null);
}) satisfies Setup;
