/** Turns this browser's notifications on and off, and keeps the server's copy of the subscription in step. */
import { HOUR_MS } from '@/base/durations';
import { readText, writeText } from '@/base/storage';
import { activeLang, registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { call } from '../client/serverCall';
import { request } from '../client/session';
import { type PushDevice, pushDevice, pushSupported, type Subscription } from './pushDevices';

registerTexts({
  'conta.pushNo': 'Este aparelho não recebe notificações pelo navegador.',
  'conta.pushLogin': 'Entre na sua conta para ativar as notificações.',
  'conta.pushFail': 'Não foi possível ativar as notificações neste navegador.',
  'conta.pushBlocked': 'Notificações bloqueadas. Libere nas configurações do navegador (cadeado ao lado do endereço).',
  'conta.pushDenied': 'Você não permitiu as notificações.',
  'conta.pushRetry': 'Não foi possível ativar agora. Tente de novo.',
  'conta.activateFail': 'Não foi possível ativar.',
});

const ASK = { key: 'corvena.pushAsk', againAfterMs: 72 * HOUR_MS } as const;

/** `unsupported` is the device's lack, `unavailable` the server's. */
export type PushState = 'unsupported' | 'unavailable' | 'denied' | 'on' | 'off';

/** Kept, so that the press that turns push on reaches the browser's question without a wait: Safari insists. */
let serverKey = '';

async function findDevice(account: Pick<AccountClient, 'token'>): Promise<PushDevice | null> {
  if (!pushSupported()) return null;
  if (!serverKey) {
    const reply = await call(account, 'GET /api/push/key');
    serverKey = reply.ok ? reply.key : '';
  }
  return serverKey ? pushDevice(serverKey) : null;
}

export async function pushState(account: AccountClient): Promise<PushState> {
  const device = await findDevice(account);
  if (!device) return pushSupported() ? 'unavailable' : 'unsupported';
  if (device.permission() === 'denied') return 'denied';
  return device.permission() === 'granted' && (await device.subscription()) ? 'on' : 'off';
}

async function pushSubscribe(account: AccountClient, sub: Subscription): Promise<string | null> {
  const reply = await request(account, 'POST /api/push/sub', { sub, lang: activeLang() });
  return reply.ok ? null : reply.error || tr('conta.activateFail');
}

/** Answers null, or the text to show. */
export async function subscribeWebPush(account: AccountClient): Promise<string | null> {
  if (!pushSupported()) return tr('conta.pushNo');
  if (!account.loggedIn) return tr('conta.pushLogin');
  const device = await findDevice(account);
  if (!device) return tr('conta.pushRetry');
  try {
    const permission = await device.askPermission();
    if (permission !== 'granted') return permission === 'denied' ? tr('conta.pushBlocked') : tr('conta.pushDenied');
    const failure = await pushSubscribe(account, await device.subscribe());
    // A subscription that the server does not know would look turned on, and never bring anything.
    if (failure) await device.unsubscribe();
    return failure;
  } catch {
    return tr('conta.pushFail');
  }
}

/** After a sign-in: this browser's notifications are now the new player's, in the language of the page. */
export async function resyncWebPush(account: AccountClient): Promise<void> {
  const device = await findDevice(account);
  const subscription = device?.permission() === 'granted' && (await device.subscription());
  if (subscription && account.loggedIn) await pushSubscribe(account, subscription);
}

/** With a sign-out: whoever uses this browser next is not told of this player's friends. A sign-in takes it up again. */
export async function releaseWebPush(account: Pick<AccountClient, 'token'>): Promise<void> {
  const device = await findDevice(account);
  const subscription = await device?.subscription();
  if (subscription) await call(account, 'POST /api/push/unsub', { endpoint: subscription.endpoint });
}

export async function unsubscribeWebPush(account: AccountClient): Promise<void> {
  await releaseWebPush(account);
  await (await findDevice(account))?.unsubscribe();
}

/** Whether the game may offer notifications now. */
export async function pushAskDue(account: AccountClient): Promise<boolean> {
  const askedLately = Date.now() - Number(readText(ASK.key)) <= ASK.againAfterMs;
  return account.loggedIn && !askedLately && (await pushState(account)) === 'off';
}

export function markPushAsked(): void {
  writeText(ASK.key, String(Date.now()));
}
