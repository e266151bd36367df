/**
 * The player's party, as the party service last showed it, and the socket on which it does. `partyLink` keeps that
 * socket and hears it, and `partyBindings` decides what the game makes of it.
 */
import { PatientSocket } from '@/base/PatientSocket';
import type { CarLook } from '@/cars/look/carLook';
import type { PartyClientFrame, PartyGo, PartyMember } from '../../../../server/group/party/partyFrames';
import type { SquadMode } from '../../squad/squadModes';
import type { VoiceSignal } from '../../voice/voiceSignals';

export type { PartyClientFrame, PartyGo, PartyMember };

export interface PartyState {
  code: string;
  /** The ids of the leader and of this player. */
  leader: number;
  me: number;
  /** How many fit. */
  max: number;
  members: PartyMember[];
  /** What the leader has picked. */
  sel?: { mode: SquadMode };
  /** What has just changed, in words. */
  note?: string;
}

/** As whom the player says hello. A guest has no token. */
export interface PartyIdentity {
  token: string | null;
  name: string;
  /** As the service knows it. */
  look: CarLook | null;
}

/** What the party service tells the game. Each is one slot, which `partyBindings` fills. */
export interface PartyEvents {
  /** Null: in no party, or no longer. */
  onState(state: PartyState | null): void;
  onError(text: string): void;
  /** The party goes somewhere, and this player with it. */
  onGo(go: PartyGo): void;
  onGoFail(text: string): void;
  /** Another member has called the search off. */
  onCancel(name: string): void;
  onKicked(text: string): void;
  /** Another member's game sets up a voice connection. */
  onRtc(from: number, signal: VoiceSignal): void;
  /** The player has to accept the terms before talking. */
  onTerms(): void;
  /** The link is lost and is being restored, or is back. */
  onLink(lost: boolean): void;
}

export class PartyClient {
  readonly line = new PatientSocket<PartyClientFrame>();
  /** The party's key to this player's place. */
  mk = '';
  state: PartyState | null = null;
  hello: PartyIdentity = { token: null, name: '', look: null };
  /** What waits until the service has answered the hello. */
  pending: PartyClientFrame[] = [];
  /** The service has answered the hello on this socket. */
  ready = false;
  isLinkLost = false;

  /** Friends whom the player has just invited or asked, in lower case. Their buttons rest for a while. */
  readonly called = new Set<string>();

  /** Where the party is going, until this player is there. */
  partyGo: PartyGo | null = null;
  /** When the player set out, on the wall clock, and the code of the party that they went with. */
  setOutAt = 0;
  setOutWith = '';
  /** The key of the last order that this player has followed to its end, or called off. It may come again. */
  pastGo = '';

  readonly events: Partial<PartyEvents> = {};

  get wantOpen(): boolean {
    return this.line.isWanted;
  }

  get inParty(): boolean {
    return this.state !== null;
  }

  get isLeader(): boolean {
    return this.state !== null && this.state.leader === this.state.me;
  }

  get code(): string {
    return this.state?.code ?? '';
  }

  get me(): PartyMember | undefined {
    return this.member(this.state?.me ?? 0);
  }

  /** All but the player, connected or not. */
  get others(): PartyMember[] {
    return this.state?.members.filter(({ id }) => id !== this.state?.me) ?? [];
  }

  member(wanted: number): PartyMember | undefined {
    return this.state?.members.find(({ id }) => id === wanted);
  }

  /** The members whose games are connected. */
  get online(): PartyMember[] {
    return this.state?.members.filter(({ off }) => !off) ?? [];
  }
}
