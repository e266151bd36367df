/** What stands at every level, drawn as one instanced mesh for each kind of thing. */
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  type Color,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  Quaternion,
  type Texture,
  Vector3,
} from 'three';
import type { Studio3D } from '@/render/stage/Studio3D';
import { glowMaterial } from '@/render/stage/stageModels';
import { radialSpriteStrip, type Stops } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';
import type { Templates } from '@/scenery/stages/openStage';
import { UNLIT } from './roadLights';

/** At most so many levels are in view. */
const COLUMNS = 24;
const GLOW: { size: number; encoding: number; stops: Stops } = {
  size: 64,
  encoding: 2.2,
  stops: [
    [0, 0.55],
    [0.45, 0.18],
    [1, 0],
  ],
};
const MISSING_SIZE = 0.01;

const UNTURNED = new Quaternion();
/** A plane turned to lie on the ground, its second size along z. */
export const LYING_FLAT = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -Math.PI / 2);
/** From along x to along z. */
export const ALONG_Z = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), -Math.PI / 2);

const matrix = new Matrix4();
const scale = new Vector3();

export class RoadLayer {
  readonly mesh: InstancedMesh;
  private used = 0;

  constructor(
    geometry: BufferGeometry,
    material: Material,
    private readonly most: number,
    drawnAfter = 0,
    colour?: Color,
  ) {
    this.mesh = Object.assign(new InstancedMesh(geometry, material, most), {
      frustumCulled: false,
      renderOrder: drawnAfter,
      count: 0,
    });
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    if (colour) for (let slot = 0; slot < most; slot++) this.mesh.setColorAt(slot, colour);
  }

  clear(): void {
    this.used = 0;
  }

  /** Answers the place of the new one, or −1 when the layer is full. */
  add(at: Vector3, width: number, height: number, depth = 1, turn = UNTURNED): number {
    if (this.used >= this.most) return -1;
    this.mesh.setMatrixAt(this.used, matrix.compose(at, turn, scale.set(width, height, depth)));
    return this.used++;
  }

  paint(slot: number, colour: Color): void {
    if (slot >= 0) this.mesh.setColorAt(slot, colour);
  }

  /** After new places. */
  commit(): void {
    this.mesh.count = this.used;
    this.mesh.instanceMatrix.needsUpdate = true;
  }

  /** After new colours. */
  commitColours(): void {
    if (this.mesh.instanceColor) this.mesh.instanceColor.needsUpdate = true;
  }
}

export type RoadLayers = ReturnType<typeof createLayers>;

/** A rich stage adds its lights before they are encoded for the screen, where the same share would be far brighter. */
export function glowSprite(stage: Studio3D): Texture {
  const { size, encoding } = GLOW;
  const stops = stage.rich ? GLOW.stops.map(([at, alpha]) => [at, alpha ** encoding] as const) : GLOW.stops;
  return stage.tex(dataTexture(radialSpriteStrip(size, [stops]), size, size, { srgb: true }));
}

export function lightMaterial(stage: Studio3D, map: Texture): MeshBasicMaterial {
  return stage.mat(
    new MeshBasicMaterial({ map, blending: AdditiveBlending, transparent: true, depthWrite: false, fog: false }),
  );
}

/** The part of that name, or the first mesh in it. One that the file lacks is too small to be seen. */
function shapeOf(stage: Studio3D, model: Object3D | undefined, name: string): BufferGeometry {
  let shape: BufferGeometry | undefined;
  model?.getObjectByName(name)?.traverse((node) => {
    if (node instanceof Mesh) shape ??= node.geometry;
  });
  return shape ?? stage.geo(whiteBox(MISSING_SIZE, MISSING_SIZE, MISSING_SIZE));
}

function whiteBox(width: number, height: number, depth: number): BufferGeometry {
  const box = new BoxGeometry(width, height, depth);
  const white = new Array(3 * box.attributes.position.count).fill(1);
  return box.setAttribute('color', new Float32BufferAttribute(white, 3));
}

export function createLayers(stage: Studio3D, templates: Templates, sprite: MeshBasicMaterial) {
  const lamp = glowMaterial(stage);
  const plane = stage.geo(new PlaneGeometry());
  const part = (model: string, name: string) => shapeOf(stage, templates.get(model), `${model}_${name}`);
  const solid = (shape: BufferGeometry) => new RoadLayer(shape, stage.base, COLUMNS);
  const lit = (shape: BufferGeometry, most = COLUMNS) => new RoadLayer(shape, lamp, most, 0, UNLIT);
  const layers = {
    outFrame: solid(part('outdoor', 'moldura')),
    outLight: lit(part('outdoor', 'luz')),
    outLegs: solid(part('outdoor', 'pernas')),
    panFrame: solid(part('painel', 'moldura')),
    panLight: lit(part('painel', 'luz')),
    marco: solid(part('marco', 'poste')),
    marcoEye: lit(part('marco', 'olho')),
    edge: lit(stage.geo(whiteBox(1, 0.03, 0.08)), 2 * COLUMNS),
    pool: new RoadLayer(plane, sprite, COLUMNS, 1, UNLIT),
    halo: new RoadLayer(plane, sprite, 3 * COLUMNS, 2, UNLIT),
  };
  stage.scene.add(...Object.values(layers).map(({ mesh }) => mesh));
  return layers;
}
