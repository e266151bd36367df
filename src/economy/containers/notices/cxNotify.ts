/**
 * Tells the player on their phone when containers are ready, also while the game is closed. What is scheduled follows
 * the list of containers, and is compared with what the phone holds, so that nothing is doubled or left behind.
 */
import type { RawRecord } from '@/base/fields';
import { readText, writeText } from '@/base/storage';
import { parseDeepLink } from '@/shell/deepLinks';
import { registerTexts, tr } from '@/shell/text/texts';
import { type ContainerRecord, isReady } from '../containerRecords';
import {
  cancelNotices,
  createChannel,
  deliveredNotices,
  hasLocalNotify,
  type NoticePermission,
  noticePermission,
  onNoticeTapped,
  pendingNotices,
  removeDelivered,
  scheduleNotices,
} from './localNotices';
import { type CxNoticePlan, isCxNotice, isSameNotice, planCxNotices } from './noticePlan';

registerTexts({
  'cxn.title': 'Corvena',
  'cxn.one': 'Seu container está pronto para ser aberto!',
  'cxn.many': '{n} containers estão prontos para serem abertos!',
  'cxn.channel': 'Containers prontos',
  'cxn.channelDesc': 'Aviso quando o tempo de um container acaba',
});

const LINK = 'corvena://containers';
const CHANNEL = 'cx';
const ASKED_KEY = 'corvena.cxAsk';
const PERMISSION_FRESH_MS = 60_000;
const OPEN_AGAIN_MS = 5000;

export interface CxNoticeHost {
  /** The player's setting. */
  enabled: () => boolean;
  /** Containers are on for this player. */
  visible: () => boolean;
  /** Opens the containers as soon as the menu is free. */
  open: () => void;
  /** Explains what is about to be asked; true when the player wants to go on. */
  explain: () => Promise<boolean>;
}

const notify = {
  host: null as CxNoticeHost | null,
  list: [] as readonly ContainerRecord[],
  /** When it came; 0 while nobody has told of any. */
  listAt: 0,
  /** What was last put on the phone; null when that may have changed since. */
  applied: null as { notices: Map<number, CxNoticePlan>; someReady: boolean } | null,
  permission: { value: 'none' as NoticePermission, at: -Infinity },
  hasChannel: false,
  queue: Promise.resolve(),
  openedAt: -Infinity,
};

export function installCxNotices(host: CxNoticeHost): void {
  notify.host = host;
  if (!hasLocalNotify()) return;
  onNoticeTapped(({ url }) => {
    if (parseDeepLink(url)?.kind === 'containers') openCxFromNotice();
  });
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState !== 'visible') return;
    forgetPermission();
    void resyncCxNotices();
  });
}

export function openCxFromNotice(): void {
  const now = performance.now();
  if (now - notify.openedAt < OPEN_AGAIN_MS) return;
  notify.openedAt = now;
  notify.host?.open();
}

/** One sync after another: two at once would each schedule what the other has not listed yet. */
export function queueCxSync(list: readonly ContainerRecord[] = [], at = Date.now()): Promise<void> {
  notify.list = list;
  notify.listAt = at;
  notify.queue = notify.queue.then(() => sync(list, at)).catch(() => {});
  return notify.queue;
}

/** Compares with the phone itself: the player, or the system, may have changed something there. */
export function resyncCxNotices(): Promise<void> {
  notify.applied = null;
  // In an app that was opened offline, what the phone holds is still right, unless the player wants none.
  if (notify.listAt === 0 && notify.host?.enabled()) return notify.queue;
  return queueCxSync(notify.list, notify.listAt);
}

async function sync(list: readonly ContainerRecord[], at: number): Promise<void> {
  const { host } = notify;
  if (!hasLocalNotify()) return;
  const all = host?.enabled() && host.visible() ? planCxNotices(list, at) : [];
  // The list may be old: what has become ready since then has been told.
  let plan = all.filter((notice) => notice.at > Date.now());
  const someReady = list.some(isReady) || plan.length < all.length;
  if (isApplied(plan, someReady)) return;
  if (plan.length > 0 && (await knownPermission()) !== 'granted') plan = [];

  const pending = (await pendingNotices())?.filter(({ id }) => isCxNotice(id));
  if (!pending) return;
  const kept = plan.filter((notice) =>
    pending.some((held) => held.id === notice.id && isSameNotice(planOf(held), notice)),
  );
  const keptIds: unknown[] = kept.map(({ id }) => id);
  await cancelNotices(pending.map(({ id }) => id as number).filter((id) => !keptIds.includes(id)));
  const fresh = plan.filter((notice) => !kept.includes(notice));
  if (fresh.length > 0 && !(await schedule(fresh))) {
    notify.applied = null;
    return;
  }
  if (plan.length === 0 && !someReady) await clearTray();
  notify.applied = { notices: new Map(plan.map((notice) => [notice.id, notice])), someReady };
}

function isApplied(plan: readonly CxNoticePlan[], someReady: boolean): boolean {
  const { applied } = notify;
  return (
    applied?.someReady === someReady &&
    applied.notices.size === plan.length &&
    plan.every((notice) => isSameNotice(applied.notices.get(notice.id), notice))
  );
}

function planOf({ extra }: RawRecord): { at: number; n: number } {
  const { at, n } = (extra ?? {}) as RawRecord;
  return { at: Number(at) || 0, n: Number(n) || 0 };
}

async function schedule(plan: readonly CxNoticePlan[]): Promise<boolean> {
  notify.hasChannel ||= await createChannel({
    id: CHANNEL,
    name: tr('cxn.channel'),
    description: tr('cxn.channelDesc'),
  });
  return scheduleNotices(
    plan.map(({ id, at, n }) => ({
      id,
      title: tr('cxn.title'),
      body: n === 1 ? tr('cxn.one') : tr('cxn.many', { n }),
      at,
      channel: CHANNEL,
      extra: { url: LINK, at, n, kind: 'cx' },
    })),
  );
}

/** Nothing is ready any more, so the notices that said so are out of date. */
async function clearTray(): Promise<void> {
  const delivered = (await deliveredNotices()) ?? [];
  await removeDelivered(delivered.map(({ id }) => id).filter(isCxNotice));
}

async function knownPermission(): Promise<NoticePermission> {
  const now = performance.now();
  if (now - notify.permission.at >= PERMISSION_FRESH_MS) {
    notify.permission = { value: await noticePermission(), at: now };
  }
  return notify.permission.value;
}

function forgetPermission(): void {
  notify.permission.at = -Infinity;
}

const markAsked = () => writeText(ASKED_KEY, String(Date.now()));

async function requestPermission(): Promise<boolean> {
  const isGranted = (await noticePermission(true)) === 'granted';
  forgetPermission();
  return isGranted;
}

/** After the player has started a container. A device is asked once. */
export async function askContainerNotify(): Promise<void> {
  const { host } = notify;
  if (!hasLocalNotify() || !host?.enabled() || !host.visible()) return;
  const permission = await noticePermission();
  if (permission === 'granted') return queueCxSync(notify.list, notify.listAt);
  if (permission !== 'prompt' || readText(ASKED_KEY) !== null) return;
  markAsked();
  if ((await host.explain().catch(() => false)) && (await requestPermission())) await resyncCxNotices();
}

/** The player has turned the setting on. */
export async function enableCxNotices(): Promise<'none' | 'denied' | 'ok'> {
  const permission = await noticePermission();
  if (permission === 'none') return 'none';
  if (permission !== 'granted') {
    markAsked();
    if (!(await requestPermission())) return 'denied';
  }
  await resyncCxNotices();
  return 'ok';
}
