/** The tunnel between the front seats, with the gear selector and the start button. */
import { CylinderGeometry, Vector3 } from 'three';
import { clamp, lerp, smoothstep } from '@/base/maths';
import { curvePoints, gridSurface, roundedBox } from '../../cabinShapes';
import { interiorMaterial } from '../../materials/interiorMaterials';
import type { InteriorContext } from '../interiorContext';
import { addLedStrip } from './ledStrips';
import { addPiece, ringShape, SIDES } from './pieces';

/**
 * Builds the console as three strips lofted through shared stations, two plain sides and a
 * finished top, and then sets the armrest lid, the gear selector, the start button and two light
 * strips on it. One height function drives the whole build: the section is cut from it at each
 * station, and the lid, controls and strips ask it for their height, so a change to that curve
 * moves everything together. Z grows towards the rear, and x is 0 on the car's centre line.
 */
type SectionPoint = readonly [x: number, y: number];

/** Points of each part of the section, for a profile of 22. */
const PART_POINTS = [4, 8, 4] as const;
const PART_BASE = 22;
const START_RED = { color: 0xc8141e, roughness: 0.4, fill: 2.5 } as const;

/** Only a car with a passenger's seat has one. */
export function addConsole(cabin: InteriorContext): void {
  const { inner, layout, counts, palette, choice, widths } = cabin;
  if (!layout.passenger) return;
  const { hip, dashRearZ, dashLowY, floorY } = layout;
  const half = widths.consoleHalf;
  const [frontZ, rearZ] = [dashRearZ + 0.1, hip.z + 0.22];

  /** Down from the dashboard, level beside the seats, and up into the armrest. */
  const heightAt = (z: number): number => {
    // The clamp holds the end heights for a z beyond either end. The first quarter falls to the
    // level of the seats, and from 0.7 to 0.85 the line climbs 0.1 m, then stays there. At 0.25
    // both branches give `level`, so there is no step.
    const along = clamp((z - frontZ) / (rearZ - frontZ), 0, 1);
    const level = hip.y + 0.07;
    if (along < 0.25) return lerp(dashLowY - 0.03, level, smoothstep(0, 0.25, along));
    return level + 0.1 * smoothstep(0.7, 0.85, along);
  };
  // Neighbouring parts repeat their common corner, such as [-half, h - 0.035], so the strips meet
  // without a gap although they are separate meshes with their own materials.
  const sectionAt = (h: number): SectionPoint[][] => [
    [
      [-half, floorY],
      [-half - 0.004, (floorY + h) / 2],
      [-half, h - 0.035],
    ],
    [
      [-half, h - 0.035],
      [0.016 - half, h - 0.002],
      [0, h + 0.004],
      [half - 0.016, h - 0.002],
      [half, h - 0.035],
    ],
    [
      [half, h - 0.035],
      [half + 0.004, (floorY + h) / 2],
      [half, floorY],
    ],
  ];

  // Both ends are stations, so the division by `count - 1` needs at least two of them. A door
  // count of 26 gives 23.
  const count = Math.round(0.9 * counts.door);
  const stations = Array.from({ length: count }, (_, i) => lerp(frontZ, rearZ, i / (count - 1)));
  const top = choice.trim === 'wood' ? palette.trim : palette.piano;
  for (const [part, material] of [palette.plastic, top, palette.plastic].entries()) {
    // With `prof` at 22 the parts get 4, 8 and 4 points. With 11 they would get 2, 4 and 2, and
    // the minimum of 3 raises the sides so that their bulge keeps a middle point.
    const points = Math.max(3, Math.round((PART_POINTS[part] * counts.prof) / PART_BASE));
    const rows = stations.map((z) =>
      curvePoints(
        sectionAt(heightAt(z))[part].map(([x, y]) => new Vector3(x, y, z)),
        points,
      ),
    );
    addPiece(inner, gridSurface(rows, { flip: true }), material);
  }

  const lid = roundedBox(2 * half + 0.01, 0.05, 0.26, 0.02, 5, 0.004);
  // The lid is 0.26 m long and centred 0.13 m ahead of the rear end, so it ends flush with the
  // console. It is 5 mm wider than the console on each side.
  addPiece(inner, lid, palette.leather, [0, heightAt(rearZ) - 0.012, rearZ - 0.13]);
  addControls(cabin, heightAt);
  for (const side of SIDES) {
    // Every second station is enough for a thin strip. It runs 2 mm outside the side and 1 mm
    // below the edge where the top begins.
    const line = stations
      .filter((_, i) => i % 2 === 0)
      .map((z) => new Vector3(side * (half + 0.002), heightAt(z) - 0.036, z));
    addLedStrip(cabin, line, 0.0014);
  }
}

function addControls({ inner, layout, palette }: InteriorContext, heightAt: (z: number) => number): void {
  const gearZ = layout.hip.z - 0.34;
  const gearY = heightAt(gearZ);
  addPiece(inner, roundedBox(0.042, 0.058, 0.07, 0.018, 6, 0.003), palette.leather, [0, gearY + 0.034, gearZ]);
  addPiece(inner, roundedBox(0.036, 0.008, 0.05, 0.004, 3), palette.alu, [0, gearY + 0.064, gearZ - 0.004]);
  const startZ = gearZ - 0.12;
  // The button is 8 mm high and centred here, so it spans 2 to 10 mm above `heightAt`. The top's
  // crown reaches 4 mm above that height in the middle.
  const startY = heightAt(startZ) + 0.006;
  const button = new CylinderGeometry(0.011, 0.012, 0.008, 20);
  addPiece(inner, button, interiorMaterial('plastic', START_RED), [0.045, startY, startZ]);
  const ring = ringShape(0.0125, 0.0022, 6, 22);
  // The quarter turn lays the ring flat, and 4 mm above the button's centre is the level of its
  // upper face.
  addPiece(inner, ring, palette.alu, [0.045, startY + 0.004, startZ], Math.PI / 2);
}
