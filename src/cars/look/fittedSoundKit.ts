/** The sound kit that a car really carries, which the page's switch decides too. The server knows only the codes. */
import { switchOn } from '@/shell/launch/launchSwitches';
import type { LookExtras } from './carLook';
import { KIT_SLOT, soundKitColor, soundKitSlot, turboLevelOf } from './soundKits';

type KitLook = Pick<LookExtras, 'sx' | 'sxc'> | null | undefined;

/** Nothing while the kits are switched off. */
function fittedKit(look: KitLook): string | undefined {
  return switchOn('escape2') ? look?.sx : undefined;
}

export const flameKitOf = (look: KitLook) => soundKitSlot(fittedKit(look), KIT_SLOT.flame);
export const lookEcuCode = (look: KitLook) => soundKitSlot(fittedKit(look), KIT_SLOT.ecu);
export const lookTurboCode = (look: KitLook) => soundKitSlot(fittedKit(look), KIT_SLOT.turbo);
export const lookFilterCode = (look: KitLook) => soundKitSlot(fittedKit(look), KIT_SLOT.filter);
export const lookTurboLevel = (look: KitLook) => turboLevelOf(fittedKit(look));

/** The parts show only with a turbo level, and so do their colours. */
export function lookKitColors(look: KitLook): { filter: number | null; turbo: number | null } {
  const colors = lookTurboLevel(look) > 0 ? look?.sxc : undefined;
  return { filter: soundKitColor(colors, 'filter'), turbo: soundKitColor(colors, 'turbo') };
}
