/** Joins the small buttons that stand around the lobby and the race to the game. */
import { elById } from '@/base/dom/elements';
import { gameMusic, syncMusic } from '@/core/audio/raceMusic';
import type { Game } from '@/core/Game';
import { MUSIC_BUTTONS } from '@/hud/musicButtons';
import { showToast } from '@/hud/race/Notices';
import { onLangChange, registerTexts, trHtml } from '@/shell/text/texts';

registerTexts({
  'race.mus.toastOn': '<strong>Música ligada</strong>',
  'race.mus.toastOff': '<strong>Música desligada</strong>',
  'race.mus.gameOn': '<strong>Música do jogo ligada</strong> · toca junto com a sua',
  'race.mus.gameOff': '<strong>Música do jogo desligada</strong> · fica só a sua',
});

export function bindMusicButtons(game: Game): void {
  for (const id of MUSIC_BUTTONS) {
    elById(id).addEventListener('click', (event) => {
      event.preventDefault();
      toggleMusic(game);
    });
  }
  syncMusic(game);
  onLangChange(() => syncMusic(game));
}

/** When only another app keeps the game's music quiet, the choice lasts as long as that app plays and is not stored. */
function toggleMusic(game: Game): void {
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
