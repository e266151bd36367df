/** How the player has set the seat, and how much the head moves. Kept on the device. */
import { numberIn } from '@/base/fields';
import { clamp } from '@/base/maths';
import { readRecord, readText, writeJson, writeText } from '@/base/storage';
import type { CockpitDirector } from '../director/CockpitDirector';
import { NeckMotion } from './NeckMotion';

const SEAT_KEY = 'corvena.cockpit.pos';
const NECK_KEY = 'corvena.cockpit.neck';
const NECK_PERCENT = 70;

/** Whole steps up, back and wider. */
export interface SeatPosition {
  seatY: number;
  seatZ: number;
  fov: number;
}

/**
 * The bounds passed in are whole numbers, so rounding a number that lies between them cannot step
 * outside.
 */
const step = (value: unknown, min: number, max: number): number => Math.round(numberIn(value, min, max, 0));

function storedPosition(): SeatPosition {
  const { seatY, seatZ, fov } = readRecord(SEAT_KEY);
  return { seatY: step(seatY, -2, 2), seatZ: step(seatZ, -1, 1), fov: step(fov, -1, 2) };
}

function storedNeck(): number {
  // Kept as a percentage: a stored 85 gives 0.85. A missing entry and text that is no number both
  // come out as 0.7, and the clamp holds a stored 250 to 1.
  const percent = Number(readText(NECK_KEY) ?? NECK_PERCENT);
  return clamp((Number.isNaN(percent) ? NECK_PERCENT : percent) / 100, 0, 1);
}

export class SeatAdjustment {
  readonly pos = storedPosition();
  readonly neck = new NeckMotion();

  constructor() {
    this.neck.intensity = storedNeck();
  }
}

export function setPos({ seat }: CockpitDirector, change: Partial<SeatPosition>): void {
  // Changes the one object that `seat.pos` holds, so a partial change leaves the other steps as
  // they are, and the whole record is written each time.
  Object.assign(seat.pos, change);
  writeJson(SEAT_KEY, seat.pos);
}

/** 0 to 1. */
export function setNeck({ seat }: CockpitDirector, intensity: number): void {
  seat.neck.intensity = clamp(intensity, 0, 1);
  // Only whole percents are stored: 0.854 stays in use until the next load, which then reads 85.
  writeText(NECK_KEY, String(Math.round(seat.neck.intensity * 100)));
}
