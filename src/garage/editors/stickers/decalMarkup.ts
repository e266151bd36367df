/** What the sticker editor shows around its pad and its text field, and the words for it. */
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { DECAL_COLORS, DECAL_FACES, DECAL_FONTS, type DecalSet, type Sticker } from '@/cars/look/decals';
import { lineIcon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import { chip, colourSwatch, does, heading, STEP_ICONS, segments, stepper } from '../editorControls';
import type { DecalDraft } from './DecalDraft';

// Turns a DecalDraft into the named blocks of markup that the sticker editor draws. decalBlocks
// only reads the draft: the chips get the whole of it, the place and position controls get the
// selected sticker, and the text styles get the set. Controls carry action names and values, and
// no handler is attached here, so an action renamed here must be renamed in the editor as well.
registerTexts({
  'gar.dec.editAria': 'Editar plotagem',
  'gar.dec.backAria': 'Voltar para a garagem',
  'gar.dec.over': 'Por cima da pintura: a cor do carro continua mudando.',
  'gar.dec.onoffAria': 'Ligar ou desligar a plotagem',
  'gar.dec.listAria': 'Adesivos no carro',
  'gar.dec.art': 'Arte',
  'gar.dec.text': 'Texto',
  'gar.dec.place': 'Lugar',
  'gar.dec.padAria': 'Arraste para posicionar o adesivo',
  'gar.dec.move': 'Mover',
  'gar.dec.up': 'Para cima',
  'gar.dec.left': 'Para a esquerda',
  'gar.dec.center': 'Centralizar',
  'gar.dec.right': 'Para a direita',
  'gar.dec.down': 'Para baixo',
  'gar.dec.size': 'Tamanho',
  'gar.dec.smaller': 'Menor',
  'gar.dec.bigger': 'Maior',
  'gar.dec.rotate': 'Girar',
  'gar.dec.rotLeft': 'Girar para a esquerda',
  'gar.dec.rotRight': 'Girar para a direita',
  'gar.dec.mirror': 'Espelhar',
  'gar.dec.dup': 'Outro lado',
  'gar.dec.del': 'Remover',
  'gar.dec.emptyHint': 'O carro está sem plotagem. Ligue, ou comece com uma arte ou um texto.',
  'gar.dec.textAria': 'Texto do adesivo',
  'gar.dec.apply': 'Aplicar',
  'gar.dec.textHint': 'Até {max} letras. Passa pelo filtro do chat.',
  'gar.dec.textColor': 'Cor do texto',
  'gar.dec.outline': 'Contorno',
  'gar.dec.noOutline': 'Sem contorno',
  'gar.dec.outlineColor': 'Contorno: {name}',
  'gar.dec.font': 'Letra',
  'gar.dec.reset': 'Voltar ao desenho padrão',
  'gar.dec.done': 'Pronto',
  'gar.dec.errEmpty': 'Escreva letras ou números.',
  'gar.dec.errTerms': 'Para colocar texto no carro, aceite os Termos de uso.',
  'gar.dec.textOk': 'Texto aplicado.',
});

/** Each is an action of the editor. */
const MOVE_ICONS = {
  left: 'M19 12H5M11 6l-6 6 6 6',
  up: 'M12 19V5M6 11l6-6 6 6',
  center: 'M12 3v4M12 17v4M3 12h4M17 12h4M12 9.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5',
  down: 'M12 5v14M6 13l6 6 6-6',
  right: 'M5 12h14M13 6l6 6-6 6',
};
/**
 * The two paths mirror each other in a box 24 wide: x becomes 24 − x, so 4 pairs with 20 and 4.6
 * with 19.4, and the arc's sweep flag turns from 1 to 0. A change to one needs the same change to
 * the other.
 */
const TURN_ICONS = { left: 'M4 4v5h5M4.6 9A8 8 0 1 1 4.6 15', right: 'M20 4v5h-5M19.4 9A8 8 0 1 0 19.4 15' } as const;

/**
 * Stands in for a block without content, so that the record keeps its "placing" key when no
 * sticker is selected.
 */
const NOTHING = html``;

/**
 * An id that is not in the list falls back to the first face, so the name lookups below have a
 * face to read.
 */
const faceOf = (id: Sticker['f']) => DECAL_FACES.find((face) => face.id === id) ?? DECAL_FACES[0];
const shortFaceName = (id: Sticker['f']) => dataText(faceOf(id).short);
const kindName = (kind: Sticker['k']) => tr(kind === 'L' ? 'gar.dec.art' : 'gar.dec.text');
/**
 * Colours are kept without the "#". One outside the palette is named by its digits: "a1b2c3" reads
 * "#a1b2c3".
 */
const colourName = (hex: string) => dataText(DECAL_COLORS.find((colour) => colour.hex === hex)?.name ?? `#${hex}`);

/** The set, when one of its stickers is a text. */
export const letteredSet = ({ set }: DecalDraft): DecalSet | null =>
  set?.stickers.some(({ k }) => k === 'T') ? set : null;

/**
 * The words for the title and for on and off are registered in decalEntry.ts, so that module has
 * to run before this is called. A null set means that the stickers are off.
 */
export function decalBlocks(draft: DecalDraft): Record<string, Markup> {
  const { set, sticker } = draft;
  // Asks about the whole set, not the selected sticker: the text styles stay on show while an art
  // is selected, as long as some other sticker is a text.
  const lettered = letteredSet(draft);
  const states = Object.entries({ on: tr('gar.dec.on'), off: tr('gar.dec.off') });
  return {
    head: html`<h2>${tr('gar.dec.title')}</h2>${segments('turn', tr('gar.dec.onoffAria'), states, set ? 'on' : 'off')}`,
    stickers: html`${stickerChips(draft)}${sticker ? faceChoice(sticker) : hint(tr('gar.dec.emptyHint'))}`,
    placing: sticker ? placing(sticker, draft.isFull) : NOTHING,
    style: html`${lettered && textStyle(lettered)}
      <button ${does('reset')} class="cv-sec">${tr('gar.dec.reset')}</button>${hint(tr('gar.dec.over'))}`,
    foot: html`<button ${does('done')} class="primary">${tr('gar.dec.done')}</button>`,
  };
}

/**
 * A const arrow may stand below decalBlocks, which uses it, because it is read only when
 * decalBlocks is called, after the module has finished loading.
 */
const hint = (text: string) => html`<p class="opt-hint">${text}</p>`;

/**
 * A select chip's value is the sticker's index in the set. Removing the first of three moves the
 * others from 1 and 2 to 0 and 1, so the chips have to be drawn again after such a change.
 */
function stickerChips({ set, selected, isFull }: DecalDraft): Markup {
  const placed = set?.stickers.map(({ k, f }, index) =>
    chip('select', index, html`${kindName(k)} <small>${shortFaceName(f)}</small>`, index === selected),
  );
  // A full set offers no way to add. Otherwise there is one chip for each kind, and the kind's
  // letter is the value that the action receives.
  const more = isFull ? [] : (['L', 'T'] as const).map((kind) => chip('add', kind, `+ ${kindName(kind)}`));
  return html`<div class="ed-stickers" role="group" aria-label="${tr('gar.dec.listAria')}">${placed}${more}</div>`;
}

/**
 * The buttons carry the short names of the faces, and the heading spells out the full name of the
 * chosen one.
 */
function faceChoice({ f }: Sticker): Markup {
  const title = tr('gar.dec.place');
  const faces = DECAL_FACES.map(({ id }) => [id, shortFaceName(id)] as const);
  return html`${heading(title, dataText(faceOf(f).name))}${segments('face', title, faces, f)}`;
}

function placing({ m }: Sticker, isFull: boolean): Markup {
  // Each key serves as the action, the icon and the end of the text key: "left" also finds
  // "gar.dec.left". A new direction therefore needs a registered text besides its icon.
  const arrows = keysOf(MOVE_ICONS).map(
    (way) =>
      html`<button ${does(way)} class="btn" aria-label="${tr(`gar.dec.${way}`)}">${lineIcon(MOVE_ICONS[way])}</button>`,
  );
  const size = stepper(
    'size',
    tr('gar.dec.size'),
    { icon: STEP_ICONS.less, label: tr('gar.dec.smaller') },
    { icon: STEP_ICONS.more, label: tr('gar.dec.bigger') },
  );
  const turn = stepper(
    'rotate',
    tr('gar.dec.rotate'),
    { icon: TURN_ICONS.left, label: tr('gar.dec.rotLeft') },
    { icon: TURN_ICONS.right, label: tr('gar.dec.rotRight') },
  );
  // Only duplicating is disabled in a full set, since it would add a sticker. Moving, sizing,
  // turning, mirroring and removing work on the one that is selected.
  return html`<div class="ed-row is-even" role="group" aria-label="${tr('gar.dec.move')}">${arrows}</div>
    <div class="ed-steps">${size}${turn}</div>
    <div class="ed-row is-even">
      ${chip('mirror', '', tr('gar.dec.mirror'), m === 1)}
      <button ${does('duplicate')} class="chip" ${isFull && 'disabled'}>${tr('gar.dec.dup')}</button>
      ${chip('remove', '', tr('gar.dec.del'))}
    </div>`;
}

/**
 * Colour, outline and font belong to the set and not to one sticker, so there is a single choice
 * of each, whichever sticker is selected.
 */
function textStyle({ color, outline, outlineOn, font }: DecalSet): Markup {
  const none = tr('gar.dec.noOutline');
  const fills = DECAL_COLORS.map(({ hex }) => colourSwatch('color', hex, colourName(hex), hex === color));
  // The outline's colour is a separate field from outlineOn. Without testing both, a colour still
  // held while the outline is off would look chosen next to "Sem contorno".
  const outlines = DECAL_COLORS.map(({ hex }) =>
    colourSwatch('outline', hex, tr('gar.dec.outlineColor', { name: colourName(hex) }), outlineOn && hex === outline),
  );
  const fonts = DECAL_FONTS.map(({ id, name }) => [id, dataText(name)] as const);
  return html`${heading(tr('gar.dec.textColor'), colourName(color))}<div class="sw-colors">${fills}</div>
    ${heading(tr('gar.dec.outline'), outlineOn ? colourName(outline) : none)}
    <div class="sw-colors">${colourSwatch('outline', '', none, !outlineOn)}${outlines}</div>
    ${heading(tr('gar.dec.font'))}${segments('font', tr('gar.dec.font'), fonts, font)}`;
}
