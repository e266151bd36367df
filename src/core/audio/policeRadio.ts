/** Plugs the police radio into the game's sound, and tells it in each step how the pursuit stands. */
import { radioCue } from '@/hud/a11yCues';
import { busOut } from '@/sound/graph/soundGraph';
import { duckMusic, type MusicMixer } from '@/sound/music/MusicMixer';
import { CopRadio, setRadioEnabled, updateRadio } from '@/sound/radio/CopRadio';
import type { SoundEngine } from '@/sound/SoundEngine';
import type { Game } from '../Game';

export function createCopRadio(audio: SoundEngine, music: MusicMixer): CopRadio {
  return new CopRadio({
    // The context and the output are fetched at the moment of use, because `audio.context` can
    // still be missing when the radio is built.
    context: () => audio.context,
    output: () => busOut(audio, 'fx'),
    onLine: radioCue,
    duck(musicLevel, sirenLevel) {
      duckMusic(music, musicLevel);
      audio.radioDuck = sirenLevel;
    },
  });
}

export function applyRadioSetting({ copRadio, settings }: Game): void {
  // Both settings must be on. The result is handed over as a plain value, so this has to run again
  // after either one changes.
  setRadioEnabled(copRadio, settings.policeRadio && settings.sound);
}

export function stepRadio(game: Game): void {
  const { police, chase } = game;
  // One record is refilled in place, so a field left out below would keep its value from the step
  // before.
  const frame = game.sound.radioFrame;
  frame.state = game.state;
  frame.police = police.cruiser !== null || police.count > 0 || game.blitz.distance > 0;
  frame.pursuit = police.status === 'pursuit';
  frame.chase = chase.active;
  frame.chaseHeat = chase.heat;
  frame.heli = game.heli?.phase ?? 'none';
  frame.heliCooldown = game.heli?.heat.cooldown ?? 0;
  frame.dark = game.powers.lightsOff;
  frame.bust = police.bust;
  updateRadio(game.copRadio, game.tick.liveDt, frame);
}
