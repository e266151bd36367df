/**
 * The glow around bright lights: what exceeds a soft threshold is blurred at a few halving resolutions and summed
 * into one small texture, which the composite adds before tone mapping.
 */
import { type IUniform, type Texture, Vector2, Vector4, type WebGLRenderer, type WebGLRenderTarget } from 'three';
import { passTarget, ScreenPass, scaledSize } from './screenPass';

export interface GlowShape {
  /** The first downscale. */
  readonly div: number;
  /** One weight per level, finest first. */
  readonly weights: readonly number[];
}

export const GLOW_SHAPES = {
  hq: { div: 2, weights: [2, 0.75, 0.3, 0.12] },
  on: { div: 4, weights: [2.3, 0.75, 0.3] },
  lite: { div: 4, weights: [2.2, 0.7] },
} as const satisfies Record<string, GlowShape>;

/** No pixel counts for more than this luminance, or one glint would flood the screen. */
const GLOW_CAP = 16;
/** `reach` is the distance between blur taps, in texels of the level. */
const GLOW = { threshold: 0.9, knee: 0.45, reach: 0.5 } as const;

/** Tests the bit pattern, because drivers optimise `isnan` away. */
export const BAD_PIX_GLSL = /* glsl */ `
const float BRIGHTEST = 64.0;

bool badChannel( float value ) {
  return ( floatBitsToUint( value ) & 0x7f800000u ) == 0x7f800000u || value < -0.01 || value > BRIGHTEST;
}

bvec3 badChannels( vec3 colour ) {
  return bvec3( badChannel( colour.r ), badChannel( colour.g ), badChannel( colour.b ) );
}
`;

const FILTER = /* glsl */ `
uniform sampler2D tSrc;
uniform vec2 uTexel;
uniform vec2 uScale;
uniform float uThreshold;
uniform float uKnee;
${BAD_PIX_GLSL}

vec3 brightPart( vec2 at ) {
  vec3 colour = textureLod( tSrc, at, 0.0 ).rgb;
  if ( any( badChannels( colour ) ) ) return vec3( 0.0 );
  colour = max( colour, 0.0 );
  colour *= min( 1.0, ${GLOW_CAP.toFixed(1)} / max( lumaOf( colour ), 0.0001 ) );
  float luma = lumaOf( colour );
  float knee = clamp( luma - uThreshold + uKnee, 0.0, 2.0 * uKnee );
  knee = knee * knee / ( 4.0 * uKnee + 0.0001 );
  return colour * max( knee, luma - uThreshold ) / max( luma, 0.0001 );
}

void main() {
  vec2 at = vUv * uScale;
  vec2 rising = 0.5 * uTexel;
  vec2 falling = vec2( rising.x, - rising.y );
  vec3 sum = brightPart( at + rising ) + brightPart( at - rising ) + brightPart( at + falling ) + brightPart( at - falling );
  outColour = vec4( 0.25 * sum, 1.0 );
}
`;

// A nine-tap Gaussian in five reads: linear filtering weighs each pair.
const BLUR = /* glsl */ `
uniform sampler2D tSrc;
uniform vec2 uDelta;

vec3 pairAt( float taps ) {
  return texture( tSrc, vUv + uDelta * taps ).rgb + texture( tSrc, vUv - uDelta * taps ).rgb;
}

void main() {
  vec3 centre = texture( tSrc, vUv ).rgb;
  outColour = vec4( 0.2270270270 * centre + 0.3162162162 * pairAt( 1.3846153846 ) + 0.0702702703 * pairAt( 3.2307692308 ), 1.0 );
}
`;

const SUM = /* glsl */ `
uniform sampler2D t0, t1, t2, t3;
uniform vec4 uW;
uniform float uStrength;

void main() {
  vec3 sum = texture( t0, vUv ).rgb * uW.x + texture( t1, vUv ).rgb * uW.y;
  #if LEVELS > 2
    sum += texture( t2, vUv ).rgb * uW.z;
  #endif
  #if LEVELS > 3
    sum += texture( t3, vUv ).rgb * uW.w;
  #endif
  outColour = vec4( sum * uStrength, 1.0 );
}
`;

const noTexture = (): IUniform<Texture | null> => ({ value: null });

export class GlowChain {
  readonly bright = passTarget();
  /** The result of the horizontal and of the vertical blur, per level. */
  readonly levels: readonly { h: WebGLRenderTarget; v: WebGLRenderTarget }[];

  private readonly filter = new ScreenPass(
    { name: 'CorvenaBrilhoFiltro', fragment: FILTER },
    {
      tSrc: noTexture(),
      uTexel: { value: new Vector2() },
      uScale: { value: new Vector2(1, 1) },
      uThreshold: { value: GLOW.threshold },
      uKnee: { value: GLOW.knee },
    },
  );
  private readonly blur = new ScreenPass(
    { name: 'CorvenaBrilhoDesfoque', fragment: BLUR },
    { tSrc: noTexture(), uDelta: { value: new Vector2() } },
  );
  private readonly comp: ScreenPass<{ uW: IUniform<Vector4>; uStrength: IUniform<number> }>;

  constructor(private readonly shape: GlowShape) {
    const [w0, w1, w2 = 0, w3 = 0] = shape.weights;
    this.levels = shape.weights.map(() => ({ h: passTarget(), v: passTarget() }));
    this.comp = new ScreenPass(
      { name: 'CorvenaBrilhoSoma', fragment: SUM, defines: { LEVELS: this.levels.length } },
      {
        ...Object.fromEntries(this.levels.map(({ v }, level) => [`t${level}`, { value: v.texture }])),
        uW: { value: new Vector4(w0, w1, w2, w3) },
        uStrength: { value: 1 },
      },
    );
  }

  /** The sum takes the place of the first horizontal blur, which is spent by then. */
  get texture(): Texture {
    return this.levels[0].h.texture;
  }

  get passes(): ScreenPass[] {
    return [this.filter, this.blur, this.comp];
  }

  /** The picture fills `width` × `height` of a source texture that may be larger. */
  setSize(width: number, height: number, textureWidth: number, textureHeight: number): void {
    const { div } = this.shape;
    this.filter.uniforms.uTexel.value.set(div / 2 / textureWidth, div / 2 / textureHeight);
    this.filter.uniforms.uScale.value.set(width / textureWidth, height / textureHeight);
    let levelWidth = scaledSize(width, 1 / div);
    let levelHeight = scaledSize(height, 1 / div);
    this.bright.setSize(levelWidth, levelHeight);
    for (const { h, v } of this.levels) {
      h.setSize(levelWidth, levelHeight);
      v.setSize(levelWidth, levelHeight);
      levelWidth = scaledSize(levelWidth, 0.5);
      levelHeight = scaledSize(levelHeight, 0.5);
    }
  }

  render(engine: WebGLRenderer, scene: Texture, strength: number): void {
    this.filter.uniforms.tSrc.value = scene;
    this.filter.draw(engine, this.bright);
    let source = this.bright;
    for (let nth = 0; nth < this.levels.length; nth++) {
      const { h, v } = this.levels[nth];
      // A step down reads whole texels of its source, which are half texels of this level.
      const stepsDown = source.width > h.width + 1;
      this.blurInto(engine, h, source, (stepsDown ? 1 : GLOW.reach) / source.width, 0);
      this.blurInto(engine, v, h, 0, GLOW.reach / h.height);
      source = v;
    }
    this.comp.uniforms.uStrength.value = strength;
    this.comp.draw(engine, this.levels[0].h);
  }

  dispose(): void {
    this.bright.dispose();
    for (const { h, v } of this.levels) {
      h.dispose();
      v.dispose();
    }
    for (const pass of this.passes) pass.dispose();
  }

  private blurInto(
    engine: WebGLRenderer,
    target: WebGLRenderTarget,
    source: WebGLRenderTarget,
    du: number,
    dv: number,
  ): void {
    this.blur.uniforms.tSrc.value = source.texture;
    this.blur.uniforms.uDelta.value.set(du, dv);
    this.blur.draw(engine, target);
  }
}
