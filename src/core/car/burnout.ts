/** The burnout: brake and nitro held together at a crawl spin the rear tyres, and letting go of the brake launches. */
import { approach } from '@/base/maths';
import { randomBetween, withSeededRandom } from '@/base/seededGenerators';
import type { Bang } from '@/player/backfire/bangs';
import { addShake } from '@/player/camera/cameraShake';
import { a11yState } from '@/shell/a11y/a11yState';
import { handleBangs } from '../audio/engineEvents';
import type { Game } from '../Game';

const HOLD = { belowSpeed: 16, buildsInS: 0.35, fadesInS: 0.15, revsFrom: 0.05, leastRpm: 0.84 } as const;
const LAUNCH = { heldForS: 0.5, fromStrength: 0.5, leastLevel: 0.35, levelPerSecond: 0.5, fadesInS: 0.35 } as const;
const BODY = { launchShare: 0.7, calmShake: 0.25, cameraShake: 0.003 } as const;
const POPS = {
  fromHold: 0.3,
  fromLaunch: 0.5,
  intoLaunchS: 0.8,
  soonestS: 0.08,
  latestS: 0.24,
  leastPower: 0.6,
} as const;

export class BurnoutState {
  /** Brake and nitro are both pressed in this step. */
  burnIn = false;
  /** Seconds that it has been held, and its strength, 0 to 1. */
  burnHeld = 0;
  burnK = 0;
  /** The strength of the launch after it, 0 to 1. */
  burnLaunch = 0;
  /** A launch is under way: the strength that it holds, and its age. */
  burnLaunchOn = false;
  burnLaunchLv = 0;
  burnLaunchT = 0;
  /** Seconds to the next pop of the exhaust. */
  burnPop = 0;
  readonly pop: [Bang] = [{ power: 0, flame: false, sound: true, source: 'launch' }];
}

export function updateBurnout(game: Game, dt: number): void {
  const { player, tick } = game;
  const { burn } = game.effects;
  const running = game.state === 'running';
  if (running && burn.burnIn && player.speed < HOLD.belowSpeed) hold(burn, dt);
  else release(burn, dt);

  if (!running || !player.boosting || player.braking) burn.burnLaunchOn = false;
  burn.burnLaunchT += dt;
  burn.burnLaunch = burn.burnLaunchOn ? burn.burnLaunchLv : approach(burn.burnLaunch, 0, dt / LAUNCH.fadesInS);

  player.body.burnout = Math.max(burn.burnK, BODY.launchShare * burn.burnLaunch);
  player.body.burnoutShake = a11yState.reduceMotion ? BODY.calmShake : 1;
  if (burnoutRevs(burn)) tick.rpmOverride = randomBetween(HOLD.leastRpm, 1);
  if (burn.burnK > POPS.fromHold && !a11yState.reduceMotion) addShake(game.rig, BODY.cameraShake * burn.burnK);
  if (isPopDue(burn, dt)) firePop(game);
}

/** The engine is held near its limiter, whatever the speed. */
export function burnoutRevs(burn: BurnoutState): boolean {
  return burn.burnK > HOLD.revsFrom;
}

export function endBurnout({ effects: { burn }, player }: Game): void {
  burn.burnK = burn.burnLaunch = burn.burnHeld = player.body.burnout = 0;
  burn.burnLaunchOn = false;
}

function hold(burn: BurnoutState, dt: number): void {
  burn.burnHeld += dt;
  burn.burnK = approach(burn.burnK, 1, dt / HOLD.buildsInS);
  burn.burnLaunchOn = false;
}

function release(burn: BurnoutState, dt: number): void {
  if (burn.burnHeld > LAUNCH.heldForS && burn.burnK > LAUNCH.fromStrength) {
    burn.burnLaunchOn = true;
    burn.burnLaunchT = 0;
    burn.burnLaunchLv = Math.min(1, LAUNCH.leastLevel + LAUNCH.levelPerSecond * burn.burnHeld);
  }
  burn.burnHeld = 0;
  burn.burnK = approach(burn.burnK, 0, dt / HOLD.fadesInS);
}

function isPopDue(burn: BurnoutState, dt: number): boolean {
  const launching = burn.burnLaunchOn && burn.burnLaunchT < POPS.intoLaunchS && burn.burnLaunch > POPS.fromLaunch;
  const popping = launching || burn.burnK > POPS.fromHold;
  burn.burnPop = popping ? burn.burnPop - dt : 0;
  return popping && burn.burnPop <= 0;
}

function firePop(game: Game): void {
  const { burn } = game.effects;
  burn.burnPop = randomBetween(POPS.soonestS, POPS.latestS);
  burn.pop[0].power = randomBetween(POPS.leastPower, 1);
  burn.pop[0].flame = game.settings.threeStep;
  withSeededRandom(() => handleBangs(game, burn.pop));
}
