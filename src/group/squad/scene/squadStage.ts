/** Builds the squad's scene for the place behind the menu, and lends it what it needs of the game. */
import type { Object3D } from 'three';
import type { Game } from '@/core/Game';
import { measureFreeArea } from '@/lobby/layout/freeArea';
import { SiegeStage } from '@/lobby/scenes/siege/SiegeStage';
import { prebuildCerco } from '@/lobby/scenes/siege/siegeStation';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import type { VenueTier } from '@/scenery/venueTier';
import { playTurboStyle } from '@/sound/engine/turboRelease';
import { SquadScene } from './SquadScene';

const PREPARE_LIMIT_MS = 4000;
/** How strong the turbo of a car that arrives is, 0 to 1. */
const HISS = 0.6;

export async function buildStage(game: Game, tier: VenueTier, rest: () => Promise<void>): Promise<SiegeStage> {
  const scene = new SquadScene(tier, await prebuildCerco(tier, rest, 0), {
    prepare: (car: Object3D) => prepareObject(game.renderer, car, PREPARE_LIMIT_MS),
    hiss: () => playTurboStyle(game.audio, 'cone', HISS),
  });
  return new SiegeStage(game, scene, (out) => game.screens.squad.inst?.measureFree(out) ?? measureFreeArea(out));
}
