/*
 * Drives the style and skill recorders, the overtake tables and the sampling settings with made-up
 * frames, and checks what they report against figures worked out by hand. Frames come from
 * `sample`, which puts the player in the middle of lane 1 at speed 50 unless told otherwise, and
 * `hold` repeats one such frame for a stretch of time. The recorders keep their state between
 * calls, so the order of the holds within a test is the story of the run. Expected times and
 * distances are mostly in tenths, as the recorders report them.
 */
import { describe, expect, test } from 'vitest';
import { laneX } from '@/track/tuning';
import { DrivingSample, type RecordingMode, SeenCar } from './drivingSample';
import { OvertakeStats, passingRoom } from './drivingTables';
import { SkillRecorder } from './SkillRecorder';
import { StyleRecorder, type StyleRun, shrinkStyle, styleLaneOf } from './StyleRecorder';
import { skillLaneOf } from './skillHabits';
import { isSampled, sanitizeStyleMetricsCfg } from './styleSampling';

/** A power of two, so that sums of it are exact. */
const DT = 1 / 16;
const LIMITS = { limL: 7.65, limR: 7.65 };

const car = (fields: Partial<SeenCar>): SeenCar => ({ ...new SeenCar(), id: 1, w: 1.9, v: 25, ...fields });
const sample = (fields: Partial<DrivingSample> = {}): DrivingSample => ({
  ...new DrivingSample(),
  dt: DT,
  x: laneX(1),
  speed: 50,
  ...LIMITS,
  ...fields,
});

/**
 * Feeds `seconds / DT` frames, rounded up: 10 s is 160 frames. No cars and no rivals are about in
 * any of them.
 */
function hold(recorder: StyleRecorder | SkillRecorder, seconds: number, fields: Partial<DrivingSample> = {}): void {
  for (let t = 0; t < seconds; t += DT) recorder.frame(sample(fields), [], []);
}

// With lane lines at -3.6 and 0, `skillLaneOf` gives a line to the lane on its right, since
// `Math.round` takes a half upwards, and `styleLaneOf` to the lane on its left. A centimetre off
// the line they agree again, and positions off the road fall into the outer lanes.
test('the two recorders part ways only on a lane line', () => {
  const lanes = [-9, -3.6, -3.59, 0, 9].map((x) => [styleLaneOf(x), skillLaneOf(x)].join(''));
  expect(lanes).toEqual(['00', '01', '11', '12', '33']);
});

describe('the style trace', () => {
  const metrics = { bio: () => 'open', ahead: () => ({ dz: 42, rel: 20 }), pc: 1 };
  const traceOf = (seconds: number, fields: Partial<DrivingSample> = {}) => {
    const recorder = new StyleRecorder('recorde', 0, laneX(1), metrics);
    hold(recorder, seconds, fields);
    return recorder.end();
  };

  // The first row comes to 158 frames, or 9.875 s, which is too short for a trace. After that the
  // rate falls as the run grows, 20 s at 4 Hz giving 80 points, until at 3000 s even 1 Hz is too
  // much and the list stops at 2400.
  test.each([
    { seconds: 9.9 - DT, trace: null },
    { seconds: 20, trace: [4, 80] },
    { seconds: 700, trace: [2, 1400] },
    { seconds: 1500, trace: [1, 1500] },
    { seconds: 3000, trace: [1, 2400] },
  ])('of $seconds s has the rate and length $trace', ({ seconds, trace }) => {
    const run = traceOf(seconds);
    expect(run && [run.hz, run.x.length]).toEqual(trace);
  });

  // The same crash changes its cause with the time since the lane change, and without a car it is
  // neither of the two.
  test.each([
    { after: 1, withCar: true, causa: 'troca' },
    { after: 2, withCar: true, causa: 'transito' },
    { after: 1, withCar: false, causa: 'outro' },
  ])('puts a crash $after s after a lane change down to $causa', ({ after, withCar, causa }) => {
    const recorder = new StyleRecorder('recorde', 0, laneX(1), metrics);
    hold(recorder, 10);
    // Still nearer to lane 1 than to lane 2, so the change of lane falls in the next hold, just
    // after 10 s, and is noted as 101 tenths. Speed 50 becomes 500, and the car ahead at 42 and 20
    // becomes 420 and 200.
    hold(recorder, DT, { x: laneX(1) + 1.5 });
    hold(recorder, after, { x: laneX(2) });
    expect(recorder.crash(withCar, 50)).toMatchObject({
      cr: { causa, sp: 500 },
      fim: 'bateu',
      lc: [[101, 1, 2]],
      ev: [[101, 1, 420, 200]],
    });
  });

  test('is cut to its budget with its lists still in step, or given up', () => {
    // Each call builds a run of its own, so the second cut does not start from the outcome of the
    // first. `nc` is replaced by 1200 entries to make the run heavy.
    const long = (): StyleRun => ({ ...traceOf(500, { grazes: 1 }), nc: new Array(1200).fill(30) }) as StyleRun;
    const cut = shrinkStyle(long(), 8000);
    expect(JSON.stringify(cut).length).toBeLessThanOrEqual(8000);
    // Lists that are read side by side must be thinned together: `sp` with `x`, and `nc` with
    // `nm`. Otherwise an entry would belong to another moment than its partner.
    expect([cut?.hz, cut?.sp.length, cut?.nc?.length]).toEqual([1, cut?.x.length, cut?.nm.length]);
    expect(shrinkStyle(long(), 300)).toBeNull();
  });
});

test('the room to pass is that of the better side, less what a neighbour takes', () => {
  const ahead = car({ x: -1.8, dz: 30 });
  const roomBeside = (dz: number) => passingRoom(ahead, [ahead, car({ x: 1.8, dz, w: 2.5 })], LIMITS).toFixed(2);
  // The right side offers 7.65 + 1.8 = 9.45 and the left 7.65 - 1.8 = 5.85, and 1.71 comes off
  // either: 7.74 and 4.14. The neighbour 13 m beyond the car ahead leaves the right side free; at
  // 12 m it counts, and the left becomes the better side.
  expect([roomBeside(43), roomBeside(42)]).toEqual(['7.74', '4.14']);
});

test.each([
  { how: 'swerving', brakesS: 0, x: laneX(2), row: [1, 1, 0, 0, 0, 1, 0, 0, 0, 19] },
  { how: 'braking first', brakesS: 0.5, x: laneX(2), row: [1, 0, 0, 1, 0, 1, 0, 0, 0, 19] },
  { how: 'shaving past', brakesS: 0, x: laneX(1) + 2, row: [1, 1, 0, 0, 0, 1, 0, 0, 1, 3] },
  { how: 'the shoulder', brakesS: 0, x: 7.5, row: [1, 0, 1, 0, 0, 1, 0, 0, 0, 30] },
])('an overtake by $how', ({ brakesS, x, row }) => {
  const stats = new OvertakeStats();
  for (let t = 0; t < 2.5; t += DT) {
    // The first frame is in the other car's lane, so that every row begins with a car straight
    // ahead. Braking lasts from the second frame until `brakesS`.
    const now = t === 0 || t <= brakesS ? sample({ braking: t > 0 }) : sample({ x });
    // The gap closes at 25 m/s from 40 m, so the cars draw level at 1.6 s, well before the loop
    // ends.
    stats.frame(DT, now, [car({ x: laneX(1), dz: 40 - 25 * t })]);
  }
  // The last number fits the sideways distance less 1.71 m, in tenths: 3.6 m gives 19 and 2 m
  // gives 3, while the 9.3 m of the shoulder row stops at 30.
  expect(stats.counts.slice(40, 50)).toEqual(row);
});

test('a skill profile counts bursts, flicks and hitches, and leaves out empty tables', () => {
  const recorder = new SkillRecorder({ modo: 'recorde', carro: 'aero', perfCruise: 1, fino: true }, 0, laneX(1));
  hold(recorder, 0.5);
  expect(recorder.summary()).toBeNull();
  // A burst of exactly 2 s belongs to the fourth bucket, from 2 s up to 3 s.
  hold(recorder, 2, { boosting: true });
  hold(recorder, 0.75, { x: laneX(0) });
  // One long frame does two things: it is the hitch, and it brings the car back to lane 1 within
  // 1.2 s of leaving it, which makes the flick.
  recorder.frame(sample({ dt: 0.4 }), [], []);
  hold(recorder, 20, { boosting: true, distance: 900 });
  // The last burst is still going on here, and must be counted all the same: its 20 s are in the
  // last bucket, 13 s and over. The frames add up to 23.65 s, hence a `dur` of 24.
  recorder.crash(true, 61);
  // Through JSON, because fields that are undefined vanish there, and the test is about what would
  // be sent.
  const sent = JSON.parse(JSON.stringify(recorder.summary()));
  expect(sent).toMatchObject({ nh: [0, 0, 0, 1, 0, 0, 0, 1], lc: 2, lk: 1, bg: 1, dur: 24, dist: 900, cr: 1, cb: 1 });
  expect(['st', 'rx'].filter((table) => table in sent)).toEqual([]);
});

test('a race adds places, flashes and the tricks played on rivals; free roam has no places', () => {
  const driveOn = (modo: RecordingMode) => {
    const recorder = new SkillRecorder({ modo, carro: 'aero', perfCruise: 1, fino: true }, 0, laneX(1));
    // One object that is changed in place, since `RivalHabits` knows a wreck by its identity. It
    // stays crashed for many frames but counts once.
    const rival = { dd: 20, x: laneX(1), crashed: false };
    const step = (fields: Partial<DrivingSample> = {}) => recorder.frame(sample(fields), [], [rival]);
    for (let t = 0; t < 2; t += DT) step();
    // Has to come before the crash: the rival is within reach of the car that makes way, and a
    // crash counts as forced only within 5 s of this.
    recorder.yielded(60, laneX(1), [rival]);
    Object.assign(rival, { dd: -15, crashed: true });
    // The rival is now 15 m behind in the same lane, so a single frame gives the overtake, the
    // flash with nobody ahead, the brake check and the forced crash.
    step({ flashing: true, braking: true });
    Object.assign(rival, { x: laneX(2) });
    // Settling in lane 2 in front of the rival is the block. With the frame before, the lead lasts
    // 33 frames, or 2.0625 s, which gives an `ld` of 21.
    for (let t = 0; t < 2; t += DT) step({ flashing: true, x: laneX(2) });
    recorder.finish('finish');
    return recorder.summary();
  };
  const tricks = { fo: 1, fb: 1, bc: 1, bl: 1, fy: 1, end: 2 };
  expect(driveOn('chegada')).toMatchObject({ ...tricks, ov: 1, fl: 1, fa: 1, pz: 20, ld: 21 });
  expect(driveOn('livre')).toMatchObject({ ...tricks, ov: 0, fl: 0, ld: 0 });
});

test('the metrics settings are kept in range, and about the asked share of players is sampled', () => {
  // Numbers out of range go to the nearest bound, and what is not a number takes the default. The
  // modes come out in the order of `RECORDING_MODES`, without unknown ones.
  expect(sanitizeStyleMetricsCfg({ pct: 250, porDia: 0, maxKb: 'x', modos: ['rk', 'x', 'livre'] })).toEqual({
    pct: 100,
    porDia: 1,
    maxKb: 16,
    modos: ['livre', 'rk'],
  });
  const names = Array.from({ length: 2000 }, (_, index) => `Piloto ${index}`);
  // The names and the day are fixed, so the outcome is the same on each run. One decimal place
  // allows a share between 5 and 15 per cent.
  expect(names.filter((name) => isSampled(name, 0, 10)).length / names.length).toBeCloseTo(0.1, 1);
});
