/**
 * What paint, glass and chrome reflect: small scenes of glowing panels, baked once into prefiltered maps.
 * Colours above 1 are light intensities.
 */
import {
  BackSide,
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Material,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  PMREMGenerator,
  Scene,
  type Side,
  SphereGeometry,
  type Texture,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { withFlatWorld } from '@/render/bend/worldBend';
import { allowSmallEnv, envFilterMaterials, reuseEnv } from '@/render/engineInternals';
import { settledWithin } from '@/render/warmup/timeLimit';

const BAKE = { sigma: 0.02, near: 0.1, far: 100, compileLimitMs: 4000 } as const;
/**
 * The side of every map on the low tier. The number of a map's levels is compiled into whatever reads it, so maps of
 * several sizes would need each shader several times; on the other tiers all of them have the library's least, 256.
 */
export const LOW_ENV_TEXELS = 64;
/** Texels of the night's map by device, and how strongly the scene takes it. */
export const NIGHT_ENV = { touchTexels: 128, texels: 256, intensity: 0.85 } as const;
const DOME_RADIUS = 50;
const NIGHT_SKY = { horizon: 0x1c2440, zenith: 0x020308, ground: 0x07080b, riseRate: 2.5, fallRate: 5 } as const;
/**
 * Soft light from the city behind the camera and from the haze it lights ahead. Neither the moon nor a lamp reaches the
 * sides of things that a driver sees, and black paint shows only what it mirrors.
 */
const CITY_GLOWS = [
  { from: new Vector3(0.25, 0.45, 1).normalize(), colour: new Color(0.62, 0.56, 0.56), tightness: 4 },
  { from: new Vector3(0, 1, -0.55).normalize(), colour: new Color(0.34, 0.42, 0.66), tightness: 9 },
] as const;
const TURN = Math.PI * 2;

const SHOWROOM_STRIPS = [
  { width: 34, height: 2.4, angle: 0.35, radius: 40, y: 10 },
  { width: 26, height: 2, angle: 2.6, radius: 42, y: 22 },
  { width: 30, height: 1.8, angle: -1.9, radius: 44, y: 34 },
] as const;

type Triple = readonly [number, number, number];

const STUDIO = { background: 0x0a0812, floor: 0x15111f, size: 256, sigma: 0.03 } as const;
// biome-ignore format: a table
const STUDIO_PANELS = [
  { width: 7,  height: 4,   colour: [1, 0.86, 0.68],    intensity: 7,   at: [5, 8, 6],     key: true },
  { width: 10, height: 1.4, colour: [0.62, 0.32, 1],    intensity: 1.8, at: [-7, 1.2, -8], key: false },
  { width: 1,  height: 7,   colour: [0.35, 0.85, 1],    intensity: 0.7, at: [-9, 1, 3],    key: false },
  { width: 16, height: 3,   colour: [0.28, 0.24, 0.42], intensity: 0.4, at: [0, 2, 12],    key: false },
] as const;
// biome-ignore format: a table
const STUDIO_RING = { count: 26, radius: 14, intensity: 2.2, colours: [[1, 0.75, 0.45], [0.7, 0.45, 1], [0.45, 0.8, 1]] } as const;

function light(red: number, green: number, blue: number, side: Side = DoubleSide): MeshBasicMaterial {
  return new MeshBasicMaterial({ color: new Color(red, green, blue), side });
}

/** A panel on a circle around the vertical axis, facing that axis. */
function ringPanel(
  material: Material,
  place: { width: number; height: number; angle: number; radius: number; y: number },
): Mesh {
  const panel = new Mesh(new PlaneGeometry(place.width, place.height), material);
  panel.position.set(Math.cos(place.angle) * place.radius, place.y, Math.sin(place.angle) * place.radius);
  panel.lookAt(0, place.y, 0);
  return panel;
}

function nightDome(): Mesh {
  const geometry = new SphereGeometry(DOME_RADIUS, 32, 16);
  const { position } = geometry.attributes;
  const zenith = new Color(NIGHT_SKY.zenith);
  const ground = new Color(NIGHT_SKY.ground);
  const colour = new Color();
  const glow = new Color();
  const direction = new Vector3();
  const colours: number[] = [];
  for (let vertex = 0; vertex < position.count; vertex++) {
    const height = position.getY(vertex) / DOME_RADIUS;
    colour.set(NIGHT_SKY.horizon);
    if (height >= 0) colour.lerp(zenith, Math.min(1, NIGHT_SKY.riseRate * height));
    else colour.lerp(ground, Math.min(1, -NIGHT_SKY.fallRate * height));
    direction.fromBufferAttribute(position, vertex).normalize();
    for (const { from, colour: light, tightness } of CITY_GLOWS) {
      colour.add(glow.copy(light).multiplyScalar(Math.max(0, direction.dot(from)) ** tightness));
    }
    colours.push(colour.r, colour.g, colour.b);
  }
  geometry.setAttribute('color', new Float32BufferAttribute(colours, 3));
  return new Mesh(geometry, new MeshBasicMaterial({ vertexColors: true, side: BackSide }));
}

function nightCityScene(): Scene {
  const scene = new Scene().add(nightDome());

  const windows = light(9, 6.2, 3.2);
  for (const ring of [-1, 1]) {
    for (let n = 0; n < 14; n++) {
      const panel = ringPanel(windows, {
        width: 2.2,
        height: 0.6,
        angle: (n / 14) * TURN,
        radius: 30,
        y: 14 + 3 * ring + (n % 3),
      });
      panel.lookAt(0, 0, 0);
      scene.add(panel);
    }
  }

  const sodium = light(2.4, 1.6, 0.7);
  const mercury = light(0.8, 1.3, 2.2);
  for (let n = 0; n < 90; n++) {
    const place = { width: 1.4, height: 0.9, angle: Math.random() * TURN, radius: 45, y: 1 + 9 * Math.random() };
    scene.add(ringPanel(Math.random() < 0.7 ? sodium : mercury, place));
  }

  const ceilingStrip = new Mesh(new PlaneGeometry(40, 3).rotateX(Math.PI / 2), light(1.6, 1.8, 2.4));
  ceilingStrip.position.y = 38;
  const moon = new Mesh(new CircleGeometry(2.2, 24), light(6, 6.2, 7));
  moon.position.set(-18, 26, -36);
  moon.lookAt(0, 0, 0);
  return scene.add(ceilingStrip, moon);
}

function showroomScene(): Scene {
  const halfDome = (from: number) => new SphereGeometry(DOME_RADIUS, 32, 8, 0, TURN, from, Math.PI / 2);
  const horizon = new CylinderGeometry(DOME_RADIUS, DOME_RADIUS, 2.4, 64, 1, true).translate(0, 1.2, 0);
  const floor = new Mesh(halfDome(Math.PI / 2), light(0.01, 0.011, 0.015, BackSide));
  const sky = new Mesh(halfDome(0), light(0.16, 0.19, 0.25, BackSide));
  // The band has the dome's radius, and the dome's flat facets would cover it.
  sky.material.depthWrite = false;
  const scene = new Scene().add(floor, sky, new Mesh(horizon, light(2.6, 2.9, 3.3, BackSide)));

  const softbox = light(3.8, 3.9, 4.3);
  for (const strip of SHOWROOM_STRIPS) scene.add(ringPanel(softbox, strip));

  const lamps = [light(1.6, 2.8, 5), light(5, 3.2, 1.4)];
  for (let n = 0; n < 90; n++) {
    scene.add(
      ringPanel(lamps[n % 2], { width: 0.55, height: 0.38, angle: (n / 90) * TURN, radius: 43, y: 1 + ((7 * n) % 4) }),
    );
  }
  return scene;
}

function disposeGeometries(scene: Scene): void {
  scene.traverse((node) => {
    if (node instanceof Mesh) node.geometry.dispose();
  });
}

/** One mesh per material, so that each face of the bake takes a handful of draws. What cannot be merged comes back as it is. */
export function mergeEnvScene(scene: Scene): Scene {
  scene.updateMatrixWorld(true);
  const copies = new Map<Material, BufferGeometry[]>();
  for (const child of scene.children) {
    if (!(child instanceof Mesh && child.material instanceof Material)) return scene;
    const group = copies.get(child.material) ?? [];
    group.push(child.geometry.clone().applyMatrix4(child.matrixWorld));
    copies.set(child.material, group);
  }
  const merged = new Scene();
  for (const [material, group] of copies) {
    const geometry = group.length === 1 ? group[0] : mergeGeometries(group);
    if (!geometry) return scene;
    merged.add(new Mesh(geometry, material));
  }
  disposeGeometries(scene);
  return merged;
}

function envGenerator(engine: WebGLRenderer, size: number): PMREMGenerator {
  const generator = new PMREMGenerator(engine);
  if (size === LOW_ENV_TEXELS) allowSmallEnv(engine, generator, size);
  return generator;
}

/** Leaves nothing of the scene or the generator on the GPU. */
function bakeOnce(scene: Scene, size: number, generator: PMREMGenerator, sigma: number): WebGLRenderTarget {
  const baked = withFlatWorld(() => generator.fromScene(scene, sigma, BAKE.near, BAKE.far, { size }));
  generator.dispose();
  disposeGeometries(scene);
  scene.traverse((node) => {
    if (node instanceof Mesh && node.material instanceof Material) node.material.dispose();
  });
  return baked;
}

/** The map lasts until it is disposed: a GPU that was lost comes back without it, and it is baked again. */
export function bakeEnv(
  engine: WebGLRenderer,
  scene: Scene,
  size: number,
  generator = envGenerator(engine, size),
  sigma: number = BAKE.sigma,
): Texture {
  const baked = bakeOnce(scene, size, generator, sigma);
  const { texture } = baked;
  const bakeAgain = () => bakeOnce(scene, size, reuseEnv(envGenerator(engine, size), baked), sigma);
  engine.domElement.addEventListener('webglcontextrestored', bakeAgain);
  // Disposing a target's texture frees nothing by itself.
  const freeTarget = (): void => {
    engine.domElement.removeEventListener('webglcontextrestored', bakeAgain);
    texture.removeEventListener('dispose', freeTarget);
    baked.dispose();
  };
  texture.addEventListener('dispose', freeTarget);
  return texture;
}

/** Lets the driver compile the bake's shaders in the background, so that the bake does not stall on them. */
async function compileBake(
  engine: WebGLRenderer,
  scene: Scene,
  generator: PMREMGenerator,
  size: number,
): Promise<void> {
  const camera = new PerspectiveCamera(90, 1, BAKE.near, BAKE.far);
  const box = new BoxGeometry();
  const filters = new Scene().add(
    ...envFilterMaterials(generator, size, BAKE.sigma).map((filter) => new Mesh(box, filter)),
  );
  // Programs for an off-screen target differ from those for the canvas.
  const offScreen = new WebGLRenderTarget();
  const previous = engine.getRenderTarget();
  let compiled: Promise<unknown>;
  try {
    engine.setRenderTarget(offScreen);
    compiled = Promise.all([engine.compileAsync(scene, camera), engine.compileAsync(filters, camera)]);
  } finally {
    engine.setRenderTarget(previous);
    offScreen.dispose();
    box.dispose();
  }
  await compiled;
}

/** The environment of the game scene. */
export async function bakeNightEnv(engine: WebGLRenderer, size = 256): Promise<Texture> {
  const scene = mergeEnvScene(nightCityScene());
  const generator = envGenerator(engine, size);
  await settledWithin(compileBake(engine, scene, generator, size), BAKE.compileLimitMs);
  return bakeEnv(engine, scene, size, generator);
}

/** The brighter room that chrome paint reflects. */
export function bakeShowroomEnv(engine: WebGLRenderer, size = 128): Texture {
  return bakeEnv(engine, mergeEnvScene(showroomScene()), size);
}

function studioScene(keyBrightness: number): Scene {
  const floor = new Mesh(
    new PlaneGeometry(40, 40).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ color: STUDIO.floor }),
  );
  floor.position.y = -3;
  const scene = new Scene().add(floor);
  const addPanel = (width: number, height: number, colour: Triple, intensity: number, at: Triple): void => {
    const panel = new Mesh(new PlaneGeometry(width, height), light(...colour));
    panel.material.color.multiplyScalar(intensity);
    panel.position.set(...at);
    panel.lookAt(0, 0, 0);
    scene.add(panel);
  };
  for (const { width, height, colour, intensity, at, key } of STUDIO_PANELS) {
    addPanel(width, height, colour, key ? intensity * keyBrightness : intensity, at);
  }
  const { count, radius, intensity, colours } = STUDIO_RING;
  for (let n = 0; n < count; n++) {
    const angle = (n / count) * TURN + 0.3;
    const at = [radius * Math.cos(angle), -0.6 + 0.35 * (n % 4), radius * Math.sin(angle)] as const;
    addPanel(0.5, 0.35, colours[n % colours.length], intensity, at);
  }
  scene.background = new Color(STUDIO.background);
  return scene;
}

/** What the things on a menu's small stage reflect. Disposing the texture frees its target too. */
export function studioEnvScene(engine: WebGLRenderer, keyBrightness = 1): Texture {
  return bakeEnv(engine, studioScene(keyBrightness), STUDIO.size, undefined, STUDIO.sigma);
}
