// container=caixote: the run brings this one, which then drops beside the car behind the summary.
import type { ContainerTier } from '@/economy/containers/containerRecords';
import type { Setup } from '../race';

export default (async ({ game }, params) => {
  const won = params.text<ContainerTier>('container', 'caixote');
  // The game forgets it with every step that is no summary.
  Object.defineProperty(game.backdrop, 'container', { get: () => won, set: () => {} });
}) satisfies Setup;
