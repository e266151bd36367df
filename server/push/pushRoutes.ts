// Turning notifications on and off, as a whole and by topic, and the wish for news by e-mail.
import * as v from 'valibot';
import { PUSH_BONUS, PUSH_TOPICS } from '@/account/push/pushTopics';
import { LANGS } from '@/base/languages';
import { recoveryMailOf, updateRecoveryMail } from '../account/recovery/recoveryMail';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { promiseBonus } from './pushBonus';
import { removeSubscription, saveSubscription, saveWishes, wishesOf } from './pushStore';
import { isPushEndpoint, pushKey } from './sendPush';

const reason = defineReasons({
  'push.off': 'Este servidor não envia notificações.',
  'push.service': 'Este navegador usa um serviço de notificações que o Corvena não conhece.',
  'push.noEmail': 'Confirme um e-mail na sua conta primeiro.',
});

const endpointField = text(1024);

export const pushRoutes = {
  'GET /api/push/key': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({ key: pushKey(backEnd) }),
  }),

  'GET /api/push/me': route({
    handle({ backEnd, account }) {
      const { prefs, bonusAt, bonusSent } = wishesOf(backEnd, account.id);
      const bonus = bonusAt !== null && !bonusSent ? 'waiting' : '';
      return { prefs, bonus, bonusAt: bonusAt ?? 0, bonusGold: PUSH_BONUS.gold };
    },
  }),

  'POST /api/push/sub': route({
    body: v.object({
      sub: v.object({ endpoint: endpointField, keys: v.object({ p256dh: text(128), auth: text(64) }) }),
      lang: v.optional(v.picklist(LANGS), 'pt-BR'),
    }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      if (!pushKey(backEnd)) throw refuse(reason('push.off'));
      if (!isPushEndpoint(backEnd, body.sub.endpoint)) throw refuse(reason('push.service'));
      saveSubscription(backEnd, account.id, { ...body.sub, lang: body.lang });
      promiseBonus(backEnd, account.id);
      return {};
    },
  }),

  'POST /api/push/unsub': route({
    body: v.object({ endpoint: endpointField }),
    handle({ backEnd, account, body }) {
      removeSubscription(backEnd, account.id, body.endpoint);
      return {};
    },
  }),

  'POST /api/push/prefs': route({
    body: v.object({ prefs: v.record(v.picklist(PUSH_TOPICS), v.boolean()) }),
    handle({ backEnd, account, body }) {
      const prefs = { ...wishesOf(backEnd, account.id).prefs, ...body.prefs };
      saveWishes(backEnd, account.id, { prefs });
      return { prefs };
    },
  }),

  'POST /api/avisos': route({
    body: v.variant('op', [v.object({ op: v.literal('me') }), v.object({ op: v.literal('set'), news: v.boolean() })]),
    handle({ backEnd, account, body }) {
      const hasEmail = Boolean(recoveryMailOf(backEnd, account.id).email);
      if (body.op === 'set') {
        if (!hasEmail) throw refuse(reason('push.noEmail'));
        updateRecoveryMail(backEnd, account.id, { news: body.news });
      }
      return { hasEmail, news: recoveryMailOf(backEnd, account.id).news };
    },
  }),
};
