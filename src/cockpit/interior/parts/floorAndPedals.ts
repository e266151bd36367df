/** The lower end of the cabin: carpets, what closes it behind the doors, and the pedals. */
import { Vector3 } from 'three';
import { lerp } from '@/base/maths';
import { PEDAL_DX, PEDAL_TILT, pedalZ } from '@/cars/cabin/seatPlan';
import { gridSurface, roundedBox } from '../../cabinShapes';
import { interiorMaterial } from '../../materials/interiorMaterials';
import type { InteriorContext } from '../interiorContext';
import { addPiece, SIDES } from './pieces';

/**
 * Closes off the lower cabin and hangs the pedals, taking the positions from the cabin's layout.
 * `addFloor` works from the firewall back to the bulkhead and shares one wall line between the
 * side panels and the bulkhead, so their edges meet. `addPedals` stands alone: neither function
 * needs the other to have run, and both leave their result only as meshes under `inner`.
 */
const PANEL_STEP_M = 0.12;
/**
 * `widths` is read by the index of `PEDAL_DX`, so the two lists must keep the same length and
 * order.
 */
const PAD = { widths: [0.05, 0.05, 0.075], color: 0x1a1b1e, gripColor: 0x111214, grips: 4 } as const;

export function addFloor({ inner, layout, palette, widths }: InteriorContext): void {
  const { wsBase, rearZ, half, halfZ, floorY, dashLowY, belt } = layout;
  const [frontZ, endZ] = [wsBase.z + 0.18, rearZ - 0.05];
  // Comes to 4.6 cm inside the body's half width at `z`.
  const wallAt = (z: number) => halfZ(z) + 0.004 - 0.05;

  const carpet = [0, 1, 2, 3].map((row) => {
    const z = lerp(frontZ, endZ, row / 3);
    return [
      new Vector3(-half - 0.02, floorY, z),
      new Vector3(0, floorY + 0.01, z),
      new Vector3(half + 0.02, floorY, z),
    ];
  });
  addPiece(inner, gridSurface(carpet, { flip: true }), palette.carpet);
  const across = (y: number, z: number) => [new Vector3(-half, y, z), new Vector3(half, y, z)];
  const firewall = [across(floorY, frontZ), across(dashLowY - 0.05, frontZ + 0.06)];
  addPiece(inner, gridSurface(firewall), palette.carpet);

  const upright = (x: number, z: number) => [new Vector3(x, floorY, z), new Vector3(x, belt(z) - 0.006, z)];
  const panelZ = widths.doorRearZ - 0.02;
  if (endZ > panelZ + 0.04) {
    // A 0.5 m gap gives 5 stations, 0.125 m apart. At least two are needed, or the division by
    // `count - 1` would be by zero.
    const count = Math.max(2, Math.round((endZ - panelZ) / PANEL_STEP_M) + 1);
    const stations = Array.from({ length: count }, (_, i) => lerp(panelZ, endZ, i / (count - 1)));
    for (const side of SIDES) {
      const rows = stations.map((z) => upright(side * wallAt(z), z));
      // The right wall mirrors the left, which reverses its winding, so just one of them is
      // flipped.
      addPiece(inner, gridSurface(rows, { flip: side > 0 }), palette.plastic);
    }
  }
  const reach = wallAt(endZ);
  const bulkhead = [-1, -0.5, 0, 0.5, 1].map((u) => upright(u * reach, endZ));
  addPiece(inner, gridSurface(bulkhead), palette.plastic);
}

export function addPedals({ inner, layout, palette, choice }: InteriorContext): void {
  const { driverX, floorY } = layout;
  const z = pedalZ(layout);
  const face = choice.pedals === 'black' ? interiorMaterial('rubber', { color: PAD.color }) : palette.alu;
  const rubber = interiorMaterial('rubber', { color: PAD.gripColor });
  for (const [i, offset] of PEDAL_DX.entries()) {
    const width = PAD.widths[i];
    const [x, y] = [driverX + offset, floorY + 0.12];
    addPiece(inner, roundedBox(width, 0.085, 0.012, 0.005, 3), face, [x, y, z], PEDAL_TILT);
    // One geometry serves all the bars of a pedal; disposing of it for one bar disposes of it for
    // the others.
    const grip = roundedBox(0.8 * width, 0.005, 0.004, 0.0018, 2);
    for (let k = 0; k < PAD.grips; k++) {
      // The four bars sit at -0.03, -0.01, 0.01 and 0.03 about the pad's centre.
      addPiece(inner, grip, rubber, [x, y - 0.03 + 0.02 * k, z + 0.008], PEDAL_TILT);
    }
  }
}
