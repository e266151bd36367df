/** A steering wheel while it is put together: its materials, and the pieces that several styles share. */
import {
  type BufferGeometry,
  CylinderGeometry,
  Group,
  type Material,
  Mesh,
  PlaneGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import { lerp } from '@/base/maths';
import { extrudeShape, roundedBox, roundedRectShape, stitchInstances, sweepSection } from '../cabinShapes';
import { DISPLAY_ASPECT, displayMaterial } from '../displays/displayMaterials';
import { ShiftLights, shiftLightColors } from '../displays/ShiftLights';
import { interiorMaterial, threadMaterial } from '../materials/interiorMaterials';
import { AXIS, type Rim, type RimRange, rimLine, sweepRim } from './rim';
import type { WheelSpec } from './wheelRecords';

export type Place = readonly [x: number, y: number, z: number];

const CENTRE: Place = [0, 0, 0];
/** On the skin: each stitch and the gap to the next one. */
const STITCH = { step: 0.0062, length: 0.0038, thickness: 0.001, lift: 0.0003 } as const;
const SPOKE = { points: 14, arch: 0.004, squircle: 3.4 } as const;
const PADDLE = { height: 0.032, corner: 0.012, depth: 0.006, bevel: 0.0018, fromCentre: 0.07, tilt: 0.12 } as const;

export const PIANO = { strip: 0x040405, pod: 0x050506, cap: 0x060607 } as const;

function materialsOf(spec: WheelSpec) {
  return {
    rim: interiorMaterial('leather', { color: spec.rim }),
    grip: interiorMaterial(spec.grip, { color: spec.gripColor }),
    marker: interiorMaterial('leather', { color: spec.marker, roughness: 0.5 }),
    trim: interiorMaterial(spec.trim, { color: spec.trim === 'alu' ? 0xc9ced6 : PIANO.pod }),
    hubLeather: interiorMaterial('leather', { color: 0x111214, roughness: 0.6 }),
    hubPlastic: interiorMaterial('plastic', { color: 0x0e0f12 }),
    carbon: interiorMaterial('carbon', { color: 0x30333a }),
    alu: interiorMaterial('alu', { color: 0xc4c9d1 }),
  };
}

interface Spoke {
  from: Place;
  to: Place;
  /** At the hub and at the rim. */
  widths: readonly [hub: number, rim: number];
  thickness: number;
  material: Material;
  seg?: number;
}

interface ShiftBar {
  count: number;
  radius: number;
  /** The outermost lamps are so far from the middle. */
  reach: number;
  y: number;
  /** Of the strip behind the lamps. */
  strip: Place;
}

export class WheelDraft {
  /** What turns. The driver looks at it along −z. */
  readonly spin = new Group();
  readonly materials;
  screen: Mesh | null = null;
  lights: ShiftLights | null = null;

  constructor(
    readonly spec: WheelSpec,
    /** Of the steering wheel, in metres. */
    readonly radius: number,
    /** Points along the rim. */
    readonly path: number,
    /** Points around a tube. */
    readonly seg: number,
  ) {
    this.materials = materialsOf(spec);
  }

  add(geometry: BufferGeometry, material: Material, [x, y, z] = CENTRE, turn = 0): Mesh {
    const mesh = new Mesh(geometry, material);
    mesh.position.set(x, y, z);
    mesh.rotation.z = turn;
    this.spin.add(mesh);
    return mesh;
  }

  rim(rim: Rim, ranges: readonly RimRange[]): void {
    for (const [skin, material] of sweepRim(rim, ranges)) this.add(skin, material);
  }

  /** The double seam on the inside of the rim, at so many radians to either side. */
  stitch(rim: Rim, angle: number): void {
    const seams = [rimLine(rim, angle), rimLine(rim, -angle)];
    const threads = stitchInstances(seams, threadMaterial(this.spec.stitch), STITCH);
    if (threads) this.spin.add(threads);
  }

  spoke({ from, to, widths, thickness, material, seg = this.seg }: Spoke): void {
    const [start, end] = [new Vector3(...from), new Vector3(...to)];
    const share = (i: number) => i / (SPOKE.points - 1);
    const line = Array.from({ length: SPOKE.points }, (_, i) => {
      const point = start.clone().lerp(end, share(i));
      point.z += SPOKE.arch * Math.sin(Math.PI * share(i));
      return point;
    });
    const radii = (i: number) => [lerp(widths[0], widths[1], share(i)) / 2, thickness / 2] as const;
    const shape = { squircle: SPOKE.squircle, normalRef: () => AXIS };
    this.add(sweepSection(line, false, seg, radii, shape), material);
  }

  /** One behind each side of the rim. */
  paddles(length: number, material: Material): void {
    const { height, corner, depth, bevel, fromCentre, tilt } = PADDLE;
    for (const side of [-1, 1]) {
      const plate = extrudeShape(roundedRectShape(length, height, corner), depth, bevel).translate(0, 0, -depth / 2);
      this.add(plate, material, [side * (fromCentre + length / 2), 0.02, -0.038], -side * tilt);
    }
  }

  /** Stands on the wheel's face: its top, its foot and its height. */
  peg(top: number, foot: number, height: number, material: Material, at: Place): void {
    this.add(new CylinderGeometry(top, foot, height, 24).rotateX(Math.PI / 2), material, at);
  }

  ring(radius: number, tube: number, material: Material, at: Place): Mesh {
    return this.add(new TorusGeometry(radius, tube, 10, 36), material, at);
  }

  /** The live screen, in a bezel that is larger by `border`. */
  display(width: number, y: number, z: number, bezel: { border: number; corner: number; depth: number }): void {
    const height = width / DISPLAY_ASPECT.gt;
    const { border, corner, depth } = bezel;
    const frame = extrudeShape(roundedRectShape(width + border, height + border, corner), depth, 0.001);
    this.add(frame, interiorMaterial('piano', { color: PIANO.strip }), [0, y, 0.008]);
    this.screen = this.add(new PlaneGeometry(width, height), displayMaterial('gt'), [0, y, z]);
  }

  /** Shift lights in a straight row. */
  lightBar({ count, radius, reach, y, strip: [width, height, depth] }: ShiftBar): void {
    const strip = roundedBox(width, height, depth, 0.002, 3);
    this.add(strip, interiorMaterial('piano', { color: PIANO.strip }), [0, y, 0.009]);
    const places = Array.from(
      { length: count },
      (_, i) => new Vector3(lerp(-reach, reach, i / (count - 1)), y, 0.0125),
    );
    this.light(places, radius);
  }

  light(places: readonly Vector3[], radius: number): void {
    this.lights = new ShiftLights(this.spin, places, radius, shiftLightColors(places.length));
  }
}
