/*
 * Plays car rides from the messages that clients get and send. `drive` and `getIn` put a player on
 * the relay, `crew` reads the car's latest rider list, and `carOf` reads the same car through a
 * friend's list. The shared variables are assigned anew before each test, and tests replace
 * `driver` whenever Ana enters again, since later checks need the id of her present connection.
 * Time moves by `relay.pass`, in seconds, so the waits are tested at their edges without real
 * waiting.
 */
import { beforeEach, expect, test } from 'vitest';
import { TestMember } from '../../testing/TestMember';
import { type TestClient, TestRelay } from '../../testing/TestRelay';
import type { TestPlayer } from '../../testing/TestServer';
import { MINUTE_MS } from '../../time/calendar';

let relay: TestRelay;
let ana: TestPlayer;
let beto: TestPlayer;
let caio: TestPlayer;
let duda: TestPlayer;
/** Ana's game. Beto and Caio are her friends, and Duda is not. */
let driver: TestClient;

/**
 * The order matters: the one adds first, and only then is there something for the other to accept.
 */
async function befriend(one: TestPlayer, other: TestPlayer): Promise<void> {
  await one.ok('POST /api/friends', { act: 'add', name: other.name });
  await other.ok('POST /api/friends', { act: 'accept', name: one.name });
}

/**
 * `cs` is how many riders the car takes: with 3 both friends sit down, with 1 only the first.
 */
const drive = (player: TestPlayer, cs = 3) => relay.enter({ token: player.token, room: 1, cs });
/**
 * A ride that is refused does not fail the call. The player still gets a match, only without
 * `ride`, so the tests look at that field.
 */
const getIn = (player: TestPlayer, ride = 'ana') => relay.enter({ token: player.token, room: 1, cs: 1, ride });
/**
 * Gives undefined before the first `riders` message and an empty list once the car has emptied, so
 * the two can be told apart.
 */
const crew = (client: TestClient) => client.last('riders')?.list.map(({ name }) => name);
/**
 * A triple of riders now seated, seats, and the driver's mode, as in [2, 3, 'friends'].
 */
const carOf = async (friend: TestPlayer, viewer: TestPlayer) =>
  (await viewer.ok('GET /api/friends')).friends.find(({ name }) => name === friend.name)?.car;

// The switch has to be on before anybody enters. Ana drives in room 1 from the start, so a test
// can call `getIn` at once.
beforeEach(async () => {
  relay = new TestRelay();
  relay.server.setSwitch('passageiros', true);
  [ana, beto, caio, duda] = await Promise.all(['Ana', 'Beto', 'Caio', 'Duda'].map((name) => relay.server.signUp(name)));
  for (const friend of [beto, caio]) await befriend(ana, friend);
  driver = await drive(ana);
});

test('friends sit down in the order in which they come; a stranger, and whoever finds no seat, drives', async () => {
  const passerBy = await relay.enter({ room: 1 });
  const rider = await getIn(beto);
  expect(rider.last('match')).toMatchObject({ ride: driver.id, room: 1 });
  expect(rider.last('match')?.players.map(({ name }) => name)).not.toContain('Beto');
  expect(crew(await getIn(caio))).toEqual(['Beto', 'Caio']);
  // The passer-by hears of the riders through the list but gets no `join` for them: a rider is not
  // one more car on the road.
  expect([crew(driver), crew(passerBy), passerBy.all('join')]).toEqual([['Beto', 'Caio'], ['Beto', 'Caio'], []]);
  expect(await carOf(ana, beto)).toEqual([2, 3, 'friends']);
  // A rider's own driving state goes nowhere, or the car would have two sources for its position.
  await rider.send({ t: 'state', d: 5, x: 0, v: 9, b: false, st: 'run' });
  expect(driver.all('state')).toEqual([]);

  // Duda is refused the seat, not the room: she gets a notice and joins the others as a driver.
  const stranger = await getIn(duda);
  expect([stranger.last('match')?.ride, stranger.last('notice')?.text]).toEqual([undefined, expect.any(String)]);
  expect(passerBy.last('join')?.player.name).toBe('Duda');

  // Ana comes back with one seat for two riders. Beto sat down first and keeps it, and Caio then
  // finds the car full.
  driver = await drive(ana, 1);
  expect(crew(driver)).toEqual(['Beto']);
  expect((await getIn(caio)).last('match')?.ride).toBeUndefined();
});

test('whom the driver lets in: the party alone, which no convoy leads into, or nobody', async () => {
  await ana.ok('POST /api/ride', { mode: 'group' });
  // A friend outside the party sees the mode in the friends list and still gets no seat.
  expect([await carOf(ana, beto), (await getIn(beto)).last('match')?.ride]).toEqual([[0, 3, 'group'], undefined]);
  const lead = new TestMember(relay.server, ana).send({ t: 'create' });
  new TestMember(relay.server, duda).join(lead);
  const rider = await getIn(duda);
  expect(rider.last('match')?.ride).toBe(driver.id);
  // The change of mode reviews those already seated, so Duda is let out at once, though she is
  // still in the party.
  await ana.ok('POST /api/ride', { mode: 'off' });
  expect([rider.last('riders')?.kicked, crew(driver)]).toEqual([1, []]);
  expect((await getIn(duda)).last('match')?.ride).toBeUndefined();

  await ana.ok('POST /api/ride', { mode: 'friends' });
  const friend = await getIn(beto);
  // Ending the friendship has the same effect in the middle of a ride, with the mode unchanged.
  await beto.ok('POST /api/friends', { act: 'remove', name: 'Ana' });
  expect(friend.last('riders')?.kicked).toBe(1);
});

test('on a road that was brought back, a rider who is there first waits for the driver, and at last drives', async () => {
  // `re` marks a return to a road that was there before, here room 7.
  const comeBack = (player: TestPlayer, ride?: string) =>
    relay.enter({ token: player.token, room: 7, cs: 3, ride, re: { seed: 1 } });
  // Ana is not back yet, so Beto is told to try again instead of being given a car of his own.
  expect((await comeBack(beto, 'ana')).last('privErr')?.retry).toBe(true);
  driver = await comeBack(ana);
  expect((await comeBack(beto, 'ana')).last('match')?.ride).toBe(driver.id);
  driver.done('left');
  // The waiting has an end: 20 seconds after Ana left, Caio gets a match in room 7 and no further
  // retry.
  relay.pass(20);
  expect((await comeBack(caio, 'ana')).last('match')?.room).toBe(7);
});

test('what is done in a car reaches the car, from whom it really comes, and not too often', async () => {
  const rider = await getIn(beto);
  const outside = await drive(caio);
  await rider.send({ t: 'pa', a: 'emo', k: 'joinha' });
  await rider.send({ t: 'pa', a: 'emo', k: 'amor' });
  expect(driver.all('pa')).toEqual([{ t: 'pa', a: 'emo', f: rider.id, k: 'joinha' }]);
  expect([rider.all('pa').length, outside.all('pa').length]).toEqual([1, 0]);
  // The refusal names a wait of 2, but 1.3 seconds are enough for the next one to pass.
  expect(rider.all('paNo')).toEqual([{ t: 'paNo', a: 'emo', w: 2 }]);
  relay.pass(1.3);
  await rider.send({ t: 'pa', a: 'emo', k: 'amor' });
  expect(driver.all('pa').length).toBe(2);

  // The one gadget rests while the other may be used.
  for (const k of ['buzina', 'ar', 'ar']) await rider.send({ t: 'pa', a: 'gad', k });
  // Two emotes and two gadgets make 4. The second 'ar' is refused with a wait of its own, while
  // 'buzina' did not hold up the first.
  expect([driver.all('pa').length, rider.last('paNo')]).toEqual([4, { t: 'paNo', a: 'gad', w: 8 }]);

  const [id = 0, other = 0] = [driver.id, outside.id];
  // Sent as raw text because the rider fills in `f`, the sender, with the driver's id. Neither
  // this nor the five messages after it may add to the driver's 4.
  await rider.conversation.hear(JSON.stringify({ t: 'pa', a: 'ej', to: id, f: id }));
  await rider.send({ t: 'pa', a: 'fr', k: 1 });
  await rider.send({ t: 'pa', a: 'tap', to: other });
  await rider.send({ t: 'pa', a: 'emo', k: 'tuvak' });
  await rider.send({ t: 'rideKick', id });
  await outside.send({ t: 'pa', a: 'tap', to: id });
  expect(driver.all('pa').length).toBe(4);

  await rider.send({ t: 'pa', a: 'voz', k: 'helio' });
  // Whoever gets in later still learns of the voice from the list, where Beto is first. After 20
  // seconds it is gone from there.
  expect((await getIn(caio)).last('riders')?.list[0].vz).toBe('helio');
  relay.pass(20);
  await befriend(ana, duda);
  expect((await getIn(duda)).last('riders')?.list[0].vz).toBeUndefined();
});

test('the ejected rider flies before the list changes, and may come back after a minute', async () => {
  const [rider, other] = [await getIn(beto), await getIn(caio)];
  await driver.send({ t: 'pa', a: 'ej', to: rider.id });
  expect(other.last('pa')).toEqual({ t: 'pa', a: 'ej', f: driver.id, to: rider.id });
  // At 1.9 seconds Beto is still listed and at 2.1 he is out, which leaves the others time to show
  // the flight.
  relay.pass(1.9);
  expect([crew(other), rider.last('riders')?.kicked]).toEqual([['Beto', 'Caio'], undefined]);
  relay.pass(0.2);
  expect([crew(other), rider.last('riders')]).toMatchObject([['Caio'], { kicked: 1, ej: 1, dn: 'Ana' }]);
  await driver.send({ t: 'pa', a: 'ej', to: other.id });
  // 2.1 seconds after the first ejection there are still 18 to wait, so the ejector rests for
  // about 20 in all.
  expect(driver.last('paNo')).toMatchObject({ a: 'ej', w: 18 });

  expect((await getIn(beto)).last('match')?.ride).toBeUndefined();
  // 2.1 + 58 = 60.1 seconds since the ejection was sent. A minute counted from Beto's leaving the
  // list would not be over yet.
  relay.pass(58);
  expect((await getIn(beto)).last('match')?.ride).toBe(driver.id);
  // A plain kick, unlike an ejection, bars nobody: Caio is back in the next moment.
  await driver.send({ t: 'rideKick', id: other.id ?? 0 });
  expect([other.last('riders'), crew(driver)]).toMatchObject([{ kicked: 1 }, ['Beto']]);
  expect((await getIn(caio)).last('match')?.ride).toBe(driver.id);
});

test('whoever is cut off finds the car again, and without its driver the ride ends', async () => {
  const rider = await getIn(beto);
  driver.cut();
  expect(rider.last('riders')).toMatchObject({ wait: 1, dn: 'Ana' });
  // The ride outlives the driver's lost connection, and the waiting rider is moved to the new
  // driver id without entering again.
  driver = await drive(ana, 1);
  expect(rider.last('riders')).toMatchObject({ d: driver.id, list: [{ name: 'Beto' }] });

  rider.cut();
  // The only seat is held for Beto while he is cut off, so Caio does not get it.
  expect((await getIn(caio)).last('match')?.ride).toBeUndefined();
  const back = await relay.enter({ token: beto.token, room: 1, ride: 'ana', re: {} });
  expect(back.last('match')?.ride).toBe(driver.id);

  driver.cut();
  // A driver who is cut off has up to a minute to return, while one who leaves with `done` ends
  // the ride at once.
  relay.pass(MINUTE_MS / 1000);
  expect(back.last('riders')?.gone).toBe(1);
  driver = await drive(ana);
  const last = await getIn(beto);
  driver.done('left');
  expect(last.last('riders')?.gone).toBe(1);
});
