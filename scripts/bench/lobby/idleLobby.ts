// A signed-in player who touches nothing: what the lobby asks of the server and of the device meanwhile. What was seen
// is written into a file.
import { writeFileSync } from 'node:fs';
import { test } from 'vitest';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import type { IdleLobby } from '../figures/page/lobby';

const { LOBBY_FILE = '', LOBBY_MINUTES = '10' } = process.env;
/** Until then the menu still warms up and asks for what is new. */
const SETTLING_S = 120;
/** A phone's modem goes to sleep some ten seconds after it was last used. */
const MODEM_AWAKE_MS = 10_000;
const ASKS_SERVER = /^\/(api\/|version\.json)/;

const headless = useHeadlessGame({ account: 'Ana', params: { fades: '1' } });

test('the lobby rests', { timeout: 0 }, async () => {
  const drive = headless();
  await drive.advance(SETTLING_S);
  const requests: IdleLobby['requests'] = {};
  let wakes = 0;
  let askedAt = -Infinity;
  const { fetch } = globalThis;
  globalThis.fetch = (input, init) => {
    const { pathname } = new URL(input instanceof Request ? input.url : input, location.href);
    if (ASKS_SERVER.test(pathname)) {
      requests[pathname] = (requests[pathname] ?? 0) + 1;
      if (performance.now() - askedAt > MODEM_AWAKE_MS) wakes++;
      askedAt = performance.now();
    }
    return fetch(input, init);
  };
  const minutes = Number(LOBBY_MINUTES);
  // The server lives in the same process, and by the same clock.
  let serverTicks = 0;
  const { server } = drive;
  const tick = server.tick.bind(server);
  server.tick = () => {
    serverTicks++;
    tick();
  };
  const timersBefore = drive.clock.timersRun;
  const startedAt = process.cpuUsage();
  await drive.advance(60 * minutes);
  const { user } = process.cpuUsage(startedAt);
  const seen: IdleLobby = {
    minutes,
    requests,
    wakes,
    timers: drive.clock.timersRun - timersBefore - serverTicks,
    scriptMs: user / 1000,
  };
  writeFileSync(LOBBY_FILE, JSON.stringify(seen));
});
