/** Gives the VIP badges in the shop's list their 3D, for as long as there are any. */
import { isUnhidden } from '@/base/dom/elements';
import { once } from '@/base/once';
import { stageOptions, weakStageDevice } from '@/scenery/stages/stageOptions';
import { showcaseWalking } from './showcaseState';
import type { VipBadges } from './VipBadges';

/** One more stage would make the camera stutter on its way. */
const AFTER_WALK_MS = 250;

class BadgeKeeper {
  private badges: VipBadges | null = null;
  private state: 'idle' | 'loading' | 'failed' = 'idle';
  private queued = false;

  constructor(
    private readonly shop: HTMLElement,
    private readonly list: HTMLElement,
  ) {}

  /** At most once a frame. */
  readonly update = (): void => {
    if (this.queued) return;
    this.queued = true;
    requestAnimationFrame(() => {
      this.queued = false;
      this.match();
    });
  };

  private match(): void {
    const slots = isUnhidden(this.shop) ? [...this.list.querySelectorAll<HTMLElement>('[data-vip3d]')] : [];
    if (slots.length === 0 || this.state === 'failed' || weakStageDevice() || stageOptions().calm) {
      this.badges?.dispose();
      this.badges = null;
    } else if (this.badges) {
      this.badges.setTargets(slots);
      this.badges.pause(this.shop.classList.contains('showcase'));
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
  const watcher = new MutationObserver(keeper.update);
  watcher.observe(shop, { attributes: true, attributeFilter: ['class'] });
  watcher.observe(list, { childList: true, subtree: true });
});
