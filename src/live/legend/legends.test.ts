// The real game on the real back end at three in the morning: what a haunted road takes away, pays, and leaves behind.
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { login } from '@/account/api/signIn';
import { readRetry } from '@/account/client/retryQueue';
import { clear } from '@/account/client/session';
import { elById } from '@/base/dom/elements';
import { makeFase } from '@/career/rules/phaseRecord';
import { enterFree } from '@/online/queue/queueEntry';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { laneX } from '@/track/tuning';
import { spawnAt } from '@/traffic/trafficSpawning';
import { TestClient } from '../../../server/testing/TestRelay';
import { TEST_PASSWORD } from '../../../server/testing/TestServer';
import { prepareFase } from '../../../tests/support/driving/careerRaces';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { glitchRoom } from '../legendLoader';
import type { LendaDirector } from './LendaDirector';
import type { HauntedZone } from './legendRun';
import { gemSpot, LENDA_TUNING } from './legendSchedule';

/**
 * Metres a second, used to turn a skipped distance into time.
 */
const SPEED = 80;

const headless = useHeadlessGame({ account: 'Ana' });
const game = () => headless().game;
const owned = () => game().account.user?.owned ?? [];

/**
 * Throws until the lendas have been loaded, so a test first waits for `inst`, as `start` does.
 */
function lendas(): LendaDirector {
  const { inst } = game().lenda;
  if (!inst) throw new Error('The lendas have not been loaded.');
  return inst;
}

/** Lets answers and downloads arrive, whose time the game's clock does not know. */
async function awaitReal(holds: () => unknown): Promise<void> {
  const { clock } = headless();
  // 3000 tries of 10 ms each give the condition about 30 real seconds. The message shows the
  // source of `holds`, which tells which wait has failed.
  for (let tries = 3000; !holds(); tries--) {
    if (tries === 0) throw new Error(`Still not: ${holds}`);
    await clock.runUntil(new Promise((wake) => setTimeout(wake, 10)));
  }
}

/** Puts the car there, as if it had driven all the way. */
async function skipTo(d: number): Promise<void> {
  // Meant for going forward. Run time and the clock of the back end move along with the distance:
  // from 7,550 to 27,550 m is 20,000 / 80 = 250 s on both.
  const { run, world, route } = game();
  const seconds = (d - run.distance) / SPEED;
  headless().backEnd.advance(seconds * 1000);
  // Needs the old `run.distance`, so it has to come before the next line. Only the difference is
  // added, as the two distances need not be equal.
  game().worldDistance += d - run.distance;
  run.distance = d;
  run.raceTime += seconds;
  // The road has to be laid as far as the view reaches before the frame is run.
  route.ensure(game().worldDistance + world.ahead);
  await headless().frame();
}

/** Roads are drawn by lot, and may lead over a pass or around a barrier: nothing of that ends the run. */
function protect(): void {
  game().run.ghost = 1000;
  vi.spyOn(game().commands, 'crash').mockImplementation(() => {});
}

/**
 * Raised before it is used, so the first run is on the 11th. It goes into the date as it is and
 * has to stay a day of October.
 */
let night = 10;

/** A run at three in the morning of the next night, for which the staff has called a lenda. */
async function start(call: 'terror' | 'zone'): Promise<void> {
  // Clock and call come before the mode is started, so that the run finds both when it begins.
  const drive = headless();
  drive.backEnd.setTime(`2026-10-${++night} 03:00`);
  await drive.backEnd.admin(call, 'Ana');
  game().commands.startMode('classic');
  await drive.until(({ state, run }) => state === 'running' && run.raceTime > 0.5, 20);
  protect();
  // The ticket comes over the network, so this waits in real time. Without it the tests would go
  // on to `lendas()` too early.
  await awaitReal(() => game().lenda.inst?.run.ticketStr);
  drive.keepClearAt = laneX(1);
}

beforeAll(async () => {
  await fetchLaunch();
});

// Undoes what `start` and `protect` have set. `beforeFrame` is not among it, so each test that
// sets it puts an empty function back.
afterEach(() => {
  vi.restoreAllMocks();
  headless().keepClearAt = null;
  game().commands.toMenu();
});

/** Nothing that a player could see, hear or miss. */
function expectNoTrace(): void {
  // Gathered into one object, so that a failure shows everything that was left behind at once.
  const { hud, input, player, world, scene } = game();
  const { stage, kind, gemsEl } = lendas();
  expect({
    kind,
    standing: stage.standing.length,
    quiet: hud.quiet,
    lookBlocked: input.lookBlocked,
    dimmed: player.lights.lightDim,
    dark: player.lights.lightsOff,
    cursed: world.look.cursedK,
    marks: document.querySelectorAll('[class*="lenda-"]').length,
    counter: gemsEl.isShown,
  }).toEqual({
    kind: null,
    standing: 0,
    quiet: false,
    lookBlocked: false,
    dimmed: 1,
    dark: false,
    cursed: 0,
    marks: 0,
    counter: false,
  });
  // Hidden objects may stay in the scene; only visible ones count as a trace.
  expect(scene.children.filter(({ name, visible }) => name.startsWith('lenda') && visible)).toEqual([]);
}

test('a terror stretch takes nitro, brake and police, lets the car through ghosts, and gives its tag', async () => {
  const drive = headless();
  await start('terror');
  const [stretch] = lendas().run.terror;
  // Short of the stretch, because scenery is built in one frame and shown only after its shaders
  // are ready. The jump inside follows once it is visible.
  await skipTo(stretch.start - 400);
  await drive.until(() => stretch.scenery.prop?.group.visible, 20);
  await skipTo(stretch.start + 50);
  drive.keepClearAt = null;

  const { player, traffic, police } = game();
  // Held in lane 1 in every frame, so that the car meets both sedans put there, 30 and 60 m ahead.
  drive.beforeFrame = () => {
    player.x = laneX(1);
  };
  const press = (type: string) => window.dispatchEvent(new KeyboardEvent(type, { code: 'ShiftLeft', bubbles: true }));
  // There is boost to spend and the key is held, so a lack of either cannot explain why `boosting`
  // stays false.
  player.boost = 1;
  // The protection given by `run.ghost` is off while the car drives through the sedans, and comes
  // back afterwards.
  game().run.ghost = 0;
  press('keydown');
  for (const z of [-30, -60]) spawnAt(traffic, 'sedan', laneX(1), z, 5);
  spawnAt(traffic, 'police', laneX(3), -80, 20);
  await drive.advance(4);
  press('keyup');
  game().run.ghost = 1000;
  drive.beforeFrame = () => {};
  expect([game().state, player.boosting, police.status, game().hud.quiet]).toEqual(['running', false, 'none', true]);

  // A ghost that turns solid around the player does no harm.
  await skipTo(stretch.end + 150);
  const company = spawnAt(traffic, 'sedan', player.x, 0, player.speed);
  // Kept at the player's own place and speed, so that the two overlap at the moment when the
  // ghosts turn solid.
  drive.beforeFrame = () => void Object.assign(company, { x: player.x, z: 0, speed: player.speed });
  game().run.ghost = 0;
  await drive.until(() => !lendas().ghostTraffic, 5);
  // A few more frames, in which a collision with the solid car would show.
  await drive.advance(0.2);
  expect(game().state).toBe('running');
  game().run.ghost = 1000;
  drive.beforeFrame = () => {};

  drive.keepClearAt = laneX(1);
  await skipTo(stretch.end + 255);
  await drive.until(() => stretch.terrorSent, 5);
  // The tag comes in an answer from the server. The kit gets no wait of its own and has to be
  // there by then.
  await awaitReal(() => owned().includes('tag:t333'));
  expect(owned()).toContain('kit:t333');
});

/** Into a zone that the server has granted, past its warnings. */
async function enterZone(): Promise<HauntedZone> {
  const drive = headless();
  await start('zone');
  await skipTo(27_550);
  // The zone is granted by the server, so its place on the road is known only after this wait.
  await awaitReal(() => lendas().run.glitch.length > 0);
  const [haunted] = lendas().run.glitch;
  // Signs and zone are two pieces of scenery, each with a build and a wait of its own, so the way
  // in is taken in two jumps.
  await skipTo(haunted.zone.signs + 10);
  await drive.until(() => haunted.signs.prop?.group.visible, 20);
  await skipTo(haunted.zone.start + 20);
  await drive.until(() => haunted.scenery.prop?.group.visible, 20);
  return haunted;
}

test('the gems of a zone are paid even when the run ends without a network', async () => {
  const drive = headless();
  const haunted = await enterZone();
  await drive.until(() => {
    // The index of the next gem: 2.5 steps past the first one, `ceil` gives 3. Ahead of the first
    // gem the result is negative, and the next line makes it 0.
    const next = Math.ceil((game().run.distance - gemSpot(haunted.zone, 0).d) / LENDA_TUNING.glitch.gemStep);
    drive.keepClearAt = laneX(gemSpot(haunted.zone, Math.max(0, next)).lane);
    return haunted.got >= 8;
  }, 20);
  expect(elById('hud-lcol').textContent).toContain(`${haunted.got}/200`);

  const gems = game().account.user?.gems ?? 0;
  const { fetch } = globalThis;
  // A real `fetch` also rejects with a TypeError when the network fails. This is a plain
  // assignment, which `restoreAllMocks` does not undo, so the old function is put back by hand.
  globalThis.fetch = async () => {
    throw new TypeError('offline');
  };
  // `protect` has replaced `crash` with a function that does nothing; the run can end only with
  // the real one.
  vi.restoreAllMocks();
  game().commands.crash({ x: 2, z: -1 });
  // While the crash may be undone the page may be lost, and the gems with it.
  const written = () => readRetry().flatMap(({ body }) => ('gems' in body ? [body.gems] : []));
  await drive.until(({ run }) => run.revive.open, 5);
  // While the revival is on offer the gems are already written down for a later try, but not
  // marked as sent.
  expect([written(), haunted.sent]).toEqual([[haunted.got], false]);
  elById('revive-no').click();
  await drive.advance(1);
  // Still one entry: turning the revival down must not write the same gems a second time.
  expect(written()).toEqual([haunted.got]);
  globalThis.fetch = fetch;
  // With the network back, the entry that was kept has to be paid without the player doing
  // anything.
  await drive.until(() => game().account.user?.gems === gems + haunted.got, 31);
});

test('the gems of a player whose session has ended on the way wait for them', async () => {
  const { account } = game();
  const haunted = await enterZone();
  const gems = account.user?.gems ?? 0;
  await skipTo(haunted.zone.end - 50);
  // Set by hand, which spares the drive through the gems.
  haunted.got = 8;
  // The session goes before the run ends, so the gems fall due while nobody is signed in. Their
  // number was read above, while there was still a user.
  clear(account);
  game().commands.toMenu();
  await headless().clock.runUntil(login(account, 'Ana', TEST_PASSWORD));
  await headless().until(() => account.user?.gems === gems + haunted.got, 31);
});

test('the ghost of a zone offers a duel, and its tag, also after the one of free roam has been met', async () => {
  const drive = headless();
  // The duel of free roam is met first, because it must not use up the one that the zone offers.
  enterFree(game());
  await awaitReal(() => game().fantasma.duel);
  game().commands.toMenu();
  // The staff's call is for whoever sees Ana first, and the room has to let her go.
  await drive.advance(1);
  await enterZone();
  const phase = () => lendas().offer.duel?.phase;
  await drive.until(() => phase() === 'approach', 10);
  elById('fm-accept').click();
  await drive.until(() => phase() === 'race', 8);
  // The speed is set anew in every frame, which keeps the car fast enough to win to the end.
  drive.beforeFrame = () => {
    game().player.speed = 100;
  };
  await drive.until(() => phase() === 'result', 45);
  drive.beforeFrame = () => {};
  // If the card lay in no `.is-win` element the text would be undefined, so this proves the win as
  // well as the words.
  expect(elById('fm-card').closest('.is-win')?.textContent).toContain('Você venceu');
  await awaitReal(() => owned().includes('tag:ghostg'));
});

/** Into a zone that has opened in a free-roam room, until the first gems have been picked up. */
async function enterRoomZone(speed: number, rival?: TestClient): Promise<HauntedZone> {
  const drive = headless();
  enterFree(game());
  await drive.until(({ state }) => state === 'running', 20);
  protect();
  // The rival joins before the zone is called, so that both are in the room when it opens.
  await rival?.send({ t: 'queue', mode: 'free', size: 8, name: 'Bia', fx: 1, tk: 1, bm: 3, cl: 1 });
  await drive.backEnd.admin('zone', 'Ana');
  await awaitReal(() => game().lenda.inst);
  await drive.until(() => lendas().run.glitch.length > 0, 10);
  const [haunted] = lendas().run.glitch;
  // The rival starts level with the player; from here on only their speeds set them apart.
  if (rival) rival.d = game().run.distance;
  let frames = 0;
  drive.keepClearAt = laneX(0);
  // Goes on after this function has returned, so the race to the end of the zone runs on it. The
  // caller has to take it away.
  drive.beforeFrame = () => {
    game().player.speed = speed;
    // One move in six frames makes ten a second at 60 frames a second: with a speed of 115 each is
    // 11.5 m.
    if (rival?.speed && ++frames % 6 === 0) rival.moveTo(rival.d + rival.speed / 10);
  };
  await drive.until(() => haunted.got > 0, 60);
  return haunted;
}

test('in a free-roam room the first one out takes the gems', async () => {
  const drive = headless();
  const haunted = await enterRoomZone(110);
  expect(elById('hud-stack').textContent).toContain('leva');
  // Read when the first gem has been picked up but nothing is paid yet; `haunted.got` is read
  // again at the end.
  const gems = game().account.user?.gems ?? 0;
  await drive.until(() => haunted.mpDone, 45);
  drive.beforeFrame = () => {};
  expect(elById('toast').textContent).toContain('Você saiu primeiro');
  await awaitReal(() => game().account.user?.gems === gems + haunted.got);
});

test('the second one out hears who was first, and gets nothing', async () => {
  const drive = headless();
  const rival = new TestClient(drive.backEnd);
  rival.speed = 115;
  // The player drives at 90 against the rival's 115, so the rival is out first.
  const haunted = await enterRoomZone(90, rival);
  const gems = game().account.user?.gems;
  await drive.until(() => rival.d > haunted.zone.end, 60);
  await rival.send({ t: 'lg', a: 'end', k: haunted.mpKey, n: 50 });
  await drive.until(() => haunted.mpDone, 5);
  expect(elById('toast').textContent).toContain('Bia levou a Glitch');
  // Driven on until the player is well out of the zone too, since a wrong payment could come only
  // with that.
  await drive.until(({ run }) => run.distance > haunted.zone.end + 200, 30);
  drive.beforeFrame = () => {};
  rival.cut();
  expect(game().account.user?.gems).toBe(gems);
});

test('a zone that closes before the lendas have been downloaded is never there', async () => {
  const drive = headless();
  enterFree(game());
  await drive.until(({ state }) => state === 'running', 20);
  protect();
  const start = game().run.distance + 3000;
  // Both messages arrive in the same breath, before a frame has run, so the zone is over before
  // anything could be built of it.
  glitchRoom(game(), { a: 'on', k: 'short', signs: start - 1500, start, end: start + 3200, by: 'Bia' });
  glitchRoom(game(), { a: 'off', k: 'short' });
  await drive.frame();
  // `lendas()` throws without an instance, so this also shows that they are there after one frame.
  expect(lendas().run.glitch).toEqual([]);
});

test.each(['menu', 'a new run'])('%s, from the middle of a stretch or a zone, finds nothing left', async (next) => {
  const drive = headless();
  // Both kinds in one test, so that the second run also starts on whatever the first has left.
  for (const call of ['terror', 'zone'] as const) {
    await start(call);
    if (call === 'zone') {
      await skipTo(27_550);
      await awaitReal(() => lendas().run.glitch.length > 0);
    }
    const { run } = lendas();
    const { start: from } = call === 'zone' ? run.glitch[0].zone : run.terror[0];
    // A stop before the start gives the scenery time to stand; the second jump then lands 800 m
    // in, with everything under way.
    await skipTo(from - 300);
    await drive.advance(0.5);
    await skipTo(from + 800);
    await drive.advance(3);
    expect(lendas().k).toBe(1);
    if (next === 'menu') game().commands.toMenu();
    else game().commands.startMode('classic');
    // A single frame has to be enough to clear everything away.
    await drive.frame();
    expectNoTrace();
  }
});

test('a fase of the career has its own fog, and asks the server nothing', async () => {
  const drive = headless();
  // The terror lies from 300 to 900 m, inside the 1,500 m of the fase.
  const pista = { rodovia: 3, bioma: 'neve', camada: { id: 'terror', de: 300, ate: 900 } } as const;
  const fase = makeFase({
    id: 'x',
    cap: 1,
    n: 1,
    tipo: 'alcance',
    nome: 'Neblina',
    texto: '',
    seed: 110001,
    meta: 1500,
    transito: 0,
    policia: { modo: 'sem' },
    vitoria: [{ k: 'pos', max: 1 }],
    pista,
  });
  const run = await prepareFase(drive, fase);
  run.begin();
  // Read before the race is under way, as the measure for the fog at 500 m, which lies 200 m into
  // the terror.
  const clearAir = game().env.fog.density;
  await drive.until(({ state }) => state === 'running', 20);
  protect();
  await drive.until(({ run: { distance } }) => distance > 500, 60);
  const { run: haunted, kind } = lendas();
  expect([kind, haunted.dev, haunted.asked]).toEqual(['terror', true, false]);
  expect(game().env.fog.density).toBeGreaterThan(2 * clearAir);
  const { route, worldDistance, env } = game();
  expect([route.neveAt(worldDistance) > 0, env.colors.target]).toEqual([
    true,
    expect.objectContaining({ fog: 0x1b1311 }),
  ]);
});
