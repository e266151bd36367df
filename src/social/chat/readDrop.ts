/** Reads the record of a staff giveaway, as the chat, a room and the requests for it send it. */
import { oneOf, type RawRecord } from '@/base/fields';
import { numberOf, wordOf } from '@/online/relay/frameFields';
import type { ChatDrop } from './chatRecords';

export function readDrop(raw: RawRecord): ChatDrop {
  return {
    id: wordOf(raw.id),
    by: wordOf(raw.by),
    kind: oneOf(raw.kind, ['gems'], 'item'),
    amount: numberOf(raw.amount),
    itemName: wordOf(raw.itemName),
    n: numberOf(raw.n),
    c: numberOf(raw.c),
    exp: numberOf(raw.exp),
    state: oneOf(raw.state, ['open'], 'over'),
    minDays: numberOf(raw.minDays),
    minRuns: numberOf(raw.minRuns),
    minKm: numberOf(raw.minKm),
    mine: Boolean(raw.mine),
  };
}
