// The online screens. What needs other players is shown as the relay would have it, with made-up ones.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

const DRIVERS = [
  ['Bartholomeu 011', 'aero'],
  ['Ana', 'falke'],
  ['WWWWWWWWWWWWWWWW', 'fantasma'],
  ['Duda Rocha', 'kaido'],
] as const;

/**
 * The other walks of the online menu start from here. Waiting for `#mp-queue` means that the
 * screen is there before they press in it or draw over it.
 */
const form = async ({ page, press }: Player) => {
  await press('#btn-multiplayer');
  await page.waitForSelector('#mp-queue');
};

/**
 * No search is started; the screen is only told of one. Half the places are taken, rounded up: a
 * size of 4 shows 2 drivers, and 16 shows 8.
 */
const search = (size: number) => async (player: Player) => {
  await form(player);
  await player.page.evaluate((size) => {
    window.game.screens.online.ui.showSearching({ n: Math.ceil(size / 2), size, ready: 1, mode: 'finish' });
  }, size);
};

const found = (drivers: readonly (readonly [string, string])[]) => async (player: Player) => {
  await form(player);
  // The function runs in the page and can't reach this module's variables, so the drivers are
  // handed over as an argument. The same holds for the other `evaluate` calls that take a second
  // argument.
  await player.page.evaluate((drivers) => {
    // The position serves as both id and slot. `found16` repeats the four drivers four times, so
    // names come back but the ids still run from 0 to 15 without a double.
    const players = drivers.map(([name, model], slot) => ({ id: slot, slot, name, look: { model } }));
    window.game.screens.online.ui.showFound({ id: 1, mode: 'racha', players } as never);
  }, drivers);
};

/**
 * Makes up `count` standings and shows them as the end of a match. With `over` false, some drivers
 * are still on the road, so both states of the table can be seen.
 */
const results = (count: number, over: boolean) => async (player: Player) => {
  await player.page.evaluate(
    async ({ count, over, drivers }) => {
      const { screens, hud } = window.game;
      const standings = Array.from({ length: count }, (_, index) => {
        const [name, model] = drivers[index % drivers.length];
        const place = index + 1;
        // The first half has finished and the rest have crashed: 8 of 16, or 1 of 2. Among the
        // crashed, `out` is false for even indexes while the match is not over, so index 8 still
        // drives and index 9 is out.
        const finished = index < count / 2;
        const reason = finished ? ('finish' as const) : ('crash' as const);
        // Indexes 2, 5, 8 and so on get the badge and the country. `results2` has no such index
        // and shows neither.
        const line = index % 3 === 2 ? { vip: true, cc: 'BR' } : {};
        return {
          id: place,
          name,
          model,
          place,
          d: 3000 - index * 90,
          time: 61 + index * 1.37,
          finished,
          out: over || finished || index % 2 > 0,
          reason,
          ...line,
        };
      });
      // The results are warmed up before their `ui` is used, and the screen is switched to only
      // after they have been filled.
      await screens.results.warm();
      screens.results.ui.showResults({ match: { id: 2, mode: 'finish' }, standings, over });
      const { showScreen } = await import(`${location.origin}/src/hud/Hud.ts`);
      showScreen(hud, 'mpresults');
    },
    { count, over, drivers: DRIVERS },
  );
};

export default {
  form,
  async race(player) {
    await form(player);
    await player.press('[data-mode="finish"]', '[data-size="4"]');
  },
  async error(player) {
    await form(player);
    await player.page.evaluate(() => window.game.screens.online.ui.showError('A conexão com o servidor caiu.'));
  },
  search4: search(4),
  search16: search(16),
  found4: found(DRIVERS),
  found16: found([...DRIVERS, ...DRIVERS, ...DRIVERS, ...DRIVERS]),
  async lobby(player) {
    await form(player);
    await player.page.evaluate((drivers) => {
      // The ids are positions in `DRIVERS`, so 1 is Ana. That has to agree with `host: 1`, `me: 1`
      // and `owner` below; a new order of the drivers would make somebody else the host. Id 3,
      // Duda Rocha, is the busy one.
      const players = drivers.map(([name], id) => ({ id, name, host: id === 1, busy: id === 3 }));
      const room = { room: 1, code: '7K2QF9', name: 'Turma da madrugada', mode: 'finish' as const, max: 8 };
      window.game.screens.online.ui.showRoom({ ...room, host: 1, me: 1, owner: 'Ana', friends: false, players });
    }, DRIVERS);
  },
  async createRoom(player) {
    await form(player);
    await player.press('#mp-priv-create');
    await player.page.waitForSelector('#priv-create-go');
  },
  async joinRoom(player) {
    await form(player);
    await player.press('#mp-priv-join');
    // Typed in small letters and with a hyphen, unlike the plain capitals of the code that `lobby`
    // shows.
    await player.page.fill('#priv-code', '7k2-qf9');
    await player.press('#priv-join-go');
  },
  async queueBar({ page }) {
    await page.evaluate(() => {
      const { queue, mp, screens } = window.game;
      // The queue's state is set before the bar is shown. The start lies 65 seconds back, so the
      // bar has a wait of more than a minute to tell of.
      queue.queueMin = 'mp';
      mp.searching = true;
      mp.queueEst = 30;
      screens.queueBar.ui.show(Date.now() - 65_000);
    });
    await page.waitForSelector('#qbar-x');
  },
  async invite({ page }) {
    await page.evaluate(() => document.documentElement.classList.add('onb-mp-new'));
    await page.waitForSelector('#mp-invite');
  },
  async hotNote({ page }) {
    await page.evaluate(async () => {
      const { setHotMode } = await import(`${location.origin}/src/lobby/home/onlineNudges.ts`);
      setHotMode(14);
    });
  },
  async restart({ page }) {
    await page.evaluate(async () => {
      // Imported by its address on the page's own origin, as this function runs in the browser. A
      // module is kept once for each address, so a page that has loaded this one gets the same
      // copy, with its state.
      const { setRestart } = await import(`${location.origin}/src/online/notices/RestartNotice.ts`);
      setRestart(window.game, 95_000, true);
    });
  },
  async reconnecting({ page, press }) {
    await press('#btn-start', '#mode-classic');
    // The notices are to lie over a race that is under way, so the walk lets the car cover some
    // road first.
    await page.waitForFunction(() => window.game.run.distance > 30);
    await page.evaluate(async () => {
      const { setReconnecting } = await import(`${location.origin}/src/online/notices/reconnectChip.ts`);
      const { setRestart } = await import(`${location.origin}/src/online/notices/RestartNotice.ts`);
      setReconnecting(window.game, 'Reconectando… 12 s');
      // Three things are shown at once here: the lost connection, a running search and the coming
      // restart, so that their places on the screen can be compared.
      window.game.mp.searching = true;
      setRestart(window.game, 45_000, true);
    });
  },
  results2: results(2, true),
  results16: results(16, false),
} satisfies Walks;
