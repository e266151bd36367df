/** Paints and neons that are earned: at events, in ranked duels and seasons, by level, club and collection. */
import { numbered } from '@/base/numberedText';
import { type ColorEntry, findById } from './colorTable';
import { parseSeasonLook, SEASON_TIERS, seasonColors } from './rankingSeasons';

/** Only its item unlocks it; VIP never does. */
export interface EventLook extends ColorEntry {
  /**
   * Kind and id joined by a colon, such as `paint:lv_lua`. The kind has to be there because an id
   * can serve twice: `hw26_abobora` is both a paint and a neon.
   */
  readonly item: string;
  /** Where it comes from, as the player reads it. */
  readonly event: string;
  /** How to get it. */
  readonly how: string;
  /**
   * Groups the looks of one source. The club lists below are picked by it, so it must be the same
   * string on every look of that source.
   */
  readonly evId: string;
  /** Listed only for those who have it. */
  readonly excl?: boolean;
}

/**
 * These words are also the prefixes of the item strings, so they cannot change without changing
 * the items that players own.
 */
type LookKind = 'paint' | 'neon';
/**
 * Rows are written without their item, so that `withItems` can derive it and the two never
 * disagree.
 */
type EventRow = Omit<EventLook, 'item'>;
type Source = Pick<EventLook, 'event' | 'how' | 'evId'>;
type ColorRow = readonly [id: string, name: string, hex: number];

/**
 * There is no `how` here, since each look of the event has its own mission or price; the rows add
 * it after the spread.
 */
const KIDS = { event: 'Dia das Crianças 2026', evId: 'criancas-2026' } as const;
const HALLOWEEN = { event: 'Halloween 2026', evId: 'halloween-2026' } as const;
const RANKED = { event: 'Duelo Ranqueado S1', evId: 'ranqueada-s1' } as const;
/**
 * Unlike the events above, this source has one `how` for all its looks, so `earnedBy` can fill in
 * whole rows from an id, a name and a colour.
 */
const LEVELS: Source = { event: 'Níveis', how: 'Recompensa de nível', evId: 'niveis' };
const CLUB: Source = { event: 'Clube Corvena', how: 'Item exclusivo do mês do Clube Corvena', evId: 'clube' };
const COLLECTIONS: Source = { event: 'Coleções', how: 'Complete a coleção na Loja', evId: 'colecao' };

/** What an event asks for a look: the goal of its mission, or its price in gold. */
export const EVENT_TERMS = {
  kidsNear: 60,
  kidsKm: 15,
  halloweenNear: 120,
  halloweenKm: 25,
  haunted: 2600,
  ghost: 2000,
} as const;

/**
 * CSS backgrounds, keyed by paint id. Collection paints that are not listed get an undefined
 * `swatch`. In `col_supercelula` the first gradient is drawn on top, so the lightning streak has
 * to stay before the sky.
 */
export const COLLECTION_SWATCHES: Readonly<Record<string, string>> = {
  col_sakura_noite: 'radial-gradient(circle at 32% 30%, #ffd1e4 0%, #e0598f 14%, #4a1230 46%, #14050d 100%)',
  col_radioativo: 'radial-gradient(circle at 32% 30%, #e9ffb8 0%, #7cff1e 14%, #1c3d0c 48%, #050a03 100%)',
  col_supercelula:
    'linear-gradient(135deg, transparent 40%, #f4ecff 45%, #b98cff 48%, transparent 53%), ' +
    'radial-gradient(circle at 32% 30%, #3f6a78 0%, #173040 40%, #08141c 78%, #020507 100%)',
};

/**
 * Copies the rows in their order and adds the item: `hw26_abobora` becomes `paint:hw26_abobora` in
 * one table and `neon:hw26_abobora` in the other.
 */
function withItems(kind: LookKind, rows: readonly EventRow[]): readonly EventLook[] {
  return rows.map((row) => ({ ...row, item: `${kind}:${row.id}` }));
}

/**
 * The source is spread into every row; it holds only `event`, `how` and `evId`, so it cannot
 * overwrite the id, name or colour.
 */
function earnedBy(source: Source, rows: readonly ColorRow[]): EventRow[] {
  return rows.map(([id, name, hex]) => ({ id, name, hex, ...source }));
}

/**
 * The rank serves as both name and goal: 'Nitro' gives the name 'Nitro S1' and the line 'Chegue em
 * Nitro no Duelo Ranqueado S1'. The Challenger paint spreads this result first and then replaces
 * `event` and `how`, but keeps the `evId`.
 */
function rankReward(id: string, rank: string, hex: number): EventRow {
  return { id, name: `${rank} S1`, hex, ...RANKED, how: `Chegue em ${rank} no ${RANKED.event}` };
}

/**
 * Builds the look of a season from its item alone, as no table lists them. Gives null for anything
 * that is not a season's reward.
 */
function seasonReward(item: string): EventLook | null {
  // Without a colon, `indexOf` gives -1 and the whole string is taken as the id; the comparison
  // below then turns it down for its missing kind.
  const id = item.slice(item.indexOf(':') + 1);
  const reward = parseSeasonLook(id);
  // The tier decides the kind, so a well-formed id under the wrong kind is refused: `neon:camp_s2`
  // parses, but `camp` is a paint tier and only `paint:camp_s2` passes.
  if (!reward || item !== `${reward.kind}:${id}`) return null;
  const { tier, n } = reward;
  // For `paint:podio_s7` this gives 'Pódio S7' in the main colour of season 7, the seventh of the
  // eight colour sets (0xff8a2a). The champion wears the glow colour instead, which sets the two
  // paints of a season apart.
  return {
    id,
    item,
    name: `${SEASON_TIERS[tier].title} S${n}`,
    hex: tier === 'camp' ? seasonColors(n).glow : seasonColors(n).main,
    event: `Temporada ${n}`,
    how: `Termine a Temporada ${n} em ${SEASON_TIERS[tier].place} de um ranking`,
    evId: `temporada-s${n}`,
  };
}

/** All but the seasons'. */
export const EVENT_PAINTS = withItems('paint', [
  {
    id: 'kids26_algodao',
    name: 'Algodão-Doce',
    hex: 0xff86cf,
    ...KIDS,
    how: numbered('Missão do Dia das Crianças: passe raspando {n} vezes', EVENT_TERMS.kidsNear),
  },
  {
    id: 'hw26_abobora',
    name: 'Abóbora Neon',
    hex: 0xff6a12,
    ...HALLOWEEN,
    how: numbered('Missão do Halloween: passe raspando {n} vezes', EVENT_TERMS.halloweenNear),
  },
  {
    id: 'hw26_assombrada',
    name: 'Assombrada',
    hex: 0x2a1438,
    ...HALLOWEEN,
    how: numbered('Loja do Halloween: {n} de ouro', EVENT_TERMS.haunted),
  },
  rankReward('rks1_turbo', 'Turbo', 0x2b2d36),
  rankReward('rks1_nitro', 'Nitro', 0x7fd8ff),
  {
    ...rankReward('rks1_chall', 'Challenger', 0xc9b4ff),
    event: 'Duelo Ranqueado S1 · Só para Challenger',
    how: 'Seja Challenger no fim do Duelo Ranqueado S1',
    excl: true,
  },
  ...earnedBy(LEVELS, [
    ['lv_asfalto', 'Asfalto Molhado', 0x2b3440],
    ['lv_farol', 'Farol Alto', 0xe6efff],
    ['lv_lua', 'Lua Cheia', 0xd8cfb4],
    ['lv_neblina', 'Neblina', 0x7d8a96],
    ['lv_cobre', 'Cobre Queimado', 0xa4532e],
    ['lv_obsidiana', 'Obsidiana', 0x17131f],
    ['lv_safira', 'Safira Profunda', 0x1f43b0],
    ['lv_realeza', 'Violeta Real', 0x7a1fd0],
    ['lv_eclipse', 'Eclipse', 0x2e0d40],
    ['lv_supernova', 'Supernova', 0xffd27a],
    ['lv_infinito', 'Infinito', 0x00e5d0],
  ]),
  ...earnedBy(CLUB, [
    ['clube_meianoite', 'Meia-Noite Clube', 0x1d2252],
    ['clube_ametista', 'Ametista Clube', 0x7a3cff],
    ['clube_cobre', 'Cobre Corvena', 0xb8643a],
    ['clube_jade', 'Jade Clube', 0x1fa37a],
    ['clube_vinho', 'Vinho Clube', 0x6e1530],
    ['clube_perola', 'Pérola Corvena', 0xd9d4e8],
  ]),
  ...earnedBy(COLLECTIONS, [
    ['col_champanhe', 'Champanhe Cromo', 0xd9c58f],
    ['col_prisma', 'Prisma', 0x7b6cff],
    ['col_pista', 'Amarelo Pista', 0xffc61a],
    ['col_sakura_noite', 'Sakura Corvena', 0x3a1028],
    ['col_radioativo', 'Radioativa', 0x0f2a0a],
    ['col_supercelula', 'Supercélula', 0x0b1a24],
  ]).map((row) => ({ ...row, swatch: COLLECTION_SWATCHES[row.id] })),
]);

/** All but the seasons'. */
export const EVENT_NEONS = withItems('neon', [
  {
    id: 'kids26_pipa',
    name: 'Pipa',
    hex: 0x3ad0ff,
    ...KIDS,
    how: numbered('Missão do Dia das Crianças: percorra {n} km', EVENT_TERMS.kidsKm),
  },
  {
    id: 'hw26_abobora',
    name: 'Abóbora',
    hex: 0xff7a1a,
    ...HALLOWEEN,
    how: numbered('Missão do Halloween: percorra {n} km', EVENT_TERMS.halloweenKm),
  },
  {
    id: 'hw26_fantasma',
    name: 'Fantasma',
    hex: 0x5cffb0,
    ...HALLOWEEN,
    how: numbered('Loja do Halloween: {n} de ouro', EVENT_TERMS.ghost),
  },
  rankReward('rks1_ignicao', 'Ignição', 0xffa23a),
  rankReward('rks1_fantasma', 'Fantasma', 0x9d5cff),
  rankReward('rks1_chall', 'Challenger', 0xf3c552),
  ...earnedBy(LEVELS, [
    ['lv_poste', 'Poste Âmbar', 0xffa63a],
    ['lv_madrugada', 'Madrugada', 0x5b4dff],
    ['lv_aurora', 'Aurora', 0x3dffb8],
    ['lv_vulcao', 'Vulcão', 0xff3d1a],
    ['lv_cometa', 'Cometa', 0xa8ecff],
    ['lv_horizonte', 'Horizonte de Eventos', 0x8a2bff],
  ]),
  ...earnedBy(CLUB, [
    ['clube_lilas', 'Lilás Clube', 0xb07cff],
    ['clube_ciano', 'Ciano Clube', 0x3de0ff],
    ['clube_ambar', 'Âmbar Clube', 0xffb02e],
    ['clube_rosa', 'Rosa Clube', 0xff4fa3],
    ['clube_verde', 'Verde Clube', 0x4dff9a],
    ['clube_gelo', 'Gelo Clube', 0xbfe9ff],
  ]),
  ...earnedBy(COLLECTIONS, [
    ['col_toquio', 'Tóquio', 0xff2bd6],
    ['col_furtivo', 'Furtivo', 0xd0102a],
    ['col_sodio', 'Sódio', 0xff8a1e],
  ]),
]);

/**
 * Taken from the finished table, so these are the same objects, with their items, and a new club
 * row appears here by itself.
 */
export const CLUB_PAINTS = EVENT_PAINTS.filter((look) => look.evId === CLUB.evId);
export const CLUB_NEONS = EVENT_NEONS.filter((look) => look.evId === CLUB.evId);

/**
 * The fixed table goes first; an id it lacks is tried as a season's, and null means neither knows
 * it. A season look is a new object on each call, so compare ids, not references.
 */
export const eventPaint = (id: string) => findById(EVENT_PAINTS, id) ?? seasonReward(`paint:${id}`);
/**
 * Of the season tiers only the top 10 gives a neon, so `top10_s3` is found here while `podio_s3`
 * gives null.
 */
export const eventNeon = (id: string) => findById(EVENT_NEONS, id) ?? seasonReward(`neon:${id}`);

/** With those that seasons have brought the owner of these items. */
export function eventLooks(kind: LookKind, owned: readonly string[]): EventLook[] {
  // The prefix test keeps season neons out of the paint list and the reverse. Owned items from the
  // fixed table, such as `paint:lv_lua`, give null and are dropped by the empty array, so they are
  // not listed a second time.
  const won = owned.filter((item) => item.startsWith(kind)).flatMap((item) => seasonReward(item) ?? []);
  // The fixed looks come in whole, owned or not, `excl` ones included; only the season looks
  // depend on `owned`. The spread makes a new array, so the shared tables stay as they are.
  return [...(kind === 'paint' ? EVENT_PAINTS : EVENT_NEONS), ...won];
}

/** All looks of these sources share their event and how-to lines, and so their translation. */
export const SHARED_TEXT_SOURCES = [LEVELS.evId, CLUB.evId, COLLECTIONS.evId];
