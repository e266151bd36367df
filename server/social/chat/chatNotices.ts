// Notifications to players who are away. They tell who wrote, and never what.
import { type Account, staffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons } from '../../http/reasons';
import type { Count } from '../../http/Tally';
import { subscribers } from '../../push/pushStore';
import { type Push, sendPushWithin, strangersTogether } from '../../push/sendPush';
import { MINUTE_MS } from '../../time/calendar';
import { clanOf } from '../clans/clans';
import { areFriends } from '../friends/friendships';

/** A lively talk must not keep a phone ringing. */
const OF_ONE = { max: 1, perMs: 10 * MINUTE_MS } as const;

const reason = defineReasons({
  'push.mention': '{name} mencionou você',
  'push.mentionText': 'Abra o chat do jogo para ler e responder.',
  'push.dm': '{name} mandou uma mensagem',
  'push.dmText': 'Abra as conversas com amigos para ler e responder.',
  'push.notice': 'Aviso da equipe no chat',
  'push.noticeText': 'Abra o chat do jogo para ler.',
});

/**
 * Sends one push, unless the presence list still has the account or the relay finds it: somebody
 * who is there needs none. All three notices end here, so limits and exceptions belong in this
 * place.
 */
function tell(backEnd: BackEnd, accountId: number, writer: Account, push: Push): void {
  const { presence, clock, relay } = backEnd;
  if (presence.players.has(accountId, clock.now()) || relay.find(accountId)) return;
  // Topic, writer and recipient are all in the key. A mention and a direct message from the same
  // writer are therefore counted apart, and so are two writers.
  const ofOne: Count = [`chat notice ${push.topic} ${writer.id} ${accountId}`, OF_ONE];
  const [clan, writersClan] = [accountId, writer.id].map((id) => clanOf(backEnd, id)?.id);
  // Without the first test two players with no clan would pass for mates, since both ids are then
  // undefined.
  const areMates = clan !== undefined && clan === writersClan;
  const isKnown = areMates || staffRole(writer) !== null || areFriends(backEnd, accountId, writer.id);
  // A writer who is neither clan mate, staff nor friend falls under a second count, asked for by
  // the recipient alone, so different strangers share it.
  sendPushWithin(backEnd, accountId, push, isKnown ? [ofOne] : [ofOne, strangersTogether(accountId)]);
}

export function noticeMention(backEnd: BackEnd, accountId: number, writer: Account): void {
  const title = reason('push.mention', { name: writer.name });
  tell(backEnd, accountId, writer, { topic: 'mention', title, text: reason('push.mentionText'), opens: 'chat' });
}

export function noticeMessage(backEnd: BackEnd, accountId: number, writer: Account): void {
  const title = reason('push.dm', { name: writer.name });
  tell(backEnd, accountId, writer, { topic: 'dm', title, text: reason('push.dmText'), opens: 'dm' });
}

/** Of a line of the staff to everybody. */
export function noticeToAll(backEnd: BackEnd, writer: Account): void {
  const notice: Push = {
    topic: 'staff',
    title: reason('push.notice'),
    text: reason('push.noticeText'),
    opens: 'chat',
  };
  // Each subscriber but the writer goes through `tell`, so those who are present are left out here
  // too.
  for (const id of subscribers(backEnd)) if (id !== writer.id) tell(backEnd, id, writer, notice);
}
