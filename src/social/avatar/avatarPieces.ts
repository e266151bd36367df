/** The special pieces of a doll. Some are anybody's; others are won, and come to the account as items. */
import type { Clothing, DollLook, DollMask } from '@/cars/figures/dollLook';
import type { AvatarRecord } from './avatarRecord';

export const AVATAR_SLOTS = ['xt', 'xl', 'xh', 'xs', 'mk'] as const;
export type AvatarSlot = (typeof AVATAR_SLOTS)[number];

/** How the pieces of a slot can be made. */
interface PieceStyles {
  xt: Clothing | NonNullable<DollLook['top']>;
  xl: NonNullable<DollLook['legs']>;
  xh: 'bone' | 'gorro';
  xs: 'tenis' | 'crocs';
  mk: DollMask['kind'];
}

export interface AvatarPiece<Style = PieceStyles[AvatarSlot]> {
  readonly id: string;
  readonly name: string;
  readonly style: Style;
  readonly color: number;
  readonly trim?: number;
  /** What glows on it. */
  readonly fire?: number;
  /** The item that opens it. */
  readonly own?: string;
  /** The piece is the prize for this place of a season's ranking. */
  readonly top?: number;
  /** The piece is the prize for ending a ranked season in the highest tier. */
  readonly challenger?: boolean;
}

type Cut<Style> = Omit<AvatarPiece<Style>, 'id' | 'own'>;

const free = <const Style>(id: string, cut: Cut<Style>): AvatarPiece<Style> => Object.freeze({ id, ...cut });
const won = <const Style>(id: string, cut: Cut<Style>): AvatarPiece<Style> =>
  Object.freeze({ id, own: `av:${id}`, ...cut });

type PieceLists = { readonly [Slot in AvatarSlot]: readonly (AvatarPiece<PieceStyles[Slot]> | null)[] };
export type PieceOf<Slot extends AvatarSlot> = NonNullable<PieceLists[Slot][number]>;

/** By slot. A doll holds a piece's place in its list; the first place is none. */
export const AVATAR_LIMITED: PieceLists = Object.freeze({
  xt: [
    null,
    won('lv_jaqueta_noite', { name: 'Jaqueta Meia-Noite', style: 'jaqueta', color: 0x1b2340, trim: 0x5b6cff }),
    won('lv_moletom_raio', { name: 'Moletom Relâmpago', style: 'raio', color: 0xffd23a, trim: 0x15161a }),
    won('lv_terno_corvena', { name: 'Terno Corvena', style: 'terno', color: 0x101014, trim: 0x8b3dff }),
    won('lv_jaqueta_cromo', { name: 'Jaqueta Cromada', style: 'jaqueta', color: 0xc9d2dc, trim: 0x3a4452 }),
    free('rua_capuz', { name: 'Moletom preto (capuz na cabeça)', style: 'capuz', color: 0x141518, trim: 0x2a2b30 }),
    free('rua_moletom', { name: 'Moletom preto', style: 'moletom', color: 0x141518, trim: 0x2a2b30 }),
    free('rua_puffer', { name: 'Jaqueta puffer', style: 'puffer', color: 0x1a1b20, trim: 0x2c2e36 }),
    free('rua_larga_branca', { name: 'Camiseta larga branca', style: 'larga', color: 0xeeece6, trim: 0xd4d2cc }),
    free('rua_larga_preta', { name: 'Camiseta larga preta', style: 'larga', color: 0x18191c, trim: 0x2a2b30 }),
  ],
  xl: [
    null,
    free('rua_cargo', { name: 'Bermuda cargo', style: 'cargo', color: 0x4a4a3c, trim: 0x3a3a2e }),
    free('rua_cargo_preta', { name: 'Bermuda cargo preta', style: 'cargo', color: 0x1f2024, trim: 0x2c2d33 }),
  ],
  xh: [
    null,
    won('lv_bone_neon', { name: 'Boné Neon', style: 'bone', color: 0x8b3dff }),
    free('rua_gorro', { name: 'Gorro preto', style: 'gorro', color: 0x121214 }),
  ],
  xs: [
    null,
    won('lv_tenis_ouro', { name: 'Tênis Dourado', style: 'tenis', color: 0xd9a63a }),
    free('crocs_preto', { name: 'Crocs preto', style: 'crocs', color: 0x151518 }),
  ],
  mk: [
    null,
    free('balaclava', { name: 'Balaclava preta', style: 'balaclava', color: 0x111214, trim: 0x111214 }),
    won('mask_top1', { name: 'Balaclava Campeão (ouro)', style: 'top', color: 0x0d0d10, trim: 0xf3c552, top: 1 }),
    won('mask_top2', { name: 'Balaclava Vice (prata)', style: 'top', color: 0x0d0d10, trim: 0xd9e2ec, top: 2 }),
    won('mask_top3', {
      name: 'Balaclava Pódio (bronze e brasa)',
      style: 'top',
      color: 0x0d0d10,
      trim: 0xd0803a,
      fire: 0xff4a1a,
      top: 3,
    }),
    won('mask_challenger', {
      name: 'Máscara Challenger',
      style: 'challenger',
      color: 0x14121c,
      trim: 0xf3c552,
      fire: 0xffe9a8,
      challenger: true,
    }),
  ],
});

/** The piece that a doll wears in a slot. */
export function wornPiece<Slot extends AvatarSlot>(avatar: AvatarRecord, slot: Slot): PieceOf<Slot> | null {
  return AVATAR_LIMITED[slot][avatar[slot] ?? 0] ?? null;
}

/** By its id, or the name of its item. */
export function avatarPiece(id: string): AvatarPiece | undefined {
  const isIt = (piece: AvatarPiece | null) => piece?.id === id;
  return AVATAR_SLOTS.flatMap((slot) => AVATAR_LIMITED[slot].filter(isIt))[0] ?? undefined;
}

export function isLocked(piece: AvatarPiece | null, owned: readonly string[]): boolean {
  return piece?.own !== undefined && !owned.includes(piece.own);
}

/** The names of what the doll wears, and the player doesn't own. */
export function lockedAvatarItems(avatar: AvatarRecord, owned: readonly string[]): string[] {
  const pieces = AVATAR_SLOTS.map((slot) => wornPiece(avatar, slot));
  return pieces.flatMap((piece) => (piece && isLocked(piece, owned) ? [piece.name] : []));
}

/** The doll without those. */
export function stripLockedAvatar(avatar: AvatarRecord, owned: readonly string[]): AvatarRecord {
  const stripped = { ...avatar };
  for (const slot of AVATAR_SLOTS) if (isLocked(wornPiece(avatar, slot), owned)) delete stripped[slot];
  return stripped;
}
