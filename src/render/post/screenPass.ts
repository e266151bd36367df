/** What the passes of the post chain are made of: a full-screen shader and a half-float target to draw it into. */
import {
  BufferGeometry,
  Float32BufferAttribute,
  GLSL3,
  HalfFloatType,
  type IUniform,
  Mesh,
  NoBlending,
  OrthographicCamera,
  RawShaderMaterial,
  type RenderTargetOptions,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';

export interface PassShader {
  name: string;
  /** Reads `vUv` and writes `outColour`. */
  fragment: string;
  defines?: Record<string, string | number>;
}

const VERTEX = /* glsl */ `
in vec3 position;
in vec2 uv;
out vec2 vUv;

void main() {
  vUv = uv;
  gl_Position = vec4( position.xy, 0.0, 1.0 );
}
`;

const FRAGMENT_PRELUDE = /* glsl */ `
precision highp float;
precision highp int;
precision highp sampler2D;
in vec2 vUv;
out vec4 outColour;

float lumaOf( vec3 colour ) {
  return dot( colour, vec3( 0.2126, 0.7152, 0.0722 ) );
}

// Interleaved gradient noise: neighbours differ as much as they can, so a small blur removes it.
float pixelNoise( vec2 pixel ) {
  return fract( 52.9829189 * fract( dot( pixel, vec2( 0.06711056, 0.00583715 ) ) ) );
}
`;

const passCamera = new OrthographicCamera();

/** One triangle that covers the screen. */
function screenTriangle(): BufferGeometry {
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute([-1, 3, 0, -1, -1, 0, 3, -1, 0], 3))
    .setAttribute('uv', new Float32BufferAttribute([0, 2, 0, 0, 2, 0], 2));
}

/** The material is raw, so its program is the same for every target and can be compiled ahead for any of them. */
export class ScreenPass<Uniforms extends Record<string, IUniform> = Record<string, IUniform>> {
  readonly mesh: Mesh<BufferGeometry, RawShaderMaterial>;

  constructor(
    { name, fragment, defines = {} }: PassShader,
    readonly uniforms: Uniforms,
  ) {
    const material = new RawShaderMaterial({
      name,
      defines,
      uniforms,
      glslVersion: GLSL3,
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT_PRELUDE + fragment,
      blending: NoBlending,
      depthTest: false,
      depthWrite: false,
    });
    this.mesh = new Mesh(screenTriangle(), material);
    this.mesh.frustumCulled = false;
  }

  /** Null is the canvas. The target is cleared first, which spares a tiled GPU loading its old pixels. */
  draw(engine: WebGLRenderer, target: WebGLRenderTarget | null): void {
    engine.setRenderTarget(target);
    if (!engine.autoClear) engine.clear();
    engine.render(this.mesh, passCamera);
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

export function passTarget(options?: RenderTargetOptions): WebGLRenderTarget {
  return new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false, ...options });
}

/** A share of a size, in whole pixels and never none. */
export function scaledSize(pixels: number, factor: number): number {
  return Math.max(1, Math.round(pixels * factor));
}
