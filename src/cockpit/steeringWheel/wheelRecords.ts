/** What a steering wheel is made from, and what the cabin gets back. */
import type { Group, Mesh } from 'three';
import type { InsertKind } from '../interior/interiorChoice';

export interface WheelSpec {
  /** One of the catalogue's styles; any other builds the racing wheel. */
  style: string;
  /** The rim's leather; colours are 24-bit sRGB numbers. */
  rim: number;
  grip: InsertKind;
  gripColor: number;
  stitch: number;
  /** The stripe at 12 o'clock. */
  marker: number;
  /** Of the hub's strip. */
  trim: 'alu' | 'piano';
}

export interface SteeringWheel {
  /** Placed at the wheel's centre and tilted with the column. */
  readonly mount: Group;
  /** Turns about its own z. */
  readonly spin: Group;
  /** In radians, at full steering. */
  readonly maxTurn: number;
  readonly screen: Mesh | null;
  /** Drives the shift lights. */
  update(rpm: number, limiter: boolean, time: number): void;
}
