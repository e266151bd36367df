/** What a won item is called. No shop has a text for it, but its kind and its colour each have a name. */
import { isOneOf, keysOf } from '@/base/fields';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { findById } from './colorTable';
import { type EventLook, eventNeon, eventPaint } from './eventLooks';
import { eventLookText } from './eventLookText';
import { EXCL_TRAILS } from './trails';

registerTexts({
  'gar.prize.paint': 'Pintura {name}',
  'gar.prize.neon': 'Neon {name}',
  'gar.prize.trail': 'Rastro {name}',
  'gar.prize.nitro': 'Nitro {name}',
});

const earned = (look: EventLook | null) => look && eventLookText(look, 'n');
const plain = (entry?: { name: string } | null) => entry && dataText(entry.name);

/** Nothing for what is sold. */
const WON = {
  paint: (id) => earned(eventPaint(id)),
  neon: (id) => earned(eventNeon(id)),
  trail: (id) => plain(findById(EXCL_TRAILS, id)),
  nitro: (id) => plain(NITRO_COLORS.find((colour) => colour.excl && colour.id === id)),
} satisfies Record<string, (id: string) => string | null | undefined>;

/** @param name the server's, which is for every other item */
export function prizeName(item: string, name: string): string {
  const [kind, id = ''] = item.split(':');
  if (!isOneOf(kind, keysOf(WON))) return dataText(name);
  const own = WON[kind](id);
  return own ? tr(`gar.prize.${kind}`, { name: own }) : dataText(name);
}
