/** What is fetched while the menu idles, so that nobody waits for it later. */
import { livery } from '@/cars/build/liveryLoader';
import { loadUniqueParts, whenUniquePartsLoaded } from '@/cars/build/uniquePartsLoader';
import { seatCounter } from '@/cockpit/crew/rideCaps';
import type { Game } from '@/core/Game';
import { prepareInMenu } from '@/core/start/idleWarmups';
import { luckShown } from '@/economy/luckGate';
import { wantsStarter } from '@/garage/starter/starterFlow';
import { spinPanel } from '@/lobby/home/spinEntry';
import { completeShown } from '@/player/model/carModelSlot';
import { warmStage } from '@/scenery/stages/stageHold';
import { queueIdleTask } from '@/shell/idleTasks';
import { carreiraOn, perso2On } from '@/shell/launch/featureSwitches';
import { passageirosOn, perfOn } from '@/shell/launch/launchSwitches';
import { gameCarSource } from '@/shop/showcase/gameCar';

const LOAD_AFTER_MS = 1200;
const GARAGE_AFTER_MS = { panel: 2200, tuning: 5000 } as const;
const ONLINE_AFTER_MS = 2500;
const RANKED_AFTER_MS = 4000;
const SHOP_AFTER_MS = { screen: 6000, showroom: 8000 } as const;
const PEOPLE_AFTER_MS = { community: 1200, mail: 1500, profile: 1700, feed: 1800, ranked: 1850 } as const;
const EVENTS_AFTER_MS = 1800;
const OFFERS_AFTER_MS = 1900;
const LIVE_AFTER_MS = 2000;
const EARN_HELP_AFTER_MS = 3000;
const PASS_AFTER_MS = 3500;
const PRIZES_AFTER_MS = 5000;
const SPIN_AFTER_MS = 5500;
const ROADMAP_AFTER_MS = 6000;
const CAREER_CARD_AFTER_MS = 3200;
const MARKET_AFTER_MS = 7000;

/** The factory kits and the livery. A car that had to be built without them is completed. */
export function warmLookModules(game: Game): void {
  const completeCar = () => {
    if (game.state === 'menu') completeShown(game.player);
  };
  queueIdleTask(LOAD_AFTER_MS, loadUniqueParts, 'metered');
  queueIdleTask(LOAD_AFTER_MS, () => perso2On() && livery.load(), 'metered');
  // The server's switches may have come while the car was being built.
  queueIdleTask(LOAD_AFTER_MS, completeCar);
  whenUniquePartsLoaded(completeCar);
  livery.whenLoaded(() => {
    completeCar();
    if (livery.module && perso2On()) void prepareInMenu(game, livery.module.liverySamples());
  });
}

/** A newcomer is asked for the first car at the first press, or even before it. */
export function warmStarter(game: Game): void {
  if (wantsStarter(game)) game.screens.starter.preload();
}

/** The code only: the panel and its tabs are made at their first press. */
export function warmGarage(): void {
  const { panel, tuning } = GARAGE_AFTER_MS;
  queueIdleTask(panel, () => import('@/garage/panel/GaragePanel'), 'likely');
  queueIdleTask(panel, () => import('@/garage/presets/PresetsUi'));
  queueIdleTask(tuning, () => perfOn() && import('@/garage/performance/PerformanceUi'), 'metered');
}

/** The profile is a press away on every name. What is new in the chat and the mailbox, and the message board, show themselves. */
export function warmPeople({ screens }: Game): void {
  queueIdleTask(PEOPLE_AFTER_MS.community, () => screens.community.warm());
  queueIdleTask(PEOPLE_AFTER_MS.mail, () => screens.mail.warm());
  queueIdleTask(PEOPLE_AFTER_MS.profile, () => screens.profile.preload());
  queueIdleTask(PEOPLE_AFTER_MS.feed, () => screens.liveFeed.warm());
  queueIdleTask(PEOPLE_AFTER_MS.ranked, () => screens.rankedLobby.warm());
  // It announces the next event.
  queueIdleTask(EVENTS_AFTER_MS, () => screens.events.warm());
}

/** The shop's code; and later the hall behind it, which takes a while to load and to compile. */
export function warmShowroom(game: Game): void {
  const prepare = async () => {
    const { prewarmShowcase } = await import('@/shop/showcase/garageKeeping');
    await prewarmShowcase(gameCarSource(game));
  };
  queueIdleTask(SHOP_AFTER_MS.screen, () => game.screens.shop.preload(), 'likely');
  queueIdleTask(MARKET_AFTER_MS, () => game.screens.market.preload(), 'metered');
  queueIdleTask(SHOP_AFTER_MS.showroom, prepare, 'metered');
}

/** The gift box shows itself when there is an offer. Prizes are revealed on a stage of their own. */
export function warmOffers(game: Game): void {
  const { screens } = game;
  queueIdleTask(OFFERS_AFTER_MS, () => screens.gift.warm());
  queueIdleTask(EARN_HELP_AFTER_MS, () => screens.earn.preload());
  queueIdleTask(PRIZES_AFTER_MS, () => warmStage('premios'), 'metered');
  queueIdleTask(SPIN_AFTER_MS, () => luckShown() && spinPanel(game).preload());
}

/** With the day's reward, which may be offered at once. */
export function warmPass({ screens }: Game): void {
  queueIdleTask(PASS_AFTER_MS, () => screens.pass.preload(), 'metered');
  queueIdleTask(PASS_AFTER_MS, () => screens.daily.preload(), 'metered');
}

export function warmOnline({ screens }: Game): void {
  queueIdleTask(ONLINE_AFTER_MS, () => screens.online.preload(), 'metered');
  queueIdleTask(ONLINE_AFTER_MS, () => passageirosOn() && seatCounter.load(), 'metered');
  queueIdleTask(RANKED_AFTER_MS, () => screens.ranked.preload(), 'metered');
}

/** What live modifiers do to a race has to be compiled before the first one. */
export function warmLive({ live }: Game): void {
  queueIdleTask(LIVE_AFTER_MS, () => live.warm());
}

/** Its card then stands among the modes at once. */
export function warmCareer({ screens }: Game): void {
  queueIdleTask(CAREER_CARD_AFTER_MS, () => carreiraOn() && screens.careerCard.preload(), 'likely');
}

/** It brings a card into the lobby, and the pause's button for a bug. */
export function warmRoadmap({ screens }: Game): void {
  queueIdleTask(ROADMAP_AFTER_MS, () => screens.roadmap.warm());
}
