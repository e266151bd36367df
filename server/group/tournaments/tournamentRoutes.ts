// The pages of the tournaments: the list, one tournament with its sign-up, and the creators' form.
import * as v from 'valibot';
import { chatBlockReason } from '@/account/names/filter/chatFilter';
import { cleanChatText } from '@/account/names/filter/wordKeys';
import { isOneOf } from '@/base/fields';
import {
  FINISH_METRES,
  FIRST_PRIZES,
  PLAYER_COUNTS,
  TITLE_LENGTH,
  TOURNAMENT_PASSWORD_LENGTH,
  TOURNAMENT_SKIES,
  type TournamentPreset,
} from '@/group/tournaments/tournamentRecords';
import { type Account, staffRole } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { deviceField, nonceField, passwordField, text, wholeNumber } from '../../http/fields';
import { commonReason, refuse } from '../../http/reasons';
import { type RouteRequest, route } from '../../http/route';
import { guessSecret, hashPassword } from '../../secrets';
import { DAY_MS, MINUTE_MS, weekStart } from '../../time/calendar';
import { stateOf, tournamentPage } from './tournamentPage';
import { TOURNAMENT } from './tournamentRules';
import {
  addEntry,
  addTournament,
  callOff,
  countEntries,
  countMadeSince,
  deletePreset,
  findTournament,
  isEntered,
  presetsOf,
  removeEntry,
  type StoredTournament,
  savePreset,
  tournamentByNonce,
  tournamentsSince,
} from './tournaments';
import { tournamentReason } from './tournamentTexts';

const FARTHEST_AHEAD_MS = 30 * DAY_MS;
const MOST_PRESETS = 20;
/** Nobody finds a password by trying: neither one player, nor many at one tournament. */
const WRONG_TRIES = {
  ofPlayer: { max: 8, perMs: 10 * MINUTE_MS },
  atTournament: { max: 60, perMs: MINUTE_MS },
} as const;

const idField = v.object({ id: text(16) });
const configField = v.object({
  mode: v.picklist(['survival', 'finish']),
  goal: v.optional(v.picklist(FINISH_METRES), FINISH_METRES[0]),
  traffic: v.picklist(['pouco', 'normal', 'muito']),
  police: v.picklist(['sem', 'normal', 'muita']),
  heli: v.optional(v.boolean(), true),
  sky: v.optional(v.picklist(['', ...TOURNAMENT_SKIES]), ''),
  biome: v.picklist(['com', 'sem']),
});
const presetFields = {
  title: text(80),
  max: v.picklist(PLAYER_COUNTS),
  pub: v.optional(v.boolean(), true),
  cfg: configField,
  car: v.picklist(FIRST_PRIZES),
};

const ENTRY = v.object({ ...idField.entries, pw: v.optional(passwordField, ''), dev: deviceField });
const PLAN = v.object({
  ...presetFields,
  now: v.optional(v.boolean()),
  at: v.optional(wholeNumber(0, Number.MAX_SAFE_INTEGER), 0),
  pw: v.optional(passwordField, ''),
  dev: deviceField,
  nonce: nonceField,
});

type EntryRequest = RouteRequest<v.InferOutput<typeof ENTRY>>;
type PlanRequest = RouteRequest<v.InferOutput<typeof PLAN>>;

function mayCreate(account: Account): boolean {
  return account.role === 'influencer' || staffRole(account) !== null;
}

function calledTournament(backEnd: BackEnd, id: string): StoredTournament {
  const tournament = findTournament(backEnd, Number(id));
  if (!tournament) throw refuse(tournamentReason('tournament.gone'), { status: 404 });
  return tournament;
}

function checkTitle(title: string): void {
  const { length } = title;
  if (length < TITLE_LENGTH.min || length > TITLE_LENGTH.max)
    throw refuse(tournamentReason('tournament.title', TITLE_LENGTH));
  if (chatBlockReason(title)) throw refuse(tournamentReason('tournament.titleWord'));
}

function checkPassword(password: string, pub: boolean): void {
  if (!password && !pub) throw refuse(tournamentReason('tournament.needPassword'));
  const { length } = password;
  const { min, max } = TOURNAMENT_PASSWORD_LENGTH;
  if (password && (length < min || length > max)) {
    throw refuse(tournamentReason('tournament.password', TOURNAMENT_PASSWORD_LENGTH));
  }
}

/** Throws the refusal for whoever cannot take part, whatever the password. */
function checkMayEnter({ backEnd, account, body, now }: EntryRequest): void {
  const tournament = calledTournament(backEnd, body.id);
  if (tournament.accountId === account.id) throw refuse(tournamentReason('tournament.own'));
  if (!isOneOf(stateOf(tournament, now), ['agendado', 'aberto'])) throw refuse(tournamentReason('tournament.closed'));
  if (!isEntered(backEnd, tournament.id, account.id) && countEntries(backEnd, tournament.id) >= tournament.max) {
    throw refuse(tournamentReason('tournament.full'), { status: 409 });
  }
}

/** Whether the tournament opens to that player with what was typed. */
async function opensTo(request: EntryRequest): Promise<boolean> {
  const { backEnd, account, body } = request;
  const { id, passwordHash } = calledTournament(backEnd, body.id);
  if (passwordHash === null || isEntered(backEnd, id, account.id)) return true;
  return guessSecret(
    request,
    {
      own: [[`tournament passwords ${account.id}`, WRONG_TRIES.ofPlayer]],
      ofAll: [`tournament password ${id}`, WRONG_TRIES.atTournament],
    },
    (matches) => matches(body.pw, passwordHash),
    () => refuse(commonReason('http.tooMany'), { status: 429 }),
  );
}

/** The one that this request has made already, when its answer was lost. */
function madeBefore({ backEnd, account, body }: PlanRequest): StoredTournament | undefined {
  return body.nonce ? tournamentByNonce(backEnd, account.id, body.nonce) : undefined;
}

const startOf = ({ body, now }: PlanRequest) => (body.now ? now + TOURNAMENT.roomOpensMs : body.at);

function checkPlan(request: PlanRequest): void {
  if (madeBefore(request)) return;
  const { backEnd, account, body, now } = request;
  const at = startOf(request);
  if (!mayCreate(account)) throw refuse(tournamentReason('tournament.creators'), { status: 403 });
  checkTitle(cleanChatText(body.title));
  checkPassword(body.pw, body.pub);
  if (at <= now || at > now + FARTHEST_AHEAD_MS)
    throw refuse(tournamentReason('tournament.when', { days: FARTHEST_AHEAD_MS / DAY_MS }));
  if (countMadeSince(backEnd, account.id, weekStart(now)) >= TOURNAMENT.aWeek) {
    throw refuse(tournamentReason('tournament.week', { max: TOURNAMENT.aWeek }));
  }
}

export const tournamentRoutes = {
  'POST /api/torneios': route({
    access: 'anyone',
    handle({ backEnd, account, now }) {
      const usados = account ? countMadeSince(backEnd, account.id, weekStart(now)) : 0;
      return {
        list: tournamentsSince(backEnd, now - DAY_MS).map((each) => tournamentPage(backEnd, each, account)),
        canCreate: account !== null && mayCreate(account),
        semana: { usados, max: TOURNAMENT.aWeek },
        now,
      };
    },
  }),

  'POST /api/torneios/detalhe': route({
    access: 'anyone',
    body: idField,
    handle: ({ backEnd, account, body, now }) => ({
      t: tournamentPage(backEnd, calledTournament(backEnd, body.id), account),
      now,
    }),
  }),

  'POST /api/torneios/entrar': route({
    body: ENTRY,
    check: checkMayEnter,
    prepare: opensTo,
    handle({ backEnd, account, body }, isOpen) {
      const tournament = calledTournament(backEnd, body.id);
      if (!isOpen) throw refuse(tournamentReason('tournament.wrongPassword'), { status: 403 });
      if (!isEntered(backEnd, tournament.id, account.id)) {
        // A page without a device id is known by the device on which the account was made.
        const dev = backEnd.settings.sameDeviceDuels ? '' : body.dev || account.dev;
        if (!addEntry(backEnd, tournament.id, account.id, dev)) throw refuse(tournamentReason('tournament.device'));
      }
      return { t: tournamentPage(backEnd, tournament, account) };
    },
  }),

  'POST /api/torneios/sair': route({
    body: idField,
    handle({ backEnd, account, body, now }) {
      const tournament = calledTournament(backEnd, body.id);
      if (stateOf(tournament, now) !== 'agendado') throw refuse(tournamentReason('tournament.tooLate'));
      removeEntry(backEnd, tournament.id, account.id);
      return {};
    },
  }),

  'POST /api/torneios/cancelar': route({
    body: idField,
    handle({ backEnd, account, body }) {
      const { id, accountId, state } = calledTournament(backEnd, body.id);
      if (accountId !== account.id) throw refuse(tournamentReason('tournament.notYours'), { status: 403 });
      if (state !== 'agendado') throw refuse(tournamentReason('tournament.running'));
      callOff(backEnd, id);
      return {};
    },
  }),

  'POST /api/torneios/criar': route({
    body: PLAN,
    check: checkPlan,
    prepare: async (request) =>
      request.body.pw && !madeBefore(request) ? hashPassword(request, request.body.pw) : null,
    handle(request, passwordHash) {
      const { backEnd, account, body } = request;
      const made = madeBefore(request);
      if (made) return { t: tournamentPage(backEnd, made, account) };
      const at = startOf(request);
      const title = cleanChatText(body.title);
      const { max, pub, cfg, car, nonce } = body;
      const times = { at, openAt: at - TOURNAMENT.roomOpensMs };
      const plan = { nonce, title, ...times, max, pub, passwordHash, cfg, car };
      const id = addTournament(backEnd, { accountId: account.id, ...plan });
      return { t: tournamentPage(backEnd, calledTournament(backEnd, String(id)), account) };
    },
  }),

  'POST /api/torneios/predef': route({
    body: v.variant('op', [
      v.object({ op: v.literal('list') }),
      v.object({ op: v.literal('save'), name: text(24), preset: v.object(presetFields) }),
      v.object({ op: v.literal('del'), name: text(24) }),
    ]),
    handle({ backEnd, account, body }): { list: TournamentPreset[] } {
      if (body.op === 'del') deletePreset(backEnd, account.id, body.name);
      else if (body.op === 'save') {
        const others = presetsOf(backEnd, account.id).filter(({ name }) => name !== body.name);
        if (others.length >= MOST_PRESETS) throw refuse(tournamentReason('tournament.presets', { max: MOST_PRESETS }));
        savePreset(backEnd, account.id, { name: body.name, ...body.preset });
      }
      return { list: presetsOf(backEnd, account.id) };
    },
  }),
};
