/**
 * Brings the cubes in 3D to a row of cards, once there is a sealed one. Until they come, and wherever they cannot, the
 * cards keep the cubes that their style sheet draws.
 */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { stageOptions, stageStillUrl, weakStageDevice } from '@/scenery/stages/stageOptions';
import type { CubeLook, CubeStage, GalpaoCubes } from './GalpaoCubes';

export class CubeLayer {
  cubes: GalpaoCubes | null = null;
  /** A weak device is shown a picture of a cube instead. */
  private readonly still = weakStageDevice();
  private layer: HTMLElement | null = null;
  private state: 'idle' | 'loading' | 'failed' | 'over' = 'idle';
  private paused = false;
  private stages: readonly CubeStage[] = [];

  /** @param root gets the classes `gp-still`, `gp3-wait` while they load, and `gp3-on` while they are there */
  constructor(
    private readonly root: HTMLElement,
    private readonly look: CubeLook,
  ) {
    root.classList.toggle('gp-still', this.still);
    if (this.still) root.style.setProperty('--gp-still', `url('${stageStillUrl('cubo')}')`);
  }

  /** @param deck holds the cards, and scrolls with them, so the cubes need no telling */
  sync(deck: HTMLElement, stages: readonly CubeStage[]): void {
    this.stages = stages;
    // A deck that was drawn anew has lost it.
    if (this.layer && this.layer.parentElement !== deck) deck.append(this.layer);
    if (this.cubes) this.cubes.setStages(stages);
    else if (stages.length > 0 && this.state === 'idle' && !this.still) void this.load(deck);
  }

  pause(on: boolean): void {
    this.paused = on;
    this.cubes?.pause(on);
    if (!on) this.cubes?.requestLayout();
  }

  dispose(): void {
    this.state = 'over';
    this.cubes?.dispose();
    this.cubes = null;
    this.layer?.remove();
  }

  private async load(deck: HTMLElement): Promise<void> {
    this.state = 'loading';
    this.root.classList.add('gp3-wait');
    const layer = mountMarkup(html`<div class="gp3-layer" aria-hidden="true"></div>`, deck);
    this.layer = layer;
    const module = await import('./GalpaoCubes').catch(() => null);
    const cubes = (await module?.GalpaoCubes.create(layer, stageOptions(), this.look)) ?? null;
    this.root.classList.remove('gp3-wait');
    if (!cubes || this.isOver()) {
      // A row that was just being moved is no failure; any other is only tried again when the screen opens anew.
      if (!this.isOver()) this.state = layer.isConnected ? 'failed' : 'idle';
      cubes?.dispose();
      layer.remove();
      this.layer = null;
      return;
    }
    this.cubes = cubes;
    this.root.classList.add('gp3-on');
    cubes.pause(this.paused);
    cubes.setStages(this.stages);
  }

  private isOver(): boolean {
    return this.state === 'over';
  }
}
