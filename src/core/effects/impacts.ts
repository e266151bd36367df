/** What is seen when the player's car meets something, or its exhaust goes off: where the sparks fly, and how many. */
import { Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { bodyPaint } from '@/cars/build/steps/carFinishes';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { CarLook } from '@/cars/look/carLook';
import type { Bang } from '@/player/backfire/bangs';
import type { Game } from '../Game';

/** `lean` is the share of their speed with which they fly to one side. */
interface SparkShower {
  count: number;
  speed: number;
  y: number;
  lean: number;
}

/** Where something was hit, relative to the road: the player's car is at z = 0. */
export interface Contact {
  x: number;
  z: number;
}

const CRASH_SPARKS: SparkShower = { count: 70, speed: 7, y: 0.7, lean: 0.4 };
const POLICE_SPARKS: SparkShower = { count: 30, speed: 5, y: 0.6, lean: 0.4 };
const STUMBLE_SPARKS: SparkShower = { count: 40, speed: 6, y: 0.7, lean: 0.4 };
const BARRIER_SPARKS = { count: 40, speed: 6, y: 0.8, z: -2.5 } as const;
const SCRAPE_SPARKS: SparkShower = { count: 2, speed: 3, y: 0.45, lean: 0.5 };
const BACKFIRE_SPARKS = { count: 3, speed: 2.5, outM: 0.4, fromPower: 0.7 } as const;
const DEBRIS = { y: 0.8, leastPower: 4, mostPower: 12, speedPerPower: 8, stumblePower: 5, replayPower: 9 } as const;

const outlet = new Vector3();

/** Halfway between the player's car and the other party. */
export function meetingPoint({ player }: Game, other: Contact): Contact {
  return { x: (player.x + other.x) / 2, z: other.z / 2 };
}

function sparkAt({ effects }: Game, { x, z }: Contact, { count, speed, y, lean }: SparkShower, side: number): void {
  effects.sparks.emit(x, y, z, count, speed, side * lean);
}

function scatterDebris({ effects }: Game, { x, z }: Contact, power: number, side: number, look: CarLook): void {
  const { color } = bodyPaint(look, CAR_SPECS[look.model]);
  effects.crashFx.burst(x, DEBRIS.y, z, power, -side, color.getHex());
}

/** `side` is where the other party is, −1 or 1. */
export function showCrash(game: Game, other: Contact, side: number): void {
  const power = Math.min(DEBRIS.mostPower, DEBRIS.leastPower + game.run.crashSpeed / DEBRIS.speedPerPower);
  const point = meetingPoint(game, other);
  sparkAt(game, point, CRASH_SPARKS, side);
  scatterDebris(game, point, power, side, game.look);
}

/** The crash of a replay, at the point where the two met. */
export function showRecordedCrash(game: Game, point: Contact, side: number, look: CarLook): void {
  sparkAt(game, point, CRASH_SPARKS, side);
  scatterDebris(game, point, DEBRIS.replayPower, side, look);
}

/** A crash that the run survives. */
export function showStumble(game: Game, other: Contact, side: number): void {
  const point = meetingPoint(game, other);
  sparkAt(game, point, STUMBLE_SPARKS, side);
  scatterDebris(game, point, DEBRIS.stumblePower, side, game.look);
}

export function showBarrierBreak({ effects }: Game, x: number): void {
  const { count, speed, y, z } = BARRIER_SPARKS;
  effects.sparks.emit(x, y, z, count, speed);
}

/** `pushed` is the side that the player's car was shoved to. */
export function showPoliceBump(game: Game, policeCar: Contact, pushed: number): void {
  sparkAt(game, meetingPoint(game, policeCar), POLICE_SPARKS, -pushed);
}

export function showWallScrape({ effects, player }: Game, wallSide: number): void {
  const { count, speed, y, lean } = SCRAPE_SPARKS;
  effects.sparks.emit(player.x + (wallSide * player.width) / 2, y, randRange(-1, 1), count, speed, wallSide * lean);
}

export function showBang({ effects, player: { exhaust } }: Game, { power, flame }: Bang): void {
  const { count, speed, outM, fromPower } = BACKFIRE_SPARKS;
  exhaust?.bang(power, flame);
  const sparking = flame && (power > fromPower || exhaust?.fireSparks);
  if (sparking && exhaust?.randomOutlet(outM, outlet)) effects.sparks.emit(outlet.x, outlet.y, outlet.z, count, speed);
}
