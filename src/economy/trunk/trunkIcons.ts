/** The line icons of the trunk's lists. What they share with the garage's item icons is drawn there. */
import { html, type Markup } from '@/base/dom/html';
import { ITEM_KIND_ICONS } from '@/garage/icons/itemKindIcons';

/** Path data on a grid of 24. */
const TRUNK_ICONS = {
  car: ITEM_KIND_ICONS.car,
  paint: ITEM_KIND_ICONS.paint,
  wheel: ITEM_KIND_ICONS.rim,
  neon: ITEM_KIND_ICONS.neon,
  trail: ITEM_KIND_ICONS.trail,
  laser: ITEM_KIND_ICONS.laser,
  plate: ITEM_KIND_ICONS.plate,
  tag: 'M3 12V4a1 1 0 0 1 1-1h8l9 9-9 9zM8 7a1 1 0 1 0 0 2 1 1 0 1 0 0-2z',
  part: ITEM_KIND_ICONS.wing,
  perf: 'M4 18a9 9 0 1 1 16 0M12 14l4-5M7 18h10M12 5v2M5.5 9l1.6 1M18.5 9l-1 .6',
  event:
    'M7 3h10v6a5 5 0 0 1-10 0zM7 5H3.5v1.5A3.5 3.5 0 0 0 7 10M17 5h3.5v1.5A3.5 3.5 0 0 1 17 10M12 14v4M8 21h8M9.5 18h5',
  box: 'M4 8h16v12H4zM4 8l2.5-4h11L20 8M4 13h16M10 13v3h4v-3',
} as const;

export type TrunkIcon = keyof typeof TRUNK_ICONS;

export function trunkIcon(name: TrunkIcon): Markup {
  return html`<svg class="tk-ico" viewBox="0 0 24 24" aria-hidden="true"><path d="${TRUNK_ICONS[name]}"/></svg>`;
}
