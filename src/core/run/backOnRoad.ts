/** Undoes a crash: the wreck is cleared away and the car drives on from where it stands. */
import { reviveCar } from '@/player/carCrash';
import { rearmInput } from '@/player/input/InputHub';
import { clearTougeNear } from '@/road/touge/TougeDirector';
import { clearNear } from '@/traffic/trafficSpawning';
import type { Game } from '../Game';
import { changeState } from '../stateChange';

const CRUISE_SHARE = 0.8;
const IMMUNE_S = 2.5;
/** In z, which is negative ahead of the car. */
const CLEARED = { from: -80, to: 25 } as const;

export function backOnRoad(game: Game): void {
  const { run, effects } = game;
  reviveCar(game.player, CRUISE_SHARE * game.tick.cruise);
  clearNear(game.traffic, CLEARED.from, CLEARED.to);
  clearTougeNear(game.specials.touge, CLEARED.from, CLEARED.to);
  effects.crashFx.clear();
  effects.skid.clear();
  rearmInput(game.input);
  run.ghost = IMMUNE_S;
  changeState(game, 'running');
}
