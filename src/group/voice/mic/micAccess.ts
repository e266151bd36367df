/**
 * The one way to the player's microphone, for the voice chats and the radio. It knows why the last attempt failed, tells
 * the player how to mend that on this platform, and notices when they have.
 */
import type { Markup } from '@/base/dom/html';
import { inAppShell, isIosApp } from '@/shell/appShell';
import { deviceNavigator, isIosDevice, userAgent } from '@/shell/device';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { holdMicrophone } from '@/sound/audioSession';

registerTexts({
  'voz.denied': '<strong>Microfone bloqueado</strong> · {how}. Depois volte para o jogo{extra}',
  'voz.noDevice':
    '<strong>Sem microfone</strong> · nenhum microfone encontrado. Conecte um fone com microfone e toque de novo{extra}',
  'voz.busy':
    '<strong>Microfone ocupado</strong> · outro app está usando o microfone. Feche o outro app e toque de novo{extra}',
  'voz.insecure': '<strong>Microfone indisponível</strong> · abra o jogo pelo endereço seguro (https){extra}',
  'voz.other': '<strong>Microfone não abriu</strong> · toque de novo. Se continuar, {how}{extra}',
  'voz.unIosApp': 'abra os Ajustes do iPhone, toque em Corvena e ligue o Microfone',
  'voz.unAndroid': 'abra Configurações, Apps, Corvena, Permissões e permita o Microfone',
  'voz.unPc': 'no Windows, abra Configurações, Privacidade, Microfone e permita o acesso dos apps',
  'voz.unIosWeb': 'toque em aA na barra do endereço, Ajustes do Site, e permita o Microfone',
  'voz.unWeb': 'toque no cadeado ao lado do endereço e permita o Microfone',
});

type MicFailure = 'denied' | 'nodevice' | 'busy' | 'insecure' | 'other';

const FAILURES: Readonly<Record<string, MicFailure>> = {
  NotAllowedError: 'denied',
  PermissionDeniedError: 'denied',
  SecurityError: 'denied',
  NotFoundError: 'nodevice',
  DevicesNotFoundError: 'nodevice',
  OverconstrainedError: 'nodevice',
  NotReadableError: 'busy',
  TrackStartError: 'busy',
  AbortError: 'busy',
};
const FAILURE_TEXTS: Readonly<Record<MicFailure, TextKey>> = {
  denied: 'voz.denied',
  nodevice: 'voz.noDevice',
  busy: 'voz.busy',
  insecure: 'voz.insecure',
  other: 'voz.other',
};

/** After the player's return to the page, which needs a moment to wake up. */
const RETRY_AFTER_MS = 300;

const access = {
  /** Of the last attempt that failed; a later success does not change it. */
  failure: 'denied' as MicFailure,
  retry: null as (() => void) | null,
  isWatched: false,
};
/** What gives the audio session back when a stream is closed. */
const releases = new WeakMap<MediaStream, () => void>();

/** Null when the player refuses, or there is none. */
export async function openMic(): Promise<MediaStream | null> {
  const { mediaDevices } = deviceNavigator();
  if (!mediaDevices?.getUserMedia) {
    access.failure = globalThis.isSecureContext === false ? 'insecure' : 'other';
    return null;
  }
  const release = holdMicrophone();
  try {
    const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true };
    const stream = await mediaDevices.getUserMedia({ audio });
    releases.set(stream, release);
    for (const track of stream.getAudioTracks()) {
      track.addEventListener('ended', () => {
        if (!isLive(stream)) release();
      });
    }
    return stream;
  } catch (error) {
    release();
    access.failure = FAILURES[error instanceof Error ? error.name : ''] ?? 'other';
    return null;
  }
}

export function isLive(stream: MediaStream): boolean {
  return stream.getAudioTracks().some(({ readyState }) => readyState === 'live');
}

export function stopMicStream(stream: MediaStream | null): void {
  if (!stream) return;
  for (const track of stream.getTracks()) track.stop();
  releases.get(stream)?.();
  releases.delete(stream);
}

/** Calls back once, when the player may have let the microphone through meanwhile. Only the last caller waits. */
export function retryMicWhenAllowed(callback: () => void): void {
  if (access.failure !== 'denied' && access.failure !== 'busy') return;
  access.retry = callback;
  if (access.isWatched) return;
  access.isWatched = true;
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) retryNow();
  });
  void watchPermission();
}

async function watchPermission(): Promise<void> {
  try {
    const permission = await navigator.permissions.query({ name: 'microphone' });
    permission.addEventListener('change', () => {
      if (permission.state === 'granted') retryNow();
    });
  } catch {
    // Not every browser tells; there, coming back to the page is the sign.
  }
}

function retryNow(): void {
  const { retry } = access;
  access.retry = null;
  if (retry) setTimeout(retry, RETRY_AFTER_MS);
}

/** Why the microphone did not open, and what to do. `extra` ends the sentence. */
export function micErrorText(extra = ''): Markup {
  return trHtml(FAILURE_TEXTS[access.failure], { how: micHowTo(), extra });
}

/** Why the microphone does not work, as one plain sentence. */
export function micErrorPlain(): string {
  const text = tr(FAILURE_TEXTS[access.failure], { how: micHowTo(), extra: '' });
  return `${text.replace(/<[^>]*>/g, '').replace(' · ', ': ')}.`;
}

function micHowTo(): string {
  if (isIosApp()) return tr('voz.unIosApp');
  if (inAppShell()) return tr('voz.unAndroid');
  if (/CorvenaPC|Electron/.test(userAgent())) return tr('voz.unPc');
  return tr(isIosDevice() ? 'voz.unIosWeb' : 'voz.unWeb');
}
