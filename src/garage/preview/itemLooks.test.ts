import { expect, test } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { clampLook } from '@/cars/owned/clampLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { lookFrom, rightsOf } from '@/cars/owned/pageLooks';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { shopPlacements } from '@/shop/catalogue/placements';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { itemsOfLook } from '../../../server/economy/market/lookItems';
import { TestServer } from '../../../server/testing/TestServer';
import { variantsOf } from './itemLooks';

/** A colour of the nitro shows on its flame, and one of the interface on the buttons. */
const isWorn = (entry: ShopEntry) =>
  shopPlacements(entry).some(({ cat }) => cat === 'visual' || cat === 'carros') && !/^(nitro|ui):/.test(entry.id);

test('whatever the shop sells shows on the car, and is worn and traded only by who has bought it', async () => {
  takeLaunchSwitches({ escape2: true });
  const { catalog } = await new TestServer().guest.ok('GET /api/shop');
  for (const { id, kind, includes = [] } of catalog.filter(isWorn)) {
    const owned = kind === 'pack' ? includes : [id];
    const variants = variantsOf(id, LOOK_DEFAULTS, 'Ana').map(({ patch }) => lookFrom(patch));
    expect(variants, id).not.toEqual([lookFrom({})]);
    const isCar = id.startsWith('cars:');
    // One ladder fits a single car, which comes with a pack; and a skin needs the Gapcam that it dresses.
    const others = isCar ? [] : ['cars:all', 'acc:gapcam'].filter((item) => item !== id);
    for (const look of variants) {
      expect(clampLook(look, rightsOf(false, [...owned, ...others])), id).toEqual(look);
      expect(clampLook(look, rightsOf(false, others)), `${id} is worn unpaid`).not.toEqual(look);
      expect(isCar || itemsOfLook(look, lookSwitches()).length > 0, `${id} costs nothing in the market`).toBe(true);
    }
  }
});
