/** What takes notifications on this device: the browser's own push, or a pretend one for a server with stand-ins. */
import { fromBase64Url } from '@/base/base64Url';
import { readText, removeKey, writeText } from '@/base/storage';
import { inAppShell } from '@/shell/appShell';
import { userAgent } from '@/shell/device';
import { STAND_IN_PUSH } from './pushTopics';

/**
 * The paths are relative, so the worker also registers when the game is served from a subfolder.
 */
const WORKER = { file: './push-sw.js', scope: './', readyWithinMs: 10_000 } as const;
const STAND_IN_KEY = 'corvena.pushStandIn';

export interface Subscription {
  endpoint: string;
  keys: { p256dh: string; auth: string };
}

export interface PushDevice {
  permission(): NotificationPermission;
  askPermission(): Promise<NotificationPermission>;
  subscription(): Promise<Subscription | null>;
  /** May fail. */
  subscribe(): Promise<Subscription>;
  unsubscribe(): Promise<void>;
}

/** The apps and the desktop shell have notifications of their own. */
export function pushSupported(): boolean {
  // Each of these can be missing by itself, and service workers need a secure context.
  const able = 'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window && isSecureContext;
  return able && !inAppShell() && !userAgent().includes('Electron');
}

/**
 * Failing to look counts as having no subscription, so callers need not catch anything.
 */
async function browserSubscription(): Promise<PushSubscription | null> {
  try {
    const registration = await navigator.serviceWorker.getRegistration(WORKER.scope);
    return (await registration?.pushManager.getSubscription()) ?? null;
  } catch {
    return null;
  }
}

async function registerPushWorker(): Promise<ServiceWorkerRegistration> {
  await navigator.serviceWorker.register(WORKER.file, { scope: WORKER.scope });
  // `ready` never rejects and waits for as long as no worker becomes active. After ten seconds
  // this makes `subscribe` fail instead of hanging.
  const tooLate = new Promise<never>((_, reject) => setTimeout(reject, WORKER.readyWithinMs));
  return Promise.race([navigator.serviceWorker.ready, tooLate]);
}

/**
 * `toJSON` gives the keys as base64url strings, where the browser's own object holds them as
 * buffers.
 */
const plain = (subscription: PushSubscription) => subscription.toJSON() as Subscription;

function browserPush(serverKey: string): PushDevice {
  return {
    permission: () => Notification.permission,
    askPermission: () => Notification.requestPermission(),
    subscription: () => browserSubscription().then((found) => found && plain(found)),
    async subscribe() {
      const key = fromBase64Url(serverKey);
      const { pushManager } = await registerPushWorker();
      const old = await pushManager.getSubscription();
      const oldKey = old?.options.applicationServerKey;
      // An old subscription is kept if it was made with the same server key, or if the browser
      // does not tell the key. Two byte arrays are never equal by `===`, so their joined numbers
      // are compared: "4,17,9" with "4,17,9".
      if (old && (!oldKey || new Uint8Array(oldKey).join() === key.join())) return plain(old);
      // Has to come first: browsers refuse a new subscription under another key while the old one
      // exists.
      await old?.unsubscribe();
      return plain(await pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: key }));
    },
    async unsubscribe() {
      // Failure is swallowed, so the caller cannot tell whether the subscription is really gone.
      await (await browserSubscription())?.unsubscribe().catch(() => {});
    },
  };
}

const pretend = (id: string): Subscription => ({
  endpoint: `${STAND_IN_PUSH.origin}/${id}`,
  keys: { p256dh: '', auth: '' },
});

/** Asks nobody and shows nothing: what the server sends to it lands in the outbox. */
const STAND_IN: PushDevice = {
  permission: () => 'granted',
  askPermission: async () => 'granted',
  async subscription() {
    const id = readText(STAND_IN_KEY);
    return id ? pretend(id) : null;
  },
  async subscribe() {
    // The stored id is used again, so subscribing twice gives the same endpoint; only
    // `unsubscribe` makes way for a new one.
    const id = readText(STAND_IN_KEY) ?? crypto.randomUUID();
    writeText(STAND_IN_KEY, id);
    return pretend(id);
  },
  unsubscribe: async () => removeKey(STAND_IN_KEY),
};

/**
 * The server's key alone decides, so callers handle both kinds of device alike.
 */
export function pushDevice(serverKey: string): PushDevice {
  return serverKey === STAND_IN_PUSH.key ? STAND_IN : browserPush(serverKey);
}
