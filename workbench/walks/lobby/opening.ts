// The apps' title with its steps, and the cards of an app that is too old.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';

const titleAt =
  (goal: string, ...presses: string[]) =>
  async ({ page, visit, press }: Player) => {
    await visit('/?app=1');
    await press(...presses);
    await page.waitForSelector(goal);
  };

const outdated = (minApp: object) => async (player: Player, studio: Studio) => {
  studio.backEnd.setSwitch('minApp', minApp);
  // A check that finds nothing would give the game back.
  await player.visit('/api/stand-ins/app?shell=play&hang=check');
  await player.page.waitForSelector('#force-upd');
};

export default {
  account: titleAt('#ab-create'),
  register: titleAt('#ab-slot', '#ab-create'),
  login: titleAt('#ab-slot', '#ab-enter'),
  nickname: titleAt('#ab-nick', '#ab-guest'),
  start: titleAt('#ab-start', '#ab-guest', '#ab-continue'),
  storeCard: outdated({ play: 2 }),
  bundleCard: outdated({ ota: Number.MAX_SAFE_INTEGER }),
} satisfies Walks;
