/** A player's choices as the look that the figure builder draws. Special pieces lie over the ordinary ones. */
import { type Clothing, DOLL_EYE_COLORS, type DollLook } from '@/cars/figures/dollLook';
import * as options from './avatarOptions';
import { type AvatarSlot, type PieceOf, wornPiece } from './avatarPieces';
import type { AvatarRecord } from './avatarRecord';

/**
 * One piece's share of the look. It is writable so that it can be built up, and partial so that
 * fields it leaves out keep the ordinary choice.
 */
type Change = { -readonly [Field in keyof DollLook]?: DollLook[Field] };
type Dresses = { readonly [Slot in AvatarSlot]: (piece: PieceOf<Slot>) => Change };

/** Even: no tie with a shirt. */
const JERSEY = 2;

/**
 * Expects places that are in range, as sanitizeAvatar leaves them: a hair, top or beard place past
 * its list would throw at `.id`, and a colour place would give undefined.
 */
export function avatarToDollLook(avatar: AvatarRecord): DollLook {
  const { hat } = avatar;
  // A cap or beanie takes the place of the hair style. With hat 2 and ha 3 the hair is 'gorro',
  // and 'afro' is not drawn.
  const base: DollLook = {
    body: avatar.b,
    skin: options.SKIN_COLORS[avatar.sk],
    hair: hat === 1 ? 'bone' : hat === 2 ? 'gorro' : options.HAIR_STYLES[avatar.ha].id,
    hairColor: options.AVATAR_HAIR_COLORS[avatar.hc],
    clothing: options.TOP_STYLES[avatar.to].id,
    clothColor: options.AVATAR_TOP_COLORS[avatar.tc],
    accentColor: options.CAP_COLORS[avatar.hk],
    glasses: avatar.gl === 1,
    earring: avatar.er === 1,
    chain: avatar.ch === 1,
    facial: options.FACIAL_STYLES[avatar.fa].id,
    eyeColor: DOLL_EYE_COLORS[0],
    jersey: JERSEY,
    pants: options.PANTS_COLORS[avatar.pa],
    shoes: options.SHOE_COLORS[avatar.sh],
    facialColor: options.AVATAR_HAIR_COLORS[avatar.fc],
    eyeShape: avatar.ey,
    browShape: avatar.br,
    mouthShape: avatar.mo,
    ...(avatar.tt && { tattoo: avatar.tt }),
  };
  const worn = <Slot extends AvatarSlot>(slot: Slot): Change => {
    const piece = wornPiece(avatar, slot);
    return piece ? DRESSES[slot](piece) : {};
  };
  // The base must come first, since later spreads win. The slots write different fields, so their
  // order among themselves doesn't matter.
  return { ...base, ...worn('xt'), ...worn('xl'), ...worn('xh'), ...worn('xs'), ...worn('mk') };
}

/** The special tops that are cut like an ordinary one, with more to it. */
const CUT_LIKE: Readonly<Record<NonNullable<DollLook['top']>, Clothing>> = {
  capuz: 'moletom',
  raio: 'moletom',
  puffer: 'jaqueta',
  larga: 'camiseta',
};

const DRESSES: Dresses = {
  xt({ style, color, trim }) {
    const change: Change = { clothColor: color, trim };
    // A special cut needs both fields: 'raio' gives clothing 'moletom' with top 'raio'. Other
    // styles are ordinary clothing and set no top.
    if (style === 'capuz' || style === 'raio' || style === 'puffer' || style === 'larga') {
      return { ...change, clothing: CUT_LIKE[style], top: style };
    }
    // A suit's trim is its accent too, replacing the colour from hk.
    return { ...change, clothing: style, ...(style === 'terno' && trim !== undefined && { accentColor: trim }) };
  },
  xl: ({ style, color, trim }) => ({ legs: style, pants: color, legTrim: trim }),
  xh: ({ style, color }) => ({ hair: style, hatColor: color }),
  xs: ({ style, color }) => ({ shoes: color, ...(style === 'crocs' && { feet: 'crocs' }) }),
  // Without a trim of its own, a mask is trimmed in its main colour.
  mk: ({ style, color, trim = color, fire }) => ({
    mask: { kind: style, color, trim, ...(fire !== undefined && { fire }) },
  }),
};
