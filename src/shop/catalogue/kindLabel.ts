/** What kind of thing an item is, in the shop's words. */
import { type TextKey, tr } from '@/shell/text/texts';
import type { ShopEntry, ShopKind } from './shopEntry';

/**
 * Covers every `ShopKind`, so a new kind does not compile until it has a word. Entries hold keys,
 * not finished texts, so that `kindLabel` translates at the time of asking; `text` is for a word
 * shown as it stands.
 */
const KIND_LABELS: Readonly<Record<ShopKind, { key: TextKey } | { text: string }>> = {
  car: { key: 'loja.kind.car' },
  rainbow: { key: 'loja.kind.rainbow' },
  excl: { key: 'loja.kind.excl' },
  passlv: { key: 'loja.kind.pass' },
  kit: { key: 'loja.kind.kit' },
  parts: { key: 'loja.kind.parts' },
  part: { key: 'loja.kind.part' },
  rims: { key: 'loja.kind.rims' },
  rim: { key: 'loja.kind.rim' },
  vip: { text: 'VIP' },
  pack: { key: 'loja.kind.pack' },
  item: { key: 'loja.kind.visual' },
  cars: { key: 'loja.kind.cars' },
  trails: { key: 'loja.kind.trails' },
  coins: { key: 'loja.kind.coins' },
  pass: { key: 'loja.kind.pass' },
  plate: { key: 'loja.kind.plate' },
  bundle: { key: 'loja.kind.bundle' },
  perk: { key: 'loja.kind.perk' },
  laser: { key: 'loja.kind.visual' },
  laserrgb: { key: 'loja.kind.visual' },
  acc: { key: 'loja.kind.acc' },
  perso: { key: 'loja.kind.perso' },
  interior: { key: 'loja.kind.interior' },
  interiorpack: { key: 'loja.kind.interiorpack' },
  nitro: { key: 'loja.kind.nitro' },
  ecu: { key: 'loja.kind.ecu' },
  filtro: { key: 'loja.kind.filtro' },
  turbo: { key: 'loja.kind.turbo' },
  fogo: { key: 'loja.kind.fogo' },
  fogo2: { key: 'loja.kind.fogo' },
  tow: { key: 'loja.kind.acc' },
  basicpart: { key: 'loja.kind.part' },
  trail: { key: 'loja.kind.trail' },
  tema: { key: 'loja.kind.tema' },
  faixa: { key: 'loja.kind.tema' },
};

/** The word above an item's name. A newer server may sell what has no word here. */
export function kindLabel(kind: ShopKind): string {
  // By its type the table has no gaps, but a kind that comes from the server at run time may be
  // absent. It then gets an empty label instead of failing at the `in` test.
  const label = KIND_LABELS[kind] ?? { text: '' };
  return 'key' in label ? tr(label.key) : label.text;
}

/**
 * An entry with `noAds` is labelled as being for the whole account, whatever its kind.
 */
export function entryKindText({ kind, noAds }: ShopEntry): string {
  return noAds ? tr('loja.sheet.allAccount') : kindLabel(kind);
}
