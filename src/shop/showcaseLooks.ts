/**
 * The cars that the shop shows off, the RAINBOW ones on sale and those in the window, as it shows them. Their pictures
 * take a while to draw, so they are asked for in a quiet moment of the menu.
 */
import type { AccountClient } from '@/account/AccountClient';
import { rainbow, vitrineView } from '@/account/api/money/shop';
import { sleep } from '@/base/frames';
import { serverNow } from '@/base/serverClock';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { queueThumbsAhead } from '@/cars/thumbs/carThumbs';
import { weakStageDevice } from '@/scenery/stages/stageOptions';
import { meteredNetwork } from '@/shell/idleTasks';
import type { RainbowSale, VitrineState } from './catalogue/shopEntry';

type RainbowView = Pick<RainbowSale, 'open' | 'start' | 'visible' | 'onSale' | 'paint'> & { cars: readonly CarId[] };
type VitrineView = { offers: readonly CarId[]; locked?: readonly CarId[] };
type CarId = Pick<VitrineState['offers'][number], 'id'>;

const PREFETCH = { firstMs: 20_000, againMs: 5000, quietMs: 6000, attempts: 120 } as const;
const INPUTS = ['pointerdown', 'keydown'] as const;

export function signatureLookOf(model: string): CarLook {
  return lookFrom({ ...CAR_SPECS[model].signature, model });
}

/** Null for a car that is not in the game. One that may not wear the paint comes in its own. */
export function showcaseLook(model: string, paint: string): CarLook | null {
  if (!Object.hasOwn(CAR_SPECS, model)) return null;
  const look = lookFrom({ model, paint });
  if (look.model !== model) return null;
  return look.paint === paint ? look : signatureLookOf(model);
}

/** Before the season starts, its first cars are shown ahead. */
export function rainbowShowcaseIds(sale: RainbowView | null): string[] {
  if (!sale?.open) return [];
  const ids = sale.cars.map(({ id }) => id);
  if (serverNow() < sale.start) return ids.slice(0, sale.visible);
  return sale.onSale.filter((id) => ids.includes(id));
}

export function showcaseLooks(sale: RainbowView | null, vitrine: VitrineView | null): CarLook[] {
  const drop = rainbowShowcaseIds(sale).flatMap((id) => showcaseLook(id, sale?.paint ?? '') ?? []);
  const window = [...(vitrine?.offers ?? []), ...(vitrine?.locked ?? [])];
  return [...drop, ...window.flatMap(({ id }) => (Object.hasOwn(CAR_SPECS, id) ? signatureLookOf(id) : []))];
}

/**
 * Up to twelve cars: too much for a device that is weak or pays for its downloads. There the shop has its pictures drawn
 * when it shows them.
 */
const canSpareThem = (): boolean => !weakStageDevice() && !meteredNetwork();

/** Once, when the player has left the menu alone for a while. `isFree` answers whether the menu is all there is. */
export async function prefetchShowcaseCars(account: AccountClient, isFree: () => boolean): Promise<void> {
  let lastInputAt = performance.now();
  const noteInput = (): void => {
    lastInputAt = performance.now();
  };
  const options = { capture: true, passive: true };
  for (const type of INPUTS) addEventListener(type, noteInput, options);
  const isQuiet = () => !document.hidden && isFree() && performance.now() - lastInputAt >= PREFETCH.quietMs;

  await sleep(PREFETCH.firstMs);
  let attempts = 1;
  while (!isQuiet() && attempts <= PREFETCH.attempts) {
    attempts++;
    await sleep(PREFETCH.againMs);
  }
  if (attempts <= PREFETCH.attempts && canSpareThem()) await queueShowcase(account);
  for (const type of INPUTS) removeEventListener(type, noteInput, options);
}

async function queueShowcase(account: AccountClient): Promise<void> {
  const [sale, vitrine] = await Promise.all([
    rainbow(account).catch(() => null),
    vitrineView(account).catch(() => null),
  ]);
  const looks = showcaseLooks(sale, vitrine);
  if (looks.length > 0) queueThumbsAhead(looks);
}
