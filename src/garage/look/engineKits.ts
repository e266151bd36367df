/** What the player's look makes of the car's engine: its voice, its sound parts and the smoke of its kit. */
import { levelsOf } from '@/account/api/carPerformance';
import { ENGINE_SOUNDS, type EngineSound } from '@/cars/catalogue/engineSounds';
import { engineKitSound, soundForPerf } from '@/cars/catalogue/engineSoundTuning';
import { nitroColorFor, setChosenNitroColor } from '@/cars/cosmetics/nitroChoice';
import { nitroColorsOn } from '@/cars/owned/lookSwitches';
import { perfAsStarter } from '@/cars/owned/starters';
import { engineKitFromLook, engineKitOf, setEngineKitOwned } from '@/cars/upgrades/engineKit';
import type { Game } from '@/core/Game';
import { isRacePhase } from '@/core/gameStates';
import { applyHeadColor } from '@/core/race/specialPowers';
import { setNitroStyle } from '@/player/carExhaust';
import { gearCountOf } from '@/player/gears/gearTables';
import { KitSmoke } from '@/render/effects/smoke/KitSmoke';
import { a11yState } from '@/shell/a11y/a11yState';
import { setEngine, setKit } from '@/sound/engine/engineVoice';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';
import type { EcuDemo } from '../sound/ecuDemo';
import { wornLook } from './shownLook';

const SMOKE_LENGTH_M = 4.4;
/** What the tutorial car sounds like, whatever the player owns. */
const TUTORIAL_PERF = perfAsStarter('turbo');

/** The engine kit as it was last applied. */
export class EngineKitState {
  v8 = false;
  kitFx: KitSmoke | null = null;
  ecuDemo: EcuDemo | null = null;
}

function engineSound(game: Game): EngineSound {
  const { account, replay, starter } = game;
  const { standIn } = starter;
  const look = replay.saved?.look ?? game.look;
  if (standIn && !replay.saved) return soundForPerf(ENGINE_SOUNDS[standIn.model], TUTORIAL_PERF);
  const tuned = soundForPerf(ENGINE_SOUNDS[look.model], levelsOf(account, look.model));
  return engineKitSound(shapeEngineVoice(tuned, look.model), wornKit(game));
}

/** In a saved replay, what whoever recorded it had fitted. */
function wornKit({ replay: { saved }, look }: Game) {
  return saved ? engineKitFromLook(saved.look) : engineKitOf(look);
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

export function applyEngineSound(game: Game): void {
  setEngine(game.audio, engineSound(game), gearCountOf(wornLook(game).model));
  applyKit(game);
}

/** After every change of the user record. A run keeps the engine that it began with. */
export function syncEngineOwned(game: Game): void {
  setEngineKitOwned(game.account.owned);
  if (!isRacePhase(game.state)) applyEngineSound(game);
}

/** Likewise. A guest's choice is left alone: it may be the account's, after the next sign-in. */
export function syncNitroOwned(game: Game): void {
  const lost = game.account.loggedIn && nitroColorsOn() && nitroNow(game) !== game.settings.nitroColor;
  if (lost) game.commands.applySetting('nitroColor', 'blue');
  else applyNitroStyle(game);
}

function applyKit(game: Game): void {
  const { audio, kit, player, settings } = game;
  const { v8, fx } = wornKit(game);
  kit.v8 = v8;
  setKit(audio, v8);
  if (fx && !kit.kitFx) {
    kit.kitFx = new KitSmoke(SMOKE_LENGTH_M, settings.quality === 'low');
    player.root.add(kit.kitFx.group);
  } else if (!fx) {
    kit.kitFx?.dispose();
    kit.kitFx = null;
  }
  applyHeadColor(game);
}

export function kitTick({ kit }: Game, dt: number): void {
  kit.kitFx?.update(dt, a11yState.photo || a11yState.reduceMotion);
}
