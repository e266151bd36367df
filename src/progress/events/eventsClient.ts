/**
 * Asks the server about the limited events, as often as it takes for a page that stays open to see one begin and end;
 * and does what a player can do in one. What was learned is held by `shell/launch/currentEvent.ts`.
 */
import type { AccountClient } from '@/account/AccountClient';
import { deviceId, storedDeviceId } from '@/account/client/deviceId';
import { request } from '@/account/client/session';
import { setServerClock } from '@/base/serverClock';
import { readText, removeKey, writeText } from '@/base/storage';
import {
  applyEventProgress,
  eventNow,
  eventState,
  forgetEventProgress,
  forgetEvents,
  takeEventsAnswer,
  tellEventsChange,
} from '@/shell/launch/currentEvent';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'evento.needLoginClaim': 'Entre na sua conta para resgatar.',
  'evento.needLoginBuy': 'Entre na sua conta para comprar.',
});

const PREVIEW = { key: 'corvena.evpv', parameter: 'evpreview', shape: /^[0-9a-f]{24}$/ } as const;
const EVERY_MS = { look: 15_000, fetch: 300_000, fetchAfterFault: 30_000, fetchOnReturn: 30_000 } as const;
const NO_EVENTS = 404;

export class EventsClient {
  /** When the last fetch began, by the device's clock. */
  askedAt = 0;
  fetching: Promise<void> | null = null;
  /** The last fetch found no server. */
  failed = false;
  /** Whose progress is held. */
  token: string | null;
  /** The starts and ends that this page has followed already. */
  readonly firedEventKeys = new Set<string>();

  constructor(readonly account: AccountClient) {
    this.token = account.token;
  }
}

export function startEventsClient(client: EventsClient): void {
  capturePreview();
  void refreshEvents(client);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden && sinceAsked(client) > EVERY_MS.fetchOnReturn) void refreshEvents(client);
  });
  setInterval(() => look(client), EVERY_MS.look);
}

/** A link of the team's shows this device an event before it is public; one without a sound key ends that. */
function capturePreview(): void {
  const page = new URL(location.href);
  const key = page.searchParams.get(PREVIEW.parameter);
  if (key === null) return;
  // The preview is bound to the first device that asks for it, so this one needs an id.
  if (PREVIEW.shape.test(key) && deviceId()) writeText(PREVIEW.key, key);
  else removeKey(PREVIEW.key);
  forgetEvents();
  page.searchParams.delete(PREVIEW.parameter);
  history.replaceState(history.state, '', page);
}

export function eventPreviewId(): string {
  const key = readText(PREVIEW.key) ?? '';
  return PREVIEW.shape.test(key) ? key : '';
}

/** A clock that was set back counts as time gone by. */
function sinceAsked({ askedAt }: EventsClient): number {
  return Math.abs(Date.now() - askedAt);
}

function look(client: EventsClient): void {
  const state = eventState();
  const restMs = client.failed ? EVERY_MS.fetchAfterFault : (state?.ttl ?? EVERY_MS.fetch);
  if (!document.hidden && sinceAsked(client) >= restMs) void refreshEvents(client);
  if (!state) return;
  const { next, event, preview } = state;
  const now = eventNow();
  if (next && now >= next.start && isFirst(client, `start:${next.id}`)) void refreshEvents(client);
  if (event && !preview && now >= event.end && isFirst(client, event.id)) {
    tellEventsChange();
    void refreshEvents(client);
  }
}

function isFirst({ firedEventKeys }: EventsClient, key: string): boolean {
  if (firedEventKeys.has(key)) return false;
  firedEventKeys.add(key);
  return true;
}

/** Whoever asks while an answer is on its way waits for that one. */
export function refreshEvents(client: EventsClient): Promise<void> {
  client.fetching ??= fetchEvents(client).finally(() => {
    client.fetching = null;
  });
  return client.fetching;
}

async function fetchEvents(client: EventsClient): Promise<void> {
  const { account } = client;
  const { token } = account;
  client.askedAt = Date.now();
  const reply = await request(account, 'POST /api/events', {
    pv: eventPreviewId() || undefined,
    d: storedDeviceId() || undefined,
  });
  client.failed = !reply.ok && reply.net === true;
  // Somebody else has signed in meanwhile, and this is not their progress.
  if (token !== account.token) await fetchEvents(client);
  else if (reply.ok) {
    takeEventsAnswer(reply);
    // The lobby's offers go by that clock, and the shop may not have been asked yet.
    setServerClock(reply.serverNow);
  } else if (reply.status === NO_EVENTS) takeEventsAnswer({});
}

/** After every change of the account. */
export function followEventsAccount(client: EventsClient): void {
  const { token } = client.account;
  if (token === client.token) return;
  client.token = token;
  forgetEventProgress();
  void refreshEvents(client);
}

export async function claimEventMission(account: AccountClient, event: string, mission: string) {
  const { token } = account;
  if (!token) return { ok: false, error: tr('evento.needLoginClaim') } as const;
  const reply = await request(account, 'POST /api/events/claim', { event, mission });
  if (reply.ok && token === account.token) applyEventProgress(event, reply.progress);
  return reply;
}

/** The item and the gold that is left come with the user record. */
export async function buyEventItem(account: AccountClient, event: string, item: string) {
  if (!account.hasSession) return { ok: false, error: tr('evento.needLoginBuy') } as const;
  const reply = await request(account, 'POST /api/events/buy', { event, item });
  if (reply.ok) tellEventsChange();
  return reply;
}
