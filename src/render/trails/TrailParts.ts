/**
 * What one built trail is made of. A kind asks for its parts here; moving, clearing and releasing them is done for it.
 */
import { type Color, type Group, InstancedMesh } from 'three';
import { particleLevel } from '@/render/effects/particles';
import { BoltPool } from './BoltPool';
import { GhostPool } from './GhostPool';
import { GlitchBlocks } from './GlitchBlocks';
import type { TrailCar, TrailFrame } from './TrailFrame';
import { type EmitterSpec, TrailParticles } from './TrailParticles';
import { type StripSpec, TrailRibbons, type TrailStrip } from './TrailRibbons';

export class TrailParts {
  readonly emitters: TrailParticles[] = [];
  private ribbons: TrailRibbons | null = null;
  private ghosts: GhostPool | null = null;
  private bolts: BoltPool | null = null;
  private blocks: GlitchBlocks | null = null;

  constructor(
    private readonly group: Group,
    readonly car: TrailCar,
  ) {}

  /** The size of a pool at the particle level of this moment; a later change of level only scales what it emits. */
  slots(usual: number, low: number): number {
    return particleLevel() === 'low' ? low : usual;
  }

  addRibbons(specs: readonly StripSpec[], { vertexAlpha = false } = {}): readonly TrailStrip[] {
    this.ribbons = new TrailRibbons(specs, vertexAlpha);
    this.group.add(this.ribbons.mesh);
    return this.ribbons.strips;
  }

  addEmitter(spec: EmitterSpec): TrailParticles {
    const emitter = new TrailParticles(spec);
    this.emitters.push(emitter);
    this.group.add(emitter.obj);
    return emitter;
  }

  addBolts(count: number, colour: Color): BoltPool {
    this.bolts = new BoltPool(count, colour);
    this.group.add(this.bolts.mesh);
    return this.bolts;
  }

  addGhosts(copies: number): GhostPool {
    this.ghosts = new GhostPool(this.car, copies);
    this.group.add(this.ghosts.group);
    return this.ghosts;
  }

  addBlocks(): GlitchBlocks {
    this.blocks = new GlitchBlocks();
    this.group.add(this.blocks.mesh);
    return this.blocks;
  }

  /** Before the kind's own rule, so that the points it records start from where the car is now. */
  beginFrame({ dt, scroll, fx }: TrailFrame): void {
    for (let i = 0; i < this.emitters.length; i++) this.emitters[i].setScale(fx);
    this.ribbons?.update(dt, scroll, fx.bright, fx.life);
  }

  endFrame({ dt, scroll, fx }: TrailFrame): void {
    for (let i = 0; i < this.emitters.length; i++) this.emitters[i].update(dt, scroll);
    this.bolts?.update(dt, scroll);
    this.ghosts?.update(dt, scroll);
    this.blocks?.update(dt, scroll, fx.bright);
  }

  clear(): void {
    for (const part of [this.ribbons, this.bolts, this.ghosts, this.blocks, ...this.emitters]) part?.clear();
  }

  /** The sprites are shared and stay. */
  dispose(): void {
    const drawn = [this.ribbons?.mesh, this.bolts?.mesh, this.blocks?.mesh, ...this.emitters.map(({ obj }) => obj)];
    for (const object of drawn) {
      object?.geometry.dispose();
      for (const material of [object?.material].flat()) material?.dispose();
      if (object instanceof InstancedMesh) object.dispose();
    }
    this.ghosts?.dispose();
    this.group.clear();
  }
}
