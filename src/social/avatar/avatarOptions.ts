/** What a player can choose for their doll. The order of every list is fixed: a stored doll holds places in them. */
import {
  type Clothing,
  DOLL_ACCENT_COLORS,
  DOLL_CLOTH_COLORS,
  DOLL_HAIR_COLORS,
  type FacialHair,
  type HairStyle,
} from '@/cars/figures/dollLook';

/**
 * The id goes into the doll's look; the label is what the editor lists.
 */
interface Style<Id> {
  readonly id: Id;
  readonly label: string;
}

export const SKIN_COLORS = [0xf6d3b3, 0xf0c8a4, 0xdfa97c, 0xc48a5c, 0xa56d45, 0x8f5d3c, 0x6a432c, 0x4a2e20] as const;
/**
 * The three extra colours follow the doll's own, so their places depend on the length of
 * DOLL_HAIR_COLORS. If that list grew by one, a stored place of the first extra would show the new
 * colour instead. Hair and beard both use this list.
 */
export const AVATAR_HAIR_COLORS = [...DOLL_HAIR_COLORS, 0x2a4f8c, 0xa8456f, 0xd9d6c8] as const;
export const AVATAR_TOP_COLORS = [...DOLL_CLOTH_COLORS, 0xb83a3a, 0x3fa34d, 0x2f6fd0] as const;
export const PANTS_COLORS = [
  0x24262e, 0x34445e, 0x4c4f58, 0x5b4a36, 0x7b7468, 0x2c3040, 0x6a2f2f, 0xcfc8b8, 0x111214,
] as const;
export const SHOE_COLORS = [0x1d1612, 0xe7e4dc, 0x3a2a1c, 0x2d3a52, 0x9a2f2f, 0x66763a, 0xc9a24b, 0x4a4a50] as const;
export const CAP_COLORS = DOLL_ACCENT_COLORS;

/**
 * 'bone' and 'gorro' are hair styles as well, but are missing here because they come from the hat
 * choice or a special piece.
 */
export const HAIR_STYLES: readonly Style<HairStyle>[] = [
  { id: 'curto', label: 'Curto' },
  { id: 'topete', label: 'Topete' },
  { id: 'careca', label: 'Careca' },
  { id: 'afro', label: 'Afro' },
  { id: 'rabo', label: 'Rabo' },
  { id: 'longo', label: 'Longo' },
  { id: 'coque', label: 'Coque' },
];
export const TOP_STYLES: readonly Style<Clothing>[] = [
  { id: 'camiseta', label: 'Camiseta' },
  { id: 'regata', label: 'Regata' },
  { id: 'moletom', label: 'Moletom' },
  { id: 'jaqueta', label: 'Jaqueta' },
  { id: 'social', label: 'Social' },
  { id: 'terno', label: 'Terno' },
  { id: 'camisa-time', label: 'Listrada' },
];
/**
 * 'none' must stay first: randomAvatar writes 0 for a doll without a beard.
 */
export const FACIAL_STYLES: readonly Style<FacialHair>[] = [
  { id: 'none', label: 'Nenhuma' },
  { id: 'bigode', label: 'Bigode' },
  { id: 'barba', label: 'Barba' },
];
/**
 * The place itself is passed on as eyeShape, with no id between: 'Puxado' is 2. Brows and mouths
 * work the same way.
 */
export const EYE_LABELS = ['Redondo', 'Caído', 'Puxado', 'Afastado'] as const;
export const BROW_LABELS = ['Reta', 'Grossa', 'Fina', 'Brava'] as const;
export const MOUTH_LABELS = ['Normal', 'Fina', 'Cheia', 'Larga'] as const;
/**
 * avatarToDollLook compares with 1 and 2 directly, so reordering these would swap the headwear.
 */
export const HAT_LABELS = ['Nenhum', 'Boné', 'Gorro'] as const;
export const WITH_LABELS = ['Sem', 'Com'] as const;
/** The first is none. */
export const AVATAR_TATTOOS = ['Nenhuma', 'Tribal', 'Faixas', 'Estrela', 'Rosa', 'Raio'] as const;
