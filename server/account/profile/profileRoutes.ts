// What players decide about their own account: the terms, privacy, the VIP's title, a copy of it all, and its end.
import * as v from 'valibot';
import { TITLE_LENGTH, tidyNickname } from '@/account/nickname';
import { FRESH_SIGN_IN } from '@/account/recovery/codeRules';
import { TERMS_VERSION } from '@/account/terms/terms';
import { chatBlockReason } from '@/social/chat/filter/chatFilter';
import { settleGiftsOf } from '../../economy/gifts/gifts';
import { callOffAllOf } from '../../group/tournaments/tournaments';
import { nameField, passwordField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { leaveClan } from '../../social/clans/clanActs';
import { HOUR_MS } from '../../time/calendar';
import { isVip, removeAccount, updateAccount, WATCH_MODES } from '../accounts';
import { confirmPassword } from '../passwordTries';
import { isFresh, revokeSessions } from '../sessions';
import { exportAccount } from './accountExport';
import { barRemovedNames } from './formerNames';

/** Letters, digits and plain punctuation: nothing that hides, or turns the line around. */
const TITLE_RULE = new RegExp(`^[\\p{Script=Latin}\\d _.,!?#'&+-]{0,${TITLE_LENGTH.letters}}$`, 'u');
const EXPORTS = { max: 20, perMs: HOUR_MS } as const;

const reason = defineReasons({
  'terms.old': 'Os termos mudaram. Abra o jogo de novo para ler a versão atual.',
  'title.vip': 'O título é só para VIP.',
  'title.shape': 'O título pode ter até {letters} letras, números ou sinais simples.',
  'title.blocked': 'Esse título não é permitido. Escolha outro.',
  'export.fresh': 'Por segurança, saia da conta, entre de novo e peça a cópia em até {minutes} minutos.',
  'delete.name': 'Digite o seu apelido exatamente como ele é.',
});

export const profileRoutes = {
  'POST /api/terms': route({
    body: v.object({ terms: text(32) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      if (body.terms !== TERMS_VERSION) throw refuse(reason('terms.old'), { status: 409 });
      updateAccount(backEnd, account.id, { terms: body.terms });
      return {};
    },
  }),

  'POST /api/privacy': route({
    body: v.object({ hideFeed: v.optional(v.boolean()), hideRank: v.optional(v.boolean()) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      updateAccount(backEnd, account.id, body);
      return {};
    },
  }),

  /** Whoever watches at the moment is shown out. */
  'POST /api/watchmode': route({
    body: v.object({ mode: v.picklist(WATCH_MODES) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      updateAccount(backEnd, account.id, { watchMode: body.mode });
      backEnd.store.afterCommit(() => backEnd.relay.reviewViewers());
      return {};
    },
  }),

  'POST /api/title': route({
    body: v.object({ title: text(64) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      const title = tidyNickname(body.title.normalize());
      if (!isVip(backEnd, account)) throw refuse(reason('title.vip'), { status: 403 });
      if (!TITLE_RULE.test(title)) throw refuse(reason('title.shape', TITLE_LENGTH));
      if (chatBlockReason(title)) throw refuse(reason('title.blocked'));
      updateAccount(backEnd, account.id, { title });
      return {};
    },
  }),

  /** Without a password to ask for, a recent sign-in is the proof. */
  'POST /api/account/export': route({
    body: v.object({ password: v.optional(passwordField, '') }),
    limit: EXPORTS,
    prepare: (request) => confirmPassword(request, request.body.password),
    handle({ backEnd, account, session, now }) {
      if (account.passHash === null && !isFresh(session, now)) {
        throw refuse(reason('export.fresh', FRESH_SIGN_IN), { status: 403, fresh: true });
      }
      return { export: exportAccount(backEnd, account.id) };
    },
  }),

  'POST /api/account/delete': route({
    body: v.object({ confirm: nameField }),
    handle({ backEnd, account, body }) {
      if (tidyNickname(body.confirm) !== account.name) throw refuse(reason('delete.name'));
      settleGiftsOf(backEnd, account.id);
      leaveClan(backEnd, account.id);
      callOffAllOf(backEnd, account.id);
      backEnd.chat.removeAllOf(account);
      barRemovedNames(backEnd, account.id);
      revokeSessions(backEnd, account.id);
      removeAccount(backEnd, account.id);
      backEnd.store.afterCommit(() => {
        backEnd.relay.forget(account.id);
        backEnd.parties.showOut(account.id, 'party.session');
      });
      return {};
    },
  }),
};
