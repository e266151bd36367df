/** The signs that belong to one place of a fork: the two gantries before it, and the expressway's radar. */
import { type Group, type MeshBasicMaterial, PlaneGeometry } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { once } from '@/base/loading/once';
import { type Context2d, fillDisc, fillRect, strokeBorder } from '@/render/textures/brush';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { type Spot, special } from '@/road/pieces/specialBuilders';
import { ChunkBuilder } from '@/scenery/chunk/ChunkBuilder';
import { makeCanvas2d, SIGN_BRIGHTNESS, signFont, signMaterial } from '@/scenery/signs/signPainters';
import { SIDES, type Side } from '@/track/routeModel';
import type { RoadFork } from './ForkPlanner';

/**
 * The first two keys are kinds of fork and describe the busy side; the other two describe the
 * expressway side. Each holds a name and a smaller line below it.
 */
const FORK_SIGN_TEXTS = {
  tunel: ['TÚNEL', 'trânsito pesado'],
  mata: ['MATA', 'sem iluminação'],
  radar: ['EXPRESSA', 'radar 180 km/h'],
  open: ['EXPRESSA', 'reta aberta'],
} as const;

/**
 * The canvas is four times as wide as high, like the 12 × 3 m plane in `forkGantry`; changing one
 * ratio alone would distort the lettering.
 */
const BOARD = {
  width: 1024,
  height: 256,
  green: '#0d6b3a',
  border: '#f2f2f2',
  ink: '#f5f5f5',
  arrowTilt: 0.6,
} as const;
/** Where the arrow and the text stand in each half of the board, and how wide a text may be. */
const HALVES = {
  left: { arrowX: 92, textX: 300 },
  right: { arrowX: 512 + 420, textX: 512 + 220 },
  textWidth: 330,
} as const;

/** There are eight at most, so they are never evicted. */
const boards = new Map<string, MeshBasicMaterial>();

/**
 * The busy side shows the fork's kind and the other side the expressway, with or without radar. A
 * wood on the right and a radar on the left give the key `radarmata`. Forks with the same pairing
 * share one material.
 */
function boardOf(fork: RoadFork): MeshBasicMaterial {
  const express = fork.radar === null ? 'open' : 'radar';
  // The order of `SIDES` must be left, then right, for the two names to land on the proper halves.
  const [left, right] = SIDES.map((side) => (side === fork.busy ? fork.kind : express));
  return getOrMake(boards, left + right, () => paintBoard(FORK_SIGN_TEXTS[left], FORK_SIGN_TEXTS[right]));
}

function paintBoard(left: readonly string[], right: readonly string[]): MeshBasicMaterial {
  const { width, height } = BOARD;
  const [canvas, context] = makeCanvas2d(width, height);
  fillRect(context, BOARD.green, 0, 0, width, height);
  strokeBorder(context, { width, height, color: BOARD.border, line: 10, inset: 12 });
  fillRect(context, BOARD.border, width / 2 - 3, 30, 6, 196);
  // Both styles are set once for the whole board: the texts and arrow heads use the fill, the
  // arrow shafts the stroke.
  context.fillStyle = context.strokeStyle = BOARD.ink;
  for (const side of SIDES) {
    const { arrowX, textX } = side < 0 ? HALVES.left : HALVES.right;
    const [name, detail] = side < 0 ? left : right;
    paintArrow(context, arrowX, side);
    context.font = signFont(800, 76);
    // The last argument is a maximum width, so a longer text is squeezed to 330 pixels and stays
    // clear of the arrow and the divider.
    context.fillText(name, textX, 104, HALVES.textWidth);
    context.font = signFont(700, 40);
    context.fillText(detail, textX, 178, HALVES.textWidth);
  }
  return signMaterial(canvas, SIGN_BRIGHTNESS.guide);
}

/**
 * The arrow is drawn pointing straight up about its own origin, then leans to its side by 0.6
 * radians, about 34°. Saving and restoring the context keeps the tilt, line width and cap out of
 * the text painted next.
 */
function paintArrow(context: Context2d, x: number, side: Side): void {
  context.save();
  context.translate(x, BOARD.height / 2);
  context.rotate(side * BOARD.arrowTilt);
  context.lineWidth = 16;
  context.lineCap = 'round';
  context.beginPath();
  context.moveTo(0, 62);
  // The shaft ends inside the head, whose base is at −16, so its round cap is hidden.
  context.lineTo(0, -24);
  context.stroke();
  context.beginPath();
  context.moveTo(-38, -16);
  context.lineTo(0, -70);
  context.lineTo(38, -16);
  context.fill();
  context.restore();
}

/**
 * Painted on first use and then shared by every warning sign.
 */
const radarPlate = once(() => {
  const [canvas, context] = makeCanvas2d(512, 256);
  fillRect(context, '#f2f2f2', 0, 0, canvas.width, canvas.height);
  strokeBorder(context, { width: canvas.width, height: canvas.height, color: '#111', line: 8, inset: 8 });
  fillDisc(context, '#c81e1e', 116, 128, 92);
  // The smaller light disc covers the middle of the red one and leaves a ring 22 pixels wide, so
  // it has to come second.
  fillDisc(context, '#f2f2f2', 116, 128, 70);
  context.fillStyle = '#111';
  context.font = signFont(800, 64);
  context.fillText('180', 116, 132);
  context.font = signFont(800, 40);
  context.fillText('FISCALIZAÇÃO', 360, 104, 272);
  context.fillText('ELETRÔNICA', 360, 158, 272);
  return signMaterial(canvas, 1.05);
});

/**
 * It spans the whole road, with a post 0.9 m beyond each edge. `edge` must allow for the wider
 * shoulder, as the caller does, since both posts use the same value.
 */
export function forkGantry(kit: WorldMaterials, { edge, z }: Spot, fork: RoadFork): Group {
  const b = new ChunkBuilder();
  for (const side of SIDES) b.box([0.4, 11.6, 0.4], kit.metal, [side * (edge + 0.9), 5.8, z]);
  b.box([2 * edge + 2, 0.5, 0.5], kit.metal, [0, 11.3, z]);
  b.box([12.2, 3.2, 0.1], kit.dark, [0, 13, z + 0.2]);
  // The plane faces +z, towards oncoming cars, because the road runs along −z. It stands 0.05 m in
  // front of the dark panel, which shows as a thin rim and keeps the two from flickering.
  b.add(new PlaneGeometry(12, 3), boardOf(fork), [0, 13, z + 0.3]);
  return special(kit, b.build());
}

export function radarWarning(kit: WorldMaterials, { edge, z }: Spot, { open }: RoadFork): Group {
  const b = new ChunkBuilder();
  // The plate is 3.2 m wide, so its inner end comes exactly to the road's edge and does not hang
  // over it.
  const x = open * (edge + 1.6);
  b.box([0.14, 3.1, 0.14], kit.metal, [x, 1.55, z]);
  b.add(new PlaneGeometry(3.2, 1.6), radarPlate(), [x, 3.1, z + 0.12]);
  return special(kit, b.build());
}

export function radarCamera(kit: WorldMaterials, { edge, z }: Spot, { open }: RoadFork): Group {
  const b = new ChunkBuilder();
  const poleX = open * (edge + 1.4);
  // The camera hangs 2.4 m in from the pole, which puts it 1 m inside the road's edge. Subtracting
  // `open` times the distance leads towards the road on either side.
  const cameraX = poleX - open * 2.4;
  b.box([0.22, 6.4, 0.22], kit.metal, [poleX, 3.2, z]);
  b.box([2.6, 0.14, 0.14], kit.metal, [poleX - open * 1.3, 6.2, z]);
  b.box([0.7, 0.45, 0.55], kit.dark, [cameraX, 5.9, z]);
  // The lens sticks out of the camera's +z face, the one that approaching cars see.
  b.box([0.24, 0.2, 0.06], kit.bright, [cameraX, 5.9, z + 0.3]);
  return special(kit, b.build());
}
