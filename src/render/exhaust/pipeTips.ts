/**
 * The metal of a car's exhaust: the tips, the trim where they pass the bumper, and their insides, which glow with heat.
 */
import {
  type BufferAttribute,
  type BufferGeometry,
  CircleGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  LatheGeometry,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Quaternion,
  Vector2,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import { dynamicAttribute } from '@/render/effects/pools/ParticlePool';
import { materialMarks } from '@/render/marks';

export const FULL_SIDES = 28;
/** How far the lip stands out from the pipe's position. */
export const LIP_M = 0.15;

/** As shares of the pipe's radius. */
const BORE = 0.86;
const BEVEL = 0.3 * (1 - BORE);
const MOUTH = { radius: BORE * 0.995, backM: 0.02, frontM: 0.138, overBodyM: 0.004, rings: 5 } as const;
const BACKWARDS = new Vector3(0, 0, 1);

type Profile = readonly (readonly [radius: number, alongM: number])[];

const pipeMaterials = once(() => {
  const mouth = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });
  materialMarks(mouth).noBatch = true;
  return {
    mouth,
    metal: new MeshStandardMaterial({ color: 0xc2c6cd, metalness: 1, roughness: 0.24, side: DoubleSide }),
    trim: new MeshStandardMaterial({ color: 0x0a0b0d, metalness: 0.2, roughness: 0.75, side: DoubleSide }),
  };
});

export function pipeAxis({ dir }: ExhaustOutlet): Vector3 {
  return dir ? new Vector3(...dir).normalize() : BACKWARDS.clone();
}

/** From a pipe's own space, in which it points along +z, to the car's. */
export function pipeHolder(spot: ExhaustOutlet): Matrix4 {
  const turn = new Quaternion().setFromUnitVectors(BACKWARDS, pipeAxis(spot));
  return new Matrix4().makeRotationFromQuaternion(turn).setPosition(spot.x, spot.y, spot.z);
}

function turned(r: number, profile: Profile, sides: number): BufferGeometry {
  const points = profile.map(([radius, alongM]) => new Vector2(radius * r, alongM));
  return new LatheGeometry(points, sides).rotateX(Math.PI / 2).deleteAttribute('uv');
}

function pipeTipShape(r: number, sides: number): BufferGeometry {
  const rolledLip: Profile = [
    [BORE, 0.136],
    [BORE, 0.146],
    [BORE + BEVEL, LIP_M],
    [1 - BEVEL, LIP_M],
    [1, 0.146],
    [1, 0.12],
    [1.08, -0.15],
  ];
  return turned(r, rolledLip, sides);
}

function pipeTrimShape(r: number, cutM: number): BufferGeometry {
  const flare: Profile = [
    [1.06, cutM - 0.06],
    [1.22, cutM - 0.02],
    [1.34, cutM - 0.003],
  ];
  return turned(r, flare, FULL_SIDES);
}

/** The mouth ends before the bodywork that the pipe passes through, whose paint would close it. */
function mouthShape(r: number, sides: number, cutM = 0): BufferGeometry {
  const { frontM, overBodyM } = MOUTH;
  const backM = Math.max(MOUTH.backM, Math.min(cutM, frontM - 2 * overBodyM) + overBodyM);
  const radius = MOUTH.radius * r;
  const tube = new CylinderGeometry(radius, radius, frontM - backM, sides, sides < FULL_SIDES ? 1 : MOUTH.rings, true);
  tube.rotateX(Math.PI / 2).translate(0, 0, (frontM + backM) / 2);
  const back = new CircleGeometry(radius, sides).translate(0, 0, backM);
  return mergeGeometries([tube, back]).deleteAttribute('uv').deleteAttribute('normal');
}

/** For each vertex of a mouth in its own space: 0 at the lip, 1 at the back. */
function depthsOf(mouth: BufferGeometry): Float32Array {
  const position = mouth.getAttribute('position');
  return Float32Array.from({ length: position.count }, (_, vertex) =>
    clamp((MOUTH.frontM - position.getZ(vertex)) / (MOUTH.frontM - MOUTH.backM), 0, 1),
  );
}

function placed(shape: BufferGeometry, spot: ExhaustOutlet): BufferGeometry {
  return shape.scale(spot.sx ?? 1, 1, 1).applyMatrix4(pipeHolder(spot));
}

/** For a car with at least one pipe. */
export class PipeTips {
  readonly group = new Group();
  readonly mouths: Mesh;
  /** Every mouth has the same vertices, whatever its size and length. */
  private readonly depths: Float32Array;
  private readonly colours: BufferAttribute;

  constructor(spots: readonly ExhaustOutlet[], sides: number) {
    const { metal, mouth, trim } = pipeMaterials();
    const tips = spots.map((spot) => placed(pipeTipShape(spot.r, sides), spot));
    const mouths = spots.map((spot) => placed(mouthShape(spot.r, sides, spot.cut), spot));
    const trims = spots.flatMap((spot) =>
      sides === FULL_SIDES && spot.cut !== undefined ? placed(pipeTrimShape(spot.r, spot.cut), spot) : [],
    );

    this.depths = depthsOf(mouthShape(1, sides));
    this.colours = dynamicAttribute(spots.length * this.depths.length, 3);
    this.mouths = new Mesh(mergeGeometries(mouths).setAttribute('color', this.colours), mouth);
    this.group.add(new Mesh(mergeGeometries(tips), metal), this.mouths);
    if (trims.length > 0) this.group.add(new Mesh(mergeGeometries(trims), trim));
    for (let pipe = 0; pipe < spots.length; pipe++) this.paintHeat(pipe, 0);
  }

  /** Cold, a mouth darkens toward its back; warm, it glows orange, deepest first. */
  paintHeat(pipe: number, warm: number): void {
    const { depths, colours } = this;
    for (let vertex = 0; vertex < depths.length; vertex++) {
      const depth = depths[vertex];
      const steel = 0.075 * (1 - depth) ** 2 + 0.004;
      const glow = warm * (0.3 + 0.7 * depth);
      colours.setXYZ(
        pipe * depths.length + vertex,
        steel + 2.6 * glow,
        0.95 * steel + 0.9 * glow,
        0.9 * steel + 0.15 * glow,
      );
    }
    colours.needsUpdate = true;
  }
}
