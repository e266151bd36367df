// The first run in the whole game, from a device that has never raced.
import { beforeEach, expect, test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { seededRandom } from '@/base/seededGenerators';
import type { Game } from '@/core/Game';
import { spawnAt } from '@/traffic/trafficSpawning';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';
import { applyMenu } from './firstRun';
import { type Lesson, readOnboardState, saveOnboardState } from './onboardState';

/**
 * One accessor serves all the tests here; each test calls it for the drive, and poseAsNewPlayer
 * puts the player's record back before each of them.
 */
const headless = useHeadlessGame({ params: { fresh: '1' } });
/**
 * An upper limit for waits that span several lessons. An untouched run is slow, since the coach
 * first sits out the idle time of a lesson and then demonstrates it.
 */
const LONGEST_S = 400;
/** `TUTORIAL_SEEDS=20` makes a soak of it. */
const SEEDS = Number(process.env.TUTORIAL_SEEDS ?? 2);

const inMenu = ({ state }: Game) => state === 'menu';
const press = (type: 'keydown' | 'keyup', code: string) => dispatchEvent(new KeyboardEvent(type, { code }));

/**
 * Lessons passed in `steps` count as already learnt, so a test can begin at a chosen point, as
 * after a run that was cut short.
 */
function poseAsNewPlayer(steps: Lesson[] = []): void {
  const { onb, commands } = headless().game;
  // The menu comes first, because leaving a first run marks the tutorial as done and counts a
  // race. The assignment below overwrites both; in the other order the pose would be lost.
  commands.toMenu();
  Object.assign(onb.data, { races: 0, tut: { done: false, steps } });
  saveOnboardState(onb.data);
  // The start button's label depends on the record, so the lobby is painted again after the
  // change.
  applyMenu(onb);
}

beforeEach(() => poseAsNewPlayer());

// Seeds start at 1, so the default of 2 runs seeds 1 and 2. The last argument is the time limit in
// milliseconds for each seed.
test.each(Array.from({ length: SEEDS }, (_, index) => index + 1))(
  'a player who touches nothing is driven through every shot and lesson into the tunnel (seed %i)',
  async (seed) => {
    const drive = headless();
    // Set before the click, so that whatever draws from Math.random during the run repeats for the
    // same seed.
    Math.random = seededRandom(seed);
    expect(elById('start-label').textContent).toBe('Correr');
    elById('btn-start').click();

    const seen = new Set<string | null>();
    // The condition also records. It runs again and again, and a Set keeps the order of first
    // insertion, so repeats do not disturb the sequence compared below. The state goes in before
    // the shot, which is why 'countdown' precedes 'hero'. 'menu' is added before the condition
    // answers true, so it closes the list.
    await drive.until(({ state, film, onb, heli }) => {
      seen.add(state).add(film.cinema ? film.take.shot : onb.step);
      if (film.take.shot === 'away' && heli?.ownPos()) seen.add('helicopter in view');
      return state === 'menu';
    }, LONGEST_S);

    const opening = ['countdown', 'hero', 'running', 'side', 'pass', 'rear'];
    const closing = ['portal', 'away', 'helicopter in view', 'menu'];
    // The filter drops the null that stands for no shot or no step.
    expect([...seen].filter(Boolean)).toEqual([...opening, ...drive.game.onb.order, ...closing]);
    expect(readOnboardState()).toMatchObject({ races: 1, tut: { done: true } });
    expect(elById('start-label').textContent).toBe('Jogar');
    // The driven run leaves no record behind, and time is back at its normal speed.
    expect(drive.game).toMatchObject({ bests: { bestChase: 0 }, audio: { timeWarp: 1 } });
    expect(document.querySelector('.film-cine, .film-fade.on, .coach-ring')).toBeNull();
    // The tour of the lobby follows.
    await drive.clock.runUntil(import('@/lobby/lobbyTour'));
    await drive.until(() => localStorage.getItem('corvena.tour'), 5);
  },
  120_000,
);

test('a run that was cut short resumes without the opening; a touch takes the wheel back; a crash is forgiven', async () => {
  const drive = headless();
  const { game } = drive;
  poseAsNewPlayer(['gas', 'lane', 'graze']);
  elById('btn-start').click();
  // Three of the lessons are stored as passed, so the film is in 'play' at once and the coach
  // stands at the fourth, 'boost'.
  expect([game.film.phase, game.onb.step]).toEqual(['play', 'boost']);

  // Nobody touches anything here, so the coach's idle time for 'boost' runs out and the
  // demonstration begins.
  await drive.until(({ onb }) => onb.demo);
  expect(elById('coach-step').textContent).toBe('veja');
  press('keydown', 'ArrowLeft');
  // The key stays down for one frame, so that the game has a chance to notice it before the
  // release.
  await drive.frame();
  press('keyup', 'ArrowLeft');
  expect(elById('coach-step').textContent).toMatch(/ · sua vez$/);

  // A count below 8 shows that the hold has begun, so its return to 8 can be told from a count
  // that never moved. The ghost time must have run out too, or the wait for the next one would end
  // at once.
  await drive.until(({ onb, run }) => onb.step === 'chase' && onb.chaseLeft < 8 && run.ghost <= 0, LONGEST_S);
  // Three abreast: the coach steers round a single car.
  for (const beside of [-2.4, 0, 2.4]) spawnAt(game.traffic, 'sedan', game.player.x + beside, -12, 15);
  await drive.until(({ run }) => run.ghost > 0, 3);
  expect([game.state, game.onb.chaseLeft]).toEqual(['running', 8]);
});

// Only 'heli' is missing from the list, which brings the closing within reach quickly.
test('resumed at the last lesson it still gets its tunnel, and pausing in the closing skips to the lobby', async () => {
  const drive = headless();
  poseAsNewPlayer(['gas', 'lane', 'graze', 'boost', 'flash', 'chase']);
  elById('btn-start').click();
  await drive.until(({ film }) => film.phase === 'exit');
  // A friend's link may have led to an online race before the tutorial.
  drive.game.onb.data.races = 1;
  expect(drive.game.route.segmentAt(drive.game.worldDistance).label).toBe('Túnel da Fuga');
  drive.game.commands.pause();
  await drive.until(inMenu, 1);
  // One race was on record already and this run adds another. It has to count although the player
  // is no longer fresh.
  expect(drive.game.onb.races).toBe(2);
});

test('skipped in the opening, the run counts from then on and ends on the simple summary', async () => {
  const drive = headless();
  const { game } = drive;
  elById('btn-start').click();
  await drive.until(({ state }) => state === 'running');
  const skip = () => document.querySelector<HTMLElement>('.film-skip')?.click();
  // A tap that was meant for the start.
  skip();
  // The click right after the start of 'running' has no effect; the same click during the 'pass'
  // shot ends the film.
  expect(game.film.phase).toBe('intro');
  await drive.until(({ film }) => film.take.shot === 'pass');
  skip();
  // Skipping hands everything over in one go: no film, no camera override, and the coach at 'go',
  // from which on the run counts.
  expect([game.film.phase, game.rig.override, game.onb.step]).toEqual(['off', null, 'go']);
  await drive.until(({ onb }) => !onb.active, 2);
  expect(isUnhidden(elById('coach'))).toBe(false);

  // During the chase lesson a crash was forgiven. With the coach inactive it ends the run.
  game.commands.crash({ x: 0, z: -3 });
  await drive.until(({ state }) => state === 'gameover');
  expect(elById('gameover').classList.contains('go-simple')).toBe(true);
  expect(elById('retry-label').textContent).toBe('Correr de novo');
  expect(game.bests.bestChase).toBeGreaterThan(200);
  // The lobby's button would name the other mode's record.
  expect(isUnhidden(elById('menu-record'))).toBe(false);
});

test('leaving for the menu ends the tutorial for good, and a repeat of it stores nothing', async () => {
  const drive = headless();
  const { game } = drive;
  // Compared with itself at the end, so the test does not depend on what the best was before.
  const best = game.bests.bestChase;
  elById('btn-start').click();
  await drive.advance(1);
  game.commands.toMenu();
  // This snapshot serves twice: it shows that leaving counted one race and finished the tutorial,
  // and it is what the repeat must leave unchanged.
  const stored = readOnboardState();
  expect(stored).toMatchObject({ races: 1, tut: { done: true, steps: [] } });

  // While a race is searched for, the wish is not kept for a later run.
  game.queue.queueMin = 'mp';
  dispatchEvent(new Event('corvena:tutorial'));
  expect([game.state, game.onb.armed]).toEqual(['menu', false]);
  game.queue.queueMin = null;
  dispatchEvent(new Event('corvena:tutorial'));
  // By 'graze' the repeat has gone through earlier lessons, which a first-time run would have
  // stored in `steps`.
  await drive.until(({ onb }) => onb.step === 'graze');
  expect(elById('coach-skip').textContent).toBe('Sair');
  elById('coach-skip').click();
  await drive.until(inMenu, 1);
  expect([readOnboardState(), game.bests.bestChase]).toEqual([stored, best]);
});
