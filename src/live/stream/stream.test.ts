// A live in the real game: what viewers do reaches the race through the server, each effect once, and it pays nothing.
import { afterEach, beforeAll, expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import type { OverlayState, StreamEvent, StreamRole } from '@/site/stream/streamProtocol';
import { objectsPerCall } from '../../../tests/support/allocations';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pause, resume } from '../../flow/run/pause';
import { EffectQueue } from './EffectQueue';
import type { LiveRuntime } from './LiveRuntime';
import { Procurado } from './Procurado';

/**
 * One game and one server serve all the tests below, so whatever a test changes in them has to be
 * undone in `afterEach`.
 */
const headless = useHeadlessGame({ account: 'Ana' });
/**
 * Game time that a message gets to cross between game, server and overlay before a test reads the
 * other side.
 */
const HEARD_S = 1;

let events = 0;
/**
 * The frames that the overlay has heard, newest last. Emptied after each test, so that `at(-1)`
 * cannot answer with a frame of the run before.
 */
let overlay: OverlayState[] = [];
/**
 * Set in `beforeAll`, because it needs the bridge that only a finished pairing can connect.
 */
let send: (...list: Partial<StreamEvent>[]) => void;

const runtime = () => headless().game.streamer.rt as LiveRuntime;
const toasts = () => headless().game.hud.notices.toasts.textContent ?? '';
const press = (act: string) => elById(`stream-do-${act}`).click();

/** The other two ends, which speak to the server directly. */
function connect(role: StreamRole, sid: string, token: string, hear: (frame: { t: string; d: OverlayState }) => void) {
  const { backEnd } = headless().backEnd;
  // The server speaks by calling `send`, so each frame goes parsed straight to `hear`, without a
  // real socket.
  const link = { address: '', send: (text: string) => hear(JSON.parse(text)), close() {} };
  const end = backEnd.streams.connect(link, new URL(`ws://localhost/streamer?s=${sid}`));
  void end.hear(JSON.stringify({ t: 'hello', role, token }));
  return end;
}

function act(kind: StreamEvent['kind'], handle: string, fields: object = {}): Partial<StreamEvent> {
  // The id drops whatever is no word character, the handle keeps it: 'ze<b>' has the id 'zeb', and
  // its markup must come through as plain text.
  return { kind, user: { id: handle.replace(/\W/g, ''), handle, name: '' }, ...fields } as Partial<StreamEvent>;
}

function gift(handle: string, diamonds: number, count = 1): Partial<StreamEvent> {
  // The price doubles as the id, so gifts of different prices also count as different gifts.
  return act('gift', handle, { gift: { id: diamonds, name: 'x', type: 1, count, end: false, diamonds } });
}

// The order matters: the account is unlocked before the screen opens, the game gets a code, the
// code buys the bridge its session and token, and only then can both ends connect.
beforeAll(async () => {
  const { backEnd, game, clock } = headless();
  await backEnd.admin('streamer', 'Ana', 'unlock');
  await clock.runUntil(game.screens.streamer.ui.open());
  press('pair');
  await headless().until(() => runtime().session.code !== null);
  const { code, standing } = runtime().session;
  // The page shows the code with a gap for the eye, which is taken out before comparing.
  expect(document.getElementById('stream-code')?.textContent?.replace(' ', '')).toBe(code);
  const { sid, token } = await backEnd.guest.ok('POST /api/streamer/pair', { code: code ?? '' });
  const bridge = connect('bridge', sid, token, () => {});
  connect(
    'overlay',
    sid,
    standing?.session?.overlay ?? '',
    ({ t, d }) => t === 'ov' && overlay.push(structuredClone(d)),
  );
  send = (...list) => {
    const at = backEnd.backEnd.clock.now();
    // The counter runs on through all the tests, so no two events share an id and none can pass
    // for a repeat of an earlier one.
    const whole = list.map((event) => ({ id: `e${++events}`, src: 'tikfinity', at, ...event }));
    void bridge.hear(JSON.stringify({ t: 'ev', list: whole }));
  };
  await headless().advance(HEARD_S);
  // Once the bridge is there, the code has done its work and is gone from the page.
  expect([runtime().session.ends, document.getElementById('stream-code')]).toMatchObject([{ bridge: true }, null]);
});

/**
 * Starts a run the way a streamer does, through the screen, and returns when the race is running.
 */
async function drive(): Promise<void> {
  const { game, clock } = headless();
  await clock.runUntil(game.screens.streamer.ui.open());
  press('start');
  await headless().until(({ state }) => state === 'running');
  headless().keepClearAt = game.player.x;
}

afterEach(() => {
  overlay = [];
  headless().keepClearAt = null;
  // Leaves the run, so that the next `drive` can open the streamer's screen from the menu.
  headless().game.commands.toMenu();
});

test('each act has its effect in the race, its toast and its alert on the overlay', async () => {
  const { game } = headless();
  await drive();
  // Waits for each effect before the next act is sent, which fixes the order of the alerts checked
  // below.
  const play = async (event: Partial<StreamEvent>, shows: () => unknown) => {
    send(event);
    await headless().until(shows, 12);
  };
  // 60 likes pass the 50 that one 'galaxia' takes, but do not reach a second one at 100.
  await play(act('like', 'bia', { likes: { delta: 60, total: 60 } }), () => game.env.stEv);
  await play(act('share', 'ze<b>'), () => game.effects.trail.active === 'neon');
  await play(act('follow', 'nanda'), () => toasts().includes('@nanda'));
  await play(act('sub', 'carol'), () => toasts().includes('@carol'));
  // Three gifts of 1 diamond stay below the 50 of a dear gift, so they bring the police; the one
  // of 99 brings the helicopter.
  await play(gift('juninho', 1, 3), () => game.police.status === 'pursuit');
  await play(gift('juninho', 99), () => toasts().includes('Águia'));
  await headless().advance(HEARD_S);
  // An alert for a single act has an empty badge, and `trim` takes away the space left before it.
  const alerts = overlay.at(-1)?.alerts?.map(({ key, who, badge }) => `${key} ${who} ${badge}`.trim());
  expect(alerts).toEqual([
    'galaxia @bia',
    'rastro-neon @ze<b>',
    'viewer @nanda',
    'fogos @carol',
    'policia @juninho x3',
    'heli @juninho',
  ]);
  expect(game.heli?.heat.value).toBeGreaterThan(0);
});

test('a full goal is a festival, a pause is told, and the run leaves no record, ticket or gold', async () => {
  const { game, backEnd } = headless();
  // A copy, since the run could change `game.bests` itself and the comparison at the end would
  // then compare it with itself.
  const before = { ...game.bests, gold: game.account.user?.gold };
  await drive();
  // 300 diamonds at 10 points each are 3000 points, enough to fill the goal with one gift.
  send(gift('bia', 300));
  await headless().until(() => overlay.at(-1)?.goal?.phase === 'live', 10);
  expect(overlay.at(-1)?.alerts?.find(({ big }) => big)).toMatchObject({
    key: 'meta',
    what: expect.stringContaining('@bia'),
  });
  pause(game);
  await headless().advance(HEARD_S);
  expect(overlay.at(-1)?.paused).toBe(true);
  resume(game);
  await headless().advance(HEARD_S);
  expect(overlay.at(-1)?.paused).toBe(false);

  const crash = () => game.commands.crash({ x: game.player.x + 1, z: -3 });
  crash();
  // The second crash falls into the ghost time that the first one gave, so the two together cost
  // one life.
  crash();
  expect([game.state, game.streamer.proc?.lives]).toEqual(['running', 2]);
  for (let life = 0; life < 2; life++) {
    // Ends the ghost time at once, so that each of these crashes counts and the last two lives go.
    game.run.ghost = 0;
    crash();
  }
  await headless().until(({ state }) => state === 'gameover', 20);
  expect(elById('gameover').textContent).toContain('fora do ranking');
  // Time for the server to hear of the end, so that a run wrongly kept would show up in the count.
  await headless().advance(HEARD_S);
  expect({ ...game.bests, gold: game.account.user?.gold }).toEqual(before);
  expect(backEnd.backEnd.store.count`SELECT COUNT(*) FROM runs`).toBe(0);
  expect(game.env.stEv).toBeNull();
});

test('fifty events a second neither pile up nor fill the memory', async () => {
  await drive();
  const { game } = headless();
  // No crash can end the run while the gifts pour in.
  game.run.ghost = Infinity;
  // 50 bursts of 10 gifts, 0.2 s apart, are 500 gifts from as many viewers in 10 s.
  for (let burst = 0; burst < 50; burst++) {
    send(...Array.from({ length: 10 }, (_, i) => gift(`viewer${burst}x${i}`, 1)));
    await headless().advance(0.2);
  }
  expect(overlay.at(-1)?.top?.length).toBe(5);
  const rt = runtime();
  // An average below one half means that most frames create no object at all.
  expect(await objectsPerCall(() => rt.frame('running', 1 / 60))).toBeLessThan(0.5);
});

test('however many gifts come, the other effects have their turn', () => {
  const queue = new EffectQueue();
  const viewer = { n: 1, streak: 0, diamonds: 0, isTest: false };
  const gifts = (from: number) =>
    Array.from({ length: 20 }, (_, i) => ({ ...viewer, kind: 'gift', who: `${from + i}`, diamonds: 1 }) as const);
  const free = [{ ...viewer, kind: 'like', who: 'a', n: 50 } as const, { ...viewer, kind: 'share', who: 'b' } as const];
  // The two free acts stand behind 20 gifts and before 20 more. Served in order of arrival, they
  // would not be among the first five.
  for (const act of [...gifts(0), ...free, ...gifts(20)]) queue.add(act);
  const shown = Array.from({ length: 5 }, () => queue.next(3)?.effect);
  expect(shown).toEqual(['policia', 'galaxia', 'policia', 'rastro-neon', 'policia']);
});

test('the police get the streamer only by staying close', () => {
  const run = (nearestM: number, seconds: number) => {
    const proc = new Procurado();
    let verdict = '';
    // Stops at the arrest, since a later frame could overwrite the verdict; otherwise the last
    // frame's verdict counts.
    for (let step = 0; step < seconds * 60 && verdict !== 'arrest'; step++) verdict = proc.frame(1 / 60, nearestM);
    return verdict;
  };
  // At 4 m the arrest falls between 11 and 13 seconds; at 12 m even 90 seconds do not bring it.
  expect([run(4, 13), run(4, 11), run(12, 90)]).toEqual(['arrest', 'free', 'free']);
});
