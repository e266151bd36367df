/** Who sits in one car. */
import type { AvatarRecord } from '@/social/avatar/avatarRecord';

export type RiderSeat = 'front' | 'rearR' | 'rearL';

export interface CrewRider {
  id: number;
  name: string;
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
