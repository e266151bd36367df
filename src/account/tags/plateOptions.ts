/** Turns a player's name line into what the name plate over the car draws. */
import { isOneOf } from '@/base/fields';
import type { NamePlateOpts } from '@/cars/effects/namePlate';
import { clanTag, goldName, hasSmokeName, type NameLine, STAFF_BADGES, shownTags } from './nameLine';
import { paintRankedTag } from './rankedTagPaint';
import { tagLabel, tagStyle } from './tagLabels';
import { CLAN_COLORS, CLAN_LIGHT_COLORS, PODIUM_COLORS } from './tagStyles';

type Chips = NonNullable<NamePlateOpts['chips']>;

/**
 * A tag without a style yields an empty list, so it leaves no gap among the chips. `paint` answers
 * false for a tag that it does not paint itself.
 */
function chipsOf(tags: readonly string[]): Chips {
  return tags.flatMap((id): Chips => {
    const style = tagStyle(id);
    if (!style) return [];
    return [{ ...style, id, label: tagLabel(id), paint: (context, box) => paintRankedTag(context, id, box) }];
  });
}

/** The tag that lends its colours to the plate's border and mark. */
function roleOf(tags: readonly string[]): string | undefined {
  // A staff tag wins wherever it stands. After that `influencer` goes before `supporter`, whatever
  // their order in `tags`.
  const staff = tags.find((id) => isOneOf(id, STAFF_BADGES));
  return staff ?? ['influencer', 'supporter'].find((id) => tags.includes(id));
}

/**
 * Uses the same rules as `playerNameHtml`, so plate and label agree on tags and clan. `gold` and
 * `silver` can both be true, for a VIP whose first tag is `t333`.
 */
export function plateOptions(player: NameLine): NamePlateOpts {
  const tags = shownTags(player);
  // Switching the mark off counts as place 0.
  const place = player.nopod ? 0 : (player.pod ?? 0);
  const metal = PODIUM_COLORS[place];
  const clan = clanTag(player);
  return {
    chips: chipsOf(tags),
    podium: metal && { ...metal, place },
    clan: clan && { text: clan.t, color: CLAN_COLORS[clan.c], light: CLAN_LIGHT_COLORS.includes(clan.c) },
    role: tagStyle(roleOf(tags) ?? ''),
    vip: player.vip,
    gold: goldName(player),
    silver: hasSmokeName(player),
    gt: player.gt,
    title: player.title,
  };
}
