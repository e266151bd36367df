// The rooms of all tournaments that somebody is in or whose hour has come.
import type { BackEnd } from '../../BackEnd';
import { worded } from '../../http/reasons';
import type { Entrant, Player } from '../../online/Player';
import { type Duty, dutyOf } from '../../sockets/service';
import { SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { TournamentRoom } from './TournamentRoom';
import { findTournament, tournamentsDue } from './tournaments';
import { tournamentReason } from './tournamentTexts';

export class TournamentRooms {
  private readonly rooms = new Map<number, TournamentRoom>();
  private readonly looks = new Rounds(SECOND_MS);

  constructor(private readonly backEnd: BackEnd) {}

  enter(entrant: Entrant, id: number, now: number): void {
    const room = this.roomOf(id, now);
    const fault = room ? room.admit(entrant, now) : tournamentReason('tournament.gone');
    if (fault) entrant.player.send({ t: 'tn', now, ev: 'erro', ...worded({ text: fault }) });
  }

  startEarly(player: Player, now: number): void {
    if (player.hall instanceof TournamentRoom) player.hall.startEarly(player, now);
  }

  cancel(id: number): void {
    this.rooms.get(id)?.close('cancelado', tournamentReason('tournament.canceled'));
  }

  *due(): Iterable<Duty> {
    yield { of: this, links: [], work: (now) => this.lookForDue(now) };
    for (const [id, room] of this.rooms) {
      if (room.isDeserted) this.rooms.delete(id);
      else yield dutyOf(room);
    }
  }

  private lookForDue(now: number): void {
    if (this.looks.begin(now)) for (const id of tournamentsDue(this.backEnd, now)) this.roomOf(id, now);
  }

  private roomOf(id: number, now: number): TournamentRoom | undefined {
    const known = this.rooms.get(id);
    const tournament = known ? undefined : findTournament(this.backEnd, id);
    if (!tournament) return known;
    const room = new TournamentRoom(this.backEnd, tournament, now);
    this.rooms.set(id, room);
    return room;
  }
}
