/** How a stored replay is put into words, and every text of the replay screens. */
import { clockText, twoDigits } from '@/base/maths';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ReplayMeta } from '../file/replayStore';
import type { ReplayFault } from '../file/replayTypes';

// Registered as the module loads, so whoever shows these keys must have imported it. The keys
// under `rpl.mode.` and `rpl.err.` are put together at run time from a mode or a fault, so a new
// one of either needs a text here with the same ending.
registerTexts({
  'rpl.title': 'Meus replays',
  'rpl.local': 'Os replays ficam só neste aparelho: nada vai para o servidor.',
  'rpl.empty':
    'Nenhum replay salvo ainda. No fim de uma partida da Ranqueada ou de um duelo, toque em "Salvar replay".',
  'rpl.close': 'Fechar',
  'rpl.share': 'Compartilhar arquivo',
  'rpl.delete': 'Apagar',
  'rpl.deleteAsk': 'Apagar este replay? Não dá para desfazer.',
  'rpl.import': 'Importar arquivo',
  'rpl.importOk': 'Replay importado',
  'rpl.imported': 'de outra pessoa',
  'rpl.keep': 'Marcar para não apagar',
  'rpl.usage': '{n} de {max} replays · {mb} de {maxMb} MB',
  'rpl.mode.ranked': 'Ranqueada',
  'rpl.mode.survival': 'Sobrevivência',
  'rpl.mode.classic': 'Clássico',
  'rpl.mode.finish': 'Chegada',
  'rpl.mode.racha': 'Racha',
  'rpl.vs': 'contra {names}',
  'rpl.won': 'Vitória',
  'rpl.lost': 'Derrota',
  'rpl.place': '{n}º de {of}',
  'rpl.save': 'Salvar replay',
  'rpl.saving': 'Salvando…',
  'rpl.saved': 'Replay salvo · Ver',
  'rpl.saveFail': 'Não deu para salvar o replay neste aparelho',
  'rpl.pruned': {
    one: 'limite: o replay mais antigo foi apagado',
    other: 'limite: os {n} replays mais antigos foram apagados',
  },
  'rpl.err.invalid': 'Arquivo de replay inválido ou corrompido.',
  'rpl.err.newer': 'Este replay é de uma versão mais nova do jogo. Atualize o Corvena para assistir.',
  'rpl.err.older': 'Este replay é de uma versão antiga e não pode mais ser tocado.',
  'rpl.err.world': 'Este replay é de uma versão antiga da pista e não pode mais ser tocado.',
  'rpl.err.nozip': 'Este aparelho não consegue abrir este replay. Atualize o navegador ou o app.',
  'rpl.err.busy': 'Volte ao menu para assistir.',
  'rpl.err.nostore': 'Este aparelho não deixa guardar replays (navegação anônima ou sem espaço).',
});

const NAMED_OPPONENTS = 3;

/**
 * The `cl` flag counts only for survival; in the other modes it is ignored and the mode's own name
 * is shown.
 */
export function modeName({ mode, cl }: Pick<ReplayMeta, 'mode' | 'cl'>): string {
  return tr(mode === 'survival' && cl ? 'rpl.mode.classic' : `rpl.mode.${mode}`);
}

/**
 * Ranked goes by `won` alone and the other modes by place. There, 1 of 4 is a victory and 3 of 4
 * reads '3º de 4', while 1 of 1 reads '1º de 1', as nobody was beaten. A place of zero or less
 * gives an empty text, which the list leaves out.
 */
export function resultText({ mode, won, place, of }: Pick<ReplayMeta, 'mode' | 'won' | 'place' | 'of'>): string {
  if (place <= 0) return '';
  if (mode === 'ranked') return tr(won ? 'rpl.won' : 'rpl.lost');
  return place === 1 && of > 1 ? tr('rpl.won') : tr('rpl.place', { n: place, of });
}

/** "contra Ana, Bia, Caio +2", or nothing where nobody else drove. */
export function opponentsText({ opp }: Pick<ReplayMeta, 'opp'>): string {
  if (opp.length === 0) return '';
  // Five opponents leave 2 for the suffix. Three leave 0 and two leave -1, and neither gets a
  // suffix.
  const more = opp.length - NAMED_OPPONENTS;
  const names = tr('rpl.vs', { names: opp.slice(0, NAMED_OPPONENTS).join(', ') });
  return more > 0 ? `${names} +${more}` : names;
}

/**
 * Cuts off fractions instead of rounding, so 59.9 seconds count as 59, and a negative time counts
 * as 0.
 */
export function fmtTime(seconds: number): string {
  return clockText(Math.max(0, Math.floor(seconds)));
}

/**
 * Takes the faults of decoding plus two that the screens find themselves: the game is not free to
 * play a replay, or the store failed.
 */
export function failText(why: ReplayFault | 'busy' | 'nostore'): string {
  return tr(`rpl.err.${why}`);
}

export function prunedText(count: number): string {
  return tr('rpl.pruned', { n: count });
}

export function replayFileName({ mode, at }: Pick<ReplayMeta, 'mode' | 'at'>, extension: 'replay' | 'mp4' | 'webm') {
  const date = new Date(at);
  // `getMonth` counts from 0, so March is 2 and needs the 1 added. Date and time are those of the
  // device's time zone. Seconds are left out, so two replays of one mode from the same minute get
  // the same name.
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('');
  const time = [date.getHours(), date.getMinutes()].map(twoDigits).join('');
  return `corvena-${mode}-${day}-${time}.${extension}`;
}
