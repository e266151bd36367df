// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { raceAgain } from '@/group/party/partyLaunch';
import { installPage } from '../../../tests/support/game/page';
import type { StandingsEntry } from '../relay/relayRecords';
import { type RaceResult, RaceResults } from './RaceResults';

// Vitest lifts this call above the imports, so `RaceResults` already gets the stub. The stub has
// no `leaveResults`, so a test that taps the menu button has to add it here.
vi.mock('@/group/party/partyLaunch', () => ({ raceAgain: vi.fn() }));

const ME = 7;

beforeEach(installPage);

/**
 * Holds just what these tests reach: `hud` for `addScreen` and `remotes.cars` for the ticking
 * distances. `screens` may be empty because `report` is read only when its button is tapped.
 */
function results(cars: object[] = []): RaceResults {
  const hud = { screens: {}, current: 'race' };
  return new RaceResults({ hud, screens: {}, remotes: { cars } } as unknown as Game);
}

const entry = (id: number, place: number, more: Partial<StandingsEntry> = {}): StandingsEntry => ({
  id,
  place,
  name: `P${id}`,
  d: 1234,
  time: 61.066,
  out: false,
  finished: false,
  model: 'aero',
  ...more,
});
/**
 * Whoever has arrived is `out` as well, so `finished` alone tells an arrival from a crash.
 */
const finished = { out: true, finished: true, reason: 'finish' } as const;
const crashed = { out: true, reason: 'crash' } as const;
const text = (id: string) => elById(id).textContent;

// The cases follow the branches of `titleText`. In the fourth, a finished first place has won
// although the race is still running; in the sixth, the same place without a finish has not.
test.each<[title: string, standings: StandingsEntry[], over: boolean]>([
  ['Resultado', [entry(1, 1)], true],
  ['Chegou!', [entry(ME, 1, finished)], true],
  ['Fim da corrida', [entry(ME, 1, crashed)], true],
  ['Você venceu!', [entry(ME, 1, finished), entry(2, 2)], false],
  ['P1 venceu!', [entry(1, 1), entry(ME, 2, crashed)], true],
  ['Ainda na pista', [entry(ME, 1), entry(2, 2)], false],
  ['Chegou em 2º', [entry(1, 1, finished), entry(ME, 2, finished)], false],
  ['Fora da disputa', [entry(1, 1), entry(ME, 2, crashed)], false],
])('"%s"', (title, standings, over) => {
  results().showResults({ match: { id: ME, mode: 'finish' }, standings, over });
  expect([text('mpr-title'), isUnhidden(elById('mpr-wait'))]).toEqual([title, !over]);
});

test('a line tells the time only where the line decides, and why a driver is out', () => {
  const standings = [entry(1, 1, finished), entry(ME, 2, { ...crashed, name: '<i>x' }), entry(3, 3)];
  const scores = (match: Omit<RaceResult['match'], 'id'>) => {
    results().showResults({ match: { id: ME, ...match }, standings, over: true, winWhy: 'short', winFor: ME });
    return [...elById('mpr-list').querySelectorAll('.mp-score')].map(({ textContent }) => textContent);
  };
  // `textContent` joins the score and the fate without a space. The finisher has no fate, and `cl:
  // 1` gives them a time even in survival.
  expect(scores({ mode: 'survival', cl: 1 })).toEqual(['61,07 s', '1,23 kmbateu', '1,23 kmna pista']);
  expect(scores({ mode: 'racha' })[0]).toBe('1,23 km');
  expect(elById('mpr-list').querySelector('.me .pf-link')?.textContent).toBe('<i>x');
  expect(text('mpr-fine')).toMatch(/curta demais/);
});

test('whoever still drives comes farther while the results are looked at', () => {
  vi.useFakeTimers();
  // The distance expected below is 1,50 km and not 1,49, because `followCars` corrects the car's
  // `d` by its grid slot.
  const screen = results([{ id: 1, d: 1490, entry: { slot: 4 } }]);
  screen.showResults({
    match: { id: ME, mode: 'finish' },
    standings: [entry(1, 1), entry(ME, 2, crashed)],
    over: false,
  });
  // `showResults` does not bring the screen on, and the ticker stops at its first tick if the
  // screen is not laid out.
  elById('mpresults').classList.remove('hidden');
  vi.advanceTimersByTime(250);
  const distances = [...elById('mpr-list').querySelectorAll('.mp-score b')].map(({ textContent }) => textContent);
  expect(distances).toEqual(['1,50 km', '1,23 km']);
  vi.useRealTimers();
});

test('a tap that was meant for the race does not start the next one', () => {
  vi.useFakeTimers();
  const screen = results();
  const result = { match: { id: ME, mode: 'finish' as const }, standings: [entry(ME, 1)], over: false };
  screen.showResults(result);
  elById('mpresults').classList.remove('hidden');
  vi.advanceTimersByTime(600);
  elById('mpr-again').click();
  expect(raceAgain).not.toHaveBeenCalled();
  // The screen is already on, so this second list does not restart the guard: the tap at 600 ms
  // was swallowed, and the one at 660 ms counts from the same first filling.
  screen.showResults(result);
  vi.advanceTimersByTime(60);
  elById('mpr-again').click();
  expect(raceAgain).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
