// cockpit=1: the player drives from inside. cockpit=mirror or cockpit=shoulder: and looks back that way. In the menu,
// cockpit=wheel, seats, leather, stitch, trim, leds, details or driver: the garage's tab for the cabin, at that section.
import { CockpitDirector } from '@/cockpit/director/CockpitDirector';
// Downloads take real time, and would be late on the workbench's clock.
import '@/cockpit/interior/InteriorPanel';
import '@/cockpit/passengers/passengerKit';
import type { Drive } from '../Drive';
import type { Setup } from '../race';

const LOOKS_FOR_S = 1;
const FLIES_FOR_S = 3;

async function sitInGarage(drive: Drive, { preview }: CockpitDirector, section: string): Promise<void> {
  for (const button of ['#btn-garage', '#garage [data-tab="interior"]', `#garage [data-sec="${section}"]`]) {
    await drive.until(() => document.querySelector(button));
    document.querySelector<HTMLElement>(button)?.click();
  }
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
  game.cockpit ??= new CockpitDirector(game);
  const { cockpit } = game;
  if (game.state === 'menu') {
    await sitInGarage(drive, cockpit, view);
    return;
  }
  cockpit.setEnabled(true);
  await drive.until(() => cockpit.shown);
  if (view !== '1') await lookBack(drive, cockpit, view);
}) satisfies Setup;
