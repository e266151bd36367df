/**
 * Players who talk with each other, each connected to each. The relay or the party's socket carries what sets the
 * connections up (`voiceSignals`); the voices go from player to player. A connection exists only where one side has
 * something that the other wants, and the side with the lower id makes it.
 */
import { HOUR_MS } from '@/base/durations';
import { sleep } from '@/base/frames';
import { watchVoiceFx } from './effects/voiceEffects';
import { FailureLimit } from './FailureLimit';
import { openMic, stopMicStream } from './mic/micAccess';
import { OwnVoice } from './mic/OwnVoice';
import { VoicePeer } from './VoicePeer';
import { beginStay, type VoiceStay } from './VoiceStay';
import type { JoinOptions, VoiceHost } from './voiceHost';
import { gainAt, isHeardFrom, isSentTo, panAt } from './voiceReach';
import { stateIn, type VoiceSignal, type VoiceState } from './voiceSignals';

/**
 * Holds at most one stay at a time, from join to stop, and all connections belong to it. Hellos
 * spread what each side sends and wants; receive notes this for each player, and needs decides
 * from it whether a connection is made, kept or dismissed. The frame's update then sets who is
 * sent to, who is played and how loud. Work that waits for the microphone or a timer keeps its
 * stay and compares it afterwards with the present one, because another join may have replaced it
 * meanwhile.
 */
const SIGNAL_VERSION = 2;
const MS = {
  micPatience: 1200,
  helloAgain: 11_000,
  retry: 1500,
  betweenSweeps: 500,
  iceLasts: 3 * HOUR_MS,
} as const;

export class VoiceChat {
  /** The player wants to hear nobody for now. */
  deaf = false;
  private stay: VoiceStay | null = null;
  private ice: RTCIceServer[] = [];
  /**
   * Minus infinity makes the first refresh fetch, whatever the clock says.
   */
  private iceAt = -Infinity;
  private sweptAt = 0;
  /**
   * Hanging up puts a new array here, while connecting pushes onto the present one. Loops that may
   * do either run over a copy.
   */
  private peers: VoicePeer[] = [];
  /** What each player has said of themselves. */
  private readonly states = new Map<number, VoiceState>();
  /**
   * Kept from one stay to the next, unlike the states and failures, which endStay clears.
   */
  private readonly silenced = new Set<number>();
  private readonly failures = new FailureLimit();
  private readonly own: OwnVoice;

  constructor(private readonly host: VoiceHost) {
    this.own = new OwnVoice(host.settings, {
      onChange: () => this.sendToAll(),
      onIssue: (issue) => host.onMicIssue(issue),
    });
    // An effect can change what goes out, so the outgoing track is handed to the peers anew.
    watchVoiceFx(() => this.sendToAll());
  }

  /**
   * False while join still waits for the microphone or the servers, although the stay exists by
   * then.
   */
  get live(): boolean {
    return this.stay?.isActive ?? false;
  }

  /**
   * True for a muted player too, whose microphone stays open.
   */
  get talking(): boolean {
    return this.live && this.own.stream !== null;
  }

  get hearing(): boolean {
    return this.live && this.stay?.isHearing === true;
  }

  get muted(): boolean {
    return this.own.muted;
  }

  /** Begins anew, as the player of that id. */
  async join(id: number, options: JoinOptions): Promise<void> {
    const { hear, talk, waitMic = false } = options;
    // Comes before the check below, so joining with neither hearing nor talking simply ends the
    // former stay.
    this.endStay();
    if (!hear && !talk) return;
    const stay = beginStay(id, options, this.host.context());
    this.stay = stay;
    const ready = this.refreshIce();
    // The microphone gets 1.2 s unless the caller wants to wait for it. If it opens later, takeMic
    // finds the stay active and tells the others itself.
    if (talk) await Promise.race([this.openMic(stay), ...(waitMic ? [] : [sleep(MS.micPatience)])]);
    await ready;
    if (this.stay !== stay) return;
    // A refused microphone has cleared wantsTalk, and without hearing nothing is left to stay for.
    if (!hear && !stay.wantsTalk) {
      this.endStay();
      return;
    }
    // Must come before the next two calls: hello is silent and report says off as long as the stay
    // is not active.
    stay.isActive = true;
    this.report();
    this.hello('all');
    // After 11 s, a connection begun with the first hello has passed the 10 s after which it
    // counts as stuck.
    setTimeout(() => this.helloAgain(stay), MS.helloAgain);
  }

  /** Answers whether the microphone is open now. */
  async setTalk(on: boolean): Promise<boolean> {
    const { stay } = this;
    if (!stay?.isActive) return false;
    // Set before the microphone is opened, because takeMic throws away a stream that is no longer
    // wanted.
    stay.wantsTalk = on;
    if (!on) this.fallSilent(stay);
    else if (this.own.stream) this.setMuted(false);
    else {
      this.own.mute(false);
      await this.openMic(stay);
    }
    return this.stay === stay && this.talking;
  }

  setHear(on: boolean): void {
    const { stay } = this;
    if (!stay?.isActive || on === stay.isHearing) return;
    stay.isHearing = on;
    // With neither ear nor microphone the stay ends. While a microphone is being opened, takeMic
    // decides that at its end.
    if (!on && !this.own.stream && !stay.opening) {
      this.stop();
      return;
    }
    for (const peer of [...this.peers]) {
      // A player who has said nothing yet counts as sending; only a clear no keeps the track from
      // being looked up.
      if (on && this.states.get(peer.id)?.tx !== false) peer.findTrack();
      else if (!on) peer.sound.park();
      this.reviewPeer(peer);
    }
    this.hello('all');
    this.report();
  }

  setMuted(on: boolean): void {
    this.own.mute(on);
    this.sendToAll();
    this.report();
  }

  stop(): void {
    // The goodbyes go first, since dismiss looks up each player's state and endStay clears them.
    if (this.live) for (const peer of [...this.peers]) this.dismiss(peer);
    this.endStay();
  }

  /** The others are told nothing: their games learn it from the next stay, or there was none yet. */
  private endStay(): void {
    const { stay } = this;
    if (!stay) return;
    for (const peer of [...this.peers]) this.hangUp(peer);
    this.stay = null;
    this.own.close();
    this.own.mute(false);
    this.states.clear();
    this.failures.clear();
    // A context that the stay does not own is left running.
    if (stay.ownsContext) void stay.ctx.close();
    this.host.onStatus('off');
  }

  /** Whoever is not among these has left. */
  keep(ids: readonly number[]): void {
    for (const { id } of this.peers.filter((peer) => !ids.includes(peer.id))) this.drop(id);
  }

  /** The player has left. */
  drop(id: number): void {
    this.hangUp(this.peerOf(id));
    this.states.delete(id);
    this.failures.forget(id);
  }

  /** Says once more who is here, when the way to the others was cut meanwhile. */
  rehello(): void {
    this.hello('all');
  }

  receive(from: number, signal: VoiceSignal): void {
    const { stay } = this;
    if (!stay?.isActive || from === stay.id) return;
    // Such a player's connection is closed without a word, and the state in the signal is not
    // noted.
    if (this.host.isElsewhere(from)) {
      this.hangUp(this.peerOf(from));
      return;
    }
    // Read before it is overwritten, as hearHello compares the old tag with the new one.
    const before = this.states.get(from);
    const state = stateIn(signal);
    if (state) this.states.set(from, state);
    if ('hi' in signal) this.hearHello(from, before);
    else if ('sdp' in signal) void this.hearDescription(from, signal.sdp).catch(ignore);
    else if ('ice' in signal) void this.peerOf(from)?.takeCandidate(signal.ice).catch(ignore);
    else this.hangUp(this.peerOf(from));
  }

  /** While `live`: in every frame on the road, and now and then in the menu. */
  update(): void {
    const { stay } = this;
    if (!stay?.isActive) return;
    const now = performance.now();
    if (this.own.isLost && !stay.opening) this.onMicLost(stay, now);
    this.own.listen(now);
    if (now - this.sweptAt >= MS.betweenSweeps) this.sweep(now);
    for (let n = 0; n < this.peers.length; n++) this.place(this.peers[n], stay);
  }

  /** Answers whether the player is silenced now. */
  toggleSilence(id: number): boolean {
    // Deleting answers false if the id was not there, and just then it is added.
    if (!this.silenced.delete(id)) this.silenced.add(id);
    return this.silenced.has(id);
  }

  isSilenced(id: number): boolean {
    return this.silenced.has(id) || this.host.isBlocked(id);
  }

  /** Whether the player's voice reaches this one, were it not for a silence or the distance. */
  hasVoice(id: number): boolean {
    return this.hearing && Boolean(this.peerOf(id)?.sound.track) && this.states.get(id)?.tx !== false;
  }

  voiceIds(): number[] {
    return this.peers.map(({ id }) => id).filter((id) => this.hasVoice(id));
  }

  /** How loud a player speaks right now, as far as they are heard. */
  level(id: number): number {
    return this.peerOf(id)?.sound.level() ?? 0;
  }

  speakingNow(): boolean {
    return this.live && this.own.isSpeaking;
  }

  private async refreshIce(): Promise<void> {
    if (performance.now() - this.iceAt <= MS.iceLasts) return;
    const servers = await this.host.fetchIce();
    // If no servers come, the old ones stay and so does their time, so the next join asks again.
    if (!servers?.length) return;
    this.ice = servers;
    this.iceAt = performance.now();
  }

  /** Once for all who ask meanwhile. */
  private openMic(stay: VoiceStay): Promise<void> {
    // Joining, switching talk on and replacing a lost microphone may overlap; they all get this
    // one promise until it settles.
    stay.opening ??= this.takeMic(stay).finally(() => {
      stay.opening = null;
    });
    return stay.opening;
  }

  private async takeMic(stay: VoiceStay): Promise<void> {
    const stream = await openMic();
    // The player may have left or switched talk off while the request was open. Nothing else holds
    // the stream then, so it is stopped here.
    if (this.stay !== stay || !stay.wantsTalk) {
      stopMicStream(stream);
      return;
    }
    if (stream) this.own.open(stream, stay.ctx, stay.isGated);
    else {
      stay.wantsTalk = false;
      this.host.onStatus('denied');
    }
    // Before the stay is active, join itself does the greeting and reporting.
    if (!stay.isActive) return;
    if (!stream && !stay.isHearing) {
      this.stop();
      return;
    }
    if (stream) {
      // Peers are set to the new direction first; the hello then reaches those to whom no
      // connection exists yet.
      for (const peer of [...this.peers]) this.reviewPeer(peer);
      this.hello('all');
    }
    this.report();
  }

  private fallSilent(stay: VoiceStay): void {
    this.own.close();
    if (!stay.isHearing) {
      this.stop();
      return;
    }
    for (const peer of [...this.peers]) this.reviewPeer(peer);
    this.hello('all');
    this.report();
  }

  /** A device that takes the microphone away again and again is left alone. */
  private onMicLost(stay: VoiceStay, now: number): void {
    this.own.close();
    this.sendToAll();
    // Three losses within a minute are each followed by a new try. With losses at 0, 10, 20 and 30
    // s the fourth is not.
    if (this.failures.allowsRetry('mic', now)) {
      void this.openMic(stay);
      return;
    }
    stay.wantsTalk = false;
    this.report();
  }

  private report(): void {
    const talks = this.muted ? 'muted' : 'on';
    this.host.onStatus(!this.live ? 'off' : this.own.stream ? talks : 'listen');
  }

  private get ownState() {
    const flag = (on = false) => (on ? (1 as const) : (0 as const));
    // The tag n names this stay. A different one in a later signal tells the others that this
    // player has begun anew.
    return { v: SIGNAL_VERSION, tx: flag(this.own.stream !== null), rx: flag(this.stay?.isHearing), n: this.stay?.tag };
  }

  private hello(to: number | 'all'): void {
    if (this.live) this.host.send(to, { hi: true, ...this.ownState });
  }

  private helloAgain(stay: VoiceStay): void {
    if (this.stay !== stay) return;
    for (const peer of this.peers.filter(({ isStuck }) => isStuck)) {
      // Dismissed before reconnecting, so the other side drops its half as well if its game knows
      // the word.
      this.dismiss(peer);
      this.reconnect(peer.id);
    }
    this.hello('all');
  }

  /** Of a player who has told nothing yet, all is expected. */
  private needs(id: number): boolean {
    const state = this.states.get(id);
    // Something must flow in at least one direction: they send and this side hears, or they hear
    // and this side has a microphone. Two mere listeners need no connection.
    return !state || (state.tx && this.stay?.isHearing === true) || (state.rx && this.own.stream !== null);
  }

  private peerOf(id: number): VoicePeer | undefined {
    return this.peers.find((peer) => peer.id === id);
  }

  private hearHello(from: number, before: VoiceState | undefined): void {
    // A changed tag means that the player's former stay is over, and the connection made for it is
    // of no more use.
    if (before && before.n !== this.states.get(from)?.n) this.hangUp(this.peerOf(from));
    const peer = this.peerOf(from);
    if (!this.needs(from)) this.dismiss(peer);
    else if (!peer || peer.isBroken) this.reconnect(from);
  }

  private reconnect(id: number): void {
    this.hangUp(this.peerOf(id));
    if (!this.stay || !this.needs(id) || this.host.isElsewhere(id)) return;
    // Between 3 and 7 it is 3 who calls. Player 7 sends a hello instead, and 3 calls on hearing it
    // if it has no working connection.
    if (this.stay.id < id) this.connect(id).call();
    else this.hello(id);
  }

  private async hearDescription(from: number, description: { type: 'offer' | 'answer'; sdp: string }): Promise<void> {
    const known = this.peerOf(from);
    if (description.type === 'answer') {
      await known?.takeAnswer(description);
      return;
    }
    // An offer either belongs to the connection that exists, and changes it, or replaces it.
    const isNew = !known || known.isOutdatedBy(description);
    if (isNew) this.hangUp(known);
    // The offer is not taken, but the hello tells its sender what this side has and wants.
    if (isNew && !this.needs(from)) this.hello(from);
    else await (isNew ? this.connect(from) : known).takeOffer(description);
  }

  private connect(id: number): VoicePeer {
    const { host, stay } = this;
    const peer: VoicePeer = new VoicePeer(id, {
      ice: this.ice,
      isPolite: (stay?.id ?? 0) > id || this.states.get(id)?.v === 0,
      sendDescription: (sdp) => host.send(id, { sdp, ...this.ownState }),
      // The empty candidate is a default that the spread overwrites, so the field is there in any
      // case.
      sendCandidate: (ice) => host.send(id, { ice: { candidate: '', ...ice } }),
      onReady: (ready) => this.aim(ready),
      onEnd: (ended, hasFailed) => {
        // Hung up first, because the later retry goes ahead only if no peer for that id exists.
        this.hangUp(ended);
        if (hasFailed) this.retryLater(id);
      },
    });
    // In the list before it calls or takes an offer, so that hanging up can find it from the
    // start.
    this.peers.push(peer);
    return peer;
  }

  private retryLater(id: number): void {
    const { stay } = this;
    if (!stay || !this.failures.allowsRetry(id, performance.now())) return;
    setTimeout(() => {
      // Everything is checked again after the 1.5 s: the stay may be another, or the player
      // connected, gone elsewhere or no longer needed.
      if (this.stay === stay && !this.peerOf(id) && !this.host.isElsewhere(id) && this.needs(id)) this.hello(id);
    }, MS.retry);
  }

  private hangUp(peer: VoicePeer | undefined): void {
    // A peer already taken out is passed over, so hanging up twice does no harm.
    if (!peer || !this.peers.includes(peer)) return;
    this.peers = this.peers.filter((other) => other !== peer);
    peer.close();
  }

  /** Hangs up, and says so to the player, whose game may be too old to know the word. */
  private dismiss(peer: VoicePeer | undefined): void {
    if (!peer) return;
    this.hangUp(peer);
    if (this.states.get(peer.id)?.v) this.host.send(peer.id, { bye: true });
  }

  private reviewPeer(peer: VoicePeer): void {
    if (this.needs(peer.id)) this.aim(peer);
    else this.dismiss(peer);
  }

  private aim(peer: VoicePeer): void {
    peer.aim(this.own.stream !== null, this.stay?.isHearing === true);
    this.sendTo(peer);
  }

  private sendTo(peer: VoicePeer): void {
    // A distant peer gets null in place of a track: the connection stays, and the voice can return
    // without setting it up again.
    peer.send(peer.isNear ? this.own.outgoing() : null);
  }

  private sendToAll(): void {
    for (const peer of this.peers) this.sendTo(peer);
  }

  private sweep(now: number): void {
    this.sweptAt = now;
    // Dismissing replaces the array, so this loop goes on over the one it began with and skips
    // nobody.
    for (const peer of this.peers) {
      if (this.host.isElsewhere(peer.id)) this.dismiss(peer);
      else {
        // Has to precede sendTo: send ignores a track it believes is already going out, and this
        // check clears that belief if it is wrong.
        peer.checkSender();
        this.sendTo(peer);
      }
    }
  }

  private place(peer: VoicePeer, { ctx, isHearing }: VoiceStay): void {
    const { id, sound } = peer;
    const at = this.host.placeOf(id);
    const distance = at ? Math.hypot(at.x, at.z) : Infinity;
    // The present answer goes in as well, here and for isHeardFrom below, so the limit can depend
    // on which side of it the player was.
    const isNear = isSentTo(distance, peer.isNear);
    if (isNear !== peer.isNear) {
      peer.isNear = isNear;
      this.sendTo(peer);
    }
    // What is sent has been settled above, since that does not depend on receiving anything.
    if (!sound.track) return;
    const isWanted = isHearing && !this.deaf && !this.isSilenced(id) && this.states.get(id)?.tx !== false;
    const isHeard = isWanted && isHeardFrom(distance, sound.isPlaying);
    // Parking keeps the track, so the voice can be played again as soon as it is wanted.
    if (!isHeard) sound.park();
    else if (!sound.isPlaying) sound.play(ctx, this.host.echo());
    // The three factors multiply: 0.5 for the distance, 0.8 for the setting and 1 for the player
    // give 0.4.
    if (isHeard && at)
      sound.place(gainAt(distance) * this.host.settings.voiceVolume * this.host.volumeOf(id), panAt(at.x));
  }
}

/** What the platform refuses in the middle of a change is left to the next hello. */
function ignore(): void {}
