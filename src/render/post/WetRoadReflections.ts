/** The lit city mirrored in a wet road, found in screen space at half resolution. */
import {
  FogExp2,
  type IUniform,
  Matrix4,
  NearestFilter,
  Object3D,
  type PerspectiveCamera,
  type Scene,
  type Texture,
  Vector2,
  Vector3,
  type WebGLRenderer,
} from 'three';
import { a11yState } from '@/shell/a11y/a11yState';
import { BLUR_ACROSS_SHADER, BLUR_ALONG_SHADER, RAY_SHADER } from './reflectionShaders';
import { passTarget, ScreenPass, scaledSize } from './screenPass';

/** Compile-time constants of the march: most steps, longest step on screen, bisections, least hit height, ray length. */
const MARCH = { STEPS: 200, STEP_PX: '6.0', REFINE: 5, H_MIN: '0.05', MAX_DIST: '320.0' } as const;
/**
 * The last definition of a key wins, so only the steps differ from MARCH: 280 of at most 7 reach
 * 1960 along the screen, against 1200. Fractions are texts because the number 7.0 would lose its
 * decimal point in the define.
 */
const FINE_MARCH = { ...MARCH, STEPS: 280, STEP_PX: '7.0' } as const;
/** The radius is tuned for a half-size target of `forHeight` pixels. */
const STREAK = { spacing: '1.25', forHeight: 540, fineShare: 0.55 } as const;
/**
 * Chosen anew in each `render`, so the accessibility setting acts without rebuilding the chain.
 */
const STRENGTH = { normal: 2, photosensitive: 1.2 } as const;

function rayUniforms(scene: Texture, depth: Texture) {
  return {
    tScene: { value: scene },
    tDepth: { value: depth },
    uProj: { value: new Matrix4() },
    uInvProj: { value: new Matrix4() },
    /** The world's up in view space. */
    uUp: { value: new Vector3() },
    /** One texel of the full-size picture. */
    uTexel: { value: new Vector2() },
    uFog: { value: 0 },
    uNear: { value: 0.1 },
    uStrength: { value: 1 },
    uWet: { value: 0 },
  } satisfies Record<string, IUniform>;
}

/**
 * `setSize` must come before the first `render`. The scene and depth textures are borrowed from
 * the caller, which also disposes of them.
 */
export class WetRoadReflections {
  /** Unfiltered, since its alpha is a mark that must not be blended. */
  private readonly ssrRT = passTarget({ minFilter: NearestFilter, magFilter: NearestFilter });
  /**
   * Holds the picture between the two blurs, since a pass cannot read the texture it is drawing
   * into.
   */
  private readonly ssrMidRT = passTarget();
  private readonly ssrBlurRT = passTarget();
  /**
   * Both blurs receive this same object, so its vector is changed in place and never replaced.
   */
  private readonly halfTexel = { value: new Vector2() };

  private readonly ray: ScreenPass<ReturnType<typeof rayUniforms>>;
  /**
   * Field initialisers run in order of declaration: the targets must stay above the passes that
   * take their textures.
   */
  private readonly blurAcross = new ScreenPass(
    { name: 'CorvenaReflexoDesfoqueH', fragment: BLUR_ACROSS_SHADER },
    { tSrc: { value: this.ssrRT.texture }, uTexel: this.halfTexel },
  );
  private readonly blurAlong = new ScreenPass(
    { name: 'CorvenaReflexoDesfoque', fragment: BLUR_ALONG_SHADER, defines: { SPACING: STREAK.spacing } },
    {
      tSrc: { value: this.ssrMidRT.texture },
      tRay: { value: this.ssrRT.texture },
      uTexel: this.halfTexel,
      uRadScale: { value: 1 },
    },
  );

  /** `fine` marches farther and blurs less. */
  constructor(
    scene: Texture,
    depth: Texture,
    private readonly fine: boolean,
  ) {
    const shader = { name: 'CorvenaReflexo', fragment: RAY_SHADER, defines: fine ? FINE_MARCH : MARCH };
    this.ray = new ScreenPass(shader, rayUniforms(scene, depth));
  }

  /**
   * The composite binds this texture once. Resizing a target keeps its texture object, so the
   * binding stays valid.
   */
  get texture(): Texture {
    return this.ssrBlurRT.texture;
  }

  get passes(): ScreenPass[] {
    return [this.ray, this.blurAcross, this.blurAlong];
  }

  /**
   * Takes the full picture size without supersampling, and halves it for the three targets.
   */
  setSize(width: number, height: number): void {
    const halfWidth = scaledSize(width, 0.5);
    const halfHeight = scaledSize(height, 0.5);
    for (const target of [this.ssrRT, this.ssrMidRT, this.ssrBlurRT]) target.setSize(halfWidth, halfHeight);
    this.ray.uniforms.uTexel.value.set(1 / width, 1 / height);
    this.halfTexel.value.set(1 / halfWidth, 1 / halfHeight);
    // Keeps the streaks in proportion to the picture: a height of 1080 gives 540 / 540 = 1, or
    // 0.55 when fine, and 2160 doubles both.
    this.blurAlong.uniforms.uRadScale.value = (halfHeight / STREAK.forHeight) * (this.fine ? STREAK.fineShare : 1);
  }

  /**
   * Call it after the scene was drawn with this camera, which fills the colour and depth textures
   * and updates the inverse world matrix.
   */
  render(engine: WebGLRenderer, scene: Scene, camera: PerspectiveCamera, wet: number): void {
    const { uProj, uInvProj, uUp, uFog, uNear, uStrength, uWet } = this.ray.uniforms;
    uProj.value.copy(camera.projectionMatrix);
    uInvProj.value.copy(camera.projectionMatrixInverse);
    uUp.value.copy(Object3D.DEFAULT_UP).transformDirection(camera.matrixWorldInverse);
    // Only exponential fog has a density; with linear fog or none the shader gets 0.
    uFog.value = scene.fog instanceof FogExp2 ? scene.fog.density : 0;
    uNear.value = camera.near;
    uStrength.value = a11yState.photo ? STRENGTH.photosensitive : STRENGTH.normal;
    uWet.value = Math.min(1, wet);
    // The order is fixed: the first blur reads the rays, and the second reads both the first blur
    // and the raw rays.
    this.ray.draw(engine, this.ssrRT);
    this.blurAcross.draw(engine, this.ssrMidRT);
    this.blurAlong.draw(engine, this.ssrBlurRT);
  }

  dispose(): void {
    for (const resource of [this.ssrRT, this.ssrMidRT, this.ssrBlurRT, ...this.passes]) resource.dispose();
  }
}
