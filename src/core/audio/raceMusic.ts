/** Which music the game asks for in each frame, and whether it plays at all beside the player's other apps. */
import { clamp } from '@/base/maths';
import { paintMusicButtons } from '@/hud/musicButtons';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { type MusicMode, setMusic, setMusicEnabled, tickMusic } from '@/sound/music/MusicMixer';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';

registerTexts({
  'race.mus.mine': '<strong>Sua música está tocando</strong> · a do jogo fica quieta',
  'race.mus.toastOn': '<strong>Música ligada</strong>',
  'race.mus.toastOff': '<strong>Música desligada</strong>',
  'race.mus.gameOn': '<strong>Música do jogo ligada</strong> · toca junto com a sua',
  'race.mus.gameOff': '<strong>Música do jogo desligada</strong> · fica só a sua',
});

/** The music is muffled until the start signal, opens with the speed, and closes again in a crash. */
const INTENSITY = { countdown: 0.45, wrecked: 0.3, outOfIt: 0.7, slowest: 0.8, bySpeed: 0.2 } as const;

/** Called once a frame, after the steps. */
export function frameMusic(game: Game): void {
  const racing = RACE_STATES.has(game.state);
  setMusic(game.music, musicMode(game), racing && game.player.boosting, racing ? musicIntensity(game) : 1);
  tickMusic(game.music);
}

function musicMode({ state, chase, online, mp, live, streamer }: Game): MusicMode {
  const isAtMeet = online.match?.qn ?? (state === 'menu' && mp.qn);
  if (isAtMeet && (state === 'menu' || state === 'gameover' || RACE_STATES.has(state))) return 'quinta';
  if (RACE_STATES.has(state)) {
    if (chase.active) return 'chase';
    return streamer.active || live.inst?.onSet.size ? 'event' : 'race';
  }
  return state === 'menu' || state === 'gameover' ? 'menu' : 'off';
}

function musicIntensity({ state, player }: Game): number {
  if (state === 'countdown') return INTENSITY.countdown;
  if (state === 'crashing' || state === 'busted') return INTENSITY.wrecked;
  if (state === 'finished' || state === 'spectating') return INTENSITY.outOfIt;
  const { minSpeed, cruiseEnd } = PLAYER_CAR_TUNING;
  return INTENSITY.slowest + INTENSITY.bySpeed * clamp((player.speed - minSpeed) / (cruiseEnd - minSpeed), 0, 1);
}

/** Whether the game's own music is wanted. */
export function gameMusic({ settings, sound }: Game): boolean {
  return settings.music && !settings.myMusic && (!sound.otherMusic || sound.otherMusicKeep);
}

/** For after anything that `gameMusic` reads has changed, or the sound was switched. */
export function syncMusic(game: Game): void {
  // With the sound off, music would be fetched and decoded for nobody.
  setMusicEnabled(game.music, game.settings.sound && gameMusic(game));
  paintMusicButtons(gameMusic(game));
}

/** When only another app keeps the game's music quiet, the choice lasts as long as that app plays and is not stored. */
export function toggleMusic(game: Game): void {
  const { settings, sound, hud } = game;
  const on = !gameMusic(game);
  if (sound.otherMusic && settings.music && !settings.myMusic) {
    sound.otherMusicKeep = on;
    syncMusic(game);
    showToast(hud, trHtml(on ? 'race.mus.gameOn' : 'race.mus.gameOff'));
  } else {
    game.commands.applySetting('music', on);
    showToast(hud, trHtml(on ? 'race.mus.toastOn' : 'race.mus.toastOff'));
  }
}

/** Another app has started or stopped playing. */
export function setOtherMusic(game: Game, playing: boolean): void {
  const { sound } = game;
  const before = gameMusic(game);
  sound.otherMusic = playing;
  if (!playing) sound.otherMusicKeep = false;
  if (gameMusic(game) === before) return;
  syncMusic(game);
  if (playing) showToast(game.hud, trHtml('race.mus.mine'));
}
