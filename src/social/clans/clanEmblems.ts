/** The emblem of a clan: a line drawing on a road shield in the clan's colour. */
import { CLAN_COLORS, CLAN_LIGHT_COLORS, type ClanColor } from '@/account/tags/tagStyles';
import { html, type Markup, trustedMarkup } from '@/base/dom/html';
import { keysOf, oneOf } from '@/base/fields';
import { registerTexts, tr } from '@/shell/text/texts';
import { CLAN_ICONS, type ClanIcon } from './clanRecords';

// Gives the clans' colours and icons their names and draws their emblems. An emblem is made from
// two plain strings: each is first narrowed to a known id, then the colour becomes a CSS variable
// on the outer element and the icon picks a drawing from a fixed table. The two name functions
// build their text keys from the same ids, so a new colour or icon needs a text here, and an icon
// also needs a drawing.
registerTexts({
  'soc.cm.ic.bolt': 'Raio',
  'soc.cm.ic.crown': 'Coroa',
  'soc.cm.ic.skull': 'Caveira',
  'soc.cm.ic.flame': 'Chama',
  'soc.cm.ic.star': 'Estrela',
  'soc.cm.ic.wing': 'Asa',
  'soc.cm.ic.moon': 'Lua',
  'soc.cm.ic.wheel': 'Roda',
  'soc.cm.ic.shield': 'Escudo',
  'soc.cm.ic.wolf': 'Lobo',
  'soc.cm.co.violet': 'Roxo',
  'soc.cm.co.red': 'Vermelho',
  'soc.cm.co.blue': 'Azul',
  'soc.cm.co.green': 'Verde',
  'soc.cm.co.gold': 'Dourado',
  'soc.cm.co.pink': 'Rosa',
  'soc.cm.co.cyan': 'Ciano',
  'soc.cm.co.white': 'Branco',
});

/** The shield of a highway's number, on 48 by 52 units. */
const SHIELD =
  'M24 1.5c5.8 3 12.3 3.7 19.2 2.4 3 6.9 4 14 2.4 21.5C43.5 36 36 44.8 24 50.5 12 44.8 4.5 36 2.4 25.4.8 17.9 1.8 10.8 4.8 3.9 11.7 5.2 18.2 4.5 24 1.5Z';

/** On 24 units. What carries the class `f` is filled softly, the rest is drawn as lines. */
const CLAN_EMBLEMS: Readonly<Record<ClanIcon, string>> = {
  bolt: '<path class="f" d="M13.8 2 4.8 13.6h5.9L9.4 22l9.8-12.4h-6.3z"/><path d="M13.8 2 4.8 13.6h5.9L9.4 22l9.8-12.4h-6.3z"/>',
  crown:
    '<path class="f" d="M4.4 16.6 2.8 7.4l5.1 3.9L12 4.2l4.1 7.1 5.1-3.9-1.6 9.2z"/><path d="M4.4 16.6 2.8 7.4l5.1 3.9L12 4.2l4.1 7.1 5.1-3.9-1.6 9.2zM4.6 20.2h14.8"/>',
  skull:
    '<path class="f" d="M12 2.6c-5 0-8.4 3.3-8.4 7.8 0 2.7 1.2 4.6 3.2 5.8v3c0 1 .7 1.8 1.8 1.8h6.8c1.1 0 1.8-.8 1.8-1.8v-3c2-1.2 3.2-3.1 3.2-5.8 0-4.5-3.4-7.8-8.4-7.8Z"/><path d="M12 2.6c-5 0-8.4 3.3-8.4 7.8 0 2.7 1.2 4.6 3.2 5.8v3c0 1 .7 1.8 1.8 1.8h6.8c1.1 0 1.8-.8 1.8-1.8v-3c2-1.2 3.2-3.1 3.2-5.8 0-4.5-3.4-7.8-8.4-7.8ZM10.2 17.6V21M13.8 17.6V21M12 13.6v.8"/><circle cx="8.5" cy="10.8" r="1.8"/><circle cx="15.5" cy="10.8" r="1.8"/>',
  flame:
    '<path class="f" d="M12.4 1.8c.4 4 6.2 6.2 6.2 12.2 0 4.6-3 7.6-6.6 7.6s-6.6-2.8-6.6-7c0-2.7 1.5-4.2 2.5-6.2.9 1 1.3 1.7 1.6 2.9 2-1.8 3.2-5.2 2.9-9.5Z"/><path d="M12.4 1.8c.4 4 6.2 6.2 6.2 12.2 0 4.6-3 7.6-6.6 7.6s-6.6-2.8-6.6-7c0-2.7 1.5-4.2 2.5-6.2.9 1 1.3 1.7 1.6 2.9 2-1.8 3.2-5.2 2.9-9.5ZM12 21.4c-1.8 0-3-1.2-3-3 0-1.6 1.4-2.6 2.8-4.4 1.4 1.3 3.2 2.6 3.2 4.5 0 1.7-1.2 2.9-3 2.9Z"/>',
  star: '<path class="f" d="m12 2.2 3 6.3 6.9.9-5 4.8 1.2 6.9-6.1-3.3-6.1 3.3 1.2-6.9-5-4.8 6.9-.9z"/><path d="m12 2.2 3 6.3 6.9.9-5 4.8 1.2 6.9-6.1-3.3-6.1 3.3 1.2-6.9-5-4.8 6.9-.9z"/>',
  wing: '<path class="f" d="M2.2 19.4C2.8 10.2 9.4 4.6 22 4.2c-.3 3.2-2 5.2-4.8 6 .1 2.8-1.7 4.9-4.7 5.2-.8 2.9-4.6 4.3-10.3 4Z"/><path d="M2.2 19.4C2.8 10.2 9.4 4.6 22 4.2c-.3 3.2-2 5.2-4.8 6 .1 2.8-1.7 4.9-4.7 5.2-.8 2.9-4.6 4.3-10.3 4ZM17.2 10.2c-2.7-.2-5 .2-7.2 1.400M12.5 15.400c-2-.3-3.6 0-5.3.9"/>',
  moon: '<path class="f" d="M20.6 15.100A9.3 9.3 0 1 1 10.1 2.800a7.8 7.8 0 0 0 10.5 12.300Z"/><path d="M20.6 15.100A9.3 9.3 0 1 1 10.1 2.800a7.8 7.8 0 0 0 10.5 12.300Z"/>',
  wheel:
    '<circle class="f" cx="12" cy="12" r="9.6"/><circle cx="12" cy="12" r="9.6"/><circle cx="12" cy="12" r="2.6"/><path d="M12 2.400v7M12 14.600v7M2.4 12h7M14.6 12h7"/>',
  shield:
    '<path class="f" d="M12 2.200c2.6 1.7 5.4 2.5 8.4 2.6.3 8-2 13.7-8.4 17-6.4-3.3-8.7-9-8.4-17 3-.1 5.8-.9 8.4-2.600Z"/><path d="M12 2.200c2.6 1.7 5.4 2.5 8.4 2.6.3 8-2 13.7-8.4 17-6.4-3.3-8.7-9-8.4-17 3-.1 5.8-.9 8.4-2.600ZM8 11.800l3 3 5.2-5.8"/>',
  wolf: '<path class="f" d="M4 2.2 8.6 6h6.800L20 2.200l1.2 9.6-3.4 3.6-3.6 5.6-2.2 1-2.2-1-3.6-5.6-3.4-3.600z"/><path d="M4 2.2 8.6 6h6.800L20 2.200l1.2 9.6-3.4 3.6-3.6 5.6-2.2 1-2.2-1-3.6-5.6-3.4-3.600zM7.6 11l2.6 1.500M16.4 11l-2.6 1.500M10.4 18h3.2"/>',
};

/**
 * The id is the last part of the key: `gold` gives `soc.cm.co.gold`, registered above as
 * "Dourado".
 */
export const clanColorName = (id: ClanColor): string => tr(`soc.cm.co.${id}`);
/**
 * Works like the colours: `wolf` gives `soc.cm.ic.wolf`, registered above as "Lobo".
 */
export const clanIconName = (id: ClanIcon): string => tr(`soc.cm.ic.${id}`);

/** Ids that are not known are drawn violet, and as the bolt. */
export function clanEmblemHtml(colorId: string, iconId: string, size: 'sm' | 'md' | 'lg' = 'md'): Markup {
  // Callers pass any string, such as a raw form value in the preview. Narrowing it first means
  // that the look-ups in the colour tables below always have a known key.
  const color = oneOf(colorId, keysOf(CLAN_COLORS), 'violet');
  // For the other colours this is `false`, which is expected to leave no text in the class. The
  // leading space keeps the class apart from the size before it.
  const light = CLAN_LIGHT_COLORS.includes(color) && ' light';
  // The drawing has to enter as markup, since as text the paths would be shown as characters.
  // `iconId` itself never gets into the page: it only selects one of the constants above.
  const drawing = trustedMarkup(CLAN_EMBLEMS[oneOf(iconId, CLAN_ICONS, 'bolt')]);
  // The shield is drawn twice from one path, as a face and as a line over it, so that each can be
  // styled by its own class. The box of 48 by 52 matches the units of `SHIELD`. The emblem is
  // hidden from screen readers, so a control that shows nothing else needs a label of its own, as
  // the icon choices in `clanForms.ts` have.
  return html`<i class="cm-emb cm-emb-${size}${light}" style="--emb:${CLAN_COLORS[color]}" aria-hidden="true"><svg viewBox="0 0 48 52"
    ><path class="cm-emb-face" d="${SHIELD}"/><path class="cm-emb-line" d="${SHIELD}"/><g>${drawing}</g></svg></i>`;
}
