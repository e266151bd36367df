/** Who sits in whose car. */

export interface RideCrew {
  driverId: number;
  driverName: string;
  riders: { id: number; name: string; seat: 'front' | 'rearR' | 'rearL' }[];
}
