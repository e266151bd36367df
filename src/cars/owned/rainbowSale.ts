/** The rolling sale of the RAINBOW S1 cars. It runs on the server's clock, so that a wrong device clock opens nothing. */
import { DAY_MS, SECOND_MS, timeParts } from '@/base/durations';
import { twoDigits } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import { SEASON_SCHEDULE } from '@/cars/cosmetics/rankingSeasons';

export interface RainbowCar {
  readonly id: string;
  readonly name: string;
  readonly gems: number;
}

/** In sale order. */
const CARS: readonly RainbowCar[] = [
  { id: 'rb_a3', name: 'Vier Tres Sedã', gems: 400 },
  { id: 'rb_c180', name: 'Stern C18', gems: 450 },
  { id: 'rb_m5', name: 'Falke Cinco M', gems: 750 },
  { id: 'rb_jetta', name: 'Wolf Jato GL', gems: 400 },
  { id: 'rb_golfr', name: 'Wolf Sete R', gems: 500 },
  { id: 'rb_tiguan', name: 'Wolf Tigra', gems: 400 },
  { id: 'rb_civic', name: 'Tsubasa Si', gems: 400 },
  { id: 'rb_fk8', name: 'Tsubasa Tipo R', gems: 600 },
  { id: 'rb_gr86', name: 'Kaze 86', gems: 450 },
  { id: 'rb_corolla', name: 'Kaze Corola GR', gems: 500 },
  { id: 'rb_evox', name: 'Raijin X', gems: 550 },
  { id: 'rb_wrx', name: 'Hoshi WRX', gems: 550 },
  { id: 'rb_a45', name: 'Stern A45', gems: 550 },
  { id: 'rb_e46', name: 'Falke E46', gems: 650 },
  { id: 'rb_panamera', name: 'Aero Panam', gems: 700 },
  { id: 'rb_evoque', name: 'Lorde Evok', gems: 450 },
  { id: 'rb_hellcat', name: 'Toro Infernal', gems: 650 },
  { id: 'rb_amarok', name: 'Wolf Amarelo V6', gems: 500 },
  { id: 'rb_urus', name: 'Toro U', gems: 800 },
  { id: 'rb_g63', name: 'Stern G', gems: 800 },
];

export const RAINBOW_S1 = {
  season: 's1',
  label: 'RAINBOW · S1',
  start: SEASON_SCHEDULE[0].start,
  end: SEASON_SCHEDULE[0].end,
  /** A car opens every `slotDays` and stays for `visible` such slots. */
  slotDays: 2,
  visible: 3,
  paint: RAINBOW_PAINT.id,
  cars: CARS,
} as const;

/** Takes a model id or its `car:` item, as the functions below do. */
export function rainbowCarEntry(id: string): RainbowCar | null {
  return CARS.find((car) => id === car.id || id === `car:${car.id}`) ?? null;
}

export function isRainbowCar(id: string): boolean {
  return rainbowCarEntry(id) !== null;
}

/** The first three cars open with the season, and the last three close with it. */
export function rainbowWindow(id: string): { index: number; start: number; end: number } | null {
  const car = rainbowCarEntry(id);
  if (!car) return null;
  const { start, end, slotDays, visible } = RAINBOW_S1;
  const index = CARS.indexOf(car);
  const slotMs = slotDays * DAY_MS;
  return {
    index,
    start: index < visible ? start : start + index * slotMs,
    end: index >= CARS.length - visible ? end : start + (visible + index) * slotMs,
  };
}

export function rainbowState(id: string, time = serverNow()): 'soon' | 'sale' | 'gone' | null {
  const sale = rainbowWindow(id);
  if (!sale) return null;
  if (time < sale.start) return 'soon';
  return time < sale.end ? 'sale' : 'gone';
}

/** The time left in its two largest units: "1d 1h", "1h 00min", "5min", "30s". */
export function countdownText(end: number, time = serverNow()): string {
  const leftMs = Math.max(0, end - time);
  const { d, h, m } = timeParts(leftMs);
  if (d > 0) return h > 0 ? `${d}d ${h}h` : `${d}d`;
  if (h > 0) return `${h}h ${twoDigits(m)}min`;
  return m > 0 ? `${m}min` : `${Math.ceil(leftMs / SECOND_MS)}s`;
}
