/** The newer cosmetics are released by two switches. Until then only their owners see them. */
import { themeLineOf } from '@/cars/cosmetics/themeLines';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { OwnedList } from './ownedItems';

const LATER_THEMES = /:(gelo|inferno|galaxia)$|^(paint|neon):col_/;

function isThemeItem(item: string): boolean {
  return themeLineOf(item) !== null || LATER_THEMES.test(item);
}

export function p2ItemShown(item: string, owned: OwnedList): boolean {
  return owned.includes(item) || (isThemeItem(item) ? switchOn('perso2Temas') : switchOn('perso2'));
}
