/**
 * The site's only service worker. It shows pushed notifications and brings the game to the front when one is tapped.
 * It answers no request and caches nothing, so it can never hold back a new build. It imports nothing.
 */

interface Payload {
  title?: string;
  body?: string;
  url?: string;
  tag?: string;
}

/** What is used of a service worker's world; the project's types are those of a page. */
interface WorkerScope {
  readonly registration: ServiceWorkerRegistration;
  readonly clients: {
    claim(): Promise<void>;
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<GameWindow[]>;
    openWindow(url: string): Promise<unknown>;
  };
  skipWaiting(): Promise<void>;
  addEventListener(type: string, listener: (event: WorkerEvent) => void): void;
}

interface GameWindow {
  readonly url: string;
  postMessage(message: unknown): void;
  focus?(): Promise<unknown>;
}

interface WorkerEvent {
  readonly data: { json(): Payload | null; text(): string } | null;
  readonly notification: Notification;
  waitUntil(work: Promise<unknown>): void;
}

const worker = self as unknown as WorkerScope;

function payloadOf({ data }: WorkerEvent): Payload {
  try {
    return data?.json() ?? {};
  } catch {
    return { body: data?.text() };
  }
}

/** A tap can only ever open the game's own pages. */
function ownAddress(url: string, base: string): string {
  try {
    const target = new URL(url, base);
    return target.origin === new URL(base).origin ? target.href : base;
  } catch {
    return base;
  }
}

function show({ title, body = '', url, tag }: Payload): Promise<void> {
  const base = worker.registration.scope;
  const options = {
    body,
    icon: `${base}icons/icon-192.png?v=n8`,
    badge: `${base}icons/badge-96.png?v=n8`,
    tag: tag || 'corvena',
    renotify: true,
    data: { url: ownAddress(url || '/', base) },
  };
  return worker.registration.showNotification(title || 'Corvena', options);
}

async function bringToFront(url: string): Promise<unknown> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const open = windows.find((each) => each.url.startsWith(worker.registration.scope) && each.focus);
  if (!open) return worker.clients.openWindow(url);
  open.postMessage({ type: 'push-open', url });
  return open.focus?.();
}

worker.addEventListener('install', () => void worker.skipWaiting());
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()));
worker.addEventListener('push', (event) => event.waitUntil(show(payloadOf(event))));
worker.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(bringToFront(event.notification.data?.url ?? worker.registration.scope));
});

export {};
