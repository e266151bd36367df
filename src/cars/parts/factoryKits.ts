/** The one-of-a-kind parts that a model's own maker offers for it, under the option `unica`: which, and their names. */
import { isOneOf } from '@/base/fields';
import { baseModel } from '@/cars/catalogue/exclusiveCars';
import { isS2Car } from '@/cars/catalogue/passS2Cars';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { UNICA_SLOTS } from './partSlots';

/**
 * The union of the six slot names in UNICA_SLOTS. Mirrors and plates are not among them, so the
 * type checker refuses a kit that names either.
 */
export type UnicaSlot = (typeof UNICA_SLOTS)[number];

/**
 * Both texts are shown in different places, so a part needs the two of them even when they say
 * nearly the same.
 */
export interface FactoryPart {
  /** The tooltip. */
  readonly name: string;
  /** The chip's caption. */
  readonly short: string;
  /** An exhaust that leaves at the side. */
  readonly side?: boolean;
}

/**
 * A slot that is absent means that the model has no factory part there; factoryPart turns that
 * into null.
 */
export type FactoryKit = Readonly<Partial<Record<UnicaSlot, FactoryPart>>>;

/** Most parts are called by a part word and their edition; the word tells the slot. */
const SLOT_OF_WORD = {
  Asa: 'wing',
  Aba: 'wing',
  Aerofólio: 'wing',
  Ducktail: 'wing',
  Lip: 'bumperF',
  Lâmina: 'bumperF',
  Lâminas: 'bumperF',
  Spoiler: 'bumperF',
  Saias: 'skirts',
  Soleiras: 'skirts',
  Estribos: 'skirts',
  Difusor: 'bumperR',
  Capô: 'hood',
} as const satisfies Record<string, UnicaSlot>;

/**
 * Taken from the table's keys, so a new word must first be given its slot there, and a misspelt
 * word in a kit fails to compile.
 */
type PartWord = keyof typeof SLOT_OF_WORD;

/**
 * Leaves `side` unset, which counts as false. The one exhaust that leaves at the side adds it by
 * spreading the result.
 */
const part = (name: string, short: string): FactoryPart => ({ name, short });

/**
 * Turns words into slots, so two words of the same slot cannot stand in one call: with 'Asa' and
 * 'Aba', both 'wing', the later one would replace the earlier. No word stands for the exhaust,
 * which is why exhausts are written out in the table through part.
 */
function kitOf(words: readonly PartWord[], partOf: (word: PartWord) => FactoryPart): FactoryKit {
  return Object.fromEntries(words.map((word) => [SLOT_OF_WORD[word], partOf(word)]));
}

/** Parts captioned with the edition alone. */
function edition(name: string, ...words: PartWord[]): FactoryKit {
  // For example, edition('Pista', 'Asa') gives the wing the name 'Asa de fábrica Pista' and the
  // caption 'Pista'.
  return kitOf(words, (word) => part(`${word} de fábrica ${name}`, name));
}

/** Parts captioned with their word, and the edition if there is one. */
function worded(name: string, ...words: PartWord[]): FactoryKit {
  // With 'GT' and 'Capô' the caption is 'Capô GT'. An empty name is allowed: the trims drop the
  // space it leaves, so 'Spoiler' becomes 'Spoiler de fábrica' with the caption 'Spoiler'.
  return kitOf(words, (word) => part(`${word} de fábrica ${name}`.trim(), `${word} ${name}`.trim()));
}

/**
 * This set and the next three fill the same four slots, wing, front bumper, skirts and rear
 * bumper, and differ only in the words that name the parts. Within a set no two words share a
 * slot, so none is lost in kitOf.
 */
const WINGED = ['Asa', 'Lip', 'Saias', 'Difusor'] as const;
const LIPPED = ['Aba', 'Lip', 'Saias', 'Difusor'] as const;
const BLADED = ['Asa', 'Lâmina', 'Saias', 'Difusor'] as const;
const HATCH = ['Aerofólio', 'Lip', 'Saias', 'Difusor'] as const;
/**
 * Has no word for the rear bumper; a kit that wants one adds 'Difusor' after it, as `quadrado`
 * does.
 */
const CLASSIC = ['Aerofólio', 'Spoiler', 'Saias'] as const;
/**
 * One object shared by several kits, so a change of its texts shows on all of those cars.
 */
const TWIN_PIPES = part('Escape duplo de fábrica', 'Duplo');
const SPORT_PIPES = part('Escape esportivo de fábrica', 'Esportivo');

/**
 * Keyed by base model; exclusive editions get no entry of their own. Where a kit spreads several
 * pieces, the later one wins for a slot that both fill, so each piece should name different slots.
 * Hoods go through worded, so that their caption says 'Capô'. The key type is plain string, so a
 * missing or misspelt model compiles; the test that compares the keys with the model lists is what
 * catches it.
 */
export const FACTORY_KITS: Readonly<Record<string, FactoryKit>> = {
  aero: worded('RS', 'Asa', 'Lâminas', 'Saias', 'Difusor', 'Capô'),
  falke: edition('Competição', ...LIPPED),
  kaze: { ...edition('2J', ...WINGED), ...worded('2J', 'Capô') },
  ryu: { ...edition('Pista', ...WINGED), ...worded('Pista', 'Capô') },
  stallion: { ...edition('GT', ...BLADED), ...worded('GT', 'Capô') },
  vento: { ...edition('Corsa', ...BLADED), ...worded('Corsa', 'Capô') },
  falke12: {
    ...edition('Sport', 'Lip', 'Saias', 'Difusor'),
    ...worded('Sport', 'Aba'),
    exhaust: part('Escape de fábrica duplo', 'Duplo'),
  },
  falke8: { ...edition('Imperial', ...LIPPED), ...worded('Imperial', 'Capô') },
  falke9: edition('V8', ...WINGED),
  falke2: { ...edition('Competição', ...LIPPED), ...worded('2C', 'Capô') },
  aeroturbo: { ...edition('Turbo', ...WINGED), exhaust: SPORT_PIPES },
  fulmine: { ...edition('Pista', ...BLADED), ...worded('Pista', 'Capô') },
  quadrado: edition('GTS', ...CLASSIC, 'Difusor'),
  tubarao: edition('SR', 'Aerofólio', 'Spoiler', 'Soleiras'),
  duna: edition('RS', ...HATCH),
  astro: edition('Sport', ...HATCH),
  gemass: { ...edition('SS', 'Ducktail', 'Spoiler'), ...worded('SS', 'Capô'), exhaust: TWIN_PIPES },
  perua: { ...edition('SS', 'Spoiler'), ...worded('SS', 'Capô'), exhaust: TWIN_PIPES },

  hiperion: edition('Recorde', ...BLADED),
  sarthe: edition('24 Horas', ...BLADED),
  furia: edition('V12', ...BLADED),
  quaranta: edition('Corsa', ...BLADED),
  fantasma: edition('Fantasma', 'Asa', 'Lâmina', 'Saias'),

  kitsune7: edition('Espírito', ...WINGED),
  shiro15: edition('Aero', ...WINGED),
  senko: { ...edition('R', 'Asa', 'Lip', 'Difusor'), ...worded('R', 'Capô') },
  hachi: edition('Serra', 'Aba', 'Lip', 'Saias'),
  raijin: edition('Rali', ...WINGED),
  hoshi: edition('Rali', 'Asa', 'Lip', 'Saias'),
  zeta35: edition('Pista', ...WINGED),
  tsubasa: edition('Clube', ...WINGED),
  ryu35: edition('Pista', ...BLADED),
  seika: edition('Rali', 'Asa', 'Lip', 'Saias'),

  vierrs: edition('RS', ...HATCH),
  vierr8: edition('GT', ...BLADED),
  sterngt: { ...edition('GT', ...BLADED), ...worded('GT', 'Capô') },
  stern63: { ...edition('Série Negra', 'Asa', 'Lip', 'Difusor'), ...worded('V8', 'Capô') },
  wolf7: edition('Clube', ...HATCH),
  wolf2: edition('16V', ...CLASSIC),
  aerocay: edition('GT', ...WINGED),
  falke4: { ...edition('Competição', ...WINGED), ...worded('Competição', 'Capô') },
  falkee3: edition('Turismo', 'Asa', 'Spoiler', 'Saias'),
  aero930: { wing: part('Rabo de baleia de fábrica', 'Baleia') },

  besouro: {
    bumperF: part('Para-choque de fábrica com barra', 'Com barra'),
    bumperR: part('Para-choque traseiro com barra', 'Com barra'),
    exhaust: part('Escape preparado de fábrica', 'Preparado'),
  },
  brasa: { ...worded('', 'Spoiler'), exhaust: TWIN_PIPES },
  mavero: { ...edition('GT', 'Ducktail', 'Spoiler'), ...worded('GT', 'Capô'), exhaust: TWIN_PIPES },
  onca: { ...worded('', 'Ducktail'), exhaust: SPORT_PIPES },
  moncao: edition('SR', ...CLASSIC),
  escorpiao: edition('Sport', ...CLASSIC),
  unico: edition('Turbo', ...CLASSIC),
  santo: edition('Executivo', 'Aerofólio', 'Soleiras'),
  cadete: edition('GS', ...CLASSIC),
  alfacd: { ...edition('CD', 'Aba'), exhaust: TWIN_PIPES },

  toross: { ...edition('SS', ...BLADED), ...worded('SS', 'Capô') },
  desafio: edition('V8', 'Ducktail', 'Lâmina', 'Saias'),
  carga69: edition('Oval', 'Asa', 'Spoiler'),
  corsario: edition('Pista', ...BLADED),
  galgo: edition('Turbo', 'Ducktail', 'Spoiler', 'Difusor'),
  impalo: { ...edition('SS', 'Spoiler'), exhaust: TWIN_PIPES },
  chevaux: edition('SS', 'Ducktail', 'Spoiler'),
  fenix: edition('Chama', 'Ducktail', 'Spoiler'),
  stallion67: { ...edition('GT', 'Ducktail', 'Spoiler'), ...worded('GT', 'Capô'), exhaust: TWIN_PIPES },
  barra70: {
    ...worded('', 'Ducktail', 'Spoiler'),
    exhaust: { ...part('Escape lateral de fábrica', 'Lateral'), side: true },
  },

  rb_a3: { ...edition('Sport', ...LIPPED), exhaust: TWIN_PIPES },
  rb_c180: { ...edition('Sport', ...LIPPED), exhaust: TWIN_PIPES },
  rb_m5: { ...edition('Competição', ...LIPPED), ...worded('Competição', 'Capô') },
  rb_jetta: edition('GL', 'Lip', 'Saias', 'Difusor'),
  rb_golfr: edition('R', ...HATCH),
  rb_tiguan: { ...edition('Sport', ...HATCH), exhaust: TWIN_PIPES },
  rb_civic: edition('Si', ...WINGED),
  rb_fk8: edition('Tipo R', ...WINGED),
  rb_gr86: edition('86', 'Ducktail', 'Lip', 'Saias', 'Difusor'),
  rb_corolla: edition('Circuito', ...HATCH),
  rb_evox: edition('Rali', ...WINGED),
  rb_wrx: edition('Rali', ...WINGED),
  rb_a45: edition('Aero', ...BLADED),
  rb_e46: edition('Leve', 'Ducktail', 'Lâminas', 'Saias', 'Difusor'),
  rb_panamera: edition('Turbo', ...WINGED),
  rb_evoque: edition('Urbano', ...HATCH),
  rb_hellcat: edition('Infernal', 'Ducktail', 'Lâmina', 'Saias', 'Difusor'),
  rb_amarok: {
    ...worded('', 'Estribos'),
    bumperF: part('Protetor de fábrica', 'Protetor'),
    bumperR: part('Protetor traseiro de fábrica', 'Protetor'),
    exhaust: TWIN_PIPES,
  },
  rb_urus: { ...edition('Corsa', ...HATCH), ...worded('Corsa', 'Capô') },
  rb_g63: edition('G', 'Aerofólio', 'Spoiler', 'Estribos'),

  s2_kaminari: edition('Circuito', ...BLADED),
  s2_albion: {
    ...edition('GT', 'Lâmina', 'Difusor'),
    skirts: part('Saias de fábrica de carbono', 'Carbono'),
    wing: part('Asa ativa de fábrica', 'Asa ativa'),
  },
  s2_cascavel: edition('Pista', ...BLADED),
};

/** An exclusive edition offers the parts of its base car. */
export function factoryKitOf(model: string): FactoryKit | null {
  // 'aero_ouro' becomes 'aero' here, so the edition finds the kit of that car.
  const base = baseModel(model);
  // The switch is read at each call and not when the module loads, because it can change
  // afterwards. While it is off, these cars answer as if they had no kit, though their entries
  // stay in the table.
  if (isS2Car(base) && !lookSwitches().s2Cars) return null;
  // The model may be any string. A plain lookup of a name such as 'constructor' would find what
  // objects inherit, so only the table's own keys count.
  return Object.hasOwn(FACTORY_KITS, base) ? FACTORY_KITS[base] : null;
}

/**
 * Null covers three cases alike: a slot that can hold no factory part, a model without a kit or
 * switched off, and a kit that leaves the slot empty. The check of the slot comes first because it
 * also narrows the plain string to a key of the kit. So 'wing' on `aero930` gives its one part,
 * and 'hood' gives null.
 */
export function factoryPart(model: string, slot: string): FactoryPart | null {
  return isOneOf(slot, UNICA_SLOTS) ? (factoryKitOf(model)?.[slot] ?? null) : null;
}

/**
 * Asks about the whole table, whatever the model and whatever the season switch says, so a slot
 * can answer true here while factoryPart gives null for the car at hand.
 */
export function anyFactoryPart(slot: string): boolean {
  return Object.values(FACTORY_KITS).some((kit) => Object.hasOwn(kit, slot));
}

/**
 * False also when the car has no factory exhaust at all, so a false answer does not mean that
 * there is one at the rear.
 */
export function factoryExhaustSide(model: string): boolean {
  return factoryPart(model, 'exhaust')?.side ?? false;
}
