// What begins or ends by the clock does so on a screen that stands open, too: nobody has to leave it and come back.
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { refresh } from '@/account/client/session';
import { closeDialogs } from '@/base/dom/dialogs';
import { isUnhidden } from '@/base/dom/elements';
import { HOUR_MS } from '@/base/durations';
import { showScreen } from '@/hud/Hud';
import { refreshEvents } from '@/progress/events/eventsClient';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { openShop } from '@/shop/shopEntrance';
import { MIN_RUNS } from '../../server/group/ranked/rankedMode';
import { rankedPlayerOf, saveRankedPlayer } from '../../server/group/ranked/rankedPlayers';
import { enterScore } from '../../server/ranking/scores';
import { logRaces } from '../../server/testing/testRuns';
import { timeOf } from '../../server/time/calendar';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { pressAt, wordsAt } from '../../tests/support/game/pageWords';

/** The slowest of the screens looks at the clock so often. */
const A_LOOK_S = 21;

/**
 * One game, page and back end serve every case below, with Ana as the player.
 */
const headless = useHeadlessGame({ account: 'Ana', params: { date: 'server' } });
const at = (selector: string) => document.querySelector<HTMLElement>(selector);
const idOf = (name: string) => headless().backEnd.idOf(name);

beforeAll(async () => {
  const { backEnd } = headless();
  // The page reads the back end's clock, so one setTime moves both sides to the same moment.
  vi.spyOn(Date, 'now').mockImplementation(() => backEnd.backEnd.clock.now());
  // Nina is the other player: her score leads the first case's daily challenge, and
  // createTournament signs in as her.
  const nina = await backEnd.signUp('Nina');
  await backEnd.admin('role', 'Nina', 'influencer');
  const startedAt = timeOf('2026-10-21 12:00');
  enterScore(backEnd.backEnd, 'daily', { accountId: nina.id, value: 5000, seconds: 100, car: '', startedAt });
  // Before the game first looks at that day, whenever that is.
  backEnd.backEnd.store.run`INSERT INTO daily_rewards VALUES (${idOf('Ana')}, ${'2026-10-22'}, ${4})`;
  const { game, clock } = headless();
  const { daily, meet, pass, ranked, shop, tournaments } = game.screens;
  // Loaded beforehand, so that the second between opening a screen and its first reading is not
  // spent on fetching its code.
  for (const screen of [daily, meet, pass, ranked, shop, tournaments]) await clock.runUntil(screen.warm());
});

// Because the cases share the page, a dialog left open would still stand there when the next one
// looks for its own elements.
afterEach(async () => {
  closeDialogs();
  showScreen(headless().game.hud, 'menu');
  await headless().advance(0.5);
});

/**
 * Signs in with Nina's token, apart from the game's own session, so Ana meets the tournament as a
 * guest who can still enter. It starts at 20:00; the case that uses it ends at 19:10, fifty
 * minutes before.
 */
async function createTournament(): Promise<void> {
  const { backEnd } = headless();
  const { token } = await backEnd.guest.ok('POST /api/login', { name: 'Nina', password: 'senha-de-teste' });
  const cfg = {
    mode: 'survival',
    goal: 3000,
    traffic: 'muito',
    police: 'sem',
    heli: true,
    sky: 'vermelho',
    biome: 'com',
  };
  const form = { title: 'Copa', at: timeOf('2026-11-03 20:00'), max: 16, car: 'cars:jdm', cfg };
  await backEnd.withToken(token).ok('POST /api/torneios/criar', form as never);
}

/**
 * A case is opened at one time and read again at the other, with no press in between. The readings
 * are compared with toBe, so shown has to return a string, a boolean or the like, not a fresh
 * object.
 */
interface Screen {
  name: string;
  from: string;
  to: string;
  open(): unknown;
  shown(): unknown;
  before: unknown;
  after: unknown;
}

test.each<Screen>([
  {
    name: 'the daily challenge has another road and no leader yet',
    from: '2026-10-21 23:50',
    to: '2026-10-22 00:00',
    open: () => showScreen(headless().game.hud, 'modes'),
    shown: () => wordsAt('#daily-me'),
    before: 'Líder: Nina · 5.000 m · 1 piloto',
    after: 'Ninguém correu ainda hoje: seja o primeiro!',
  },
  {
    name: "the day's reward names what the server will pay after a missed day",
    from: '2026-10-23 23:50',
    to: '2026-10-24 00:00',
    // The clock has jumped since the last case, so the account is fetched anew before the reward
    // is awaited.
    async open() {
      const { game, clock } = headless();
      await clock.runUntil(refresh(game.account));
      await headless().until(() => isUnhidden(at('#daily') as HTMLElement));
    },
    // The stored reward is dated the 22nd. On the 23rd it is yesterday's, and the button offers
    // 150; past midnight a day has been missed, and the offer drops to 50.
    shown: () => wordsAt('#daily-claim'),
    before: 'Resgatar 150',
    after: 'Resgatar 50',
  },
  {
    name: 'the second pass has the missions of the new day',
    from: '2026-10-24 23:50',
    to: '2026-10-25 00:00',
    async open() {
      pressAt('#btn-pass');
      await headless().until(() => at('[data-p2tab="missions"]'));
      pressAt('[data-p2tab="missions"]');
    },
    // Cut to 12 characters, the length of 'Renova em 0h', so the minutes do not matter. Ten
    // minutes before midnight the hours are 0; seconds after it, almost a whole day is left and
    // they read 23.
    shown: () => wordsAt('.p2m-feature .p2-note')?.slice(0, 'Renova em 0h'.length),
    before: 'Renova em 0h',
    after: 'Renova em 23',
  },
  {
    name: 'the meet lets its players in',
    from: '2026-10-29 19:50',
    to: '2026-10-29 20:00',
    open: () => headless().game.screens.meet.ui.open(),
    shown: () => at('#qn-enter') !== null,
    before: false,
    after: true,
  },
  {
    name: "the exclusive cars' window has other cars",
    from: '2026-10-30 23:50',
    to: '2026-10-31 00:00',
    open: () => headless().clock.runUntil(openShop(headless().game, 'vitrine')),
    // The first two characters are the hours left: 00 at ten to midnight, 23 once the next window
    // has begun.
    shown: () => wordsAt('[data-grp="vitrine"] [data-deal-ends]')?.slice(0, 2),
    before: '00',
    after: '23',
  },
  {
    name: 'a tournament opens its room',
    from: '2026-11-03 12:00',
    to: '2026-11-03 19:10',
    // Ana has to be entered before the clock moves. The button for leaving shows that the entry
    // went through, and each wait lets the page draw what the next press needs.
    async open() {
      await createTournament();
      void headless().game.screens.tournaments.ui.open();
      await headless().until(() => at('.tn-card'));
      pressAt('.tn-card');
      await headless().until(() => at('#tn-inscrever'));
      pressAt('#tn-inscrever');
      await headless().until(() => at('#tn-sair-insc'));
    },
    shown: () => at('#tn-sala') !== null,
    before: false,
    after: true,
  },
  {
    name: 'the ranked queue opens again after a desertion',
    from: '2026-11-04 12:00',
    to: '2026-11-04 13:01',
    // Enough races are logged that a lack of them cannot be what disables the button. The cooldown
    // is set an hour ahead of 12:00, so it has run out by 13:01.
    async open() {
      const { backEnd } = headless().backEnd;
      const ana = idOf('Ana');
      logRaces(backEnd, ana, MIN_RUNS);
      const cooldown = backEnd.clock.now() + HOUR_MS;
      saveRankedPlayer(backEnd, { ...rankedPlayerOf(backEnd, ana), cooldown });
      void headless().game.screens.ranked.ui.showReady();
    },
    // If the button is missing this gives undefined, which matches neither true nor false, so an
    // absent screen fails the case.
    shown: () => at('#rk-go')?.hasAttribute('disabled'),
    before: true,
    after: false,
  },
])('$name', async ({ from, to, open, shown, before, after }) => {
  // The cases share a store and a clock, and their dates only rise from one to the next; a new
  // case belongs in its place by date.
  const { backEnd, game, clock } = headless();
  backEnd.setTime(from);
  // Launch settings and events are fetched again at the new time before opening, so the screen
  // does not start from the previous case's day.
  await clock.runUntil(fetchLaunch());
  await clock.runUntil(refreshEvents(game.events));
  await open();
  await headless().advance(1);
  expect(shown()).toBe(before);
  backEnd.setTime(to);
  // Nothing is pressed here. The screen has only these 21 seconds to notice by itself that the
  // time has changed.
  await headless().advance(A_LOOK_S);
  expect(shown()).toBe(after);
});
