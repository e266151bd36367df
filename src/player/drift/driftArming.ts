/** Decides at the start of each run whether the tyre model drives it, and answers for the run's drift score. */
import { type CarPerf, normalizePerf } from '@/cars/upgrades/carPerf';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { InputHub } from '../input/InputHub';
import { setActionEnabled } from '../input/keyBindings';
import type { PlayerCar } from '../PlayerCar';
import { DriftModel } from './DriftModel';
import { paintDriftBest } from './DriftScoreHud';
import { DRIFT_MODEL_TUNING, type DriftAssistId } from './driftModelTuning';

/** Answers the upgrades to drive with: a run that is `forced` to drift lends the car drift tyres. */
export function armDriftModel(
  car: PlayerCar,
  input: Pick<InputHub, 'handbrakeOn'>,
  allowed: boolean,
  perf: CarPerf,
  forced = false,
): CarPerf {
  const armed = forced || (allowed && switchOn('drift2'));
  input.handbrakeOn = armed;
  car.drift2 = armed ? new DriftModel() : null;
  if (!forced || perf.tire === 'drift') return perf;
  return normalizePerf({ ...perf, tire: 'drift', tireOwn: [...perf.tireOwn, 'drift'] });
}

/** The points of the run's saved chains, and with `live` those of the chain under way. */
export function driftScore({ drift2 }: PlayerCar, live = false): number {
  return drift2 ? Math.round(drift2.chain.banked + (live ? drift2.chain.points : 0)) : 0;
}

export function driftSpinning({ drift2 }: PlayerCar): boolean {
  return drift2?.spin360 ?? false;
}

/** The run's best drift and its 360s, on the summary. */
export function showDriftResults({ drift2 }: PlayerCar): void {
  paintDriftBest(drift2?.chain.best ?? 0, drift2?.spin.spins ?? 0);
}

export function driftAssistFor(device: keyof typeof DRIFT_MODEL_TUNING.ajuda): DriftAssistId {
  return DRIFT_MODEL_TUNING.ajuda[device];
}

/** Call it at the start and whenever the launch switches change. */
export function syncHandbrakeKey(): void {
  setActionEnabled('handbrake', switchOn('drift2'));
}
