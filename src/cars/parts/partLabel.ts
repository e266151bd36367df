/** What a body part is called in the player's language. */
import { dataText, uniquePartName } from '@/shell/text/dataTexts';
import { factoryPart } from './factoryKits';
import { type PartKey, partOption, slotOf, UNICA } from './partSlots';

/** An option named with its slot, or a factory part by its own name; empty when there is no such option. */
export function partLabel(slot: PartKey, id: string, model: string): string {
  if (id === UNICA) {
    const part = factoryPart(model, slot);
    return part ? uniquePartName(part.name) : '';
  }
  const option = partOption(slot, id);
  return option ? `${dataText(slotOf(slot).label)} ${dataText(option.name)}` : '';
}
