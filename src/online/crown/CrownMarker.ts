/** The crown that floats over the first car of a free-roam room, above the name if that shows. */
import { type Camera, Sprite, SpriteMaterial, type Vector3 } from 'three';
import { plateTexture } from '@/account/tags/tagTextures';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { PLATE_GOLD } from '@/cars/effects/plateShapes';
import { fillPolygon } from '@/render/textures/brush';
import type { NameTag } from '../tags/NameTag';

const CANVAS = { width: 200, height: 110 } as const;
// biome-ignore format: from the lower left corner clockwise
const OUTLINE = [[66, 82], [60, 40], [80, 56], [100, 28], [120, 56], [140, 40], [134, 82]] as const;
/** Metres. */
const HEIGHT = 0.8;
const ASPECT = CANVAS.width / CANVAS.height;

/**
 * The lower edge hangs `at` metres over the place. A `size` of 0.75 makes the crown 0.8 × 0.75 =
 * 0.6 m tall, so its middle rests at 2.05 + 0.3 = 2.35 m.
 */
const OVER_MINE = { at: 2.05, size: 0.75, opacity: 0.9 } as const;
const OVER_NAME = { gap: 0.04, size: 0.9 } as const;
/** Where no name shows, the crown grows with the distance as the names do. */
const OVER_CAR = { at: 2.1, perSize: 0.45, from: 22, power: 0.55, most: 3 } as const;
const OVER_MARK_GAP = 0.05;
const PULSE = { by: 0.04, rate: 2.4, clockEnds: 1000 } as const;
/** After the names. */
const DRAW_ORDER = 11;

const crownTexture = once(() => {
  const texture = plateTexture(CANVAS.height, CANVAS.width);
  const context = texture.image.getContext('2d');
  if (context) fillPolygon(context, PLATE_GOLD, OUTLINE);
  return texture;
});

export class CrownMarker {
  readonly sprite = new Sprite(
    new SpriteMaterial({ map: crownTexture(), transparent: true, depthWrite: false, fog: false }),
  );
  /**
   * One clock for both kinds of car, so the pulse runs on when the crown changes hands.
   */
  private t = 0;
  /**
   * Scratch that `textBox` fills in each step. Its starting values are never used, as it is read
   * only after a truthy answer.
   */
  private readonly nameBox = { top: 0, k: 1 };

  constructor() {
    this.sprite.renderOrder = DRAW_ORDER;
    this.sprite.visible = false;
  }

  hide(): void {
    this.sprite.visible = false;
  }

  /** Over the player's own car. With `calm` it does not pulse. */
  onMine(place: Vector3, dt: number, calm: boolean): void {
    // The pulsed size also goes into the height, so the lower edge stays at 2.05 m and only the
    // top moves.
    const size = OVER_MINE.size * this.pulse(dt, calm);
    this.put(place, OVER_MINE.at + (HEIGHT * size) / 2, size, OVER_MINE.opacity);
  }

  onRemote(place: Vector3, plate: NameTag, camera: Camera, dt: number, calm: boolean): void {
    const { nameBox } = this;
    let size: number;
    let bottom: number;
    if (plate.textBox(nameBox)) {
      size = OVER_NAME.size * nameBox.k;
      bottom = nameBox.top + OVER_NAME.gap * size;
    } else {
      // Up to 22 m the size is 1. At 88 m it is 4 ** 0.55, about 2.14, which lifts the lower edge
      // to about 2.61 m. From about 162 m on it stays at 3.
      const distance = Math.max(camera.position.distanceTo(place), 1);
      size = clamp((distance / OVER_CAR.from) ** OVER_CAR.power, 1, OVER_CAR.most);
      const overMark = plate.markTop && plate.markTop + OVER_MARK_GAP;
      bottom = Math.max(OVER_CAR.at + (size - 1) * OVER_CAR.perSize, overMark);
    }
    // The height comes from the steady size, so here the crown swells about its middle and not
    // from its lower edge.
    this.put(place, bottom + (HEIGHT * size) / 2, size * this.pulse(dt, calm), 1);
  }

  private put(place: Vector3, height: number, size: number, opacity: number): void {
    const { sprite } = this;
    sprite.scale.set(HEIGHT * ASPECT * size, HEIGHT * size, 1);
    sprite.position.set(place.x, place.y + height, place.z);
    sprite.material.opacity = opacity;
    sprite.visible = true;
  }

  /**
   * Moves the clock on, so call it once a step: a second call would double the rate. The factor
   * swings between 0.96 and 1.04, and under `calm` the clock stands still.
   */
  private pulse(dt: number, calm: boolean): number {
    if (calm) return 1;
    this.t = (this.t + dt) % PULSE.clockEnds;
    return 1 + PULSE.by * Math.sin(PULSE.rate * this.t);
  }
}
