/** The other players' share of a step: they are told where this car is, and their cars are moved to where they are. */
import { syncCarVoice } from '@/cockpit/crew/carVoices';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { RUN_STATES } from '@/core/gameStates';
import { burnWire, soundWire } from '@/core/race/carStateCodes';
import { flashForLane } from '@/core/race/sharedTraffic';
import { updateRemotes } from '@/online/cars/remoteFrame';
import { remoteObstacles } from '@/online/cars/remoteStates';
import { updateFreeCrown } from '@/online/crown/freeCrown';
import { sendYield } from '@/online/relay/clientMessages';
import { watchLink } from '@/online/relay/link/linkWatch';
import { watch } from '@/online/relay/spectators';
import { type CarReport, sendState, setLights } from '@/online/relay/stateStream';
import { updateMpBoard } from '@/online/screens/liveBoardFeed';
import { specCaronaFrame } from '@/online/spectate/insideView';
import { setTagname } from '@/online/tags/TagLayout';
import { mpLiteOn } from '@/render/quality/gfxOptions';
import { recYield } from '@/replay/raceRecording';
import { recordYield } from '../run/runRecording';

const report: CarReport = { d: 0, x: 0, v: 0, b: false, st: 'run' };

/** After the shared traffic has been placed: a car that makes way for this player does so on every device. */
export function shareYields(game: Game): void {
  const yielded = flashForLane(game);
  if (!yielded) return;
  sendYield(game.mp, yielded.id, yielded.dir, game.run.raceClock);
  recordYield(game, yielded);
  recYield(game, yielded.id);
}

export function stepOnline(game: Game): void {
  watchLink(game.mp);
  // Also at the results, or the relay would go on counting the player among those who watch.
  watch(game.mp, game.online.riding ? null : game.remotes.watchId);
  if (!game.online.match || !RUN_STATES.has(game.state)) return;
  if (isDriving(game)) reportOwnCar(game);
  moveOthers(game);
  specCaronaFrame(game);
  syncCarVoice(game);
  updateFreeCrown(game, game.tick.liveDt);
  updateMpBoard(game, game.tick.liveDt);
}

function reportOwnCar({ mp, run, player, effects, powers, heli, state, tick }: Game): void {
  report.d = run.distance;
  report.x = player.x;
  report.v = player.speed;
  report.b = player.boosting;
  report.w = burnWire(player, effects.burn);
  report.a = soundWire(player, state === 'countdown');
  mp.stream.heli = heli?.huntLevel ?? 0;
  setLights(mp, player.lights.flashing, powers.headColor);
  sendState(mp, tick.dt, report);
}

function moveOthers(game: Game): void {
  const { remotes, mp, run, player, rig, state, spectate, settings, tick, traffic, online } = game;
  remotes.myX = player.x;
  const isInside = (spectate.specInsideNow || spectate.specGapNow) && !rig.lookBack;
  remotes.insideId = isInside ? remotes.watchId : null;
  remotes.hold = state === 'countdown' || (online.watchOnly && run.raceClock < 0);
  remotes.fadeLevel = Number(settings.othersFade) / 100;
  remotes.lite = mpLiteOn();
  setTagname(remotes.tags, settings);
  updateRemotes(remotes, tick.liveDt, run.distance, mp.stream.stepAt);
  // From the next step on, the traffic brakes for them as for any other racer.
  traffic.external = remoteObstacles(remotes, run.distance);
}
