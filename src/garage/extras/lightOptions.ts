/** What a car shines with: the neon under it, the lasers in its headlamps, and the trail behind it. */
import { html } from '@/base/dom/html';
import type { ColorEntry } from '@/cars/cosmetics/colorTable';
import { eventLooks } from '@/cars/cosmetics/eventLooks';
import { COLOURED_LASERS, LASER_RGB, LASERS, laserName, NEON_SPECIAL, NEONS } from '@/cars/cosmetics/lights';
import { THEME_LASERS, THEME_NEONS } from '@/cars/cosmetics/themeLines';
import { EXCL_TRAILS, PREMIUM_TRAILS, TRAILS, type Trail, trailName } from '@/cars/cosmetics/trails';
import { laserOwned, trailOwned } from '@/cars/owned/ownedItems';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { trailStreak } from '../icons/trailStreak';
import { type Chip, changingOption, chipGrid, choiceOption } from '../panel/choices/optionBlocks';
import {
  colourName,
  dot,
  eventSwatches,
  paletteSwatches,
  specialSwatches,
  swatchFill,
  themeSwatches,
} from '../panel/choices/swatches';
import type { GarageView, PanelOption } from '../panel/panelPart';

/**
 * The swatches are handed over as a function of the view, not as finished markup, because the
 * event and theme groups depend on what is owned. The laser and trail chips further down need no
 * view and are made once, with the option itself.
 */
export function neonOption(): PanelOption {
  const swatches = ({ owned }: GarageView) => {
    const groups = [
      specialSwatches(NEON_SPECIAL),
      eventSwatches(eventLooks('neon', owned), owned),
      themeSwatches(THEME_NEONS, owned),
    ];
    return html`<div data-look="neon">${paletteSwatches(NEONS, { withPicker: false })}${groups}</div>`;
  };
  return changingOption(tr('xg.i.neon'), swatches, ({ look }) => colourName(NEONS, look.neon));
}

/**
 * One owned laser is enough. The three sources are the same ones that `laserOption` offers besides
 * "off", so a new group of lasers has to be added in both places.
 */
export function ownsLaser({ vip, owned }: GarageView): boolean {
  return [...COLOURED_LASERS, LASER_RGB, ...THEME_LASERS].some(({ id }) => laserOwned(id, vip, owned));
}

export function laserOption(): PanelOption {
  // A laser with no item of its own goes by the shared `laser:farol` and leaves `listed` unset.
  // One that names an item keeps it and is listed as `released`.
  const chip = (laser: ColorEntry, title: string): Chip => ({
    value: laser.id,
    name: dataText(laser.name),
    title,
    icon: dot(swatchFill(laser)),
    item: laser.item ?? 'laser:farol',
    listed: laser.item ? 'released' : undefined,
  });
  const chips = [
    { value: 'off', name: tr('garh.off'), icon: dot('transparent') },
    ...COLOURED_LASERS.map((laser) => chip(laser, tr('garh.laserTip', { color: dataText(laser.name).toLowerCase() }))),
    chip(LASER_RGB, tr('garh.laserRgbTip')),
    ...THEME_LASERS.map((laser) => chip(laser, tr('garh.laserTemaTip', { name: dataText(laser.name) }))),
  ];
  // An id that has no laser name falls back to the name of the first entry in `LASERS`, so the
  // option still has a value to show.
  const value = ({ look }: GarageView) => dataText(laserName(look.laser) ?? LASERS[0].name);
  return choiceOption(tr('xg.i.laser'), chipGrid('laser', chips), value);
}

/**
 * Like `ownsLaser`, this is true from the first owned trail on, over the same three lists that
 * `trailOption` turns into chips.
 */
export function ownsTrail({ vip, owned }: GarageView): boolean {
  return [...TRAILS, ...EXCL_TRAILS, ...PREMIUM_TRAILS].some(({ id }) => trailOwned(id, vip, owned));
}

export function trailOption(): PanelOption {
  const chip = ({ id, name, description, item }: Trail): Chip => ({
    value: id,
    name: dataText(name),
    title: dataText(description),
    icon: trailStreak(id),
    item,
  });
  // The order inside each spread matters: `item: 'trails:all'` comes after `chip(trail)` and so
  // replaces the trail's own item, which makes the plain trails one purchase. Exclusive and
  // premium trails keep their own items and differ in `listed`.
  const chips: Chip[] = [
    { value: 'off', name: tr('garh.none'), icon: dot('transparent') },
    ...TRAILS.map((trail) => ({ ...chip(trail), item: 'trails:all' })),
    ...EXCL_TRAILS.map((trail): Chip => ({ ...chip(trail), listed: 'owned', className: 'part-premium' })),
    ...PREMIUM_TRAILS.map((trail): Chip => ({ ...chip(trail), listed: 'released' })),
  ];
  // "off" is answered before the lookup, so that it reads the same as the first chip.
  const value = ({ look }: GarageView) =>
    look.trail === 'off' ? tr('garh.none') : dataText(trailName(look.trail) ?? '');
  return choiceOption(tr('xg.i.trail'), chipGrid('trail', chips), value);
}
