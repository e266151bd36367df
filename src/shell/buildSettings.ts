/** What is fixed when the game is built: which build this is, and where its server lives. */
import { LOCAL_PORT } from '@/base/localPort';

/** What a device has learnt about its own speed is kept for one version. */
export const GAME_VERSION = '1.0.0';

/** The build's time in milliseconds, in base 36. What is cached on the device per build is keyed by it. */
export const BUILD_TAG: string = import.meta.env?.VITE_BUILD_TAG || 'dev';

const RELAY_URL: string | undefined = import.meta.env?.VITE_RELAY_URL;
/** For code that runs without a page. */
const LOCAL_ORIGIN = `http://localhost:${LOCAL_PORT}`;

/** The relay's WebSocket address: the page's own origin unless the build names another. */
export function relayBase(): string {
  const origin = typeof location === 'undefined' ? LOCAL_ORIGIN : location.origin;
  return (RELAY_URL || origin.replace(/^http/, 'ws')).replace(/\/+$/, '');
}

/** The relay's server for HTTP calls, without a trailing slash. */
export function httpBase(): string {
  return relayBase().replace(/^ws/, 'http');
}
