// wet=1: it has just stopped raining, and the road is soaked.
import type { Setup } from '../race';

export default (({ game: { weather } }, params) => {
  const wet = params.number('wet', 0);
  // The weather would dry it, and on most tiers at once.
  if (wet > 0) Object.defineProperty(weather, 'roadWet', { get: () => wet, set: () => {} });
}) satisfies Setup;
