/** Hands the launch object to the rooms that keep more of it than a switch, which the shell may not import. */
import { rememberKeptParts } from '@/cars/parts/basicParts';
import { takeGoldPricesEnd } from '@/economy/goldPrices';
import { applyIaFlags } from '@/online/aiOpponents';
import { applyStyleMetrics } from '@/player/recorders/styleMetrics';
import { registerLaunchReceivers } from '@/shell/launch/launchConfig';
import { applyStreamerFlags } from '@/site/streamerSwitches';

/** The start calls this before the first launch request. */
export function installLaunchReceivers(): void {
  registerLaunchReceivers([rememberKeptParts, applyIaFlags, applyStyleMetrics, takeGoldPricesEnd, applyStreamerFlags]);
}
