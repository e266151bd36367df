/** The stripes while they are edited, and every edit that can be made to them. It knows nothing of the page. */
import { clamp } from '@/base/maths';
import { takesBanner } from '@/cars/catalogue/CarSpec';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { CarLook } from '@/cars/look/carLook';
import {
  BANNER,
  LAYER_FIELDS,
  readStripes,
  STRIPE_MAX,
  STRIPE_TYPES,
  type StripeLayer,
  type StripeSet,
  type StripeType,
  stripeDefaults,
  stripeOwned,
  typeOrFirst,
} from '@/cars/look/stripes';
import type { OwnedList } from '@/cars/owned/ownedItems';

/** For a player who has used every kind that they own. */
const SPARE_TYPE = 'b';

export type SteppedField = 'w' | 'p' | 'o' | 'x';

export class StripeDraft implements StripeSet {
  /** The kinds that this car has a place for. */
  types = STRIPE_TYPES;
  layers: StripeLayer[] = [];
  text = '';
  selected = 0;

  get layer(): StripeLayer | undefined {
    return this.layers[this.selected];
  }

  get isFull(): boolean {
    return this.layers.length === LAYER_FIELDS.length;
  }

  begin(look: CarLook): void {
    const onCar = readStripes(look);
    this.types = STRIPE_TYPES.filter(({ code }) => code !== BANNER || takesBanner(CAR_SPECS[look.model]));
    this.layers = onCar?.layers ?? [];
    this.text = onCar?.text ?? '';
    this.selected = 0;
  }

  /** The first kind on the car that is only being tried. */
  firstLocked(owned: OwnedList): StripeType | undefined {
    return this.layers.map(({ m }) => typeOrFirst(m)).find(({ code }) => !stripeOwned(code, owned));
  }

  select(index: number): void {
    this.selected = index;
  }

  add(owned: OwnedList): void {
    const unused = this.types.find(({ code }) => stripeOwned(code, owned) && !this.layers.some(({ m }) => m === code));
    if (!this.isFull) this.selected = this.layers.push(stripeDefaults(unused?.code ?? SPARE_TYPE)) - 1;
  }

  /** Another kind starts from its own defaults, in the colours that the player had chosen. */
  setType(code: string): void {
    const { layer } = this;
    if (layer?.m === code) return;
    this.layers[this.selected] = { ...stripeDefaults(code), ...(layer && { c1: layer.c1, c2: layer.c2 }) };
  }

  remove(): void {
    this.layers.splice(this.selected, 1);
    this.selected = Math.max(0, this.selected - 1);
  }

  /** Changes the selected layer. */
  edit(change: (layer: StripeLayer) => Partial<StripeLayer>): void {
    const { layer } = this;
    if (layer) Object.assign(layer, change(layer));
  }

  /** The last part stays. */
  togglePart(bit: number): void {
    this.edit(({ parts }) => ({ parts: parts ^ bit || parts }));
  }

  step(field: SteppedField, way: number): void {
    this.edit((layer) => {
      const { width: w, position: p, outline: o } = STRIPE_MAX;
      const highest = { w, p, o, x: typeOrFirst(layer.m).extraMax };
      return { [field]: clamp(layer[field] + way, 0, highest[field]) };
    });
  }
}
