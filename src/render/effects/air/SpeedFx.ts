/** The sense of speed: thin streaks of light that rush past beside and above the road, and dust in the headlights. */
import {
  type BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  Points,
  ShaderMaterial,
} from 'three';
import { randRange, smoothstep } from '@/base/maths';
import { dynamicAttribute, GLOWING, unculled } from '@/render/effects/pools/ParticlePool';
import { gfxNow } from '@/render/quality/gfxOptions';
import { a11yState } from '@/shell/a11y/a11yState';
import { ROAD_EDGE_X } from '@/track/tuning';
import { HeadlightDust, RUSH } from './headlightDust';

const STREAK = {
  halfWidthM: 0.034,
  taper: 0.3,
  /** Its length is the way that the car makes in this time. */
  exposureS: 0.07,
  bornWithinM: 12,
  fullFromZ: -30,
  fadesFromZ: -6,
  overheadShare: 0.35,
  overheadFromY: 4.1,
  overheadBrightness: 0.5,
  colour: { r: 0.75, g: 0.9, b: 1 },
  drawOrder: 5,
} as const;
const LEVEL = { fromSpeed: 28, fullAtSpeed: 70, cruise: 0.5, dark: 0.3, boost: 0.4, faintest: 0.002 } as const;
const DIMMED_BY = { rain: 0.7, tunnel: 0.45 } as const;
const GROWN_BY = { boostWidth: 0.35, boostLength: 0.6, darkWidth: 0.7 } as const;
const DARK = { from: 0.01, hidesLightFrom: 0.99 } as const;

/** The streaks lie over everything, the car included. */
const OVERLAY = { transparent: true, depthWrite: false, depthTest: false, side: DoubleSide, forceSinglePass: true };

const DARK_VERTEX = /* glsl */ `
#include <common>
varying float vGlow;
void main() {
  vGlow = color.b;
  #include <begin_vertex>
  #include <project_vertex>
}`;

const DARK_FRAGMENT = /* glsl */ `
uniform float uK;
varying float vGlow;
void main() {
  gl_FragColor = vec4( 0.0, 0.0, 0.0, clamp( 1.6 * vGlow, 0.0, 0.95 ) * uK );
}`;

class Streak {
  x = 0;
  y = 0;
  z = 0;
  /** Its own speed and length, against the car's. */
  k = 1;
}

/** Streaks keep out of the lanes at eye height, where they would hide the traffic. */
function resetStreak(streak: Streak, z: number): Streak {
  const side = Math.random() < 0.5 ? -1 : 1;
  const overhead = Math.random() < STREAK.overheadShare;
  streak.x = side * (overhead ? randRange(4, ROAD_EDGE_X + 6) : ROAD_EDGE_X + randRange(0.8, 9));
  streak.y = overhead ? randRange(4.2, 7) : randRange(0.3, 4);
  streak.z = z;
  streak.k = randRange(0.6, 1.4);
  return streak;
}

function quadIndex(quads: number): number[] {
  return Array.from({ length: quads }, (_, quad) => [0, 2, 1, 1, 2, 3].map((corner) => 4 * quad + corner)).flat();
}

export class SpeedFx {
  readonly group = new Group();
  readonly streaks: readonly Streak[];
  readonly streakMesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  /** The quads of `streakMesh` as dark smears; made when first needed. */
  darkMesh: Mesh<BufferGeometry, ShaderMaterial> | null = null;
  readonly dust: HeadlightDust;

  private readonly positions: BufferAttribute;
  private readonly colours: BufferAttribute;
  private dark = 0;
  /** Where the camera stood at the last draw: the quads are turned to face it. */
  private camX = 0;
  private camY = 2.6;

  constructor(streakCount: number, dustCount: number) {
    this.streaks = Array.from({ length: streakCount }, () =>
      resetStreak(new Streak(), randRange(RUSH.farZ, RUSH.nearZ)),
    );
    this.positions = dynamicAttribute(4 * streakCount, 3);
    this.colours = dynamicAttribute(4 * streakCount, 3);
    const geometry = new BufferGeometry()
      .setAttribute('position', this.positions)
      .setAttribute('color', this.colours)
      .setIndex(quadIndex(streakCount));
    const material = new MeshBasicMaterial({ ...GLOWING, ...OVERLAY, fog: false, toneMapped: false });
    this.streakMesh = unculled(new Mesh(geometry, material), STREAK.drawOrder);
    this.streakMesh.onBeforeRender = (_renderer, _scene, { position }) => {
      this.camX = position.x;
      this.camY = position.y;
    };
    this.dust = new HeadlightDust(dustCount);
    this.group.add(this.streakMesh, this.dust.points);
  }

  setLights(carX: number, lightsOn: boolean): void {
    this.dust.carX = carX;
    this.dust.lights = lightsOn;
  }

  /** Turns the streaks from light (0) to dark smears (1). */
  setDark(level: number): void {
    this.dark = level > DARK.from ? Math.min(1, level) : 0;
    if (this.dark > 0) this.darkOverlay();
  }

  /** `boost`, `rain` and `tunnel` are eased levels from 0 to 1. */
  update(dt: number, speed: number, boost: number, rain = 0, tunnel = 0): void {
    const { dark, darkMesh, streakMesh } = this;
    const wind = gfxNow.wind !== 'off' && !a11yState.calmSpeed;
    const fromSpeed = smoothstep(LEVEL.fromSpeed, LEVEL.fullAtSpeed, speed) * (LEVEL.cruise + LEVEL.dark * dark);
    const clearAir = (1 - DIMMED_BY.rain * Math.min(1, rain)) * (1 - DIMMED_BY.tunnel * Math.min(1, tunnel));
    const level = wind ? (fromSpeed + LEVEL.boost * boost) * clearAir : 0;
    const on = level > LEVEL.faintest;

    streakMesh.visible = on && dark < DARK.hidesLightFrom;
    streakMesh.material.color.setScalar(1 - dark);
    if (darkMesh) {
      darkMesh.visible = on && dark > 0;
      darkMesh.material.uniforms.uK.value = dark;
    }
    this.flow(speed * dt);
    if (on) this.drawStreaks(level, speed, boost);
    this.dust.update(dt, speed);
  }

  /** One grain, for compiling the dust's shader; the caller disposes its geometry. */
  warmSample(): Points {
    return new Points(new BufferGeometry().setAttribute('position', dynamicAttribute(1, 3)), this.dust.points.material);
  }

  /** One triangle, likewise for the dark smears. */
  darkSample(): Mesh {
    const triangle = new BufferGeometry()
      .setAttribute('position', dynamicAttribute(3, 3))
      .setAttribute('color', dynamicAttribute(3, 3));
    return new Mesh(triangle, this.darkOverlay().material);
  }

  private darkOverlay(): Mesh<BufferGeometry, ShaderMaterial> {
    if (this.darkMesh) return this.darkMesh;
    const material = new ShaderMaterial({
      ...OVERLAY,
      vertexColors: true,
      uniforms: { uK: { value: 0 } },
      vertexShader: DARK_VERTEX,
      fragmentShader: DARK_FRAGMENT,
    });
    this.darkMesh = unculled(new Mesh(this.streakMesh.geometry, material), STREAK.drawOrder);
    this.darkMesh.onBeforeRender = this.streakMesh.onBeforeRender;
    this.group.add(this.darkMesh);
    return this.darkMesh;
  }

  private flow(metres: number): void {
    for (let i = 0; i < this.streaks.length; i++) {
      const streak = this.streaks[i];
      streak.z += metres * streak.k;
      if (streak.z > RUSH.nearZ) resetStreak(streak, RUSH.farZ - randRange(0, STREAK.bornWithinM));
    }
  }

  /** Only the near end of a quad is coloured; its far end stays black, which fades it. */
  private drawStreaks(level: number, speed: number, boost: number): void {
    const { positions, colours } = this;
    const { taper, colour } = STREAK;
    const lengthM = STREAK.exposureS * speed * (1 + GROWN_BY.boostLength * boost);
    const halfWidthM = STREAK.halfWidthM * (1 + GROWN_BY.boostWidth * boost) * (1 + GROWN_BY.darkWidth * this.dark);
    for (let i = 0; i < this.streaks.length; i++) {
      const { x, y, z, k } = this.streaks[i];
      const fromCamera = Math.sqrt((x - this.camX) ** 2 + (y - this.camY) ** 2) || 1;
      const wideX = ((this.camY - y) / fromCamera) * halfWidthM;
      const wideY = ((x - this.camX) / fromCamera) * halfWidthM;
      const inView = smoothstep(RUSH.farZ, STREAK.fullFromZ, z) * (1 - smoothstep(STREAK.fadesFromZ, RUSH.nearZ, z));
      const glow = level * inView * (y > STREAK.overheadFromY ? STREAK.overheadBrightness : 1);
      for (let edge = 0; edge < 2; edge++) {
        const side = 2 * edge - 1;
        positions.setXYZ(4 * i + edge, x + side * wideX, y + side * wideY, z);
        positions.setXYZ(4 * i + 2 + edge, x + side * taper * wideX, y + side * taper * wideY, z - lengthM * k);
        colours.setXYZ(4 * i + edge, colour.r * glow, colour.g * glow, colour.b * glow);
      }
    }
    positions.needsUpdate = colours.needsUpdate = true;
  }
}
