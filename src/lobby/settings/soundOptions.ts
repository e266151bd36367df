/** The lobby's dialog for the music, the police radio and the horn. The player's own files are picked here too. */
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { minhaMusicaOn, onLaunchFlags } from '@/shell/launch/launchSwitches';
import type { MusicMixer } from '@/sound/music/MusicMixer';
import { adjustMusicRows } from '@/sound/silentSwitchTip';

/**
 * Each key is a boolean setting and names a `data-setting` row in the dialog. In a row, the button
 * with the value `on` stands for true and any other value for false.
 */
const SWITCHES = ['myMusic', 'mixMusic', 'policeRadio', 'hornButton', 'hazardButton'] as const;

function choicesOf(key: (typeof SWITCHES)[number]): Iterable<HTMLButtonElement> {
  return elById('sound-options').querySelectorAll<HTMLButtonElement>(`[data-setting="${key}"] button`);
}

/**
 * Meant to run once, because each call adds another set of listeners to the same elements.
 */
export function bindSoundOptions(game: Game): void {
  bindOpening(game);
  const volume = elById<HTMLInputElement>('music-volume');
  volume.addEventListener('input', () => {
    // The slider counts in percent and the setting in fractions, so 35 is stored as 0.35.
    game.commands.applySetting('musicVolume', Number(volume.value) / 100);
    paint(game);
  });
  for (const key of SWITCHES) {
    for (const button of choicesOf(key)) {
      button.addEventListener('click', () => {
        game.commands.applySetting(key, button.dataset.value === 'on');
        // The whole dialog is painted again, since `myMusic` also decides whether the volume and
        // `mixMusic` can be used.
        paint(game);
      });
    }
  }
  adjustMusicRows();
  offerMyTracks(game.music);
}

function bindOpening(game: Game): void {
  const dialog = elById('sound-options');
  const close = (): void => {
    setShown(dialog, false);
    elById('btn-sound-options').focus();
  };
  onClick('btn-sound-options', () => {
    paint(game);
    setHtml(elById('sound-options-note'), html``);
    setShown(dialog, true);
    elById('sound-options-close').focus();
  });
  onClick('sound-options-close', close);
  // Clicks on the dialog's contents bubble up to here with another target, so only its own surface
  // closes it.
  dialog.addEventListener('click', ({ target }) => target === dialog && close());
  // This listener outlives each opening. Without the check for visibility, Escape would pull the
  // focus to the opening button at any time.
  addEventListener('keydown', ({ code }) => code === 'Escape' && isUnhidden(dialog) && close());
}

function paint({ settings }: Game): void {
  const volume = elById<HTMLInputElement>('music-volume');
  // Rounding hides floating-point remainders: 0.29 * 100 gives 28.999999999999996, which is shown
  // as 29.
  volume.value = String(Math.round(settings.musicVolume * 100));
  volume.style.setProperty('--fill', `${volume.value}%`);
  setText(elById('music-volume-value'), `${volume.value}%`);
  for (const key of SWITCHES) {
    for (const button of choicesOf(key)) {
      // For a setting that is false, the `on` button compares true with false and stays plain,
      // while the other compares false with false and is marked.
      const chosen = (button.dataset.value === 'on') === settings[key];
      button.classList.toggle('active', chosen);
      button.setAttribute('aria-pressed', String(chosen));
    }
  }
  // Listening to another app settles both.
  for (const control of [volume, ...choicesOf('mixMusic')]) {
    control.disabled = settings.myMusic;
    control.closest('.setting')?.classList.toggle('disabled', settings.myMusic);
  }
}

/** Loads the row when the server's switch is on. A load that fails is tried again at the switches' next change. */
function offerMyTracks(music: MusicMixer): void {
  let asked = false;
  const load = async (): Promise<void> => {
    if (asked || !minhaMusicaOn()) return;
    // Set before the import is awaited, so that a change of switches during the load can't mount
    // the row twice.
    asked = true;
    try {
      const { mountMyTracks } = await import('@/sound/music/myTracksUi');
      mountMyTracks(music, (message) => setHtml(elById('sound-options-note'), message));
    } catch {
      asked = false;
    }
  };
  void load();
  onLaunchFlags(load);
}
