/*
 * Plays smooth and rough races through QualityUp and checks when a trial is earned, how a stored
 * record is read back, and which choice lies one step up. Every race and every drop gets a new
 * QualityUp, so progress passes from one to the next only through the device's storage, which must
 * be installed first.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { installDevice } from '../../../tests/support/standIns/device';
import { nextQualityUp, QualityUp } from './QualityUp';

const MEDIUM = { quality: 'medium', lite: false } as const;
const HIGH = { quality: 'high', lite: false } as const;

/** Each race is played in a new visit. */
function smoothRacesUntilTrial(): number {
  let races = 1;
  while (!new QualityUp().raceEnded(true, MEDIUM, HIGH)) races++;
  return races;
}

function playAtTop(races: number): void {
  for (let race = 0; race < races; race++) expect(new QualityUp().raceEnded(true, HIGH, HIGH)).toBeNull();
}

afterEach(() => vi.unstubAllGlobals());

test('a trial is earned by smooth races in a row; each that fails doubles the wait, and one that holds ends it', () => {
  installDevice();
  for (const smooth of [true, true, false]) new QualityUp().raceEnded(smooth, MEDIUM, HIGH);
  // A drop counts against the trial until its 2 races and the 10 watched ones are over.
  const waits = [0, 11, 1, 12].map((racesBeforeDrop) => {
    // The waits run 10, 20, 40, 40. A drop at 0 or 1 races hits the running trial, and one at 11
    // leaves 1 watched race, so each doubles the need up to its limit of 40. After 12 races the
    // watch is used up and the need is back at 10.
    const wait = smoothRacesUntilTrial();
    playAtTop(racesBeforeDrop);
    new QualityUp().wentDown();
    return wait;
  });
  expect([...waits, smoothRacesUntilTrial()]).toEqual([10, 20, 40, 40, 10]);
});

test.each([
  [
    { v: '0.9', smooth: 3, need: 10, probe: 2 },
    { smooth: 9, need: 10, probe: 0 },
  ],
  [
    { v: '0.9', smooth: 3, need: 20 },
    { smooth: 3, need: 20 },
  ],
  [
    { v: '1.0.0', smooth: -1, need: 80, watch: 25 },
    { smooth: 0, need: 10, watch: 10 },
  ],
])('%j is loaded as %j', (stored, loaded) => {
  // The last row keeps smooth at 0 only while the running version is '1.0.0'; under another
  // version, a need of 10 would lift it to 9, as in the first row.
  installDevice({ stored: { 'corvena.qualSobe': stored } });
  expect(new QualityUp().info).toMatchObject(loaded);
});

test('one step up', () => {
  const from = [
    { quality: 'low', lite: true },
    { quality: 'low', lite: false },
    { ...MEDIUM, lite: true },
    HIGH,
  ] as const;
  expect(from.map((choice) => nextQualityUp(choice).quality)).toEqual(['low', 'medium', 'high', 'high']);
});
