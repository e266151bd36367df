// The community's panel with its tabs, and what the lobby shows of it. They need `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { TestTalker } from '../../../server/testing/TestTalker';
import { friendsOf, meet, nameOf, sessionOf } from '../../people/company';

/**
 * Gives the community's panel and the lobby something to show: lines in the global channel,
 * private messages from friends, and mentions. `talk` comes first in the tabs, the lobby and the
 * mentions; it writes these lines once for a back end, but connects the page each time. `tab` then
 * opens the panel on one tab, and `conversation` goes one step further from the tab of private
 * messages. Bia Torres speaks first and last, with others between, so her lines do not stand
 * together.
 */
const LINES = [
  ['Bia Torres', 'Alguém na pista livre agora?'],
  ['Tonho 011', 'Acabei de fazer 12 km sem bater, recorde novo!'],
  ['Caio', 'Bora montar um grupo pra ranqueada?'],
  ['Bia Torres', 'Partiu'],
] as const;
const SLOW_MS = 3000;

/** All pictures of a sheet are taken on one back end. */
const talked = new WeakSet<Studio>();

/** Others talk, and the player's game hears them. */
async function talk({ page }: Player, studio: Studio): Promise<void> {
  if (!talked.has(studio)) {
    // Set before the awaits, so the lines are not written twice when another picture uses the same
    // studio.
    talked.add(studio);
    for (const [name, text] of LINES) {
      new TestTalker(studio.backEnd, await meet(studio, name)).say(text);
      studio.backEnd.advance(SLOW_MS);
    }
  }
  // Outside the check above, because each picture may have a page of its own, which has to connect
  // even when the lines are already there.
  await page.evaluate(() => window.game.screens.community.warm());
  await page.waitForFunction(() => window.game.screens.community.inst?.player.channels.get('global')?.conn.on);
}

async function befriend(player: Player, studio: Studio): Promise<void> {
  const me = await nameOf(player);
  // The friendships are made before the list is asked for, since the loop below takes each
  // friend's name and channel from it.
  await friendsOf(player, studio, ['Bia Torres', 'Caio']);
  const { list } = await (await sessionOf(player, studio)).ok('GET /api/dm');
  for (const { name, ch } of list) {
    // The third argument puts the talker in the private channel; the talkers made without it
    // elsewhere here write to the global one.
    new TestTalker(studio.backEnd, await meet(studio, name), ch).say(`Oi ${me}, corre comigo hoje?`);
    studio.backEnd.advance(SLOW_MS);
  }
}

const tab = (name: string) => async (player: Player, studio: Studio) => {
  await talk(player, studio);
  // Friends and their messages are made before the panel opens, and just for the tab that shows
  // them.
  if (name === 'dm') await befriend(player, studio);
  await player.press('#btn-community');
  await player.page.waitForSelector('#cm-pop:not(.hidden)');
  await player.press(`[data-tab="${name}"]`);
  await player.page.waitForTimeout(600);
};

export default {
  async lobby(player, studio) {
    await talk(player, studio);
    // A lying phone may have no room for it.
    await player.page.waitForSelector('#cm-peek li', { state: 'attached' });
    await player.page.waitForTimeout(600);
  },
  global: tab('global'),
  clan: tab('clan'),
  friends: tab('dm'),
  influ: tab('influ'),
  async conversation(player, studio) {
    // `tab` returns a walk, which is run here at once. It leaves the panel on the list, where the
    // conversation can be pressed.
    await tab('dm')(player, studio);
    await player.press('[data-cm="dm-open"]');
    await player.page.waitForTimeout(600);
  },
  async mentions(player, studio) {
    await talk(player, studio);
    const me = await nameOf(player);
    for (const name of ['Caio', 'Bia Torres']) {
      // The text names the player for the reader, while `mn` carries the same name as data beside
      // it.
      new TestTalker(studio.backEnd, await meet(studio, name)).say(`@${me} cadê você?`, { mn: [me] });
      studio.backEnd.advance(SLOW_MS);
    }
    // The lobby shows one popup on a page, and the day's reward and what is new would be first.
    await (await sessionOf(player, studio)).ok('POST /api/progress/daily');
    studio.backEnd.setSwitch('chegou', false);
    // The page is loaded again after the reward is taken and the switch is off, so the lobby
    // starts with neither of them in the way of the mentions.
    await player.visit();
    await player.page.waitForSelector('.mnp');
    await player.page.waitForTimeout(400);
  },
  async nudge({ page }) {
    await page.evaluate(async () => {
      // The address is put together from the page's own origin, so the module is loaded in the
      // browser, from the server that gave it the game.
      const { showChatNudge } = await import(`${location.origin}/src/progress/goals/chatNudge.ts`);
      showChatNudge(document.getElementById('btn-community'), () => {});
    });
    await page.waitForTimeout(400);
  },
} satisfies Walks;
