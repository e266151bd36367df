/** The audio of the car's sound parts: ECU, air filter and turbo. */
import { SoundPartsAudio } from '@/sound/parts/SoundPartsAudio';
import type { Game } from '../Game';

/** Made on first use. */
export function e2({ sound, audio }: Game): SoundPartsAudio {
  sound.e2a ??= new SoundPartsAudio(audio);
  return sound.e2a;
}
