/** What is seen when the player's car meets something, or its exhaust goes off: where the sparks fly, and how many. */
import { Vector3 } from 'three';
import { randRange } from '@/base/maths';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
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
const DEBRIS = { y: 0.8, leastPower: 4, mostPower: 12, speedPerPower: 8, stumblePower: 5 } as const;

const outlet = new Vector3();

function sparkBetween({ effects, player }: Game, other: Contact, shower: SparkShower, side: number): void {
  effects.sparks.emit((player.x + other.x) / 2, shower.y, other.z / 2, shower.count, shower.speed, side * shower.lean);
}

function scatterDebris({ effects, player, look }: Game, other: Contact, power: number, side: number): void {
  const paint = colorEntry(PAINTS, look.paint).hex;
  effects.crashFx.burst((player.x + other.x) / 2, DEBRIS.y, other.z / 2, power, -side, paint);
}

/** `side` is where the other party is, −1 or 1. */
export function showCrash(game: Game, other: Contact, side: number): void {
  const power = Math.min(DEBRIS.mostPower, DEBRIS.leastPower + game.run.crashSpeed / DEBRIS.speedPerPower);
  sparkBetween(game, other, CRASH_SPARKS, side);
  scatterDebris(game, other, power, side);
}

/** A crash that the run survives. */
export function showStumble(game: Game, other: Contact, side: number): void {
  sparkBetween(game, other, STUMBLE_SPARKS, side);
  scatterDebris(game, other, DEBRIS.stumblePower, side);
}

export function showBarrierBreak({ effects }: Game, x: number): void {
  const { count, speed, y, z } = BARRIER_SPARKS;
  effects.sparks.emit(x, y, z, count, speed);
}

/** `pushed` is the side that the player's car was shoved to. */
export function showPoliceBump(game: Game, policeCar: Contact, pushed: number): void {
  sparkBetween(game, policeCar, POLICE_SPARKS, -pushed);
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
