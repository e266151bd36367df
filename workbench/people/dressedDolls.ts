// Dolls as players dress them in the editor, so many of a kind that every choice is seen once.
import type { DollLook } from '@/cars/figures/dollLook';
import { avatarToDollLook } from '@/social/avatar/avatarLook';
import { AVATAR_DEFAULTS, type AvatarRecord } from '@/social/avatar/avatarRecord';

const DOLLS: Readonly<Record<string, readonly Partial<AvatarRecord>[]>> = {
  hair: [0, 1, 2, 3, 4, 5, 6].map((ha) => ({
    ha,
    hc: ha + 3,
    b: ha > 3 ? 'f' : 'm',
    ey: ha % 4,
    br: ha % 4,
    mo: ha % 4,
  })),
  tops: [0, 1, 2, 3, 4, 5, 6].map((to) => ({
    to,
    tc: to + 7,
    sk: to,
    pa: to,
    sh: to,
    ch: to % 2,
    er: 1,
    b: to % 2 ? 'f' : 'm',
  })),
  special: [1, 2, 3, 4, 5, 7, 8].map((xt) => ({ xt, xl: xt % 3, xs: xt % 3, tt: 2, hc: 4 })),
  masks: [1, 2, 3, 4, 5, 5, 3].map((mk, nth) => ({
    mk,
    hat: nth > 4 ? nth - 4 : 0,
    gl: nth % 2,
    xt: nth === 3 ? 5 : 0,
  })),
  details: [1, 2, 3, 4, 5, 0, 0].map((tt, nth) => ({
    tt,
    to: nth % 2,
    fa: nth % 3,
    fc: nth + 3,
    hat: nth % 3,
    hk: nth % 6,
    gl: nth % 2,
  })),
};

/** Nothing for a kind that there is not. */
export function dressedDolls(kind: string): DollLook[] | undefined {
  return DOLLS[kind]?.map((choices) => avatarToDollLook({ ...AVATAR_DEFAULTS, ...choices }));
}
