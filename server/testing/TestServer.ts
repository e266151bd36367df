// The real back end for tests, the workbench and the bench: a database in memory, stand-ins on, and a clock that
// stands still until it is moved.
import type { Hono } from 'hono';
import { addressed } from '@/account/client/routeAddress';
import { TERMS_VERSION } from '@/account/terms/terms';
import type { LaunchSwitch } from '@/base/launchTable';
import { seededRandom } from '@/base/seededGenerators';
import { accountByName } from '../account/accounts';
import { userRecord } from '../account/userRecord';
import { runAdmin } from '../admin/runAdmin';
import type { AnswerOf, BodyOf, RouteName } from '../api';
import { createApp } from '../app';
import { BackEnd, type BackEndOptions } from '../BackEnd';
import { type Environment, readSettings } from '../settings';
import { type ServeSockets, serveSockets } from '../sockets/serveSockets';
import { setSwitch } from '../status/switches';
import { IN_MEMORY } from '../store/Store';
import { timeOf } from '../time/calendar';
import { closeWhatIsDue } from '../time/closings';
import { CLOSINGS } from '../timetable';
import { grant, type Reward } from '../wallet/rewards';

export const TEST_PASSWORD = 'senha-de-teste';
/** A Wednesday noon of the first season. */
export const TEST_TIME = timeOf('2026-10-14 12:00');
const CHEAPEST_SCRYPT = 2;
/** Cars that wait for a level, and gifts for the first races, would stand in the way of most tests. */
const ONLY_FOR_NEWCOMERS = ['progCarros', 'jornada10'] as const;

interface TestOptions extends BackEndOptions {
  /** Settings; `STAND_INS: ''` gives the server as players meet it. For a clock that runs, pass `realTime`. */
  env?: Environment;
  siteFolder?: string;
  /** Players begin as in the real game, with locked cars and the journey of the first races. */
  newcomers?: boolean;
}

/**
 * In a test, `Math.random` deals the same numbers on every run, so its races have the same roads. Only the seed is drawn
 * from it: a test that replaces it must not make two tokens alike.
 */
function repeatableBytes(): (count: number) => Buffer {
  const random = seededRandom(Math.random() * 2 ** 32);
  return (count) => Buffer.from(Array.from({ length: count }, () => Math.floor(random() * 256)));
}

/** Somebody who sends requests: a guest, or a session. */
class Caller {
  constructor(
    private readonly app: Hono,
    readonly token?: string,
  ) {}

  /** The answer, whatever it is. */
  async call<Name extends RouteName>(name: Name, body?: BodyOf<Name>): Promise<AnswerOf<Name>> {
    const { path, ...request } = addressed(name, body, this.token);
    return (await this.app.request(path, request)).json();
  }

  /** The answer of a request that must succeed. */
  async ok<Name extends RouteName>(name: Name, body?: BodyOf<Name>) {
    const answer = await this.call(name, body);
    if (!answer.ok) throw new Error(`${name} was refused: ${answer.error}`);
    return answer as Extract<AnswerOf<Name>, { ok: true }>;
  }
}

export type TestPlayer = Awaited<ReturnType<TestServer['signUp']>>;

export class TestServer {
  readonly backEnd: BackEnd;
  readonly app: Hono;
  readonly sockets: ServeSockets;
  readonly guest: Caller;

  constructor({ env, siteFolder, newcomers = false, ...options }: TestOptions = {}) {
    const settings = readSettings({ DATABASE: IN_MEMORY, STAND_INS: '1', ...env });
    this.backEnd = new BackEnd(settings, {
      realTime: () => TEST_TIME,
      randomBytes: repeatableBytes(),
      passwordCost: CHEAPEST_SCRYPT,
      ...options,
    });
    if (!newcomers) for (const name of ONLY_FOR_NEWCOMERS) this.setSwitch(name, false);
    this.app = createApp(this.backEnd, siteFolder);
    this.sockets = serveSockets(this.backEnd);
    this.guest = new Caller(this.app);
  }

  /** In the place of the global `fetch`, it joins the game's own client to this server. */
  readonly fetch = async (url: string | URL | Request, init?: RequestInit): Promise<Response> =>
    this.app.request(String(url), { ...init, signal: null });

  withToken(token: string): Caller {
    return new Caller(this.app, token);
  }

  /** Registers through the API, with `TEST_PASSWORD`. */
  async signUp(name: string, fields: Partial<BodyOf<'POST /api/register'>> = {}) {
    const form = { name, password: TEST_PASSWORD, terms: TERMS_VERSION, ...fields };
    const { token } = await this.guest.ok('POST /api/register', form);
    const id = this.idOf(name);
    return Object.assign(this.withToken(token), { id, name, token, user: () => userRecord(this.backEnd, id) });
  }

  give(name: string, reward: Reward): void {
    grant(this.backEnd, this.idOf(name), reward, 'test:gift');
  }

  setSwitch(name: LaunchSwitch, value: unknown): void {
    setSwitch(this.backEnd, name, value);
  }

  advance(ms: number): void {
    this.backEnd.clock.offsetMs += ms;
  }

  /** To a Brasília day or time: "2026-11-16 00:01". */
  setTime(brasilia: string): void {
    this.backEnd.clock.set(timeOf(brasilia));
  }

  /** What `npm run admin` would print beside a running server, which has closed what is due. */
  async admin(...args: string[]): Promise<string> {
    closeWhatIsDue(this.backEnd, CLOSINGS);
    return (await runAdmin(this.backEnd, args)).text;
  }

  close(): void {
    this.backEnd.store.close();
  }

  idOf(name: string): number {
    const account = accountByName(this.backEnd, name);
    if (!account) throw new Error(`Nobody is called ${name}.`);
    return account.id;
  }
}
