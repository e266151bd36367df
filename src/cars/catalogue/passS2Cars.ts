/** The three cars of the second season pass. They exist only while the server has them switched on. */
import { FlagCache } from '@/shell/launch/flagCache';

export const S2_NAMES = { s2_kaminari: 'Kaminari V10', s2_albion: 'Albion 7S', s2_cascavel: 'Cascavel V10' } as const;
export const S2_CAR_IDS: readonly string[] = Object.keys(S2_NAMES);

/** Trusted for a month, so that a player who comes back offline still finds the car in the garage. */
export const CAR_SWITCH_TRUST_MS = 30 * 86_400_000;

const s2Switch = new FlagCache('corvena.s2cars', CAR_SWITCH_TRUST_MS);

/** Takes a model id or its `car:` item. */
export function isS2Car(value: unknown): boolean {
  return typeof value === 'string' && S2_CAR_IDS.includes(value.replace(/^car:/, ''));
}

export function s2CarsOn(): boolean {
  return s2Switch.get('on');
}

export function setS2Cars(on: boolean): void {
  if (on) s2Switch.set({ on });
  else s2Switch.clear();
}

export function s2CarUsable(id: string, owned: readonly string[]): boolean {
  return isS2Car(id) && s2CarsOn() && owned.includes(`car:${id}`);
}

export function ownedS2Cars(owned: readonly string[]): string[] {
  return S2_CAR_IDS.filter((id) => s2CarUsable(id, owned));
}
