// The ranked duel: the hub and its tabs, the search, and the result. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { saveDuel } from '../../../server/group/ranked/duel/rankedResults';
import { rankedSeason } from '../../../server/group/ranked/rankedPlayers';
import { logRun } from '../../../server/runs/runLog';
import { TEST_TIME } from '../../../server/testing/TestServer';
import { meet, nameOf } from '../../people/company';

/**
 * The names are made into accounts by `fillLadder` and the numbers into their `pr`. `showMatch`
 * takes the names alone, in this order.
 */
const RIVALS = { Bartholomeu011: 2140, WWWWWWWWWWWWWWWW: 1990, Caio: 1510, 'Duda Rocha': 1240, Enzo: 960 };
const A_RUN = { distance: 1000, seconds: 30, nearMisses: 0, bestCombo: 0, escapes: 0, boostTime: 0 };
const PR = 1160;
/** The player's own duels, the oldest first. */
const DUELS = [
  { T: 1, place: 1, d: 25, won: true },
  { T: 1, place: 2, d: -12, won: false },
  { T: 1, place: 2, d: -30, won: false, flags: { left: true }, strike: true },
  { T: 2, place: 1, d: 31, won: true, mvp: true },
  { T: 1, place: 1, d: 24, won: true, wo: true },
  { T: 1, place: 2, d: 0, won: false, void: true },
];

/** Everybody has raced enough, and stands somewhere on the ladder. */
async function fillLadder(player: Player, studio: Studio): Promise<void> {
  const { backEnd } = studio;
  const { store } = backEnd.backEnd;
  const me = await nameOf(player);
  // The rivals need their accounts before the query below, which gives three runs to each account
  // in the store, the player's included.
  for (const name of Object.keys(RIVALS)) await meet(studio, name);
  for (const accountId of store.column<number>`SELECT id FROM accounts`) {
    for (let run = 0; run < 3; run++) {
      logRun(backEnd.backEnd, { ...A_RUN, mode: 'classic', model: 'falke', accountId, startedAt: TEST_TIME }, 0);
    }
  }
  for (const [name, pr] of Object.entries({ ...RIVALS, [me]: PR })) await backEnd.admin('pr', name, String(pr));
  // There is no `WHERE`, so each row gets its figures from its own `pr`. For the player's 1160
  // that is 6 + 13 = 19 games and 3 + 1 = 4 wins. The figures differ from row to row but come out
  // the same each time.
  store.run`UPDATE ranked_players SET games = 6 + pr % 37, wins = 3 + pr % 19, streak = 2, shields = 2`;
  // The player's id comes first and the rivals follow in the order of `RIVALS`, which decides who
  // takes part in the duels below.
  const [own, ...rivals] = [me, ...Object.keys(RIVALS)].map((name) => backEnd.idOf(name));
  // A later walk on the same store ends here, so the duels are not saved twice.
  if (store.count`SELECT COUNT(*) FROM ranked_results WHERE account_id = ${own}` > 0) return;
  for (const [index, { T, place, d: delta, flags = {}, ...outcome }] of DUELS.entries()) {
    // Made from the account and the position, so that it is the same each time: account 7 and
    // index 2 give 702, filled up with zeros to 16 digits. A hundred duels or more would run into
    // the next account's ids.
    const id = String(100 * own + index).padStart(16, '0');
    const run = { id: 1, d: 4000, time: 90, out: true, finished: false, reason: 'crash', model: 'aero' } as const;
    // Each duel ends at the same `pr`, and `before` is worked back from the change: 1160 after +25
    // means 1135 before.
    const standing = { tier: 'ignicao', div: 2, pr: PR, before: PR - delta } as const;
    const result = { ticket: id, run, flags, outcome: { ...standing, ...outcome, delta } };
    // A duel of `T` against `T` needs `2 * T - 1` others. With `T` 1 that is one rival in team 1.
    // With `T` 2 it is three: the first two in team 1 and the third beside the player in team 0,
    // at places 2, 3 and 4.
    const others = rivals.slice(0, 2 * T - 1).map((accountId, nth) => {
      return { ...result, accountId, team: nth < T ? 1 : 0, place: nth + 2 } as const;
    });
    const duel = { id, season: rankedSeason(backEnd.backEnd), size: T, verdict: null };
    saveDuel(backEnd.backEnd, duel, [{ ...result, accountId: own, team: 0, place }, ...others]);
  }
}

/**
 * Fills the ladder with the online screen already open, then waits for the card to be visible. It
 * doesn't switch the ranked mode itself; `hub` and `preview` do that before they come through
 * here.
 */
const card = async (player: Player, studio: Studio) => {
  await player.press('#btn-multiplayer');
  await fillLadder(player, studio);
  await player.page.waitForSelector('#rk-card', { state: 'visible' });
};

const openHub = async (player: Player, studio: Studio) => {
  await card(player, studio);
  await player.press('#rk-card');
  await player.page.waitForSelector('#rk-home', { state: 'visible' });
};

const hub = async (player: Player, studio: Studio) => {
  await studio.backEnd.admin('ranked', 'on');
  await openHub(player, studio);
};

const tab = (name: string) => async (player: Player, studio: Studio) => {
  await hub(player, studio);
  await player.press(`[data-tab="${name}"]`);
};

/**
 * Like `hub`, but with the mode in preview instead of on. `#rk-want` tells the two apart, so the
 * walk ends only when it is visible.
 */
const preview = async (player: Player, studio: Studio) => {
  await studio.backEnd.admin('ranked', 'preview', '200');
  await openHub(player, studio);
  await player.page.waitForSelector('#rk-want', { state: 'visible' });
};

const search = async (player: Player, studio: Studio) => {
  await hub(player, studio);
  await player.page.waitForTimeout(700);
  await player.press('#rk-go');
  // The element alone is not enough: the search counts as shown once its line speaks of the queue.
  await player.page.waitForFunction(() => document.getElementById('rk-qinfo')?.textContent?.includes('fila'));
};

/**
 * Draws a made-up match in the page, on top of the real hub. The three values of `how` share the
 * same players and part ways below: `splash` leaves first, then `found`, and `result` goes on to
 * the end.
 */
const showMatch = (size: number, how: 'found' | 'splash' | 'result') => async (player: Player, studio: Studio) => {
  await hub(player, studio);
  await player.page.evaluate(
    async ({ size, how, names }) => {
      const { screens, hud, online } = window.game;
      const models = ['falke', 'vento', 'aero', 'kaze', 'ryu'];
      // Ana and the five rivals make six names, so a size of 3 is the most that can be filled. A
      // size of 1 takes Ana and the first rival.
      const players = ['Ana', ...names].slice(0, 2 * size).map((name, slot) => {
        return {
          id: slot + 1,
          slot,
          name,
          look: { ...window.game.look, model: models[slot % 5] },
          owned: [],
          cc: 'BR',
        };
      });
      const ids = players.map(({ id }) => id);
      // The ids start at 1, so Ana is odd and stands in the first side, which agrees with `team:
      // 0` below. Six players give 1, 3, 5 against 2, 4, 6.
      const sides = [ids.filter((id) => id % 2 > 0), ids.filter((id) => id % 2 === 0)];
      const tiers = ['asfalto', 'lenda', 'nitro', 'turbo'];
      const pr = Object.fromEntries(ids.map((id) => [id, { tier: tiers[id % 4], div: 2, pr: 1000 + 70 * id }]));
      const rk = { id: 'a'.repeat(16), T: size, rt: 'x', team: 0, teams: sides, pr };
      const match = { id: 1, mode: 'finish', goal: 5000, startIn: 60_000, players, rk, fx: {} } as never;
      if (how === 'splash') {
        await screens.entrada.warm();
        screens.ranked.ui.close();
        // The match is set as the current one before the splash is told of it, and the hub is
        // closed so that it doesn't lie over it.
        online.match = match;
        screens.entrada.ui.found(match, performance.now() + 60_000);
        return;
      }
      screens.ranked.ui.found(match);
      if (how === 'found') return;
      screens.ranked.ui.close();
      const standings = players.map(({ id, name, look }, index) => {
        // Nobody reaches the goal of 5000: each is out by a crash, 380 behind the one before, so
        // the places follow from the distance.
        const state = { out: true, finished: false, reason: 'crash' as const, time: 61 + index };
        return { id, name, model: look.model, place: index + 1, d: 4200 - 380 * index, ...state };
      });
      online.match = match;
      await screens.results.warm();
      screens.results.ui.showResults({ match, standings, over: true });
      const { showScreen } = await import(`${location.origin}/src/hud/Hud.ts`);
      showScreen(hud, 'mpresults');
      // The numbers have to agree with each other: 1180 before and 32 won make 1212. `mvp` is
      // added only for teams.
      const me = { tier: 'ignicao', div: 0, pr: 1212, won: true, before: 1180, delta: 32, promo: true, shields: 2 };
      const extras = { mvp: size > 1, gold: 260, firstWin: true, sq: { add: 5, group: true, alive: true } };
      screens.ranked.ui.onMessage({
        a: 'res',
        id: 'a'.repeat(16),
        team: 0,
        why: { k: 'gap', team: 0, gap: 430 },
        me: { ...me, ...extras },
      } as never);
    },
    { size, how, names: Object.keys(RIVALS) },
  );
  // The result is given longer than the other two views before the walk ends.
  await player.page.waitForTimeout(how === 'result' ? 2600 : 600);
};

export default {
  /** With the call for a duo. */
  async lobby({ page }, { backEnd }) {
    await backEnd.admin('ranked', 'on');
    // `attached` asks only that the banner is in the page without its `hidden` class, not that it
    // can be seen yet.
    await page.waitForSelector('#duo-banner:not(.hidden)', { state: 'attached' });
    // The beginner's tasks would take its room.
    await page.evaluate(() => document.getElementById('fgoals')?.remove());
  },
  card,
  hub,
  rewards: tab('rewards'),
  history: tab('hist'),
  rules: tab('rules'),
  preview,
  search,
  found: showMatch(1, 'found'),
  foundTeams: showMatch(3, 'found'),
  splash: showMatch(1, 'splash'),
  result: showMatch(1, 'result'),
  resultTeams: showMatch(2, 'result'),
} satisfies Walks;
