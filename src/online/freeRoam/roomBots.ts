/**
 * The room's computer drivers that this client moves for everybody. Each drives by the numbers, and is shown here like
 * any other player's car: by the state that the others are sent too.
 */
import type { Game } from '@/core/Game';
import { hasRoomBiomes } from '@/core/race/road/roadSpecials';
import { roomHidden, roomRoadX } from '@/core/race/road/roomRoad';
import type { BotRoad } from '@/traffic/rivals/botChoices';
import { type BotHuman, RaceBot, updateBot } from '@/traffic/rivals/RaceBot';
import { receiveState } from '../cars/remoteStates';
import type { BotStart, RemoteCarState } from '../relay/relayRecords';
import { sendBot } from '../relay/stateStream';
import type { FreeRoamState } from './FreeRoamState';

/** In seconds. After a longer pause the drivers do not catch up on all of it. */
const STEP = { longest: 1 / 30, mostAtOnce: 1 } as const;

/** What a bot's state has beside its motion. It is told of at once, so its age is known. */
const UNMARKED = { f: false, hc: 0, w: 0, a: 0, h: 0, l: 0, ka: 0 } as const;

export class RoomBot {
  readonly state: RemoteCarState;

  constructor(
    readonly id: number,
    readonly driver: RaceBot,
  ) {
    this.state = { id, d: driver.d, x: driver.x, v: driver.v, b: false, st: 'run', ...UNMARKED };
  }
}

/** Those that are no longer listed are taken away. */
export function onBot(game: Game, starts: readonly BotStart[]): void {
  const { match } = game.online;
  const { bots } = game.freeRoam;
  game.freeRoam.bots = starts.flatMap(({ id, d, x, v }) => {
    const known = bots.find((bot) => bot.id === id);
    if (known || !match) return known ?? [];
    const driver = new RaceBot(match.seed, d, x, v, Boolean(match.tk));
    if (hasRoomBiomes(game)) driver.road = roomRoad(game);
    return new RoomBot(id, driver);
  });
}

/** Whether this client moves the driver. */
export function isOwnBot({ bots }: FreeRoamState, id: number): boolean {
  for (let i = 0; i < bots.length; i++) if (bots[i].id === id) return true;
  return false;
}

/** Where a driver may be that everybody takes for a player, on the narrow road of a pass or in a fork. */
export function keepOnRoomRoad(game: Game, d: number, x: number, previousX: number): number {
  return hasRoomBiomes(game) ? roomRoadX(game, d + game.run.wdOffset, x, previousX) : x;
}

function roomRoad(game: Game): BotRoad {
  return {
    lim: (d, x, previousX) => keepOnRoomRoad(game, d, x, previousX),
    hidden: (p) => roomHidden(game, p + game.run.wdOffset),
  };
}

/** Once a frame, after its steps. */
export function driveBots(game: Game, nowMs: number): void {
  const { freeRoam, online } = game;
  const { bots, botAt } = freeRoam;
  const isNeeded = bots.length > 0 && online.mode === 'free';
  freeRoam.botAt = isNeeded ? nowMs : 0;
  if (!isNeeded || botAt === 0 || nowMs <= botAt) return;

  const dt = Math.min(STEP.mostAtOnce, (nowMs - botAt) / 1000);
  const clock = nowMs / 1000 - freeRoam.freeBase;
  const others = othersOnRoad(game);
  for (let i = 0; i < bots.length; i++) driveBot(game, bots[i], dt, clock, others);
}

function driveBot(game: Game, { id, driver, state }: RoomBot, dt: number, clock: number, others: readonly BotHuman[]) {
  const steps = Math.ceil(dt / STEP.longest);
  const stepS = dt / steps;
  for (let left = steps - 1; left >= 0; left--) updateBot(driver, stepS, clock - left * stepS, others);

  const hasCrashed = driver.st !== state.st;
  state.d = driver.d;
  state.x = driver.x;
  state.v = driver.st === 'run' ? driver.v : 0;
  state.b = driver.boosting;
  state.st = driver.st;
  receiveState(game.remotes, state);
  sendBot(game.mp, id, dt, state, hasCrashed);
}

const others: BotHuman[] = [];
const spare: { d: number; v: number }[] = [];

/** The cars that the drivers keep near: all but themselves. The list and its records are reused. */
function othersOnRoad({ remotes, freeRoam, run, player, state }: Game): readonly BotHuman[] {
  others.length = 0;
  for (let i = 0; i < remotes.cars.length; i++) {
    const { id, showD, showV, st } = remotes.cars[i];
    if (!isOwnBot(freeRoam, id)) add(showD, st === 'run' ? showV : 0);
  }
  if (state === 'running' || state === 'crashing') add(run.distance, player.speed);
  return others;
}

function add(d: number, v: number): void {
  const index = others.length;
  spare[index] ??= { d: 0, v: 0 };
  spare[index].d = d;
  spare[index].v = v;
  others.push(spare[index]);
}
