// Real clients against the real relay, over a link of 80 ± 40 ms each way.
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { randRange } from '@/base/maths';
import { TestServer } from '../../../server/testing/TestServer';
import { guest, installNetwork, recordedClient } from '../../../tests/support/standIns/relayLink';
import { feedRemoteState, ReceiveClock, RemoteMotion, stepRemoteDisplay } from '../cars/motion/remoteSmoothing';
import { localGoAt, type StartRecord, startRecord, stepCountdown } from '../startTiming';
import { done, setReady, startRoomRace } from './clientMessages';
import { createRace, queue } from './requests';
import { sendState } from './stateStream';

const FRAME_MS = 16;
const DT = FRAME_MS / 1000;
const COUNTDOWN = 3;
const SPEED = 50;

let server: TestServer;
let drivers: Driver[];
/**
 * Read anew for each frame and each new socket, so a test changes the network by writing here.
 * `stalledUntil` is in page milliseconds.
 */
const link = { jitterMs: 40, stalledUntil: 0, isCut: false };

/** What the game does with a client, in small: it counts down, drives at one speed, and draws the others. */
class Driver {
  readonly mp;
  readonly told;
  readonly cars = new Map<number, RemoteMotion>();
  countdown = COUNTDOWN;
  goAt = 0;
  statesHeard = 0;
  /**
   * The smallest move of a drawn car in one frame. Below zero, a car was drawn going backwards.
   */
  shortestStep = Infinity;
  private readonly clock = new ReceiveClock();
  private start: StartRecord | null = null;

  constructor(readonly name: string) {
    const { mp, told } = recordedClient();
    this.mp = mp;
    this.told = told;
    mp.events.onMatch = ({ goAt, startIn }) => {
      this.start = startRecord(goAt, startIn, performance.now());
    };
    mp.events.onState = (state) => {
      // A car first appears where its first state puts it.
      const car = this.cars.get(state.id) ?? new RemoteMotion(state.d, state.x);
      this.cars.set(state.id, car);
      this.statesHeard++;
      feedRemoteState(car, this.clock.arrival(performance.now()), state, true, true, mp.stream.oneWay);
    };
  }

  get metres(): number {
    return Math.max(0, (SPEED * (performance.now() - this.goAt)) / 1000);
  }

  frame(now: number): void {
    if (!this.start) return;
    // The start is worked out anew in each frame of the countdown, as the clock learns more about
    // the relay, and stays fixed from then on.
    if (this.countdown > 0) this.goAt = localGoAt(this.start, this.mp.clock, now, COUNTDOWN);
    this.countdown = stepCountdown(this.countdown, DT, this.goAt, now, COUNTDOWN);
    sendState(this.mp, DT, { d: this.metres, x: 0, v: this.metres > 0 ? SPEED : 0, b: false, st: 'run' });
    const time = this.clock.tick(DT, now);
    for (const car of this.cars.values()) {
      const before = car.vis.d;
      stepRemoteDisplay(car, time, DT, true, this.countdown > 0);
      // Only once this driver is past 100 metres, two seconds after the start, since cars still
      // waiting at the line make no step.
      if (this.metres > 2 * SPEED) this.shortestStep = Math.min(this.shortestStep, car.vis.d - before);
    }
  }
}

/**
 * Without a mode the drivers are made but ask for nothing. The list is also the one that the frame
 * interval draws from.
 */
function gather(count: number, mode?: 'finish' | 'free', size = 8): Driver[] {
  drivers = Array.from({ length: count }, (_, index) => new Driver(`Piloto${100 + index}`));
  if (mode) for (const { mp, name } of drivers) queue(mp, guest(name), { mode, size });
  return drivers;
}

/**
 * Runs the frames, the relay's ticks and the delayed traffic that fall due in this time.
 */
function play(seconds: number): void {
  vi.advanceTimersByTime(seconds * 1000);
}

function startRace(count: number): Driver[] {
  gather(count, 'finish', 16);
  play(1);
  for (const { mp } of drivers) setReady(mp, true);
  play(11);
  return drivers;
}

const eventsOf = ({ told }: Driver) => told.map(([event]) => event);

beforeEach(() => {
  // Comes before the intervals below, which would otherwise run on real time and not with `play`.
  vi.useFakeTimers();
  server = new TestServer({ realTime: () => Date.now() });
  Object.assign(link, { jitterMs: 40, stalledUntil: 0, isCut: false });
  installNetwork({
    // Between 40 and 120 ms. In a stall, what is left of it is added: 200 ms into one of 500, a
    // frame takes 300 ms more, so that all held-up frames arrive close together after its end.
    delayMs: () => Math.max(0, link.stalledUntil - performance.now()) + 80 + randRange(-link.jitterMs, link.jitterMs),
    // A cut refuses new sockets only, so the tests close the open ones themselves. `server` is
    // looked up at each call, which lets a test put another relay in its place.
    accept: (socket) => (link.isCut ? null : server.backEnd.relay.connect({ address: '', ...socket })),
  });
  setInterval(() => server.backEnd.relay.tick(), 100);
  setInterval(() => {
    for (const driver of drivers) driver.frame(performance.now());
  }, FRAME_MS);
});

afterEach(() => {
  vi.useRealTimers();
  server.close();
});

it('starts six cars together, and draws none going backwards through stalls of half a second', () => {
  const goTimes = startRace(6).map(({ goAt }) => goAt);
  // As wide as the spread of the delays, from 40 to 120 ms.
  expect(Math.max(...goTimes) - Math.min(...goTimes)).toBeLessThan(80);
  for (let stall = 0; stall < 5; stall++) {
    link.stalledUntil = performance.now() + 500;
    play(3);
  }
  for (const { cars, countdown, shortestStep, metres } of drivers) {
    expect([cars.size, countdown]).toEqual([5, 0]);
    expect(shortestStep).toBeGreaterThan(0);
    // Six metres are 0.12 seconds of driving at this speed.
    for (const car of cars.values()) expect(Math.abs(car.vis.d - metres)).toBeLessThan(6);
  }
});

it.each([
  [2, 25],
  [6, 15],
  [10, 10],
])('passes on the states of %d players at %d a second', (players, rate) => {
  // An even delay keeps the count of ten seconds from wavering at its edges.
  link.jitterMs = 0;
  const [listener] = startRace(players);
  listener.statesHeard = 0;
  play(10);
  // Per second and per sender: with six players, 750 states in ten seconds from five others make
  // 15. The result may be off by less than a half.
  expect(listener.statesHeard / 10 / (players - 1)).toBeCloseTo(rate, 0);
});

it.each(['a cut', 'a restart of the relay'])('comes back to the same road after %s', (fault) => {
  const [ana, bia] = gather(2, 'free');
  play(3);
  const road = { room: ana.mp.match?.room, seed: ana.mp.match?.seed };
  link.isCut = true;
  ana.mp.ws?.close();
  // In a plain cut Bia stays in the room. After a restart the new relay knows no room, and the
  // seed can only come from what the clients remember.
  if (fault !== 'a cut') {
    bia.mp.ws?.close();
    play(1);
    server.close();
    server = new TestServer({ realTime: () => Date.now() });
  }
  play(10);
  link.isCut = false;
  // The longest wait between attempts is 16 seconds, 20 with its spread, so at least one attempt
  // falls in this time.
  play(30);
  // The attempts that failed during the cut are not told to the screen.
  expect(eventsOf(ana).filter((event) => /Drop|Rejoin|Error/.test(event))).toEqual(['onDrop', 'onRejoin']);
  expect([ana.mp.match, bia.mp.match]).toMatchObject([road, road]);
  bia.statesHeard = 0;
  play(1);
  expect(bia.statesHeard).toBeGreaterThan(8);
});

it('races from a private lobby, where a cut leads one back, and the other gets the result', async () => {
  const [ana, bia] = gather(2);
  // Under fake timers `vi.waitFor` moves the time on with each check, so the traffic keeps flowing
  // while the test waits.
  const waitForLobby = ({ mp }: Driver) => vi.waitFor(() => expect(mp.proom).not.toBeNull());
  createRace(ana.mp, { ...guest('Ana'), token: (await server.signUp('Ana')).token }, 'finish', { pw: 'abcd' });
  await waitForLobby(ana);
  queue(bia.mp, guest('Bia'), { mode: 'free', size: 8, room: ana.mp.proom?.room, priv: { act: 'join', pw: 'abcd' } });
  await waitForLobby(bia);
  startRoomRace(ana.mp);
  play(12);
  bia.mp.ws?.close();
  play(6);
  done(ana.mp, ana.metres, ana.metres / SPEED, 'crash');
  play(1);
  // A cut ends a private race with an error instead of a rejoin on the road, but `fail` keeps the
  // lobby when there was a match, and that is where Bia returns.
  expect(bia.told).toContainEqual(['onError', 'A conexão com o servidor caiu.']);
  await vi.waitFor(() => expect(bia.mp.reconnecting).toBe(false));
  expect([bia.mp.match, bia.mp.proom?.room]).toEqual([null, ana.mp.proom?.room]);
  const [, list, over] = ana.told.findLast(([event]) => event === 'onStandings') ?? [];
  // Bia stays in the standings as one who left, so Ana's result is final without waiting for her.
  expect([list, over]).toMatchObject([[{ name: 'Ana' }, { name: 'Bia', reason: 'left' }], true]);
});
