/** The tag of a clan in its colour, as it stands before its members' names. */
import { html, type Markup } from '@/base/dom/html';
import { keysOf, oneOf } from '@/base/fields';
import { CLAN_COLORS, CLAN_LIGHT_COLORS } from './tagStyles';

/** Nothing without a tag. A colour that is not known is drawn violet. */
export function clanChipHtml(chip: { readonly t: string; readonly c: string } | undefined): Markup {
  if (!chip?.t) return html``;
  const color = oneOf(chip.c, keysOf(CLAN_COLORS), 'violet');
  const light = CLAN_LIGHT_COLORS.includes(color) && ' light';
  return html`<b class="cm-ctag cv-clan${light}" style="--emb:${CLAN_COLORS[color]}" translate="no">${chip.t}</b>`;
}
