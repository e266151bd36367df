// The whole game in Node: booted by its real entry, with its real flow, features and back end, on the workbench's
// clock. As in a page there is one game to a test file, so what the file imports is what the game runs.
import { setImmediate } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { TEST_TIME, TestServer } from '../../server/testing/TestServer';
import { Drive } from '../../workbench/game/Drive';
import { SceneParams } from '../../workbench/scene';
import { installHeadlessPage } from './headlessPage';
import { installNetwork } from './relayLink';

/** One way to the relay. */
const LINK_MS = 40;
const RELAY_TICK_MS = 100;

interface Options {
  /** Registers this name, and starts signed in. */
  account?: string;
  /** With the locked cars and the journey that a new account meets in the real game. */
  newcomers?: boolean;
  /** Those of the workbench's scene `game`, such as `'set.gearbox': 'manual'`. */
  params?: Record<string, string>;
}

type HeadlessGame = Drive & { backEnd: TestServer };

export function useHeadlessGame({ account, newcomers, params }: Options = {}): () => HeadlessGame {
  let headless: HeadlessGame;
  let ticks: ReturnType<typeof setInterval>;
  const uncaught: unknown[] = [];
  beforeAll(async () => {
    // The server's time passes with the game's, or every run would seem to have taken none.
    const backEnd = new TestServer({
      newcomers,
      realTime: () => TEST_TIME + Math.floor(headless ? performance.now() : 0),
    });
    installHeadlessPage('http://localhost/', backEnd.app.fetch);
    installNetwork({
      delayMs: () => LINK_MS,
      accept(socket, url) {
        const { relay, parties, chat, streams } = backEnd.backEnd;
        const service = [chat, parties, streams].find((each) => each.serves(new URL(url))) ?? relay;
        return service.connect({ address: '', ...socket }, new URL(url));
      },
    });
    globalThis.reportError = (error) => uncaught.push(error);
    if (account) localStorage.setItem(TOKEN_KEY, (await backEnd.signUp(account)).token);
    const drive = await Drive.boot(new SceneParams(new URLSearchParams({ tier: 'low', remember: '1', ...params })));
    headless = Object.assign(drive, { backEnd });
    ticks = setInterval(() => {
      backEnd.backEnd.relay.tick();
      backEnd.backEnd.parties.tick();
      backEnd.backEnd.chat.tick();
      backEnd.backEnd.streams.tick();
    }, RELAY_TICK_MS);
  });
  // A frame that throws does not stop the game, but it fails the test.
  afterEach(() => expect(uncaught.splice(0)[0]).toBeUndefined());
  afterAll(async () => {
    clearInterval(ticks);
    // The page is gone. What it asks for now is never answered, and what it had asked for finds the store still open.
    globalThis.fetch = () => new Promise(() => {});
    await setImmediate();
    headless?.backEnd.close();
  });
  return () => headless;
}
