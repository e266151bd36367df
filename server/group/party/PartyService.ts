// Parties: friends who find each other in the menu and go to a queue or a room together. It stands beside the relay,
// on sockets of its own, since a party outlives the races that it drives.
import { PARTY_CODE_LENGTH } from '@/group/party/partyCode';
import type { BackEnd } from '../../BackEnd';
import { commonReason, type Reason, worded } from '../../http/reasons';
import type { Limit } from '../../http/Tally';
import { accountOfToken, type Identity, identify } from '../../online/identity';
import { LEGIBLE } from '../../Random';
import { suspendedIds, isSuspended as suspendedNow } from '../../social/staff/silences';
import { type Conversation, type Duty, dutyOf, type Link, readFrame, SocketService } from '../../sockets/service';
import { MINUTE_MS, SECOND_MS } from '../../time/calendar';
import { Rounds } from '../../time/Rounds';
import { Party } from './Party';
import { PartyInbox } from './PartyInbox';
import { PartyPeer } from './PartyPeer';
import { type HeardInParty, PARTY_FRAMES } from './partyFrames';
import { partyReason } from './partyTexts';

/** How often those whom the staff has suspended meanwhile are shown out. */
const SUSPENSIONS_MS = 5 * SECOND_MS;
/**
 * Nobody finds a party by trying codes. An account is counted wherever it is, and guests by the address: after a restart
 * hundreds behind one may ask for parties that are gone.
 */
const WRONG_CODES: Limit = { max: 300, perMs: 10 * MINUTE_MS, ofAddress: true };

export class PartyService extends SocketService {
  readonly inbox: PartyInbox;
  private readonly parties = new Map<string, Party>();
  private readonly peers = new Set<PartyPeer>();
  private readonly rounds = new Rounds(SECOND_MS);
  private readonly suspensionRounds = new Rounds(SUSPENSIONS_MS);

  constructor(backEnd: BackEnd) {
    super(backEnd);
    this.inbox = new PartyInbox(backEnd);
  }

  serves({ pathname, searchParams }: URL): boolean {
    return pathname === '/' && searchParams.get('m') === 'party';
  }

  connect(link: Link): Conversation {
    const { clock } = this.backEnd;
    const peer = new PartyPeer(link);
    this.peers.add(peer);
    return {
      hear: async (text) => {
        const frame = readFrame(PARTY_FRAMES, text);
        if (!frame) return false;
        const now = clock.now();
        if (frame.t === 'rtc' || peer.signals.take(now)) this.hear(peer, frame, now);
        return true;
      },
      closed: () => {
        this.peers.delete(peer);
        peer.party?.lose(peer, clock.now());
      },
      accountId: () => peer.identity?.accountId,
    };
  }

  *due(now: number): Iterable<Duty> {
    if (!this.rounds.begin(now)) return;
    for (const party of this.parties.values()) {
      if (party.isOver) this.parties.delete(party.code);
      else yield dutyOf(party);
    }
    if (this.parties.size > 0) yield { of: this, links: [], work: (time) => this.followSuspensions(time) };
  }

  private followSuspensions(now: number): void {
    if (!this.suspensionRounds.begin(now)) return;
    for (const id of suspendedIds(this.backEnd)) this.showOut(id, 'party.suspended');
  }

  /** Of an account that is suspended, or gone. */
  showOut(accountId: number, why: 'party.suspended' | 'party.session'): void {
    for (const party of this.parties.values()) party.giveUp(accountId, partyReason(why))?.link.close();
  }

  reviewSessions(accountId: number): void {
    for (const peer of this.peers) {
      const { identity, party } = peer;
      if (identity?.accountId !== accountId || accountOfToken(this.backEnd, identity.hello.token)) continue;
      party?.giveUp(accountId, partyReason('party.session'));
      deny(peer, partyReason('party.session'));
      peer.link.close();
    }
  }

  /** By its code, and only while somebody is in it. */
  find(code: string): Party | undefined {
    const party = this.parties.get(code);
    return party?.isOver ? undefined : party;
  }

  /** Whether the two accounts are in the same party. */
  unites(accountId: number, otherId: number): boolean {
    return [...this.parties.values()].some((party) => party.has(accountId) && party.has(otherId));
  }

  /** Whether they know each other from a party: a convoy's card is for strangers. */
  acquaints(accountId: number, otherId: number): boolean {
    return [...this.parties.values()].some((party) => party.trusts(accountId) && party.trusts(otherId));
  }

  hushVoice(accountId: number): void {
    for (const party of this.parties.values()) party.hushVoice(accountId);
  }

  /** The staff has taken the account's name away, or given it back. */
  rename(accountId: number): void {
    for (const party of this.parties.values()) party.rename(accountId);
  }

  private hear(peer: PartyPeer, frame: HeardInParty, now: number): void {
    const { identity } = peer;
    if (frame.t === 'ping') peer.send({ t: 'pong' });
    else if (frame.t === 'hello') this.greet(peer, frame);
    else if (!identity) return;
    else if (frame.t === 'create') this.create(peer, identity);
    else if (frame.t === 'join') this.join(peer, identity, frame);
    else if (frame.t === 'leave') peer.party?.leave(peer);
    else if (frame.t === 'look') {
      peer.identity = identify(this.backEnd, { ...identity.hello, look: frame.look }, peer.link.address);
      peer.party?.dress(peer, peer.identity);
    } else peer.party?.hear(peer, frame, now);
  }

  private greet(peer: PartyPeer, hello: HeardInParty<'hello'>): void {
    const account = accountOfToken(this.backEnd, hello.token);
    const isSuspended = suspendedNow(this.backEnd, account?.id ?? null);
    if ((hello.token && !account) || isSuspended) {
      deny(peer, partyReason(isSuspended ? 'party.suspended' : 'party.session'));
      return;
    }
    peer.identity = identify(this.backEnd, hello, peer.link.address);
    peer.send({ t: 'hi', name: peer.identity.card.name });
  }

  private create(peer: PartyPeer, identity: Identity): void {
    if (identity.accountId === null) {
      refuse(peer, partyReason('party.signIn'));
      return;
    }
    let code = '';
    do code = this.backEnd.random.code(LEGIBLE, PARTY_CODE_LENGTH);
    while (this.parties.has(code));
    const party = new Party(this.backEnd, code);
    this.parties.set(code, party);
    this.enter(peer, identity, party);
  }

  private join(peer: PartyPeer, identity: Identity, { code = '', mk, cb }: HeardInParty<'join'>): void {
    if (cb) this.joinConvoy(peer, identity, cb);
    else this.joinByCode(peer, identity, code, mk);
  }

  private joinConvoy(peer: PartyPeer, identity: Identity, cardId: string): void {
    const party = this.find(this.backEnd.chat.calls.partyOf(cardId) ?? '');
    if (!party || party.shutsConvoy(identity, this.backEnd.clock.now()))
      refuse(peer, partyReason('party.convoyOver'), { gone: true });
    else if (party.isFull && !party.keepsPlaceFor(peer, identity)) {
      refuse(peer, partyReason('party.full'), { full: true });
    } else {
      party.noteConvoy(identity);
      this.enter(peer, identity, party);
    }
  }

  private joinByCode(peer: PartyPeer, identity: Identity, code: string, mk?: string): void {
    const { tally } = this.backEnd;
    const tries = `party codes ${identity.accountId ?? peer.link.address}`;
    const party = this.find(code);
    // Only a game that comes back by itself brings a key.
    const isElsewhere = mk && [...this.parties.values()].some((each) => each.isPlayedElsewhere(identity, mk));
    const turnAway = (why: Reason, how: { full?: boolean; gone?: boolean } = {}) => {
      // The game shows its old party until it is told that there is none.
      if (mk) peer.send({ t: 'party' });
      refuse(peer, why, { code, ...how });
    };
    // Whoever still has a place there is asked nothing that a newcomer is.
    if (isElsewhere) turnAway(partyReason('party.elsewhere'), { gone: true });
    else if (party?.keepsPlaceFor(peer, identity, mk)) this.enter(peer, identity, party, mk);
    else if (tally.isSpent(tries, WRONG_CODES)) turnAway(commonReason('http.tooMany'));
    else if (!party) {
      tally.add(tries, WRONG_CODES.perMs);
      turnAway(partyReason(mk ? 'party.gone' : 'party.noCode'), { gone: true });
    } else if (party.shuts(identity)) turnAway(partyReason('party.notWanted'), { gone: true });
    else if (party.isFull) turnAway(partyReason('party.full'), { full: true });
    else this.enter(peer, identity, party);
  }

  /** A socket is in one party at a time, and so is an account. */
  private enter(peer: PartyPeer, identity: Identity, chosen: Party, mk?: string): void {
    if (peer.party !== chosen) peer.party?.leave(peer);
    for (const party of this.parties.values()) if (party !== chosen) party.giveUp(identity.accountId);
    chosen.admit(peer, identity, mk);
    if (identity.accountId !== null) this.inbox.settle(identity.accountId, chosen.code);
  }
}

function deny(peer: PartyPeer, why: Reason): void {
  peer.send({ t: 'denied', ...worded({ text: why }) });
}

function refuse(peer: PartyPeer, why: Reason, fields: { code?: string; full?: boolean; gone?: boolean } = {}): void {
  peer.send({ t: 'perr', ...worded({ text: why }), ...fields });
}
