// Words in the game's sign face as shapes, flat or raised, since the models have no textures.
import { convertSVGTextToPath, GlobalFonts } from '@napi-rs/canvas';
import { type BufferGeometry, ExtrudeGeometry, Path, Shape, ShapeGeometry, ShapeUtils } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Point } from '@/scenery/chunk/ChunkBuilder';

const FONT = 'node_modules/@fontsource/barlow-condensed/files/barlow-condensed-latin-700-normal.woff';
const CAPITAL_PX = 70;
const CURVE_STEPS = 1;
const ROUNDING_PX = 2;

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

function letterShapes(drawing: string): Shape[] {
  const shapes: Shape[] = [];
  for (const outline of outlinesOf(drawing)) {
    const points = outline.getPoints(CURVE_STEPS);
    // The font draws a letter clockwise, and then its counters the other way round.
    if (ShapeUtils.isClockWise(points)) shapes.push(new Shape(points));
    else shapes.at(-1)?.holes.push(new Path(points));
  }
  return shapes;
}

/** The font rounds its corners by less than a bevel takes off, so a bevelled letter has them sharp. */
function withSharpCorners(letter: Shape): Shape {
  const corners = (line: Path) => {
    const points = line.getPoints(CURVE_STEPS);
    return points.filter((point, n) => point.distanceTo(points[(n + points.length - 1) % points.length]) > ROUNDING_PX);
  };
  const sharp = new Shape(corners(letter));
  sharp.holes.push(...letter.holes.map((hole) => new Path(corners(hole))));
  return sharp;
}

/** The letters side by side, each made by `form` from its outlines, with capitals of 70 units. */
function word(text: string, form: (letter: Shape[]) => BufferGeometry, spread: number): BufferGeometry {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="200"><text y="100" font-family="Sign" font-size="100">${text}</text></svg>`;
  const drawn = convertSVGTextToPath(svg)
    .toString()
    .matchAll(/translate\(([\d.]+) 100\)" d="([^"]+)"/g);
  const letters = [...drawn].map(([, x, drawing]) => form(letterShapes(drawing)).translate(spread * Number(x), 0, 0));
  return mergeGeometries(letters).center();
}

/** Faces +z, centred on `centre`. `spread` above 1 sets the letters farther apart. */
export function lettering(text: string, capitalM: number, centre: Point, spread = 1): BufferGeometry {
  const scale = capitalM / CAPITAL_PX;
  return word(text, (letter) => new ShapeGeometry(letter), spread)
    .scale(scale, scale, 1)
    .translate(...centre);
}

/** Letters with a thickness and bevelled edges, their backs on `centre`. */
export function raisedLettering(text: string, capitalM: number, centre: Point, depthM: number): BufferGeometry {
  const scale = capitalM / CAPITAL_PX;
  const bevel = Math.min(2.5, depthM / scale / 3);
  const options = { depth: depthM / scale - bevel, bevelThickness: bevel, bevelSize: bevel, bevelOffset: -bevel };
  const [x, y, z] = centre;
  const raise = (letter: Shape[]) =>
    new ExtrudeGeometry(letter.map(withSharpCorners), { ...options, bevelSegments: 1 });
  return word(text, raise, 1.04)
    .scale(scale, scale, scale)
    .translate(x, y, z + depthM / 2);
}
