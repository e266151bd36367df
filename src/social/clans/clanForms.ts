/** The forms of a clan: its founding with a live preview, and the leader's sheets to change it and to end it. */
import { clanChipHtml } from '@/account/tags/clanChip';
import { CLAN_COLORS, type ClanColor } from '@/account/tags/tagStyles';
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { clanColorName, clanEmblemHtml, clanIconName } from './clanEmblems';
import { goldHtml } from './clanHub';
import {
  CLAN_ICONS,
  CLAN_NAME,
  CLAN_TAG,
  type ClanEntry,
  type ClanIcon,
  type ClanRecord,
  type ClanState,
  LONGEST_CLAN_DESC,
} from './clanRecords';

// Builds the markup of the three clan forms and of the parts that change while a clan is being
// founded. `createFrame` leaves two empty places, which `ClanPanes` fills with `previewHtml` and
// `shortHtml`, while the edit and disband forms open as sheets. The founding and the edit sheet
// share `lookFields`, so their choices carry the same field names. Those names and the ids of the
// forms are what `ClanPanes` reads and listens for, so they have to change together.
registerTexts({
  'soc.cm.fNamePh': 'Ex.: Noite Veloz',
  'soc.cm.fDesc': 'Descrição <small>opcional</small>',
  'soc.cm.fDescPh': 'Quem corre com a gente?',
  'soc.cm.fColor': 'Cor',
  'soc.cm.fEmblem': 'Emblema',
  'soc.cm.fWho': 'Quem entra',
  'soc.cm.fFine':
    'Nome, tag e descrição passam pelo filtro. Nada de palavrão, contato ou link. Criar custa ouro ganho jogando: não volta se o clã acabar.',
  'soc.cm.fShort': 'Você tem {gold} de ouro. Faltam {falta}: corra mais um pouco!',
  'soc.cm.back': 'Voltar',
  'soc.cm.createClan': 'Criar clã',
  'soc.cm.clanNameFallback': 'Nome do clã',
  'soc.cm.looksLike': 'É assim que aparece no chat: {chip}',
  'soc.cm.you': 'Você',
  'soc.cm.editTitle': 'Editar [{tag}]',
  'soc.cm.desc': 'Descrição',
  'soc.cm.save': 'Salvar',
  'soc.cm.cancel': 'Cancelar',
  'soc.cm.disband': 'Acabar com o clã',
  'soc.cm.disbandTitle': 'Acabar com [{tag}]?',
  'soc.cm.disbandSub':
    'Todos saem do clã, o chat da equipe é apagado e o ouro da criação não volta. Digite a tag <b>{tag}</b> para confirmar.',
});
// The limits fill `{min}` and `{max}` from the same constant that sets the field's `maxlength`, so
// label and field cannot disagree.
registerTexts(
  {
    'soc.cm.fTag': 'Tag <small>{min} a {max} letras ou números</small>',
  },
  CLAN_TAG,
);
// Registered apart from the tag's label because both texts use `{min}` and `{max}`, with different
// values.
registerTexts(
  {
    'soc.cm.fName': 'Nome do clã <small>{min} a {max} letras</small>',
  },
  CLAN_NAME,
);

/**
 * Sets the order of the choices on screen, and is also the list against which `lookIn` checks the
 * submitted value.
 */
export const CLAN_ENTRIES: readonly ClanEntry[] = ['open', 'request', 'invite'];

/**
 * These keys double as the `name` of the radio buttons, so renaming one changes what the form
 * submits.
 */
type Look = Pick<ClanRecord, 'color' | 'icon' | 'join'>;

/**
 * The caller decides what is on offer: the founding passes the colours and icons from the player's
 * standing, the edit sheet passes all of them.
 */
function lookFields(look: Look, { colors, icons }: Pick<ClanState, 'colors' | 'icons'>): Markup {
  // Radio buttons with the same `name` form one group, so picking one clears the others. The label
  // is given twice, as a tooltip and for screen readers, because the picture has no text.
  const choice = (field: keyof Look, id: string, label: string, picture: Markup) =>
    html`<label title="${label}"><input type="radio" name="${field}" value="${id}" aria-label="${label}" ${look[field] === id && 'checked'}>${picture}</label>`;
  const swatch = (id: ClanColor) =>
    choice('color', id, clanColorName(id), html`<i class="swatch" style="--c:${CLAN_COLORS[id]}"></i>`);
  // Drawn in white whatever colour is chosen, so these pictures need no redraw when the colour
  // changes.
  const emblem = (id: ClanIcon) => choice('icon', id, clanIconName(id), clanEmblemHtml('white', id));
  // Needs no separate label, since its text is visible. The `soc.cm.join` texts are registered in
  // `clanHub.ts`, which is loaded through the import of `goldHtml`.
  const entry = (id: ClanEntry) =>
    html`<label class="chip"><input type="radio" name="join" value="${id}" ${id === look.join && 'checked'}>${tr(`soc.cm.join.${id}`)}</label>`;
  return html`<fieldset><legend>${tr('soc.cm.fColor')}</legend><div class="cl-choices is-colors">${colors.map(swatch)}</div></fieldset>
    <fieldset><legend>${tr('soc.cm.fEmblem')}</legend><div class="cl-choices is-emblems">${icons.map(emblem)}</div></fieldset>
    <fieldset><legend>${tr('soc.cm.fWho')}</legend><div class="cl-choices">${CLAN_ENTRIES.map(entry)}</div></fieldset>`;
}

/** Drawn once, and then left to the player; what changes stands in `cl-preview` and `cl-short`. */
export function createFrame({ colors, icons, cost }: ClanState): Markup {
  // The first colour and the first icon on offer start out chosen, so the preview has a look to
  // show before anything is picked.
  const look: Look = { color: colors[0], icon: icons[0], join: 'open' };
  // The player's gold is left out on purpose of the frame: it would make the markup differ with
  // every change and put the typed fields at risk. Only `cl-short` depends on it.
  return html`<form id="cm-create" class="cl-form">
    <div id="cl-preview" aria-live="polite"></div>
    <label><span>${trHtml('soc.cm.fName')}</span><input class="field" name="name" required maxlength="${CLAN_NAME.max}" placeholder="${tr('soc.cm.fNamePh')}" autocomplete="off"></label>
    <label><span>${trHtml('soc.cm.fTag')}</span><input class="field cl-tag" name="tag" required maxlength="${CLAN_TAG.max}" placeholder="NV" autocapitalize="characters" autocomplete="off" spellcheck="false"></label>
    <label><span>${trHtml('soc.cm.fDesc')}</span><input class="field" name="desc" maxlength="${LONGEST_CLAN_DESC}" placeholder="${tr('soc.cm.fDescPh')}" autocomplete="off"></label>
    ${lookFields(look, { colors, icons })}
    <p class="cm-fine">${tr('soc.cm.fFine')}</p>
    <div id="cl-short"></div>
    <div class="acts">
      <button type="button" class="ghost" data-cm="clan-browse">${tr('soc.cm.back')}</button>
      <button type="submit" class="primary" id="cl-buy">${tr('soc.cm.createClan')} ${goldHtml(cost)}</button>
    </div>
  </form>`;
}

/** The server has the last word: the form can be sent all the same. */
export function shortHtml({ gold, cost }: ClanState): Markup {
  // Having exactly the price is enough. With 350 gold and a cost of 500, the text names 350 as
  // owned and 150 as lacking.
  if (gold >= cost) return html``;
  return html`<p class="cl-lack">${tr('soc.cm.fShort', { gold: fmtInt(gold), falta: fmtInt(cost - gold) })}</p>`;
}

export function previewHtml(fields: FormData, playerName: string): Markup {
  const typed = (name: string) => String(fields.get(name) ?? '');
  const color = typed('color') || 'violet';
  // Upper case comes first, as the filter would otherwise drop small letters. The cut comes last,
  // so dropped characters take up no room: "n-v!" becomes "N-V!" and then "NV". If nothing is
  // left, "TAG" is shown.
  const tag =
    typed('tag')
      .toUpperCase()
      .replace(/[^A-Z0-9]/g, '')
      .slice(0, CLAN_TAG.max) || 'TAG';
  // Made once and used twice, beside the clan's name and in the sample chat line.
  const chip = clanChipHtml({ t: tag, c: color });
  const inChat = html`<span class="cl-line">${chip}<b translate="no">${playerName || tr('soc.cm.you')}</b></span>`;
  return html`${clanEmblemHtml(color, typed('icon') || 'bolt', 'lg')}
    <div><b class="cl-name">${chip}<span translate="no">${typed('name').trim() || tr('soc.cm.clanNameFallback')}</span></b>
    <small>${trHtml('soc.cm.looksLike', { chip: inChat })}</small></div>`;
}

/**
 * The clan's record itself serves as the look, so its present colour, icon and entry are the ones
 * checked. Name and tag have no field here and so are not part of the edit.
 */
export function editSheet(clan: ClanRecord): Markup {
  return html`<form id="cm-edit" class="cl-form">
    <h3>${tr('soc.cm.editTitle', { tag: clan.tag })}</h3>
    <label><span>${tr('soc.cm.desc')}</span><input class="field" name="desc" maxlength="${LONGEST_CLAN_DESC}" value="${clan.desc}" autocomplete="off"></label>
    ${lookFields(clan, { colors: keysOf(CLAN_COLORS), icons: [...CLAN_ICONS] })}
    <div class="acts">
      <button type="button" class="ghost" data-cm="sheet-close">${tr('soc.cm.cancel')}</button>
      <button type="submit" class="primary">${tr('soc.cm.save')}</button>
    </div>
  </form>`;
}

/**
 * The typed tag is not compared here. It goes along as `confirm` with the act, and the reply
 * decides. The text goes through `trHtml` because it contains a bold tag.
 */
export function disbandSheet({ tag }: ClanRecord): Markup {
  return html`<form id="cm-disband" class="cl-form">
    <h3>${tr('soc.cm.disbandTitle', { tag })}</h3>
    <p>${trHtml('soc.cm.disbandSub', { tag })}</p>
    <input class="field cl-tag" name="confirm" maxlength="${CLAN_TAG.max}" placeholder="${tag}" aria-label="Tag" autocapitalize="characters" autocomplete="off" spellcheck="false">
    <div class="acts">
      <button type="button" class="ghost" data-cm="sheet-close">${tr('soc.cm.cancel')}</button>
      <button type="submit" class="btn danger">${tr('soc.cm.disband')}</button>
    </div>
  </form>`;
}
