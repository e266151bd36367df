/**
 * Decal kits and the stickers placed from them: between the look's five short fields and the record that the editor
 * and the car builder work with.
 */
import type { DecalFields } from './carLook';
import { isCode, readDigits, wholeWithin, writeDigits } from './codeDigits';
import { publicLabelText } from './plateText';

export const DECAL_FIELDS = ['dk', 'd1', 'd2', 'dt', 'ds'] as const;

/** In code order. */
export const DECAL_FACES = [
  { id: 'l', name: 'Lateral esquerda', short: 'Esquerda' },
  { id: 'r', name: 'Lateral direita', short: 'Direita' },
  { id: 'h', name: 'Capô', short: 'Capô' },
  { id: 't', name: 'Teto', short: 'Teto' },
  { id: 'b', name: 'Traseira', short: 'Traseira' },
] as const;

/** `{px}` stands for the size. */
export const DECAL_FONTS = [
  { id: 0, name: 'Corrida', css: 'italic 800 {px}px "Barlow Condensed", "Arial Narrow", sans-serif' },
  { id: 1, name: 'Clássica', css: '700 {px}px "Barlow Condensed", "Arial Narrow", sans-serif' },
  { id: 2, name: 'Simples', css: '600 {px}px "Barlow", "Segoe UI", sans-serif' },
] as const;

export const DECAL_COLORS = [
  { hex: 'f3efe6', name: 'Branco' },
  { hex: '111111', name: 'Preto' },
  { hex: '8b3dff', name: 'Roxo' },
  { hex: 'ff3d8e', name: 'Rosa' },
  { hex: '22d3ee', name: 'Ciano' },
  { hex: 'facc15', name: 'Amarelo' },
  { hex: 'e11d48', name: 'Vermelho' },
  { hex: '22c55e', name: 'Verde' },
] as const;

export interface Sticker {
  /** The kit's art (`L`) or the text (`T`). */
  k: 'L' | 'T';
  /** The face of the car that the sticker is on. */
  f: (typeof DECAL_FACES)[number]['id'];
  /** Mirrored. */
  m: 0 | 1;
  /** Place on the face, -100 to 100. */
  x: number;
  y: number;
  /** Size, 5 to 120. */
  s: number;
  /** Rotation in degrees. */
  r: number;
}

interface DecalStyle {
  /** Six hex digits each. */
  color: string;
  outline: string;
  font: number;
  outlineOn: boolean;
}

export interface DecalSet extends DecalStyle {
  kit: string;
  stickers: Sticker[];
  text: string;
}

export interface DecalKit {
  readonly item: string;
  readonly name: string;
  readonly text: string;
  /** Address of the kit's picture. */
  readonly art: string;
  readonly style: string;
  readonly layout: readonly Sticker[];
}

export const DECAL_KITS: Readonly<Record<string, DecalKit>> = {
  tovan01: {
    item: 'decal:tovan01',
    name: 'Plotagem Tovan01',
    text: 'Tovan01',
    art: new URL('./art/tovan01.webp', import.meta.url).href,
    style: 'f3efe611111101',
    layout: [
      { k: 'L', f: 'l', m: 0, x: 10, y: 24, s: 46, r: 0 },
      { k: 'L', f: 'r', m: 0, x: -10, y: 24, s: 46, r: 0 },
      { k: 'T', f: 'l', m: 0, x: 6, y: -72, s: 20, r: 0 },
      { k: 'T', f: 'r', m: 0, x: -6, y: -72, s: 20, r: 0 },
    ],
  },
};

type RawDecalFields = { readonly [Field in keyof DecalFields]?: unknown };

const STICKER_LENGTH = 9;
const STICKERS_PER_FIELD = 2;
const STICKER_CODE = /^[0-9a-j][0-9a-z]{8}$/;
const STYLE_CODE = /^[0-9a-f]{12}[0-2][01]$/;
/** The first digit of a sticker: this much for text, twice the face, one if mirrored. */
const TEXT_HEAD = 10;
export const STICKER_RANGE = { place: 100, minSize: 5, maxSize: 120, turn: 180 } as const;

/** Own keys only: a stranger's look may well name "constructor". */
function isKitId(id: unknown): id is string {
  return typeof id === 'string' && Object.hasOwn(DECAL_KITS, id);
}

function decodeSticker(code: string): Sticker {
  const head = readDigits(code, 0);
  const signed = (at: number, limit: number) => wholeWithin(readDigits(code, at, 2) - limit, -limit, limit);
  return {
    k: head >= TEXT_HEAD ? 'T' : 'L',
    f: DECAL_FACES[Math.floor((head % TEXT_HEAD) / 2)].id,
    m: head % 2 ? 1 : 0,
    x: signed(1, STICKER_RANGE.place),
    y: signed(3, STICKER_RANGE.place),
    s: wholeWithin(readDigits(code, 5, 2), STICKER_RANGE.minSize, STICKER_RANGE.maxSize),
    r: signed(7, STICKER_RANGE.turn),
  };
}

function encodeSticker(sticker: Sticker): string {
  const face = DECAL_FACES.findIndex(({ id }) => id === sticker.f);
  const signed = (value: number, limit: number) => writeDigits(wholeWithin(value, -limit, limit) + limit, 2);
  return (
    writeDigits((sticker.k === 'T' ? TEXT_HEAD : 0) + 2 * face + sticker.m) +
    signed(sticker.x, STICKER_RANGE.place) +
    signed(sticker.y, STICKER_RANGE.place) +
    writeDigits(wholeWithin(sticker.s, STICKER_RANGE.minSize, STICKER_RANGE.maxSize), 2) +
    signed(sticker.r, STICKER_RANGE.turn)
  );
}

/** The stickers of `d1` or `d2`; those that do not decode are skipped. */
export function decodeStickers(field: unknown): Sticker[] {
  if (typeof field !== 'string') return [];
  if (field.length > STICKER_LENGTH * STICKERS_PER_FIELD || field.length % STICKER_LENGTH !== 0) return [];
  return [field.slice(0, STICKER_LENGTH), field.slice(STICKER_LENGTH)]
    .filter((code) => STICKER_CODE.test(code))
    .map(decodeSticker);
}

function encodeStickers(stickers: readonly Sticker[]): { d1: string; d2: string } {
  const codes = stickers.map(encodeSticker);
  return {
    d1: codes.slice(0, STICKERS_PER_FIELD).join(''),
    d2: codes.slice(STICKERS_PER_FIELD, 2 * STICKERS_PER_FIELD).join(''),
  };
}

function stickersOf(fields: RawDecalFields): Sticker[] {
  return [...decodeStickers(fields.d1), ...decodeStickers(fields.d2)];
}

function decodeStyle(code: string): DecalStyle {
  return { color: code.slice(0, 6), outline: code.slice(6, 12), font: Number(code[12]), outlineOn: code[13] === '1' };
}

/** The decal fields of anything, made valid; none at all without a known kit and a sticker. */
export function sanitizeDecals(raw: RawDecalFields): DecalFields {
  const stickers = stickersOf(raw);
  if (!isKitId(raw.dk) || stickers.length === 0) return {};
  const { d1, d2 } = encodeStickers(stickers);
  const fields: DecalFields = { dk: raw.dk, d1 };
  if (d2) fields.d2 = d2;
  if (stickers.some((sticker) => sticker.k === 'T')) {
    const text = publicLabelText(raw.dt);
    if (text) fields.dt = text;
    if (isCode(raw.ds, STYLE_CODE)) fields.ds = raw.ds;
  }
  return fields;
}

export function hasDecalKit(look: DecalFields): boolean {
  return isKitId(look.dk) && Boolean(look.d1);
}

export function readDecals(look: DecalFields): DecalSet | null {
  const fields = sanitizeDecals(look);
  if (!fields.dk) return null;
  const kit = DECAL_KITS[fields.dk];
  return {
    kit: fields.dk,
    stickers: stickersOf(fields),
    text: fields.dt ?? kit.text,
    ...decodeStyle(fields.ds ?? kit.style),
  };
}

/** All five fields, empty where there is nothing to say, so that laying them over a look clears the old ones. */
export function writeDecals(decals: DecalSet | null): Required<DecalFields> {
  if (!decals?.stickers.length || !isKitId(decals.kit)) return { dk: '', d1: '', d2: '', dt: '', ds: '' };
  const kit = DECAL_KITS[decals.kit];
  const style = `${decals.color}${decals.outline}${decals.font}${decals.outlineOn ? 1 : 0}`;
  return {
    dk: decals.kit,
    ...encodeStickers(decals.stickers),
    dt: decals.text === kit.text ? '' : decals.text,
    ds: style === kit.style ? '' : style,
  };
}

/** The kit as it comes, in a record that the editor may change. */
export function decalKitDefault(id: string): DecalSet | null {
  if (!isKitId(id)) return null;
  const { layout, text, style } = DECAL_KITS[id];
  return { kit: id, stickers: layout.map((sticker) => ({ ...sticker })), text, ...decodeStyle(style) };
}

export function decalKitItem(look: DecalFields): string | null {
  return isKitId(look.dk) ? DECAL_KITS[look.dk].item : null;
}

export function ownedDecalKits(owned: readonly string[]): string[] {
  return Object.keys(DECAL_KITS).filter((id) => owned.includes(DECAL_KITS[id].item));
}

export function decalsLocked(look: DecalFields, owned: readonly string[]): boolean {
  const item = decalKitItem(look);
  return item !== null && hasDecalKit(look) && !owned.includes(item);
}
