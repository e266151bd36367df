// What a member of the staff sees of a player, and what their role lets them do about it.
import { type EquipeLook, type MuteRecord, SILENCE_KINDS } from '@/social/staff/staffRecords';
import { type Account, findAccountById } from '../../account/accounts';
import { removedNameOf } from '../../account/profile/formerNames';
import type { BackEnd } from '../../BackEnd';
import { openReportsOf } from '../../online/reports';
import { type Actor, guardOf, isAdministration, mayUndo } from './ranks';
import { endOf, isSuspended, type Silence, silenceOf } from './silences';
import { historyOf } from './staffLog';
import { warningsOf } from './warnings';

/**
 * The look at a name that finds no account. Flags are off and lists empty, so it has the shape of
 * a real look; the caller adds the name that was asked for.
 */
export const NOBODY: Omit<EquipeLook, 'name'> = {
  found: false,
  guard: '',
  mutes: {},
  chatBan: false,
  suspended: false,
  nameBlocked: false,
  openReports: 0,
  canRename: false,
  warns: [],
  canUnwarn: false,
  hist: [],
};

export function lookAt(backEnd: BackEnd, actor: Actor, target: Account): EquipeLook {
  const { id, name, nameBlocked } = target;
  const nameOf = (byId: number | null) => (byId === null ? undefined : findAccountById(backEnd, byId)?.name);
  // `until` is a date even for a silence with no end, because `endOf` puts a far one in place of
  // null. So `perm` has to tell the two apart: true for null, undefined otherwise.
  const muteOf = (silence: Silence): MuteRecord => ({
    until: endOf(silence),
    perm: silence.until === null || undefined,
    by: nameOf(silence.byId),
    canUndo: mayUndo(actor, silence),
  });
  // A kind with no running silence gives null, which becomes an empty list and drops out.
  // Suspension is asked for separately below.
  const silences = SILENCE_KINDS.flatMap((kind) => silenceOf(backEnd, id, kind) ?? []);
  // Null means that the actor may act on this player. Restoring, renaming and withdrawing warnings
  // all depend on it.
  const guard = guardOf(backEnd, actor, target);
  const from = removedNameOf(backEnd, id);
  // These flags only describe what may be done; the route for acts does not read them. A name that
  // is already blocked cannot be removed again, hence `canRename`.
  return {
    found: true,
    name,
    guard: guard?.text ?? '',
    mutes: Object.fromEntries(silences.map((silence) => [silence.kind, muteOf(silence)])),
    chatBan: silences.some(({ kind, until }) => kind === 'chat' && until === null),
    suspended: isSuspended(backEnd, id),
    nameBlocked,
    removed: from === undefined ? undefined : { from, canRestore: isAdministration(actor) && !guard },
    openReports: openReportsOf(backEnd, id),
    canRename: !guard && !nameBlocked,
    warns: warningsOf(backEnd, id).map(({ minutes, byId, reason, line, messageId: _, ...warning }) => ({
      ...warning,
      min: minutes,
      by: nameOf(byId),
      reason: reason || undefined,
      x: line || undefined,
    })),
    canUnwarn: actor.role === 'ceo' && !guard,
    hist: historyOf(backEnd, id),
  };
}
