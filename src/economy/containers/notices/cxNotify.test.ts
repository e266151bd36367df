// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { MINUTE_MS } from '@/base/durations';
import { deliverNotices, LocalNotifications } from '../../../../server/standIns/browser/plugins/noticesPlugin';
import { listen, tell } from '../../../../server/standIns/browser/plugins/pluginEvents';
import type { ContainerRecord } from '../containerRecords';
import { askContainerNotify, enableCxNotices, installCxNotices, queueCxSync } from './cxNotify';
import { cxNoticeId, planCxNotices } from './noticePlan';

/**
 * Stands for another feature's notice. Its id 7 lies outside the range that isCxNotice accepts, so
 * a sync has to leave it alone.
 */
const FOREIGN = { id: 7, title: 'Outro', body: '', at: Date.now() + 9 * MINUTE_MS, extra: {} };

/**
 * Builds a container that is ready in the given minutes; more is spread last and overrides the
 * rest.
 */
const opening = (id: string, minutes: number, more: Partial<ContainerRecord> = {}): ContainerRecord => ({
  id,
  r: 'mochila',
  name: 'Mochila',
  rarity: 'comum',
  state: 'opening',
  left: minutes * MINUTE_MS,
  total: 15 * MINUTE_MS,
  from: 'Corrida',
  ...more,
});

const host = { enabled: () => true, visible: () => true, open: vi.fn(), explain: vi.fn(async () => true) };
const plugin: Record<string, (options: never) => unknown> = LocalNotifications;
/**
 * Names of the plugin methods called, in order. An empty list proves that the phone was not even
 * asked.
 */
const calls: string[] = [];
const pending = () => LocalNotifications.getPending().notifications.map(({ body }) => body);

vi.stubGlobal('navigator', { userAgent: 'CorvenaApp' });
vi.stubGlobal('corvenaShell', {
  listen,
  hasPlugin: () => true,
  async call(_: string, method: string, options: never) {
    calls.push(method);
    return plugin[method](options);
  },
});
// Comes after the stubs, because installing subscribes to taps only when the shell and its plugin
// can be found.
installCxNotices(host);

// The module keeps its state from test to test. The empty sync cancels what the last test
// scheduled, the foreign notice is put in afterwards, and the calls are cleared last so that this
// setup is not counted.
beforeEach(async () => {
  localStorage.clear();
  localStorage.setItem('standIns.noticePermission', 'granted');
  await enableCxNotices();
  await queueCxSync([]);
  LocalNotifications.schedule({ notifications: [FOREIGN] });
  calls.length = 0;
});

test('containers that are ready within two minutes of each other share a notice', () => {
  // Pins the id: the range starts at 1668808704 and the hash adds 59659. Another result would no
  // longer match notices that phones already hold.
  expect(cxNoticeId('abc')).toBe(1668868363);
  const plan = (...minutes: number[]) =>
    planCxNotices(
      minutes.map((left, i) => opening(`${i}`, left)),
      0,
    ).map(({ at, n }) => [at / MINUTE_MS, n]);
  // Sorted, these are 10, 11.5 and 13. The notice moves to 11.5 and then to 13, since the two
  // minutes count from its latest container, not its first. Below, 12.1 misses the limit of 12.
  expect(plan(13, 10, 11.5)).toEqual([[13, 3]]);
  expect(plan(10, 12.1)).toEqual([
    [10, 1],
    [12.1, 1],
  ]);
  expect(planCxNotices([opening('a', 5, { state: 'idle' }), opening('b', 0)], 0)).toEqual([]);
});

test('the phone holds what the list says, and nothing that is not its own changes', async () => {
  await queueCxSync([opening('a', 10), opening('b', 60)]);
  expect(pending()).toEqual(['', 'Seu container está pronto para ser aberto!', expect.any(String)]);
  calls.length = 0;
  // Half a minute's shift is under the minute that isSameNotice allows, so the sync ends before it
  // calls the phone.
  await queueCxSync([opening('a', 10.5), opening('b', 60)]);
  expect(calls).toEqual([]);
  // Now both share one notice for two containers, which matches neither held one: both are
  // cancelled and one is scheduled.
  await queueCxSync([opening('a', 10), opening('b', 11)]);
  expect(pending()).toEqual(['', '2 containers estão prontos para serem abertos!']);

  // Signed out.
  deliverNotices();
  await queueCxSync();
  expect(pending()).toEqual([]);
  expect(LocalNotifications.getDelivered().notifications).toEqual([FOREIGN]);
});

test('a container that has become ready since the list came is not announced again', async () => {
  // Container a was due a minute ago and drops out of the plan; b has 49 minutes left and stays
  // beside the foreign notice.
  await queueCxSync([opening('a', 10), opening('b', 60)], Date.now() - 11 * MINUTE_MS);
  expect(pending()).toHaveLength(2);
  expect(calls).not.toContain('removeDelivered');
});

test('an app that was opened offline leaves the notices as they are', async () => {
  await queueCxSync([opening('a', 10)]);
  vi.resetModules();
  const opened = await import('./cxNotify');
  // The fresh module has had no list, so its resync leaves the phone alone. It listens for taps
  // too, and its own open keeps it from adding to the count of host.open.
  opened.installCxNotices({ ...host, open() {} });
  await opened.resyncCxNotices();
  expect(pending()).toHaveLength(2);
});

test('a refused permission leaves no notice, and the player is asked once', async () => {
  await queueCxSync([opening('c', 10)]);
  // Without this entry the permission is no longer granted, so the resync started by the event
  // below plans nothing and cancels the notice of c.
  localStorage.removeItem('standIns.noticePermission');
  // The player comes back from the phone's own settings.
  document.dispatchEvent(new Event('visibilitychange'));
  host.explain.mockResolvedValue(false);
  await askContainerNotify();
  await askContainerNotify();
  expect(host.explain).toHaveBeenCalledOnce();
  localStorage.setItem('standIns.noticePermission', 'denied');
  expect(await enableCxNotices()).toBe('denied');
  expect(pending()).toEqual(['']);
});

test('a tap opens the containers, and two taps do so once', () => {
  // The first link is not for the containers. The third comes within five seconds of the second
  // and is ignored.
  for (const url of ['corvena://ranqueada', 'corvena://containers', 'corvena://containers']) {
    tell('LocalNotifications', 'tapped', { extra: { url } });
  }
  expect(host.open).toHaveBeenCalledOnce();
});
