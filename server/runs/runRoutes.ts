// A run from its start to its report: the ticket, the revive, and the gold of players and of guests.
import * as v from 'valibot';
import { REVIVE_PRICES, RUN_MIN_SECONDS, RUN_MODES, SOLO_MODES } from '@/account/runs/runRules';
import { deviceField, featuresField, text, wholeNumber } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { deviceSince } from '../site/funnel/funnelDevices';
import { HOUR_MS } from '../time/calendar';
import { spend } from '../wallet/ledger';
import { claimGuestGold, payGuest } from './guestGold';
import {
  admitResult,
  carField,
  measureField,
  presentTicket,
  QUEUED_RESULT,
  RESULT_FIELDS,
  ticketField,
} from './runChecks';
import { plausibleCounts } from './runGold';
import { settleRun } from './runReport';
import { asAccount, asGuest, issueTicket, saveTicket } from './tickets';

/** Gifts of live modifiers. A bad list brings none, and does not cost the player the run. */
const caughtField = v.fallback(v.optional(v.record(text(24), wholeNumber(0, 9999))), undefined);

/** From one address, which may be that of a thousand phones. */
const GUEST_RUNS = { max: 10_000, perMs: HOUR_MS } as const;

const REPORT = { use: 'reported', shortestS: RUN_MIN_SECONDS } as const;

const reason = defineReasons({
  'run.noDevice': 'Este aparelho não guarda dados: crie uma conta para juntar ouro.',
  'run.noRevive': 'Esta corrida não pode mais continuar.',
});

export const runRoutes = {
  'POST /api/progress/start': route({
    access: 'anyone',
    onlyNotes: true,
    body: v.object({ dev: deviceField, underWayMs: v.optional(v.pipe(v.number(), v.minValue(0)), 0) }),
    handle({ backEnd, account, body: { dev, underWayMs }, now }) {
      const knownSince = account?.createdAt ?? deviceSince(backEnd, dev) ?? now;
      const holder = account ? asAccount(account.id) : asGuest(dev);
      return { ticket: issueTicket(backEnd, holder, underWayMs, knownSince) };
    },
  }),

  'POST /api/progress/run': route({
    ...QUEUED_RESULT,
    body: v.object({
      ...RESULT_FIELDS,
      mode: v.picklist(RUN_MODES),
      nearMisses: measureField,
      escapes: measureField,
      boostTime: measureField,
      bestCombo: measureField,
      model: carField,
      car: carField,
      ft: featuresField,
      lvg: caughtField,
      free: v.optional(v.boolean(), false),
    }),
    handle(request) {
      const { backEnd, account, address, body } = request;
      const { mode, model, nearMisses, escapes, boostTime, bestCombo } = body;
      const counters = [nearMisses, escapes, boostTime, bestCombo];
      const startedAt = admitResult(request, asAccount(account.id), { ...body, ...REPORT, counters });
      const run = { ...plausibleCounts(body), accountId: account.id, startedAt, mode, model };
      return settleRun(backEnd, run, address, body);
    },
  }),

  'POST /api/guest/run': route({
    access: 'anyone',
    body: v.object({
      ...RESULT_FIELDS,
      mode: v.picklist(SOLO_MODES),
      nearMisses: measureField,
      dev: deviceField,
    }),
    limit: GUEST_RUNS,
    handle(request) {
      const { backEnd, body } = request;
      if (body.dev === '') throw refuse(reason('run.noDevice'));
      const claim = { ...body, ...REPORT, counters: [body.nearMisses] };
      admitResult(request, asGuest(body.dev), claim);
      return payGuest(backEnd, body.dev, plausibleCounts({ ...body, escapes: 0, boostTime: 0, bestCombo: 0 }));
    },
  }),

  'POST /api/guest/claim': route({
    body: v.object({ dev: deviceField }),
    answersUser: true,
    handle: ({ backEnd, account, body }) => ({ gold: claimGuestGold(backEnd, body.dev, account.id) }),
  }),

  'POST /api/revive': route({
    body: v.object({
      ticket: ticketField,
      currency: v.optional(v.picklist(['gold', 'gems']), 'gold'),
      n: v.optional(wholeNumber(0, 99)),
    }),
    answersUser: true,
    handle(request) {
      const { backEnd, account, body } = request;
      const ticket = presentTicket(request, asAccount(account.id), body.ticket);
      const n = body.n ?? ticket.revives;
      if (n > ticket.revives || n >= REVIVE_PRICES.length) throw refuse(reason('run.noRevive'));
      // One that has been paid for is asked for again when its answer was lost.
      if (n === ticket.revives) {
        spend(backEnd, account.id, body.currency, REVIVE_PRICES[n][body.currency], `revive:${ticket.id}`);
        saveTicket(backEnd, { ...ticket, revives: n + 1 });
      }
      return { next: REVIVE_PRICES.at(n + 1) ?? null };
    },
  }),
};
