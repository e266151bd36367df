// The medal on which the hall shows the icon of the item that came out. The game paints its face.
import { finish, LAMP, Model } from '../bench/Model';
import { drum, facing, plate, polygon, ring, shapeOf } from '../bench/shapes';

const RADIUS = 0.27;
const STEEL = finish(0xd7dde6, 'chrome');
const BACK = finish(0x0f0c16, 'gloss');

export function badge(): Model {
  const medal = new Model('emblema');
  const rim = shapeOf(polygon(RADIUS + 0.05, 8, Math.PI / 8), [polygon(RADIUS, 8, Math.PI / 8)]);
  medal.add(plate(rim, 0.05, 0.012), STEEL, [0, 0, 0.03]);
  medal.add(plate(shapeOf(polygon(RADIUS + 0.005, 8, Math.PI / 8)), 0.024, 0.002), BACK, [0, 0, 0.008]);
  medal.add(facing(ring(RADIUS - 0.03, 0.007, 40, 6)), LAMP, [0, 0, 0.014]);
  for (const [x, y] of polygon(RADIUS + 0.028, 8, Math.PI / 8)) {
    medal.add(facing(drum(0.013, 0.02, 8, 0.004)), STEEL, [x, y, 0.032]);
  }
  medal.fixedPart('emblema_face').add(plate(shapeOf(polygon(RADIUS - 0.045, 24)), 0.002, 0.0002), LAMP, [0, 0, 0.016]);
  return medal;
}
