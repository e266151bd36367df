/** The rear seats, which are only there when somebody sits on them. */
import { Group, type Material } from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { MatKit } from '@/cars/figures/MatKit';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { roundedBox } from '../../cabinShapes';
import { addGroup, addPiece, SIDES } from './pieces';

/**
 * Builds two rear places side by side in one group, with the materials drawn from a kit of its
 * own. The group is returned unattached, so the caller hangs it in a scene. The caller also owns
 * its end: `dispose` frees the geometries and the kit, but does not take the group off its parent.
 */
const CUSHION = { color: 0x23262d, rough: 0.55, emi: 0.35, rim: 0.4 } as const;
const PIPING = { rough: 0.5, emi: 0.4, rim: 0.2 } as const;
const WIDEST_M = 1.2;
const LEAN = 0.28;

export interface RearBench {
  readonly group: Group;
  readonly kit: MatKit;
  dispose(): void;
}

/** `z` and `y` are those of a rear seat's hip. */
export function buildRearBench(frame: CabinFrame, z: number, y: number, pipingColour: number): RearBench {
  const kit = new MatKit();
  const cushion: Material = kit.std(CUSHION.color, CUSHION);
  const piping: Material = kit.std(pipingColour, PIPING);
  const group = new Group();
  group.name = 'passenger:rear-bench';
  const bench = addGroup(group, [0, y, z]);
  // With `half` at 0.7 the 1.3 m is cut to 1.2; each cushion is then 0.565 m wide, centred 0.3 m
  // off the middle.
  const width = Math.min(2 * frame.half - 0.1, WIDEST_M);
  for (const side of SIDES) {
    const x = (side * width) / 4;
    addPiece(bench, roundedBox(width / 2 - 0.035, 0.13, 0.5, 0.05, 4), cushion, [x, -0.085, -0.04]);
    addPiece(bench, roundedBox(width / 2 - 0.035, 0.62, 0.13, 0.05, 4), cushion, [x, 0.26, 0.2], LEAN);
    // Its depth of 0.135 is the backrest's 0.2 less half its thickness, which puts the piping on
    // the front face.
    addPiece(bench, roundedBox(0.012, 0.5, 0.005, 0.002, 2), piping, [x, 0.26, 0.135], LEAN);
    addPiece(bench, roundedBox(0.17, 0.12, 0.08, 0.035, 4), cushion, [x, 0.62, 0.3], LEAN);
  }
  return {
    group,
    kit,
    dispose() {
      for (const { geometry } of meshesUnder(group)) geometry.dispose();
      kit.dispose();
    },
  };
}
