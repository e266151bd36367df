/** The families of achievements: which part of the sheet they stand in, their pictures, and the grades of their medals. */
import { html, type Markup } from '@/base/dom/html';
import { isOneOf } from '@/base/fields';
import { BUILD_TAG } from '@/shell/buildSettings';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Achievement, AchievementRarity, EarnedAchievement } from './achievementRecords';

// `groupTitle` builds its key as `conq.g.` plus the name of the group, so a row added to `GROUPS`
// needs a text of the same name here.
registerTexts({
  'conq.cat.road': 'Estrada',
  'conq.cat.chase': 'Perseguição e fugas',
  'conq.cat.near': 'Raspões e nitro',
  'conq.cat.speed': 'Velocidade',
  'conq.cat.online': 'Online',
  'conq.cat.ranked': 'Ranqueada',
  'conq.cat.daily': 'Desafio do dia e fidelidade',
  'conq.cat.account': 'Conta e garagem',
  'conq.cat.other': 'Outras',

  'conq.g.km': 'Quilômetros',
  'conq.g.run': 'Corridas',
  'conq.g.record': 'Recorde',
  'conq.g.free': 'Pista livre',
  'conq.g.time': 'Resistência',
  'conq.g.chase': 'Perseguição',
  'conq.g.chaseT': 'Resistência na Perseguição',
  'conq.g.escape': 'Fugas da polícia',
  'conq.g.escrun': 'Fugas numa corrida',
  'conq.g.near': 'Raspões',
  'conq.g.combo': 'Raspões numa corrida',
  'conq.g.nitro': 'Nitro',
  'conq.g.speed': 'Velocidade',
  'conq.g.win': 'Vitórias online',
  'conq.g.online': 'Corridas online',
  'conq.g.marca': 'Marca do Clássico',
  'conq.g.rkwin': 'Vitórias na Ranqueada',
  'conq.g.rktier': 'Ranques',
  'conq.g.rkstreak': 'Sequência na Ranqueada',
  'conq.g.daily': 'Desafio do dia',
  'conq.g.dtop': 'Topo do Desafio do dia',
  'conq.g.streak': 'Dias seguidos',
  'conq.g.friend': 'Amigos',
  'conq.g.pass': 'Passe',
  'conq.g.garage': 'Garagem',
});

/** In the sheet's order. */
export const CATEGORIES = ['road', 'chase', 'near', 'speed', 'online', 'ranked', 'daily', 'account', 'other'] as const;
/**
 * No row of `GROUPS` stands in `other`. It is what `categoryOf` answers for a group that the table
 * does not know.
 */
export type Category = (typeof CATEGORIES)[number];

/** On the icons' grid of 24 units. */
// biome-ignore format: a table
const GROUPS = {
  km:       ['road',    'M6.5 20 10 4M17.500 20 14 4M12 19v-3M12 13v-2.500M12 8V6'],
  run:      ['road',    'M6 21V4.500M6 5h12l-2.500 4 2.500 4H6'],
  record:   ['road',    'M8 4h8v5a4 4 0 0 1-8 0zM8 5.500H4.500c0 3 1.300 4.600 3.800 5M16 5.500h3.500c0 3-1.300 4.600-3.800 5M12 13v4M8 20h8M10 17h4v3'],
  free:     ['road',    'M12 12c-2-3-3.600-4-5.500-4a4 4 0 0 0 0 8c1.900 0 3.500-1 5.500-4s3.600-4 5.500-4a4 4 0 0 1 0 8c-1.900 0-3.500-1-5.500-4z'],
  time:     ['road',    'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16zM12 8v4.500l3 2'],
  chase:    ['chase',   'M5 19h14M7 19v-5a5 5 0 0 1 10 0v5M12 3v2.500M4.500 6l1.800 1.800M19.500 6l-1.800 1.800M12 12.500v3'],
  chaseT:   ['chase',   'M12 6.500a7 7 0 1 0 0 14 7 7 0 0 0 0-14zM12 10v3.500l2.200 1.500M3.500 7.500 7 4.200M20.500 7.500 17 4.200'],
  escape:   ['chase',   'M10 4H5v16h5M9.500 12H20M16 8l4 4-4 4'],
  escrun:   ['chase',   'M4 12h12M12 8l4 4-4 4M20 5v14'],
  near:     ['near',    'M4.500 4v16M19.500 4v16M8 12h8M10.200 9.500 7.700 12l2.500 2.500M13.800 9.500l2.500 2.500-2.500 2.500'],
  combo:    ['near',    'M12.500 3c.5 3.600 5 5.500 5 10.500a5.500 5.500 0 0 1-11 0c0-2.300 1-3.700 2.200-4.800.1 1.700.8 2.700 1.800 3.100C10.200 8.500 11 5.500 12.500 3z'],
  nitro:    ['near',    'M13.500 3 6 13.500h5L10 21l8-11h-5.500z'],
  speed:    ['speed',   'M5 17.500a8.500 8.500 0 1 1 14 0M12 14.500l4-5M4 12.500h1.800M18.200 12.500H20M12 4.500v1.800'],
  win:      ['online',  'M4 8l4 3.500 4-7 4 7L20 8l-1.500 9.500h-13zM6 20.500h12'],
  online:   ['online',  'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16zM4 12h16M12 4c-4.500 4.500-4.500 11.500 0 16M12 4c4.500 4.500 4.500 11.500 0 16'],
  marca:    ['online',  'M7 21V3.500L18 8 7 12.500M4.500 21h5'],
  rkwin:    ['ranked',  'M9.500 20V9h5v11M9.500 13h-6v7M14.500 15.500h6V20M3 20h18M12 3.500V6'],
  rktier:   ['ranked',  'M12 3.500 19 6v5.500c0 4.500-3 7.500-7 9-4-1.500-7-4.500-7-9V6zM9 12l2.200 2.200L15.500 10'],
  rkstreak: ['ranked',  'M4 17l5-5 3.500 3.500L20 8M15 8h5v5'],
  daily:    ['daily',   'M5 6h14v14H5zM5 10h14M9 3.500V7M15 3.500V7M8.500 14h2.500M13.500 14H15'],
  dtop:     ['daily',   'M5 6h14v14H5zM9 3.500V7M15 3.500V7M12 9.500l1.200 2.400 2.600.4-1.900 1.800.5 2.600-2.400-1.200-2.400 1.200.5-2.600-1.900-1.800 2.600-.4z'],
  streak:   ['daily',   'M10 14a4 4 0 0 1 0-5.600l2.500-2.500a4 4 0 0 1 5.600 5.600L16.500 13M14 10a4 4 0 0 1 0 5.600l-2.500 2.500a4 4 0 0 1-5.600-5.600L7.500 11'],
  friend:   ['account', 'M9 5a3 3 0 1 0 0 6 3 3 0 0 0 0-6zM3.500 19c0-3.300 2.200-5 5.500-5s5.500 1.700 5.500 5M15.500 5.500a2.800 2.800 0 0 1 0 5.200M17 14.300c2.200.5 3.500 2.100 3.500 4.700'],
  pass:     ['account', 'M12 4l2.400 5 5.600.7-4.100 3.800 1.100 5.500-5-2.700-5 2.700 1.100-5.500L4 9.700 9.600 9z'],
  garage:   ['account', 'M4 16.500v-4l2.500-5h11l2.500 5v4zM4 12.500h16M6.500 16.500v2M17.500 16.500v2M7.500 14.500h1.500M15 14.500h1.500'],
} as const satisfies Record<string, readonly [Category, string]>;

/**
 * `as const satisfies` checks that each row has a real category and a drawing, yet keeps the
 * literal keys. A new row therefore widens this type by itself, and `GROUP_OF_PREFIX` may then
 * point to it.
 */
type Group = keyof typeof GROUPS;

/** A digit must follow, so that "escrun4" is none of the "esc". */
// biome-ignore format: a table
const GROUP_OF_PREFIX: Readonly<Record<string, Group>> = {
  chaseT: 'chaseT', chase: 'chase', escrun: 'escrun', esc: 'escape', km: 'km', run: 'run', near: 'near', combo: 'combo',
  rec: 'record', free: 'free', time: 'time', nitro: 'nitro', win: 'win', onl: 'online', cm: 'marca', rkw: 'rkwin',
  rkt: 'rktier', rks: 'rkstreak', daily: 'daily', dt: 'dtop', dw: 'dtop', streak: 'streak', ref: 'friend', pass: 'pass',
  cars: 'garage', fav: 'garage', avg: 'speed',
};

/** The grades of a medal, 0 to 3, and their colours. */
export const RARITIES: readonly AchievementRarity[] = ['c', 'r', 'e', 'l'];
/**
 * The index is the grade, in the order of `RARITIES`: `c` is 0 and `l` is 3. The card writes these
 * numbers as CSS colours with `toString(16)`, which drops leading zeros, so a colour below
 * 0x100000 would come out with too few digits.
 */
export const TIER_HEX = [0xe0925a, 0xe4e8ee, 0xffd36b, 0x7fe7ff] as const;
/** What the gold of a medal says of its grade, when nothing else does. */
const GOLD_OF_TIER = { top: 300, high: 200 } as const;

/**
 * Groups come from the server as plain strings. `Object.hasOwn` keeps names that objects inherit,
 * such as `toString`, from passing as rows of the table.
 */
const isGroup = (name: string): name is Group => Object.hasOwn(GROUPS, name);

/**
 * Used where an achievement comes without its group. It reads the letters before the first digit:
 * `chase3000` gives `chase`, `esc4` gives `escape`, and both `dt` and `dw` lead to `dtop`. An
 * unknown prefix ends in `run`, so the caller gets a group with a title and a drawing in any case.
 */
export function groupOf(id: string): Group {
  // The letters must start the id and touch the digit. An id without a digit, or with another sign
  // in between, leaves an empty prefix.
  const prefix = id.match(/^([a-zA-Z]+)\d/)?.[1] ?? '';
  // `toString1` has the prefix `toString`, which a plain lookup would find on the prototype and
  // return as a function. The check for an own key sends it to `run`.
  return Object.hasOwn(GROUP_OF_PREFIX, prefix) ? GROUP_OF_PREFIX[prefix] : 'run';
}

/**
 * The first entry of a row is its category, the second its drawing.
 */
export const categoryOf = (group: string): Category => (isGroup(group) ? GROUPS[group][0] : 'other');

/** A group of a newer server shows its own name. */
export const groupTitle = (group: string): string => (isGroup(group) ? tr(`conq.g.${group}`) : group);

/**
 * An unknown group borrows the drawing of `run`, though `categoryOf` puts it in `other` and
 * `groupTitle` leaves its name as it is. The stroke is `currentColor`, so the glyph takes the text
 * colour of the element around it.
 */
export function groupGlyph(group: string): Markup {
  const [, drawing] = GROUPS[isGroup(group) ? group : 'run'];
  return html`<svg class="ach-glyph" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"><path d="${drawing}"/></svg>`;
}

/** Undefined without a known rarity. */
export function tierOfRarity(rarity: unknown): number | undefined {
  // The position in `RARITIES` is the grade, so `e` gives 2. Callers must compare the answer with
  // undefined, because the grade 0 of `c` is falsy too.
  return isOneOf(rarity, RARITIES) ? RARITIES.indexOf(rarity) : undefined;
}

/** The grade of a medal that has just been earned. */
export function tierOf({ r, gold, tag }: Pick<Achievement, 'r'> & Pick<EarnedAchievement, 'gold' | 'tag'>): number {
  // A known rarity decides alone, whatever the prize. The gold and the tag are weighed when `r` is
  // missing, as it is when the list of achievements did not arrive in time.
  const tier = tierOfRarity(r);
  if (tier !== undefined) return tier;
  // The highest grade needs both: 300 gold with a tag gives 3, while 300 without one falls through
  // to the next line and gives 2.
  if (tag && gold >= GOLD_OF_TIER.top) return 3;
  if (gold >= GOLD_OF_TIER.high) return 2;
  // A small prize of either kind makes grade 1, and no prize at all makes 0. An empty `tag` counts
  // as none.
  return gold > 0 || tag ? 1 : 0;
}

/** The medal without its glyph. */
export const medalStillUrl = (tier: number): string => `./ach/medalha-t${tier}.webp?v=${BUILD_TAG}`;
