/** What the owner of a stage may write into a mesh's user data, for the stage's bloom and shadows. */
import type { Object3D } from 'three';

interface StageMarks {
  /** Glows although its material is lit, textured or transparent. */
  bloom?: boolean;
  noBloom?: boolean;
  /** Transparent only while it fades: it still covers what glows behind it. */
  fade?: boolean;
  noShadow?: boolean;
}

export function stageMarks(object: Object3D): StageMarks {
  return object.userData;
}
