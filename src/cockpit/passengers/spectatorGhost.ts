/** The ghost that a player is while they watch another's race from inside the car. */
import type { Object3D } from 'three';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { PassengerSignals } from './doll/dollRecords';
import type { GhostRider } from './GhostRider';
import { loadPassengerKit } from './passengerKitLoader';

export interface SpectatorGhost {
  update(dt: number): void;
  dispose(): void;
}

export type SpectatorGhostFactory = (place: {
  /** The cabin. */
  root: Object3D;
  /** The player's own, where the car has one for them. */
  seat: SeatSpot | null;
}) => SpectatorGhost | null;

/** The camera sits where the head would be. Never 0, which has no inverse. */
const NO_HEAD = 1e-4;
/** A watcher feels nothing of the road. */
const QUIET_SIGNALS: PassengerSignals = Object.freeze({ speedK: 0 });

export const specGhostFactory: SpectatorGhostFactory = ({ root, seat }) => {
  const loaded = switchOn('passageiros') && seat ? loadPassengerKit() : null;
  if (!loaded || !seat) return null;
  let rider: GhostRider;
  try {
    rider = new loaded.GhostRider(seat);
  } catch (error) {
    console.warn('fantasma do carona: não montou', error);
    return null;
  }
  const { rig } = rider.doll;
  rig.head.scale.setScalar(NO_HEAD);
  root.add(rig.root);
  rider.setCount(1);
  return {
    update: (dt) => rider.update(dt, QUIET_SIGNALS, true),
    dispose: () => rider.dispose(),
  };
};
