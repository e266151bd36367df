/**
 * Fine grains over the road that light up only inside the headlights' cone, each stretched along its path on screen.
 */
import { AdditiveBlending, BufferGeometry, Color, Points, ShaderMaterial, Vector2, Vector4 } from 'three';
import { randRange, smoothstep } from '@/base/maths';
import { markRange, particleScales } from '@/render/effects/particles';
import { dynamicAttribute, unculled } from '@/render/effects/pools/ParticlePool';
import { gfxMicro, gfxTier } from '@/render/quality/gfxOptions';
import { BEND_UNIFORMS } from '../../bend/worldBend';

/** What rushes past the car is born beyond `farZ`, and again once it has passed the camera at `nearZ`. */
export const RUSH = { farZ: -55, nearZ: 8 } as const;

/**
 * Grains are reborn up to `bornWithinM` beyond the far end, between z = -75 and -55, so that those
 * which leave together do not return as one wall.
 */
const GRAIN = { sizeM: 0.045, asideM: 5.2, lowestY: 0.0275, highestY: 1.21, bornWithinM: 20 } as const;
/**
 * The blur is the way covered in `exposureS`: 0.3 m at speed 30, and the cap of 0.6 m from speed
 * 60 on.
 */
const DUST = { fromSpeed: 15, fullAtSpeed: 60, brightness: 0.7, exposureS: 0.01, longestBlurM: 0.6 } as const;

/**
 * The beam is judged before the bend is applied, so its cone is that of a flat road: 10 m ahead it
 * is full within 3.4 m of `uCarX` and gone beyond 5.8 m. With `uPx` at 400, a grain 18 m away
 * truly covers 1 pixel, so it is drawn at 1.5 with two thirds of its light. Grains that are too
 * faint are put outside the clip volume, which spares their fragments.
 */
const VERTEX = /* glsl */ `
#include <common>
uniform float uA, uCarX, uLights, uPx, uMove;
uniform vec2 uHalf;
varying float vAlpha, vStretch;
varying vec2 vAlong;

const float SMALLEST_PX = 1.5;

float beamWeight( vec3 w ) {
  float ahead = - w.z;
  float inCone = 1.0 - smoothstep( 1.0 + 0.24 * max( ahead, 0.0 ), 2.0 + 0.38 * max( ahead, 0.0 ), abs( w.x - uCarX ) );
  float inReach = smoothstep( 2.5, 6.0, ahead ) * ( 1.0 - smoothstep( 16.0, 40.0, ahead ) );
  return uLights * inCone * inReach * ( 1.0 - smoothstep( 0.8, 1.9, w.y - 0.03 * ahead ) );
}

void main() {
  vec3 w = ( modelMatrix * vec4( position, 1.0 ) ).xyz;
  vAlpha = uA * beamWeight( w );
  #ifdef WORLD_BEND
    w = applyBend( w );
  #endif
  vec4 seen = viewMatrix * vec4( w, 1.0 );
  vec4 here = projectionMatrix * seen;
  vec4 next = projectionMatrix * viewMatrix * vec4( w + modelMatrix[ 2 ].xyz * uMove, 1.0 );

  // A grain smaller than a pixel would flicker: it is drawn larger and fainter.
  float truePx = ${GRAIN.sizeM} * uPx / max( 0.5, - seen.z );
  float drawnPx = clamp( truePx, SMALLEST_PX, 7.0 );
  vAlpha *= min( 1.0, truePx / SMALLEST_PX );

  vec2 path = ( next.xy / max( next.w, 0.5 ) - here.xy / max( here.w, 0.5 ) ) * uHalf;
  float pathPx = length( path );
  vAlong = pathPx > 0.01 ? path / pathPx : vec2( 0.0, 1.0 );
  vStretch = clamp( 1.0 + pathPx / drawnPx, 1.0, 2.2 );
  gl_PointSize = drawnPx * vStretch;
  gl_Position = vAlpha < 0.004 ? vec4( 2.0, 2.0, 2.0, 1.0 ) : here;
}`;

/**
 * The point grew by `vStretch` in both directions; scaling the distance across the path by the
 * same factor narrows it back into a streak. The light is all in the colour, so alpha stays 1 for
 * the additive blending.
 */
const FRAGMENT = /* glsl */ `
uniform vec3 uColor;
varying float vAlpha, vStretch;
varying vec2 vAlong;

void main() {
  vec2 q = vec2( gl_PointCoord.x - 0.5, 0.5 - gl_PointCoord.y );
  float radius = 2.0 * length( vec2( dot( q, vAlong ), dot( q, vec2( - vAlong.y, vAlong.x ) ) * vStretch ) );
  float cover = 1.0 - smoothstep( 0.0, 1.0, radius );
  gl_FragColor = vec4( uColor * cover * cover * vAlpha, 1.0 );
}`;

const viewport = new Vector4();

export class HeadlightDust {
  carX = 0;
  lights = true;
  readonly points: Points<BufferGeometry, ShaderMaterial>;
  private readonly grains;
  /**
   * The material holds this same object, so setting a `value` here is enough to reach the shader.
   */
  private readonly uniforms = {
    ...BEND_UNIFORMS,
    uA: { value: 0 },
    uCarX: { value: 0 },
    uLights: { value: 1 },
    /** Pixels that a metre covers at a metre's distance, and half the view in pixels. */
    uPx: { value: 400 },
    uHalf: { value: new Vector2(400, 300) },
    uMove: { value: 0 },
    uColor: { value: new Color(1, 0.72, 0.44) },
  };

  constructor(count: number) {
    const { uniforms } = this;
    this.grains = dynamicAttribute(count, 3);
    for (let grain = 0; grain < count; grain++)
      this.scatter(grain, randRange(RUSH.farZ - GRAIN.bornWithinM, RUSH.nearZ));
    const material = new ShaderMaterial({
      uniforms,
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
    });
    this.points = unculled(new Points(new BufferGeometry().setAttribute('position', this.grains), material));
    // Runs right before the draw, since pixel sizes depend on the viewport and camera in use. A
    // view 600 pixels high with a 90° field of view gives 300 × 1 = 300 pixels for a metre at one
    // metre.
    this.points.onBeforeRender = (renderer, _scene, camera) => {
      const { width, height } = renderer.getCurrentViewport(viewport);
      uniforms.uHalf.value.set(width / 2, height / 2);
      uniforms.uPx.value = (height / 2) * camera.projectionMatrix.elements[5];
    };
  }

  update(dt: number, speed: number): void {
    const { grains, uniforms, points } = this;
    // Grains beyond the draw range move too, so they are already spread out when a higher particle
    // level shows them.
    for (let grain = 0; grain < grains.count; grain++) {
      const z = grains.getZ(grain) + speed * dt;
      if (z > RUSH.nearZ) this.scatter(grain, RUSH.farZ - randRange(0, GRAIN.bornWithinM));
      else grains.setZ(grain, z);
    }

    const scales = particleScales();
    uniforms.uA.value = smoothstep(DUST.fromSpeed, DUST.fullAtSpeed, speed) * DUST.brightness * scales.bright;
    uniforms.uCarX.value = this.carX;
    uniforms.uLights.value = this.lights ? 1 : 0;
    uniforms.uMove.value = Math.min(DUST.longestBlurM, DUST.exposureS * speed);

    // At the low level, 100 grains become 30. A hidden frame marks nothing for upload, and the
    // next visible one catches up by marking the whole drawn stretch.
    const drawn = Math.round(grains.count * scales.count);
    points.geometry.setDrawRange(0, drawn);
    points.visible = uniforms.uA.value > 0 && this.lights && gfxTier() !== 'low' && !gfxMicro();
    if (points.visible) markRange(grains, 0, 3 * drawn);
  }

  /**
   * Only the birth is centred on `carX`: a grain keeps its x when the car moves aside later.
   */
  private scatter(grain: number, z: number): void {
    const x = this.carX + randRange(-GRAIN.asideM, GRAIN.asideM);
    this.grains.setXYZ(grain, x, randRange(GRAIN.lowestY, GRAIN.highestY), z);
  }
}
