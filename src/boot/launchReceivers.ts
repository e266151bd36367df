/** Connects the launch object to the rooms that keep switches of their own, which the shell may not import. */
import { setProgCars } from '@/cars/owned/carProgression';
import {
  carriolaOn,
  setCarriolaFlag,
  setEscapeKitsFlag,
  setNitroColorFlag,
  setS2Cars,
} from '@/cars/owned/lookSwitches';
import { applyBasicPartsFlag } from '@/cars/parts/basicParts';
import { applyEconomySwitches } from '@/economy/economySwitches';
import { applyIaFlags } from '@/online/aiOpponents';
import { applyStyleMetrics } from '@/player/recorders/styleMetrics';
import { registerLaunchReceivers } from '@/shell/launch/launchConfig';
import { applyStreamerFlags } from '@/site/streamerSwitches';

/** The start calls this before the first launch request. */
export function installLaunchReceivers(): void {
  registerLaunchReceivers([
    ({ s2 }) => setS2Cars(s2 === true),
    ({ carriola }) => switchCarriola(carriola === true),
    setNitroColorFlag,
    applyBasicPartsFlag,
    setProgCars,
    applyIaFlags,
    applyStyleMetrics,
    ({ escape2 }) => setEscapeKitsFlag(escape2 === true),
    applyEconomySwitches,
    applyStreamerFlags,
  ]);
}

/** Answers whether the kart's switch changed. */
function switchCarriola(on: boolean): boolean {
  const was = carriolaOn();
  setCarriolaFlag(on);
  return carriolaOn() !== was;
}
