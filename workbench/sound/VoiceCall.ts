// A voice chat without a game around it: two pages in one party, on the real service, who can be moved apart at will.
import { sleep } from '@/base/frames';
import { PartyClient } from '@/group/party/link/PartyClient';
import { createParty, joinParty, send } from '@/group/party/link/partyLink';
import { VoiceChat } from '@/group/voice/VoiceChat';
import type { VoiceStatus } from '@/group/voice/voiceHost';

/** Every connection of this page that has not been closed. */
const connections = new Set<RTCPeerConnection>();

class CountedConnection extends RTCPeerConnection {
  constructor(configuration?: RTCConfiguration) {
    super(configuration);
    connections.add(this);
  }

  override close(): void {
    connections.delete(this);
    super.close();
  }
}

const FRAME_MS = 16;
/** One way to the service and on. Without it, two changes would never cross. */
const LAG_MS = 150;
const WATCH_MS = 1200;

export class VoiceCall {
  readonly party = new PartyClient();
  readonly chat: VoiceChat;
  readonly told: VoiceStatus[] = [];
  /** Where the others are, in metres along the road. */
  distance = 0;
  /** At the one rate that the noise suppressor knows. */
  private readonly ctx = new AudioContext({ sampleRate: 48_000 });

  constructor(token: string) {
    globalThis.RTCPeerConnection = CountedConnection;
    const { party } = this;
    party.hello = { token, name: '', look: null };
    this.chat = new VoiceChat({
      settings: { voiceVolume: 0.8, voiceDenoise: 'forte' },
      send: (to, data) => setTimeout(send, LAG_MS, party, { t: 'rtc', to, data }),
      context: () => this.ctx,
      echo: () => null,
      fetchIce: async () => [],
      placeOf: () => ({ x: 0, z: this.distance }),
      volumeOf: () => 1,
      isBlocked: () => false,
      isElsewhere: () => false,
      onMicIssue() {},
      onStatus: (status) => this.told.push(status),
    });
    party.events.onRtc = (from, signal) => this.chat.receive(from, signal);
    setInterval(() => this.chat.update(), FRAME_MS);
  }

  /** Into that party, or into a new one. Answers its code. */
  async enter(code: string): Promise<string> {
    if (code) joinParty(this.party, code);
    else createParty(this.party);
    while (!this.party.inParty) await sleep(20);
    return this.party.code;
  }

  /** Also for whoever comes back. */
  join(talk: boolean): Promise<void> {
    return this.chat.join(this.party.state?.me ?? 0, { hear: true, talk, gate: false });
  }

  /** Changes every connection twice. At one time on two pages, they offer it to each other, and the offers cross. */
  async change(at: number): Promise<void> {
    for (const direction of ['sendonly', 'sendrecv'] as const) {
      await sleep(at - Date.now());
      for (const connection of connections) connection.getTransceivers()[0].direction = direction;
      at += 6 * LAG_MS;
    }
  }

  /** How many connections there are, how many of them stand, and whether each of the others is heard. */
  async watch() {
    const loudest = new Map<number, number>();
    const others = this.party.state?.members.filter(({ id }) => id !== this.party.state?.me) ?? [];
    for (const endsAt = performance.now() + WATCH_MS; performance.now() < endsAt; await sleep(FRAME_MS)) {
      for (const { id } of others) loudest.set(id, Math.max(loudest.get(id) ?? 0, this.chat.level(id)));
    }
    return {
      open: connections.size,
      connected: [...connections].filter(({ connectionState }) => connectionState === 'connected').length,
      hears: others.map(({ id }) => (loudest.get(id) ?? 0) > 0.01),
    };
  }
}
