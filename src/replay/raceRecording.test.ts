/*
 * Runs two online races between a headless game and a test client on the same back end, and checks
 * what the replay store then holds. The first compares the decoded recording with what was noted
 * frame by frame, and looks for its yield and its crash. The second saves a race while the rival
 * is still driving, and expects the result to be added later. Both save through the button on the
 * results screen, with an in-memory IndexedDB behind the store.
 */
import 'fake-indexeddb/auto';
import { afterAll, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { enterQueue } from '@/online/queue/queueEntry';
import { stopWatching } from '@/online/spectate/spectatedCar';
import { TestClient } from '../../server/testing/TestRelay';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { decodeReplay } from './file/replayCodec';
import { deleteReplays, listReplays, readReplay } from './file/replayStore';
import { ReplayPlayer, sample, seek, takeEvents, yieldsBetween } from './ReplayPlayer';

const headless = useHeadlessGame({ account: 'Ana' });
const SPEED = 45;
/** What a car covers in a frame. As the clocks agree, the race's may be set by so much between two of them. */
const FRAME_M = 1.2;
let rival: TestClient | undefined;

afterAll(() => rival?.cut());

async function enterRace() {
  const drive = headless();
  const { game } = drive;
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  // The rival joins only once the player is counted in the queue. Mode and size are the same for
  // both, so the two fill one race.
  await drive.until(({ queue }) => queue.mpQueueCount === 1);
  rival = new TestClient(drive.backEnd);
  await rival.send({ t: 'queue', mode: 'finish', size: 2, name: 'Caio', fx: 1, tk: 1, bm: 3, cl: 1 });
  await drive.until(({ state }) => state === 'running', 20);
  drive.keepClearAt = game.player.x;
  return { drive, game, rival };
}

test('a race is recorded as it was driven, and kept at a press', async () => {
  const { drive, game, rival } = await enterRace();
  const seen: { t: number; d: number; x: number; rivalD: number }[] = [];
  const race = async (frames: number) => {
    for (let frame = 0; frame < frames; frame++) {
      // Every sixth frame the rival moves on by 4.5 m. What is noted below is `showD`, the
      // distance at which the game shows it, not the one it sent.
      if (frame % 6 === 0) rival.moveTo(rival.d + SPEED / 10);
      await drive.frame();
      const { run, player, remotes } = game;
      seen.push({ t: run.raceClock, d: run.distance, x: player.x, rivalD: remotes.cars[0].showD });
    }
  };
  await race(300);
  // The farthest one that does not weave: a nearer car might hit the player, and would stay where it is.
  const [car] = [...game.traffic.sync.cars.values()].filter(({ sched }) => sched?.alt === -1).sort((a, b) => a.z - b.z);
  const dir = car.lane > 0 ? -1 : 1;
  // It begins at once, whatever a changed game asks for.
  await rival.send({ t: 'yield', car: car.sched?.id ?? 0, dir, at: game.run.raceClock + 4 });
  await race(120);
  const crashedAt = game.run.raceClock;
  game.commands.crash({ x: game.player.x - 1, z: -3 });
  await race(30);
  rival.done('crash');
  await drive.until(({ hud }) => hud.current === 'mpresults', 10);

  const button = await vi.waitFor(() => elById<HTMLButtonElement>('mpr-replay'));
  await vi.waitFor(() => expect(button.textContent).toBe('Salvar replay'));
  button.click();
  await vi.waitFor(() => expect(button.textContent).toBe('Replay salvo · Ver'));
  const [meta] = await listReplays();
  expect(meta).toMatchObject({ mode: 'finish', me: 'Ana', opp: ['Caio'], of: 2 });
  // If nothing is stored under this id, an empty array goes to the decoder, and the line below
  // reports its reason.
  const replay = await decodeReplay((await readReplay(meta.id)) ?? new Uint8Array());
  if (!replay.ok) throw new Error(replay.why);

  const player = new ReplayPlayer(replay.data);
  // Twelve of the 450 frames: 37, 74 and so on up to 444. As 37 is one more than a multiple of 6,
  // they fall on all the different phases of the rival's six-frame steps.
  for (const { t, d, x, rivalD } of seen.filter((_, frame) => frame > 30 && frame % 37 === 0)) {
    seek(player, t);
    sample(player);
    expect(Math.abs(player.me.d - d)).toBeLessThan(FRAME_M);
    expect(Math.abs(player.me.x - x)).toBeLessThan(0.1);
    expect(Math.abs(player.rp[0].d - rivalD)).toBeLessThan(FRAME_M);
  }
  const [yields, crashes] = [vi.fn(), vi.fn()];
  yieldsBetween(player, 0, player.end, yields);
  // The request named a time 4 seconds ahead, about 9 on the race clock. The recording must hold
  // the actual start, within half a second of 5, which is where 300 frames had brought the race.
  expect(yields).toHaveBeenCalledExactlyOnceWith(car.sched?.id, dir, expect.closeTo(5, 0));
  // Seeking goes to just before the crash; then `t` is set by hand, as if 0.4 seconds had been
  // played. `takeEvents` has to report the one crash in between.
  seek(player, crashedAt - 0.2);
  player.t = crashedAt + 0.2;
  takeEvents(player, crashes);
  // The other car was put at z = -3 and 1 m to the side of lower x. The contact lies halfway, at
  // -1.5, and the side is -1.
  expect(crashes).toHaveBeenCalledExactlyOnceWith(expect.any(Number), -1.5, -1);
  game.commands.toMenu();
  expect(button.classList.contains('hidden')).toBe(true);
  // The next test takes the first replay in the list for its own, so this one must be gone.
  await deleteReplays([meta.id]);
});

test('a race that is kept by whoever is out first has no result until it is decided', async () => {
  const { drive, game, rival } = await enterRace();
  const race = async (seconds: number, speed: number) => {
    for (let tenths = 0; tenths < 10 * seconds; tenths++) {
      rival.moveTo(rival.d + speed / 10);
      await drive.advance(0.1);
    }
  };
  await race(4, SPEED / 2);
  game.commands.crash({ x: game.player.x - 1, z: -3 });
  // The rival is still driving, so the player's crash leads to watching, not to a decided race.
  await drive.until(({ state }) => state === 'spectating', 10);
  stopWatching(game);
  const button = await vi.waitFor(() => elById<HTMLButtonElement>('mpr-replay'));
  await vi.waitFor(() => expect(button.textContent).toBe('Salvar replay'));
  button.click();
  await vi.waitFor(() => expect(button.textContent).toBe('Replay salvo · Ver'));
  const [{ id }] = await listReplays();
  // The result is kept twice, in the list's entry and in the header of the file, and both must
  // agree. A file that cannot be decoded gives false, which matches neither result.
  const kept = async () => {
    const replay = await decodeReplay((await readReplay(id)) ?? new Uint8Array());
    return [(await listReplays())[0], replay.ok && replay.data.header.result];
  };
  const [open, lost] = [
    { place: 0, won: false },
    { place: 2, won: false },
  ];
  expect(await kept()).toMatchObject([open, open]);
  // 324 m more for the rival, at 54 m/s, so that the player ends up second.
  await race(6, 1.2 * SPEED);
  rival.done('crash');
  await drive.until(({ online }) => online.mpOver, 10);
  // The result is written some time after the race is over, so the store is read again until both
  // places have it.
  await vi.waitFor(async () => expect(await kept()).toMatchObject([lost, lost]));
  game.commands.toMenu();
});
