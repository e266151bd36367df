/** The player's car as the showroom asks for it. */
import type { Game } from '@/core/Game';
import type { ShowcaseSource } from './showcaseState';

export function gameCarSource(game: Game): ShowcaseSource {
  const { player, garage } = game;
  const { preview } = garage;
  return {
    // The very first one may be shown here before the game's own scene has compiled its shaders.
    car: () => (player.slot.want ? null : player.model),
    carKey() {
      const { shopItem, shopPart, shopRim, shopCar } = preview;
      // A tow strap is hung on the finished car, and a camera on its pole put there, perhaps once it was downloaded.
      const hung = player.model?.group.children ?? [];
      const latest = hung.at(-1)?.id;
      return [shopItem, shopPart, shopRim, shopCar, player.slot.shown?.key, hung.length, latest].join('|');
    },
    preview: () => (preview.shopItem ? preview.shopPvKind : null),
    neon() {
      const { model, slot } = player;
      return model?.neonColor ? { id: slot.shown?.look.neon ?? '', hex: model.neonColor.getHex() } : null;
    },
  };
}
