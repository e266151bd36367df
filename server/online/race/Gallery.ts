// Those who only watch a race: friends from their menus, and the pit of a meet. They are told all that its drivers are,
// and can send nothing into it. Of a duel they are told late, so that they can help nobody.
import { stampOf } from '@/online/relay/link/MpClock';
import { findAccountById } from '../../account/accounts';
import { MOST_DEVICES } from '../../account/sessions';
import { areFriends } from '../../social/friends/friendships';
import type { Spare } from '../../sockets/service';
import { MOST } from '../frames/clientFrames';
import type { ServerFrame } from '../frames/serverFrames';
import { type OnlineText, saying } from '../onlineTexts';
import type { Player } from '../Player';
import { opensTo } from '../rooms/privacy';
import { spareOf } from '../rooms/Room';
import type { Race } from './Race';
import type { Racer } from './Racer';

export interface Viewer {
  player: Player;
  accountId: number;
  /** Stands beside the track, and needs to be nobody's friend. */
  isInPit?: boolean;
}

type Seated = Viewer & { racer: Racer };

export class Gallery {
  viewers: readonly Seated[] = [];
  /** What the viewers of a contest are still to be told. */
  private held: { dueAt: number; text: string; spare?: Spare }[] = [];
  private isOver = false;

  constructor(private readonly race: Race) {}

  /** Answers whether they may watch: a friend, if the driver lets friends, and a private race is open to them. */
  admit(viewer: Seated): boolean {
    if (!this.mayWatch(viewer)) return false;
    const own = this.viewers.filter(({ accountId }) => accountId === viewer.accountId);
    if (own.length >= MOST_DEVICES) this.showOut(own[0], 'online.elsewhere');
    this.viewers = [...this.viewers, viewer];
    if (this.delayMs === 0) this.race.audience.add(viewer.player);
    viewer.player.gallery = this;
    this.tellDriver(viewer.racer);
    return true;
  }

  leave(player: Player): void {
    const viewer = this.viewers.find((each) => each.player === player);
    if (!viewer) return;
    this.viewers = this.viewers.filter((each) => each !== viewer);
    this.race.audience.delete(player);
    player.gallery = null;
    this.tellDriver(viewer.racer);
  }

  /** After a friendship has ended, or a driver has thought better of it. Only these accounts are concerned. */
  review(accountIds: readonly number[]): void {
    for (const viewer of this.viewers) {
      const isConcerned = accountIds.every((id) => id === viewer.accountId || id === viewer.racer.accountId);
      if (isConcerned && !this.mayWatch(viewer)) this.showOut(viewer, 'online.watchNo');
    }
  }

  /** The viewers go once they have seen the end. */
  close(): void {
    this.isOver = true;
    this.showOutAtEnd();
  }

  get isClosed(): boolean {
    return this.isOver && this.viewers.length === 0;
  }

  /** Notes what late viewers are told when its time has come. */
  keep(frame: ServerFrame): void {
    const { delayMs } = this;
    if (delayMs === 0 || this.isOver || this.viewers.length === 0) return;
    const dueAt = this.race.backEnd.clock.now() + delayMs;
    // A state is as old as its stamp says, so that moves on too.
    const isStamped = frame.t === 'state' && frame.k !== undefined;
    const shown = isStamped ? { ...frame, k: ((frame.k ?? 0) + stampOf(delayMs)) & MOST.stamp } : frame;
    this.held.push({ dueAt, text: JSON.stringify(shown), spare: spareOf(frame) });
  }

  tick(now: number): void {
    const due = this.held.findIndex(({ dueAt }) => dueAt > now);
    const told = this.held.splice(0, due < 0 ? this.held.length : due);
    for (const { text, spare } of told) for (const { player } of this.viewers) player.link.send(text, spare);
    this.showOutAtEnd();
  }

  private get delayMs(): number {
    return this.race.contest?.watchDelayMs ?? 0;
  }

  private showOutAtEnd(): void {
    if (!this.isOver || this.held.length > 0) return;
    for (const viewer of this.viewers) this.showOut(viewer, 'online.watchEnd');
  }

  private mayWatch({ accountId, racer, isInPit }: Seated): boolean {
    if (isInPit) return true;
    const { backEnd, privacy } = this.race;
    if (racer.accountId === null || !areFriends(backEnd, accountId, racer.accountId)) return false;
    if (findAccountById(backEnd, racer.accountId)?.watchMode !== 'friends') return false;
    return !privacy || opensTo(backEnd, privacy, accountId);
  }

  private showOut({ player }: Seated, why: OnlineText): void {
    this.leave(player);
    player.send({ t: 'wend', ...saying(why) });
  }

  private tellDriver(racer: Racer): void {
    racer.player?.send({ t: 'watchers', n: this.viewers.filter((viewer) => viewer.racer === racer).length });
  }
}
