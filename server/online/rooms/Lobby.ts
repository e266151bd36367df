// A private room for races: its players wait here, and whoever has been here longest starts each race.
import { roomCode } from '@/online/roomCode';
import { PRIVATE_RACE } from '@/online/roomRules';
import type { BackEnd } from '../../BackEnd';
import type { Link } from '../../sockets/service';
import type { RaceMode } from '../frames/clientFrames';
import { distinctName, roadFor } from '../identity';
import { saying } from '../onlineTexts';
import type { Departure, Entrant, Player } from '../Player';
import { HeldSeats } from './HeldSeats';
import type { Privacy } from './privacy';

const PLACES = 8;

export class Lobby {
  /** In the order in which they came. The first one is the host. */
  private members: (Entrant & { name: string; turn: number })[] = [];
  private lastTurn = 0;
  private readonly held: HeldSeats;
  /** Who was in a race when the lobby was last shown. */
  private shownBusy = '';

  constructor(
    private readonly backEnd: BackEnd,
    readonly number: number,
    readonly mode: RaceMode,
    readonly privacy: Privacy,
    now: number,
  ) {
    this.held = new HeldSeats(now);
  }

  get placesLeft(): number {
    return PLACES - this.members.length - this.held.count;
  }

  get links(): Link[] {
    return this.members.map(({ player }) => player.link);
  }

  isOver(now: number): boolean {
    return this.members.length === 0 && this.held.hasWaited('private', now);
  }

  /** Answers whether there was a place. */
  admit(entrant: Entrant): boolean {
    const ownTurn = this.held.claim(entrant.key);
    if (ownTurn === null && this.placesLeft <= 0) return false;
    const name = distinctName(this.backEnd, entrant.card, this.members);
    const turn = ownTurn ?? ++this.lastTurn;
    this.members = [...this.members, { ...entrant, name, turn }].sort((a, b) => a.turn - b.turn);
    entrant.player.lobby = this;
    this.showToAll();
    return true;
  }

  leave(player: Player, now: number, how: Departure): void {
    const member = this.members.find((each) => each.player === player);
    if (!member) return;
    this.members = this.members.filter((each) => each !== member);
    player.lobby = null;
    this.held.noteLeft(member.key, now, how, member.turn);
    this.showToAll();
  }

  /** To the others the player is somebody else now, or drives another car. */
  rename(player: Player): void {
    const member = this.members.find((each) => each.player === player);
    if (!member) return;
    const others = this.members.filter((each) => each !== member);
    Object.assign(member, player.request);
    member.name = distinctName(this.backEnd, member.card, others);
    this.showToAll();
  }

  start(player: Player, now: number): void {
    const host = this.members[0].player;
    // While the host is still in the last race, anybody who waits may start the next.
    if (player.room || (player !== host && !host.room)) return;
    const entrants = this.members.filter((member) => !member.player.room);
    if (entrants.length < PRIVATE_RACE.leastDrivers) {
      player.send({ t: 'notice', ...saying('online.needTwo') });
      return;
    }
    const prace = { room: this.number, name: this.privacy.shown.name, code: roomCode(this.number) };
    const { mode, privacy } = this;
    this.backEnd.relay.startRace({ mode, entrants, prace, privacy }, now);
  }

  tick(now: number): void {
    this.held.expire(now);
    if (this.busy !== this.shownBusy) this.showToAll();
  }

  showTo(viewer: Player): void {
    const { number: room, mode, members } = this;
    const host = members[0].player.id;
    const players = members.map(({ player: { id, room }, name }) => ({ id, name, host: id === host, busy: !!room }));
    const { fx } = roadFor(
      this.backEnd,
      members.map(({ hello }) => hello),
    );
    const about = { ...this.privacy.shown, room, code: roomCode(room), mode, max: PLACES, fx };
    viewer.send({ t: 'proom', ...about, host, me: viewer.id, players });
  }

  private get busy(): string {
    return this.members.map(({ player }) => !!player.room).join();
  }

  private showToAll(): void {
    this.shownBusy = this.busy;
    for (const { player } of this.members) this.showTo(player);
  }
}
