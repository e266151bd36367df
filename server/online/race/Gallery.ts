// Friends who watch a race from their menu. They are told all that its drivers are, and can send nothing into it.
import { findAccountById } from '../../account/accounts';
import { areFriends } from '../../social/friends/friendships';
import { type OnlineText, saying } from '../onlineTexts';
import type { Player } from '../Player';
import { opensTo } from '../rooms/privacy';
import type { Race } from './Race';
import type { Racer } from './Racer';

export interface Viewer {
  player: Player;
  accountId: number;
}

type Seated = Viewer & { racer: Racer };

export class Gallery {
  private viewers: Seated[] = [];

  constructor(private readonly race: Race) {}

  /** Answers whether they may watch: a friend, if the driver lets friends, and a private race is open to them. */
  admit(viewer: Seated): boolean {
    if (!this.mayWatch(viewer)) return false;
    this.viewers.push(viewer);
    this.race.audience.add(viewer.player);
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

  /** After a friendship has ended, or a driver has thought better of it. */
  review(): void {
    for (const viewer of this.viewers) if (!this.mayWatch(viewer)) this.showOut(viewer, 'online.watchNo');
  }

  close(): void {
    for (const viewer of this.viewers) this.showOut(viewer, 'online.watchEnd');
  }

  private mayWatch({ accountId, racer }: Seated): boolean {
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
