/** The effects of one night or one biome as a set of objects in the sky, which fades in and out as a whole. */
import { BufferGeometry, Group, LineSegments, Mesh, Points, ShaderMaterial, Sprite, Vector3 } from 'three';
import { once } from '@/base/loading/once';
import { approach } from '@/base/maths';
import { seededRandom } from '@/base/seededGenerators';
import { fireworkLayers } from './effects/skyFireworks';
import { balloonLayers } from './effects/skyLanterns';
import { hangingLayers, SKY_ORDER, type SkyConditions, type SkyLayer } from './effects/skyLayers';
import { auroraMaterial, glowBand, glowLines, glowPoints, glowSprite, solidSprite } from './effects/skyMaterials';
import { softDotTexture } from './objects/skyTextures';
import type { NightSky } from './skyThemes';

export type SkyFxFlags = Omit<SkyConditions, 'random'>;

const FADE_S = 2.5;
const EFFECTS_SEED = 1936423270;

export class SkyFx {
  readonly group = new Group();
  private readonly random = seededRandom(EFFECTS_SEED);
  private layers: SkyLayer[] = [];
  /** What the layers were built from, so that the same night is never built twice; '' when empty. */
  private key = '';
  private seconds = 0;
  /** From 0 to 1, on its way to `goal`. */
  private fade = 0;
  private goal = 1;
  /** A strength set from outside, on top of the fade. */
  private gain = 1;
  /** How much of the sky the clouds leave, from 0 to 1. */
  private clearSky = 1;
  /** Built ahead of use: fading out hides the set instead of releasing it. */
  private kept = false;
  private releaseWhenFaded = false;

  /** Something of it can be seen. */
  get busy(): boolean {
    return this.layers.length > 0 && this.group.visible && this.fade > 0;
  }

  /** Builds a night's effects and fades them in. The night that is already built only fades back in. */
  set(night: NightSky, flags: SkyFxFlags): void {
    const key = [JSON.stringify(night), flags.low, flags.calm, flags.photo].join('|');
    if (key !== this.key) {
      this.clear();
      this.key = key;
      this.build(night, { ...flags, random: this.random });
    }
    this.goal = 1;
    this.releaseWhenFaded = false;
    this.applyK();
  }

  fadeOut(): void {
    this.goal = 0;
    this.releaseWhenFaded = !this.kept;
    if (this.fade === 0 && this.releaseWhenFaded) this.clear();
  }

  setGain(gain: number): void {
    if (gain === this.gain) return;
    this.gain = gain;
    this.applyK();
  }

  /** Balloons and fireworks are below the clouds. */
  setClear(clear: number): void {
    if (clear === this.clearSky) return;
    this.clearSky = clear;
    this.applyK();
  }

  /** Builds a night ahead of use and shows it to `warm`, which compiles its shaders. A running fade goes on as it was. */
  prepare(night: NightSky, flags: SkyFxFlags, warm: (effects: Group) => void): void {
    const { key, goal, releaseWhenFaded } = this;
    this.kept = true;
    this.set(night, flags);
    if (this.key === key) {
      this.goal = goal;
      this.releaseWhenFaded = releaseWhenFaded;
    }
    if (this.layers.length === 0) return;
    this.group.visible = true;
    try {
      warm(this.group);
    } finally {
      this.applyK();
    }
  }

  update(dt: number): void {
    if (this.layers.length === 0) return;
    this.seconds += dt;
    if (this.fade !== this.goal) {
      this.fade = approach(this.fade, this.goal, dt / FADE_S);
      this.applyK();
      if (this.fade === 0 && this.releaseWhenFaded) this.clear();
    }
    if (!this.group.visible) return;
    for (let i = 0; i < this.layers.length; i++) this.layers[i].animate?.(this.seconds, dt, this.fade);
  }

  /** Releases everything at once. The textures are shared and stay. */
  clear(): void {
    for (const { object } of this.layers) {
      object.material.dispose();
      // All the sprites of the page share one geometry.
      if (!(object instanceof Sprite)) object.geometry.dispose();
    }
    this.group.clear();
    this.layers = [];
    this.key = '';
    this.fade = 0;
  }

  private build(night: NightSky, conditions: SkyConditions): void {
    this.layers = [hangingLayers, balloonLayers, fireworkLayers].flatMap((make) => make(night, conditions));
    for (const { object, order } of this.layers) {
      object.renderOrder = order;
      object.frustumCulled = false;
      this.group.add(object);
    }
  }

  private applyK(): void {
    const level = this.fade * this.gain;
    for (let i = 0; i < this.layers.length; i++) {
      const { object, order, strength } = this.layers[i];
      if (strength === undefined) continue;
      const seen = strength * level * (order === SKY_ORDER.airborne ? 1 : this.clearSky);
      if (object.material instanceof ShaderMaterial) object.material.uniforms.uK.value = seen;
      else object.material.opacity = seen;
    }
    this.group.visible = !this.kept || level > 0;
  }
}

/** One object of each kind of sky material, for the renderer to compile while the menu idles. */
export const skyFxWarmSample = once(() => {
  const [white, dot] = [0xffffff, softDotTexture()];
  const corners = [new Vector3(0, 0, 0), new Vector3(1, 0, 0), new Vector3(0, 1, 0)];
  // Whether a geometry has normals is part of its program: surfaces do, points and lines do not.
  const bare = new BufferGeometry().setFromPoints(corners);
  const surface = bare.clone();
  surface.computeVertexNormals();
  const sample = new Group().add(
    new Mesh(surface, glowBand(white, dot)),
    new Mesh(surface, auroraMaterial(white, white, 0)),
    new Points(bare, glowPoints(white, 4, dot)),
    new LineSegments(bare, glowLines(white)),
    new Sprite(glowSprite(white, dot)),
    new Sprite(solidSprite(white, dot)),
  );
  for (const object of sample.children) object.frustumCulled = false;
  return sample;
});
