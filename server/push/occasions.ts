// When the game itself sends a notification. (A letter announces itself; the staff's words come from the admin tool.)
import { PRIZE_PLACES } from '@/account/ranking/boards';
import { BEHIND_UTC_MS, brasiliaDay } from '@/base/brasilia';
import { lastSeen } from '../account/sessions';
import type { BackEnd } from '../BackEnd';
import { defineReasons } from '../http/reasons';
import { dailyState } from '../progress/daily/dailyReward';
import { DAY_MS, HOUR_MS } from '../time/calendar';
import { attempt, type Closing } from '../time/closings';
import { nextSubscriber } from './pushStore';
import { type Push, sendPush, sendPushWithin, strangersTogether } from './sendPush';

/** A lively evening on the boards must not keep a phone ringing. */
const OVERTAKEN_LIMIT = { max: 1, perMs: 3 * HOUR_MS } as const;
const LIKED_LIMIT = { max: 1, perMs: DAY_MS } as const;
/** Brasília hours. A server that was off all evening skips that day. */
const EVENING = { from: 18, until: 22 } as const;
/** After so many days away a player is missed, once, and then left in peace. */
const DAYS_AWAY = 3;

const reason = defineReasons({
  'push.overtaken': '{name} passou o seu recorde!',
  'push.overtakenText': 'Volte para a pista e retome a sua posição no ranking.',
  'push.daily': 'O Desafio do dia termina à meia-noite',
  'push.dailyText': 'A mesma estrada para todos, e prêmios para o top {top}.',
  'push.reward': 'Seu ouro do dia está esperando',
  'push.rewardText': 'Pegue até a meia-noite para não perder a sua sequência.',
  'push.friend': '{name} quer ser seu amigo',
  'push.friendText': 'Abra os seus amigos no jogo para responder.',
  'push.liked': 'Curtiram o seu perfil!',
  'push.likedText': 'Abra o jogo e veja quantas curtidas você já tem.',
  'push.back': 'A estrada sente sua falta',
  'push.backText': 'Seu carro está pronto na garagem. Bora uma corrida?',
});

export function brasiliaHour(time: number): number {
  return new Date(time - BEHIND_UTC_MS).getUTCHours();
}

export function tellOvertaken(backEnd: BackEnd, winnerName: string, overtakenIds: readonly number[]): void {
  const title = reason('push.overtaken', { name: winnerName });
  const push: Push = { topic: 'rank', title, text: reason('push.overtakenText'), opens: 'rank' };
  for (const id of overtakenIds) sendPushWithin(backEnd, id, push, [[`overtaken ${id}`, OVERTAKEN_LIMIT]]);
}

export function tellFriendRequest(backEnd: BackEnd, askedId: number, name: string): void {
  const push: Push = { topic: 'mail', title: reason('push.friend', { name }), text: reason('push.friendText') };
  sendPushWithin(backEnd, askedId, push, [strangersTogether(askedId)]);
}

/** Of the first like of a day. */
export function tellLiked(backEnd: BackEnd, likedId: number): void {
  if (!backEnd.tally.take(`liked ${likedId}`, LIKED_LIMIT)) return;
  sendPush(backEnd, likedId, { topic: 'likes', title: reason('push.liked'), text: reason('push.likedText') });
}

/** What there is to remind of, the most pressing first. */
function reminders(backEnd: BackEnd, accountId: number): Push[] {
  const daysAway = Math.floor((backEnd.clock.now() - lastSeen(backEnd, accountId)) / DAY_MS);
  if (daysAway > DAYS_AWAY) return [];
  if (daysAway === DAYS_AWAY) return [{ topic: 'back', title: reason('push.back'), text: reason('push.backText') }];
  const challenge: Push = {
    topic: 'daily',
    title: reason('push.daily'),
    text: reason('push.dailyText', { top: PRIZE_PLACES }),
    opens: 'daily',
  };
  const { can, streak } = dailyState(backEnd, accountId);
  if (!can || streak === 0) return [challenge];
  return [
    { topic: 'reward', title: reason('push.reward'), text: reason('push.rewardText'), opens: 'reward' },
    challenge,
  ];
}

/** One reminder an evening at most. */
export const eveningReminders: Closing = {
  what: 'push-evening',
  due: (_, now) => (brasiliaHour(now) >= EVENING.from && brasiliaHour(now) < EVENING.until ? [brasiliaDay(now)] : []),
  closePart(backEnd, _, lastId) {
    const accountId = nextSubscriber(backEnd, lastId);
    if (!accountId) return 'done';
    attempt(backEnd, `The evening's reminder of account ${accountId} failed.`, () =>
      reminders(backEnd, accountId).some((reminder) => sendPush(backEnd, accountId, reminder) > 0),
    );
    return accountId;
  },
};
