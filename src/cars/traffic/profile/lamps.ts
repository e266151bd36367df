/** The lights of a traffic car, and the grille between its head lamps. */
import type { Material } from 'three';
import { BODY_BEVEL } from '@/cars/geometry/SideProfile';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { headLightMat, tailMat } from '@/cars/paint/lampMaterials';
import { addBox, addBoxPair, SIDES } from '@/cars/traffic/partPlacing';
import { addBlinkers, addLampHousing, addTailGlow, type FarTail, LENS_DEPTH } from '@/cars/traffic/trafficAssembly';
import type { LampSpec } from '@/cars/traffic/trafficProfiles';
import type { BodyPlan } from './BodyPlan';

/** A lamp on each side of the end at z. */
function addLampPair(plan: BodyPlan, { x, y, w, h, wrap }: LampSpec, z: number, material: Material): void {
  const { group } = plan;
  for (const side of SIDES) addLampHousing(group, w, h, [side * x, y, z]);
  addBoxPair(group, material, [w, h, LENS_DEPTH], [x, y, z]);
  if (!wrap) return;
  const wrapZ = z - Math.sign(z) * (0.05 + wrap / 2);
  addBoxPair(group, material, [0.03, 0.92 * h, wrap], [plan.flankX(y, wrapZ) - 0.004, y, wrapZ]);
}

/** Above a van's doors, or at the top of the rear window. */
function addStopLamp(plan: BodyPlan): void {
  const [[baseU, baseV], [roofU, roofV]] = plan.profile.cabin;
  const y = plan.profile.panelCabin ? plan.roofY - 0.2 : roofV - 0.05;
  // The more the window leans, the further back its glass lies at that height.
  const lean = (roofU - baseU) / (roofV - baseV);
  const z = -(baseU + lean * (y - baseV)) + (BODY_BEVEL + 0.01) * Math.hypot(1, lean);
  addBox(plan.group, tailMat, [0.22 * plan.cabinWidth, 0.03, 0.03], [0, y, z]);
}

/** Answers what the far model shows of them. */
export function addRearLamps(plan: BodyPlan): FarTail {
  const { group, side, profile } = plan;
  const { tails, tailBar } = profile;
  const z = side.rearZ(tails.y);
  const boxes: FarTail['boxes'][number][] = [[tails.x, 0, tails.w, tails.h]];
  addLampPair(plan, tails, z, tailMat);
  if (tailBar) {
    const width = 2 * (tails.x - tails.w / 2) + 0.01;
    addBox(group, tailMat, [width, tailBar.h, LENS_DEPTH], [0, tailBar.y, side.rearZ(tailBar.y) + 0.004]);
    boxes.push([0, tailBar.y - tails.y, width, tailBar.h]);
  }
  if (profile.chmsl) addStopLamp(plan);
  addTailGlow(group, profile.width, tails.y, z);
  const blinkerY = tails.y - tails.h / 2 - 0.07;
  addBlinkers(group, [0.28, 0.11, 0.05], [tails.x, blinkerY, side.rearZ(blinkerY)], 0.9);
  return { y: tails.y, z, boxes };
}

export function addFrontLamps(plan: BodyPlan): void {
  const { group, side } = plan;
  const { head, drl } = plan.profile;
  const z = side.frontZ(head.y);
  const grilleWidth = 2 * (head.x - head.w / 2) - 0.06;
  addLampPair(plan, head, z, headLightMat);
  addBox(group, CAR_MATS.grille, [grilleWidth, 0.9 * head.h, 0.03], [0, head.y - 0.01, z + 0.004]);
  addBox(group, CAR_MATS.chrome, [grilleWidth, 0.018, 0.03], [0, head.y + 0.2 * head.h, z - 0.006]);
  if (drl) addBoxPair(group, headLightMat, [0.9 * head.w, drl.h, 0.03], [head.x, drl.y, side.frontZ(drl.y) - 0.004]);
  addBlinkers(group, [0.2, 0.08, 0.05], [head.x + head.w / 2 - 0.1, head.y - head.h / 2 - 0.05, z]);
}
