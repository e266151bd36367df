/** The belts of the front seats. Their paths are kept for the dolls, whose hands stay clear of them. */
import { Vector3 } from 'three';
import { clamp, lerp } from '@/base/maths';
import { curvePoints, roundedBox, sweepSection } from '../../cabinShapes';
import { interiorMaterial } from '../../materials/interiorMaterials';
import type { InteriorContext } from '../interiorContext';
import { addPiece } from './pieces';
import { RECLINE, type SeatBack } from './seats';

/**
 * Lays one belt over a front seat, from an anchor on the side wall, down the bolster of the seat's
 * back, to a plate beside the hip, and adds the buckle on the inner side. The seat's back must be
 * fitted first, since its `SeatBack` says where the surface lies. One path serves both the visible
 * strap and the copy left in `root.userData.belts`.
 */
const WEBBING = { color: 0x18191c, roughness: 0.85, sheen: 0.4 } as const;
const STRAP = { points: 30, sides: 6, halfWidth: 0.024, halfThickness: 0.0022, squircle: 4 } as const;
/** Out of the back's face. */
const FORWARD = new Vector3(0, Math.sin(RECLINE), -Math.cos(RECLINE));

/** By the seat's side: -1 is the left one. In the car's frame, with its stance. */
export type BeltPaths = Partial<Record<-1 | 1, Vector3[]>>;

export function addBelt(cabin: InteriorContext, back: SeatBack, x: number): void {
  const { inner, root, layout, palette, choice, widths } = cabin;
  const { hip, dy, passenger } = layout;
  const side = x < 0 ? -1 : 1;
  // Negative depth is forward of the back, so the strap rides 6.4 cm plus the bolster's own height
  // in front of it.
  const guide = (e: number) => back.pointAt(x, side * 0.8 * back.halfWidthAt(e), e, -0.04 - back.wingAt(e) - 0.024);
  const shoulder = guide(0.5);
  const upper = upperAnchor(cabin, x, shoulder);
  const lower = new Vector3(x + side * (widths.seatHalf - 0.035), hip.y + 0.075, hip.z - 0.02);
  const over = upper.clone().lerp(shoulder, 0.5);
  const path = curvePoints([upper, over, shoulder, guide(0.37), guide(0.24), guide(0.13), lower], STRAP.points);
  // The record must already be there; a missing one makes the next line throw.
  const belts: BeltPaths = root.userData.belts;
  // Points are cloned before being raised by `dy`, because the strap below is swept from the
  // unraised path.
  belts[side] = path.map((point) => point.clone().setY(point.y + dy));

  const { sides, halfWidth, halfThickness, squircle } = STRAP;
  const strap = sweepSection(path, false, sides, () => [halfWidth, halfThickness], {
    squircle,
    normalRef: () => FORWARD,
  });
  addPiece(inner, strap, interiorMaterial('carpet', { ...WEBBING, color: choice.belt ?? WEBBING.color }));
  addPiece(inner, roundedBox(0.02, 0.05, 0.007, 0.003, 3), palette.alu, lower.toArray());

  const inboard = Math.abs(x) - widths.seatHalf - 0.015;
  // Beside a passenger the buckle goes midway between console and seat: with 0.1 and 0.12 that is
  // 0.11. Otherwise it stays 2.2 cm inside the seat's edge.
  const buckleX = passenger ? (widths.consoleHalf + inboard) / 2 : inboard - 0.022;
  const buckle = roundedBox(0.03, 0.06, 0.022, 0.006, 3);
  addPiece(inner, buckle, palette.darkPlastic, [side * buckleX, hip.y + 0.04, hip.z - 0.02]);
}

/** On the pillar behind the shoulder, as high as the roof allows. */
function upperAnchor({ layout, widths }: InteriorContext, x: number, shoulder: Vector3): Vector3 {
  const { roofY, topY, rearZ, belt, halfZ, roofHalf, half } = layout;
  const side = x < 0 ? -1 : 1;
  const y = Math.min(roofY - 0.16, topY(shoulder.z) - 0.14);
  const z = Math.min(shoulder.z - 0.02, rearZ - 0.05);
  const sill = belt(z);
  // 0 at the sill and 1 at the roof; the least height of 0.05 keeps the division sound where the
  // two nearly meet.
  const up = clamp((y - sill) / Math.max(0.05, roofY - sill), 0, 1);
  const wall = halfZ(z) * lerp(1, roofHalf / half, up);
  // The outermost of three limits wins, so the anchor clears both the shoulder point and the seat
  // even where the wall is close.
  const clear = Math.max(Math.abs(shoulder.x) + 0.02, Math.abs(x) + 0.85 * widths.seatHalf + 0.02, wall - 0.045);
  return new Vector3(side * clear, y, z);
}
