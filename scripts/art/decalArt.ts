// Draws the picture of the Tovan01 decal kit: a winged road shield. Run with `npx tsx scripts/art/decalArt.ts`.
import { writeFileSync } from 'node:fs';
import { createCanvas, Path2D, type SKRSContext2D } from '@napi-rs/canvas';

const TARGET = new URL('../../src/cars/look/art/tovan01.webp', import.meta.url);
const SIZE = 512;
const WEBP_QUALITY = 90;
const COLORS = { ink: '#111111', paper: '#f3efe6', violet: '#8b3dff', pink: '#ff3d8e', cyan: '#22d3ee' } as const;
/** A light edge around a dark one, so that the sticker reads on any paint. */
const EDGES = [
  { color: COLORS.paper, width: 28 },
  { color: COLORS.ink, width: 14 },
] as const;

/** Shapes are drawn about the centre of the picture; feathers for the right wing. */
const SHIELD = new Path2D('M0-190 120-150 120 20Q120 130 0 200Q-120 130-120 20L-120-150Z');
const FEATHERS = [
  { color: COLORS.pink, shape: new Path2D('M110-105 236-160 214-84 110-38Z') },
  { color: COLORS.violet, shape: new Path2D('M110-24 210-68 190 0 110 38Z') },
  { color: COLORS.cyan, shape: new Path2D('M100 56 186 16 166 76 84 116Z') },
];
/** The stem of the T is a road that runs to the horizon. */
const LETTER = new Path2D('M-88-116H88L80-66H16L58 104Q34 134 0 156Q-34 134-58 104L-16-66H-80Z');
const ROAD_DASHES = new Path2D('M-2-52h4l1 22h-6ZM-3-12h6l2 42h-10ZM-6 56h12l3 66h-18Z');

function onBothSides(context: SKRSContext2D, draw: () => void): void {
  for (let side = 0; side < 2; side++) {
    draw();
    context.scale(-1, 1);
  }
}

function fill(context: SKRSContext2D, shape: Path2D, style: SKRSContext2D['fillStyle']): void {
  context.fillStyle = style;
  context.fill(shape);
}

const canvas = createCanvas(SIZE, SIZE);
const context = canvas.getContext('2d');
context.translate(SIZE / 2, SIZE / 2);
context.lineJoin = 'round';

for (const edge of EDGES) {
  context.strokeStyle = edge.color;
  context.lineWidth = edge.width;
  onBothSides(context, () => {
    for (const { shape } of FEATHERS) context.stroke(shape);
  });
  context.stroke(SHIELD);
}
onBothSides(context, () => {
  for (const { shape, color } of FEATHERS) fill(context, shape, color);
});

const dusk = context.createLinearGradient(0, -SIZE / 3, 0, SIZE / 3);
dusk.addColorStop(0, COLORS.violet);
dusk.addColorStop(1, COLORS.pink);
context.stroke(SHIELD);
fill(context, SHIELD, dusk);
context.stroke(LETTER);
fill(context, LETTER, COLORS.paper);
fill(context, ROAD_DASHES, COLORS.ink);

writeFileSync(TARGET, await canvas.encode('webp', WEBP_QUALITY));
