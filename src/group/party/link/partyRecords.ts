/** The door for what the party service sends: read field by field, and trusted from then on. */
import { readNameLine } from '@/account/tags/nameLine';
import { asRecord, isOneOf, oneOf, type RawRecord } from '@/base/fields';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { NAMELESS, numberOf, recordsOf, sentenceOf, wholeUpTo, wordOf } from '@/online/relay/frameFields';
import { RACE_MODES } from '@/online/relay/relayRecords';
import { ROOM_NUMBERS } from '@/online/roomCode';
import { SQUAD_MODE_IDS } from '../../squad/squadModes';
import { PARTY_PLACES } from '../partyCode';
import type { PartyGo, PartyMember, PartyState } from './PartyClient';

const MOST = { members: 8, size: 16, room: ROOM_NUMBERS.last } as const;

/** Null when it says that the player is in no party. */
export function readPartyState(raw: RawRecord): PartyState | null {
  const code = wordOf(raw.code);
  if (!code) return null;
  const { mode } = asRecord(raw.sel);
  return {
    code,
    leader: numberOf(raw.leader),
    me: numberOf(raw.me),
    max: wholeUpTo(raw.max, MOST.members) || PARTY_PLACES,
    members: recordsOf(raw.members, MOST.members).map(readMember),
    sel: isOneOf(mode, SQUAD_MODE_IDS) ? { mode } : undefined,
    note: sentenceOf(raw.note) || undefined,
  };
}

function readMember(raw: RawRecord): PartyMember {
  return {
    ...readNameLine(raw),
    id: numberOf(raw.id),
    name: wordOf(raw.name, NAMELESS),
    look: sanitizeLook(raw.look, lookSwitches()),
    lead: Boolean(raw.lead),
    ready: Boolean(raw.ready),
    busy: Boolean(raw.busy),
    off: Boolean(raw.off),
    guest: Boolean(raw.guest),
    voice: Boolean(raw.voice),
  };
}

/** Null for a trip to somewhere that this game does not know. */
export function readPartyGo(raw: RawRecord): PartyGo | null {
  const { mode } = raw;
  const key = wordOf(raw.key);
  if (!key || !isOneOf(mode, SQUAD_MODE_IDS)) return null;
  return {
    key,
    n: wholeUpTo(raw.n, MOST.members) || 1,
    mode,
    size: wholeUpTo(raw.size, MOST.size) || undefined,
    race: oneOf(raw.race, RACE_MODES, undefined),
    role: oneOf(raw.role, ['lead'], undefined),
    wait: Boolean(raw.wait),
    room: wholeUpTo(raw.room, MOST.room) || undefined,
    pw: wordOf(raw.pw) || undefined,
  };
}
