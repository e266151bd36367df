// Sixteen players with all that can stand around a name, long names among them.
import type { NameLine } from '@/account/tags/nameLine';

interface NamedPlayer extends NameLine {
  name: string;
  xs?: boolean;
  pf?: 'm' | 'p' | 'c' | 'v';
}

/**
 * The position of an entry is its number for playerNamed, so a new one in the middle changes who
 * stands at the later numbers.
 */
const PLAYERS: readonly NamedPlayer[] = [
  { name: 'Madrugadao_BR_99', vip: true, title: 'Rei da Serra', pod: 1, tags: ['camps1', 'vip', 'km100k'] },
  { name: 'Bia', clan: { t: 'RJ21', c: 'gold' }, tags: ['rkc1'], pf: 'c' },
  { name: 'WWWWWWWWWWWWWWWW', vip: true, tags: ['lv500', 'cqfuga', 'vip', 'pass'], pod: 2 },
  { name: 'nando.turbo', tags: [], pf: 'm' },
  { name: 'Convidada', gt: true, clan: { t: 'TUBE', c: 'red' }, tags: ['admin'] },
  { name: 'Vulto', tags: ['t333', 'rkg2'], xs: true },
  { name: 'Duda Rocha', tags: ['pass'] },
  { name: 'japa.do.giro', pod: 3, tags: ['tester', 'lv50'] },
  { name: 'Tonho', tags: [] },
  { name: 'rafa_sem_freio_2', tags: ['supporter', 'km10k', 's1'] },
  { name: 'Leka', clan: { t: 'ZL', c: 'cyan' }, tags: ['lv25'] },
  { name: 'Carol 300', vip: true, tags: ['vip'] },
  { name: 'vitinho.fixa', tags: [] },
  { name: 'MMMMMMMMMMMM', tags: ['km1k'] },
  { name: 'Zeca Caracol', tags: ['cqnitro'], pf: 'v' },
  { name: 'Tati', tags: [] },
];

/**
 * Wraps around after the last of the sixteen: 16 gives the first entry again and 17 gives Bia. It
 * needs a whole number from zero up, since -1 % 16 stays -1 and finds no entry. The entry itself
 * is handed out, not a copy.
 */
export const playerNamed = (nth: number): NamedPlayer => PLAYERS[nth % PLAYERS.length];
