/** What a race is called before it starts, and who drives in it. */
import { rankPointsText, rankTierLabel } from '@/account/ranking/rankTierLabel';
import type { CarreiraTentativa } from '@/career/race/careerAttempt';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr, trData, trKnown } from '@/shell/text/texts';
import type { MatchRecord } from '../relay/relayRecords';

registerTexts({
  'race.ent.duel': 'Duelo Ranqueado {t}x{t}',
  'race.ent.duelTitle': 'Duelo Ranqueado',
  'race.ent.duelMeta': '{t}x{t} · Chegada de {m} m',
  'race.ent.mode.classic': 'Clássico',
  'race.ent.mode.survival': 'Sobrevivência',
  'race.ent.mode.racha': 'Racha',
  'race.ent.mode.finish': 'Chegada',
  'race.ent.m.goal': '{m} m',
  'race.ent.m.last': 'Vence quem ficar por último',
  'race.ent.m.noTraffic': 'Sem trânsito',
  'race.ent.m.radar': 'Radares',
  'race.ent.m.pilots': { one: '{n} piloto', other: '{n} pilotos' },
  'race.ent.grid': 'Todos no grid',
  'race.ent.pilotsList': '{n} pilotos: {names}',
  'race.ent.aloneRoad': 'Só você e a estrada',
  'race.ent.versus': 'X',
  'race.ent.start': 'Largada',
  'race.ent.skipBtn': 'Pular',
  'race.you': 'Você',
});

const NAMES_TOLD = 5;

/** Free roam has no entry, and so no title. */
function modeTitle({ mode, cl }: MatchRecord): string {
  return trKnown(`race.ent.mode.${mode === 'survival' && cl ? 'classic' : mode}`, '');
}

export function entryTitle(match: MatchRecord): string {
  if (match.rk) return tr('race.ent.duelTitle');
  return match.prace?.name || modeTitle(match);
}

export function entryMeta(match: MatchRecord): string {
  const { mode, goal, cl, rr, prace, players, rk } = match;
  if (rk) return tr('race.ent.duelMeta', { t: rk.T, m: fmtInt(goal) });
  const facts = [
    prace?.name && modeTitle(match),
    goal > 0 && (mode !== 'survival' || cl) ? tr('race.ent.m.goal', { m: fmtInt(goal) }) : lastWins(mode),
    mode === 'racha' && tr('race.ent.m.noTraffic'),
    (mode === 'racha' || rr) && tr('race.ent.m.radar'),
    tr('race.ent.m.pilots', { n: players.length }),
  ];
  return facts.filter(Boolean).join(' · ');
}

const lastWins = (mode: MatchRecord['mode']): string => (mode === 'survival' ? tr('race.ent.m.last') : '');

/** Two lines, for the flight over the grid. */
export type Caption = readonly [name: string, sub: string];
/** For the shots of the whole grid, of the only rival, and of the player. */
export type EntryCaptions = Readonly<Record<'room' | 'rival' | 'me', Caption>>;

export function matchCaptions(match: MatchRecord): EntryCaptions {
  return { room: roomCaption(match), rival: rivalCaption(match), me: myCaption(match) };
}

export function careerCaptions({ fase, kicker }: CarreiraTentativa): EntryCaptions {
  const names = fase.rivais.map(({ nome }) => nome);
  return {
    room: [kicker, names.join(' · ') || tr('race.ent.aloneRoad')],
    rival: [names.at(0) ?? tr('race.pilot'), tr('race.ent.rival')],
    me: [tr('race.you'), trData(`carreira.f.${fase.id}.n`, fase.nome)],
  };
}

function roomCaption({ id, players, prace, rk }: MatchRecord): Caption {
  const others = players.filter((player) => player.id !== id).map(({ name }) => name);
  const names = others.slice(0, NAMES_TOLD).join(' · ');
  if (rk) return [tr('race.ent.duel', { t: rk.T }), names];
  const sub = names ? tr('race.ent.pilotsList', { n: players.length, names }) : tr('race.ent.aloneRoad');
  return [prace?.name || tr('race.ent.grid'), sub];
}

function myCaption(match: MatchRecord): Caption {
  return [tr('race.you'), standingText(match, match.id) || nameOf(match, match.id)];
}

/** The one opponent of a duel between two; 0 in any other race. */
export function rivalOf({ rk }: MatchRecord): number {
  return rk?.T === 1 ? (rk.teams[1 - rk.team].at(0) ?? 0) : 0;
}

function rivalCaption(match: MatchRecord): Caption {
  const id = rivalOf(match);
  return [nameOf(match, id) || tr('race.pilot'), standingText(match, id) || tr('race.ent.rival')];
}

const nameOf = ({ players }: MatchRecord, id: number): string => players.find((player) => player.id === id)?.name ?? '';

/** "Lenda II · 1.450 PR"; empty outside ranked duels. */
export function standingText({ rk }: MatchRecord, id: number): string {
  const standing = rk?.pr[id];
  return standing ? `${rankTierLabel(standing.tier, standing.div)} · ${rankPointsText(standing.pr)}` : '';
}
