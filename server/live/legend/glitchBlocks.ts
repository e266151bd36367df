// Where a solo run meets a glitch zone. Its game asks block by block. What was drawn is stored before it is told, so
// asking again changes nothing, and a claim can be held against it.
import { firstOpenDay } from '@/account/runs/runRules';
import { brasiliaDay } from '@/base/brasilia';
import type { GlitchZone } from '@/live/legend/legendRecords';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import type { BackEnd } from '../../BackEnd';
import { takeCall } from '../../store/staffCalls';

const { every, chance, signs: SIGNS_M, length, ghost, ghostCrash, peeksDay } = LENDA_TUNING.glitch;

interface Asker {
  accountId: number;
  /** The id of the run's ticket. */
  ticket: string;
}

/** A zone with its warnings, somewhere in block `k`. */
export function placeZone({ random }: BackEnd, k: number): Pick<GlitchZone, 'signs' | 'start' | 'end'> {
  const signs = k * every + random.below(every - SIGNS_M - length);
  return { signs, start: signs + SIGNS_M, end: signs + SIGNS_M + length };
}

export function zoneOf({ store }: BackEnd, { accountId, ticket }: Asker, k: number): GlitchZone | null {
  const [zone] = store.column<GlitchZone | null>`
    SELECT zone FROM glitch_blocks WHERE account_id = ${accountId} AND ticket = ${ticket} AND k = ${k}`;
  return zone ?? null;
}

/** Answers false when the zone's gems have been claimed before. The kept answer of that claim may be gone. */
export function takeZoneGems({ store }: BackEnd, { accountId, ticket }: Asker, k: number): boolean {
  return (
    store.run`
      UPDATE glitch_blocks SET gems_taken = 1
      WHERE account_id = ${accountId} AND ticket = ${ticket} AND k = ${k} AND NOT gems_taken` > 0
  );
}

/** The zone of a block that the run has not reached. A player may ask for so many blocks a day; the rest are empty. */
export function askForBlock(backEnd: BackEnd, asker: Asker, k: number): GlitchZone | null {
  const { store, clock } = backEnd;
  const { accountId, ticket } = asker;
  const day = brasiliaDay(clock.now());
  const asked = store.count`SELECT COUNT(*) FROM glitch_blocks WHERE account_id = ${accountId} AND day = ${day}`;
  const isKnown = store.count`
    SELECT COUNT(*) FROM glitch_blocks WHERE account_id = ${accountId} AND ticket = ${ticket} AND k = ${k}`;
  if (isKnown) return zoneOf(backEnd, asker, k);
  const zone = calledZone(backEnd, accountId, k) ?? (asked < peeksDay ? drawZone(backEnd, k) : null);
  store.insert('glitch_blocks', { accountId, ticket, k, day, zone });
  return zone;
}

function drawZone(backEnd: BackEnd, k: number): GlitchZone | null {
  const { random } = backEnd;
  if (random.fraction() >= chance) return null;
  const hasGhost = random.fraction() < ghost;
  return { k, ...placeZone(backEnd, k), ghost: hasGhost, crash: hasGhost && random.fraction() < ghostCrash };
}

/** One that the staff has called to the player has a duel, so that all of it can be seen. */
function calledZone(backEnd: BackEnd, accountId: number, k: number): GlitchZone | null {
  let zone: GlitchZone | null = null;
  takeCall(backEnd, 'glitch', (called) => {
    if (called === accountId) zone = { k, ...placeZone(backEnd, k), ghost: true, crash: false };
    return zone !== null;
  });
  return zone;
}

export function forgetOldBlocks({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM glitch_blocks WHERE day < ${firstOpenDay(clock.now())}`;
}
