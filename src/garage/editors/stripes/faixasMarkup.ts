/** What the stripes editor shows: the car's layers, the kinds of stripe, the selected layer's controls, and the foot. */
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import {
  BANNER,
  RACE_NUMBER,
  STRIPE_BUNDLE,
  STRIPE_COLORS,
  STRIPE_PARTS,
  type StripeLayer,
  type StripeType,
  stripeOwned,
  typeOrFirst,
} from '@/cars/look/stripes';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { gemsHtml } from '@/economy/currency';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { tr, trKnown } from '@/shell/text/texts';
import { chip, colourSwatch, does, heading, pressed, STEP_ICONS, segments, stepper } from '../editorControls';
import { colourName, typeName } from './faixasLabels';
import type { SteppedField, StripeDraft } from './StripeDraft';
import { stripePicture } from './stripePictures';
import type { StripePrices } from './stripeSync';

/**
 * What the foot of the editor depends on besides the draft. `prices` is null when no price list is
 * at hand, and the buy buttons then appear without an amount. `message` takes the place of the
 * standing hint about a locked stripe, and `bad` only changes its styling.
 */
export interface FootState {
  readonly signedIn: boolean;
  readonly busy: boolean;
  readonly prices: StripePrices | null;
  readonly message: { readonly text: string; readonly bad: boolean } | null;
}

/**
 * Stands in for a block that has nothing to show, so the record from `stripeBlocks` has the same
 * keys with or without a selected layer.
 */
const NOTHING = html``;

/**
 * Builds the blocks afresh from the draft and writes nothing back. Without a selected layer the
 * chips give way to a hint and the shape and colour blocks are empty, but the list of types and
 * the foot are still drawn. The foot looks at the first locked type in the whole draft, not at the
 * selected layer.
 */
export function stripeBlocks(draft: StripeDraft, owned: OwnedList, state: FootState): Record<string, Markup> {
  const { layer } = draft;
  return {
    head: html`<h2>${tr('fx.title')}</h2><small>${tr('fx.sub')}</small>`,
    layers: layer ? layerChips(draft, owned) : html`<p class="opt-hint">${tr('fx.emptyHint')}</p>`,
    types: typeList(draft, owned),
    shape: layer ? shapeControls(layer, typeOrFirst(layer.m)) : NOTHING,
    colours: layer ? colourControls(layer) : NOTHING,
    foot: foot(draft.firstLocked(owned), state),
  };
}

function layerChips({ layers, selected, isFull }: StripeDraft, owned: OwnedList): Markup {
  // A chip carries the layer's index from zero as its value, while its label counts from one:
  // index 0 reads as layer 1. A layer of a type the player does not own stays selectable and is
  // marked as a preview.
  const chips = layers.map(({ m }, index) => {
    const locked = !stripeOwned(m, owned);
    const kind = typeName(typeOrFirst(m)) + (locked ? ` · ${tr('fx.preview')}` : '');
    const label = html`${tr('fx.layer', { n: index + 1 })} <small>${kind}</small>`;
    return chip('select', index, label, index === selected, locked ? 'locked' : '');
  });
  return html`<div class="ed-row" role="group" aria-label="${tr('fx.layersAria')}">
    ${chips}${!isFull && chip('add', '', tr('fx.add'))}</div>`;
}

function typeList({ layer, types }: StripeDraft, owned: OwnedList): Markup {
  const buttons = types.map((type) => {
    // With no layer selected `layer?.m` is undefined, so no type counts as chosen.
    const [name, mine, chosen] = [typeName(type), stripeOwned(type.code, owned), type.code === layer?.m];
    // The pictures take the selected layer's colours, so the player sees the other types as they
    // would look on this layer. Without a layer each type shows its own colours.
    const { c1, c2 } = layer ?? type;
    // An owned type is listed whatever the switches say. One that is not owned needs its switch:
    // `perso2Temas` if it has a theme, `perso2` if not.
    if (!mine && !(type.theme ? switchOn('perso2Temas') : switchOn('perso2'))) return null;
    return html`<button ${does('type', type.code)} class="pick ${chosen && 'active'} ${!mine && 'locked'}" ${pressed(chosen)}
      ${!mine && html`aria-label="${tr('fx.lockedAria', { name })}"`}>${stripePicture(type.code, c1, c2)}
      <span>${name}</span>${mine && html`<small>${tr('fx.owned')}</small>`}</button>`;
  });
  return html`${heading(tr('fx.model'))}<div class="chip-grid fx-types">${buttons}</div>`;
}

function shapeControls(layer: StripeLayer, type: StripeType): Markup {
  // The layer's `x` has two meanings: the figure on a race number, and the index of the design on
  // other types. That is why the design choice and the stepper for `x` exclude each other.
  const isNumber = type.code === RACE_NUMBER.code;
  // The title is repeated in both labels because the buttons themselves show just an icon, and
  // four steppers may stand side by side.
  const step = (field: SteppedField, title: string) =>
    stepper(
      field,
      title,
      { icon: STEP_ICONS.less, label: `${title}: ${tr('fx.less')}` },
      { icon: STEP_ICONS.more, label: `${title}: ${tr('fx.more')}` },
    );
  return html`${heading(tr('fx.where'))}${placeControls(layer, type)}
    ${type.extraMax > 0 && !isNumber && designChoice(layer, type)}
    <div class="ed-steps">
      ${step('w', tr('fx.width'))}${step('p', tr('fx.pos'))}${step('o', tr('fx.outline'))}
      ${isNumber && step('x', tr('fx.number'))}
    </div>`;
}

function placeControls({ parts, mirror }: StripeLayer, type: StripeType): Markup {
  // The banner has a hint about its place instead of toggles for parts and mirroring.
  if (type.code === BANNER) return html`<p class="opt-hint">${tr('fx.windshield')}</p>`;
  // Both `parts` fields are bit masks over STRIPE_PARTS: the type's says which parts may be
  // offered, the layer's which are on. If three parts had the bits 1, 2 and 4, a type with 5 would
  // offer the first and the third, and a layer with 4 would show the third alone as pressed.
  const toggles = keysOf(STRIPE_PARTS)
    .filter((part) => type.parts & STRIPE_PARTS[part])
    .map((part) => chip('part', STRIPE_PARTS[part], tr(`fx.part.${part}`), (parts & STRIPE_PARTS[part]) !== 0));
  return html`<div class="ed-row">${toggles}${type.mirror && chip('mirror', '', tr('fx.mirror'), mirror)}</div>`;
}

function designChoice({ x }: StripeLayer, { id, extraMax }: StripeType): Markup {
  // Designs without a text of their own are named by their number, counted from one.
  const nameOf = (nth: number) => trKnown(`fx.${id}.${nth}`, String(nth + 1));
  // `extraMax` is the highest index and not a count, hence the extra one: an `extraMax` of 3 gives
  // four designs, 0 to 3, with the fallback names 1 to 4.
  const designs = Array.from({ length: extraMax + 1 }, (_, nth) => [nth, nameOf(nth)] as const);
  return html`${heading(tr('fx.design'))}${segments('design', tr('fx.design'), designs, x)}`;
}

function colourControls(layer: StripeLayer): Markup {
  // `field` goes into the swatches and into the input's id and name, which keeps the two rows
  // apart.
  const row = (field: 'c1' | 'c2', title: string) => {
    const chosen = layer[field];
    // A colour that matches no swatch exactly was mixed by the player. The last swatch is then the
    // active one and shows that colour through `--pick`. Layers hold the hex digits without the
    // hash, so it is added for the style and for the input's value.
    const mixed = !STRIPE_COLORS.some(({ hex }) => hex === chosen);
    return html`${heading(title, colourName(chosen))}<div class="sw-colors">
      ${STRIPE_COLORS.map(({ hex }) => colourSwatch(field, hex, colourName(hex), hex === chosen))}
      <label class="swatch custom ${mixed && 'active'}" title="${tr('fx.custom')}" ${mixed && html`style="--pick:#${chosen}"`}>
        ${icon('plus')}
        <input type="color" id="ed-mix-${field}" name="${field}" value="#${chosen}" aria-label="${title}: ${tr('fx.custom')}">
      </label></div>`;
  };
  return html`${row('c1', tr('fx.color1'))}${row('c2', tr('fx.color2'))}
    <button ${does('remove')} class="cv-sec">${tr('fx.remove')}</button>`;
}

function foot(locked: StripeType | undefined, { signedIn, busy, prices, message }: FootState): Markup {
  // A message comes before the hint about the locked stripe. The hint depends on whether someone
  // is signed in, and with neither a message nor a locked type there is no line at all.
  const text = message?.text ?? (locked && tr(signedIn ? 'fx.locked' : 'fx.login'));
  const line = text && html`<p class="opt-hint ${message?.bad && 'bad'}" id="fx-msg" data-spoken>${text}</p>`;
  // The button that finishes the edit appears only when no layer is locked; otherwise the offers
  // to buy take its place.
  if (!locked) {
    return html`${line}<button ${does('done')} class="primary" ${busy && 'disabled'}>${tr(busy ? 'fx.saving' : 'fx.done')}</button>`;
  }
  const offer = (item: string, label: string, weight: string) => {
    // Undefined covers both a missing price list and an item without a price. The button stays
    // usable in either case and just leaves out the amount; a price of 0 would still be shown.
    const gems = prices?.get(item);
    return html`<button ${does('buy', item)} class="${weight} ed-buy" ${busy && 'disabled'}>
      ${label}${gems !== undefined && gemsHtml(gems)}</button>`;
  };
  // The bundle is offered beside the single stripe only if the locked type has no theme.
  return html`${line}${offer(locked.item, tr('fx.buy', { name: typeName(locked) }), 'primary')}
    ${!locked.theme && offer(STRIPE_BUNDLE, tr('fx.pack'), 'btn')}`;
}
