/** What follows when the signed-in player or their record changes, in order. A feature adds its line. */
import type { AccountClient } from '@/account/AccountClient';
import type { AccountUser } from '@/account/accountUser';
import { progress } from '@/account/api/progression';
import { flushRetry } from '@/account/client/retryQueue';
import { guestGoldPending } from '@/account/client/runReports';
import { followWallet, recheckSession, refresh } from '@/account/client/session';
import { syncCreatorSupport } from '@/account/creator/supportOffers';
import { paintMenuAccount } from '@/account/menuAccountLabels';
import { paintMini } from '@/account/ranking/miniRanking';
import { claimTesterBonus, lookForClosedTest } from '@/account/tester/closedTest';
import { syncUiColourFromAccount } from '@/account/uiColours/uiColours';
import { brasiliaDay } from '@/base/brasilia';
import { closeOwnDialogs } from '@/base/dom/dialogs';
import { isOneOf } from '@/base/fields';
import { serverNow } from '@/base/serverClock';
import { faixasForUser } from '@/cars/sync/faixasStore';
import { adoptAccountProgress } from '@/coach/starter/starterFlow';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { RACE_STATES } from '@/core/gameStates';
import { applyLuckMarks } from '@/economy/luckGate';
import { followSpins } from '@/economy/spin/spinEntry';
import { followContainers } from '@/economy/trunk/containerWatch';
import { bindAccountCar, followAccountCar, renewCar } from '@/garage/look/accountCar';
import { refreshGarage } from '@/garage/look/applyLook';
import { syncBasicParts } from '@/garage/look/basicPartsTrial';
import { applyNitroStyle, syncEngineOwned } from '@/garage/look/engineKits';
import { paintPerfNudge } from '@/garage/performance/upgradeNudge';
import { followParty } from '@/group/party/partyBindings';
import { followRanked } from '@/group/ranked/RankedState';
import { bindPush, syncPush } from '@/lobby/pushOpening';
import { followIdentity } from '@/online/people/signInFromRace';
import { followEventsAccount } from '@/progress/events/eventsClient';
import { followGoals } from '@/progress/goals/journey';
import { followLevelCars } from '@/progress/levels/levelCars';
import { followLevel } from '@/progress/levels/levelWatch';
import { followPass, isDayOver } from '@/progress/pass/passEntrance';
import { renderSettings } from '@/settings/settingsEntry';
import { onLaunchApplied, onLaunchFlags, onLaunchNews } from '@/shell/launch/launchSwitches';
import { onLangChange } from '@/shell/text/texts';
import { pricesOfToday } from '@/shop/prices';
import { followAvatar } from '@/social/avatar/AvatarStore';
import { followFriends } from '@/social/friends/FriendList';
import { adoptPushWish, bindContainerNotices, planContainerNotices } from './containerNotices';
import { adoptAccountBests } from './run/records';
import { dropGuestLine } from './summary/runReport';

/** Why a follower hears every answer: it tries again what failed, goes by the clock, or shows more than the user. */
export const EVERY_ANSWER = ['retries', 'clock', 'more'] as const;

/** What several of them live on: the purse, and what the player may use. */
const WALLET = ['gold', 'gems', 'gemsPending'] as const;
const ITEMS = ['vip', 'owned', 'ownedReal', 'tk'] as const;

/** What the shop offers only to some, or at another price. */
const PAYER = [
  'vipUntil',
  'noAds',
  'firstCoins',
  'bonusReady',
  'purchasesToBonus',
  'supporter',
  'testerDisc',
  'clube',
] as const;

/** With another day in Brasília, other limits, lists and offers hold. */
type Need = keyof AccountUser | 'day' | (typeof EVERY_ANSWER)[number];
type Follow = (game: Game, isOther: boolean) => unknown;

/**
 * Each with the fields of the user that it lives on, to be called when one of them differs. Another player, or another
 * name, concerns them all; `isOther` says that it is another player. The test holds the rows against what they read.
 */
export const FOLLOWERS: readonly (readonly [follow: Follow, ...livesOn: Need[]])[] = [
  // Before the others, which may open some for the next player.
  [closeOwnDialogs],
  [adoptAccountProgress, 'more'],
  [syncUiColourFromAccount, 'uiCor', 'owned'],
  [renderSettings, 'uiCor', 'owned', 'watchMode', 'rideMode', 'pushBonus'],
  [({ screens }) => screens.account.ui.showError()],
  [({ screens, account }) => screens.account.ui.render(account.user), 'more'],
  [paintMenuAccount, 'vip', ...WALLET],
  [paintMini, 'hideRank'],
  [dropGuestLine],
  [({ account: { playerKey } }) => playerKey && faixasForUser(playerKey)],
  [syncCreatorSupport, 'retries'],
  [applyNitroStyle, 'owned'],
  [syncEngineOwned, 'owned', 'perf'],
  [adoptAccountBests, 'best', 'bestChase'],
  [claimGuestGold, 'retries'],
  [syncBasicParts, 'clock'],
  [followAccountCar, 'retries'],
  [followContainers, 'clock'],
  [({ screens }) => screens.trunk.ui.followAccount(), ...ITEMS, 'trunk', 'containers', 'perf', 'title', 'tagsOwned'],
  [({ screens }) => screens.trunk.inst?.renewRoom(), 'day'],
  [({ account, look }) => paintPerfNudge(account, look.model), 'more'],
  [refreshGarage, ...WALLET, ...ITEMS, 'loans', 'basicTrial', 'pc', 'perf', 'trunk', 'containers'],
  [({ presetStore }) => presetStore.load(), 'retries'],
  [syncPush],
  [planContainerNotices, 'retries'],
  [adoptPushWish],
  [claimTesterBonus],
  [followIdentity],
  [followFriends],
  [({ avatar }) => followAvatar(avatar), 'retries'],
  [({ ckGate }) => ckGate?.onUser(), 'owned', 'tk'],
  [({ screens }) => screens.community.ui.follow()],
  [({ screens }) => screens.partyInvites.inst?.forget()],
  [followParty, 'vip', 'owned', 'tk'],
  [({ events }) => followEventsAccount(events)],
  [followRanked],
  [({ screens }, isOther) => screens.tournaments.inst?.followAccount(isOther), 'day'],
  [({ screens }, isOther) => screens.meet.inst?.followAccount(isOther)],
  [({ screens }, isOther) => isOther && screens.privateRoom.inst?.forgetPlayer()],
  [({ screens }) => screens.career.ui.followAccount()],
  [({ screens }) => screens.careerCard.ui.followAccount()],
  [({ screens }) => screens.streamer.ui.followAccount()],
  [({ screens }) => screens.shop.ui.refresh(), ...WALLET, ...ITEMS, ...PAYER],
  [({ screens }) => screens.market.ui.refresh(), ...WALLET],
  [({ screens }) => screens.ranking.inst?.follow(), 'clock'],
  [({ screens }) => screens.galpao.inst?.followAccount(), ...WALLET],
  [({ screens }) => screens.mail.ui.followAccount(), 'odo'],
  [({ screens }) => screens.roadmap.inst?.followAccount()],
  [followSpins, 'tickets', 'gold', 'adsToday', 'noAds', 'spinPity'],
  [({ screens }) => screens.spin.inst?.renew(), 'day'],
  [followPass, 'clock'],
  [followLevel, 'lv'],
  [followLevelCars, 'pc'],
  [followGoals, 'more'],
];

/** What the followers have been told. */
interface Told {
  token: string | null;
  name: string | undefined;
  /** As texts: a screen may write into the record that it was handed. The day is one of them. */
  fields: ReadonlyMap<string, string>;
}

/** How often a page that stays open looks whether another day has begun, or something has ended while the phone slept. */
const DAY_LOOK_MS = 20_000;
/** By then the player may have chosen another car or doll on another device. */
const AWAY_MS = 60_000;

/** Once, at the start: paints the guest's view, then asks who the stored session belongs to. */
export function bindAccount(game: Game): void {
  const { account } = game;
  followUser(game);
  account.onLoggedIn = () => {
    void welcome(game);
    // What a guest has driven, or a player whose session was ended, has waited for this.
    void flushRetry(account);
  };
  account.onWallet = (balances) => void followWallet(account, balances);
  applyLuckMarks();
  onLaunchFlags(() => applyLuckMarks());
  onLaunchFlags(() => syncCreatorSupport(game));
  onLaunchApplied(() => recheckSession(account));
  onLaunchApplied(() => followClimb(game));
  syncUiColourFromAccount(game);
  paintMenuAccount(game);
  onLangChange(() => paintMenuAccount(game));
  syncCreatorSupport(game);
  bindPush(game);
  bindContainerNotices(game);
  lookForClosedTest(game);
  bindAccountCar(game);
  void refresh(account);
  followTime(game);
}

/** A page may stay open for days, and its player have other devices. */
function followTime(game: Game): void {
  const { account } = game;
  const page = { seenAt: Date.now(), isBack: false };
  const followDay = async () => {
    if (document.hidden) return;
    page.isBack ||= Date.now() - page.seenAt > AWAY_MS;
    page.seenAt = Date.now();
    // Nobody looks at the buttons of a lobby that has faded. A notification may have laid the mailbox over another screen.
    const isSeen = game.hud.current === 'menu' && (page.isBack || !game.menuIdle.idle);
    if (isSeen) game.screens.mail.ui.followScreen('menu');
    const isNewDay = isDayOver(account);
    const isOutdated = page.isBack || isNewDay || Date.now() > account.outdatedAt;
    if (RACE_STATES.has(game.state)) return;
    // The lobby's news ask for themselves, and all lobbies at once would be a rush.
    if (game.hud.current !== 'menu') void pricesOfToday(account);
    if (!isOutdated || !(await refresh(account)) || !page.isBack) return;
    page.isBack = false;
    if (!account.user) return;
    renewCar(game);
    void game.presetStore.load(true);
    game.ckGate?.renew();
    game.screens.career.inst?.renew();
    // The followers of the day have just asked for these.
    if (isNewDay) return;
    void progress(account);
    game.screens.trunk.inst?.renewRoom();
    game.screens.spin.inst?.renew();
  };
  document.addEventListener('visibilitychange', followDay);
  setInterval(followDay, DAY_LOOK_MS);
  // What had no answer is tried again with the next user record.
  window.addEventListener('online', () => {
    page.isBack = true;
    void followDay();
  });
}

/** After a sign-in, a sign-out and every answer that carries the user, whom it concerns is told. */
function followUser(game: Game): void {
  const { account } = game;
  let told = tellingOf(account);
  account.onChange = () => {
    const news = tellingOf(account);
    tellFollowers(game, told, news);
    told = news;
  };
  // What they show hangs on the server's switches and on the language too: after a change, the next answer is all news.
  for (const onChange of [onLaunchNews, onLangChange]) {
    onChange(() => {
      told = { ...told, fields: new Map() };
    });
  }
}

function tellingOf({ token, user }: AccountClient): Told {
  const shown = { ...user, day: brasiliaDay(serverNow()) };
  const fields = Object.entries(shown).map(([field, value]) => [field, JSON.stringify(value)] as const);
  return { token, name: user?.name, fields: new Map(fields) };
}

function tellFollowers(game: Game, told: Told, news: Told): void {
  const isNews = (need: Need) => isOneOf(need, EVERY_ANSWER) || news.fields.get(need) !== told.fields.get(need);
  const isOther = news.token !== told.token;
  for (const [follow, ...livesOn] of FOLLOWERS) {
    if (isOther || news.name !== told.name || livesOn.some(isNews)) follow(game, isOther);
  }
}

/** The account's level, the cars that it opens, and what a beginner does next. */
function followClimb(game: Game): void {
  followLevel(game);
  followLevelCars(game);
  followGoals(game);
}

/** What a guest has earned is still waiting when the server could not be reached at the sign-in. */
function claimGuestGold(game: Game): void {
  if (game.account.user && guestGoldPending() > 0) void welcome(game);
}

/** When the greeting cannot be downloaded, its gold and its letter wait for the next sign-in. */
async function welcome(game: Game): Promise<void> {
  const greeting = await import('@/economy/gifts/welcomeGift').catch(() => null);
  // The letter has been collected, and the mailbox still counts it.
  const recount = () => void game.screens.mail.inst?.refresh();
  // Over the title it would bar a newcomer's way to the first car.
  const isBusy = () => RACE_STATES.has(game.state) || game.starter.starterOpen || overlayOpen();
  await greeting?.welcomeAfterLogin(game.account, recount, isBusy);
}
