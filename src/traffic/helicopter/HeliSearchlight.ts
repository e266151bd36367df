/** The helicopter's searchlight, painted and not lit: a hazy cone, a pool on the road and a flare at the lamp. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  type Camera,
  Color,
  CylinderGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Group,
  Mesh,
  MeshBasicMaterial,
  ShaderMaterial,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { ignoringForks, NO_FORK_SIDE } from '@/render/bend/ignoreForks';
import { radialSpriteStrip, type Stops } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';

const BEAM = { offBelow: 0.003, halfAngle: 0.05, shortestM: 0.5, narrowestM: 1.8, widestM: 4.2 } as const;
/** Seen from inside, the haze would white out the picture: it keeps `inside` of its strength there. */
const CONE = { strength: 0.18, inside: 0.12, skinM: 1, fullFromM: 14, order: 3 } as const;
/** In radii of the beam. A flatter beam throws a longer pool. */
const POOL = { y: 0.04, halfWidth: 1.2, mostHalfLength: 1.8, flattest: 0.25, strength: 0.42, order: 4 } as const;
const FLARE = { strength: 0.6, most: 1.1, leastFade: 0.35 } as const;
const TINT = { cone: new Color(1, 0.96, 0.86), pool: new Color(1, 0.95, 0.84), flare: new Color(1, 0.96, 0.88) };

const SPRITE_PX = 128;
/** Opacity by share of the radius, for the pool and for the flare. They end in a curve, or the eye would find the rim. */
// biome-ignore format: one sprite per line
const SPRITES: readonly Stops[] = [
  [[0, 1], [0.35, 0.75], [0.7, 0.25], [0.8, 0.12], [0.9, 0.035], [1, 0]],
  [[0, 1], [0.2, 0.6],   [0.5, 0.12], [0.65, 0.05], [0.8, 0.015], [1, 0]],
];
const QUAD = { across: [-1, 1, 1, -1], along: [-1, -1, 1, 1], corners: 4 } as const;
const DOWN = new Vector3(0, -1, 0);

const CONE_VERTEX = /* glsl */ `
#include <common>
varying float vAlong;
varying float vEdge;

void main() {
  vec4 world = modelMatrix * vec4( position, 1.0 );
  #ifdef WORLD_BEND
    world.xyz = applyBendSide( world.xyz, ${NO_FORK_SIDE} );
  #endif
  vec4 seen = viewMatrix * world;
  vAlong = - position.y;
  vEdge = abs( dot( normalize( normalMatrix * normal ), normalize( - seen.xyz ) ) );
  gl_Position = projectionMatrix * seen;
}`;

// Antialiasing evaluates the varyings just outside the triangle too, where they leave their range.
const CONE_FRAGMENT = /* glsl */ `
uniform vec3 uColor;
uniform float uIntensity;
varying float vAlong;
varying float vEdge;

void main() {
  float edge = clamp( vEdge, 0.0, 1.0 );
  float along = clamp( vAlong, 0.0, 1.0 );
  float core = edge * smoothstep( 0.15, 1.0, edge );
  float fade = mix( 1.0, 0.35, along ) * smoothstep( 0.0, 0.06, along ) * ( 1.0 - 0.6 * smoothstep( 0.85, 1.0, along ) );
  gl_FragColor = vec4( uColor * core * fade * uIntensity, 1.0 );
}`;

const ADDED_LIGHT = { blending: AdditiveBlending, transparent: true, depthWrite: false } as const;

const coneGeometry = once(() => new CylinderGeometry(0.02, 1, 1, 18, 1, true).translate(0, -0.5, 0));
const spotTexture = once(() =>
  dataTexture(radialSpriteStrip(SPRITE_PX, SPRITES), SPRITES.length * SPRITE_PX, SPRITE_PX),
);

function buildCone(): Mesh<BufferGeometry, ShaderMaterial> {
  const uniforms = { uColor: { value: TINT.cone }, uIntensity: { value: 0 } };
  const material = new ShaderMaterial({
    ...ADDED_LIGHT,
    uniforms,
    vertexShader: CONE_VERTEX,
    fragmentShader: CONE_FRAGMENT,
  });
  const cone = new Mesh(coneGeometry(), material);
  cone.renderOrder = CONE.order;
  cone.frustumCulled = false;
  return cone;
}

/** Two quads in one draw: the pool, then the flare. */
function buildSpot(): Mesh<BufferGeometry, MeshBasicMaterial> {
  const perFrame = () => new BufferAttribute(new Float32Array(2 * QUAD.corners * 3), 3).setUsage(DynamicDrawUsage);
  const uv = new Float32Array([0, 0, 0.5, 0, 0.5, 1, 0, 1, 0.5, 0, 1, 0, 1, 1, 0.5, 1]);
  const geometry = new BufferGeometry()
    .setAttribute('position', perFrame())
    .setAttribute('color', perFrame())
    .setAttribute('uv', new BufferAttribute(uv, 2))
    .setIndex([0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7]);
  const material = new MeshBasicMaterial({
    ...ADDED_LIGHT,
    map: spotTexture(),
    vertexColors: true,
    fog: false,
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  const spot = new Mesh(geometry, ignoringForks(material));
  spot.renderOrder = POOL.order;
  spot.frustumCulled = false;
  return spot;
}

const direction = new Vector3();
const toCamera = new Vector3();
const centre = new Vector3();
const across = new Vector3();
const along = new Vector3();
const corner = new Vector3();

export class HeliSearchlight {
  readonly group = new Group();
  /** Too many transparent pixels for a weak device. */
  readonly cone: Mesh<BufferGeometry, ShaderMaterial> | null;
  readonly spot = buildSpot();

  /** `halfAngle` is how wide the beam opens, in radians. */
  constructor(
    lite: boolean,
    private readonly halfAngle: number = BEAM.halfAngle,
  ) {
    this.cone = lite ? null : buildCone();
    this.group.add(this.spot);
    if (this.cone) this.group.add(this.cone);
  }

  /** `target` lies on the road. `intensity` is how far the lamp is on, and `fade` how near it is; both 0 to 1. */
  update(lamp: Vector3, target: Vector3, intensity: number, camera: Camera, fade: number): void {
    this.group.visible = intensity > BEAM.offBelow;
    if (!this.group.visible) return;
    const length = Math.max(BEAM.shortestM, direction.subVectors(target, lamp).length());
    const radius = clamp(Math.tan(this.halfAngle) * length, BEAM.narrowestM, BEAM.widestM);
    direction.normalize();
    toCamera.subVectors(camera.position, lamp);
    this.placeCone(lamp, length, radius, intensity * fade);
    this.placePool(target, radius, intensity * fade);
    this.placeFlare(lamp, camera, intensity * Math.max(FLARE.leastFade, fade));
    const { position, color } = this.spot.geometry.attributes;
    position.needsUpdate = color.needsUpdate = true;
  }

  dispose(): void {
    this.cone?.material.dispose();
    this.spot.material.dispose();
    this.spot.geometry.dispose();
  }

  private placeCone(lamp: Vector3, length: number, radius: number, level: number): void {
    const { cone } = this;
    if (!cone) return;
    cone.position.copy(lamp);
    cone.quaternion.setFromUnitVectors(DOWN, direction);
    cone.scale.set(radius, length, radius);
    const alongM = clamp(toCamera.dot(direction), 0, length);
    const offAxisM = corner.copy(toCamera).addScaledVector(direction, -alongM).length();
    const outside = smoothstep(0, CONE.fullFromM, offAxisM - (alongM / length) * radius - CONE.skinM);
    cone.material.uniforms.uIntensity.value = CONE.strength * level * lerp(CONE.inside, 1, outside);
  }

  private placePool(target: Vector3, radius: number, level: number): void {
    const heading = Math.atan2(direction.x, direction.z);
    const halfLength = Math.min(POOL.mostHalfLength, POOL.halfWidth / Math.max(POOL.flattest, -direction.y));
    across.set(Math.cos(heading), 0, -Math.sin(heading)).multiplyScalar(POOL.halfWidth * radius);
    along.set(Math.sin(heading), 0, Math.cos(heading)).multiplyScalar(-halfLength * radius);
    centre.copy(target).setY(POOL.y);
    this.writeQuad(0, TINT.pool, POOL.strength * level);
  }

  /** The flare grows as the beam swings toward the camera. */
  private placeFlare(lamp: Vector3, camera: Camera, level: number): void {
    const facing = Math.max(0, toCamera.normalize().dot(direction));
    const halfSize = 0.5 + facing ** 6;
    across.set(halfSize, 0, 0).applyQuaternion(camera.quaternion);
    along.set(0, halfSize, 0).applyQuaternion(camera.quaternion);
    centre.copy(lamp);
    this.writeQuad(1, TINT.flare, Math.min(FLARE.most, FLARE.strength * (1 + facing ** 4) * level));
  }

  private writeQuad(quad: number, tint: Color, level: number): void {
    const { position, color } = this.spot.geometry.attributes;
    for (let i = 0; i < QUAD.corners; i++) {
      corner.copy(centre).addScaledVector(across, QUAD.across[i]).addScaledVector(along, QUAD.along[i]);
      position.setXYZ(quad * QUAD.corners + i, corner.x, corner.y, corner.z);
      color.setXYZ(quad * QUAD.corners + i, tint.r * level, tint.g * level, tint.b * level);
    }
  }
}
