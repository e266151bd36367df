import { afterEach, expect, test, vi } from 'vitest';
import { KIT_SLOT, SOUND_KITS, type SoundKit, setSoundKitSlot } from '@/cars/look/soundKits';
import { FLAME_STYLES } from '@/render/exhaust/flameStyles';
import { fakeParam, runningAudio } from '../../../tests/support/standIns/fakeAudio';
import { cancelPreview, preview } from './partPreviews';
import { updateRemote } from './remoteParts';
import { playEcu, prime, SoundPartsAudio, updateParts } from './SoundPartsAudio';
import { intakeTypeOf, isEcuCode, turboTypeOf } from './soundPartTables';

const DT = 1 / 60;

afterEach(() => void vi.unstubAllGlobals());

async function fitted(sx: string) {
  const { audio, ctx } = await runningAudio();
  const parts = new SoundPartsAudio(audio);
  prime(parts, sx);
  // `prime` merely orders the takes. Without this wait the release would find no buffer and play
  // nothing.
  await vi.runAllTimersAsync();
  /** Answers the one-shots that the turbo played meanwhile. */
  const drive = (seconds: number, boosting: boolean) => {
    const frame = { sx, active: true, mute: false, rpm: 0.8, throttle: false, boosting };
    const started = ctx.startedBy(() => {
      for (let time = 0; time < seconds; time += DT) updateParts(parts, DT, frame);
    });
    // Whistle oscillators have no buffer and the chatter loops, so neither counts as a one-shot.
    return started.filter(({ buffer, loop }) => buffer && !loop);
  };
  return { parts, ctx, drive };
}

test('every part that is sold has a sound, and every flame its look', () => {
  const isMade = ({ slot, code }: SoundKit): boolean => {
    const sx = setSoundKitSlot('', slot, code);
    if (slot === KIT_SLOT.ecu) return isEcuCode(code);
    if (slot === KIT_SLOT.flame) return FLAME_STYLES.has(code);
    return Boolean(slot === KIT_SLOT.turbo ? turboTypeOf(sx) : intakeTypeOf(sx));
  };
  // Comparing the failures with an empty list makes a failed run show which kits lack a sound or
  // look.
  expect(SOUND_KITS.filter((kit) => !isMade(kit))).toEqual([]);
});

test('the blow-off is as long as the pressure was high, rests between lifts and is cut by the gas', async () => {
  const { parts, drive } = await fitted('00c00');
  const lifted = (boostSeconds: number, restSeconds: number) => {
    drive(boostSeconds, true);
    return drive(restSeconds, false)[0];
  };
  const takes = parts.rel.get('c');
  expect(lifted(0.05, 1)).toBeUndefined();
  expect(lifted(0.25, 1).buffer).toBe(takes?.short);
  // The rest of 0.1 s and the next pull of 0.5 s stay within the 0.9 s cooldown, so the lift after
  // this one is silent; the earlier rests of 1 s outlast it.
  const long = lifted(2, 0.1);
  expect(long.buffer).toBe(takes?.long);
  expect(lifted(0.5, 0.1)).toBeUndefined();
  // The new pull calls `stopPart`, which stops the source `STOP.seconds` after the context time,
  // here still 0.
  expect(long.endsAt).toBe(0.15);
});

test("an ECU's rattle outlasts the blow-off of the same lift, and is cut by the gas", async () => {
  const { parts, ctx, drive } = await fitted('c0c00');
  drive(2, true);
  // A burst of -1 gives the rattle a key, so it can be stopped, but no hold that would shorten it.
  const [rattle] = ctx.startedBy(() => playEcu(parts, 'c', 1, -1));
  expect(drive(0.1, false)).toHaveLength(1);
  expect(rattle.endsAt).toBeGreaterThan(1.5);
  drive(0.1, true);
  expect(rattle.endsAt).toBe(0.15);
});

test('the biggest turbo whistles 2.4 times as loud, and a twin in two tones', async () => {
  const levels = [];
  for (const sx of ['00c00', '00c30', '00b00']) {
    const { parts, drive } = await fitted(sx);
    // Five seconds let the shaft settle, so the levels differ by the turbo's gain alone, give or
    // take the small changes that `rset` skips.
    drive(5, true);
    levels.push(parts.own?.whistles?.map(({ gain }) => fakeParam(gain.gain).target) ?? []);
  }
  const [small, big, single] = levels;
  expect(big[0] / small[0]).toBeCloseTo(2.4, 1);
  expect([small[1] / small[0], single[1]]).toEqual([expect.closeTo(0.6, 1), 0]);
});

test('the two nearest cars with a turbo or a filter are heard, and a nearer one takes the farther one’s voice', async () => {
  const { parts } = await fitted('');
  const car = (key: string, d: number, sx = '0ae00') => {
    return { key, sx, x: 0, z: d, d, rpm: 1, throttle: true, boosting: false, vol: 1, gain: 1 };
  };
  const heard = () => parts.remote.voices.map(({ key, out }) => (fakeParam(out.gain).target > 0 ? key : null));
  updateRemote(parts, [car('far', 95), car('ecu', 5, 'a000a')], DT);
  expect(heard()).toEqual([]);
  updateRemote(parts, [car('b', 20), car('a', 10), car('c', 30)], DT);
  expect(heard()).toEqual(['a', 'b']);
  updateRemote(parts, [car('b', 20), car('a', 10), car('c', 3)], DT);
  // The newcomer takes over the voice of 'b'; 'a' keeps its own, although 'c' is now the nearest.
  expect(heard()).toEqual(['a', 'c']);
  updateRemote(parts, [], DT);
  expect(heard()).toEqual([null, null]);
});

test('a preview waits for its takes, ends by itself, and is ended by the next', async () => {
  const { parts, ctx } = await fitted('');
  // Frames become timers, so advancing the clock also runs the preview's animation steps.
  vi.stubGlobal('requestAnimationFrame', (step: FrameRequestCallback) => setTimeout(() => step(performance.now()), 16));
  const shotsIn = (ms: number) => ctx.startedBy(() => vi.advanceTimersByTime(ms)).filter((it) => it.buffer).length;
  expect(preview(parts, 'ecu:forte')).toBe(2);
  // Nothing was primed, so the preview answers its waiting time and retries at 700 ms. The first
  // pop follows at once and the other two within the next 2 s.
  expect([shotsIn(690), shotsIn(20), shotsIn(2000)]).toEqual([0, 1, 2]);

  preview(parts, 'ecu:forte');
  expect(shotsIn(10)).toBe(1);
  cancelPreview(parts);
  expect(shotsIn(2000)).toBe(0);

  expect(preview(parts, 'turbo:ryu', 2)).toBe(3.5);
  // The pull lasts 1.5 s, so the release falls in the second window; the run ends after 4 s,
  // within the last one.
  expect([shotsIn(1400), shotsIn(300), parts.previewing, shotsIn(3000), parts.previewing]).toEqual([
    0,
    1,
    true,
    0,
    false,
  ]);
});
