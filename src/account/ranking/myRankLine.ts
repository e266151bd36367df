/** The line under a board that says where the player stands, and, when they are not on it, why. */
import { fmtDistance, fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { BOARD_ROWS, type Board } from './boards';

// Composes the sentence about the player's own place as plain text, without touching the page.
// `myRankLine` first settles the cases in which the account cannot be listed, then `standing`
// looks the name up in the list, and for a missing name `wayIn` compares the account's record with
// the last row. The device's own record never decides the place; it is only added as a remark.
registerTexts({
  'rank.me.win1': '{n} vitória',
  'rank.me.winN': '{n} vitórias',
  'rank.me.login': 'Entre na sua conta para aparecer no ranking.',
  'rank.me.localOut': ' O recorde deste aparelho ({v}) não está no ranking: corrida sem conta não entra.',
  'rank.me.ios':
    ' No iPhone, o app da Tela de Início tem login separado do Safari: entre de novo aqui com a mesma conta.',
  'rank.me.blocked':
    'Seu apelido foi bloqueado pela moderação, por isso a conta não aparece no ranking (os recordes continuam guardados). Fale com o suporte no Discord do Corvena.',
  'rank.me.hidden':
    'Você escolheu não aparecer no ranking (Conta → Privacidade). Seus recordes continuam guardados e voltam ao desmarcar.',
  'rank.me.yKmSeason': 'Seus km nesta temporada',
  'rank.me.yRecSeason': 'Seu recorde nesta temporada',
  'rank.me.yRec': 'Seu recorde na conta',
  'rank.me.localBig':
    ' O recorde deste aparelho ({v}) é maior que o da conta: corridas sem conta, de outra conta ou que não chegaram ao servidor não contam.',
  'rank.me.pos': 'Você está em {n}º lugar ({v}).',
  'rank.me.none': 'Nenhuma corrida sua entrou neste ranking ainda.',
  'rank.me.yours': '{y}: {v}.',
  'rank.me.kmNext': 'Entram no ranking na sua próxima corrida.',
  'rank.me.soon': 'Ele entra no ranking em alguns segundos: abra de novo.',
  'rank.me.kmLater': 'Eles entram no ranking na sua próxima corrida.',
  'rank.me.reopen': 'Se ele não aparece na lista, abra o ranking de novo em alguns segundos.',
});
registerTexts({ 'rank.me.cut': 'Para entrar no top {top} precisa passar de {v}.' }, { top: BOARD_ROWS });

/**
 * `RankedUser` picks its fields through this table, so a board added to `Board` does not compile
 * until it has an entry here.
 */
const OWN_FIELD = { solo: 'best', chase: 'bestChase', free: 'bestFree', wins: 'wins', km: 'odoSeason' } as const;

export type RankedUser = Pick<
  AccountUser,
  'name' | 'nameBlocked' | 'hideRank' | 'seasonBest' | (typeof OWN_FIELD)[Board]
>;
type Rows = readonly { name: string; value: number }[];

/** What this device knows that the server does not. */
export interface DeviceRecord {
  /** The device's own record in the board's mode; 0 where it keeps none. */
  localBest: number;
  /** An iPhone's home-screen app does not share Safari's sign-in, which surprises its players. */
  homeScreenApp: boolean;
}

export function boardValueText(board: Board, value: number): string {
  // Distances are in metres and are cut, not rounded: 6900 reads "6 km", so no kilometre shows
  // before it is complete.
  if (board === 'km') return `${fmtInt(Math.floor(value / 1000))} km`;
  if (board === 'wins') return tr(value === 1 ? 'rank.me.win1' : 'rank.me.winN', { n: fmtInt(value) });
  return fmtDistance(value);
}

export function myRankLine(board: Board, list: Rows, user: RankedUser | null, device: DeviceRecord): string {
  const local = { v: boardValueText(board, device.localBest) };
  if (!user) {
    const unsent = device.localBest > 0 ? tr('rank.me.localOut', local) : '';
    return tr('rank.me.login') + unsent + (device.homeScreenApp ? tr('rank.me.ios') : '');
  }
  // The block is tested before the player's own choice, so an account with both is told of the
  // block.
  if (user.nameBlocked) return tr('rank.me.blocked');
  if (user.hideRank) return tr('rank.me.hidden');
  const own = Math.floor(user[OWN_FIELD[board]]);
  // After a season's end the device's record is an old one, and no sign that something went missing.
  const unexplained = device.localBest > own && user.seasonBest.length === 0;
  // With 8000 on the device and 5063 on the account the remark is added; equal records add
  // nothing.
  return standing(board, list, user, own) + (unexplained ? tr('rank.me.localBig', local) : '');
}

function standing(board: Board, list: Rows, user: RankedUser, own: number): string {
  const index = list.findIndex(({ name }) => name === user.name);
  // The value shown is the one in the list, which can differ from the account's own field while
  // the two are out of step.
  if (index >= 0) return tr('rank.me.pos', { n: index + 1, v: boardValueText(board, list[index].value) });
  // `own` is already rounded down, so a record below 1 counts as none.
  if (own <= 0) return tr('rank.me.none');
  const yours = tr('rank.me.yours', { y: ownLabel(board, user), v: boardValueText(board, own) });
  return `${yours} ${wayIn(board, list, own)}`;
}

function ownLabel(board: Board, user: RankedUser): string {
  if (board === 'km') return tr('rank.me.yKmSeason');
  return tr(user.seasonBest.length > 0 ? 'rank.me.yRecSeason' : 'rank.me.yRec');
}

function wayIn(board: Board, list: Rows, own: number): string {
  // A list with free places has no value to beat, so a missing record can only be waiting to get
  // in.
  if (list.length < BOARD_ROWS) return tr(board === 'km' ? 'rank.me.kmLater' : 'rank.me.reopen');
  // Relies on the list running from the highest value to the lowest. If the last of 100 rows holds
  // 5000, a record of 6000 is told to wait, while 4000, and 5000 itself, get the value to pass.
  const cut = list[list.length - 1].value;
  if (own > cut) return tr(board === 'km' ? 'rank.me.kmNext' : 'rank.me.soon');
  return tr('rank.me.cut', { v: boardValueText(board, cut) });
}
