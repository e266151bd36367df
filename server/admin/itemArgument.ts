// An item that the tool is to give or lend. One that nobody knows would lie in the account without a use.
import { ENGINE_KIT_ITEM } from '@/cars/upgrades/engineKitCode';
import { CATALOGUE } from '../shop/catalogue';
import { nameOfItem } from '../shop/itemNames';
import { unknownName } from './nearNames';

const LISTED: readonly string[] = [ENGINE_KIT_ITEM, ...CATALOGUE.flatMap(({ id, includes = [] }) => [id, ...includes])];

export function itemArgument(argument = ''): string {
  if (!LISTED.includes(argument) && nameOfItem(argument) === argument) throw unknownName('item', argument, LISTED);
  return argument;
}
