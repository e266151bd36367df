/** Shows an item of the shop on the player's car in the showroom, with its flame or its sound if it has one. */
import { keysOf } from '@/base/fields';
import { findById } from '@/cars/cosmetics/colorTable';
import { KIT_SLOT } from '@/cars/look/soundKits';
import type { Game } from '@/core/Game';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { setNitroStyle, showNitro } from '@/player/carExhaust';
import { setLook } from '@/player/model/carModelSlot';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { registerTexts, tr } from '@/shell/text/texts';
import { applyNitroStyle } from '../look/engineKits';
import { lookOnModel } from '../look/modelSwitch';
import { withPatch } from '../look/shownLook';
import { setStudio } from '../showroom/showroom';
import { startEcuDemo, stopEcuDemo } from '../sound/ecuDemo';
import { endShopPreview } from './dropPreviews';
import { soundKitOnSale, type Variant, variantsOf } from './itemLooks';
import type { ShopPreview } from './ShopPreview';
import { showVipPlate } from './vipPlate';

registerTexts({ 'loja.variant': '{name} · {n} de {total}' });

const FLAME_DEMO = { firstMs: 450, everyMs: 2600, burnS: 1.1, afterFireMs: 1150 } as const;

/** The kinds whose variant is remembered; any other counts in `shopPart`. */
const COUNTERS = new Map<string, 'shopPlate' | 'shopRim' | 'shopTrail'>([
  ['plate', 'shopPlate'],
  ['rims', 'shopRim'],
  ['trails', 'shopTrail'],
]);
const KINDS_WITHOUT_SHOWCASE = ['trails', 'trail', 'plate', 'laser', 'vip', 'nitro'];

const kindOf = (item: string) => item.split(':')[0];
const counterOf = (item: string) => COUNTERS.get(kindOf(item)) ?? 'shopPart';
const variantsFor = ({ look, account }: Game, item: string) => variantsOf(item, look, account.user?.name ?? '');

/** A pack opens on the car that was last shown, if it holds that car. */
function shownIndex(preview: ShopPreview, item: string, variants: readonly Variant[]): number {
  if (kindOf(item) !== 'cars') return preview[counterOf(item)] % variants.length;
  return Math.max(
    0,
    variants.findIndex(({ patch }) => patch.model === preview.shopCar),
  );
}

/** What the preview of an item has on the car, or would have: the variant that was last looked at. */
export function shownVariant(game: Game, item: string): Variant {
  const variants = variantsFor(game, item);
  return variants[shownIndex(game.garage.preview, item, variants)];
}

function showcaseKind(item: string, pose: string | null): string | null {
  const kind = kindOf(item);
  if (soundKitOnSale(item) || KINDS_WITHOUT_SHOWCASE.includes(kind)) return null;
  if (kind === 'neon' || kind === 'pack') return 'neon';
  return pose ?? (kind === 'paint' ? 'paint' : 'car');
}

/** Answers how to stop it. */
function startFlameDemo({ player }: Game): () => void {
  let afterFire: ReturnType<typeof setTimeout> | undefined;
  const burn = (): void => {
    showNitro(player, FLAME_DEMO.burnS);
    afterFire = setTimeout(() => player.exhaust?.afterFire(1), FLAME_DEMO.afterFireMs);
  };
  const first = setTimeout(burn, FLAME_DEMO.firstMs);
  const again = setInterval(burn, FLAME_DEMO.everyMs);
  setNitroStyle(player, true, player.nitroStyle.colour);
  return () => {
    clearTimeout(first);
    clearTimeout(afterFire);
    clearInterval(again);
  };
}

function startDemos(game: Game, item: string): () => void {
  const { player } = game;
  const kit = soundKitOnSale(item);
  const nitro = kindOf(item) === 'nitro' && findById(NITRO_COLORS, item.split(':')[1]);
  const stopFlames = kit?.slot === KIT_SLOT.flame ? startFlameDemo(game) : null;
  const hidePlate = kindOf(item) === 'vip' ? showVipPlate(game) : null;
  if (kit?.slot === KIT_SLOT.ecu) startEcuDemo(game, kit.code);
  if (nitro) {
    setNitroStyle(player, true, nitro.id);
    // For as long as the colour is looked at.
    showNitro(player, Number.POSITIVE_INFINITY);
  }
  return () => {
    stopFlames?.();
    hidePlate?.();
    stopEcuDemo(game);
    showNitro(player, 0);
    applyNitroStyle(game);
  };
}

/** Null ends the preview. */
export function previewItem(game: Game, item: string | null): void {
  if (item) showItem(game, item);
  else endShopPreview(game);
}

function showItem(game: Game, item: string): void {
  const { preview } = game.garage;
  if (item !== preview.shopItem) preview.shopPart = 0;
  preview.stopDemos?.();
  preview.shopItem = item;

  const variants = variantsFor(game, item);
  const index = shownIndex(preview, item, variants);
  const { patch, name, pose } = variants[index];
  // Another car comes as it would drive off, without the parts of the one that the player has.
  const { model = game.look.model } = patch;
  const own = model === game.look.model ? game.look : lookOnModel(game, model);
  const look = withPatch(own, patch, keysOf(patch));
  if (kindOf(item) === 'cars') preview.shopCar = look.model;
  preview.pvName = variants.length > 1 ? tr('loja.variant', { name, n: index + 1, total: variants.length }) : name;
  preview.shopPvKind = showcaseKind(item, pose);

  setLook(game.player, look);
  if (!game.rig.showroom.on) {
    // With the next step it would end by itself, and put out the flame that a demo has lit.
    game.commands.endLobbyScene();
    setStudio(game, true);
  }
  preview.stopDemos = startDemos(game, item);
  setGarageFocus(game.rig, pose);
}

/** To the next or the previous variant, round and round. */
export function stepPreview(game: Game, direction: 1 | -1): void {
  const { preview } = game.garage;
  const item = preview.shopItem;
  const variants = item ? variantsFor(game, item) : [];
  if (!item || variants.length < 2) return;
  const index = (shownIndex(preview, item, variants) + direction + variants.length) % variants.length;
  if (kindOf(item) === 'cars') preview.shopCar = variants[index].patch.model ?? null;
  else preview[counterOf(item)] = index;
  showItem(game, item);
}
