/** The place of the custom camera in its tab. The panel itself is downloaded when that tab is first shown. */
import { lazyUi } from '@/base/loading/lazyUi';
import { block } from '../rows/rowKinds';

export const CAMERA_BLOCK = block('cam-custom', (root, game) => {
  const panel = lazyUi(
    () => import('./CameraCustomUi'),
    ({ CameraCustomUi }) => new CameraCustomUi(root, game),
  );
  return { show: () => void panel.warm(), paint: () => panel.inst?.refresh() };
});
