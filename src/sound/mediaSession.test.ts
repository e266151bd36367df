// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { installMediaSession } from './mediaSession';

it('shows the track and offers the next one only while there is a list, in a browser that knows few actions', () => {
  vi.useFakeTimers();
  const handlers = new Map<string, (() => void) | null>();
  const session = {
    metadata: { title: '' },
    playbackState: 'none',
    setActionHandler(action: string, handler: (() => void) | null) {
      // The installer clears the seek actions before it sets its timer and first refreshes, so an
      // uncaught throw here would leave the title empty.
      if (action.startsWith('seek')) throw new TypeError(action);
      handlers.set(action, handler);
    },
  };
  vi.stubGlobal('navigator', { mediaSession: session });
  // Called with `new`, Object hands back the very object it was given, so the title can be read
  // from it.
  vi.stubGlobal('MediaMetadata', Object);
  const list: string[] = [];
  let playing = true;
  installMediaSession({
    track: () => list[0] ?? '',
    canNext: () => list.length > 0,
    next: () => list.shift(),
    playing: () => playing,
    play: vi.fn(),
    pause() {
      playing = false;
    },
  });
  expect([session.metadata.title, session.playbackState]).toEqual(['Corvena', 'playing']);

  list.push('Samba');
  vi.advanceTimersByTime(2000);
  expect(session.metadata.title).toBe('Samba');
  handlers.get('nexttrack')?.();
  // A skip refreshes after 300 ms, while the regular round is not due before 4000.
  vi.advanceTimersByTime(300);
  expect([session.metadata.title, handlers.get('nexttrack')]).toEqual(['Corvena', null]);
  // Stop shares the pause branch and refreshes at once, so no timer has to run.
  handlers.get('stop')?.();
  expect(session.playbackState).toBe('paused');
});
