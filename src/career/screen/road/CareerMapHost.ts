/** What the map needs of the game, on whose canvas it is drawn. */
import type { Camera, Object3D, Scene } from 'three';
import { fillsCanvas, forgetPicture } from '@/core/frame/coveredScene';
import type { Game } from '@/core/Game';
import { snap } from '@/core/graphics/tiledSnapshot';
import { settledWithin } from '@/render/warmup/timeLimit';
import { isCalm } from '@/shell/a11y/a11yState';
import { screenFade } from '@/shell/page/screenFade';
import type { MapView } from '../../race/CareerRun';

const COMPILE_LIMIT_MS = 8000;

export class CareerMapHost {
  constructor(private readonly game: Game) {}

  get look() {
    return this.game.look;
  }

  get isLow(): boolean {
    return this.game.settings.quality === 'low' || this.game.world.lowScenery;
  }

  get isCalm(): boolean {
    return isCalm();
  }

  /** The game's renderer, which knows the size of the view in layout pixels. */
  get renderer() {
    return this.game.renderer;
  }

  /** The last picture is still on the canvas. */
  get hasPicture(): boolean {
    return fillsCanvas(this.game);
  }

  show(map: MapView): void {
    screenFade();
    this.game.careerRun.crMap = map;
  }

  hide(): void {
    const { careerRun, loop } = this.game;
    if (!careerRun.crMap) return;
    screenFade();
    careerRun.crMap = null;
    forgetPicture(loop);
  }

  /** Never fails: what could not be compiled is compiled when it is drawn. */
  compile(object: Object3D, camera: Camera, lights?: Scene): Promise<void> {
    return settledWithin(this.game.renderer.renderer.compileAsync(object, camera, lights), COMPILE_LIMIT_MS);
  }

  /** None while a race begins, which needs every frame. */
  async snap<Data>(draw: Parameters<typeof snap<Data>>[1], width: number, height: number) {
    return this.game.state === 'menu' && !this.game.careerRun.crStart ? snap(this.game, draw, width, height) : null;
  }
}
