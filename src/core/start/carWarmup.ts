/** Compiles the shaders of a car that is not on screen yet, so that it can appear without a stutter. */
import { type Group, Mesh, type Object3D, Points } from 'three';
import { gateTurn, type WarmLevel, warmReset, warmTimed } from '@/base/loading/warmGate';
import { specialPaintMat } from '@/cars/paint/specialPaints';
import { disposeSample, makeLiteCarSample, sampleOf } from '@/cars/thumbs/shaderSamples';
import { liteSample, liteSampleKey, raceSpare } from '@/player/model/raceCopy';
import { warmSample } from '@/render/batch/gameBatchers';
import { compileNow, prepareObject, touchPrograms, untouchedPrograms } from '@/render/warmup/shaderWarmup';
import type { Game } from '../Game';
import { OUT_OF_SIGHT } from './warmParts';

const REMOTE_CAR_LIMIT_MS = 3000;

interface CarWarming {
  /** The car is drawn by the traffic's batch. */
  asTraffic: boolean;
  /** Asked before every turn: once it answers false the work is given up. */
  stillWanted(): boolean;
  level: WarmLevel;
  /** A race does not put it off. */
  duringRace?: boolean;
}

/**
 * Called in every step; it starts the warm-up of a race copy that has just been built. In a race only a micro copy, which
 * is drawn like the traffic and needs hardly any shaders of its own.
 */
export function warmRaceCar(game: Game, running: boolean): void {
  const { warm, player } = game;
  const spare = warm.raceCarWarmBusy ? null : raceSpare(player);
  if (!spare || warm.raceCarWarmed.has(spare)) return;
  if (!running || player.raceCopy.raceMicro) void warmSpare(game, spare);
}

async function warmSpare(game: Game, spare: Group): Promise<void> {
  const { warm, player, state } = game;
  const stillWanted = () => game.state === state && !game.rig.showroom.on && raceSpare(player) === spare;
  warm.raceCarWarmBusy = true;
  const asTraffic = player.raceCopy.raceMicro;
  const warmed = await warmCarGroup(game, spare, { asTraffic, stillWanted, level: 0, duringRace: true });
  if (warmed) warm.raceCarWarmed.add(spare);
  warm.raceCarWarmBusy = false;
}

function coldLiteKey({ player, warm }: Game): string | null {
  const key = liteSampleKey(player);
  return key === warm.liteSampleKey ? null : key;
}

/** Called in every step of the menu: a race may start before the micro copy is built, and its shaders must be ready. */
export function warmLiteSample(game: Game): void {
  const key = game.warm.liteSampleBusy ? null : coldLiteKey(game);
  if (key !== null) void warmLiteMaterials(game, key);
}

async function warmLiteMaterials(game: Game, key: string): Promise<void> {
  const { warm, player } = game;
  const sample = makeLiteCarSample(liteSample(player));
  const stillWanted = () => game.state === 'menu' && !game.rig.showroom.on && liteSampleKey(player) === key;
  warm.liteSampleBusy = true;
  if (await warmCarGroup(game, sample, { asTraffic: true, stillWanted, level: 0 })) warm.liteSampleKey = key;
  disposeSample(sample);
  warm.liteSampleBusy = false;
}

export function warmRaceCarNow(game: Game): void {
  const { warm, player } = game;
  const spare = raceSpare(player);
  const key = coldLiteKey(game);
  if (spare) {
    const cold = !warm.raceCarWarmed.has(spare);
    if (cold && warmCarGroupNow(game, spare, player.raceCopy.raceMicro)) warm.raceCarWarmed.add(spare);
  } else if (key !== null) {
    const sample = makeLiteCarSample(liteSample(player));
    if (warmCarGroupNow(game, sample, true)) warm.liteSampleKey = key;
    disposeSample(sample);
  }
}

/** A late car is shown as soon as it is built, and a special paint has shaders of its own. */
export function warmLatePaint(game: Game): void {
  const paint = specialPaintMat(game.player.slot.want?.look.paint ?? '');
  if (!paint) return;
  const sample = sampleOf('latePaint', [paint]);
  warmCarGroupNow(game, sample, false);
  disposeSample(sample);
}

/** One mesh a turn. Answers whether it came to the end. */
export async function warmCarGroup(game: Game, group: Group, how: CarWarming): Promise<boolean> {
  const { renderer } = game;
  const { asTraffic, stillWanted, level, duringRace } = how;
  await gateTurn(level, duringRace);
  if (!stillWanted()) return false;
  const pieces = warmTimed(() => whileInScene(game, group, () => piecesToCompile(game, group, asTraffic)));
  while (pieces.length > 0 || untouchedPrograms(renderer)) {
    await gateTurn(level, duringRace);
    if (!stillWanted()) return false;
    const piece = touchPrograms(renderer, Infinity, 0) > 0 ? undefined : pieces.shift();
    if (piece) warmTimed(() => whileInScene(game, group, () => compileNow(renderer, piece)));
  }
  warmReset(level);
  return true;
}

/** For another player's car, which may come in the middle of a race: one program a frame, where compiling blocks it. */
export async function prepareRemoteCar(game: Game, car: Group, lite: boolean): Promise<void> {
  const batcher = lite ? game.batches.traffic : game.batches.cars;
  // A few full cars are drawn on their own.
  if (lite || batcher.busy) warmTimed(() => whileInScene(game, car, () => warmSample(batcher, car, lite)));
  await prepareObject(game.renderer, car, REMOTE_CAR_LIMIT_MS, { framewise: true });
}

function warmCarGroupNow(game: Game, group: Group, asTraffic: boolean): boolean {
  const compile = (piece: Object3D) => compileNow(game.renderer, piece);
  return whileInScene(game, group, () => piecesToCompile(game, group, asTraffic).every(compile));
}

function piecesToCompile({ batches }: Game, group: Group, asTraffic: boolean): Object3D[] {
  if (asTraffic) return warmSample(batches.traffic, group);
  const pieces: Object3D[] = [];
  group.traverseVisible((node) => (node instanceof Mesh || node instanceof Points) && pieces.push(node));
  return pieces;
}

function whileInScene<Result>({ scene }: Game, group: Group, work: () => Result): Result {
  const { parent, visible } = group;
  const place = group.position.clone();
  group.position.set(0, OUT_OF_SIGHT.y, OUT_OF_SIGHT.z);
  group.visible = true;
  scene.add(group);
  group.updateMatrixWorld(true);
  try {
    return work();
  } finally {
    scene.remove(group);
    parent?.add(group);
    group.visible = visible;
    group.position.copy(place);
    group.updateMatrixWorld(true);
  }
}
