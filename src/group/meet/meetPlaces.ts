/** Where the weekly meet is held, what is driven there, and which roadside its venues take up. */
import { qnCircuitOf } from '@/track/circuits';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { MeetPlace, MeetRoom, MeetTrial } from './meetRecords';

export interface Trial {
  readonly prova: MeetTrial;
  /** In metres; 0 where laps or time are counted. */
  readonly goal: number;
}

/** The trial whose venue is the place's pit. */
export const QN_LOCAL_PROVA: Readonly<Record<MeetPlace, Trial>> = {
  postinho: { prova: 'postinho', goal: 1000 },
  arena: { prova: 'drag', goal: 402 },
  kartodromo: { prova: 'kart', goal: 0 },
};

export function trialOfRoom({ local, provas }: Pick<MeetRoom, 'local' | 'provas'>): Trial {
  const { prova, goal } = QN_LOCAL_PROVA[local];
  return { prova, goal: provas.find(({ id }) => id === prova)?.goal || goal };
}

export type VenueKind = 'circuito' | 'drag' | 'posto';

export function venueKindOf(prova: MeetTrial): VenueKind {
  if (qnCircuitOf(prova)) return 'circuito';
  return prova === 'drag' ? 'drag' : 'posto';
}

/** A stretch of the race's road, and the sides (1 right, 2 left) that belong to the venue there. */
export type VenueZone = readonly [from: number, to: number, sides: number];

const RIGHT = 1;
const LEFT = 2;

/** The yard, and the grandstand across the road. */
export function qnVenueZones(kind: VenueKind, goal: number): readonly VenueZone[] {
  if (kind === 'posto') return [[goal + 16, goal + 78, RIGHT]];
  if (kind === 'drag') {
    return [
      [goal + 35, goal + 105, RIGHT],
      [goal - 195, goal + 35, LEFT],
    ];
  }
  return [
    [-67, -7, RIGHT],
    [-75, 115, LEFT],
  ];
}

/** The sides that are taken somewhere in a stretch. On a circuit the zones come back every lap. */
export function qnZoneFlags(zones: readonly VenueZone[], from: number, length: number = CHUNK_LENGTH, lap = 0): number {
  let sides = 0;
  for (const [start, end, taken] of zones) {
    const first = lap > 0 ? Math.floor((from - end) / lap) : 0;
    const last = lap > 0 ? first + 2 : 0;
    for (let nth = first; nth <= last; nth++) {
      if (start + nth * lap < from + length && end + nth * lap > from) sides |= taken;
    }
  }
  return sides;
}
