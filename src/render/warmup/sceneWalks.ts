/** The questions that the warm-ups ask of a scene graph. */
import { Light, Line, Mesh, type Object3D, Points, Sprite } from 'three';

export type Drawable = Mesh | Points | Line | Sprite;

/** Visible or not, in traversal order. */
export function drawablesOf(root: Object3D): Drawable[] {
  const drawables: Drawable[] = [];
  root.traverse((node) => {
    if (node instanceof Mesh || node instanceof Points || node instanceof Line || node instanceof Sprite)
      drawables.push(node);
  });
  return drawables;
}

export function hangsUnder(object: Object3D, root: Object3D): boolean {
  return object === root || (object.parent !== null && hangsUnder(object.parent, root));
}

export function holdsLight(object: Object3D): boolean {
  return object instanceof Light || object.children.some(holdsLight);
}
