// One visit of rough hands to the whole game, on a device whose every record is junk, while the server is killed now
// and then. What went wrong is written into a file.
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { afterAll, test } from 'vitest';
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { seededRandom } from '@/base/seededGenerators';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import type { RoughVisit } from '../figures/page/roughHands';
import { JunkStorage } from './JunkStorage';
import { RoughHands } from './RoughHands';

const { ROUGH_SEED = '1', ROUGH_SECONDS = '300', ROUGH_FOLDER = '' } = process.env;
const seed = Number(ROUGH_SEED);
const SERVER_LIVES = { shortestS: 20, longestS: 90, deadForS: 12 } as const;
const LONGEST_PAUSE_S = 0.6;
/** Left alone, such hands would stay in the menus. */
const RACE_AFTER_S = 45;

const random = seededRandom(seed);
const hands = new RoughHands(random);
const visit: RoughVisit = { seed, faults: [], seconds: 0, races: 0, kills: 0, check: '' };
const recordsFile = `${ROUGH_FOLDER}/records.json`;
const left = existsSync(recordsFile) ? JSON.parse(readFileSync(recordsFile, 'utf8')) : {};
const storage = new JunkStorage(seed, left);

/** To a browser a cancelled animation is no unhandled rejection; and a killed server may complain. */
const NO_FAULT = /animation\/Animation\.js|database connection is not open/;

/** Each once, with the moves that first led to it. */
function note(kind: string, cause: unknown): void {
  const what = `${kind}: ${cause instanceof Error ? (cause.stack ?? cause.message) : String(cause)}`;
  if (NO_FAULT.test(what)) return;
  const known = visit.faults.find((fault) => fault.what === what);
  if (known) known.times++;
  else visit.faults.push({ times: 1, atS: Math.round(visit.seconds), what, after: [...hands.lately] });
}

const headless = useHeadlessGame({
  account: 'Ana',
  newcomers: seed % 2 === 0,
  database: `${ROUGH_FOLDER}/server-${seed}.sqlite`,
  params: { seed: ROUGH_SEED, fresh: String(seed % 3 === 0 ? 1 : 0) },
  prepare() {
    storage.setItem(TOKEN_KEY, localStorage.getItem(TOKEN_KEY) ?? '');
    Object.defineProperty(globalThis, 'localStorage', { value: storage, configurable: true });
    Object.defineProperty(globalThis, 'sessionStorage', { value: new JunkStorage(seed), configurable: true });
    globalThis.reportError = (error) => note('uncaught', error);
    addEventListener('error', (event) => note('uncaught', (event as ErrorEvent).error));
    process.on('unhandledRejection', (reason) => note('rejected', reason));
    console.error = (...words) => note('console', words.map((word) => word?.stack ?? String(word)).join(' '));
    // Node gives no address to the page's own kind of file.
    URL.createObjectURL = () => 'blob:picture';
    // Nobody leaves this page.
    for (const way of ['reload', 'assign', 'replace'] as const) Object.assign(location, { [way]: () => {} });
    Object.assign(globalThis, { open: () => null, alert() {}, confirm: () => true, prompt: () => 'x' });
  },
});

test('nothing breaks', async () => {
  const drive = headless();
  const { game, server } = drive;
  let [nextActS, nextKillS, menuSinceS] = [0, SERVER_LIVES.shortestS, 0];
  const endS = Number(ROUGH_SECONDS);
  let lastState = game.state;
  for (let frames = 0; visit.seconds < endS; frames++) {
    visit.seconds = frames / 60;
    const now = visit.seconds;
    if (now >= nextActS) {
      hands.act(now);
      nextActS = now + random() * LONGEST_PAUSE_S;
    }
    if (now >= nextKillS) {
      if (server.running) {
        server.kill();
        visit.kills++;
        nextKillS = now + random() * SERVER_LIVES.deadForS;
      } else {
        server.start();
        const { shortestS, longestS } = SERVER_LIVES;
        nextKillS = now + shortestS + random() * (longestS - shortestS);
      }
    }
    if (game.state !== lastState && game.state === 'running') visit.races++;
    if (game.state !== 'menu') menuSinceS = now;
    if (now - menuSinceS > RACE_AFTER_S) {
      menuSinceS = now;
      game.commands.startMode(random() < 0.7 ? 'classic' : 'chase');
    }
    lastState = game.state;
    await drive.frame();
  }
  server.start();
  visit.check = (await server.running?.admin('check').catch(String)) ?? '';
});

afterAll(() => {
  writeFileSync(recordsFile, JSON.stringify(storage.records()));
  writeFileSync(`${ROUGH_FOLDER}/visit-${seed}.json`, JSON.stringify(visit));
});
