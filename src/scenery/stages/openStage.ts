/** How every 3D scene of the menus begins: a GPU context of its own, and the models that stand in it. */
import type { Object3D } from 'three';
import { createStudio, disposeStudio, type Studio3D, type StudioOptions } from '@/render/stage/Studio3D';
import { loadTemplates } from '@/render/stage/stageModels';

/** The models of a scene, by name. */
export type Templates = ReadonlyMap<string, Object3D>;

interface StageRequest extends StudioOptions {
  readonly canvasClass: string;
  /** The addresses of its model files. */
  readonly models: readonly string[];
}

/**
 * The scene that `build` makes of them. Null when the device has no GPU context to spare, when a model is missing, or
 * when the host has left the page meanwhile: the page does without.
 */
export async function openStage<Scene>(
  host: HTMLElement,
  { canvasClass, models, ...options }: StageRequest,
  build: (stage: Studio3D, templates: Templates) => Scene | null | Promise<Scene>,
): Promise<Scene | null> {
  const stage = createStudio(host, options, canvasClass);
  if (!stage) return null;
  try {
    const files = await Promise.all(models.map((url) => loadTemplates(stage, url)));
    const isWanted = !stage.closed && host.isConnected;
    const scene = isWanted && (await build(stage, new Map(files.flatMap((file) => [...file]))));
    if (scene && !stage.closed) return scene;
  } catch (error) {
    console.warn(`[${canvasClass}] o palco 3D não abriu`, error);
  }
  disposeStudio(stage);
  return null;
}
