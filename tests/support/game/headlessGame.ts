// The whole game in Node: booted by its real entry, with its real flow, features and back end, on the workbench's
// clock. As in a page there is one game to a test file, so what the file imports is what the game runs.
import { setTimeout } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, expect, vi } from 'vitest';
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { IN_MEMORY } from '../../../server/store/Store';
import { TEST_TIME, TestServer } from '../../../server/testing/TestServer';
import { Drive } from '../../../workbench/game/Drive';
import { SceneParams } from '../../../workbench/scene';
import { installNetwork } from '../standIns/relayLink';
import { alertsWithoutRow } from './alertRows';
import { installHeadlessPage, leaveHeadlessPage } from './headlessPage';
import { MortalServer } from './MortalServer';

/** One way to the relay. */
const LINK_MS = 40;
const RELAY_TICK_MS = 100;
const LAST_ANSWERS_MS = 50;
const NO_ANSWER = new Promise<never>(() => {});

interface Options {
  /** Registers this name, and starts signed in. */
  account?: string;
  /** With the locked cars and the journey that a new account meets in the real game. */
  newcomers?: boolean;
  /** Those of the workbench's scene `game`, such as `'set.gearbox': 'manual'`. */
  params?: Record<string, string>;
  /** Where the server keeps its records. Without a file it loses them when it is killed. */
  database?: string;
  /** Runs before the game boots, such as to fill the device's storage. */
  prepare?: () => void;
}

/** `backEnd` is what runs first; once `server` has been killed, `server.running` takes its place. */
type HeadlessGame = Drive & { backEnd: TestServer; server: MortalServer };

export function useHeadlessGame(options: Options = {}): () => HeadlessGame {
  const { account, newcomers, params, database = IN_MEMORY, prepare } = options;
  let headless: HeadlessGame;
  let ticks: ReturnType<typeof setInterval>;
  const uncaught: unknown[] = [];
  let left = false;
  beforeAll(async () => {
    const openServer = () =>
      new TestServer({
        newcomers,
        env: { DATABASE: database },
        // The server's time passes with the game's, or every run would seem to have taken none.
        realTime: () => TEST_TIME + Math.floor(headless ? performance.now() : 0),
      });
    const backEnd = openServer();
    const server = new MortalServer(backEnd, openServer);
    installHeadlessPage('http://localhost/', async (request) => {
      const answer = await server.answer(request);
      return left ? NO_ANSWER : answer;
    });
    installNetwork({ delayMs: () => LINK_MS, accept: server.accept });
    globalThis.reportError = (error) => uncaught.push(error);
    if (account) localStorage.setItem(TOKEN_KEY, (await backEnd.signUp(account)).token);
    prepare?.();
    const drive = await Drive.boot(new SceneParams(new URLSearchParams({ tier: 'low', remember: '1', ...params })));
    headless = Object.assign(drive, { backEnd, server });
    ticks = setInterval(() => server.tick(), RELAY_TICK_MS);
  });
  // A frame that throws does not stop the game, but it fails the test.
  afterEach(() => expect(uncaught.splice(0)[0]).toBeUndefined());
  // Some alerts come with a feature, and only its tests ever see them.
  afterEach(() => expect(alertsWithoutRow()).toEqual([]));
  afterAll(async () => {
    clearInterval(ticks);
    await vi.dynamicImportSettled();
    // The page is gone. What it asks for now is never answered, and what it had asked for finds the store still open.
    globalThis.fetch = () => NO_ANSWER;
    await setTimeout(LAST_ANSWERS_MS);
    // The server may hold a request for longer than that. It ends on the open store, and nobody hears the answer.
    left = true;
    await leaveHeadlessPage();
  });
  return () => headless;
}
