// The push-to-talk radio of one room. Accounts that have accepted the terms talk, a turn at a time; everybody hears it
// who has not switched it off.
import { TERMS_VERSION } from '@/account/terms/terms';
import { RADIO_TURN, type RadioFault } from '@/group/radio/radioRecords';
import type { Heard } from '../../online/frames/clientFrames';
import type { ServerFrame } from '../../online/frames/serverFrames';
import { accountOfToken } from '../../online/identity';
import { type OnlineText, saying } from '../../online/onlineTexts';
import type { Player } from '../../online/Player';
import type { Member, Room } from '../../online/rooms/Room';
import { strangersTo } from '../../social/blocks';
import { silencedUntil } from '../../social/staff/silences';
import { Allowance } from '../../sockets/Allowance';
import { SECOND_MS } from '../../time/calendar';

const TURN_MS = RADIO_TURN.turnSeconds * SECOND_MS;
/** A little more than the eight a second that a voice takes. What a stalled link held back may come at once. */
const SOUND_RATE = { perSecond: 10, burst: 30 } as const;

const REFUSALS: Readonly<Record<RadioFault, OnlineText>> = {
  guest: 'online.radio.signIn',
  terms: 'online.radio.terms',
  muted: 'online.radio.muted',
  long: 'online.radio.long',
};

interface Turn {
  endsAt: number;
  sounds: Allowance;
  /** Who has been told that it began. */
  heardBy: Set<Player>;
  /** With whom the talker had a block when it began. */
  strangers: ReadonlySet<number | null>;
}

export class RoomRadio {
  private readonly turns = new Map<Member, Turn>();

  constructor(private readonly room: Room) {}

  hear(member: Member, frame: Heard<'radio'>, now: number): void {
    if (frame.a === 'au') this.passOn(member, frame.d, now);
    else if (frame.a === 'off') this.end(member, frame.cut ? 1 : undefined);
    else if (!member.player.signals.take(now)) return;
    else if (frame.a === 'on') this.begin(member, now);
    else this.setEar(member, frame.on);
  }

  leave(member: Member): void {
    this.end(member);
    this.stopTelling(member.player);
  }

  private end(member: Member, cut?: 1): void {
    const turn = this.turns.get(member);
    if (!turn) return;
    this.turns.delete(member);
    for (const player of turn.heardBy) player.send({ t: 'radio', a: 'off', id: member.entry.id, cut });
  }

  private begin(member: Member, now: number): void {
    const why = this.faultOf(member);
    if (why) {
      this.refuse(member, why);
      return;
    }
    this.end(member);
    const strangers = strangersTo(this.room.backEnd, member.accountId ?? 0);
    const turn = { endsAt: now + TURN_MS, sounds: new Allowance(SOUND_RATE), heardBy: new Set<Player>(), strangers };
    this.turns.set(member, turn);
    this.tell(member, turn, { t: 'radio', a: 'on', id: member.entry.id });
    member.player.send({ t: 'radio', a: 'ok' });
  }

  /** Asked anew for each turn: the terms may have been accepted since, or the session ended. */
  private faultOf(member: Member): RadioFault | null {
    const { hello, entry } = member;
    const account = entry.guest ? null : accountOfToken(this.room.backEnd, hello.token);
    if (!account) return 'guest';
    if (account.terms !== TERMS_VERSION) return 'terms';
    return this.isSilenced(member) ? 'muted' : null;
  }

  private isSilenced({ accountId }: Member): boolean {
    return accountId !== null && silencedUntil(this.room.backEnd, accountId, 'radio') > 0;
  }

  private refuse({ player }: Member, why: RadioFault): void {
    player.send({ t: 'radio', a: 'deny', why, ...saying(REFUSALS[why]) });
  }

  private passOn(member: Member, d: string, now: number): void {
    const turn = this.turns.get(member);
    if (!turn) return;
    const why = now >= turn.endsAt ? 'long' : this.isSilenced(member) ? 'muted' : null;
    if (why) {
      this.end(member);
      this.refuse(member, why);
    } else if (turn.sounds.take(now)) {
      const { id } = member.entry;
      // Whoever has come since, or listens again, has missed the beginning.
      this.tell(member, turn, { t: 'radio', a: 'on', id, q: 1 });
      const text = JSON.stringify({ t: 'radio', a: 'au', id, d } satisfies ServerFrame);
      for (const player of turn.heardBy) player.link.send(text, 'passing');
    }
  }

  /** To all who listen, but those with whom there is a block. */
  private tell(talker: Member, { heardBy, strangers }: Turn, began: ServerFrame<'radio'>): void {
    for (const member of this.room.members.values()) {
      if (strangers.has(member.accountId)) continue;
      if (member === talker || member.hello.ear === 0 || heardBy.has(member.player)) continue;
      heardBy.add(member.player);
      member.player.send(began);
    }
  }

  /** The wish outlives the room: a private race asks nobody again. */
  private setEar({ hello, player }: Member, on: boolean): void {
    hello.ear = on ? 1 : 0;
    if (!on) this.stopTelling(player);
  }

  private stopTelling(player: Player): void {
    for (const { heardBy } of this.turns.values()) heardBy.delete(player);
  }
}
