/** Lifts and pitches the cars over speed bumps, and the player's over the kerbs of the avenue's islands. */
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { addShake } from '@/player/camera/cameraShake';
import type { PlayerCar } from '@/player/PlayerCar';
import { hopIslands } from '@/road/hazards/AvenueIslands';
import type { Ride } from '@/road/hazards/bumpRide';
import type { RidingCar, StrikeHost } from '@/road/hazards/RoadStrike';
import { bounceOtherCar, bumpInSight, rideBumps, setBumpRoute, settleOtherCars } from '@/road/hazards/SpeedBumps';
import { switchOn } from '@/shell/launch/launchSwitches';
import { playBump } from '@/sound/cues/gameCues';

/**
 * In other states the ride is still worked out, but `addRide` does not apply it to the car.
 */
const RIDING_STATES: ReadonlySet<GameState> = new Set(['running', 'countdown', 'gameover']);
/** A model whose wheels span less than `shortestM` rides on these axles. */
const PLAIN_AXLES = { halfM: 1.3, shortestM: 1.5 } as const;

/** The records of one step, made once. */
export class RoadRelief {
  /**
   * `car` is what the hazards are told about the player, `ride` is what they answer. Both are
   * overwritten in each step, so neither may be kept.
   */
  readonly car: RidingCar = { wd: 0, x: 0, v: 0, zf: 0, zr: 0, live: false };
  readonly ride: Ride = { y: 0, pitch: 0 };
  readonly host: StrikeHost;

  constructor(game: Game) {
    this.host = {
      playBump: (strength, axleDelayS, scrape) => playBump(game.audio, strength, axleDelayS, scrape),
      shake: (amount) => addShake(game.rig, amount),
      low: false,
    };
  }
}

/** For every new route, before the world is reset to it. */
export function qmAttach({ specials: { qm }, route, world }: Game): void {
  // With the switch off the bumps get no route. The plan is handed to the world only after this
  // call, so that it is the one belonging to the new route.
  setBumpRoute(qm, switchOn('quebraMolas') ? route : null, world.radars);
  world.bumps = qm.plan;
}

/** After the cars have been placed. */
export function stepRoadRelief(game: Game): void {
  const { body } = game.player;
  // Has to come first: `addRide` adds to these two, so without the reset the lift and pitch would
  // pile up from step to step.
  body.bumpY = body.bumpPitch = 0;
  describeCar(game);
  qmFrame(game);
  rrHop(game);
}

/**
 * The player's ride is added at once, because `rrHop` passes the same `ride` record on to the
 * islands.
 */
function qmFrame(game: Game): void {
  const { qm, relief } = game.specials;
  rideBumps(qm, game.tick.sceneDt, relief.car, relief.host, relief.ride);
  addRide(game, relief.ride);
  if (bumpInSight(qm, game.worldDistance)) bounceOthers(game);
  // Runs even with no bump in sight, unlike the bouncing above.
  settleOtherCars(qm);
}

/**
 * Takes the local traffic and the remote players alike, but leaves out traffic cars that have been
 * hit and remote cars that are not visible.
 */
function bounceOthers({ specials: { qm }, traffic, remotes, worldDistance }: Game): void {
  for (let i = 0; i < traffic.cars.length; i++) {
    const { hit, build, speed } = traffic.cars[i];
    if (!hit) bounceOtherCar(qm, build.group, build.length, speed, worldDistance);
  }
  for (let i = 0; i < remotes.cars.length; i++) {
    const { group, model, showV } = remotes.cars[i];
    if (group.visible) bounceOtherCar(qm, group, model.length, showV, worldDistance);
  }
}

function rrHop(game: Game): void {
  const { islands, relief } = game.specials;
  hopIslands(islands, game.tick.sceneDt, relief.car, relief.host, relief.ride);
  addRide(game, relief.ride);
}

function addRide({ player, state }: Game, ride: Ride): void {
  // A crashed car gets neither lift nor pitch, whatever the state.
  if (player.crashed || !RIDING_STATES.has(state)) return;
  player.body.bumpY += ride.y;
  player.body.bumpPitch += ride.pitch;
}

function describeCar({ specials, player, worldDistance, state, settings, graphics }: Game): void {
  const { car, host } = specials.relief;
  host.low = settings.quality === 'low' || graphics.micro;
  car.wd = worldDistance;
  car.x = player.x;
  car.v = player.speed;
  // Narrower than `RIDING_STATES`: in the countdown the car can be lifted but is not live.
  car.live = state === 'running' && !player.crashed;
  findAxles(player, car);
}

/**
 * The front lies towards negative z. Wheels at -1.4 and 1.2 span 2.6 m and are kept; without a
 * model both stay 0, the span is too short, and the plain axles at -1.3 and 1.3 take over.
 */
function findAxles({ model }: PlayerCar, car: RidingCar): void {
  car.zf = car.zr = 0;
  if (model) {
    for (const { position } of model.wheels) {
      car.zf = Math.min(car.zf, position.z);
      car.zr = Math.max(car.zr, position.z);
    }
  }
  if (car.zr - car.zf >= PLAIN_AXLES.shortestM) return;
  car.zf = -PLAIN_AXLES.halfM;
  car.zr = PLAIN_AXLES.halfM;
}
