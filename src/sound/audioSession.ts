/**
 * How the game's sound gets along with other apps' on a phone: mixed with it or in its place, with the microphone open
 * or not. The iPhone app is told the same through its plugin, and can say whether another app is playing.
 */
import { asRecord } from '@/base/fields';
import { readRecord, readText } from '@/base/storage';
import { inAppShell, isIosApp } from '@/shell/appShell';
import { deviceNavigator } from '@/shell/device';
import { SETTINGS_KEY } from '@/shell/settings/settings';
import { parseSettings } from '@/shell/settings/settingsFields';
import { callPlugin, hasShellBridge } from '@/shell/shellBridge';

const PLUGIN = 'CorvenaAudio';
const MIX_TYPE_KEY = 'corvena.mixType';
const RESEND_MS = 1000;
const OTHER_AUDIO = { pollMs: 2000, missesUntilOff: 3 } as const;
const SILENT_WAV = { rate: 8000, samples: 4000, headerBytes: 44, silence: 128 } as const;

const session = {
  wish: false,
  microphoneHolds: 0,
  shellKnowsOfRecording: false,
  sent: null as boolean | null,
  sentAt: 0,
};

function pageSession(): { type: string } | undefined {
  return (deviceNavigator() as { audioSession?: { type: string } }).audioSession;
}

export function hasAudioSession(): boolean {
  return pageSession() !== undefined;
}

export function sessionType(): string {
  return pageSession()?.type ?? 'ausente';
}

export function isIosAudioShell(): boolean {
  return inAppShell() && isIosApp() && hasShellBridge();
}

/** The iPhone app always mixes. */
export function mixOrShell(mix: boolean): boolean {
  return mix || isIosAudioShell();
}

/** Applies the stored wish at the very start, before any sound could take another app's music away. */
export function startAudioSession(): void {
  const { mixMusic, myMusic } = parseSettings(readRecord(SETTINGS_KEY));
  applyAudioSession(mixMusic || myMusic);
}

/** `force` tells the shell even what it has just been told. */
export function applyAudioSession(mix: boolean, force = false): void {
  session.wish = mixOrShell(mix);
  const recording = session.microphoneHolds > 0;
  setSessionType(recording ? 'play-and-record' : typeForWish());
  if (!isIosAudioShell()) return;
  if (!recording) sendMix({ on: session.wish }, force || session.shellKnowsOfRecording);
  else if (!session.shellKnowsOfRecording) sendMix({ on: false, rec: true, mixRec: true }, true);
  session.shellKnowsOfRecording = recording;
}

function typeForWish(): string {
  if (!session.wish) return 'playback';
  return isIosAudioShell() && readText(MIX_TYPE_KEY) === 'playback' ? 'playback' : 'ambient';
}

function setSessionType(type: string): void {
  const page = pageSession();
  try {
    if (page && page.type !== type) page.type = type;
  } catch {
    // The session stays as it is.
  }
}

function sendMix(message: { on: boolean; rec?: boolean; mixRec?: boolean }, force: boolean): void {
  const now = Date.now();
  if (!force && message.on === session.sent && now - session.sentAt < RESEND_MS) return;
  session.sent = message.on;
  session.sentAt = now;
  void callPlugin(PLUGIN, 'setMix', message);
}

/** Taken before a microphone is opened. Answers the release, which counts once. */
export function holdMicrophone(): () => void {
  if (++session.microphoneHolds === 1) applyAudioSession(session.wish);
  let released = false;
  return () => {
    if (released) return;
    released = true;
    if (--session.microphoneHolds === 0) applyAudioSession(session.wish);
  };
}

/** Whether another app plays now, and did when the game was opened. Null wherever that cannot be known. */
export async function queryOtherAudio(): Promise<{ other: boolean; atLaunch: boolean } | null> {
  if (!isIosAudioShell()) return null;
  const reply = await callPlugin(PLUGIN, 'otherAudio', {});
  const { other, atLaunch } = asRecord(reply.ok ? reply.answer : null);
  return typeof other === 'boolean' ? { other, atLaunch: atLaunch === true } : null;
}

/** Believes at once that another app plays, but takes the gap between two of its songs for no end. */
class OtherAudioHysteresis {
  on = false;
  private misses = 0;

  /** Answers whether `on` has changed. */
  update(other: boolean): boolean {
    const before = this.on;
    this.misses = other ? 0 : this.misses + 1;
    this.on = other || (before && this.misses < OTHER_AUDIO.missesUntilOff);
    return this.on !== before;
  }
}

/** Reports whenever another app starts or stops playing. Answers the function that ends the watch. */
export function watchOtherAudio(onChange: (playing: boolean) => void): () => void {
  const state = new OtherAudioHysteresis();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stopped = !isIosAudioShell();
  const poll = async (): Promise<void> => {
    if (!document.hidden) {
      const answer = await queryOtherAudio();
      if (stopped || !answer) return;
      if (state.update(answer.other)) onChange(state.on);
    }
    if (!stopped) timer = setTimeout(poll, OTHER_AUDIO.pollMs);
  };
  if (!stopped) void poll();
  return () => {
    stopped = true;
    clearTimeout(timer);
  };
}

/** Half a second of 8-bit silence, as an address. */
export function silentWavUrl(): string {
  const { rate, samples, headerBytes, silence } = SILENT_WAV;
  const word = (value: number) => String.fromCharCode(value & 0xff, (value >> 8) & 0xff);
  const long = (value: number) => word(value) + word(value >>> 16);
  const [pcm, channels, bytesPerFrame, bits] = [1, 1, 1, 8];
  const format = word(pcm) + word(channels) + long(rate) + long(rate) + word(bytesPerFrame) + word(bits);
  const header = `RIFF${long(headerBytes - 8 + samples)}WAVEfmt ${long(format.length)}${format}data${long(samples)}`;
  return `data:audio/wav;base64,${btoa(header + String.fromCharCode(silence).repeat(samples))}`;
}
