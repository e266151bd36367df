// Words as flat shapes in the game's sign face, since the model has no textures.
import { convertSVGTextToPath, GlobalFonts } from '@napi-rs/canvas';
import { type BufferGeometry, Path, Shape, ShapeGeometry, ShapeUtils } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Point } from '@/scenery/chunk/ChunkBuilder';

const FONT = 'node_modules/@fontsource/barlow-condensed/files/barlow-condensed-latin-700-normal.woff';
const CAPITAL_PX = 70;
const CURVE_STEPS = 1;

GlobalFonts.registerFromPath(FONT, 'Sign');

function outlinesOf(drawing: string): Path[] {
  const outlines: Path[] = [];
  for (const [, command, numbers] of drawing.matchAll(/([MLQ])([^MLQZ]+)/g)) {
    const [x, y, endX, endY] = numbers.trim().split(' ').map(Number);
    if (command === 'M') outlines.push(new Path().moveTo(x, -y));
    else if (command === 'L') outlines.at(-1)?.lineTo(x, -y);
    else outlines.at(-1)?.quadraticCurveTo(x, -y, endX, -endY);
  }
  return outlines;
}

function letterShape(drawing: string): BufferGeometry {
  const shapes: Shape[] = [];
  for (const outline of outlinesOf(drawing)) {
    const points = outline.getPoints(CURVE_STEPS);
    // The font draws a letter clockwise, and then its counters the other way round.
    if (ShapeUtils.isClockWise(points)) shapes.push(new Shape(points));
    else shapes.at(-1)?.holes.push(new Path(points));
  }
  return new ShapeGeometry(shapes);
}

/** Faces +z, centred on `centre`. `spread` above 1 sets the letters farther apart. */
export function lettering(text: string, capitalM: number, centre: Point, spread = 1): BufferGeometry {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="200"><text y="100" font-family="Sign" font-size="100">${text}</text></svg>`;
  const drawn = convertSVGTextToPath(svg)
    .toString()
    .matchAll(/translate\(([\d.]+) 100\)" d="([^"]+)"/g);
  const letters = [...drawn].map(([, x, drawing]) => letterShape(drawing).translate(spread * Number(x), 0, 0));
  const scale = capitalM / CAPITAL_PX;
  return mergeGeometries(letters)
    .center()
    .scale(scale, scale, 1)
    .translate(...centre);
}
