// A run that counts, on a server full of players: the rankings, the modes with their standings, the revive, the
// summary. All but `guestSummary` want `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { accountByName, insertAccount, updateAccount } from '../../../server/account/accounts';
import { enterScore } from '../../../server/ranking/scores';
import { saveNameChoices } from '../../../server/social/nameChoices';
import { grant } from '../../../server/wallet/rewards';

/**
 * `NAMES`, `COUNTRIES` and `TAGS` are read with the same index, so they must stay equal in length
 * and order.
 */
const NAMES = ['Duda Rocha', 'WWWWWWWWWWWWWW', 'Tonho', 'Bia Torres', 'Madrugadão_BR', 'João.Vítor', 'Nanda'];
const COUNTRIES = ['BR', 'PT', 'BR', '', 'AR', 'BR', 'MX'];
const TAGS = [['pro', 'camps1'], ['pro', 'tester', 'supporter', 'influencer'], ['pro'], [], ['s1'], [], []];
const PLAYERS = 120;
const LEADER_M = 52_310;

function fillBoards({ backEnd: { backEnd } }: Studio): void {
  // The first name marks a filled back end: once its account exists, a second call adds nothing.
  if (accountByName(backEnd, NAMES[0])) return;
  for (let n = 0; n < PLAYERS; n++) {
    const kind = n % NAMES.length;
    // The first seven players keep their names whole. Later ones are cut to 12 characters and
    // given their number, which keeps them distinct: player 11 becomes "Madrugadão_B 11".
    const name = n < NAMES.length ? NAMES[n] : `${NAMES[kind].slice(0, 12)} ${n}`;
    const accountId = insertAccount(backEnd, { name, passHash: null, terms: '', dev: '', seg: '', invitedBy: null });
    // Players 0, 4, 8 and so on get 30 VIP days, the others 0; the title below goes to every
    // eighth player, starting with 0.
    grant(backEnd, accountId, { items: TAGS[kind].map((id) => `tag:${id}`), vipDays: n % 4 ? 0 : 30 }, 'test:walk');
    updateAccount(backEnd, accountId, { title: n % 8 ? '' : 'Rei da Pista' });
    saveNameChoices(backEnd, accountId, { cc: COUNTRIES[kind] });
    // Each value is 3.5% below the one before: 52310, then 50479, down to about 750 for the last
    // player. Even there the step is well above 1, so rounding makes no ties.
    const value = Math.round(LEADER_M * 0.965 ** n);
    for (const board of ['solo', 'chase', 'km', 'daily'] as const) {
      enterScore(backEnd, board, { accountId, value, seconds: 1, car: '', startedAt: backEnd.clock.now() });
    }
  }
}

async function ranking({ page, press }: Player, studio: Studio): Promise<void> {
  fillBoards(studio);
  await press('#btn-ranking');
  await page.waitForSelector('#rank-list .row');
}

/**
 * Sets the run's figures instead of driving for them, in the same callback as the crash so that no
 * frame can change them in between. It waits for nothing afterwards, because `revive` and
 * `summary` each expect a different element.
 */
async function crash({ page, press }: Player, card: string): Promise<void> {
  await press('#btn-start', card);
  await page.waitForFunction(() => window.game.state === 'running');
  await page.evaluate(() => {
    Object.assign(window.game.run, { distance: 1480, raceTime: 28, nearMisses: 21 });
    window.game.commands.crash({ x: window.game.player.x + 1, z: -3 });
  });
}

async function summary(player: Player, card: string): Promise<void> {
  await crash(player, card);
  await player.page.waitForSelector('#go-coins');
  // Skipped only after `#go-coins` exists, since there is no summary to skip before that.
  await player.page.evaluate(() => window.game.hud.skipSummary?.());
}

export default {
  ranking,
  async month(player, studio) {
    await ranking(player, studio);
    await player.press('[data-per="month"]');
    // Rows from the first view already match `.row`, so the wait is for `.rank-mo`, which tells
    // the month's rows apart.
    await player.page.waitForSelector('#rank-list .rank-mo');
  },
  async modes({ page, press }, studio) {
    // The boards are filled before the menu opens, so that there is a chase leader to show when
    // the modes appear.
    fillBoards(studio);
    await press('#btn-start');
    await page.waitForSelector('#mr-chase-top b');
  },
  async revive(player) {
    await crash(player, '#mode-classic');
    await player.page.waitForSelector('#revive-go');
  },
  // Leaves out `fillBoards`, so this walk adds no players or scores of its own.
  guestSummary: (player) => summary(player, '#mode-classic'),
  async dailySummary(player, studio) {
    fillBoards(studio);
    await summary(player, '#mode-daily');
  },
} satisfies Walks;
