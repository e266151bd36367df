// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { announceLaunch, takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { MusicMixer, trackName } from './MusicMixer';
import { MyTracksPlayer } from './MyTracksPlayer';
import { mountMyTracks } from './myTracksUi';

/**
 * The files are empty and carry no type, so the name is all that can mark one as audio.
 */
const files = (...names: string[]) => names.map((name) => new File([''], name));

it('lists the songs among the picked files, names them safely, and lets them go with the switch', () => {
  takeLaunchSwitches({ minhaMusica: true });
  const [music, toast, revoke] = [new MusicMixer(), vi.fn(), vi.spyOn(URL, 'revokeObjectURL')];
  mountMyTracks(document.body, music, toast);
  const pick = (...names: string[]) => {
    const chooser = elById('my-tracks').querySelector('input');
    // Covers the chooser's own list; `configurable` lets the next pick replace it again.
    Object.defineProperty(chooser, 'files', { value: files(...names), configurable: true });
    chooser?.dispatchEvent(new Event('change'));
    return String(toast.mock.lastCall);
  };

  expect(pick('capa.png', '<img src=x>.MP3', 'v1.2.flac')).toContain('2 músicas');
  // A pick without songs leaves the earlier list playing, as the next check shows.
  expect(pick('capa.png')).toContain('nenhum arquivo');
  expect(elById('my-tracks-now').textContent).toBe('Tocando: <img src=x> · 2 na lista');
  document.querySelector<HTMLElement>('[data-mt="next"]')?.click();
  // Only the last extension is dropped from the name.
  expect(trackName(music)).toBe('v1.2');

  // A launch without the switch empties the list: two songs, two object URLs given back.
  announceLaunch(takeLaunchSwitches({}));
  expect([trackName(music), revoke.mock.calls.length]).toEqual(['', 2]);
});

it('passes over files that cannot be played, and stops when none can', () => {
  const player = new MyTracksPlayer(() => undefined);
  const play = vi.spyOn(player.el, 'play').mockRejectedValue(new Error('no gesture'));
  player.set(files('a.mp3', 'b.mp3', 'c.mp3'));
  player.setPlaying(true);
  // Five errors meet three files: the first two move on to b and c, the third ends the run, and
  // the rest start nothing.
  for (let errors = 0; errors < 5; errors++) player.el.dispatchEvent(new Event('error'));
  expect([player.current, play.mock.calls.length]).toEqual(['c', 3]);
});
