/**
 * What stands around a player's name wherever it is shown, and the rules that choose it from what the player owns.
 * The server fills every list of players by these rules, and the tag picker previews by them.
 */
import { asRecord, isOneOf, keysOf, oneOf, textOr } from '@/base/fields';
import { validCountry } from '../names/countryCodes';
import { CLAN_COLORS, type ClanColor, isKnownTag, isSeasonTag, RANKED_TAG_IDS, tagsInOrder } from './tagStyles';

export const MAX_SHOWN_TAGS = 4;
const MAX_TITLE_LENGTH = 14;
export const STAFF_BADGES = ['ceo', 'admin', 'pro', 'tester'] as const;

/** The fields that any record of a player may carry: a ranking row, a room member, a chat author. */
export interface NameLine {
  /** The tags to show. Without the list they follow from `badge`, `supporter`, `pass` and `vip`. */
  readonly tags?: readonly string[];
  readonly badge?: string;
  readonly supporter?: boolean;
  readonly pass?: boolean;
  readonly vip?: boolean;
  /** A gold name; a VIP has one unless this says otherwise. */
  readonly gold?: boolean;
  /** The golden ticket of an invited influencer. */
  readonly gt?: boolean;
  /** A place in the top three of a ranking, or 0. */
  readonly pod?: number;
  /** The player has switched the podium mark off. */
  readonly nopod?: boolean;
  readonly title?: string;
  /** Text and colour of the clan's tag. */
  readonly clan?: { readonly t: string; readonly c: string };
  /** The player's country, by its two letters. */
  readonly cc?: string;
}

/** A player's own choice, as the server keeps it. */
export interface NameTagShow {
  readonly tags: readonly string[];
  readonly pod: boolean;
  readonly gold: boolean;
  readonly title: boolean;
  /** The crown over a staff member's car. */
  readonly crown: boolean;
}

/** A player of whom all is known, such as the signed-in one. (That record's `gold` is money.) */
export interface TagOwner extends Omit<NameLine, 'tags' | 'gold'> {
  readonly tagsOwned?: readonly string[];
  readonly show?: NameTagShow | null;
}

/** What comes of a choice. */
export interface TagDisplay {
  readonly tags: readonly string[];
  readonly gold: boolean;
  readonly pod: number;
  readonly title: string;
}

function firstFour(ids: readonly string[]): string[] {
  return [...new Set(ids)].slice(0, MAX_SHOWN_TAGS);
}

const staffTag = ({ badge }: TagOwner): string[] => (isOneOf(badge, STAFF_BADGES) ? [badge] : []);
const memberTags = (player: TagOwner): string[] => (['supporter', 'pass', 'vip'] as const).filter((id) => player[id]);
const flagTags = (player: TagOwner): string[] => [...staffTag(player), ...memberTags(player)];

function recordTags(player: NameLine): string[] {
  return player.tags ? firstFour(player.tags.filter(isKnownTag)) : flagTags(player);
}

export function ownedTags(player: TagOwner): string[] {
  return player.tagsOwned ? tagsInOrder(player.tagsOwned) : flagTags(player);
}

/** The golden ticket stands after the staff's tags, and in the place of the lesser creator tags. */
export function shownTags(player: NameLine): string[] {
  const tags = recordTags(player);
  if (!player.gt) return tags;
  const staff = tags.filter((id) => id === 'ceo' || id === 'admin');
  return firstFour([...staff, 'gt', ...tags.filter((id) => id !== 'verif' && id !== 'influencer')]);
}

/** For a player who never chose: the rarest first, and only the best of each family. */
function defaultTags(player: TagOwner, owned: readonly string[]): string[] {
  const best = (family: readonly string[]) => family.filter((id) => owned.includes(id)).slice(0, 1);
  return [
    ...staffTag(player),
    ...['sup', 'influencer', 's1', 'kids26', 'hw26', ...best(['ghostg', 'ghost']), 't333'],
    ...[...owned.filter(isSeasonTag).slice(0, 1), 'pros1', ...best(RANKED_TAG_IDS), 'ban', 'reiq'],
    ...memberTags(player),
  ];
}

/** What others see of a player with the saved choice, with another, or with none (null). */
export function profileTags(player: TagOwner | null, choice = player?.show): TagDisplay {
  if (!player) return { tags: [], gold: false, pod: 0, title: '' };
  const owned = ownedTags(player);
  const wants = (emblem: 'gold' | 'pod' | 'title') => !choice || choice[emblem];
  return {
    tags: firstFour((choice?.tags ?? defaultTags(player, owned)).filter((id) => owned.includes(id))),
    gold: Boolean(player.vip) && wants('gold'),
    pod: wants('pod') ? (player.pod ?? 0) : 0,
    title: player.vip && wants('title') ? (player.title ?? '') : '',
  };
}

/** The choice that a player begins with when they change it. */
export function chosenShow(player: TagOwner): NameTagShow {
  return player.show ?? { tags: profileTags(player, null).tags, pod: true, gold: true, title: true, crown: true };
}

/** The name line of a player of whom all is known. */
export function nameLineOf(player: TagOwner, choice = player.show): NameLine {
  const { badge, supporter, pass, vip, gt, clan, cc } = player;
  return { badge, supporter, pass, vip, gt, clan, cc, nopod: choice?.pod === false, ...profileTags(player, choice) };
}

export function goldName(player: NameLine): boolean {
  return player.gold ?? Boolean(player.vip);
}

/** The legend of the 03:33 road smokes while its tag stands first. */
export function hasSmokeName(player: NameLine): boolean {
  return !player.gt && shownTags(player)[0] === 't333';
}

export function clanTag({ clan }: NameLine): { t: string; c: ClanColor } | undefined {
  if (!clan || !/^[A-Z0-9]{2,4}$/.test(clan.t)) return undefined;
  return { t: clan.t, c: oneOf(clan.c, keysOf(CLAN_COLORS), 'violet') };
}

/** The name line of a record that came from outside. */
export function readNameLine(value: unknown): NameLine {
  const raw = asRecord(value);
  const clan = asRecord(raw.clan);
  return {
    tags: Array.isArray(raw.tags) ? firstFour(raw.tags.filter(isKnownTag)) : undefined,
    badge: oneOf(raw.badge, STAFF_BADGES, undefined),
    supporter: Boolean(raw.supporter),
    pass: Boolean(raw.pass),
    vip: Boolean(raw.vip),
    gold: typeof raw.gold === 'boolean' ? raw.gold : undefined,
    gt: Boolean(raw.gt),
    pod: oneOf(raw.pod, [1, 2, 3], 0),
    nopod: Boolean(raw.nopod),
    title: textOr(raw.title, MAX_TITLE_LENGTH, ''),
    clan: typeof clan.t === 'string' ? clanTag({ clan: { t: clan.t, c: textOr(clan.c, 16, '') } }) : undefined,
    cc: validCountry(raw.cc),
  };
}
