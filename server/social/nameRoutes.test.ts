import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { DAY_MS } from '../time/calendar';
import { nameLines } from './nameLines';

test('no account is made under a reserved or forbidden name', async () => {
  const server = new TestServer();
  await expect(server.signUp('supor7e')).rejects.toThrow('reservado');
  await expect(server.signUp('Zé M3rda')).rejects.toThrow('não é permitido');
});

test('others see the chosen tags, as long as they are owned', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const seen = () => nameLines(server.backEnd, [ana.id], new Map([[ana.id, 1]])).get(ana.id);
  server.give('Ana', { vipDays: 1, items: ['tag:pro', 'tag:km1k'] });
  expect(seen()).toMatchObject({ name: 'Ana', tags: ['pro', 'vip'], gold: true, pod: 1 });

  const emblems = { pod: false, gold: true, title: true };
  expect((await ana.call('POST /api/nametags', { ...emblems, tags: ['ceo'] })).ok).toBe(false);
  await ana.ok('POST /api/nametags', { ...emblems, tags: ['vip', 'km1k'] });
  expect(seen()).toMatchObject({ tags: ['vip', 'km1k'], pod: 0, nopod: true });
  expect(seen()).not.toHaveProperty('tagsOwned');

  server.advance(DAY_MS);
  expect(seen()).toMatchObject({ tags: ['km1k'], gold: false });
  await ana.ok('POST /api/nametags', { reset: true });
  expect(seen()).toMatchObject({ tags: ['pro'], pod: 1 });
});

test('one press on a page that is hours old leaves the other choices as they are by now', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', { items: ['tag:pro', 'tag:km1k'] });
  const was = { tags: ['pro'], pod: true, gold: true, title: true };
  await ana.ok('POST /api/nametags', { ...was, tags: ['km1k'], pod: false, gold: false });
  const { user } = await ana.ok('POST /api/nametags', { ...was, title: false, was });
  expect(user?.show).toEqual({ tags: ['km1k'], pod: false, gold: false, title: false, crown: true });
});

test('a new country holds for seven days, while hiding the flag and showing it again are free', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const choose = (cc: string) => ana.call('POST /api/country', { cc });
  expect(await choose('XK')).toMatchObject({ code: 'cc_bad' });
  await choose('br');
  expect(await choose('')).toMatchObject({ user: { cc: '', ccLast: 'BR' } });
  server.advance(7 * DAY_MS - 1);
  expect(await choose('PT')).toMatchObject({ code: 'cc_wait', next: ana.user().ccNext });
  expect(await choose('BR')).toMatchObject({ user: { cc: 'BR' } });
  server.advance(1);
  expect(await choose('PT')).toMatchObject({ user: { cc: 'PT', ccLast: 'PT' } });
});
