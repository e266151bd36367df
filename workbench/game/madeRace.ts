// An online race that never took place, as the replay recorder would have left it: for the replay's screens, its tests
// and its figures.
import { hash2 } from '@/base/hashes';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { OWN_FLAG } from '@/replay/file/replayFields';
import type { ReplayData } from '@/replay/file/replayTypes';
import {
  beginRecorder,
  doneOthers,
  dueMe,
  dueOthers,
  noteEvent,
  type RecordedHeader,
  ReplayRecorder,
  recordedData,
  sampleMe,
  sampleOther,
} from '@/replay/ReplayRecorder';

/** On average: no device keeps an even pace, and uneven times are what fills a file. */
const STEP_S = 1 / 60;
const MODELS = ['aero', 'falke', 'kaido', 'fantasma'] as const;
const NAMES = ['Ana', 'Bia', 'Caio', 'Duda'] as const;
/** The player crashes this long before the end, and then watches the others. */
const OUT_S = { crash: 8, watching: 6 } as const;
const PAINTS = ['red', 'white', 'yellow', 'blue'] as const;

interface MadeRace {
  seconds?: number;
  cars?: number;
  /** How far down the road it begins. */
  farM?: number;
  header?: Partial<RecordedHeader>;
  /** A car of the traffic, by its id, that moves a lane to the left at this time. */
  yields?: { car: number; at: number };
}

/** Where car `index` is: quick and slow in turns, and from lane to lane. */
export function madeCar(index: number, t: number) {
  const v = 48 - index + 6 * Math.sin(t / 5 + index);
  const d = (48 - index) * t - 30 * (Math.cos(t / 5 + index) - Math.cos(index)) - 6 * index;
  return { d, v, x: 5.4 - 3.6 * ((index + 1) % 4) + 1.2 * Math.sin(t / 3 + index) };
}

export function madeRace({ seconds = 60, cars = 4, farM = 0, header, yields }: MadeRace = {}): ReplayData {
  const rec = new ReplayRecorder();
  const players = Array.from({ length: cars }, (_, id) => ({
    id: id + 1,
    name: NAMES[id % NAMES.length],
    look: { ...LOOK_DEFAULTS, model: MODELS[id % MODELS.length], paint: PAINTS[id % PAINTS.length] },
    slot: id,
  }));
  beginRecorder(rec, {
    game: '1.0.0',
    at: Date.UTC(2026, 9, 14, 23, 5),
    mode: 'survival',
    seed: 20261014,
    biomes: true,
    tk: 1,
    bm: 0,
    rf: 0,
    rr: 0,
    goal: 3000,
    wdo: 48,
    me: 1,
    players,
    ...header,
  });
  noteEvent(rec, 0, 'start');
  for (let t = 0; t <= seconds; t += STEP_S * (0.6 + 0.8 * hash2(t, 1))) drive(rec, t, seconds, cars, farM);
  if (yields) noteEvent(rec, yields.at, 'yield', yields.car, -1, Math.round(1000 * yields.at));
  const crashAt = seconds - OUT_S.crash;
  const { x } = madeCar(0, crashAt);
  noteEvent(rec, crashAt, 'crash', Math.round(1000 * (x + 0.5)), -1500, 1);
  const data = recordedData(rec, { place: cars, of: cars, won: false });
  if (!data) throw new Error('Nothing was recorded.');
  return data;
}

function drive(rec: ReplayRecorder, t: number, seconds: number, cars: number, farM: number): void {
  const crashAt = seconds - OUT_S.crash;
  const turn = 0.05 * Math.cos(t / 3);
  const isOut = t >= crashAt;
  const watching = t >= seconds - OUT_S.watching;
  const me = madeCar(0, Math.min(t, crashAt));
  if (dueMe(rec, t)) {
    const flags = (isOut ? OWN_FLAG.out : 0) + (watching ? OWN_FLAG.spectating : 0);
    sampleMe(rec, t, {
      d: me.d + farM,
      x: me.x,
      y: 0,
      yaw: turn,
      roll: -turn / 2,
      pitch: 0.01 * Math.sin(t),
      speed: isOut ? 0 : me.v,
      flags,
    });
  }
  if (!dueOthers(rec, t)) return;
  for (let id = 2; id <= cars; id++) {
    const { d, v, x } = madeCar(id - 1, t);
    sampleOther(rec, t, {
      id,
      showD: d + farM,
      showX: x,
      showV: v,
      boosting: t % 10 < 2,
      flash: false,
      st: 'run',
      w: 0,
    });
  }
  doneOthers(rec, t);
}
