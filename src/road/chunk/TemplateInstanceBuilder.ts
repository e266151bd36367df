/** Composes a template from cached parts, its road and its scenery, and bakes only the parts that are missing. */
import { Group, Mesh } from 'three';
import type { Bake } from '@/scenery/chunk/ChunkBuilder';
import { acquireShared } from '@/scenery/chunk/sharedGeometry';
import { sharedCopy } from './sharedCopy';

export interface PartCache {
  get(key: string): Group | undefined;
  /** Stores a part and answers the group to use, which is an older one when the key is taken. */
  put(key: string, part: Group): Group;
}

export class TemplateInstanceBuilder<Spec extends { key: string }> implements Bake {
  /** Owns one reference on each geometry that it shows, so it outlives the cached parts. */
  readonly result = new Group();

  /** The parts at hand, in the order of `specs`. */
  private readonly parts: Group[] = [];
  private baker: Bake | null = null;
  private composed = false;

  constructor(
    private readonly cache: PartCache,
    private readonly specs: readonly Spec[],
    private readonly record: (spec: Spec) => Bake,
  ) {}

  step(deadline: number): boolean {
    while (this.parts.length < this.specs.length) {
      const spec = this.specs[this.parts.length];
      const cached = this.baker ? undefined : this.cache.get(spec.key);
      if (cached) {
        this.parts.push(cached);
        continue;
      }
      if (!this.baker) {
        this.baker = this.record(spec);
        if (performance.now() > deadline) return false;
      }
      if (!this.baker.step(deadline)) return false;
      this.parts.push(this.cache.put(spec.key, this.baker.result));
      this.baker = null;
      if (this.parts.length < this.specs.length && performance.now() > deadline) return false;
    }
    if (!this.composed) this.compose();
    return true;
  }

  build(): Group {
    this.step(Number.POSITIVE_INFINITY);
    return this.result;
  }

  cancel(): void {
    this.baker?.cancel();
  }

  private compose(): void {
    this.composed = true;
    this.parts.forEach((part, i) => {
      // A part may have been evicted since it was looked up. A rebuilt one hands over the references it was born with.
      const source = acquireAll(part) ? part : this.record(this.specs[i]).build();
      for (const mesh of source.children) this.result.add(sharedCopy(mesh));
    });
  }
}

/** Takes a reference on every geometry of a part, or on none. */
function acquireAll(part: Group): boolean {
  const geometries = part.children.filter((child) => child instanceof Mesh).map((mesh) => mesh.geometry);
  const taken = geometries.filter(acquireShared);
  if (taken.length === geometries.length) return true;
  for (const geometry of taken) geometry.dispose();
  return false;
}
