/** Where the signed-in player stands in ranked play. Only the public profile tells it, so the profile is asked for it. */
import { profile } from '@/account/api/company/social';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import type { ProfileHead } from '../profile/profileHead';

const KEPT_MS = 60_000;

export class OwnStanding {
  private name = '';
  private askedAt = -Infinity;
  private rk: ProfileHead['rk'];

  of({ name }: AccountUser): ProfileHead['rk'] {
    return name === this.name ? this.rk : undefined;
  }

  /** Without an answer the last one stands. */
  async load(account: AccountClient): Promise<void> {
    const name = account.user?.name;
    const now = performance.now();
    if (!name || (name === this.name && now - this.askedAt < KEPT_MS)) return;
    if (name !== this.name) this.rk = undefined;
    this.name = name;
    this.askedAt = now;
    const reply = await profile(account, name);
    if (reply.ok && name === this.name) this.rk = reply.profile.rk;
  }
}
