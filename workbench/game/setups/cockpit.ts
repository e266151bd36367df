// cockpit=1: the player drives from inside. cockpit=mirror or cockpit=shoulder: and looks back that way. In the menu,
// cockpit=overview, wheel, seats, leather, trim, leds, details or driver: the garage shows that of the cabin.
import { elById } from '@/base/dom/elements';
import { cockpitHost } from '@/cockpit/cockpitHost';
import { CockpitDirector } from '@/cockpit/director/CockpitDirector';
// A download takes real time, and would be late on the workbench's clock.
import '@/cockpit/passengers/passengerKit';
import type { PreviewFocus } from '@/cockpit/view/cabinShots';
import type { Drive } from '../Drive';
import type { Setup } from '../race';

const LOOKS_FOR_S = 1;
const FLIES_FOR_S = 3;

async function sitInGarage(drive: Drive, { preview }: CockpitDirector, focus: PreviewFocus): Promise<void> {
  elById('btn-garage').click();
  await drive.until(() => document.getElementById('garage')?.classList.contains('hidden') === false);
  Object.assign(preview, { on: true, focus });
  await drive.until(() => preview.active);
  await drive.advance(FLIES_FOR_S);
}

async function lookBack(drive: Drive, { back }: CockpitDirector, view: string): Promise<void> {
  back.mode = view === 'mirror' ? 'shoulder' : 'mirror';
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyC' }));
  await drive.advance(LOOKS_FOR_S);
}

export default (async (drive, params) => {
  const { game } = drive;
  const view = params.text('cockpit', '1');
  game.cockpit ??= new CockpitDirector(cockpitHost(game));
  const { cockpit } = game;
  if (game.state === 'menu') {
    await sitInGarage(drive, cockpit, view as PreviewFocus);
    return;
  }
  cockpit.setEnabled(true);
  await drive.until(() => cockpit.shown);
  if (view !== '1') await lookBack(drive, cockpit, view);
}) satisfies Setup;
