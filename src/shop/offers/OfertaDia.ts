/** The offer of the day, as the server makes it to the signed-in player, and the car packs that are still to be chosen. */
import type { AccountClient } from '@/account/AccountClient';
import { oferta } from '@/account/api/money/shop';
import { request } from '@/account/client/session';
import { serverNow } from '@/base/serverClock';
import { isIosApp, isPlayBuild, isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { nearestBeat, nextBeat } from '@/shell/serverBeat';
import type { OfertaDiaState } from '../catalogue/paymentRecords';
import type { DailyOffer } from '../catalogue/shopEntry';
import { nativeStoreAvailable } from '../store/storePlugins';

const FRESH_MS = 300_000;
/** The clocks may differ: an offer that is over here may still be the server's answer. */
const REST_MS = 10_000;

export class OfertaDia {
  private state: OfertaDiaState | null = null;
  /** Whose it is, and when it was asked for, on the monotonic clock. */
  private user = '';
  private askedAt = -Infinity;
  private pending: Promise<void> | null = null;

  /** @param storePrice what the app's store asks; empty while it does not sell the offer */
  constructor(
    private readonly account: AccountClient,
    private readonly storePrice: (offer: DailyOffer) => string,
  ) {}

  get channelOn(): boolean {
    if (isIosApp()) return switchOn('ofertaDiaIos');
    return isPlayBuild() ? switchOn('ofertaDiaPlay') && nativeStoreAvailable() : switchOn('ofertaDia');
  }

  get offer(): DailyOffer | null {
    const offer = this.state?.offer;
    if (!this.channelOn || !offer || offer.ends <= serverNow()) return null;
    return isStoreBuild() && !this.storePrice(offer) ? null : offer;
  }

  get packPicks(): number {
    return this.channelOn ? (this.state?.packPicks ?? 0) : 0;
  }

  /** Costs nothing while the last answer is fresh, so it may be called every second. */
  refresh(force = false): Promise<void> {
    const { playerKey: user } = this.account;
    if (!this.channelOn || !user) {
      this.state = null;
      this.user = user;
      return Promise.resolve();
    }
    const leftMs = (this.state?.offer?.ends ?? Infinity) - serverNow();
    // It ends in all lobbies at once, and each asks on a beat of its own.
    const overAt = Math.max(this.askedAt + REST_MS, nextBeat(performance.now() + leftMs));
    const staleAt = leftMs > 0 ? nearestBeat(this.askedAt + FRESH_MS) : overAt;
    const isStale = user !== this.user || performance.now() > staleAt;
    if (!this.pending && (force || isStale)) {
      this.pending = this.ask(user).finally(() => {
        this.pending = null;
      });
    }
    return this.pending ?? Promise.resolve();
  }

  private async ask(user: string): Promise<void> {
    if (user !== this.user) this.state = null;
    this.user = user;
    this.askedAt = performance.now();
    const reply = await oferta(this.account);
    if (this.account.playerKey !== user) return;
    if (reply.ok) this.state = reply.on ? reply : null;
    else if (!reply.net) this.state = null;
  }

  /** Answers null, or why the pack could not be taken. */
  async choose(pack: string): Promise<string | null> {
    const reply = await request(this.account, 'POST /api/oferta/escolher', { pack });
    if (!reply.ok) return reply.error || '';
    if (this.state) this.state.packPicks = reply.packPicks;
    return null;
  }

  /** Tells the server that the player has looked at it. */
  opened(): void {
    const { offer } = this;
    if (offer) void request(this.account, 'POST /api/oferta/abriu', { id: offer.id });
  }
}
