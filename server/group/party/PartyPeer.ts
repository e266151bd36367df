// One socket on the party service: who is behind it, and the party that they are in.
import type { Identity } from '../../online/identity';
import { Allowance } from '../../sockets/Allowance';
import type { Link } from '../../sockets/service';
import { SignalAllowances } from '../voice/SignalAllowances';
import type { Party } from './Party';
import type { PartyServerFrame } from './partyFrames';

export class PartyPeer {
  /** Null until the client has said hello. */
  identity: Identity | null = null;
  party: Party | null = null;
  readonly signals = new Allowance({ perSecond: 4, burst: 20 });
  readonly voiceSignals = new SignalAllowances();

  constructor(readonly link: Link) {}

  send(frame: PartyServerFrame): void {
    this.link.send(JSON.stringify(frame));
  }
}
