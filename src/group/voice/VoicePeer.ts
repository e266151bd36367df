/**
 * The connection to one other player. Both sides may want to change it at the same moment; then the one with the higher
 * id gives way, so that there is always one connection and one description of it.
 */
import { PeerSound } from './PeerSound';
import type { VoiceSignal } from './voiceSignals';

const MOST_EARLY_CANDIDATES = 50;
const STUCK_AFTER_MS = 10_000;

type Description = Extract<VoiceSignal, { sdp: unknown }>['sdp'];

interface PeerHost {
  readonly ice: readonly RTCIceServer[];
  /** This side gives way when both want to change the connection. */
  readonly isPolite: boolean;
  sendDescription(description: Description): void;
  sendCandidate(candidate: RTCIceCandidateInit): void;
  /** The connection is there, or has changed what it can carry: set what is sent over it. */
  onReady(peer: VoicePeer): void;
  onEnd(peer: VoicePeer, hasFailed: boolean): void;
}

export class VoicePeer {
  /** Near enough to hear this player. */
  isNear = true;
  readonly sound = new PeerSound();
  private readonly pc: RTCPeerConnection;
  private readonly since = performance.now();
  private wasConnected = false;
  private line: RTCRtpTransceiver | null = null;
  /** The track that was handed over last: undefined when that is not known. */
  private sending: MediaStreamTrack | null | undefined;
  private hasSent = false;
  private isOffering = false;
  private readonly earlyCandidates: RTCIceCandidateInit[] = [];

  constructor(
    readonly id: number,
    private readonly host: PeerHost,
  ) {
    const iceServers = [...host.ice];
    // A relay is there so that players do not see each other's address.
    const isRelayed = iceServers.some(({ urls }) => [urls].flat().some((url) => /^turns?:/i.test(url)));
    this.pc = new RTCPeerConnection({ iceServers, iceTransportPolicy: isRelayed ? 'relay' : 'all' });
    this.pc.onicecandidate = ({ candidate }) => {
      if (candidate?.candidate) host.sendCandidate(candidate.toJSON());
    };
    this.pc.ontrack = ({ track }) => {
      this.sound.forget();
      this.sound.track = track;
    };
    this.pc.onnegotiationneeded = () => void this.offer();
    this.pc.onconnectionstatechange = () => this.onState();
  }

  get isBroken(): boolean {
    return ['failed', 'closed', 'disconnected'].includes(this.pc.connectionState) || this.isStuck;
  }

  /** The connection never came about. */
  get isStuck(): boolean {
    return !this.wasConnected && performance.now() - this.since > STUCK_AFTER_MS;
  }

  /** Only one side calls; the other finds the line in the offer. */
  call(): void {
    this.line = this.pc.addTransceiver('audio', { direction: 'inactive' });
    this.host.onReady(this);
  }

  close(): void {
    this.pc.onconnectionstatechange = this.pc.onnegotiationneeded = this.pc.ontrack = this.pc.onicecandidate = null;
    this.pc.close();
    this.sound.forget();
  }

  /** Once it has carried the player's voice it stays open for it, so that speaking again needs no new description. */
  aim(isTalking: boolean, isHearing: boolean): void {
    if (!this.line || this.isClosed) return;
    this.hasSent ||= isTalking;
    const sends = this.hasSent;
    const direction = isHearing ? (sends ? 'sendrecv' : 'recvonly') : sends ? 'sendonly' : 'inactive';
    if (this.line.direction !== direction) this.line.direction = direction;
  }

  send(track: MediaStreamTrack | null): void {
    if (!this.line || this.isClosed || track === this.sending) return;
    this.sending = track;
    this.line.sender.replaceTrack(track).catch(() => {
      this.sending = undefined;
    });
  }

  /** Forgets a track that was handed over but is not the one being sent. */
  checkSender(): void {
    if (this.sending && this.line && this.line.sender.track !== this.sending) this.sending = undefined;
  }

  /** The voice that comes over the line, for whoever begins to listen only now. */
  findTrack(): void {
    this.sound.track ??= this.line?.receiver.track ?? null;
  }

  /** Whether the offer is for another connection than this one: its sender has begun anew. */
  isOutdatedBy({ sdp }: Description): boolean {
    const known = this.pc.remoteDescription;
    return known !== null && fragmentOf(known.sdp) !== fragmentOf(sdp);
  }

  async takeOffer(description: Description): Promise<void> {
    const { pc } = this;
    const isCollision = this.isOffering || pc.signalingState !== 'stable';
    if (isCollision && !this.host.isPolite) return;
    if (pc.signalingState === 'have-local-offer') await pc.setLocalDescription({ type: 'rollback' });
    await pc.setRemoteDescription(description);
    this.line =
      pc.getTransceivers().find(({ mid, receiver }) => mid !== null && receiver.track.kind === 'audio') ?? null;
    this.host.onReady(this);
    await pc.setLocalDescription(await pc.createAnswer());
    this.tell();
    await this.addEarlyCandidates();
  }

  async takeAnswer(description: Description): Promise<void> {
    if (this.pc.signalingState !== 'have-local-offer') return;
    await this.pc.setRemoteDescription(description);
    await this.addEarlyCandidates();
  }

  async takeCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    if (this.pc.remoteDescription) await this.pc.addIceCandidate(candidate);
    else if (this.earlyCandidates.length < MOST_EARLY_CANDIDATES) this.earlyCandidates.push(candidate);
  }

  private get isClosed(): boolean {
    return this.pc.signalingState === 'closed';
  }

  private async offer(): Promise<void> {
    const { pc } = this;
    this.isOffering = true;
    try {
      const offer = await pc.createOffer();
      // The other side's offer may have come first.
      if (pc.signalingState !== 'stable') return;
      await pc.setLocalDescription(offer);
      this.tell();
    } catch {
      // Closed meanwhile, or overtaken by the other side's offer, after which this is asked for again.
    } finally {
      this.isOffering = false;
    }
  }

  private tell(): void {
    const { type, sdp } = this.pc.localDescription ?? {};
    if (sdp && (type === 'offer' || type === 'answer')) this.host.sendDescription({ type, sdp });
  }

  private async addEarlyCandidates(): Promise<void> {
    for (const candidate of this.earlyCandidates.splice(0)) {
      // One that is no use must not keep the others back.
      await this.pc.addIceCandidate(candidate).catch(() => undefined);
    }
  }

  private onState(): void {
    const { connectionState } = this.pc;
    if (connectionState === 'connected') this.wasConnected = true;
    else if (connectionState === 'failed' || connectionState === 'closed') {
      this.host.onEnd(this, connectionState === 'failed');
    }
  }
}

/** Names the connection for which a description was made. */
const fragmentOf = (sdp: string): string | undefined => /^a=ice-ufrag:(.*)$/m.exec(sdp)?.[1];
