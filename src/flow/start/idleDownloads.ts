/** What is fetched while the menu idles, so that nobody waits for it later. */
import { livery } from '@/cars/build/liveryLoader';
import { loadUniqueParts, whenUniquePartsLoaded } from '@/cars/build/uniquePartsLoader';
import { wantsStarter } from '@/coach/starter/starterFlow';
import { seatCounter } from '@/cockpit/crew/rideCaps';
import type { Game } from '@/core/Game';
import { prepareInMenu } from '@/core/start/idleWarmups';
import { luckShown } from '@/economy/luckGate';
import { spinPanel } from '@/economy/spin/spinEntry';
import { completeShown } from '@/player/model/carModelSlot';
import { warmStage } from '@/scenery/stages/stageHold';
import { makeWhenIdle, queueIdleTask } from '@/shell/idleTasks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { gameCarSource } from '@/shop/showcase/gameCar';

/** Counted from the menu's first moment, soonest first. */
const AFTER_MS = {
  look: 1200,
  community: 1200,
  mail: 1500,
  profile: 1700,
  feed: 1800,
  events: 1800,
  emblem: 1850,
  offers: 1900,
  garage: 2200,
  online: 2500,
  earnHelp: 3000,
  careerCard: 3200,
  pass: 3500,
  ranked: 4000,
  tuning: 5000,
  prizes: 5000,
  spin: 5500,
  shop: 6000,
  roadmap: 6000,
  market: 7000,
  showroom: 8000,
} as const;

/** The factory kits and the livery. A car that had to be built without them is completed. */
export function warmLookModules(game: Game): void {
  const completeCar = () => {
    if (game.state === 'menu') completeShown(game.player);
  };
  queueIdleTask(AFTER_MS.look, loadUniqueParts, 'metered');
  queueIdleTask(AFTER_MS.look, () => switchOn('perso2') && livery.load(), 'metered');
  // The server's switches may have come while the car was being built.
  queueIdleTask(AFTER_MS.look, completeCar);
  whenUniquePartsLoaded(completeCar);
  livery.whenLoaded(() => {
    completeCar();
    if (livery.module && switchOn('perso2')) void prepareInMenu(game, livery.module.liverySamples());
  });
}

/** A newcomer is asked for the first car at the first press, or even before it. */
export function warmStarter(game: Game): void {
  if (wantsStarter(game)) game.screens.starter.preload();
}

/** The code only: the panel and its tabs are made at their first press. */
export function warmGarage(): void {
  queueIdleTask(AFTER_MS.garage, () => import('@/garage/panel/GaragePanel'), 'metered');
  queueIdleTask(AFTER_MS.garage, () => import('@/garage/presets/PresetsUi'));
  queueIdleTask(AFTER_MS.tuning, () => switchOn('perf') && import('@/garage/performance/PerformanceUi'), 'metered');
}

/** The profile is a press away on every name. What is new in the chat and the mailbox, and the message board, show themselves. */
export function warmPeople({ screens }: Game): void {
  makeWhenIdle(AFTER_MS.community, screens.community);
  makeWhenIdle(AFTER_MS.mail, screens.mail);
  queueIdleTask(AFTER_MS.profile, () => screens.profile.preload());
  makeWhenIdle(AFTER_MS.feed, screens.liveFeed);
  makeWhenIdle(AFTER_MS.emblem, screens.rankedLobby);
  // It announces the next event.
  makeWhenIdle(AFTER_MS.events, screens.events);
}

/** The shop's code; and later the hall behind it, which takes a while to load and to compile. */
export function warmShowroom(game: Game): void {
  const prepare = async () => {
    const { prewarmShowcase } = await import('@/shop/showcase/garageKeeping');
    await prewarmShowcase(gameCarSource(game));
  };
  queueIdleTask(AFTER_MS.shop, () => game.screens.shop.preload(), 'likely');
  queueIdleTask(AFTER_MS.market, () => game.screens.market.preload(), 'metered');
  queueIdleTask(AFTER_MS.showroom, prepare, 'metered');
}

/** The gift box shows itself when there is an offer. Prizes are revealed on a stage of their own. */
export function warmOffers(game: Game): void {
  const { screens } = game;
  makeWhenIdle(AFTER_MS.offers, screens.gift);
  queueIdleTask(AFTER_MS.earnHelp, () => screens.earn.preload());
  queueIdleTask(AFTER_MS.prizes, () => warmStage('premios'), 'metered');
  queueIdleTask(AFTER_MS.spin, () => luckShown() && spinPanel(game).preload());
}

/** With the day's reward, which may be offered at once. */
export function warmPass({ screens }: Game): void {
  queueIdleTask(AFTER_MS.pass, () => screens.pass.preload(), 'metered');
  queueIdleTask(AFTER_MS.pass, () => screens.daily.preload(), 'metered');
}

export function warmOnline({ screens }: Game): void {
  queueIdleTask(AFTER_MS.online, () => screens.online.preload(), 'metered');
  queueIdleTask(AFTER_MS.online, () => switchOn('passageiros') && seatCounter.load(), 'metered');
  queueIdleTask(AFTER_MS.ranked, () => screens.ranked.preload(), 'metered');
}

/** Its card then stands among the modes at once. */
export function warmCareer({ screens }: Game): void {
  queueIdleTask(AFTER_MS.careerCard, () => switchOn('carreira') && screens.careerCard.preload(), 'metered');
}

/** The roadmap brings a card into the lobby, and the pause screen's button for a bug. */
export function warmRoadmap({ screens }: Game): void {
  makeWhenIdle(AFTER_MS.roadmap, screens.roadmap);
}
