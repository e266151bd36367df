/**
 * The scene drawn into a high-dynamic-range target, and the passes that make the picture from it. A chain has one
 * fixed configuration, compiled into its shaders; the renderer builds another when the key changes.
 */
import {
  DepthTexture,
  Group,
  LinearFilter,
  LinearMipmapLinearFilter,
  Matrix4,
  type PerspectiveCamera,
  type Scene,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { clamp } from '@/base/maths';
import { lightFx } from '@/render/effects/lightFx';
import { discardSamples } from '@/render/engineInternals';
import { a11yState } from '@/shell/a11y/a11yState';
import { COMPOSITE_SHADER, type CompositeUniforms, compositeUniforms } from './compositeShader';
import { GLOW_SHAPES, GlowChain, type GlowShape } from './GlowChain';
import { passTarget, ScreenPass, scaledSize } from './screenPass';
import { WetRoadReflections } from './WetRoadReflections';

/** The effects that the player can switch. */
export interface PostEffects {
  bloom: boolean;
  /** The wide glow; wins over `bloomLite`. */
  bloomHq: boolean;
  bloomLite: boolean;
  /** Speed blur and vignette. */
  grade: boolean;
  /** Cool shadows, warm lights, colour fringes and grain. */
  cine: boolean;
  mblur: boolean;
  /** Wet-road reflections: 0 off, 1 on, 2 high. */
  ssr: number;
}

export interface PostConfig extends PostEffects {
  /** The renderer runs its high tier. */
  high: boolean;
  /** Multisamples of the scene target; 0 for none. */
  samples: number;
}

const DRY_BELOW = 0.001;
const PHOTOSENSITIVE_GLOW = 0.6;
const SUPERSAMPLED = { touchSamples: 2, anisotropy: 4 } as const;
/** The blur is that of a fixed shutter time, whatever the frame rate. A longer scroll is a jump of the world. */
const MOTION = { shutterS: 1 / 90, shortestFrameS: 1 / 400, longestFrameS: 0.1, mostScale: 2, jumpM: 8 } as const;

const viewProjection = new Matrix4();

/** Configurations with equal keys can share a chain. */
export function postKey({ high, samples, bloom, grade, bloomHq, ssr, cine, mblur, bloomLite }: PostConfig): string {
  const heavy = bloomHq || ssr > 0 || cine || mblur ? [bloomHq, ssr, cine, mblur] : [];
  const lite = bloomLite && !bloomHq ? ['leve'] : [];
  return [high, samples, bloom, grade, ...heavy, ...lite].join('|');
}

function glowShapeOf({ bloomHq, bloomLite }: PostConfig): GlowShape {
  if (bloomHq) return GLOW_SHAPES.hq;
  return bloomLite ? GLOW_SHAPES.lite : GLOW_SHAPES.on;
}

function compositeSwitches({ grade, bloom, ssr, cine, mblur }: PostConfig): Record<string, string> {
  const switches = { GRADE: grade, NO_BLOOM: !bloom, SSR: ssr > 0, CINE: cine, MBLUR: mblur };
  return Object.fromEntries(Object.entries(switches).flatMap(([name, on]) => (on ? [[name, '']] : [])));
}

export class PostChain {
  readonly key: string;
  /** The scene's light, before tone mapping. */
  readonly target: WebGLRenderTarget;
  readonly glow?: GlowChain;
  /** The composite's; the renderer writes the look into them each frame. */
  readonly uniforms: CompositeUniforms;
  /** Its passes were compiled once. */
  warmed = false;
  /** Supersampling factor. */
  ss = 1;
  /** Metres that the world scrolled, and seconds that passed, since the previous frame. */
  scroll = 0;
  frameDt = 1 / 60;
  /** Wetness of the road, 0..1. */
  wet = 0;

  private readonly depth?: DepthTexture;
  private readonly reflections?: WetRoadReflections;
  private readonly composite: ScreenPass;
  private readonly prevVP = new Matrix4();
  private hasPrev = false;
  /** The size asked for, and the size to which the target has grown, in pixels. */
  private baseW = 1;
  private baseH = 1;
  private capW = 0;
  private capH = 0;

  constructor(readonly cfg: PostConfig) {
    this.key = postKey(cfg);
    if (cfg.ssr > 0 || cfg.mblur) this.depth = new DepthTexture(1, 1);
    this.target = passTarget({
      samples: cfg.samples,
      depthBuffer: true,
      depthTexture: this.depth ?? null,
      resolveDepthBuffer: false,
    });
    const scene = this.target.texture;
    if (cfg.bloom) this.glow = new GlowChain(glowShapeOf(cfg));
    if (cfg.ssr > 0 && this.depth) this.reflections = new WetRoadReflections(scene, this.depth, cfg.ssr === 2);
    this.uniforms = compositeUniforms({
      scene,
      glow: this.glow?.texture,
      reflections: this.reflections?.texture,
      depth: this.depth,
    });
    const shader = { name: 'CorvenaFinal', fragment: COMPOSITE_SHADER, defines: compositeSwitches(cfg) };
    this.composite = new ScreenPass(shader, this.uniforms);
  }

  /** A mesh for every pass, to compile ahead. It owns nothing. */
  warmGroup(): Group {
    const passes = [this.composite, ...(this.reflections?.passes ?? []), ...(this.glow?.passes ?? [])];
    return new Group().add(...passes.map((pass) => pass.mesh.clone()));
  }

  setSize(baseWidth: number, baseHeight: number): void {
    this.baseW = Math.max(1, baseWidth);
    this.baseH = Math.max(1, baseHeight);
    const { target, baseW, baseH } = this;
    const width = scaledSize(baseW, this.ss);
    const height = scaledSize(baseH, this.ss);
    // A lower resolution draws into a corner of the same target: reallocating would stall a frame that is slow already.
    if (this.ss === 1 && !this.depth) {
      this.capW = Math.max(this.capW, width);
      this.capH = Math.max(this.capH, height);
      target.setSize(this.capW, this.capH);
      this.glow?.setSize(width, height, this.capW, this.capH);
    } else {
      target.setSize(width, height);
      this.glow?.setSize(baseW, baseH, baseW, baseH);
    }
    target.viewport.set(0, 0, width, height);
    this.uniforms.uScene.value.set(
      width / target.width,
      height / target.height,
      0.5 / target.width,
      0.5 / target.height,
    );
    this.reflections?.setSize(baseW, baseH);
  }

  /** Draws the scene `factor` times larger, with mipmaps for the places where the lens shrinks it again. */
  setSuper(factor: number, touch: boolean): void {
    if (factor === this.ss) return;
    this.ss = factor;
    const { target } = this;
    const larger = factor > 1;
    target.dispose();
    target.samples = larger && touch ? Math.min(this.cfg.samples, SUPERSAMPLED.touchSamples) : this.cfg.samples;
    target.texture.generateMipmaps = larger;
    target.texture.minFilter = larger ? LinearMipmapLinearFilter : LinearFilter;
    target.texture.anisotropy = larger ? SUPERSAMPLED.anisotropy : 1;
    this.setSize(this.baseW, this.baseH);
  }

  /** Lets the next `setSize` shrink the target. */
  resetCapacity(): void {
    this.capW = 0;
    this.capH = 0;
  }

  render(engine: WebGLRenderer, scene: Scene, camera: PerspectiveCamera): void {
    const { target, uniforms } = this;
    const reflects = this.reflections !== undefined && this.wet > DRY_BELOW;
    target.resolveDepthBuffer = reflects || this.cfg.mblur;
    engine.setRenderTarget(target);
    engine.render(scene, camera);
    discardSamples(engine, target);

    const glowStrength = (a11yState.photo ? PHOTOSENSITIVE_GLOW : 1) * lightFx.k;
    if (glowStrength > 0) this.glow?.render(engine, target.texture, glowStrength);
    if (reflects) this.reflections?.render(engine, scene, camera, this.wet);
    if (this.cfg.mblur) this.trackMotion(camera);

    uniforms.uBloomK.value = glowStrength > 0 ? 1 : 0;
    uniforms.uSsrK.value = reflects ? 1 : 0;
    uniforms.toneMappingExposure.value = engine.toneMappingExposure;
    this.composite.draw(engine, null);
  }

  dispose(): void {
    for (const resource of [this.target, this.depth, this.glow, this.reflections, this.composite]) resource?.dispose();
  }

  private trackMotion(camera: PerspectiveCamera): void {
    const { uInvVP, uPrevVP, uScroll, uCamPos, uMbScale } = this.uniforms;
    viewProjection.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    uInvVP.value.copy(viewProjection).invert();
    uPrevVP.value.copy(this.hasPrev ? this.prevVP : viewProjection);
    uScroll.value.z = Math.abs(this.scroll) < MOTION.jumpM ? this.scroll : 0;
    uCamPos.value.setFromMatrixPosition(camera.matrixWorld);
    const frameS = clamp(this.frameDt, MOTION.shortestFrameS, MOTION.longestFrameS);
    uMbScale.value = a11yState.reduceMotion ? 0 : Math.min(MOTION.mostScale, MOTION.shutterS / frameS);
    this.prevVP.copy(viewProjection);
    this.hasPrev = true;
  }
}
