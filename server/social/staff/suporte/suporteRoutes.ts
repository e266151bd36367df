// Support's one address, for its members and whoever is invited; and, for anybody, the request to look at a decision of
// the staff again.
import * as v from 'valibot';
import {
  type LoggedAct,
  type ModLogEntry,
  type ReportedPlayer,
  type SeenMark,
  SUPPORT_LIMITS,
  type SuporteLook,
  type SuporteQuota,
  type SuporteReport,
  type SuporteState,
  type FeedbackReport as SupportFeedback,
} from '@/social/staff/staffRecords';
import { type Account, accountByName } from '../../../account/accounts';
import type { BackEnd } from '../../../BackEnd';
import { feedbackById, markFeedbackSeen, openFeedback } from '../../../feedback/feedback';
import { nameField, text, wholeNumber } from '../../../http/fields';
import { defineReasons, Refusal, refuse, type Worded, worded } from '../../../http/reasons';
import { route } from '../../../http/route';
import { markReportSeen } from '../../../online/reports';
import { switchOn } from '../../../status/switches';
import { MINUTE_MS } from '../../../time/calendar';
import { REVIEW_MS } from '../measureLetters';
import { addReview, isWaiting } from '../reviews';
import { silencesOf } from '../silences';
import { logged, noteAct, noteForged, ownLog } from '../staffLog';
import { warningsOf } from '../warnings';
import { feedbackView, lookUp, markOf, reportsFor } from './desk';
import { acceptTerms, endMembership, supportState } from './members';
import { suporteAct, supportActOn, supportQuota } from './suporteActs';
import { termsNow, termsVersion } from './terms';

const LISTED = 50;
/** Opening the same list again within this time is one visit. */
const VISIT = { max: 1, perMs: 10 * MINUTE_MS } as const;

const reason = defineReasons({
  'sup.notOpen': 'O cargo de Suporte ainda não abriu.',
  'sup.noRole': 'Você não tem o cargo de Suporte agora.',
  'sup.noInvite': 'Esse convite não vale mais.',
  'sup.agree': 'Leia os termos até o fim e aceite a versão de agora.',
  'sup.gone': 'Esse relato não está mais aqui.',
  'review.none': 'Não há nenhuma decisão recente para revisar.',
  'review.waits': 'O seu pedido já está com a equipe.',
  'review.sent': 'Pedido enviado. A resposta chega pelo correio.',
});

/**
 * Shared by both kinds of mark. A note left out becomes an empty string, so mark can trim it
 * without a check.
 */
const markFields = {
  id: wholeNumber(1, Number.MAX_SAFE_INTEGER),
  note: v.optional(text(SUPPORT_LIMITS.noteMax), ''),
};

/**
 * The acts on players join the rest here, so one body schema serves the address. The handler tells
 * them apart by their name field, which among the other acts only lookup has.
 */
const request = v.variant('act', [
  v.object({ act: v.literal('accept'), agree: v.literal(true), v: wholeNumber(0, 100_000) }),
  v.object({ act: v.picklist(['decline', 'leave', 'reports', 'feedback', 'mylog']) }),
  v.object({ act: v.literal('fbget'), id: markFields.id }),
  v.object({ act: v.picklist(['fbmark', 'repmark']), ...markFields }),
  v.object({ act: v.literal('lookup'), name: nameField }),
  v.object({ act: v.literal('review'), note: v.optional(text(SUPPORT_LIMITS.noteMax), '') }),
  ...suporteAct.options,
]);

type Request = v.InferOutput<typeof request>;
type Mark = Extract<Request, { act: 'fbmark' | 'repmark' }>;

/** What members look up names the act that asked for it: three of the acts answer a list, each of another kind. */
type Found =
  | { act: 'reports'; list: SuporteReport[]; who: Record<string, ReportedPlayer> }
  | { act: 'feedback'; list: SupportFeedback[] }
  | { act: 'mylog'; list: ModLogEntry[] }
  | ({ act: 'lookup' } & SuporteLook);

/**
 * Only the answers to reports, feedback, mylog and lookup carry an act; in the others it is
 * undefined, so a test of act tells the kinds apart.
 */
type Reply = Partial<Worded<'msg'>> & { report?: SupportFeedback; seen?: SeenMark; left?: SuporteQuota } & (
    | Found
    | { act?: undefined }
  );

/**
 * For acts that concern no other player: the line has no target and no refusal.
 */
const note = (backEnd: BackEnd, { id }: Account, act: LoggedAct) =>
  noteAct(backEnd, { byId: id, role: 'sup', act, targetId: null });

/** Before somebody is of Support, and when they no longer want to be. */
function answerTerms(backEnd: BackEnd, account: Account, state: SuporteState, body: Request): Reply {
  const isAsked = state === 'invited' || state === 'reaccept';
  // Leaving is open to everyone but those in state none, so a paused member can go. Accepting and
  // declining need an invitation or terms that have changed since.
  if (body.act === 'leave' ? state === 'none' : !isAsked) throw refuse(reason('sup.noInvite'));
  if (body.act === 'accept') {
    // Whoever sends version 3 when 4 is in force gets a 409, and nothing is stored: nobody is
    // bound to terms other than those they were shown.
    if (body.v !== termsVersion(backEnd)) throw refuse(reason('sup.agree'), { status: 409 });
    acceptTerms(backEnd, account.id);
    note(backEnd, account, 'accept');
  } else {
    // Declining changed terms ends the membership just as leaving does; the two differ only in the
    // name the log gets.
    endMembership(backEnd, account.id);
    note(backEnd, account, body.act === 'leave' ? 'leave' : 'decline');
  }
  return {};
}

function askReview(backEnd: BackEnd, { id: accountId }: Account, written: string): Reply {
  // Takes the first warning as the latest, so this rests on the order in which warningsOf gives
  // them.
  const [latest] = warningsOf(backEnd, accountId);
  const isRecent = latest !== undefined && latest.at > backEnd.clock.now() - REVIEW_MS;
  // One ground is enough: a silence, or a warning younger than REVIEW_MS. An older warning alone
  // does not do.
  if (silencesOf(backEnd, accountId).length === 0 && !isRecent) throw refuse(reason('review.none'));
  if (isWaiting(backEnd, accountId, 'request')) throw refuse(reason('review.waits'));
  // No author and no days: this is the player's own request, where a suggestion from Support
  // carries both. The two kinds are waited for separately, so a suggested suspension does not
  // block it.
  addReview(backEnd, { accountId, byId: null, days: null, note: written.trim() });
  return worded({ msg: reason('review.sent') });
}

function mark(backEnd: BackEnd, account: Account, { act, id, note: written }: Mark): Reply {
  const [words, now] = [written.trim(), backEnd.clock.now()];
  // Marking a player report tells by its result whether the report was there. Feedback is looked
  // up first instead, so both end in the same refusal when the id is gone, and neither then
  // reaches the log.
  if (act === 'repmark') {
    if (!markReportSeen(backEnd, id, account.id, words)) throw refuse(reason('sup.gone'));
  } else if (feedbackById(backEnd, id)) markFeedbackSeen(backEnd, id, account.id, words);
  else throw refuse(reason('sup.gone'));
  note(backEnd, account, act);
  // Built from the values at hand, in the shape the lists use, so the panel can show the mark
  // without loading the list again.
  return { seen: markOf(backEnd, { seenById: account.id, seenAt: now, seenNote: words }) };
}

/** What an active member reads. */
function read(backEnd: BackEnd, account: Account, body: Request): Reply {
  const actor = { id: account.id, role: 'sup' } as const;
  switch (body.act) {
    case 'reports': {
      // The tally decides only about the line in the log; the list is answered either way.
      if (backEnd.tally.take(`support reads ${account.id}`, VISIT)) note(backEnd, account, 'reports');
      return { act: body.act, ...reportsFor(backEnd, actor) };
    }
    case 'feedback':
      return { act: body.act, list: openFeedback(backEnd, LISTED).map((report) => feedbackView(backEnd, report)) };
    case 'fbget': {
      const report = feedbackById(backEnd, body.id);
      if (!report) throw refuse(reason('sup.gone'));
      return { report: feedbackView(backEnd, report) };
    }
    case 'lookup':
      return { act: body.act, ...lookUp(backEnd, actor, body.name, accountByName(backEnd, body.name)) };
    // Meant for mylog, as the handler sends the remaining acts elsewhere. A new act of reading
    // without a case of its own would be answered with the member's log.
    default:
      return { act: 'mylog', list: ownLog(backEnd, account.id), left: supportQuota(backEnd, account.id) };
  }
}

export const suporteRoutes = {
  'GET /api/suporte': route({
    // Answers in every state and also while the switch is off, which it tells in its on field.
    // Terms and limits go to whoever is at least invited, the quota to active members alone.
    handle({ backEnd, account }) {
      const state = supportState(backEnd, account.id);
      const isKnown = state !== 'none';
      return {
        on: switchOn(backEnd, 'suporte'),
        state,
        terms: isKnown ? termsNow(backEnd) : undefined,
        limits: isKnown ? SUPPORT_LIMITS : undefined,
        left: state === 'active' ? supportQuota(backEnd, account.id) : undefined,
      };
    },
  }),

  'POST /api/suporte': route({
    body: request,
    answersUser: true,
    handle({ backEnd, account, body }): Reply | Refusal {
      // Comes before the switch and the role are looked at, so a player can ask for a review
      // without belonging to Support and while it is closed.
      if (body.act === 'review') return askReview(backEnd, account, body.note);
      const state = supportState(backEnd, account.id);
      if (!switchOn(backEnd, 'suporte')) throw refuse(reason('sup.notOpen'), { status: 403 });
      // Must come before the test for an active role: those invited, or asked to accept again, are
      // not active yet, and a paused member may still leave.
      if (body.act === 'accept' || body.act === 'decline' || body.act === 'leave') {
        return answerTerms(backEnd, account, state, body);
      }
      const isActive = state === 'active';
      // Made here but not yet thrown, because the two branches below use it differently: reading
      // throws it without a line in the log, an act on a player returns it through noteForged.
      const notActive = refuse(reason('sup.noRole'), { status: 403 });
      if (!('name' in body) || body.act === 'lookup') {
        if (!isActive) throw notActive;
        return body.act === 'fbmark' || body.act === 'repmark'
          ? mark(backEnd, account, body)
          : read(backEnd, account, body);
      }

      const actor = { id: account.id, role: 'sup' } as const;
      const target = accountByName(backEnd, body.name);
      // Put together before the role is checked, so that a refused attempt can be logged with the
      // same facts. An unknown name gives a null target; supportActOn then refuses it, and that is
      // logged too.
      const attempt = {
        byId: account.id,
        role: actor.role,
        act: body.act,
        targetId: target?.id ?? null,
        reason: 'reason' in body ? body.reason.trim() : '',
        details: 'minutes' in body ? { dur: body.minutes } : {},
      };
      if (!isActive) {
        // Someone who is in state none or only invited is logged with an empty role, which keeps
        // the line out of ownLog, as that selects 'sup'. A paused member, or one who must accept
        // again, is logged as 'sup'.
        const role = state === 'none' || state === 'invited' ? '' : actor.role;
        return noteForged(backEnd, { ...attempt, role }, notActive);
      }
      // A refusal thrown inside undoes what the act had stored, gets its line and comes back as a
      // value. Other errors pass through without a line.
      const done = logged(backEnd, attempt, () => supportActOn(backEnd, actor, body, target));
      if (done instanceof Refusal) return done;
      // Counted after the act was logged, so it is already included: a fourth mute within the hour
      // answers with 6 left.
      return { ...worded({ msg: done.msg }), left: supportQuota(backEnd, account.id) };
    },
  }),
};
