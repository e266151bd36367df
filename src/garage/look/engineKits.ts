/** What the player's look makes of the car's engine: its voice and the colour of its nitro. */

import { ENGINE_SOUNDS, type EngineSound } from '@/cars/catalogue/engineSounds';
import { engineKitSound, soundForPerf } from '@/cars/catalogue/engineSoundTuning';
import { STOCK_PERF } from '@/cars/upgrades/carPerf';
import { engineKitOf } from '@/cars/upgrades/engineKit';
import type { Game } from '@/core/Game';
import { gearCountOf } from '@/player/gears/gearTables';
import { setEngine } from '@/sound/engine/EngineVoice';
import { shapeEngineVoice } from '@/sound/engine/engineVoiceShaping';

function engineSound({ look }: Game): EngineSound {
  const tuned = soundForPerf(ENGINE_SOUNDS[look.model], STOCK_PERF);
  return engineKitSound(shapeEngineVoice(tuned, look.model), engineKitOf(look));
}

export function applyEngineSound(game: Game): void {
  setEngine(game.audio, engineSound(game), gearCountOf(game.look.model));
}
