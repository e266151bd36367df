/** The golden name that VIP brings, over the player's car while VIP is looked at in the shop. */
import { Sprite, SpriteMaterial } from 'three';
import { plateOptions } from '@/account/tags/plateOptions';
import { PLATE_PX, plateTexture } from '@/account/tags/tagTextures';
import { drawNamePlate } from '@/cars/effects/namePlate';
import type { Game } from '@/core/Game';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({ 'race.you': 'Você' });

/** In metres; its middle stands `y` over the road. */
const PLATE = { width: 3.8, y: 2.45 } as const;

/** Answers how to take it away. */
export function showVipPlate({ account: { user }, player }: Game): () => void {
  const texture = plateTexture(PLATE_PX.full);
  const { title, badge, supporter, pass } = user ?? {};
  drawNamePlate(texture, user?.name || tr('race.you'), plateOptions({ vip: true, title, badge, supporter, pass }));
  const plate = new Sprite(new SpriteMaterial({ map: texture, depthWrite: false, fog: false }));
  plate.scale.set(PLATE.width, (PLATE.width * PLATE_PX.full) / PLATE_PX.width, 1);
  plate.position.y = PLATE.y;
  // Over the showroom's own lights.
  plate.renderOrder = 10;
  player.root.add(plate);
  return () => {
    plate.removeFromParent();
    plate.material.dispose();
    texture.dispose();
  };
}
