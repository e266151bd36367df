/** The player's nitro colour. It is a setting, not part of the saved look, and joins the look only when that is sent. */
import { isOneOf } from '@/base/fields';
import type { LookExtras } from '@/cars/look/carLook';
import { NITRO_COLOR_IDS, NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { switchOn } from '@/shell/launch/launchSwitches';
import { findById } from './colorTable';

const DEFAULT_COLOR = 'blue';

let chosenColor = DEFAULT_COLOR;

export function setChosenNitroColor(id: string): void {
  chosenColor = id;
}

export function withNitroColor<Look extends LookExtras>(look: Look): Look {
  return switchOn('corNitro') ? { ...look, nc: chosenColor } : look;
}

/** The colour of another player's flame. */
export function nitroColorOfLook<Fallback>(look: LookExtras | null | undefined, fallback: Fallback): string | Fallback {
  const id = look?.nc;
  return switchOn('corNitro') && isOneOf(id, NITRO_COLOR_IDS) ? id : fallback;
}

/** The colour that a player who asks for `id` gets. */
export function nitroColorFor(id: string, owned: readonly string[]): string {
  const color = findById(NITRO_COLORS, id);
  const usable = color && (!color.item || (switchOn('corNitro') && owned.includes(color.item)));
  return usable ? id : DEFAULT_COLOR;
}
