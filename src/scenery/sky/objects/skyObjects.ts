/** Builds the things that every night has: dome, moon, stars, the far city, the haze before it and the ground below. */
import {
  BackSide,
  BufferGeometry,
  CircleGeometry,
  Color,
  CustomBlending,
  CylinderGeometry,
  Float32BufferAttribute,
  Material,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  type Object3D,
  OneFactor,
  Points,
  PointsMaterial,
  SphereGeometry,
  Sprite,
  SpriteMaterial,
  Vector3,
  ZeroFactor,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { hash2 } from '@/base/hashes';
import { clamp, lerp } from '@/base/maths';
import { distantWindowsTexture } from '@/render/textures/cityTextures';
import type { AmbienteLevel } from '@/scenery/ambiente';
import { BOX_FACE, innerFace, sizedBox } from '@/scenery/chunk/sizedBox';
import { afterChunk } from '@/scenery/materials/shaderEdits';
import { glowPoints } from '@/scenery/sky/effects/skyMaterials';
import { DEFAULT_MOON, IN_THE_SKY, PLAIN_NIGHT, SKY_LAYOUT, STAR_OPACITY, skyRange } from '@/scenery/sky/skyTuning';
import { brightStarTexture, moonDotTexture } from './skyTextures';

export type SkyMesh = Mesh<BufferGeometry, MeshBasicMaterial>;
export type StarCloud = Points<BufferGeometry, PointsMaterial>;

/** Dome and ground come after all that is solid: most of their pixels are hidden then, and cost nothing. */
const ORDER = { dome: 10, ground: 11, haze: 2 } as const;
/** The dome reaches 15° below the horizon, so that a crest never shows its rim. */
const DOME = { around: 24, down: 7, reach: (7 * Math.PI) / 12 } as const;
const HAZE = { radius: 590, fromY: -20, toY: 160, around: 16, up: 12 } as const;
/** The haze is as thick as this up to the horizon, and thins out above. */
const HAZE_ALPHA = { most: 0.92, clearAtY: 150, falloff: 1.8 } as const;
/** The windows are larger than life: at their true size they fall below a pixel and blur to brown. */
const SKYLINE = { towers: 70, depthM: 20, footY: -5, windowRepeatM: { across: 40, up: 80 } } as const;
/** What is drawn takes the place of what was there. */
const COVERS = { blendSrc: OneFactor, blendDst: ZeroFactor } as const;
/** Low blocks in an unbroken row before the towers, which would otherwise stand on nothing. */
const SPRAWL = { blocks: 56, toBearing: 1.35, distanceM: 640, widthM: 34, heightM: [11, 26] } as const;
/** Radians from the zenith. The stars reach down to the skyline, since the chase camera sees little above it. */
const STAR_BAND = { from: 0.08, to: 1.42 } as const;
const FAINTEST_STAR = 0.12;

// Towers on the diagonals stand just inside the reach of the world bend, which would stretch them in every curve.
const STANDS_STILL = 'vSkylineY = position.y;\ngl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);';
const DARK_FOOT = 'gl_FragColor.rgb *= mix(0.4, 1.0, smoothstep(-5.0, 28.0, vSkylineY));';

/** The sky surrounds the camera: testing it against the view would only cost time. */
function alwaysDrawn<T extends Object3D>(object: T, renderOrder = 0): T {
  return Object.assign(object, { frustumCulled: false, renderOrder });
}

/** Drawn at the far end of the depth buffer, it shows only where nothing stands, however deep a valley lies. */
export function asBackdrop(object: SkyMesh, renderOrder: number = ORDER.dome): SkyMesh {
  object.onBeforeRender = (engine) => engine.getContext().depthRange(1, 1);
  object.onAfterRender = (engine) => engine.getContext().depthRange(0, 1);
  return alwaysDrawn(object, renderOrder);
}

export function buildDome(): SkyMesh {
  const dome = new SphereGeometry(SKY_LAYOUT.domeRadius, DOME.around, DOME.down, 0, 2 * Math.PI, 0, DOME.reach);
  dome.setAttribute('color', new Float32BufferAttribute(3 * dome.getAttribute('position').count, 3));
  const material = new MeshBasicMaterial({ vertexColors: true, side: BackSide, fog: false, depthWrite: false });
  return asBackdrop(new Mesh(dome, material));
}

export function buildMoon(): Sprite {
  const color = new Color(...DEFAULT_MOON);
  const moon = new Sprite(new SpriteMaterial({ ...IN_THE_SKY, map: moonDotTexture(), color }));
  moon.position.set(...SKY_LAYOUT.moonAt);
  moon.scale.setScalar(PLAIN_NIGHT.moonScale);
  return alwaysDrawn(moon);
}

/** Dark land under everything, so that a high viaduct never looks down on the dome's rim. */
export function buildGround(): SkyMesh {
  const { radius, y, sides, color } = SKY_LAYOUT.ground;
  const disc = new CircleGeometry(radius, sides).rotateX(-Math.PI / 2).translate(0, y, 0);
  return asBackdrop(new Mesh(disc, new MeshBasicMaterial({ color, depthWrite: false })), ORDER.ground);
}

/** A ring of air before the skyline, thick at the ground and clear above. It takes its colour from the fog. */
export function buildHaze(): SkyMesh {
  const { radius, fromY, toY, around, up } = HAZE;
  const { most, clearAtY, falloff } = HAZE_ALPHA;
  const ring = new CylinderGeometry(radius, radius, toY - fromY, around, up, true).translate(0, (fromY + toY) / 2, 0);
  const position = ring.getAttribute('position');
  const color = new Float32BufferAttribute(4 * position.count, 4);
  for (let i = 0; i < position.count; i++) {
    color.setXYZW(i, 1, 1, 1, most * (1 - clamp(position.getY(i) / clearAtY, 0, 1)) ** falloff);
  }
  const material = new MeshBasicMaterial({ ...IN_THE_SKY, vertexColors: true, side: BackSide });
  return alwaysDrawn(new Mesh(ring.setAttribute('color', color), material), ORDER.haze);
}

function starCloud(count: number, material: PointsMaterial, place: (star: Vector3) => Vector3): StarCloud {
  const stars = Array.from({ length: count }, () => place(new Vector3()));
  return alwaysDrawn(new Points(new BufferGeometry().setFromPoints(stars), material));
}

/** Many faint stars and a few clear ones give the sky depth; all alike, they look like dust on the screen. */
export function starBrightness(star: number): number {
  return lerp(FAINTEST_STAR, 1, hash2(star, 1) ** 3);
}

export function buildStars(count: number): StarCloud {
  const look = { color: PLAIN_NIGHT.stars, size: 1.6, sizeAttenuation: false, opacity: STAR_OPACITY.small };
  const cloud = starCloud(count, new PointsMaterial({ ...IN_THE_SKY, ...look, vertexColors: true }), (star) => {
    const azimuth = skyRange(0, 2 * Math.PI);
    return star.setFromSphericalCoords(SKY_LAYOUT.starRadius, skyRange(STAR_BAND.from, STAR_BAND.to), azimuth);
  });
  const shades = Array.from({ length: count }, (_, star) => [1, 1, 1, starBrightness(star)]);
  cloud.geometry.setAttribute('color', new Float32BufferAttribute(shades.flat(), 4));
  return cloud;
}

/** Larger stars, low in the half of the sky that a driver sees. Only a themed night shows them. */
export function buildBright(count: number): StarCloud {
  const material = glowPoints(PLAIN_NIGHT.brightStars, 3.6, brightStarTexture());
  material.opacity = STAR_OPACITY.bright;
  const cloud = starCloud(count, material, (star) => {
    const azimuth = Math.PI + skyRange(-1.6, 1.6);
    return star.setFromSphericalCoords(SKY_LAYOUT.brightStarRadius, Math.PI / 2 - skyRange(0.1, 0.62), azimuth);
  });
  cloud.visible = false;
  return cloud;
}

function skylineMaterial(settings: MeshBasicMaterialParameters): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ color: new Color(...PLAIN_NIGHT.skyline), fog: false, ...settings });
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    Material.prototype.onBeforeCompile.call(this, shader, renderer);
    const varying = 'varying float vSkylineY;';
    const vertex = afterChunk(shader.vertexShader, 'common', varying);
    const fragment = afterChunk(shader.fragmentShader, 'common', varying);
    shader.vertexShader = afterChunk(vertex, 'project_vertex', STANDS_STILL);
    shader.fragmentShader = afterChunk(fragment, 'dithering_fragment', DARK_FOOT);
  };
  material.customProgramCacheKey = () => 'skyline';
  return material;
}

function sprawl() {
  const { blocks, toBearing, distanceM, widthM, heightM } = SPRAWL;
  return Array.from({ length: blocks }, (_, block) => ({
    width: widthM,
    height: lerp(heightM[0], heightM[1], hash2(block, 2)),
    bearing: lerp(-toBearing, toBearing, block / (blocks - 1)),
    distance: distanceM - (block % 2),
  }));
}

/** The city on the horizon: one mesh of towers, of which only the two faces that can be seen exist. */
export class Skyline {
  readonly mesh: SkyMesh;
  /** The blending changes nothing, but lets it share its program with the other: none is compiled in a race. */
  readonly solid = skylineMaterial({ map: distantWindowsTexture(), blending: CustomBlending, ...COVERS });
  /** What the towers wear in place of `solid` while the city fades away. */
  readonly faded = skylineMaterial({ map: this.solid.map, transparent: true });
  level: AmbienteLevel = 'full';
  private readonly towers = Array.from({ length: SKYLINE.towers }, () => ({
    width: skyRange(18, 50),
    height: skyRange(20, 110),
    bearing: skyRange(-1.25, 1.25),
    distance: skyRange(650, 760),
  }));

  constructor() {
    this.mesh = alwaysDrawn(new Mesh(this.buildTowers(), this.solid));
  }

  setLevel(level: AmbienteLevel): void {
    this.level = level;
    this.mesh.geometry.dispose();
    this.mesh.geometry = level === 'off' ? new BufferGeometry() : this.buildTowers();
  }

  setOpacity(opacity: number): void {
    this.faded.color.copy(this.solid.color);
    this.faded.opacity = opacity;
    this.mesh.material = opacity < 1 ? this.faded : this.solid;
    this.mesh.visible = opacity > 0.01;
  }

  private buildTowers(): BufferGeometry {
    const { depthM, footY, windowRepeatM } = SKYLINE;
    const standing = this.towers.filter((_, i) => this.level === 'full' || i % 2 === 0);
    const boxes = [...standing, ...sprawl()].map(({ width, height, bearing, distance }) => {
      const faces = BOX_FACE.pz | innerFace(bearing);
      const box = sizedBox(width, height, depthM, {
        faces,
        su: -windowRepeatM.across,
        sv: -windowRepeatM.up,
        uo: bearing,
      });
      return box.translate(Math.sin(bearing) * distance, footY + height / 2, -Math.cos(bearing) * distance);
    });
    return mergeGeometries(boxes);
  }
}
