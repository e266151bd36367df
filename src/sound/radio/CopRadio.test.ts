/*
 * Plays short pursuits through the real radio, with a fake audio context and network, and checks
 * which cues are spoken. Each scene is a list of moments: a moment changes the frame, reports its
 * events once, and then lets time pass in steps of 0.1 s. The radio's clock, the timers and the
 * audio context must advance together, since a line needs its clip fetched, decoded and played to
 * its end before the channel is free. Spoken texts are turned back into cue names, because the
 * choice among a cue's lines is random.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { PoliceEvents } from '@/traffic/police/PoliceManager';
import { runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { CopRadio, CopRadioFrame, reportPolice, setRadioEnabled, updateRadio } from './CopRadio';
import { RADIO_LINES } from './copRadioLines';

const NO_EVENTS = { triggered: false, radar: false, backup: false, escaped: false, survived: false, busted: false };
/** What changes in the race, and how many seconds then pass. A line with its chirp takes 5.5 s here. */
type Moment = readonly [change: Partial<CopRadioFrame & PoliceEvents>, seconds: number];

/**
 * With `served` false each fetch gets a reply that is not ok, so no clip ever arrives.
 */
async function overhear(served = true) {
  const { audio, ctx } = await runningAudio();
  const network = vi.fn(async (_address: string) => ({ ok: served, arrayBuffer: async () => new ArrayBuffer(4) }));
  vi.stubGlobal('fetch', network);
  const [said, duck] = [[] as string[], vi.fn()];
  const radio = new CopRadio({
    context: () => audio.context,
    output: () => audio.masterOut,
    duck,
    onLine: (text) => said.push(text),
  });
  const frame = Object.assign(new CopRadioFrame(), { state: 'running', police: true });
  // Changes stay in `frame` for later moments, but events are reported only once, at the start of
  // their own moment.
  const live = async (...moments: Moment[]) => {
    for (const [change, seconds] of moments) {
      Object.assign(frame, change);
      reportPolice(radio, { ...NO_EVENTS, ...change });
      for (let step = 0; step < seconds * 10; step++) {
        // A paused step passes 0, so the radio's clock stands while the timers and the audio
        // context move on.
        updateRadio(radio, frame.state === 'paused' ? 0 : 0.1, frame);
        await vi.advanceTimersByTimeAsync(100);
        ctx.advance(0.1);
      }
    }
  };
  const cues = () =>
    said.map((text) => Object.entries(RADIO_LINES).find(([, lines]) => lines.some((line) => line.text === text))?.[0]);
  return { radio, live, said, cues, duck, network };
}

afterEach(() => vi.unstubAllGlobals());

const begins = { pursuit: true, triggered: true };
/**
 * Each scene has a name, its moments and the cues expected in order. For the backup scene,
 * requests come at about 0, 15 and 21 s: the second falls within the 20 s cooldown, the third is
 * taken. For the small talk, the start line runs from about 1 to 6.5 s, while the dark cue, asked
 * at 2 s, may wait only until 2 + 0.6 + 2.5 = 5.1 s.
 */
const SCENES: [string, Moment[], string[]][] = [
  ['a radar starts the pursuit', [[{ ...begins, radar: true }, 2]], ['radar']],
  [
    'the chase mode',
    [
      [{ chase: true }, 11],
      [{ chaseHeat: 5 }, 1],
      [{ state: 'crashing' }, 2],
    ],
    ['start', 'close', 'down'],
  ],
  [
    'an escape cuts in',
    [
      [begins, 2],
      [{ pursuit: false, escaped: true }, 1],
    ],
    ['start', 'lost'],
  ],
  [
    'small talk expires while the channel is busy',
    [
      [begins, 2],
      [{ dark: true }, 15],
    ],
    ['start'],
  ],
  [
    'an arrest replaces a waiting bump',
    [
      [begins, 11],
      [{ bust: 0.3 }, 0.1],
      [{ state: 'busted' }, 9],
    ],
    ['start', 'busted'],
  ],
  [
    'backup is called once in 20 s',
    [
      [{ backup: true }, 15],
      [{ backup: true }, 6],
      [{ backup: true }, 2],
    ],
    ['backup', 'backup'],
  ],
  [
    'a pause holds a cue',
    [
      [begins, 0.5],
      [{ state: 'paused' }, 20],
      [{ state: 'running' }, 1],
    ],
    ['start'],
  ],
  [
    'the menu drops it',
    [
      [begins, 0.5],
      [{ state: 'menu' }, 5],
    ],
    [],
  ],
  ['a crash without police is no news', [[{ state: 'crashing' }, 5]], []],
  [
    'the helicopter loses the player',
    [
      [{ heli: 'inbound' }, 10],
      [{ heli: 'active' }, 2],
      [{ heli: 'leaving', heliCooldown: 9 }, 1],
    ],
    ['heliIn', 'heliOn', 'tunnel'],
  ],
];

it.each(SCENES)('%s', async (_, moments, expected) => {
  const { live, cues } = await overhear();
  await live(...moments);
  expect(cues()).toEqual(expected);
});

it('never says the same twice in a row, and gives the music back when it ends or is switched off', async () => {
  const { radio, live, said, duck } = await overhear();
  // A round's line begins after 0.5 s and lasts 5.5 s, so it ends within the 7 s and the next
  // round finds a free channel.
  for (let round = 0; round < 8; round++) await live([{ escaped: true, survived: true }, 7]);
  expect(said.filter((text, index) => text !== said[index - 1])).toHaveLength(8);
  expect(duck).toHaveBeenLastCalledWith(1, 1);

  // The line begins after 1 s, so at 4 s it is still being spoken and the music is still lowered.
  await live([begins, 4]);
  expect(duck).toHaveBeenLastCalledWith(0.7, 0.8);
  setRadioEnabled(radio, false);
  expect(duck).toHaveBeenLastCalledWith(1, 1);
});

it('does not ask for a missing clip at every step, but does again much later', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const { live, said, network } = await overhear(false);
  await live([{}, 1]);
  const warmUp = network.mock.calls.length;
  // The cue expires after 5 s, and its clip failed less than 30 s before, so none of its attempts
  // reaches the network.
  await live([begins, 40]);
  expect([network.mock.calls.length, said]).toEqual([warmUp, []]);
  // The failure is now about 40 s old, so one new fetch is allowed; when it fails too, the 30 s
  // begin again.
  await live([{ escaped: true }, 5]);
  expect(network.mock.calls.length).toBe(warmUp + 1);
});
