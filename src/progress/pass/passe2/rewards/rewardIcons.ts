/** The line icons of the second pass: one for each kind of reward, and a few for what a cell says besides. */
import type { Markup } from '@/base/dom/html';
import { ITEM_KIND_ICONS } from '@/garage/icons/itemKindIcons';
import { circle, lineIcon } from '@/shell/look/icon';

const VOUCHER = 'M3 7h18v3.2a1.8 1.8 0 0 0 0 3.6V17H3v-3.2a1.8 1.8 0 0 0 0-3.6z';

const { paint, neon, rim, nitro, fogo, trail, tow, laser, car } = ITEM_KIND_ICONS;

/** Path data on a grid of 24. */
const ICONS = {
  paint,
  neon,
  wcol: rim,
  nitro,
  fogo,
  fx: 'M12 3l2.2 6.8L21 12l-6.8 2.2L12 21l-2.2-6.8L3 12l6.8-2.2zM19 3v4M17 5h4',
  trail,
  tow,
  laser,
  gct: `M3 8h4l2-3h6l2 3h4v11H3z${circle(12, 13, 3.4)}`,
  car,
  tag: `M3 12V4h8l10 9.5-7.5 7.5z${circle(7.4, 8.4, 1.1)}`,
  vale: `${VOUCHER}M12 9.3v5.4M9.3 12h5.4`,
  kit: 'M3 9h18v10H3zM8.5 9V5h7v4M3 13.5h7M14 13.5h7M10 12h4v3.4h-4z',
  ticket: `${VOUCHER}M15 7.5v9`,
  lock: 'M6 11h12v9H6zM8.5 11V8a3.5 3.5 0 0 1 7 0v3',
  check: 'M4.5 12.5l5 5L19.5 7',
  swap: 'M4 8.5h14.5L15 5M20 15.5H5.5L9 19',
  star: 'M12 3l2.8 5.8 6.4.9-4.6 4.4 1.1 6.4L12 17.5l-5.7 3 1.1-6.4L2.8 9.7l6.4-.9z',
  bolt: 'M13 2.5L5 13.5h6L10 21.5l9-11.5h-6.5z',
  clock: `${circle(12, 12, 9)}M12 7v5.3l3.4 2`,
} as const;

export type RewardIcon = keyof typeof ICONS;

/** A kind without an icon of its own is a star. */
export function rewardIcon(kind: string): Markup {
  const path = Object.hasOwn(ICONS, kind) ? ICONS[kind as RewardIcon] : ICONS.star;
  return lineIcon(path);
}

export const hasIcon = (kind: string) => Object.hasOwn(ICONS, kind);
