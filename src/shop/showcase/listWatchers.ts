/** Brings to life what stands in the shop's list: the VIP badges in 3D, and the warehouse's strip. */
import { isUnhidden } from '@/base/dom/elements';
import { oncePerFrame } from '@/base/frames';
import { once } from '@/base/loading/once';
import type { Game } from '@/core/Game';
import { galpaoOpen, onGalpaoToggle } from '@/economy/galpao/galpaoOpen';
import { stageOptions, weakStageDevice } from '@/scenery/stages/stageOptions';
import { showcaseWalking } from './showcaseState';
import type { VipBadges } from './VipBadges';

/** One more stage would make the camera stutter on its way. */
const AFTER_WALK_MS = 250;

/** Calls back whenever the shop opens or closes, or its list changes. */
function watchList(shop: HTMLElement, list: HTMLElement, update: () => void): void {
  const watcher = new MutationObserver(update);
  watcher.observe(shop, { attributes: true, attributeFilter: ['class'] });
  watcher.observe(list, { childList: true, subtree: true });
}

class BadgeKeeper {
  private badges: VipBadges | null = null;
  private state: 'idle' | 'loading' | 'failed' = 'idle';
  readonly update = oncePerFrame(() => this.match());

  constructor(
    private readonly shop: HTMLElement,
    private readonly list: HTMLElement,
  ) {}

  private match(): void {
    const slots = isUnhidden(this.shop) ? [...this.list.querySelectorAll<HTMLElement>('[data-vip3d]')] : [];
    if (slots.length === 0 || this.state === 'failed' || weakStageDevice() || stageOptions().calm) {
      this.badges?.dispose();
      this.badges = null;
    } else if (this.badges) {
      this.badges.setTargets(slots);
      this.badges.pause(this.shop.classList.contains('showcase') || galpaoOpen());
    } else if (showcaseWalking()) {
      setTimeout(this.update, AFTER_WALK_MS);
    } else if (this.state === 'idle') {
      void this.load();
    }
  }

  private async load(): Promise<void> {
    this.state = 'loading';
    const module = await import('./VipBadges').catch(() => null);
    this.badges = (await module?.VipBadges.create(stageOptions())) ?? null;
    // It is not tried again: the slots keep their pictures.
    this.state = this.badges ? 'idle' : 'failed';
    this.match();
  }
}

/** Called when the shop's screen has been made. */
export const installVipBadges = once(() => {
  const shop = document.getElementById('shop');
  const list = document.getElementById('shop-list');
  if (!shop || !list) return;
  const keeper = new BadgeKeeper(shop, list);
  watchList(shop, list, keeper.update);
  onGalpaoToggle(keeper.update);
});

type StripModule = typeof import('@/economy/galpao/strip/galpaoStrip');

let stripModule: StripModule | null = null;

/** A download that failed is tried again at the shop's next change. */
async function loadGalpaoStrip(): Promise<StripModule | null> {
  stripModule ??= await import('@/economy/galpao/strip/galpaoStrip').catch(() => null);
  return stripModule;
}

/** Called when the shop's screen has been made. The strip takes the place that the list keeps for it. */
export function installShopStrip(game: Game): void {
  const shop = document.getElementById('shop');
  const list = document.getElementById('shop-list');
  if (!shop || !list) return;
  const match = async () => {
    if (!isUnhidden(shop)) {
      stripModule?.stopStrip();
      return;
    }
    const freeSlot = () => list.querySelector<HTMLElement>('[data-galpao-strip]:not(.gps-slot)');
    if (!freeSlot() && !stripModule) return;
    const module = await loadGalpaoStrip();
    const slot = freeSlot();
    if (slot && isUnhidden(shop)) module?.mountStrip(slot, game);
    module?.shopState(shop.classList.contains('showcase'));
  };
  watchList(
    shop,
    list,
    oncePerFrame(() => void match()),
  );
}
