/** When the view from inside the car comes into the game: its gate with the server's switch, the rest on demand. */
import { onBootMark } from '@/base/perfLog';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { renderSettings } from '@/settings/settingsEntry';
import { switchOn } from '@/shell/launch/launchSwitches';
import { CockpitGate } from './CockpitGate';
import { bindCockpitKeys, mountCockpitButton } from './cockpitButton';
import { tellCockpit } from './crew/crewNow';
import type { CockpitDirector } from './director/CockpitDirector';

/** The menu comes first, also for whoever drives from inside. */
const AFTER_MENU_MS = 300;

/** At the start, when the server switches something, and on every return to the menu. */
export function setupCockpit(game: Game): void {
  if (!switchOn('cockpit') || game.state === 'running') return;
  game.ckGate ??= createGate(game);
  if (game.ckGate.on && !game.cockpit) loadAfterMenu(game.ckGate);
}

function createGate(game: Game): CockpitGate {
  const gate = new CockpitGate({
    account: game.account,
    make: () => makeCockpit(game),
    toast: (message) => showToast(game.hud, message),
  });
  const paintButton = mountCockpitButton(gate);
  gate.onChange = () => {
    paintButton();
    renderSettings(game);
  };
  game.enfeites.horn = () => gate.hornFor(game.look.model);
  bindCockpitKeys(gate);
  gate.onUser();
  return gate;
}

/** A load that has begun is shared, and one that failed begins anew. */
function loadAfterMenu(gate: CockpitGate): void {
  const load = () => void gate.load().catch(() => {});
  onBootMark((name) => {
    if (name === 'menu') setTimeout(load, AFTER_MENU_MS);
  });
}

async function makeCockpit(game: Game): Promise<CockpitDirector> {
  const { CockpitDirector } = await import('./director/CockpitDirector');
  game.cockpit ??= new CockpitDirector(game);
  tellCockpit(game);
  return game.cockpit;
}
