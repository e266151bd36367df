/** The system's media controls, on the lock screen and in the notifications: they show the track, pause and skip. */
import { deviceNavigator } from '@/shell/device';
import { isIosAudioShell } from './audioSession';

export interface MediaHost {
  /** Empty while the game's own music plays. */
  track(): string;
  playing(): boolean;
  canNext(): boolean;
  play(): void;
  pause(): void;
  next(): void;
}

const GAME_NAME = 'Corvena';
const STATION_NAME = 'Rádio Corvena';
const ARTWORK = { path: 'icons/icon-192.png', sizes: '192x192', type: 'image/png' } as const;
const UNUSED_ACTIONS = ['previoustrack', 'seekbackward', 'seekforward', 'seekto'] as const;
const REFRESH_MS = { afterSkip: 300, regular: 2000 } as const;

/** Browsers know different parts of the controls, and throw at the rest. */
function attempt(action: () => void): void {
  try {
    action();
  } catch {
    // The game goes on without that control.
  }
}

/** Answers the action that brings the controls up to date. */
export function installMediaSession(host: MediaHost): () => void {
  const session = deviceNavigator().mediaSession;
  if (!session || isIosAudioShell()) return () => undefined;
  const shown = { title: '', canNext: false };

  const handle = (action: MediaSessionAction, handler: (() => void) | null): void =>
    attempt(() => session.setActionHandler(action, handler));
  const skip = (): void => {
    host.next();
    setTimeout(refresh, REFRESH_MS.afterSkip);
  };
  const refresh = (): void => {
    const title = host.track() || GAME_NAME;
    const canNext = host.canNext();
    if (title !== shown.title) attempt(() => showTitle(session, title));
    if (canNext !== shown.canNext) handle('nexttrack', canNext ? skip : null);
    shown.title = title;
    shown.canNext = canNext;
    attempt(() => {
      session.playbackState = !document.hidden && host.playing() ? 'playing' : 'paused';
    });
  };

  for (const action of ['play', 'pause', 'stop'] as const) {
    handle(action, () => {
      if (action === 'play') host.play();
      else host.pause();
      refresh();
    });
  }
  for (const action of UNUSED_ACTIONS) handle(action, null);
  document.addEventListener('visibilitychange', refresh);
  setInterval(() => document.hidden || refresh(), REFRESH_MS.regular);
  refresh();
  return refresh;
}

function showTitle(session: MediaSession, title: string): void {
  const artwork = [{ src: new URL(ARTWORK.path, document.baseURI).href, sizes: ARTWORK.sizes, type: ARTWORK.type }];
  session.metadata = new MediaMetadata({ title, artist: STATION_NAME, album: GAME_NAME, artwork });
}
