/** Every name tag with its colours, the order in which tags are listed, and the colours of clans and the podium. */
import { currentSeason, seasonTagId } from '@/cars/cosmetics/rankingSeasons';
import { boardTag, boardTagStyle, boardTagsAmong } from './boardTags';
import {
  CONQUEST_TAGS,
  DISTANCE_TAGS,
  PASSE2_SEASON_TAGS,
  SINGLE_TAGS,
  type TagColors,
  type TagStyle,
  type TagTable,
} from './fixedTags';
import { LEVEL_TAG_IDS, LEVEL_TAGS } from './levelTags';
import { RANKED_TAGS } from './rankedTags';

/** All but those that the boards give. */
const TAG_STYLES: TagTable = {
  ...SINGLE_TAGS,
  ...DISTANCE_TAGS,
  ...CONQUEST_TAGS,
  ...PASSE2_SEASON_TAGS,
  ...RANKED_TAGS,
  ...LEVEL_TAGS,
};

/** The highest tier first, and of each the latest season. */
export const RANKED_TAG_IDS: readonly string[] = [...'cgml'].flatMap((tier) =>
  Object.keys(RANKED_TAGS)
    .filter((id) => id[2] === tier)
    .reverse(),
);

const FIRST_TAGS = ['ceo', 'admin', 'sup', 'ghostg', 'ghost', 't333', 'pro'];
/** Those that the boards give stand between. */
const OTHER_TAGS = [
  ...['pros1', ...RANKED_TAG_IDS, 'tester', 'verif', 'influencer', 's1', 'kids26', 'hw26', 'reiq'],
  ...Object.keys(PASSE2_SEASON_TAGS),
  ...LEVEL_TAG_IDS,
  ...Object.keys(CONQUEST_TAGS),
  ...Object.keys(DISTANCE_TAGS),
  ...['ban', 'clube', 'supporter', 'pass', 'vip'],
];
/** The tags that can be owned and chosen, but for those that the boards give. */
export const TAG_IDS: readonly string[] = [...FIRST_TAGS, ...OTHER_TAGS];

/** Those of these tags that can be owned and chosen, in the order in which they are offered. */
export function tagsInOrder(ids: readonly string[]): string[] {
  return [...FIRST_TAGS, ...boardTagsAmong(ids), ...OTHER_TAGS].filter((id) => ids.includes(id));
}

/** Only their owners learn that they exist. */
export const UNLISTED_TAGS: readonly string[] = ['ghostg', 'ghost', 'ban', 'sup'];

export const CLAN_COLORS = {
  violet: '#8b3dff',
  red: '#e3262f',
  blue: '#3a74ff',
  green: '#23b26a',
  gold: '#f3c552',
  pink: '#ff4fa3',
  cyan: '#22c7dd',
  white: '#e9e4d8',
} as const;
export type ClanColor = keyof typeof CLAN_COLORS;
/** These take dark lettering. */
export const CLAN_LIGHT_COLORS: readonly ClanColor[] = ['gold', 'white', 'cyan'];

export const PODIUM_COLORS: Readonly<Partial<Record<number, TagColors>>> = {
  1: { from: '#ffe28a', to: '#e0a526', ink: '#3a2600' },
  2: { from: '#f4f6fa', to: '#9aa3b2', ink: '#1d2230' },
  3: { from: '#f2b98a', to: '#b0642e', ink: '#2e1506' },
};

/** None for an id that is no tag: it is never shown. */
export function styleOfTag(id: string): TagStyle | undefined {
  return Object.hasOwn(TAG_STYLES, id) ? TAG_STYLES[id] : boardTagStyle(id);
}

export function isKnownTag(id: unknown): id is string {
  return typeof id === 'string' && styleOfTag(id) !== undefined;
}

export function isSeasonTag(id: string): boolean {
  return boardTag(id)?.of === 'season';
}

/** What the winner of the running season will get. */
export function currentChampionTag(): string {
  return seasonTagId('camp', currentSeason().n);
}
