/**
 * The door of the factory kits: decides which `unica` slots a model really has, and builds them onto its finished
 * body. The kits are a download of their own, so only `uniquePartsLoader` imports this module.
 */
import { keysOf } from '@/base/fields';
import type { BuildContext } from '@/cars/build/buildContext';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import { baseModel } from '@/cars/catalogue/exclusiveCars';
import type { CarLook } from '@/cars/look/carLook';
import { factoryPart, type UnicaSlot } from '@/cars/parts/factoryKits';
import { UNICA } from '@/cars/parts/partSlots';
import { UNIQUE_RECIPES } from './recipes/uniqueRecipes';
import { UniquePartBuilder } from './UniquePartBuilder';

export interface UniquePartState {
  /** The model whose recipes are used: an exclusive edition wears those of its base car. */
  readonly base: string;
  /** The slots that were granted; never empty. */
  readonly keys: readonly UnicaSlot[];
}

export interface ResolvedLook {
  look: CarLook;
  state: UniquePartState | null;
}

/** What the other fittings must read in a granted slot. The front stays `unica`, which keeps the stock splitter off. */
const UNIQUE_SLOT_VALUES = {
  wing: 'none',
  bumperF: UNICA,
  bumperR: 'stock',
  skirts: 'stock',
  hood: 'stock',
  exhaust: 'stock',
} as const satisfies Record<UnicaSlot, string>;

/** The exhaust comes first, since a diffuser leaves gaps for its pipes. */
const UNIQUE_BUILD_ORDER: readonly UnicaSlot[] = ['exhaust', 'bumperR', 'bumperF', 'skirts', 'hood', 'wing'];

/** Their vented bonnets are bare carbon, unless the player chose a colour. */
const CARBON_BONNETS: ReadonlySet<string> = new Set(['senko', 'falke4', 'falke2', 'falke8', 'rb_m5', 'rb_urus']);

export function uniqueLook(asked: CarLook): ResolvedLook {
  const wanted = keysOf(UNIQUE_SLOT_VALUES).filter((slot) => asked[slot] === UNICA);
  if (wanted.length === 0) return { look: asked, state: null };
  const base = baseModel(asked.model);
  const keys = wanted.filter((slot) => factoryPart(asked.model, slot) && base in UNIQUE_RECIPES[slot]);
  const look = { ...asked };
  for (const slot of wanted) look[slot] = keys.includes(slot) ? UNIQUE_SLOT_VALUES[slot] : 'stock';
  if (keys.includes('hood') && CARBON_BONNETS.has(base) && look.hoodColor === 'stock') look.hoodColor = 'carbon';
  return { look, state: keys.length > 0 ? { base, keys } : null };
}

/**
 * One slot a step. A recipe that throws costs only its own slot. Answers the pipes that replace the model's own, in the
 * body's frame and not yet fitted, or null.
 */
export function* buildUniqueParts(
  build: BuildContext,
  { base, keys }: UniquePartState,
  onFailure: (part: string) => void,
): Generator<void, ExhaustOutlet[] | null> {
  const builder = new UniquePartBuilder(build);
  for (const slot of UNIQUE_BUILD_ORDER.filter((slot) => keys.includes(slot))) {
    builder.begin(slot);
    try {
      UNIQUE_RECIPES[slot][base]?.(builder);
      builder.flush();
    } catch {
      onFailure(`${base}:${slot}`);
    }
    yield;
  }
  return builder.pipes;
}
