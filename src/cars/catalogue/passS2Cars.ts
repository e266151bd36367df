/** The three cars of the second season pass. They exist only while the server has them switched on. */

export const S2_NAMES = { s2_kaminari: 'Kaminari V10', s2_albion: 'Albion 7S', s2_cascavel: 'Cascavel V10' } as const;
export const S2_CAR_IDS: readonly string[] = Object.keys(S2_NAMES);

/** Takes a model id or its `car:` item. */
export function isS2Car(value: unknown): boolean {
  return typeof value === 'string' && S2_CAR_IDS.includes(value.replace(/^car:/, ''));
}
