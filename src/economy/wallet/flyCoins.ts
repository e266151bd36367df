/**
 * Lets coins and gems fly out of what was pressed. They are an ornament: when they cannot be downloaded, the words and
 * the wallet have told it all the same.
 */
import { type StageOptions, stageOptions } from '@/scenery/stages/stageOptions';
import type { RewardFly } from './rewardFly';

type Flight = Omit<RewardFly, keyof StageOptions>;

/** @param stillShown asked again after the download */
export async function flyCoins(flight: Flight, stillShown = () => true): Promise<void> {
  if (!flight.gold && !flight.gems) return;
  const coins = await import('./rewardFly').catch(() => null);
  if (coins && stillShown()) await coins.flyRewards({ ...stageOptions(), ...flight });
}

/** To the toast that has just told of them. */
export async function flyToToast(money: Pick<Flight, 'gold' | 'gems'>, from: Flight['from']): Promise<void> {
  const to = [...document.querySelectorAll('.toast-item')].at(-1);
  if (to) await flyCoins({ ...money, from, to });
}
