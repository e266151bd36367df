/** What every car carries at its ends: number plates, and the streaks that its tail lamps leave on the road. */
import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  type Texture,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { beamTexture } from '@/render/textures/glowTextures';

const PLATE = { width: 0.52, height: 0.16, standOff: 0.012, atlasSide: 4 } as const;
const STREAK = { width: 0.55, length: 6, spread: 0.36, y: 0.025, opacity: 0.4 } as const;
export const TAIL_RED = new Color(0.4, 0.016, 0.012);

export type LampReflection = Mesh<BufferGeometry, MeshBasicMaterial>;

/** The cell of the plate atlas in use. Rear plates advance it, so a front plate added next shows the same number. */
let plateCell = 0;
let streakTexture: Texture | null = null;

function atlasPlate(cell: number): BufferGeometry {
  const side = PLATE.atlasSide;
  const plate = new PlaneGeometry(PLATE.width, PLATE.height);
  const { uv } = plate.attributes;
  const rowFromBottom = side - 1 - Math.floor(cell / side);
  for (let i = 0; i < uv.count; i++) {
    uv.setXY(i, ((cell % side) + uv.getX(i)) / side, (rowFromBottom + uv.getY(i)) / side);
  }
  return plate;
}

/** Behind the car's middle it is the rear plate, ahead of it the front one. */
export function addPlate(group: Object3D, y: number, z: number, material: Material = CAR_MATS.plate): Mesh {
  const rear = z > 0;
  const fromAtlas = material === CAR_MATS.plate;
  if (fromAtlas && rear) plateCell = (plateCell + 1) % PLATE.atlasSide ** 2;
  const geometry = fromAtlas
    ? sharedPiece(`plate:${plateCell}`, () => atlasPlate(plateCell))
    : sharedPiece('plate', () => new PlaneGeometry(PLATE.width, PLATE.height));
  const plate = new Mesh(geometry, material);
  plate.position.set(0, y, z + (rear ? PLATE.standOff : -PLATE.standOff));
  if (!rear) plate.rotation.y = Math.PI;
  group.add(plate);
  return plate;
}

/** Two streaks that reach back from `z`, in a material of their own so that one car's can brighten as it brakes. */
export function addLampReflection(group: Object3D, width: number, z: number, color: Color = TAIL_RED): LampReflection {
  // Turned so that the bright end of the beam texture lies at the lamp.
  const streak = (side: number) =>
    new PlaneGeometry(STREAK.width, STREAK.length)
      .rotateX(-Math.PI / 2)
      .rotateY(Math.PI)
      .translate(side * STREAK.spread * width, 0, 0);
  const geometry = sharedPiece(`reflection:${width.toFixed(2)}`, () => mergeGeometries([streak(-1), streak(1)]));
  // It is painted on a canvas, and cars are also built in Node.
  if (typeof document !== 'undefined') streakTexture ??= beamTexture();
  const material = new MeshBasicMaterial({
    map: streakTexture,
    color,
    opacity: STREAK.opacity,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  const reflection = new Mesh(geometry, material);
  reflection.position.set(0, STREAK.y, z + STREAK.length / 2);
  reflection.renderOrder = 1;
  group.add(reflection);
  return reflection;
}
