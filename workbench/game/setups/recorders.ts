// recorders=1: the race is recorded as an online one is, beside the instant replay's recorder, which always runs.
import { beginRecorder } from '@/replay/ReplayRecorder';
import { madeRace } from '../madeRace';
import type { Setup } from '../race';

export default (({ game }, params) => {
  if (params.flag('recorders')) beginRecorder(game.replay.race.rec, madeRace({ seconds: 1 }).header);
}) satisfies Setup;
