// The rooms of the meet that is on, and who may come in.
import { fnv1a } from '@/base/hashes';
import { MEET_PLACES } from '@/group/meet/meetRecords';
import { TRIAL_RULES } from '@/group/meet/meetTrials';
import { qnRouteSpec } from '@/road/route/meetRoads';
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { type Reason, worded } from '../../http/reasons';
import type { Heard } from '../../online/frames/clientFrames';
import type { Entrant, Player } from '../../online/Player';
import { type Duty, dutyOf } from '../../sockets/service';
import { isBarred, MeetRoom, type Night } from './MeetRoom';
import { type Meet, runningMeet } from './meetCalendar';
import { ROOMS } from './meetRules';
import { meetReason } from './meetTexts';
import { NightBoards } from './NightBoards';

const SEEDS = 2 ** 31 - 2;

/** The evening's seed: the same for everybody, also after a restart, on a road that runs straight past the finish. */
function seedOf({ day, local }: Meet): number {
  const [trial] = MEET_PLACES[local];
  const drawn = 1 + (fnv1a(`corvena-quinta-${day}`) % SEEDS);
  return qnRouteSpec(trial, drawn, TRIAL_RULES[trial].goal).seed;
}

export class MeetRooms {
  private readonly rooms = new Map<number, MeetRoom>();
  private night: Night | null = null;

  constructor(private readonly backEnd: BackEnd) {}

  enter(entrant: Entrant, number: number, dev: string, now: number): void {
    const { accountId, player } = entrant;
    const room = this.roomOf(number, now);
    const fault = this.faultOf(entrant, dev, room);
    if (fault || !room || accountId === null) {
      // A full room sends the game on to the next one.
      const cheia = room?.isFull === true;
      const next = cheia && number < ROOMS ? number + 1 : undefined;
      player.send({ t: 'qn', now, ev: 'erro', ...worded({ text: fault ?? meetReason('meet.shut') }), cheia, next });
      return;
    }
    for (const other of this.rooms.values()) if (other !== room) other.release(accountId);
    room.admit(entrant, accountById(this.backEnd, accountId), dev);
  }

  hear(player: Player, frame: Heard<'qn'>, now: number): void {
    if (player.hall instanceof MeetRoom) player.hall.hear(player, frame, now);
  }

  *due(): Iterable<Duty> {
    for (const [number, room] of this.rooms) {
      if (room.isDeserted) this.rooms.delete(number);
      else yield dutyOf(room);
    }
  }

  private faultOf(entrant: Entrant, dev: string, room?: MeetRoom): Reason | null {
    const { accountId } = entrant;
    if (accountId === null) return meetReason('meet.signIn');
    if (isBarred(entrant)) return meetReason('meet.noHyper');
    if (!room) return meetReason('meet.shut');
    if (room.isFull && !room.has(accountId)) return meetReason('meet.full');
    const mayShare = this.backEnd.settings.sameDeviceDuels;
    const isTwice = !mayShare && [...this.rooms.values()].some((each) => each.hasDevice(dev, accountId));
    return isTwice ? meetReason('meet.device') : null;
  }

  /** After the end only the rooms that are still there, for whoever comes back. */
  private roomOf(number: number, now: number): MeetRoom | undefined {
    const known = this.rooms.get(number);
    const meet = runningMeet(now);
    if (known || !meet || !(number >= 1 && number <= ROOMS)) return known;
    if (this.night?.meet.day !== meet.day) {
      this.night = { meet, seed: seedOf(meet), boards: new NightBoards(this.backEnd, meet) };
    }
    const room = new MeetRoom(this.backEnd, this.night, number);
    this.rooms.set(number, room);
    return room;
  }
}
