/** Tells the sound engine which other engines are near the player: those of police cars and street rivals. */
import { ENGINE_SOUNDS, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import { escapeKitsOn } from '@/cars/owned/lookSwitches';
import { gearCountOf } from '@/player/gears/gearTables';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';
import { type RemoteEngine, setOthers } from '@/sound/engine/remoteEngines';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';

interface MovingCar {
  readonly x: number;
  readonly z: number;
  readonly speed: number;
}

export class OtherEngines {
  /** This step's engines: the first `count` of the list. */
  readonly list: RemoteEngine[] = [];
  count = 0;
  /** A car keeps one record, and with it its key, from the first time it is heard. */
  readonly records = new WeakMap<MovingCar, RemoteEngine>();
  carsHeard = 0;
}

export function updateOtherEngines(game: Game, dt: number): void {
  const { others } = game.sound;
  others.count = 0;
  if (RACE_STATES.has(game.state)) {
    listPolice(game);
    if (game.settings.othersCars || !escapeKitsOn()) listRivals(game);
  }
  setOthers(game.audio, others.list, dt, others.count);
}

function listPolice(game: Game): void {
  const { cars } = game.traffic;
  for (let i = 0; i < cars.length; i++) {
    if (cars[i].kind === 'police') listCar(game, cars[i], 'pol');
  }
}

function listRivals(game: Game): void {
  const { active } = game.rivals;
  for (let i = 0; i < active.length; i++) {
    const rival = active[i];
    const engine = listCar(game, rival, 'rival');
    engine.profile = shapeEngineVoice(ENGINE_SOUNDS[rival.modelId], rival.modelId);
    engine.gears = gearCountOf(rival.modelId);
    engine.boosting = rival.boosting;
  }
}

function listCar({ sound: { others }, player }: Game, car: MovingCar, kind: 'pol' | 'rival'): RemoteEngine {
  let engine = others.records.get(car);
  if (!engine) {
    const key = `${kind}:${++others.carsHeard}`;
    engine = { key, profile: POLICE_ENGINE_SOUND, gears: undefined, x: 0, z: 0, speed: 0, boosting: false };
    others.records.set(car, engine);
  }
  engine.x = car.x - player.x;
  engine.z = car.z;
  engine.speed = car.speed;
  others.list[others.count++] = engine;
  return engine;
}
