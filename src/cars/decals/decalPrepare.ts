/** The game's way to compile a sticker mesh before it is seen. Apart from the stickers, which it may never download. */
import type { Mesh } from 'three';

let prepare: ((mesh: Mesh) => Promise<unknown>) | undefined;

export function setDecalPrepare(hook: typeof prepare): void {
  prepare = hook;
}

/** Undefined where nobody compiles ahead. */
export function decalPreparation(mesh: Mesh): Promise<unknown> | undefined {
  return prepare?.(mesh);
}
