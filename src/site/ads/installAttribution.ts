/**
 * The store apps tell an ad network which ads bring players, through the shell's plugin `CorvenaAttribution`. Each app
 * asks the player in its own way: the iPhone with the system's question, the app of Google Play with ours. The plugin is
 * told that answer, and has to hold events back while it is not a "yes".
 */
import { asRecord } from '@/base/fields';
import { readIdList, writeIdList } from '@/base/storage';
import { isPlayBuild, isStoreBuild } from '@/shell/appShell';
import { callPlugin, hasPlugin } from '@/shell/shellBridge';
import { registerTexts, tr } from '@/shell/text/texts';
import { openConsent } from './adsPixel';
import { adsConsent } from './pixel';

registerTexts({
  'ads.appConsent':
    'Usamos a medição do TikTok (ID do aparelho, uso do jogo e compras) só para saber quais anúncios trazem jogadores. O jogo funciona igual se você recusar. Ao aceitar, você concorda com a nossa ',
});

const PLUGIN = 'CorvenaAttribution';
const TOLD_KEY = 'corvena.ttOnce';
const STATUS = /^[a-z]{2,20}$/i;
const NOT_ASKED_YET = 'notDetermined';
/** In ms: the first from the page's start, when the opening is on screen. */
const ASK_AFTER = { opening: 1900, boot: 2500, race: 1200 } as const;

/** Of the app's own build. A build without them measures nothing. */
const IDENTIFIERS = {
  appId: import.meta.env?.VITE_ATTRIBUTION_APP_ID ?? '',
  tiktokAppId: import.meta.env?.VITE_ATTRIBUTION_TIKTOK_IDS ?? '',
  secret: import.meta.env?.VITE_ATTRIBUTION_SECRET ?? '',
} as const;
const SHAPES = {
  appId: /^[\w.-]{3,200}$/,
  tiktokAppId: /^\d{5,20}(,\d{5,20}){0,4}$/,
  secret: /^[\w.-]{8,200}$/,
} as const satisfies Record<keyof typeof IDENTIFIERS, RegExp>;

export interface AttributionEvent {
  name: string;
  /** An event that is told twice under one id counts once. */
  eventId: string;
  value?: number;
  currency?: string;
  contentId?: string;
  quantity?: number;
  /** No purchase of a tester. */
  production?: boolean;
}

const measuring = {
  begun: false,
  start: null as Promise<void> | null,
  /** Our own question has been shown. */
  offered: false,
  /** The phone's question has been put, or is about to be. */
  asked: false,
  status: '',
};

export function hasAttribution(): boolean {
  const isConfigured =
    SHAPES.appId.test(IDENTIFIERS.appId) &&
    SHAPES.tiktokAppId.test(IDENTIFIERS.tiktokAppId) &&
    SHAPES.secret.test(IDENTIFIERS.secret);
  return isConfigured && isStoreBuild() && hasPlugin(PLUGIN);
}

/** What the phone says of being tracked; empty until that is known. */
export function attStatus(): string {
  return measuring.status;
}

async function tell(operation: 'start' | 'requestTracking' | 'track', options: object = {}): Promise<void> {
  const reply = await callPlugin(PLUGIN, operation, options);
  const { att } = asRecord(reply.ok && reply.answer);
  if (typeof att === 'string' && STATUS.test(att)) measuring.status = att;
}

function startPlugin(): Promise<void> {
  measuring.start ??= tell('start', { ...IDENTIFIERS, ...(isPlayBuild() && { consent: adsConsent() ?? '' }) });
  return measuring.start;
}

/** During the opening of an app. */
export function startAttributionEarly(): void {
  if (!hasAttribution() || (isPlayBuild() && adsConsent())) return;
  begin(0, Math.max(0, ASK_AFTER.opening - performance.now()));
}

/** Once the game runs, unless it has begun during the opening. */
export function startAttributionLate(): void {
  if (!measuring.begun && hasAttribution()) begin(ASK_AFTER.boot, ASK_AFTER.boot);
}

function begin(startInMs: number, askInMs: number): void {
  measuring.begun = true;
  if (startInMs > 0) setTimeout(startPlugin, startInMs);
  else void startPlugin();
  setTimeout(async () => {
    const started = startPlugin();
    if (isPlayBuild()) return offerConsent();
    await started;
    requestTrackingWhenVisible();
  }, askInMs);
}

/** The question of the app of Google Play: once, while there is no answer. */
function offerConsent(): void {
  if (measuring.offered || adsConsent()) return;
  measuring.offered = true;
  openConsent((consent) => void tell('requestTracking', { consent }), tr('ads.appConsent'));
}

/** The iPhone shows its question only over a page that is on screen. */
function requestTrackingWhenVisible(): void {
  if (measuring.asked) return;
  if (document.hidden) {
    document.addEventListener('visibilitychange', requestTrackingWhenVisible, { once: true });
    return;
  }
  measuring.asked = true;
  void tell('requestTracking').then(() => {
    // It was not answered, so the next race may ask again.
    if (measuring.status === NOT_ASKED_YET) measuring.asked = false;
  });
}

/** After every race that counts. */
export function requestTrackingOnce(): void {
  if (!hasAttribution() || measuring.asked) return;
  if (isPlayBuild() && (adsConsent() || measuring.offered)) return;
  measuring.asked = true;
  setTimeout(() => (isPlayBuild() ? offerConsent() : void tell('requestTracking')), ASK_AFTER.race);
}

export function trackEvent(event: AttributionEvent): void {
  void tell('track', event);
}

/** Once for each install. */
export function trackOnce(name: 'first_race' | 'registration' | 'tutorial'): void {
  if (!hasAttribution()) return;
  const told = readIdList(TOLD_KEY);
  if (told.includes(name)) return;
  writeIdList(TOLD_KEY, [...told, name]);
  trackEvent({ name, eventId: `${name}_once` });
}
