/** Fireworks over the skyline: each burst opens, sags, fades, and after a pause goes up somewhere else. */
import { BufferGeometry, DynamicDrawUsage, Float32BufferAttribute, Points, type PointsMaterial, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import { skyDir } from '@/scenery/sky/objects/skyShapes';
import { softDotTexture } from '@/scenery/sky/objects/skyTextures';
import type { NightSky } from '@/scenery/sky/skyThemes';
import { SKY_ORDER, type SkyConditions, type SkyLayer } from './skyLayers';
import { glowPoints } from './skyMaterials';

/**
 * With three bursts the first waits are 0.5, 1.8 and 3.1 s, so they don't all go up together.
 */
const BURSTS = { full: 3, low: 1, firstWaitS: 0.5, staggerS: 1.3 } as const;
const BURST = { sparks: 42, lifeS: 2.6, radiusM: 34, openRate: 2.2, sag: 6, flareRate: 6, opacity: 0.9 } as const;
const LAUNCH = { distanceM: 700, spreadDeg: 110, lowestDeg: 9, riseDeg: 10, waitS: 1.4, extraWaitS: 2.6 } as const;

/** Evenly over a sphere that is flattened toward the viewer. */
function sparkDirection(random: Random): Vector3 {
  // Drawing the height evenly, rather than a polar angle, keeps the sparks from crowding at the
  // poles.
  const y = 2 * random() - 1;
  const angle = 2 * Math.PI * random();
  const ring = Math.sqrt(1 - y * y);
  return new Vector3(Math.cos(angle) * ring, y, 0.4 * Math.sin(angle) * ring).multiplyScalar(0.85 + 0.3 * random());
}

class Burst implements SkyLayer {
  readonly object: Points<BufferGeometry, PointsMaterial>;
  readonly order = SKY_ORDER.airborne;
  private readonly directions: Vector3[];
  private readonly sparks = new Float32BufferAttribute(3 * BURST.sparks, 3).setUsage(DynamicDrawUsage);
  private readonly centre = new Vector3();
  private ageS = 0;

  constructor(
    material: PointsMaterial,
    private waitS: number,
    private readonly random: Random,
  ) {
    this.object = new Points(new BufferGeometry().setAttribute('position', this.sparks), material);
    this.object.visible = false;
    this.directions = Array.from({ length: BURST.sparks }, () => sparkDirection(random));
  }

  animate(_seconds: number, dt: number, fade: number): void {
    // Visibility doubles as the state: hidden means waiting, shown means burning. The frame that
    // launches carries on into `spread`, so the last burst's spark positions are overwritten
    // before they can show again.
    if (!this.object.visible) {
      this.waitS -= dt;
      if (this.waitS > 0) return;
      this.launch();
    }
    this.ageS += dt;
    this.spread(fade);
    if (this.ageS < BURST.lifeS) return;
    this.waitS = LAUNCH.waitS + LAUNCH.extraWaitS * this.random();
    this.object.visible = false;
  }

  private launch(): void {
    const azimuth = LAUNCH.spreadDeg * (this.random() - 0.5);
    // The azimuth lies within 55 degrees to either side and the elevation between 9 and 19. The
    // result is taken from `centre`, which is passed in to be filled.
    skyDir(azimuth, LAUNCH.lowestDeg + LAUNCH.riseDeg * this.random(), LAUNCH.distanceM, this.centre);
    this.ageS = 0;
    this.object.visible = true;
  }

  private spread(fade: number): void {
    const { ageS, centre } = this;
    // The shell opens fast and then slows: after 1 s it has about 30 of its 34 m, while the sag
    // has pulled it down 6 m.
    const radius = BURST.radiusM * (1 - Math.exp(-BURST.openRate * ageS));
    const drop = BURST.sag * ageS * ageS;
    for (let i = 0; i < BURST.sparks; i++) {
      const { x, y, z } = this.directions[i];
      this.sparks.setXYZ(i, centre.x + x * radius, centre.y + y * radius - drop, centre.z + z * radius);
    }
    this.sparks.needsUpdate = true;
    // The flare peaks near 0.94 after a sixth of a second, then falls evenly to 0 at 2.6 s. The
    // last step can overshoot the life and turn this negative, hence the clamp below.
    const glow = Math.min(1, BURST.flareRate * ageS) * (1 - ageS / BURST.lifeS);
    this.object.material.opacity = clamp(glow, 0, 1) * BURST.opacity * fade;
  }
}

export function fireworkLayers({ fireworks }: NightSky, { low, calm, photo, random }: SkyConditions): SkyLayer[] {
  if (!fireworks?.length || calm || photo) return [];
  return Array.from({ length: low ? BURSTS.low : BURSTS.full }, (_, i) => {
    // Every burst needs a material of its own, because `spread` writes its opacity there and the
    // bursts differ in age.
    const material = glowPoints(fireworks[i % fireworks.length], low ? 3 : 4, softDotTexture());
    return new Burst(material, BURSTS.firstWaitS + BURSTS.staggerS * i, random);
  });
}
