/** The two closed circuits of the weekly meet. A lap is made of whole chunks, and turns once around. */
import type { MeetTrial } from '@/group/meet/meetRecords';
import { CHUNK_LENGTH } from './routeModel';

export interface CircuitSegment {
  /** Where in the lap it starts. */
  readonly at: number;
  readonly len: number;
  /** Curvature: `turn / len`, per metre. */
  readonly k: number;
  readonly turn: number;
}

export interface CircuitDef {
  readonly id: 'kart' | 'quadradao';
  readonly name: string;
  readonly lap: number;
  readonly segs: readonly CircuitSegment[];
  /** The stretch beside the pit, from the line. */
  readonly pitFrom: number;
  readonly pitTo: number;
}

type Stretch = readonly [chunks: number, turn: number];

const QUARTER = Math.PI / 2;
const WIGGLE = Math.PI / 6;
/** Half of the kart track's lap: two corners with a chicane between them. */
const KART_HALF: readonly Stretch[] = [
  [4, 0],
  [8, QUARTER],
  [3, -WIGGLE],
  [3, WIGGLE],
  [8, QUARTER],
  [4, 0],
];
const SQUARE: readonly Stretch[] = [
  [2, 0],
  [7, QUARTER],
  [3, 0],
  [7, QUARTER],
  [3, 0],
  [7, QUARTER],
  [3, 0],
  [7, QUARTER],
  [1, 0],
];

function lapOf(stretches: readonly Stretch[]): Pick<CircuitDef, 'lap' | 'segs'> {
  let lap = 0;
  const segs = stretches.map(([chunks, turn]) => {
    const at = lap;
    const len = chunks * CHUNK_LENGTH;
    lap += len;
    return { at, len, k: turn / len, turn };
  });
  return { lap, segs };
}

export const CIRCUITS = {
  kart: { id: 'kart', name: 'Kartódromo', ...lapOf([...KART_HALF, ...KART_HALF]), pitFrom: -190, pitTo: 150 },
  quadradao: { id: 'quadradao', name: 'Quadradão', ...lapOf(SQUARE), pitFrom: -60, pitTo: 60 },
} as const satisfies Record<string, CircuitDef>;

/** Where a trial is driven, unless it is on the open road. */
export function qnCircuitOf(prova: MeetTrial): CircuitDef | null {
  if (prova === 'kart') return CIRCUITS.kart;
  return prova === 'drift' ? CIRCUITS.quadradao : null;
}

export function circuitCurves({ segs }: CircuitDef): CircuitSegment[] {
  return segs.filter(({ k }) => k !== 0);
}
