/** The renderer knows nothing of cars, so whoever sets its tier does it here, where the cars' fog follows. */
import type { GameRenderer } from '@/render/GameRenderer';
import { setQuality } from '@/render/renderQuality';
import { setLiteFog } from './fogThinning';

export function setRenderTier(renderer: GameRenderer, tier: GameRenderer['quality']): void {
  setLiteFog(tier === 'low');
  setQuality(renderer, tier);
}
