/**
 * The five sights that live modifiers lay over the road: neon rain, lava, a rainbow, fireworks and coxinhas. They stand
 * around the player, and whatever lies on the road passes by as fast as the player drives.
 */
import type { Group, Object3D } from 'three';
import { a11yState } from '@/shell/a11y/a11yState';
import type { LiveModId } from '../../liveRecords';
import { FireworkShow } from './FireworkShow';
import { LavaRoad } from './LavaRoad';
import { NeonRain } from './NeonRain';
import { ARC_OPACITY, rainbowArc } from './rainbowArc';
import { SnackRain } from './SnackRain';

/** Nobody drives so far in one step: the player was put elsewhere. */
const JUMP_M = 8;

export class LiveWorldFx {
  private readonly rain = new NeonRain();
  private readonly lava = new LavaRoad();
  private readonly arc = rainbowArc();
  private readonly fw = new FireworkShow();
  private readonly snacks = new SnackRain();
  private readonly sights: readonly Object3D[] = [
    this.rain.mesh,
    this.lava.group,
    this.arc,
    this.fw.points,
    this.snacks.mesh,
  ];
  private prevD = Number.NaN;
  private fwWas = true;

  constructor(group: Group) {
    group.add(...this.sights);
  }

  /** Answers whether a rocket has burst. */
  update(dt: number, distance: number, on: ReadonlySet<LiveModId>, worldM: number): boolean {
    const { rain, lava, arc, fw, snacks } = this;
    const drivenM = distance - this.prevD;
    this.prevD = distance;
    const delta = drivenM >= 0 && drivenM < JUMP_M ? drivenM : 0;

    rain.mesh.visible = on.has('neon_rain');
    lava.group.visible = on.has('lava_road');
    arc.visible = on.has('rainbow');
    fw.points.visible = on.has('fireworks_storm');
    snacks.mesh.visible = on.has('snack_rain');

    if (rain.mesh.visible) rain.update(dt, delta);
    if (lava.group.visible) lava.update(dt, delta, worldM);
    if (arc.visible) arc.material.opacity = a11yState.photo ? ARC_OPACITY.soft : ARC_OPACITY.usual;
    if (snacks.mesh.visible) snacks.update(dt, delta);
    if (this.fwWas && !fw.points.visible) fw.clear();
    this.fwWas = fw.points.visible;
    return fw.points.visible && fw.update(dt, delta);
  }

  /** For the one draw that hands every buffer to the GPU. */
  showAll(): void {
    for (const sight of this.sights) sight.visible = true;
  }

  clear(): void {
    this.prevD = Number.NaN;
    for (const sight of this.sights) sight.visible = false;
    this.fw.clear();
  }
}
