// Sends a notification to every browser of an account: through the browser's push service, or into the outbox.
import { type PushTarget, type PushTopic, STAND_IN_PUSH } from '@/account/push/pushTopics';
import type { BackEnd } from '../BackEnd';
import type { Reason } from '../http/reasons';
import type { Count } from '../http/Tally';
import { putInOutbox } from '../standIns/outbox';
import { logFault } from '../status/logFault';
import { HOUR_MS } from '../time/calendar';
import { FewAtOnce } from '../turns/FewAtOnce';
import { inLanguage } from './inLanguage';
import { removeSubscription, type Subscription, subscriptionsOf, wishesOf } from './pushStore';

/** The server posts to whatever address a subscription names, so it takes only those of the browsers' makers. */
const PUSH_SERVICES =
  /^https:\/\/(?:fcm\.googleapis\.com|(?:[\w-]+\.)+(?:push\.services\.mozilla\.com|notify\.windows\.com|push\.apple\.com))\//;
const DELIVERY = { TTL: 12 * 60 * 60, timeout: 10_000 } as const;
const SUBSCRIPTION_GONE: readonly unknown[] = [404, 410];

/**
 * Each takes a millisecond to encrypt, and a socket: one to thousands of players must hold up no race. So many may wait,
 * since the evening's reminder goes to everybody at once.
 */
const deliveries = new FewAtOnce({ atOnce: 8, waiting: 50_000 }, () => new Error('Too many notifications wait.'));

export interface Push {
  topic: PushTopic;
  title: Reason | string;
  text: Reason | string;
  opens?: PushTarget;
}

/** The key that browsers subscribe with; empty when this server cannot push. */
export function pushKey({ settings }: BackEnd): string {
  if (settings.standIns) return STAND_IN_PUSH.key;
  const { publicKey, privateKey, subject } = settings.push;
  return privateKey && subject ? publicKey : '';
}

export function isPushEndpoint({ settings }: BackEnd, endpoint: string): boolean {
  return settings.standIns ? endpoint.startsWith(`${STAND_IN_PUSH.origin}/`) : PUSH_SERVICES.test(endpoint);
}

async function deliver(
  backEnd: BackEnd,
  accountId: number,
  subscription: Subscription,
  payload: object,
): Promise<void> {
  const { sendNotification } = await import('web-push');
  const options = { ...DELIVERY, vapidDetails: backEnd.settings.push };
  try {
    await sendNotification(subscription, JSON.stringify(payload), options);
  } catch (error) {
    const { statusCode, message } = error as { statusCode?: number; message?: string };
    if (SUBSCRIPTION_GONE.includes(statusCode)) removeSubscription(backEnd, accountId, subscription.endpoint);
    // The error itself holds the subscription's address, which is as good as a key.
    else logFault(backEnd, `A notification was not delivered: ${statusCode ?? message}`);
  }
}

/** Topics take turns, so that the evening's reminder to everybody holds up no friend's call; and so do players. */
function deliverInTurn(backEnd: BackEnd, accountId: number, topic: PushTopic, delivery: () => Promise<void>): void {
  backEnd.store.afterCommit(() =>
    deliveries
      .run([topic, String(accountId)], delivery)
      .catch((error) => logFault(backEnd, 'A notification was not sent.', error)),
  );
}

/** Nothing happens when the topic is off. Answers how many browsers are told. */
export function sendPush(backEnd: BackEnd, accountId: number, { topic, title, text, opens }: Push): number {
  if (!pushKey(backEnd)) return 0;
  const browsers = subscriptionsOf(backEnd, accountId).filter(({ endpoint }) => isPushEndpoint(backEnd, endpoint));
  if (browsers.length === 0 || wishesOf(backEnd, accountId).prefs[topic] === false) return 0;
  for (const browser of browsers) {
    const [subject, body] = [inLanguage(title, browser.lang), inLanguage(text, browser.lang)];
    const payload = { title: subject, body, tag: topic, url: opens ? `./?n=${opens}` : './' };
    if (backEnd.settings.standIns)
      putInOutbox(backEnd, { kind: 'push', recipient: browser.endpoint, subject, text: body });
    else deliverInTurn(backEnd, accountId, topic, () => deliver(backEnd, accountId, browser, payload));
  }
  return browsers.length;
}

/** Sends it unless a limit is spent. Only what reaches a browser counts. */
export function sendPushWithin(backEnd: BackEnd, accountId: number, push: Push, limits: readonly Count[]): void {
  const { tally } = backEnd;
  if (!tally.isAnySpent(limits) && sendPush(backEnd, accountId, push) > 0) tally.addAll(limits);
}

/** For all strangers together: one person may have forty accounts. */
export const strangersTogether = (accountId: number): Count => [
  `strangers' pushes ${accountId}`,
  { max: 5, perMs: HOUR_MS },
];
