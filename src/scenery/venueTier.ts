/** How rich a venue or a backdrop of the lobby is built. */
export type VenueTier = 'micro' | 'low' | 'mid' | 'high';

export function isRich(tier: VenueTier): boolean {
  return tier === 'mid' || tier === 'high';
}
