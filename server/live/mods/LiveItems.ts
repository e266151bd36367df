// What staff drop on a free-roam road: gems behind their car, and the joke hammer. Each has one taker, the first of those
// whom the relay saw drive over it.
import { brasiliaDay } from '@/base/brasilia';
import type { LiveDrop } from '@/live/liveRecords';
import type { Heard } from '../../online/frames/clientFrames';
import { type OnlineText, saying } from '../../online/onlineTexts';
import type { Player } from '../../online/Player';
import type { FreeRoom } from '../../online/rooms/FreeRoom';
import type { Member } from '../../online/rooms/Room';
import { SECOND_MS } from '../../time/calendar';
import { giveItem } from '../../wallet/items';
import { earn } from '../../wallet/ledger';
import { noteTaken, takenToday } from './liveTakings';
import { HAMMER, ITEM, TRAIL } from './liveTuning';

/**
 * What the server keeps of a drop beyond what the players are sent. The name is stored so that
 * strike can still say whose hammer it was when the dropper has left.
 */
interface Item extends LiveDrop {
  byName: string;
  until: number;
}

interface Trail {
  until: number;
  nextAt: number;
}

/**
 * drop lays a hammer at once but only registers a trail, whose gems tick lays behind the driver.
 * An item leaves the map when its time is up or at its first valid pick. Places come from the
 * room, not from the frames.
 */
export class LiveItems {
  private readonly items = new Map<number, Item>();
  private readonly trails = new Map<Member, Trail>();
  /** When each of the two may be dropped again in this room. */
  private readonly readyAt = { trail: 0, hammer: 0 };
  /** Guests who were told that gems need an account. */
  private readonly toldGuests = new WeakSet<Player>();

  constructor(private readonly room: FreeRoom) {}

  tick(now: number): void {
    // Nobody is sent word of an expiry here. A later pick of that id finds nothing and goes
    // unanswered.
    for (const [id, { until }] of this.items) if (now >= until) this.items.delete(id);
    for (const [member, trail] of this.trails) {
      // A driver who has left, or has no place at this moment, loses the rest of the trail.
      const place = this.room.members.has(member.player) && this.room.placeNow(member.entry.id, now);
      if (!place || now >= trail.until) this.trails.delete(member);
      else if (now >= trail.nextAt) {
        // Counted from the planned time, not from now, so that late ticks do not slow the trail. A
        // tick lays at most one gem per trail, so after a long gap the overdue ones follow tick by
        // tick.
        trail.nextAt += TRAIL.gemEveryMs;
        this.put(member, 'gem', place, now);
      }
    }
  }

  /** Somebody has come who was told of none of them. */
  showTo(player: Player): void {
    for (const { i, k, d, x, by } of this.items.values()) player.send({ t: 'lvdrop', i, k, d, x, by });
  }

  /** Answers why not, or null. */
  drop(member: Member, frame: Extract<Heard<'lv'>, { act: 'trail' | 'hammer' }>, now: number): OnlineText | null {
    const place = this.room.placeNow(member.entry.id, now);
    if (!place) return 'online.live.no';
    // The wait is shared by everybody in the room, but trail and hammer each have their own.
    if (now < this.readyAt[frame.act]) return 'online.live.wait';
    if (frame.act === 'hammer') {
      this.readyAt.hammer = now + HAMMER.pauseMs;
      this.put(member, 'hammer', { d: place.d + HAMMER.aheadM, x: place.x }, now);
    } else {
      // Without secs the product is Infinity, so the longest time applies.
      const lastsMs = Math.min(TRAIL.longestMs, (frame.secs ?? Infinity) * SECOND_MS);
      this.readyAt.trail = now + TRAIL.pauseMs;
      // The first gem is due at the next tick. A trail that the same member still has is replaced,
      // not prolonged.
      this.trails.set(member, { until: now + lastsMs, nextAt: now });
    }
    return null;
  }

  /** A game asks again and again while it is near, so what is too far away is no fault. */
  pick(member: Member, id: number, now: number): void {
    const item = this.items.get(id);
    const place = this.room.placeNow(member.entry.id, now);
    if (!item || !place || item.by === member.entry.id || place.st !== 'run') return;
    // A distance equal to the reach still counts.
    if (Math.abs(place.d - item.d) > ITEM.reach.d || Math.abs(place.x - item.x) > ITEM.reach.x) return;
    if (item.k === 'hammer') this.strike(member, item);
    else this.takeGem(member, item, now);
  }

  private put({ entry }: Member, k: Item['k'], { d, x }: { d: number; x: number }, now: number): void {
    const drop = { i: this.room.backEnd.relay.nextId(), k, d, x, by: entry.id };
    this.items.set(drop.i, { ...drop, byName: entry.name, until: now + ITEM.lastsMs });
    this.room.broadcast({ t: 'lvdrop', ...drop });
  }

  private takeGem({ player, entry, accountId }: Member, { i }: Item, now: number): void {
    const { backEnd } = this.room;
    const pid = entry.id;
    // The gem stays on the road for others: only this player hears of the pick, marked with cap.
    if (accountId === null || takenToday(backEnd, accountId, 'trail') >= TRAIL.cap) {
      player.send({ t: 'lvpick', i, pid, cap: 1 });
      if (accountId === null && !this.toldGuests.has(player)) {
        this.toldGuests.add(player);
        player.send({ t: 'lverr', ...saying('online.live.signIn') });
      }
      return;
    }
    // Taken off the road before the payment, so a second pick of the same id cannot be paid.
    this.items.delete(i);
    // The day's count and the gems belong in one transaction, or the cap would no longer match
    // what was paid.
    backEnd.store.transaction(() => {
      noteTaken(backEnd, accountId, brasiliaDay(now), 'trail', 1);
      earn(backEnd, accountId, 'gems', TRAIL.gems, `live:trail-${i}`);
    });
    this.room.broadcast({ t: 'lvpick', i, pid, n: TRAIL.gems });
  }

  /**
   * Guests are struck and announced too, but only an account can receive the tag.
   */
  private strike({ entry, accountId }: Member, { i, byName }: Item): void {
    this.items.delete(i);
    const isNew = accountId !== null && giveItem(this.room.backEnd, accountId, HAMMER.tag, 'live:hammer');
    this.room.broadcast({ t: 'lvpick', i, pid: entry.id });
    this.room.broadcast({ t: 'lvham', pid: entry.id, n: entry.name, by: byName, tag: isNew ? 1 : undefined });
  }
}
