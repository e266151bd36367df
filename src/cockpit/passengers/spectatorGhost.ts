/**
 * Loads what seats people in a car, and builds the ghost that a player is while they watch another's race from inside
 * the car.
 */
import type { Object3D } from 'three';
import { LazyModule } from '@/base/loading/LazyModule';
import type { SeatSpot } from '@/cars/cabin/seatPlan';
import { settledWithin } from '@/render/warmup/timeLimit';
import { passageirosOn } from '@/shell/launch/launchSwitches';
import type { PassengerSignals } from './doll/dollRecords';
import type { GhostRider } from './GhostRider';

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

export type PassengerKit = typeof import('./passengerKit');

/** Callers ask in every frame, so a failed download must not be repeated at once. */
const RETRY_MS = 30_000;
/** The camera sits where the head would be. Never 0, which has no inverse. */
const NO_HEAD = 1e-4;
/** A watcher feels nothing of the road. */
const QUIET_SIGNALS: PassengerSignals = Object.freeze({ speedK: 0 });

const kit = new LazyModule(() => import('./passengerKit'));
let nextTry = 0;

/** Null until it has been downloaded, which the first call starts. */
export function loadPassengerKit(): PassengerKit | null {
  if (!kit.module && performance.now() >= nextTry) void download();
  return kit.module;
}

/** For whoever would rather wait a little than build the people in full view. Null when the download has failed. */
export async function passengerKitWithin(patienceMs: number): Promise<PassengerKit | null> {
  if (!kit.module) await settledWithin(kit.load(), patienceMs);
  return kit.module;
}

async function download(): Promise<void> {
  nextTry = Number.POSITIVE_INFINITY;
  await kit.load();
  if (kit.module) return;
  console.warn('passageiros: não carregou');
  nextTry = performance.now() + RETRY_MS;
}

export const specGhostFactory: SpectatorGhostFactory = ({ root, seat }) => {
  const loaded = passageirosOn() && seat ? loadPassengerKit() : null;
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
