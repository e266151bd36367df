/** Tells the sound engine which other engines are near: those of police cars, street rivals and other players. */
import { ENGINE_SOUNDS, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import { lookTurboCode } from '@/cars/look/fittedSoundKit';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import { gearCountOf } from '@/player/gears/gearTables';
import { switchOn } from '@/shell/launch/launchSwitches';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';
import { type RemoteEngine, setOthers } from '@/sound/engine/remoteEngines';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';
import { tellsPedals } from '../race/carStateCodes';
import { remoteSoundOf } from './RemoteSound';

/** In the online lite mode only the nearest players are heard. */
const MOST_LITE = 2;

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
  readonly records = new WeakMap<MovingCar | RemoteCar, RemoteEngine>();
  carsHeard = 0;
}

export function updateOtherEngines(game: Game, dt: number): void {
  const { others } = game.sound;
  others.count = 0;
  if (RACE_STATES.has(game.state)) {
    listPolice(game);
    if (game.settings.othersCars || !switchOn('escape2')) {
      listRivals(game);
      listRemotes(game);
    }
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

function listRemotes(game: Game): void {
  const { cars, lite, watchId } = game.remotes;
  for (let i = 0; i < cars.length; i++) {
    // The engine of a watched car is the one that the player hears as if it were the own.
    if (!cars[i].group.visible || cars[i].id === watchId || (lite && !isNearest(game.remotes, cars[i]))) continue;
    listRemote(game, cars[i]);
  }
}

/** Among the others: the watched car takes nobody's place. */
function isNearest({ cars, watchId }: RemoteCars, { group }: RemoteCar): boolean {
  let nearer = 0;
  for (let i = 0; i < cars.length; i++) {
    const { id, group: other } = cars[i];
    if (id !== watchId && other.visible && Math.abs(other.position.z) < Math.abs(group.position.z)) nearer++;
  }
  return nearer < MOST_LITE;
}

function listRemote({ sound: { others }, player, settings, graphics, remotes }: Game, car: RemoteCar): void {
  const heard = remoteSoundOf(car, settings);
  const { group, look, showV, snd } = car;
  const kits = switchOn('escape2');
  let engine = others.records.get(car);
  if (!engine) {
    const { key, profile, gears, v8 } = heard;
    engine = { key, profile, gears, x: 0, z: 0, speed: 0, boosting: false, kit: v8 };
    others.records.set(car, engine);
  }
  engine.x = group.position.x - player.x;
  engine.z = group.position.z;
  engine.speed = showV;
  engine.boosting = car.boosting;
  engine.load = kits || tellsPedals(snd) ? Number(heard.now.throttle) : undefined;
  engine.gain = kits ? settings.othersCarsVol / 100 : undefined;
  const whistles = settings.turbo !== 'off' && !remotes.lite && !graphics.micro && lookTurboCode(look) === '0';
  engine.spool = whistles ? heard.spool : 0;
  others.list[others.count++] = engine;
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
