/** The one label of a player for every list, room and profile: clan, podium, flag, name and tags, in that order. */
import { html, type Markup } from '@/base/dom/html';
import { registerTexts, tr } from '@/shell/text/texts';
import { flagImg } from '../names/countryFlags';
import { clanChipHtml } from './clanChip';
import { goldenBadgeHtml, goldenNameHtml } from './goldenTicket';
import { clanTag, goldName, hasSmokeName, type NameLine, shownTags } from './nameLine';
import { rankedLook } from './rankedTags';
import { tagLabel, tagStyle } from './tagLabels';
import { PODIUM_COLORS } from './tagStyles';

registerTexts({
  'tags.place': '{place}º lugar',
  'tags.placeOn': '{place}º lugar · {board}',
});

export interface NameOptions {
  /** The place in the list at hand, instead of the player's best. */
  pod?: number;
  /** No tags, or no more than so many. */
  chips?: boolean | number;
}

/** Each family has a cut of its own in `nameTags.css`, so that colour is never all that tells two tags apart. */
const TAG_CUTS = [
  ['shield', /^(ceo|admin|sup)$/],
  ['secret', /^(ghost|ghostg|t333)$/],
  ['milepost', /^km/],
  ['ribbon', /^cq/],
  ['pennant', /^(camp|pod|top)s\d|^pro/],
  ['leaf', /^mt\d/],
  ['arrow', /^lv\d/],
  ['ticket', /^(p2|pass$)/],
  ['pill', /^(vip|clube|supporter|influencer|verif)$/],
  ['dash', /^(s1|kids26|hw26|reiq)$/],
] as const;
const FIRST_RINGED_LEVEL = 500;

export const CROWN_ICON = html`<svg viewBox="0 0 24 24" aria-hidden="true"><path d="M3 17.5 2 7.5l5.2 4.1L12 4.5l4.8 7.1L22 7.5l-1 10zM3 19h18v2.4H3z"/></svg>`;

function cutOf(id: string): string {
  const ranked = rankedLook(id);
  if (ranked) return `cut-rk${ranked.tier}`;
  const cut = TAG_CUTS.find(([, ids]) => ids.test(id))?.[0] ?? 'plain';
  return cut === 'arrow' && Number(id.slice(2)) >= FIRST_RINGED_LEVEL ? 'cut-arrow ringed' : `cut-${cut}`;
}

function gemColors(id: string): string {
  const look = rankedLook(id);
  if (!look) return '';
  return look.tier === 'c'
    ? `;--rk-edge:${look.edge};--rk-crown:${look.crown};--rk-stops:${look.stops.join()}`
    : `;--rk-edge:${look.edge}`;
}

function chipHtml(id: string): Markup {
  if (id === 'gt') return goldenBadgeHtml();
  const style = tagStyle(id);
  if (!style) return html``;
  const colors = `--tg-a:${style.from};--tg-b:${style.to};--tg-ink:${style.ink}${gemColors(id)}`;
  return html`<b class="staff-badge name-tag b-${id} ${cutOf(id)}" style="${colors}" translate="no">${tagLabel(id)}</b>`;
}

export function badgeChipsHtml(ids: readonly string[]): Markup {
  return html`${ids.map(chipHtml)}`;
}

export function clanTagHtml(player: NameLine): Markup {
  return clanChipHtml(clanTag(player));
}

/** A crown for the first place, a numbered medal for the next two, and nothing for any other. */
export function podiumIcon(place: number, board?: string): Markup {
  const metal = PODIUM_COLORS[place];
  if (!metal) return html``;
  const label = board ? tr('tags.placeOn', { place, board }) : tr('tags.place', { place });
  const medal = html`<svg viewBox="0 0 24 24" aria-hidden="true"><circle cx="12" cy="12" r="9.5"/><text x="12" y="17" fill="${metal.ink}">${place}</text></svg>`;
  return html`<i class="pod pod-${place}" role="img" title="${label}" aria-label="${label}" style="--tg-a:${metal.from};--tg-b:${metal.to}">${place === 1 ? CROWN_ICON : medal}</i>`;
}

export function vipName(name: string, gold: boolean): Markup {
  if (!gold) return html`<span class="plain-name" translate="no">${name}</span>`;
  return html`<span class="vip-name" translate="no">${name}<i class="vip-star" role="img" aria-label="VIP"></i></span>`;
}

export function styledName(name: string, player: NameLine): Markup {
  if (player.gt) return goldenNameHtml(name);
  if (!hasSmokeName(player)) return vipName(name, goldName(player));
  return html`<span class="t333-name" translate="no"><span class="t333-n">${name}</span><i class="t333-smoke" aria-hidden="true"></i></span>`;
}

export function playerNameHtml(name: string, player: NameLine, { pod, chips = true }: NameOptions = {}): Markup {
  const place = player.nopod ? 0 : (pod ?? player.pod ?? 0);
  const tags = shownTags(player).slice(0, chips === true ? undefined : Number(chips));
  return html`${clanTagHtml(player)}${podiumIcon(place)}${flagImg(player.cc)}${styledName(name, player)}${badgeChipsHtml(tags)}`;
}
