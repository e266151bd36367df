/** Snow around the car, as one cloud of points: falling flakes, powder in the gusts, and ice that glints in the headlights. */
import { AdditiveBlending, BufferAttribute, BufferGeometry, Points, ShaderMaterial, Vector4 } from 'three';
import { smoothstep } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import { BEND_UNIFORMS } from '@/render/bend/worldBend';
import { PARTICLE_ORDER, unculled } from '@/render/effects/pools/ParticlePool';
import { SNOW_FRAGMENT, SNOW_VERTEX } from './snowShader';

const FIELD = { lowCount: 380, count: 1000, seed: 1936617335, flakesTo: 0.72, driftsTo: 0.86 } as const;
/** Both are kept small, for the precision of a phone's shader. */
const WRAPS_AT = { seconds: 1000, metres: 9900 } as const;
const WARM_UP_UPDATES = 20;
const FAINTEST = 0.01;

const viewport = new Vector4();

function scatter(count: number): BufferGeometry {
  const random = seededRandom(FIELD.seed);
  const [cells, seeds, kinds] = [3, 1, 1].map((size) => new BufferAttribute(new Float32Array(size * count), size));
  for (let i = 0; i < count; i++) {
    cells.setXYZ(i, random(), random(), random());
    seeds.setX(i, random());
    kinds.setX(i, Number(i / count >= FIELD.flakesTo) + Number(i / count >= FIELD.driftsTo));
  }
  return new BufferGeometry().setAttribute('position', cells).setAttribute('aSeed', seeds).setAttribute('aKind', kinds);
}

/** Two slow waves: the wind blows only while they agree. */
function gustAt(seconds: number): number {
  return smoothstep(0.5, 0.9, 0.5 + 0.5 * Math.sin(0.21 * seconds) * Math.sin(0.57 * seconds + 1.3));
}

export class SnowFx {
  readonly points: Points<BufferGeometry, ShaderMaterial>;
  /** From 0 to 1. The wind that is heard follows it too. */
  gust = 0;
  readonly uniforms = {
    ...BEND_UNIFORMS,
    uT: { value: 0 },
    uDist: { value: 0 },
    uK: { value: 0 },
    uGust: { value: 0 },
    uCarX: { value: 0 },
    uLights: { value: 1 },
    /** Pixels that a metre covers at a metre's distance. */
    uPx: { value: 400 },
  };
  private t = 0;
  private dist = 0;
  /** Updates left in which the field is drawn empty, so that its shader is ready before the first flake. */
  private warm = WARM_UP_UPDATES;

  constructor(low: boolean) {
    const { uniforms } = this;
    const material = new ShaderMaterial({
      uniforms,
      vertexShader: SNOW_VERTEX,
      fragmentShader: SNOW_FRAGMENT,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
    });
    this.points = unculled(new Points(scatter(low ? FIELD.lowCount : FIELD.count), material), PARTICLE_ORDER);
    this.points.onBeforeRender = (renderer, _scene, camera) => {
      uniforms.uPx.value = (renderer.getCurrentViewport(viewport).height / 2) * camera.projectionMatrix.elements[5];
    };
  }

  update(dt: number, intensity: number, speed: number, carX: number, lightsOn: boolean): void {
    const { uniforms, points } = this;
    const warming = this.warm > 0;
    if (warming) this.warm--;
    points.visible = warming || intensity > FAINTEST;
    if (!points.visible) return;

    this.t += dt;
    this.dist = (this.dist + speed * dt) % WRAPS_AT.metres;
    this.gust = gustAt(this.t);
    uniforms.uT.value = this.t % WRAPS_AT.seconds;
    uniforms.uDist.value = this.dist;
    uniforms.uK.value = warming ? 0 : intensity;
    uniforms.uGust.value = this.gust;
    uniforms.uCarX.value = carX;
    uniforms.uLights.value = lightsOn ? 1 : 0;
  }

  dispose(): void {
    this.points.removeFromParent();
    this.points.geometry.dispose();
    this.points.material.dispose();
  }
}
