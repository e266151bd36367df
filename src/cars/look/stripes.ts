/** Stripe layers: their types, the nineteen-character code of one layer, and who may wear which. */
import type { StripeFields } from './carLook';
import { isCode, readDigits, wholeWithin, writeDigits } from './codeDigits';
import { cleanLabelText, publicLabelText } from './plateText';

export interface StripeLayer {
  /** Type code. */
  m: string;
  /** Bits of `STRIPE_PARTS`. */
  parts: number;
  mirror: boolean;
  /** The stripe's width. */
  w: number;
  /** The stripe's position. */
  p: number;
  /** The stripe's outline. */
  o: number;
  /** The race number, or which design. */
  x: number;
  /** The first colour, as six lower-case hex digits. */
  c1: string;
  /** The second colour, as six lower-case hex digits. */
  c2: string;
}

export interface StripeSet {
  layers: StripeLayer[];
  /** What the windscreen banner says. */
  text: string;
}

export interface StripeType extends Readonly<Pick<StripeLayer, 'mirror' | 'w' | 'p' | 'o' | 'c1' | 'c2'>> {
  readonly code: string;
  readonly id: string;
  readonly name: string;
  readonly item: string;
  /** The parts that it can go on, and those that a new layer starts with. */
  readonly parts: number;
  readonly def: number;
  readonly extraMax: number;
  /** Of a theme line, and so not in the bundle. */
  readonly theme: boolean;
}

export const STRIPE_PARTS = { hood: 1, roof: 2, sides: 4, back: 8 } as const;

/** Unlocks every type that is not of a theme line. */
export const STRIPE_BUNDLE = 'fx:jdm';
const MIRROR_BIT = 16;
export const BANNER = 'h';
export const RACE_NUMBER = { code: 'g', first: 7 } as const;
const THEME_CODES = 'ijk';
export const STRIPE_MAX = { width: 35, position: 34, outline: 8 } as const;
export const LAYER_FIELDS = ['fa1', 'fa2', 'fa3'] as const;
export const STRIPE_FIELDS = [...LAYER_FIELDS, 'fat'] as const;
const LAYER_LENGTH = 19;
const LAYER_CODE = /^[a-k][0-9a-v][0-9a-z][0-9a-y][0-8][0-9a-z]{2}[0-9a-f]{12}$/;
const HEX_COLOR = /^[0-9a-f]{6}$/;

// biome-ignore format: a table
const TYPE_ROWS = [
  // code, id,      name,                parts, def, extraMax, c1,   c2,        w,  p, o
  ['a', 'dupla',    'Faixa dupla',          11, 11,  0, 'f3efe6', '111111', 10, 17, 2],
  ['b', 'lateral',  'Faixa lateral reta',    4,  4,  0, 'e11d48', '111111',  6, 12, 1],
  ['c', 'rasgada',  'Lateral rasgada',       4,  4,  0, '22d3ee', '8b3dff', 10, 14, 0],
  ['d', 'sol',      'Sol nascente',         15,  1,  2, 'e11d48', 'f3efe6', 12, 17, 2],
  ['e', 'traco',    'Traço de pincel',      13,  4,  2, '111111', 'f3efe6', 12, 20, 2],
  ['f', 'diagonal', 'Listras diagonais',     5,  4,  0, 'facc15', '111111',  8, 24, 1],
  ['g', 'numero',   'Número de corrida',     7,  4, 99, 'f3efe6', '111111', 12, 17, 2],
  ['h', 'banner',   'Faixa no para-brisa',   0,  0,  0, '111111', 'f3efe6', 16, 17, 1],
  ['i', 'galho',    'Galho de cerejeira',   13,  4,  2, 'ff9ec4', '3a2418', 24, 20, 0],
  ['j', 'respingo', 'Respingos tóxicos',    13,  4,  2, '7cff1e', '0f2a0a', 22, 17, 1],
  ['k', 'raio',     'Raios',                13,  4,  2, '48b4ff', '0a1430', 24, 18, 1],
] as const;

export const STRIPE_TYPES: readonly StripeType[] = TYPE_ROWS.map(
  ([code, id, name, parts, def, extraMax, c1, c2, w, p, o]) => {
    const theme = THEME_CODES.includes(code);
    return { code, id, name, item: `fx:${id}`, parts, def, extraMax, mirror: code !== BANNER, c1, c2, w, p, o, theme };
  },
);

export const STRIPE_COLORS = [
  { hex: 'f3efe6', name: 'Branco' },
  { hex: '111111', name: 'Preto' },
  { hex: '8a8f98', name: 'Prata' },
  { hex: 'e11d48', name: 'Vermelho' },
  { hex: 'ff7a1a', name: 'Laranja' },
  { hex: 'facc15', name: 'Amarelo' },
  { hex: '22c55e', name: 'Verde' },
  { hex: '22d3ee', name: 'Ciano' },
  { hex: '2563eb', name: 'Azul' },
  { hex: '8b3dff', name: 'Roxo' },
  { hex: 'ff3d8e', name: 'Rosa' },
  { hex: 'c8a24a', name: 'Dourado' },
  { hex: 'ff9ec4', name: 'Rosa sakura' },
  { hex: '3a2418', name: 'Marrom casca' },
  { hex: '7cff1e', name: 'Verde ácido' },
  { hex: '0f2a0a', name: 'Verde fundo' },
  { hex: '48b4ff', name: 'Azul elétrico' },
  { hex: '0a1430', name: 'Azul noite' },
] as const;

/** Those that are sold together too. */
export const BUNDLED_STRIPES = STRIPE_TYPES.filter(({ theme }) => !theme);
/** The most on a car, and the kinds in the bundle. */
export const STRIPE_COUNTS = { most: LAYER_FIELDS.length, bundled: BUNDLED_STRIPES.length };

export function stripeType(code: string): StripeType | null {
  return STRIPE_TYPES.find((type) => type.code === code) ?? null;
}

export function typeOrFirst(code: string): StripeType {
  return stripeType(code) ?? STRIPE_TYPES[0];
}

export function stripeDefaults(code: string): StripeLayer {
  const { code: m, def, mirror, w, p, o, c1, c2 } = typeOrFirst(code);
  return { m, parts: def, mirror, w, p, o, x: m === RACE_NUMBER.code ? RACE_NUMBER.first : 0, c1, c2 };
}

export function stripeCode(layer: StripeLayer): string {
  const type = typeOrFirst(layer.m);
  return (
    type.code +
    writeDigits((layer.parts & type.parts) | (layer.mirror ? MIRROR_BIT : 0)) +
    writeDigits(wholeWithin(layer.w, 0, STRIPE_MAX.width)) +
    writeDigits(wholeWithin(layer.p, 0, STRIPE_MAX.position)) +
    writeDigits(wholeWithin(layer.o, 0, STRIPE_MAX.outline)) +
    writeDigits(wholeWithin(layer.x, 0, type.extraMax), 2) +
    (HEX_COLOR.test(layer.c1) ? layer.c1 : type.c1) +
    (HEX_COLOR.test(layer.c2) ? layer.c2 : type.c2)
  );
}

function decodeLayer(code: string): StripeLayer {
  const bits = readDigits(code, 1);
  return {
    m: code[0],
    parts: bits & ~MIRROR_BIT,
    mirror: (bits & MIRROR_BIT) !== 0,
    w: readDigits(code, 2),
    p: readDigits(code, 3),
    o: readDigits(code, 4),
    x: readDigits(code, 5, 2),
    c1: code.slice(7, 13),
    c2: code.slice(13),
  };
}

/** The code limited to what its type allows; empty when it is malformed or would be drawn nowhere. */
export function normalizeStripeCode(code: unknown): string {
  if (!isCode(code, LAYER_CODE)) return '';
  const layer = decodeLayer(code);
  const allowed = typeOrFirst(layer.m).parts;
  return allowed !== 0 && (layer.parts & allowed) === 0 ? '' : stripeCode(layer);
}

/** The valid codes, renumbered from the first field, and the text if there is a banner to carry it. */
function packFields(codes: readonly unknown[], text: string): StripeFields {
  const valid = codes.map(normalizeStripeCode).filter(Boolean);
  const fields: StripeFields = Object.fromEntries(valid.map((code, index) => [LAYER_FIELDS[index], code]));
  if (text && valid.some((code) => code[0] === BANNER)) fields.fat = text;
  return fields;
}

export function sanitizeStripes(raw: { readonly [Field in keyof StripeFields]?: unknown }): StripeFields {
  return packFields([raw.fa1, raw.fa2, raw.fa3], publicLabelText(raw.fat));
}

export function hasStripes(look: StripeFields): boolean {
  return look.fa1?.length === LAYER_LENGTH;
}

export function readStripes(look: StripeFields): StripeSet | null {
  const fields = sanitizeStripes(look);
  const layers = LAYER_FIELDS.flatMap((field) => fields[field] ?? []).map(decodeLayer);
  return layers.length > 0 ? { layers, text: fields.fat ?? '' } : null;
}

/** Fields without content are absent: to replace a look's stripes, use `replaceStripes`. */
export function writeStripes(stripes: StripeSet | null): StripeFields {
  if (!stripes) return {};
  return packFields(stripes.layers.slice(0, LAYER_FIELDS.length).map(stripeCode), cleanLabelText(stripes.text));
}

/** Replaces all stripe fields of the look, in place. */
export function replaceStripes(look: StripeFields, fields: StripeFields): void {
  for (const field of STRIPE_FIELDS) delete look[field];
  Object.assign(look, fields);
}

export function sameStripes(a: StripeFields, b: StripeFields): boolean {
  return STRIPE_FIELDS.every((field) => (a[field] ?? '') === (b[field] ?? ''));
}

/** VIP plays no part in stripes. */
export function stripeOwned(code: string, owned: readonly string[]): boolean {
  const type = stripeType(code);
  return type !== null && (owned.includes(type.item) || (!type.theme && owned.includes(STRIPE_BUNDLE)));
}

export function ownsAnyStripe(owned: readonly string[]): boolean {
  return STRIPE_TYPES.some(({ code }) => stripeOwned(code, owned));
}

export function ownedStripeLayers(look: StripeFields, owned: readonly string[]): StripeFields {
  const stripes = readStripes(look);
  return writeStripes(stripes && { ...stripes, layers: stripes.layers.filter(({ m }) => stripeOwned(m, owned)) });
}

export function stripesLocked(look: StripeFields, owned: readonly string[]): boolean {
  return hasStripes(look) && Boolean(readStripes(look)?.layers.some(({ m }) => !stripeOwned(m, owned)));
}
