/** Who sits in one car. */
import { asRecord, isFiniteNumber, type RawRecord, textOr } from '@/base/fields';
import { type AvatarRecord, sanitizeAvatar } from '@/social/avatar/avatarRecord';

/** In the order in which riders take them. */
export const RIDER_SEATS = ['front', 'rearR', 'rearL'] as const;
export type RiderSeat = (typeof RIDER_SEATS)[number];

export interface CrewRider {
  id: number;
  name: string;
  /** The rider's own figure, if there is one. */
  av: AvatarRecord | null;
  seat: RiderSeat;
  /** The voice prop in hand; empty for none. */
  vz: string;
}

export interface RideCrew {
  driverId: number;
  driverName: string;
  driverAv: AvatarRecord | null;
  driverVz: string;
  riders: CrewRider[];
}

/** What the relay tells about a shared car. */
export interface RidersNews {
  crew: RideCrew;
  /** The driver has left. */
  gone: boolean;
  /** The driver was cut off, and is waited for. */
  wait: boolean;
  /** The player was shown out. */
  kicked: boolean;
  /** The player left through the roof. */
  ej: boolean;
}

const LONGEST_NAME = 24;
const VOICE_PROP = /^[a-z]{1,12}$/;

const idOf = (value: unknown): number => (isFiniteNumber(value) ? value : 0);
const nameOf = (value: unknown): string => textOr(value, LONGEST_NAME, '');
const propOf = (value: unknown): string => (typeof value === 'string' && VOICE_PROP.test(value) ? value : '');

export function readRiders(raw: RawRecord): RidersNews {
  const { gone, wait, kicked, ej } = raw;
  return {
    crew: rideCrewFrom(raw),
    gone: Boolean(gone),
    wait: Boolean(wait),
    kicked: Boolean(kicked),
    ej: Boolean(ej),
  };
}

export function rideCrewFrom({ d, dn, dav, dvz, list }: RawRecord): RideCrew {
  const riders = Array.isArray(list) ? list.slice(0, RIDER_SEATS.length) : [];
  return {
    driverId: idOf(d),
    driverName: nameOf(dn),
    driverAv: sanitizeAvatar(dav),
    driverVz: propOf(dvz),
    riders: riders.map((rider, index) => {
      const { id, name, av, vz } = asRecord(rider);
      return { id: idOf(id), name: nameOf(name), av: sanitizeAvatar(av), seat: RIDER_SEATS[index], vz: propOf(vz) };
    }),
  };
}
