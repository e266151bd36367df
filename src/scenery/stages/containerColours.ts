/** The colour that marks a container's tier, in the 3D scenes and on the page. */
import type { ContainerTier } from '@/economy/containers/containerRecords';

export const CX_TIER_COLORS: Readonly<Record<ContainerTier, string>> = {
  mochila: '#9fb3c8',
  caixote: '#3fa7ff',
  container: '#b46cff',
  cheio: '#ffb02e',
};
