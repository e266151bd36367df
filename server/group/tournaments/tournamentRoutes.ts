// The pages of the tournaments: the list, one tournament with its sign-up, and the creators' form.
import * as v from 'valibot';
import { isOneOf } from '@/base/fields';
import type { TournamentPreset } from '@/group/tournaments/tournamentRecords';
import { chatBlockReason } from '@/social/chat/filter/chatFilter';
import { cleanChatText } from '@/social/chat/filter/wordKeys';
import { type Account, STAFF_ROLES } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { deviceField, passwordField, text, wholeNumber } from '../../http/fields';
import { commonReason, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import type { Limit } from '../../http/Tally';
import { hashPassword, passwordMatches } from '../../secrets';
import { DAY_MS, MINUTE_MS, weekStart } from '../../time/calendar';
import { stateOf, tournamentPage } from './tournamentPage';
import { FINISH_METRES, FIRST_PRIZES, PLAYER_COUNTS, TOURNAMENT } from './tournamentRules';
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
  tournamentsSince,
} from './tournaments';
import { tournamentReason } from './tournamentTexts';

const TITLE_LENGTH = { min: 3, max: 40 } as const;
const PASSWORD_LENGTH = { min: 4, max: 24 } as const;
const FARTHEST_AHEAD_MS = 30 * DAY_MS;
const MOST_PRESETS = 20;
/** Nobody finds a password by trying: neither one player, nor many at one tournament. */
const WRONG_TRIES = {
  ofPlayer: { max: 8, perMs: 10 * MINUTE_MS },
  atTournament: { max: 60, perMs: MINUTE_MS },
} as const;

const SKIES = ['', 'neon', 'lua', 'meteoros', 'neblina', 'estrelado', 'aurora', 'roxo', 'azul', 'cadentes', 'vermelho'];

const idField = v.object({ id: text(16) });
const configField = v.object({
  mode: v.picklist(['survival', 'finish']),
  goal: v.optional(v.picklist(FINISH_METRES), FINISH_METRES[0]),
  traffic: v.picklist(['pouco', 'normal', 'muito']),
  police: v.picklist(['sem', 'normal', 'muita']),
  heli: v.optional(v.boolean(), true),
  sky: v.optional(v.picklist(SKIES), ''),
  biome: v.picklist(['com', 'sem']),
});
const presetFields = {
  title: text(80),
  max: v.picklist(PLAYER_COUNTS),
  pub: v.optional(v.boolean(), true),
  cfg: configField,
  car: v.picklist(FIRST_PRIZES),
};

function mayCreate({ role }: Account): boolean {
  return role === 'influencer' || isOneOf(role, STAFF_ROLES);
}

function calledTournament(backEnd: BackEnd, id: string): StoredTournament {
  const tournament = findTournament(backEnd, Number(id));
  if (!tournament) throw refuse(tournamentReason('tournament.gone'), { status: 404 });
  return tournament;
}

function checkedTitle(typed: string): string {
  const title = cleanChatText(typed);
  const { length } = title;
  if (length < TITLE_LENGTH.min || length > TITLE_LENGTH.max) throw refuse(tournamentReason('tournament.title'));
  if (chatBlockReason(title)) throw refuse(tournamentReason('tournament.titleWord'));
  return title;
}

function checkPassword(password: string, pub: boolean): void {
  if (!password && !pub) throw refuse(tournamentReason('tournament.needPassword'));
  const { length } = password;
  if (password && (length < PASSWORD_LENGTH.min || length > PASSWORD_LENGTH.max)) {
    throw refuse(tournamentReason('tournament.password'));
  }
}

/** A try is counted before the slow check, and taken back when it was right. */
async function opensWith(backEnd: BackEnd, { id }: Account, tournament: StoredTournament, password: string) {
  if (tournament.passwordHash === null) return true;
  const { tally } = backEnd;
  const counts: [string, Limit][] = [
    [`tournament password ${tournament.id}`, WRONG_TRIES.atTournament],
    [`tournament passwords ${id}`, WRONG_TRIES.ofPlayer],
  ];
  if (counts.some(([key, limit]) => tally.isSpent(key, limit))) {
    throw refuse(commonReason('http.tooMany'), { status: 429 });
  }
  for (const [key, limit] of counts) tally.add(key, limit.perMs);
  if (!(await passwordMatches(backEnd, password, tournament.passwordHash))) return false;
  for (const [key] of counts) tally.giveBack(key);
  return true;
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
    body: v.object({ ...idField.entries, pw: v.optional(passwordField, ''), dev: deviceField }),
    prepare: ({ backEnd, account, body }) => opensWith(backEnd, account, calledTournament(backEnd, body.id), body.pw),
    handle({ backEnd, account, body, now }, isOpen) {
      const tournament = calledTournament(backEnd, body.id);
      const { id, accountId, max } = tournament;
      if (accountId === account.id) throw refuse(tournamentReason('tournament.own'));
      if (!isOneOf(stateOf(tournament, now), ['agendado', 'aberto']))
        throw refuse(tournamentReason('tournament.closed'));
      if (!isEntered(backEnd, id, account.id)) {
        if (!isOpen) throw refuse(tournamentReason('tournament.wrongPassword'), { status: 403 });
        if (countEntries(backEnd, id) >= max) throw refuse(tournamentReason('tournament.full'), { status: 409 });
        // A page without a device id is known by the device on which the account was made.
        const dev = backEnd.settings.sameDeviceDuels ? '' : body.dev || account.dev;
        if (!addEntry(backEnd, id, account.id, dev)) throw refuse(tournamentReason('tournament.device'));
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
    body: v.object({
      ...presetFields,
      now: v.optional(v.boolean()),
      at: v.optional(wholeNumber(0, Number.MAX_SAFE_INTEGER), 0),
      pw: v.optional(passwordField, ''),
      dev: deviceField,
    }),
    async prepare({ backEnd, body: { pw, pub } }) {
      checkPassword(pw, pub);
      return pw ? hashPassword(backEnd, pw) : null;
    },
    handle({ backEnd, account, body, now }, passwordHash) {
      if (!mayCreate(account)) throw refuse(tournamentReason('tournament.creators'), { status: 403 });
      const title = checkedTitle(body.title);
      const at = body.now ? now + TOURNAMENT.roomOpensMs : body.at;
      if (at <= now || at > now + FARTHEST_AHEAD_MS) throw refuse(tournamentReason('tournament.when'));
      if (countMadeSince(backEnd, account.id, weekStart(now)) >= TOURNAMENT.aWeek) {
        throw refuse(tournamentReason('tournament.week', { max: TOURNAMENT.aWeek }));
      }
      const { max, pub, cfg, car } = body;
      const times = { at, openAt: at - TOURNAMENT.roomOpensMs };
      const id = addTournament(backEnd, { accountId: account.id, title, ...times, max, pub, passwordHash, cfg, car });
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
