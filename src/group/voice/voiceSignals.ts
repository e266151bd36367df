/** The door for what another player's game says about a voice connection. The relay or the party's socket brings it. */
import { asRecord, isRecord, oneOf, type RawRecord } from '@/base/fields';
import type { VoiceSignal } from '../../../server/group/voice/voiceSignals';

export type { VoiceSignal };

/** What a player has to say and wants to hear. */
export interface VoiceState {
  /** The version of the signals. The first had none: whoever sends them talks and listens. */
  v: number;
  /** The player talks. */
  tx: boolean;
  /** The player listens. */
  rx: boolean;
  /** New each time that the player joins. */
  n: string;
}

const LONGEST = { tag: 16, sdp: 24_000, candidate: 1000 } as const;

const textIn = (value: unknown, longest: number): string | undefined =>
  typeof value === 'string' && value.length <= longest ? value : undefined;

export function readVoiceSignal(value: unknown): VoiceSignal | null {
  const raw = asRecord(value);
  if (raw.hi) return { hi: true, ...stateFields(raw) };
  if (isRecord(raw.sdp)) {
    const type = oneOf(raw.sdp.type, ['offer', 'answer'], null);
    const sdp = textIn(raw.sdp.sdp, LONGEST.sdp);
    return type && sdp ? { sdp: { type, sdp }, ...stateFields(raw) } : null;
  }
  if (isRecord(raw.ice)) {
    const candidate = textIn(raw.ice.candidate, LONGEST.candidate);
    if (candidate === undefined) return null;
    const { sdpMid, sdpMLineIndex, usernameFragment } = raw.ice;
    return {
      ice: {
        candidate,
        sdpMid: textIn(sdpMid, LONGEST.candidate),
        sdpMLineIndex: typeof sdpMLineIndex === 'number' ? sdpMLineIndex : undefined,
        usernameFragment: textIn(usernameFragment, LONGEST.candidate),
      },
    };
  }
  return raw.bye ? { bye: true } : null;
}

function stateFields(raw: RawRecord) {
  return {
    v: typeof raw.v === 'number' ? raw.v : undefined,
    tx: raw.tx ? (1 as const) : (0 as const),
    rx: raw.rx ? (1 as const) : (0 as const),
    n: textIn(raw.n, LONGEST.tag),
  };
}

/** What a hello or a description says of its sender; null for the other signals. */
export function stateIn(signal: VoiceSignal): VoiceState | null {
  if (!('hi' in signal) && !('sdp' in signal)) return null;
  const { v = 0, tx, rx, n = '' } = signal;
  return v > 0 ? { v, tx: tx === 1, rx: rx === 1, n } : { v: 0, tx: true, rx: true, n: '' };
}
