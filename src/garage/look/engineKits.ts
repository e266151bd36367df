/** What the player's look makes of the car's engine: its voice, its sound parts and the smoke of its kit. */
import { levelsOf } from '@/account/api/carPerformance';
import { ENGINE_SOUNDS, type EngineSound } from '@/cars/catalogue/engineSounds';
import { engineKitSound, soundForPerf } from '@/cars/catalogue/engineSoundTuning';
import { nitroColorFor, setChosenNitroColor } from '@/cars/cosmetics/nitroChoice';
import type { CarLook } from '@/cars/look/carLook';
import { perfAsStarter } from '@/cars/owned/starters';
import { type EngineKitBits, engineKitFromLook, engineKitOf, setEngineKitOwned } from '@/cars/upgrades/engineKit';
import type { Game } from '@/core/Game';
import { isRacePhase } from '@/core/gameStates';
import { applyHeadColor } from '@/core/race/specialPowers';
import { setNitroStyle } from '@/player/carExhaust';
import { gearCountOf } from '@/player/gears/gearTables';
import { KitSmoke } from '@/render/effects/smoke/KitSmoke';
import { a11yState } from '@/shell/a11y/a11yState';
import { type CarVoice, DEFAULT_VOICE } from '@/sound/engine/engineVoice';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';
import type { EcuDemo } from '../sound/ecuDemo';
import { wornLook } from './shownLook';

const SMOKE_LENGTH_M = 4.4;
/** What the tutorial car sounds like, whatever the player owns. */
const TUTORIAL_PERF = perfAsStarter('turbo');

/** The player's engine as it was last fitted. */
export class EngineKitState {
  voice: CarVoice = DEFAULT_VOICE;
  kitFx: KitSmoke | null = null;
  ecuDemo: EcuDemo | null = null;
}

function engineSound({ account, starter }: Game, look: CarLook, kit: EngineKitBits): EngineSound {
  if (look === starter.standIn) return soundForPerf(ENGINE_SOUNDS[look.model], TUTORIAL_PERF);
  const tuned = soundForPerf(ENGINE_SOUNDS[look.model], levelsOf(account, look.model));
  return engineKitSound(shapeEngineVoice(tuned, look.model), kit);
}

/** The colour that the player has chosen, or blue while that is not theirs. */
function nitroNow({ settings, account }: Game): string {
  const colour = nitroColorFor(settings.nitroColor, account.owned);
  setChosenNitroColor(colour);
  return colour;
}

export function applyNitroStyle(game: Game): void {
  setNitroStyle(game.player, game.settings.nitroFlames, nitroNow(game));
}

/** Fits the engine of the car that the player now has. Whose car is heard is the sound's to say, in every step. */
export function applyEngineSound(game: Game): void {
  const look = wornLook(game);
  // A car that stands in for the player's shows its own kit, and not what the player owns.
  const kit = look === game.look ? engineKitOf(look) : engineKitFromLook(look);
  const profile = engineSound(game, look, kit);
  game.kit.voice = { profile, gears: gearCountOf(look.model), v8: kit.v8, sx: look.sx };
  fitSmoke(game, kit.fx);
}

/** After every change of the user record. A run keeps the engine that it began with. */
export function syncEngineOwned(game: Game): void {
  setEngineKitOwned(game.account.owned);
  if (!isRacePhase(game.state)) applyEngineSound(game);
}

function fitSmoke(game: Game, fx: boolean): void {
  const { kit, player, settings } = game;
  if (fx && !kit.kitFx) {
    kit.kitFx = new KitSmoke(SMOKE_LENGTH_M, settings.quality === 'low');
    player.visual.add(kit.kitFx.group);
  } else if (!fx) {
    kit.kitFx?.dispose();
    kit.kitFx = null;
  }
  applyHeadColor(game);
}

export function kitTick({ kit }: Game, dt: number): void {
  kit.kitFx?.update(dt, a11yState.photo || a11yState.reduceMotion);
}
