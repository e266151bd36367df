/** What follows when the signed-in player or their record changes, in order. A feature adds its line. */
import type { AccountUser } from '@/account/accountUser';
import { guestGoldPending } from '@/account/client/runReports';
import { followWallet, recheckSession, refresh } from '@/account/client/session';
import { syncCreatorSupport } from '@/account/creator/supportOffers';
import { paintMenuAccount } from '@/account/menuAccountLabels';
import { bindPush, syncPush } from '@/account/push/pushOpening';
import { paintMini } from '@/account/ranking/miniRanking';
import { sendPendingRun } from '@/account/runs/scoreResults';
import { claimTesterBonus, lookForClosedTest } from '@/account/tester/closedTest';
import { faixasForUser } from '@/cars/sync/faixasStore';
import type { Game } from '@/core/Game';
import { RACE_STATES } from '@/core/gameStates';
import { applyLuckMarks } from '@/economy/luckGate';
import { followContainers } from '@/economy/trunk/containerWatch';
import { bindAccountCar, followAccountCar } from '@/garage/look/accountCar';
import { refreshGarage } from '@/garage/look/applyLook';
import { syncBasicParts } from '@/garage/look/basicPartsTrial';
import { syncEngineOwned, syncNitroOwned } from '@/garage/look/engineKits';
import { paintPerfNudge } from '@/garage/performance/upgradeNudge';
import { adoptAccountProgress } from '@/garage/starter/starterFlow';
import { followParty } from '@/group/party/partyBindings';
import { followRanked } from '@/group/ranked/RankedState';
import { followSpins } from '@/lobby/home/spinEntry';
import { followIdentity } from '@/online/people/signInFromRace';
import { followEventsAccount } from '@/progress/events/eventsClient';
import { followGoals } from '@/progress/goals/journey';
import { followLevelCars } from '@/progress/levels/levelCars';
import { followLevel } from '@/progress/levels/levelWatch';
import { followPass, isDayOver } from '@/progress/pass/passEntrance';
import { syncUiColourFromAccount } from '@/settings/colours/uiColours';
import { renderSettings } from '@/settings/settingsEntry';
import { onLaunchApplied, onLaunchFlags } from '@/shell/launch/launchSwitches';
import { followAvatar } from '@/social/avatar/AvatarStore';
import { followFriends } from '@/social/friends/FriendList';
import { bindContainerNotices, followContainerNotices } from './containerNotices';
import { adoptAccountBests } from './run/records';
import { dropGuestLine } from './summary/runReport';

/** How often a page that stays open looks whether another day has begun. */
const DAY_LOOK_MS = 20_000;

/** Once, at the start: paints the guest's view, then asks who the stored session belongs to. */
export function bindAccount(game: Game): void {
  const { account } = game;
  account.onChange = (user) => onAccountChange(game, user);
  account.onLoggedIn = () => void welcome(game);
  account.onWallet = (balances) => void followWallet(account, balances);
  applyLuckMarks();
  onLaunchFlags(() => applyLuckMarks());
  onLaunchFlags(() => syncCreatorSupport(game));
  onLaunchApplied(() => recheckSession(account));
  onLaunchApplied(() => followClimb(game));
  syncUiColourFromAccount(game);
  renderAccount(game, null);
  bindPush(game);
  bindContainerNotices(game);
  lookForClosedTest(game);
  bindAccountCar(game);
  void refresh(account);
  const followDay = () => {
    if (!document.hidden && !RACE_STATES.has(game.state) && isDayOver(account)) void refresh(account);
  };
  document.addEventListener('visibilitychange', followDay);
  setInterval(followDay, DAY_LOOK_MS);
}

/** Runs after a sign-in, a sign-out (with null) and every answer that carries the user. */
function onAccountChange(game: Game, user: AccountUser | null): void {
  adoptAccountProgress(game);
  syncUiColourFromAccount(game);
  renderSettings(game);
  game.screens.account.ui.showError();
  renderAccount(game, user);
  syncNitroOwned(game);
  syncEngineOwned(game);
  if (user) adoptAccountBests(game, user);
  void sendPendingRun(game);
  // What a guest has earned is still waiting when the server could not be reached at the sign-in.
  if (user && guestGoldPending() > 0) void welcome(game);
  syncBasicParts(game, user);
  followAccountCar(game, user);
  followContainers(game);
  game.screens.trunk.ui.followAccount();
  paintPerfNudge(game.account, game.look.model);
  refreshGarage(game);
  void game.presetStore.load();
  syncPush(game.account);
  void followContainerNotices(game, user);
  void claimTesterBonus(game);
  followIdentity(game);
  followFriends(game);
  followAvatar(game.avatar);
  game.ckGate?.onUser();
  game.screens.community.ui.follow();
  followParty(game);
  followEventsAccount(game.events);
  followRanked(game);
  game.screens.career.ui.followAccount();
  game.screens.careerCard.ui.followAccount();
  game.screens.streamer.ui.followAccount();
  game.screens.shop.ui.refresh();
  game.screens.market.ui.refresh();
  game.screens.galpao.inst?.followAccount();
  game.screens.mail.ui.followAccount();
  game.screens.gifts.ui.followAccount();
  followSpins(game);
  followPass(game);
  followClimb(game);
}

/** The account's level, the cars that it opens, and what a beginner does next. */
function followClimb(game: Game): void {
  followLevel(game);
  followLevelCars(game);
  followGoals(game);
}

/** Every view that shows the account. */
export function renderAccount(game: Game, user: AccountUser | null): void {
  game.screens.account.ui.render(user);
  paintMenuAccount(user);
  paintMini(game);
  if (user) dropGuestLine(game);
  if (user) faixasForUser(user.name);
  syncCreatorSupport(game);
}

/** When the greeting cannot be downloaded, its gold and its letter wait for the next sign-in. */
async function welcome(game: Game): Promise<void> {
  const greeting = await import('@/economy/gifts/welcomeGift').catch(() => null);
  // The letter has been collected, and the mailbox still counts it.
  const recount = () => void game.screens.mail.inst?.refresh();
  await greeting?.welcomeAfterLogin(game.account, recount, () => RACE_STATES.has(game.state));
}
