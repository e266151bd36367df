/** Keeps the charm under the rear-view mirror the one that the player has chosen. */
import { clamp } from '@/base/maths';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { a11yState } from '@/shell/a11y/a11yState';
import { switchOn } from '@/shell/launch/launchSwitches';
import { CharmPendulum, fitCharmSwing } from '../charms/CharmPendulum';
import { charmOrNone } from '../charms/charmCatalogue';
import type { CockpitDirector } from './CockpitDirector';
import { styleFor } from './interiorStyle';

/** In the mirror's frame. */
const HOOK = [0.04, -0.033, 0] as const;
const SHADERS_PATIENCE_MS = 3000;

/** After a new choice, and for every new cabin. */
export function syncCharm(director: CockpitDirector): void {
  const { cabin, choices, game } = director;
  if (!cabin.parts) return;
  const { model } = game.look;
  const id = switchOn('enfeites') ? charmOrNone(styleFor(director, model).charm) : 'none';
  if (id === (choices.charm?.id ?? 'none')) return;
  choices.charm?.dispose();
  choices.charm = null;
  if (id === 'none') return;

  const { mirror, root, layout } = cabin.parts;
  const charm = new CharmPendulum(id);
  charm.calm = a11yState.reduceMotion;
  charm.group.position.set(...HOOK);
  mirror.add(charm.group);
  if (!isCarriola(model)) fitCharmSwing(charm, root, (y) => windscreenZ(layout, y));
  choices.charm = charm;
  void prepareObject(game.renderer, charm.group, SHADERS_PATIENCE_MS, { framewise: true });
}

/** The charm swings behind the glass, and not through it. */
function windscreenZ({ wsBase, wsTop, dy }: CabinFrame, y: number): number {
  const rise = wsTop.y - wsBase.y;
  const share = clamp((y - dy - wsBase.y) / (rise < 1e-6 ? 1 : rise), 0, 1);
  return wsBase.z + (wsTop.z - wsBase.z) * share;
}
