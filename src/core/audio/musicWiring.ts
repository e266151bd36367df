/** Joins the music to the sound engine, to the system's media controls and to what other apps play. */
import { watchOtherAudio } from '@/sound/audioSession';
import { installMediaSession } from '@/sound/mediaSession';
import { attachMusic, nextTrack, setMusicVolume, trackName } from '@/sound/music/MusicMixer';
import { resumeSound, suspendSound } from '@/sound/soundCore';
import type { Game } from '../Game';
import { setOtherMusic } from './raceMusic';

export function wireMusic(game: Game): void {
  const { audio, music } = game;
  setMusicVolume(music, game.settings.musicVolume);
  const refreshControls = installMediaControls(game);
  audio.onReady = (ctx, master) => {
    attachMusic(music, master, audio.random);
    ctx.addEventListener('statechange', refreshControls);
    refreshControls();
  };
  watchOtherAudio((playing) => setOtherMusic(game, playing));
}

function installMediaControls(game: Game): () => void {
  const { audio, music } = game;
  return installMediaSession({
    track: () => trackName(music),
    playing: () => audio.context?.state === 'running',
    canNext: () => trackName(music) !== '',
    next: () => nextTrack(music),
    play() {
      if (!document.hidden && game.state !== 'paused') resumeSound(audio);
    },
    pause() {
      // In an online race there is no pause, and a race without sound is no fair one.
      if (game.online.timed) return;
      game.commands.pause();
      suspendSound(audio);
    },
  });
}
