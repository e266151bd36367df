/** The smoke that rises from the bonnet of a car with the engine kit, and the cold mist around it. */
import { AdditiveBlending, Group, Sprite, SpriteMaterial } from 'three';
import { once } from '@/base/loading/once';
import { radialTexture } from '../../textures/GradTex';

const MIST = { width: 6.5, height: 2.4, y: 0.5, calm: 0.2, thinnest: 0.15, swell: 0.1, breathRate: 0.9 } as const;
const PUFFS = {
  count: 4,
  lowCount: 2,
  life: 1.6,
  x: 0.25,
  sway: 0.12,
  swayRate: 2,
  y: 1.05,
  rise: 1.3,
  /** Of the car's length, toward its nose. */
  forward: 0.3,
  drift: 0.9,
  size: 0.45,
  growth: 1.1,
} as const;

/** Shared by every car for the life of the page, so all the mists breathe together. */
export const kitSmokeMaterials = once(() => {
  const map = radialTexture(64, [
    [0, 'rgba(255,255,255,0.9)'],
    [0.45, 'rgba(255,255,255,0.35)'],
    [1, 'rgba(255,255,255,0)'],
  ]);
  return {
    mist: new SpriteMaterial({ map, color: 0x9fc4ff, opacity: 0.22, blending: AdditiveBlending, depthWrite: false }),
    smoke: new SpriteMaterial({ map, color: 0xc9d2dc, opacity: 0.32, depthWrite: false }),
  };
});

export class KitSmoke {
  readonly group = new Group();
  private readonly puffs: { readonly sprite: Sprite; readonly x: number; age: number }[];
  private clock = 0;

  /** `length` is the car's, in metres. On `low` quality there is no mist and half the smoke. */
  constructor(
    private readonly length: number,
    low: boolean,
  ) {
    const materials = kitSmokeMaterials();
    if (!low) {
      const mist = new Sprite(materials.mist);
      mist.scale.set(MIST.width, MIST.height, 1);
      mist.position.y = MIST.y;
      this.group.add(mist);
    }
    const count = low ? PUFFS.lowCount : PUFFS.count;
    this.puffs = Array.from({ length: count }, (_, index) => ({
      sprite: new Sprite(materials.smoke),
      x: index % 2 ? PUFFS.x : -PUFFS.x,
      age: (index / count) * PUFFS.life,
    }));
    this.group.add(...this.puffs.map(({ sprite }) => sprite));
    this.update(0, true);
  }

  /** While `calm`, the mist holds still. */
  update(dt: number, calm: boolean): void {
    this.clock += dt;
    const breath = 0.5 + 0.5 * Math.sin(MIST.breathRate * this.clock);
    kitSmokeMaterials().mist.opacity = calm ? MIST.calm : MIST.thinnest + MIST.swell * breath;
    for (let i = 0; i < this.puffs.length; i++) {
      const puff = this.puffs[i];
      puff.age = (puff.age + dt) % PUFFS.life;
      const spent = puff.age / PUFFS.life;
      puff.sprite.position.set(
        puff.x + PUFFS.sway * Math.sin(PUFFS.swayRate * (puff.age + puff.x)),
        PUFFS.y + PUFFS.rise * spent,
        PUFFS.drift * spent - PUFFS.forward * this.length,
      );
      puff.sprite.scale.setScalar(PUFFS.size + PUFFS.growth * spent);
    }
  }

  dispose(): void {
    this.group.removeFromParent();
  }
}
