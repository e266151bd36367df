/**
 * The drive that opens the ranked duel: how many have confirmed, whether this player has, and the announcements on the
 * way, each of which is told once on a device.
 */
import type { AccountClient } from '@/account/AccountClient';
import { fetchPledge, postPledge } from '@/account/api/company/ranked';
import { Listeners } from '@/base/collections/Listeners';
import { HOUR_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { readJson, writeJson } from '@/base/storage';
import type { PledgeCount, PledgeView } from '../rankedRecords';

export type PledgeMark = PledgeView['ms'][number];

const SEEN = { key: 'corvena.rk.pledge.seen', kept: 20 } as const;
const MARK_LIFE_MS = 48 * HOUR_MS;
/** An answer that was on its way longer must not take confirmations back. */
const COUNT_KEPT_MS = 40_000;
const USUAL_GOAL = 200;

export class PledgeStore {
  view: PledgeView | null = null;
  readonly changes = new Listeners();
  onMark: (mark: PledgeMark) => void = () => {};
  private takenAt = -Infinity;
  /** Also holds what the device could not store. */
  private seen: string[] = [];

  constructor(private readonly account: AccountClient) {}

  get n(): number {
    return this.view?.n ?? 0;
  }

  get goal(): number {
    return this.view?.goal ?? USUAL_GOAL;
  }

  /** In per cent, with one decimal. */
  get share(): string {
    return Math.min(100, (this.n / Math.max(1, this.goal)) * 100).toFixed(1);
  }

  /** The drive is over, and the duels can be played. */
  get unlocked(): boolean {
    return this.view?.mode === 'on';
  }

  get open(): boolean {
    return this.view?.mode === 'preview';
  }

  /** With the player's own part, when they are signed in. Without an answer all stays as it is. */
  async load(): Promise<void> {
    const { token } = this.account;
    const view = await fetchPledge(this.account);
    if (view && token === this.account.token) this.take(view);
  }

  /** Another player, or none. */
  forget(): void {
    if (this.view) {
      this.view.pledged = false;
      this.view.can = false;
      this.view.why = undefined;
    }
    this.changes.tell();
  }

  /** The hub has just read the same count. */
  fromHub({ n, goal, pledged }: PledgeCount): void {
    if (!this.view) return;
    this.view.n = Math.max(this.view.n, n);
    this.view.goal = goal;
    this.view.pledged = pledged;
    this.changes.tell();
  }

  async pledge() {
    const answer = await postPledge(this.account);
    if (answer.ok && (answer.pledged || answer.repeat) && this.view) {
      const n = Math.max(this.view.n, answer.n ?? 0);
      this.view.pledged = true;
      this.view.can = false;
      this.view.why = undefined;
      this.view.n = n;
      this.changes.tell();
    }
    if (answer.ok && (answer.unlocked || answer.changed)) void this.load();
    return answer;
  }

  latestMark(): PledgeMark | undefined {
    const now = serverNow();
    return this.view?.ms.findLast(({ at }) => now - at < MARK_LIFE_MS);
  }

  private take(view: PledgeView): void {
    const { view: held } = this;
    const isLate = held?.mode === view.mode && held.n > view.n && performance.now() - this.takenAt < COUNT_KEPT_MS;
    this.view = isLate ? { ...view, n: held.n } : view;
    this.takenAt = performance.now();
    this.changes.tell();
    this.announce(view.ms);
  }

  private announce(marks: readonly PledgeMark[]): void {
    const stored = readJson(SEEN.key);
    const seen = new Set([...(Array.isArray(stored) ? stored : []), ...this.seen]);
    const fresh = marks.filter((mark) => serverNow() - mark.at < MARK_LIFE_MS && !seen.has(keyOf(mark)));
    const latest = fresh.at(-1);
    if (!latest) return;
    this.seen = [...seen, ...fresh.map(keyOf)].filter((key) => typeof key === 'string').slice(-SEEN.kept);
    writeJson(SEEN.key, this.seen);
    this.onMark(latest);
  }
}

const keyOf = ({ k, at }: PledgeMark): string => `${k}:${at}`;
