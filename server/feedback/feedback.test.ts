/*
 * Plays the report feature from end to end: accounts and a guest send reports and pictures through
 * the routes, and the outcome is read back through a route, an admin command or `picturesOf`. Each
 * test makes its own `TestServer`, so the counts that it runs up start from nothing. Time passes
 * by `server.advance`, which is how the hourly limit and the 30 days are reached without waiting.
 */
import { expect, test } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { closeWhatIsDue } from '../time/closings';
import { CLOSINGS } from '../timetable';
import { picturesOf } from './feedback';

const REPORT = { type: 'bug', text: 'O som some quando bato no caminhão.', imgs: 1 } as const;
const base64 = (...bytes: number[]) => Buffer.from(bytes).toString('base64');
/**
 * Just enough for `isJpeg`: the three start bytes, the two end bytes, and a length of 9, which is
 * more than those 5.
 */
const JPEG = base64(0xff, 0xd8, 0xff, 0xe0, 1, 2, 3, 0xff, 0xd9);

test('a report arrives once, takes real pictures from its writer alone, and keeps them for 30 days', async () => {
  const server = new TestServer();
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  const { id, img } = await ana.ok('POST /api/feedback', REPORT);
  expect(img).toEqual({ want: 1 });
  // The same text within the hour is the same report, so the first id comes back. The list must
  // have exactly one entry, so a second row would fail here.
  expect(await ana.ok('POST /api/feedback', REPORT)).toMatchObject({ id, list: [{ status: 'recebido' }] });

  const send = (player: typeof ana, data: string, n = 0) =>
    player.call('POST /api/feedback/img', { id: id ?? 0, n, data });
  // Bia is not the writer, and n = 1 is not below the one picture promised. The third lacks the
  // end bytes, and the fourth is neither JPEG nor WebP. None of them may use up the place that the
  // real picture takes next.
  const refused = [
    await send(bia, JPEG),
    await send(ana, JPEG, 1),
    await send(ana, base64(0xff, 0xd8, 0xff, 0xe0, 1, 2, 3)),
    await send(ana, Buffer.from('<svg onload="alert(1)"/>').toString('base64')),
  ];
  expect(refused.map(({ ok }) => ok)).toEqual([false, false, false, false]);
  expect(await send(ana, JPEG)).toMatchObject({ ok: true });
  expect(picturesOf(server.backEnd, id ?? 0)).toHaveLength(1);
  server.advance(31 * DAY_MS);
  closeWhatIsDue(server.backEnd, CLOSINGS);
  expect(picturesOf(server.backEnd, id ?? 0)).toEqual([]);
});

test('the team takes twenty pictures of one account, however many reports were sent before the first came', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const ids = [];
  for (let nth = 0; nth < 11; nth++) {
    // An account may send 5 reports an hour, so the clock moves before reports 0, 5 and 10.
    if (nth % 5 === 0) server.advance(HOUR_MS);
    // The number makes each text a new report. No picture has come yet, so all 11 are promised 2,
    // which is 22 against a limit of 20.
    ids.push((await ana.ok('POST /api/feedback', { ...REPORT, text: `${REPORT.text} ${nth}`, imgs: 2 })).id ?? 0);
  }
  const send = (id: number, n: number) => ana.call('POST /api/feedback/img', { id, n, data: JPEG });
  for (const id of ids.slice(0, 10)) for (const n of [0, 1]) expect((await send(id, n)).ok).toBe(true);
  // Ten reports with 2 pictures fill the 20, so the eleventh finds no room. A picture sent again
  // replaces its own row and still passes.
  expect([(await send(ids[10], 0)).ok, (await send(ids[0], 0)).ok]).toEqual([false, true]);
});

test('whoever helped gets the gems and the tag by letter, once', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const { id } = await ana.ok('POST /api/feedback', REPORT);
  expect(await server.admin('feedback', String(id), 'reward', '300')).toContain('300');
  expect(await server.admin('feedback', String(id), 'reward', '300')).toContain('before');
  const { list } = await ana.ok('GET /api/feedback');
  expect(list).toMatchObject([{ status: 'ajudou', gems: 300 }]);
  // Other letters may lie in the mailbox, so only those with the tag count, and there must be
  // exactly one after two rewards.
  const letters = (await ana.ok('GET /api/mail')).mail.filter(({ reward }) => reward?.tag === 'tester');
  expect(letters).toMatchObject([{ reward: { gems: 300 } }]);
});

test("a guest's report keeps a nickname and nothing else; a whole school is heard, but nobody without end", async () => {
  const server = new TestServer({ env: { STAND_INS: '' } });
  const send = (nth: number) =>
    server.guest.call('POST /api/feedback', { ...REPORT, text: `${REPORT.text} ${nth}`, gnick: 'Zé' });
  const answers = await Promise.all(Array.from({ length: 150 }, (_, nth) => send(nth)));
  // Guests behind one address share 120 reports a day: the 1st and 30th of these 150 pass, the
  // 150th does not.
  expect([0, 29, 149].map((nth) => answers[nth].status)).toEqual([200, 200, 429]);
  expect(answers[0]).not.toHaveProperty('id');
  expect(await server.admin('feedback')).toContain('Zé');
});
