/** The library's shapes span one unit of texture from edge to edge; the interior's patterns want their size in metres. */
import type { BufferGeometry } from 'three';

export function inMetres<Shape extends BufferGeometry>(shape: Shape, width: number, height: number): Shape {
  const { uv } = shape.attributes;
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * width, uv.getY(i) * height);
  return shape;
}
