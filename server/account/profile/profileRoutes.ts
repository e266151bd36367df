// What players decide about their own account: the terms, privacy, the VIP's title, a copy of it all, and its end.
import * as v from 'valibot';
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { TITLE_LENGTH, tidyNickname } from '@/account/nickname';
import { FRESH_SIGN_IN } from '@/account/recovery/codeRules';
import { TERMS_VERSION } from '@/account/terms/terms';
import { inParts } from '../../http/answers';
import { nameField, passwordField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { HOUR_MS } from '../../time/calendar';
import { isVip, updateAccount, WATCH_MODES } from '../accounts';
import { confirmPassword } from '../passwordTries';
import { isFresh } from '../sessions';
import { beginEnd, endAccount } from './accountEnd';
import { type AccountCopy, exportAccount } from './accountExport';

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

/** For what goes on after a wait. */
const takeTurn = ({ backEnd, address, account }: RouteRequest) => backEnd.turns.take('requests', address, account.id);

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
      backEnd.store.afterCommit(() => backEnd.relay.reviewViewers(account.id));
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
    handle(request) {
      const { backEnd, account, session, now } = request;
      if (account.passHash === null && !isFresh(session, now)) {
        throw refuse(reason('export.fresh', FRESH_SIGN_IN), { status: 403, fresh: true });
      }
      const copy = exportAccount(backEnd, account.id, () => takeTurn(request));
      return { export: inParts<AccountCopy>(copy) };
    },
  }),

  'POST /api/account/delete': route({
    body: v.object({ confirm: nameField }),
    check({ account, body }) {
      if (tidyNickname(body.confirm) !== account.name) throw refuse(reason('delete.name'));
    },
    prepare: (request) => beginEnd(request.backEnd, request.account.id, () => takeTurn(request)),
    handle({ backEnd, account }) {
      endAccount(backEnd, account.id);
      return {};
    },
  }),
};
