// The gold that an account gets, once, some hours after it first turned notifications on.
import { PUSH_BONUS } from '@/account/push/pushTopics';
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { HOUR_MS } from '../time/calendar';
import type { Closing } from '../time/closings';
import { bonusesDue, saveWishes, wishesOf } from './pushStore';

const reason = defineReasons({
  'push.bonus': 'Seu bônus de notificações chegou',
  'push.bonusText': 'Valeu por ativar os avisos! Aqui está o ouro prometido.',
});

export function promiseBonus(backEnd: BackEnd, accountId: number): void {
  if (wishesOf(backEnd, accountId).bonusAt !== null) return;
  saveWishes(backEnd, accountId, { bonusAt: backEnd.clock.now() + PUSH_BONUS.hours * HOUR_MS });
}

/** Its periods are accounts. */
export const pushBonuses: Closing = {
  what: 'push-bonus',
  due: (backEnd, now) => bonusesDue(backEnd, now).map(String),
  close(backEnd, accountId) {
    saveWishes(backEnd, Number(accountId), { bonusSent: true });
    sendLetter(backEnd, Number(accountId), {
      source: 'push:bonus',
      title: reason('push.bonus'),
      text: reason('push.bonusText'),
      reward: { gold: PUSH_BONUS.gold },
    });
  },
};
