/** The phone's own notices, through the plugin of the apps. Every failure is an empty answer. */
import { asRecord, type RawRecord } from '@/base/fields';
import { inAppShell, isIosApp } from '@/shell/appShell';
import { callPlugin, hasPlugin, hasShellBridge, onPluginEvent } from '@/shell/shellBridge';

const PLUGIN = 'LocalNotifications';

/** `none`: the phone does not say, or has no notices. */
export type NoticePermission = 'granted' | 'denied' | 'prompt' | 'none';

export interface LocalNotice {
  id: number;
  title: string;
  body: string;
  at: number;
  channel: string;
  /** Comes back with the notice: when it is pending, and when it is tapped. */
  extra: RawRecord;
}

export function hasLocalNotify(): boolean {
  return inAppShell() && hasShellBridge() && hasPlugin(PLUGIN);
}

/** Null when the phone did not answer. */
async function listed(method: string): Promise<RawRecord[] | null> {
  const reply = await callPlugin(PLUGIN, method, {});
  const { notifications } = reply.ok ? asRecord(reply.answer) : {};
  return Array.isArray(notifications) ? notifications.map(asRecord) : null;
}

export const pendingNotices = () => listed('getPending');
export const deliveredNotices = () => listed('getDelivered');

export async function cancelNotices(ids: readonly number[]): Promise<void> {
  if (ids.length > 0) await callPlugin(PLUGIN, 'cancel', { ids });
}

export async function removeDelivered(ids: readonly number[]): Promise<void> {
  if (ids.length > 0) await callPlugin(PLUGIN, 'removeDelivered', { ids });
}

/** Notices may come a little late, so that the phone can sleep. */
export async function scheduleNotices(notices: readonly LocalNotice[]): Promise<boolean> {
  const notifications = notices.map((notice) => ({ ...notice, whileIdle: true, exact: false, removeOnTap: true }));
  return (await callPlugin(PLUGIN, 'schedule', { notifications })).ok;
}

export async function noticePermission(ask = false): Promise<NoticePermission> {
  if (!hasLocalNotify()) return 'none';
  const reply = await callPlugin(PLUGIN, ask ? 'requestPermission' : 'checkPermission', {});
  if (!reply.ok) return 'none';
  const { display } = asRecord(reply.answer);
  return display === 'granted' || display === 'denied' ? display : 'prompt';
}

/** Android sorts notices into channels, which the player can silence one by one. */
export async function createChannel(channel: { id: string; name: string; description: string }): Promise<boolean> {
  const [importance, visibility] = [3, 1];
  return isIosApp() || (await callPlugin(PLUGIN, 'createChannel', { ...channel, importance, visibility })).ok;
}

export function onNoticeTapped(onTap: (extra: RawRecord) => void): void {
  onPluginEvent(PLUGIN, 'tapped', (data) => onTap(asRecord(asRecord(data).extra)));
}
