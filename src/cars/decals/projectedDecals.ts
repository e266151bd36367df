/**
 * A car's stickers, as one mesh. They wait for their picture and their font, so they come a moment after the car; of
 * several builds under way only the newest is ever shown.
 */
import { BufferGeometry, type Mesh, type Object3D } from 'three';
import { runSliced, runSync } from '@/base/loading/slicedJobs';
import type { DecalFields } from '@/cars/look/carLook';
import { type DecalSet, readDecals } from '@/cars/look/decals';
import { switchOn } from '@/shell/launch/launchSwitches';
import { acquireAtlas, type DecalAtlas, releaseAtlas } from './decalAtlas';
import { decalPreparation } from './decalPrepare';
import { Overlay } from './Overlay';
import type { DecalSurface } from './paintSurfaces';
import { stickerGeometry } from './stickerGeometry';

const SLICE_MS = 6;

export class DecalHandle extends Overlay {
  /** What the mesh is textured from. */
  atlas: DecalAtlas | null = null;
  /** Completes when the latest build has been shown, found empty or dropped. */
  ready: Promise<void> = Promise.resolve();
  /** Aborted by the next build, and by the car's disposal. */
  private build = new AbortController();

  constructor(readonly surf: DecalSurface) {
    super('decals');
  }

  nextBuild(): AbortSignal {
    this.build.abort();
    this.build = new AbortController();
    return this.build.signal;
  }

  /** Takes over the caller's hold on the atlas. Answers whether there is anything to draw. */
  wear(geometry: BufferGeometry, atlas: DecalAtlas | null): boolean {
    releaseAtlas(this.atlas);
    this.atlas = atlas;
    return this.install(geometry, atlas ? [atlas.material] : []);
  }

  protected release(): void {
    this.build.abort();
    releaseAtlas(this.atlas);
    this.atlas = null;
  }
}

/** A kit's own style is light text, which a light car wears the other way round. */
function shownSet(look: DecalFields, { light }: DecalSurface): DecalSet | null {
  const set = switchOn('adesivos') ? readDecals(look) : null;
  return set && light && !look.ds ? { ...set, color: set.outline, outline: set.color } : set;
}

/** Null when it was stopped, or failed. */
function inSlices(steps: Generator<void, BufferGeometry>, stale: AbortSignal): Promise<BufferGeometry | null> {
  return new Promise((resolve) => {
    const job = runSliced(steps, resolve, { priority: true, slice: SLICE_MS, onError: () => resolve(null) });
    stale.addEventListener('abort', () => {
      job.cancel();
      resolve(null);
    });
  });
}

async function showWhenCompiled(mesh: Mesh, stale: AbortSignal): Promise<void> {
  mesh.visible = false;
  await Promise.allSettled([decalPreparation(mesh)]);
  if (!stale.aborted) mesh.visible = true;
}

async function applySet(handle: DecalHandle, set: DecalSet, pace: 'sliced' | 'atOnce'): Promise<void> {
  const atlas = acquireAtlas(set);
  const stale = handle.nextBuild();
  await atlas.ready;
  const steps = stickerGeometry(set.stickers, handle.surf, atlas);
  const geometry = stale.aborted ? null : pace === 'sliced' ? await inSlices(steps, stale) : runSync(steps);
  if (!geometry || stale.aborted) return releaseAtlas(atlas);
  handle.mesh.visible = handle.wear(geometry, atlas);
  if (handle.mesh.visible && pace === 'sliced') await showWhenCompiled(handle.mesh, stale);
}

export function createDecals(body: Object3D, look: DecalFields, surf: DecalSurface): DecalHandle | undefined {
  const set = shownSet(look, surf);
  if (!set) return undefined;
  const handle = new DecalHandle(surf);
  body.add(handle.holder);
  handle.ready = applySet(handle, set, 'sliced');
  return handle;
}

/** For the editor: in one piece, as soon as the atlas is drawn. */
export function updateDecals(handle: DecalHandle, look: DecalFields): Promise<void> {
  if (handle.dead) return handle.ready;
  const set = shownSet(look, handle.surf);
  if (set) {
    handle.ready = applySet(handle, set, 'atOnce');
  } else {
    handle.nextBuild();
    handle.mesh.visible = handle.wear(new BufferGeometry(), null);
    handle.ready = Promise.resolve();
  }
  return handle.ready;
}
