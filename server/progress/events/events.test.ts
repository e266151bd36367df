import { expect, test } from 'vitest';
import { tagText } from '@/account/tags/tagInfo';
import nameTags from '../../../translations/names/nameTags.json';
import { type TestPlayer, TestServer } from '../../testing/TestServer';
import { drive } from '../../testing/testRuns';
import { EVENTS } from './eventList';

const HALLOWEEN = 'halloween-2026';

async function during(time: string) {
  const server = new TestServer();
  server.setTime(time);
  return { server, ana: await server.signUp('Ana') };
}

const run = async (server: TestServer, ana: TestPlayer, distance: number, nearMisses = 0) =>
  ana.ok('POST /api/progress/run', { ...(await drive(server, ana, distance)), nearMisses });

test.each([
  ['2026-10-01 23:59', null, null],
  ['2026-10-02 00:00', null, 'criancas-2026'],
  ['2026-10-12 23:59', 'criancas-2026', null],
  ['2026-10-18 12:00', null, HALLOWEEN],
  ['2026-11-01 23:59', HALLOWEEN, null],
  ['2026-12-26 12:00', null, null],
])('at %s the event is %s, and %s is announced', async (time, event, next) => {
  const { server } = await during(time);
  const state = await server.guest.ok('POST /api/events', {});
  expect([state.event?.id ?? null, state.next?.id ?? null]).toEqual([event, next]);
  expect(state).toMatchObject({ serverNow: server.backEnd.clock.now(), preview: false, leftover: null });
});

test('the tag of an event says in every language how many missions it takes', () => {
  for (const { id, missions } of EVENTS) {
    const [item] = missions.flatMap(({ stat, reward }) => (stat === 'missions' && reward.item) || []);
    const tag = item.slice('tag:'.length) as 'hw26';
    const texts = [tagText(tag, 'how'), ...Object.values(nameTags.keys[`tags.${tag}.h`])];
    expect(texts, id).toEqual(texts.map(() => expect.stringContaining(` ${missions.length} mis`)));
  }
});

test('only what was driven while it ran counts, and each prize is collected once, until three days after', async () => {
  const { server, ana } = await during('2026-10-22 12:00');
  await run(server, ana, 30_000);
  server.setTime('2026-10-31 20:00');
  expect((await run(server, ana, 20_000)).evReady).toEqual([]);
  const claim = () => ana.call('POST /api/events/claim', { event: HALLOWEEN, mission: 'distance25' });
  expect(await claim()).toMatchObject({ ok: false });
  expect((await run(server, ana, 6000)).evReady).toEqual(['Percorra 25 km']);

  server.setTime('2026-11-04 23:00');
  expect((await ana.ok('POST /api/events', {})).leftover).toMatchObject({ id: HALLOWEEN });
  const before = ana.user().gold;
  expect(await claim()).toMatchObject({ got: { item: 'neon:hw26_abobora' }, repeat: false });
  expect(await claim()).toMatchObject({ ok: true, repeat: true });
  expect(ana.user()).toMatchObject({ gold: before, owned: expect.arrayContaining(['neon:hw26_abobora']) });
  expect((await ana.ok('POST /api/events', {})).leftover).toBeNull();
  server.setTime('2026-11-05 00:00');
  expect(await claim()).toMatchObject({ ok: false, error: 'Este evento já acabou.' });
});

test('the gold shop sells each item once, and only while the event runs', async () => {
  const { server, ana } = await during('2026-10-31 20:00');
  const buy = () => ana.call('POST /api/events/buy', { event: HALLOWEEN, item: 'paint:hw26_assombrada' });
  expect(await buy()).toMatchObject({ ok: false, need: 2600 });
  server.give('Ana', { gold: 6000 });
  expect(await buy()).toMatchObject({ repeat: false, user: { gold: 3400 } });
  expect(await buy()).toMatchObject({ repeat: true, user: { gold: 3400 } });
  const { event } = await ana.ok('POST /api/events', {});
  expect(event?.packs).toMatchObject([{ item: 'pack:visual', price: 18.9 }]);
  expect(event?.offers).toHaveLength(3);
  server.give('Ana', { gems: 100 });
  const [{ item, gems, wasGems }] = event?.offers ?? [];
  expect(gems).toBe(Math.round(wasGems * 0.75));
  await ana.ok('POST /api/shop/buy', { item, currency: 'gems', nonce: 'ghost' });
  expect(ana.user().gems).toBe(100 - gems);
  server.setTime('2026-11-02 00:00');
  expect(await ana.call('POST /api/events/buy', { event: HALLOWEEN, item: 'neon:hw26_fantasma' })).toMatchObject({
    ok: false,
  });
});

test('a preview shows an event to the first device that opens the link, and nothing can be won in it', async () => {
  const { server, ana } = await during('2026-10-01 12:00');
  const pv = /evpreview=(\w{24})/.exec(await server.admin('event-preview', HALLOWEEN))?.[1];
  const look = (d: string, key = pv) => server.guest.ok('POST /api/events', { pv: key, d });
  expect(await look('firstdevice')).toMatchObject({ preview: true, event: { id: HALLOWEEN } });
  expect(await look('otherdevice')).toMatchObject({ preview: false, event: null });
  expect(await look('firstdevice', '0'.repeat(24))).toMatchObject({ preview: false });
  expect(await ana.call('POST /api/events/claim', { event: HALLOWEEN, mission: 'distance25' })).toMatchObject({
    ok: false,
  });
});
