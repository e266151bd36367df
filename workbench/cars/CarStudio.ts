// A photo studio for one car: long soft lights that show every dent in the paint, a floor, and named camera views. All
// scenes of single cars use it.
import {
  AdditiveBlending,
  BackSide,
  CircleGeometry,
  Color,
  DirectionalLight,
  DoubleSide,
  Fog,
  HemisphereLight,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  SphereGeometry,
  type Texture,
  type Vector3Tuple,
  type WebGLRenderer,
} from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { bakeEnv, bakeNightEnv, bakeShowroomEnv } from '@/render/surfaces/envMaps';
import { glowTexture } from '@/render/textures/glowTextures';
import type { SceneParams } from '../scene';
import { plainRenderer } from '../stage';

type StudioLight = 'studio' | 'night' | 'showroom';

/** Camera position, the point looked at, and the lens in degrees. */
const VIEWS = {
  frontQuarter: { from: [6.2, 2.1, -8.2], at: [0, 0.55, -0.2], fov: 15 },
  rearQuarter: { from: [-6.2, 2.3, 8.2], at: [0, 0.55, 0.2], fov: 15 },
  side: { from: [20, 1.1, 0], at: [0, 0.65, 0], fov: 8.6 },
  front: { from: [0, 1.4, -12], at: [0, 0.7, -1], fov: 8.6 },
  rear: { from: [0, 1.5, 12], at: [0, 0.7, 1], fov: 8.6 },
  top: { from: [1, 20, 0], at: [0, 0.6, 0], fov: 8.8 },
  /** One end from low down, for what hangs on the bumper. */
  nose: { from: [4.6, 1.5, -9.4], at: [0.1, 0.6, -1.5], fov: 10.5 },
  tail: { from: [-4.6, 1.6, 9.4], at: [-0.1, 0.82, 1.6], fov: 11.5 },
  /** With the game's own wide lens, for which particles are sized. */
  kerb: { from: [-2.9, 0.55, 3.1], at: [0, 0.45, 0.5], fov: 48 },
  /** Down on the rear deck, and over its edge into the open trunk. */
  deck: { from: [-3.4, 3.9, 8], at: [0, 1, 1.5], fov: 22 },
  trunk: { from: [-0.3, 2.4, 4.4], at: [0, 0.85, 1.8], fov: 30 },
  /** Up to a camera over the roof. */
  pole: { from: [-2.9, 2.5, 3.6], at: [0, 1.78, 1.5], fov: 32 },
  chase: { from: [0, 2.3, 7], at: [0, 0.6, 0.6], fov: 24 },
} as const satisfies Record<string, { from: Vector3Tuple; at: Vector3Tuple; fov: number }>;
type StudioView = keyof typeof VIEWS;

/** Width, height, position and brightness. */
const SOFT_BOXES: readonly [number, number, Vector3Tuple, number][] = [
  [4, 12, [0, 8, 0], 3.2],
  [16, 1.3, [9, 2.6, 0], 3.5],
  [16, 1.3, [-9, 2.6, 0], 3.5],
  [7, 1.2, [0, 4, 10], 2.5],
  [7, 1.2, [0, 4, -10], 2.5],
];

/** The fog passes through the film curve and the backdrop does not: these two meet without a seam. */
const FAR = { fog: 0x1b1e26, backdrop: 0x090c13 } as const;

function bakeStudioEnv(renderer: WebGLRenderer): Texture {
  const room = new Scene();
  const dome = new SphereGeometry(20, 24, 12, 0, 2 * Math.PI, 0, Math.PI / 2);
  room.add(new Mesh(dome, new MeshBasicMaterial({ color: new Color(0.2, 0.22, 0.28), side: BackSide })));
  for (const [width, height, position, brightness] of SOFT_BOXES) {
    const color = new Color().setScalar(brightness);
    const box = new Mesh(new PlaneGeometry(width, height), new MeshBasicMaterial({ color, side: DoubleSide }));
    box.position.set(...position);
    box.lookAt(0, 0, 0);
    room.add(box);
  }
  return bakeEnv(renderer, room, 256);
}

function floorGlow(width: number, length: number, y: number, material: MeshBasicMaterial): Mesh {
  material.setValues({ map: glowTexture(), transparent: true, depthWrite: false });
  const glow = new Mesh(lightPoolDisc(width, length), material);
  glow.position.y = y;
  return glow;
}

class CarStudio {
  private readonly scene = new Scene();
  private readonly camera = new PerspectiveCamera(15, 1, 1, 100);
  private readonly neon = new MeshBasicMaterial({ blending: AdditiveBlending, opacity: 0.8 });
  private readonly environments = new Map<StudioLight, Texture>();

  constructor(private readonly renderer: WebGLRenderer) {
    const floor = new Mesh(new CircleGeometry(60).rotateX(-Math.PI / 2), new MeshLambertMaterial({ color: 0x33363e }));
    const key = new DirectionalLight(0xffffff, 0.9);
    key.position.set(3, 8, 2);
    const shadow = floorGlow(5, 10, 0.004, new MeshBasicMaterial({ color: 0x000000 }));
    const neon = floorGlow(4.4, 7.6, 0.01, this.neon);
    neon.renderOrder = 1;
    this.scene.background = new Color(FAR.backdrop);
    this.scene.fog = new Fog(FAR.fog, 24, 45);
    this.scene.add(floor, shadow, neon, key, new HemisphereLight(0xc8d4ff, 0x202028, 0.5));
  }

  /** Draws the car, and lets go of it again. */
  async photograph(car: BuiltCar, view: StudioView, light: StudioLight, zoom: number): Promise<void> {
    const { scene, camera, renderer } = this;
    scene.environment = this.environments.get(light) ?? (await this.bake(light));
    this.environments.set(light, scene.environment);
    this.neon.color.set(car.neonColor ?? 0x000000).multiplyScalar(1.3);

    const { from, at, fov } = VIEWS[view];
    camera.position.fromArray(from);
    camera.lookAt(at[0], at[1], at[2]);
    Object.assign(camera, { fov, zoom, aspect: innerWidth / innerHeight }).updateProjectionMatrix();
    scene.add(car.group);
    renderer.render(scene, camera);
    scene.remove(car.group);
  }

  private bake(light: StudioLight): Texture | Promise<Texture> {
    if (light === 'night') return bakeNightEnv(this.renderer);
    return light === 'showroom' ? bakeShowroomEnv(this.renderer) : bakeStudioEnv(this.renderer);
  }
}

interface Take {
  view: StudioView;
  light: StudioLight;
  zoom: number;
}

let studio: CarStudio | undefined;

/** The picture that the address asks for by `view`, `light`, `zoom` and `halo`, or else the scene's `usual` one. */
export async function photographCar(car: BuiltCar, params: SceneParams, usual: Partial<Take> = {}) {
  const renderer = plainRenderer();
  studio ??= new CarStudio(renderer);
  car.glow.visible = car.reflection.visible = params.flag('halo');
  const view = params.text<StudioView>('view', usual.view ?? 'frontQuarter');
  const light = params.text<StudioLight>('light', usual.light ?? 'studio');
  await studio.photograph(car, view, light, params.number('zoom', usual.zoom ?? 1));
  const { calls, triangles } = renderer.info.render;
  return { calls, triangles };
}
