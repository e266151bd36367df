// What staff and Support can do to a player. Each measure is written, takes effect in the games that are open, and is
// told to the player by letter. Whether somebody may take it has been asked before.
import type { LogDetails, SilenceKind } from '@/social/staff/staffRecords';
import { type Account, accountByName, findAccountById, NAMELESS, updateAccount } from '../../account/accounts';
import { keepRemovedName, releaseRemovedName, removedNameOf } from '../../account/profile/formerNames';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, refuse } from '../../http/reasons';
import { MINUTE_MS } from '../../time/calendar';
import {
  writeOfFreedom,
  writeOfRemovedName,
  writeOfReturnedName,
  writeOfSilence,
  writeOfWarning,
} from './measureLetters';
import { type Actor, mayUndo } from './ranks';
import {
  type Barred,
  endOf,
  endSilence,
  prolongSilence,
  type Silence,
  setSilence,
  shortenSilence,
  silenceOf,
} from './silences';
import { addWarning, type Warning, warningEnd, warningsOf, withdrawWarnings } from './warnings';

const NEUTRAL_NAME = { word: NAMELESS, from: 1000, numbers: 900_000 } as const;

const reason = defineReasons({
  'staff.heldAbove': 'Já existe um silêncio que o seu cargo não pode mudar.',
  'staff.notSilenced': 'Esse jogador não está silenciado aí.',
  'staff.nameGone': 'Não há apelido removido para devolver.',
});

/** What the log keeps of a silence that something new takes the place of. */
function before(backEnd: BackEnd, silence: Silence | null): LogDetails {
  if (!silence) return {};
  const giver = silence.byId === null ? null : findAccountById(backEnd, silence.byId);
  return { prev: endOf(silence), prevBy: giver?.name };
}

/** Open games learn of it at once, whether it begins or ends. */
function tellGames(backEnd: BackEnd, accountId: number, kind: Barred): void {
  const silence = silenceOf(backEnd, accountId, kind);
  backEnd.store.afterCommit(() => {
    if (kind === 'chat') backEnd.chat.showSilence(accountId, silence ? endOf(silence) : 0);
    else if (kind === 'voz' && silence) {
      const player = backEnd.relay.find(accountId);
      if (player) player.room?.hushVoice(player);
      backEnd.parties.hushVoice(accountId);
    }
  });
}

export function silence(
  backEnd: BackEnd,
  by: Actor,
  { id }: Account,
  { kind, minutes, why }: { kind: Barred; minutes: number | null; why: string },
): LogDetails {
  const running = silenceOf(backEnd, id, kind);
  if (running && !mayUndo(by, running)) throw refuse(reason('staff.heldAbove'));
  const until = minutes === null ? null : backEnd.clock.now() + minutes * MINUTE_MS;
  setSilence(backEnd, id, by, { kind, until, reason: why });
  tellGames(backEnd, id, kind);
  writeOfSilence(backEnd, id, kind, until);
  return before(backEnd, running);
}

/** Answers whose silence it was. */
export function endSilenceBy(backEnd: BackEnd, by: Actor, { id }: Account, kind: SilenceKind) {
  const running = silenceOf(backEnd, id, kind);
  if (!running) throw refuse(reason('staff.notSilenced'));
  if (!mayUndo(by, running)) throw refuse(reason('staff.heldAbove'));
  free(backEnd, id, [kind]);
  writeOfFreedom(backEnd, id);
  return { role: running.role, details: before(backEnd, running) };
}

export function free(backEnd: BackEnd, accountId: number, kinds: readonly Barred[]): void {
  for (const kind of kinds) {
    endSilence(backEnd, accountId, kind);
    tellGames(backEnd, accountId, kind);
  }
}

/** A longer silence that is running goes on, and so does one that the staff member may not change. */
export function warn(
  backEnd: BackEnd,
  by: Actor,
  { id }: Account,
  about: Pick<Warning, 'reason' | 'line' | 'messageId'>,
): LogDetails {
  const running = silenceOf(backEnd, id, 'chat');
  const { number, at, minutes } = addWarning(backEnd, id, by, about);
  const until = warningEnd({ at, minutes });
  const takesPlace = !running || (endOf(running) < until && mayUndo(by, running));
  if (takesPlace) setSilence(backEnd, id, by, { kind: 'chat', until, reason: about.reason, at });
  else prolongSilence(backEnd, id, 'chat', until);
  tellGames(backEnd, id, 'chat');
  writeOfWarning(backEnd, id, silenceOf(backEnd, id, 'chat')?.until ?? null);
  return { wn: number, dur: minutes, ...before(backEnd, running) };
}

/** The silence that a warning has brought, known by its time, ends with it. One that it has prolonged is shortened again. */
export function withdraw(backEnd: BackEnd, accountId: number, warnings: readonly Warning[]): void {
  withdrawWarnings(backEnd, warnings);
  const running = silenceOf(backEnd, accountId, 'chat');
  if (!running) return;
  if (warnings.some(({ at }) => at === running.at)) {
    free(backEnd, accountId, ['chat']);
    return;
  }
  const standing = warningsOf(backEnd, accountId).filter(({ at }) => at >= running.at);
  const isShorter = shortenSilence(backEnd, accountId, 'chat', Math.max(0, ...standing.map(warningEnd)));
  if (isShorter) tellGames(backEnd, accountId, 'chat');
}

function showNewName({ store, relay, parties }: BackEnd, accountId: number): void {
  store.afterCommit(() => {
    relay.rename(accountId);
    parties.rename(accountId);
  });
}

/** Answers the neutral name that the player has until they choose another. */
export function removeName(backEnd: BackEnd, account: Account): string {
  const { word, from, numbers } = NEUTRAL_NAME;
  let name = '';
  do name = `${word} ${from + backEnd.random.below(numbers)}`;
  while (accountByName(backEnd, name));
  keepRemovedName(backEnd, account);
  updateAccount(backEnd, account.id, { name, nameBlocked: true });
  showNewName(backEnd, account.id);
  writeOfRemovedName(backEnd, account.id, account.name);
  return name;
}

export function returnName(backEnd: BackEnd, { id }: Account): string {
  const name = removedNameOf(backEnd, id);
  if (!name) throw refuse(reason('staff.nameGone'));
  releaseRemovedName(backEnd, id, name);
  updateAccount(backEnd, id, { name, nameBlocked: false });
  showNewName(backEnd, id);
  writeOfReturnedName(backEnd, id, name);
  return name;
}
