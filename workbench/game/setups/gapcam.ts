// gapcam=1: the race is filmed from the pole. gapcam=back: and back down the road. gapcam=off: the pole is on the car.
import { GAPCAM_DEFAULT, GAPCAM_THEMES } from '@/cars/look/accessoryCodes';
import { gapcam, neededGapcam } from '@/cockpit/gapcam/gapcamLoader';
import { setLook } from '@/player/model/carModelSlot';
import type { Setup } from '../race';

const LOOKS_FOR_S = 1;

export default (async (drive, params) => {
  const { account, accessories, look, player, rig } = drive.game;
  const view = params.text('gapcam', '1');
  Object.defineProperty(account, 'owned', { value: ['acc:gapcam', ...GAPCAM_THEMES.map(({ item }) => item)] });
  look.gc ??= GAPCAM_DEFAULT;
  setLook(player, look);
  neededGapcam();
  await drive.until(() => gapcam.module !== null);
  if (accessories.gapUi.camOn !== (view !== 'off')) accessories.gapUi.toggle();
  await drive.until(() => rig.inGap || view === 'off');
  if (view !== 'back') return;
  // The first look back is the chase's, the second the pole's.
  for (const type of ['keydown', 'keyup', 'keydown']) {
    dispatchEvent(new KeyboardEvent(type, { code: 'KeyC' }));
    await drive.advance(LOOKS_FOR_S / 2);
  }
}) satisfies Setup;
