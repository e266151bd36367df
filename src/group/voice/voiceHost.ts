/** What a voice chat asks of the game or of the party that runs it, and what it tells them. */
import type { Settings } from '@/shell/settings/settings';
import type { MicIssue } from './mic/MicCheck';
import type { VoiceSignal } from './voiceSignals';

/** `denied` is news and no state: the microphone did not open. */
export type VoiceStatus = 'off' | 'listen' | 'on' | 'muted' | 'denied';

export interface VoiceHost {
  /** As they stand at the moment. */
  readonly settings: Readonly<Pick<Settings, 'voiceVolume' | 'voiceDenoise'>>;
  send(to: number | 'all', signal: VoiceSignal): void;
  /** The game's, once it has one. */
  context(): AudioContext | null;
  /** Where voices go to echo in a tunnel. */
  echo(): AudioNode | null;
  fetchIce(): Promise<RTCIceServer[] | null>;
  /** Where a player is, in metres across and along the road from this one; null where they cannot be heard. */
  placeOf(id: number): Readonly<{ x: number; z: number }> | null;
  /** 1 is as the player speaks. */
  volumeOf(id: number): number;
  isBlocked(id: number): boolean;
  /** Another voice chat of this page looks after that player. */
  isElsewhere(id: number): boolean;
  onMicIssue(issue: MicIssue): void;
  onStatus(status: VoiceStatus): void;
}

export interface JoinOptions {
  hear: boolean;
  talk: boolean;
  /** Sends only speech, and not the room behind it. On unless switched off. */
  gate?: boolean;
  /** However long the player takes to allow the microphone. */
  waitMic?: boolean;
}
