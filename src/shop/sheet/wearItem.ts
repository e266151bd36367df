/** "Usar agora": puts a bought item on the player's car, the way the preview was showing it, and opens the garage. */
import { chooseUiColour } from '@/account/uiColours/uiColourChoice';
import { UI_COLOURS } from '@/account/uiColours/uiColourTable';
import { keysOf } from '@/base/fields';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { findById } from '@/cars/cosmetics/colorTable';
import { RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import { themeLaser } from '@/cars/cosmetics/themeLines';
import { parseTow, TOW_COLORS, towCode } from '@/cars/look/accessoryCodes';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { setSoundKitSlot } from '@/cars/look/soundKits';
import { hasStripes } from '@/cars/look/stripes';
import { isRainbowCar } from '@/cars/owned/rainbowSale';
import type { Game } from '@/core/Game';
import { openGarage } from '@/garage/garageEntry';
import { patchLook } from '@/garage/look/editLook';
import { selectModel } from '@/garage/look/modelSwitch';
import { endShopPreview } from '@/garage/preview/dropPreviews';
import { soundKitOnSale } from '@/garage/preview/itemLooks';
import { shownVariant } from '@/garage/preview/itemPreview';
import { showNitro } from '@/player/carExhaust';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { leaveShop } from '../shopEntrance';

type Patch = Partial<CarLook>;

/** Several things in one, of which the garage offers each. */
const WORN_PIECE_BY_PIECE = ['pack', 'vip'];
const CARS = ['cars', 'car', 'x'];
const NITRO_PUFF_S = 0.3;

/** The strap stays where the player has it. */
function towPatch({ look }: Game, item: string): Patch {
  const colour = TOW_COLORS.find((candidate) => candidate.item === item);
  return colour ? { ts: towCode({ where: 'f', side: 'r', ...parseTow(look.ts), color: colour.code }) } : {};
}

/** The pack of plain lasers switches one on, and changes none that is lit. */
function laserPatch({ look }: Game, item: string): Patch {
  const [, id] = item.split(':');
  if (id === 'rgb' || themeLaser(id)) return { laser: id };
  return look.laser === LOOK_DEFAULTS.laser ? { laser: 'red' } : {};
}

/** What changes on the car that the player has. */
function patchFor(game: Game, item: string): Patch {
  const [kind] = item.split(':');
  const kit = soundKitOnSale(item);
  if (kit) return { sx: setSoundKitSlot(game.look.sx, kit.slot, kit.code) || undefined };
  if (kind === 'tow') return towPatch(game, item);
  if (kind === 'laser') return laserPatch(game, item);
  const keepsItsOwn = kind === 'fx' && hasStripes(game.look);
  if (WORN_PIECE_BY_PIECE.includes(kind) || keepsItsOwn) return {};
  const { patch } = shownVariant(game, item);
  // A ladder is shown on the one car that takes it, which may not be the player's.
  return patch.model ? {} : patch;
}

/** A car of the season comes in the season's paint, whatever the device remembers of it. */
function takeCar(game: Game, model: string): void {
  selectModel(game, model);
  if (isRainbowCar(model)) patchLook(game, { paint: RAINBOW_PAINT.id }, ['paint']);
}

/** The flame is a setting, since it goes with every car. */
function wearNitro({ commands, player }: Game, id: string): void {
  const colour = findById(NITRO_COLORS, id);
  if (!colour) return;
  commands.applySetting('nitroColor', colour.id);
  showNitro(player, NITRO_PUFF_S);
}

/** The inside of a car has a tab of its own, which shows the piece in its place. */
async function furnish(game: Game, item: string): Promise<void> {
  leaveShop(game);
  void openGarage(game, 'interior');
  const { model } = game.look;
  if (!isCarriola(model)) (await game.ckGate?.load())?.furnish(model, item);
}

/** A colour of the interface is put on where it is seen. Of all of them the player picks one. */
function wearUiColour(game: Game, id: string): void {
  leaveShop(game);
  if (UI_COLOURS.some((colour) => colour.id === id)) void chooseUiColour(game, id);
  else void game.screens.settings.ui.openAt('jogo', '#uic-picker');
}

/** From a sheet that was closed without ending its preview. */
export function wearItem(game: Game, item: string): void {
  if (game.state !== 'menu') game.commands.toMenu();
  const [kind, id = ''] = item.split(':');
  const model = CARS.includes(kind) && shownVariant(game, item).patch.model;
  const patch = model ? {} : patchFor(game, item);
  if (model) takeCar(game, model);
  else if (keysOf(patch).length > 0) patchLook(game, patch, keysOf(patch));
  endShopPreview(game);
  if (kind === 'nitro') wearNitro(game, id);
  // What cannot be downloaded now waits in its place for the player.
  if (kind === 'int') void furnish(game, item).catch(() => {});
  else if (kind === 'ui') wearUiColour(game, id);
  else leaveShop(game, 'garage');
}
