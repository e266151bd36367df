/** What viewers light up in a race: a galaxy in the sky, fireworks ahead, and a neon trail behind the car. Each passes. */
import type { Object3D } from 'three';
import type { Game } from '@/core/Game';
import { rq } from '@/core/graphics/GraphicsState';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { SkyFx } from '@/scenery/sky/SkyFx';
import { setStreamerSky } from '@/scenery/sky/skyNight';
import type { NightSky } from '@/scenery/sky/skyThemes';
import { skyCalm } from '@/scenery/sky/skyTuning';
import { a11yState } from '@/shell/a11y/a11yState';
import { fireworkBoom } from '../../mods/liveCues';
import { FireworkShow } from '../../mods/worldFx/FireworkShow';

const LASTS_S = { galaxy: 26, fireworks: 9, trail: 22 } as const;
const TRAIL = 'neon';
/** During the festival a rocket more goes up this often, in seconds. */
const SALVO_EVERY_S = 0.5;
/** Nobody drives so far in one step: the player was put elsewhere. */
const JUMP_M = 8;

const SKY = { top: 0x12043a, horizon: 0x4a1c8c, fog: 0x1c0e40, k: 0.86 } as const;
const GALAXY = {
  name: 'galáxia',
  stars: 0xe6d0ff,
  milky: { tint: 0xc9a8ff, k: 1 },
  milkyStars: 420,
  nebula: { color: 0x7a3cff, k: 0.9 },
} satisfies NightSky;

export class StreamSights {
  private readonly fireworks = new FireworkShow();
  private readonly galaxy = new SkyFx();
  /** Seconds left of each. */
  private readonly left = { galaxy: 0, fireworks: 0, trail: 0 };
  private isFestival = false;
  private salvoIn = 0;
  /**
   * Not a number until the first frame. Both comparisons in drawFireworks then fail, and the
   * distance passed counts as 0.
   */
  private lastM = Number.NaN;

  /**
   * Both effects are prepared here, hidden or faded out, so that their shaders need not be
   * compiled in the middle of a race when a viewer first sets them off.
   */
  constructor(private readonly game: Game) {
    const prepare = (object: Object3D) => void prepareObject(game.renderer, object);
    this.fireworks.points.visible = false;
    game.scene.add(this.fireworks.points);
    game.env.group.add(this.galaxy.group);
    prepare(this.fireworks.points);
    this.galaxy.prepare(GALAXY, this.skyFlags(), prepare);
    this.galaxy.fadeOut();
  }

  showGalaxy(): void {
    // Starts the time anew and does not add to it: with 10 seconds left, another galaxy makes it
    // 26, not 36.
    this.left.galaxy = LASTS_S.galaxy;
    this.galaxy.set(GALAXY, this.skyFlags());
    setStreamerSky(this.game.env, SKY);
  }

  showTrail(): void {
    this.left.trail = LASTS_S.trail;
    this.game.effects.trail.lent = TRAIL;
  }

  showFireworks(): void {
    this.left.fireworks = Math.max(this.left.fireworks, LASTS_S.fireworks);
  }

  /** The goal's own fireworks last as long as the festival does. */
  setFestival(isOn: boolean): void {
    this.isFestival = isOn;
  }

  /** With the seconds by which the scene moves on. */
  frame(dt: number): void {
    // Updated even when its seconds are over, since the fading out goes on after hideGalaxy().
    this.galaxy.update(dt);
    if (this.runsOut('galaxy', dt)) this.hideGalaxy();
    if (this.runsOut('trail', dt)) this.game.effects.trail.lent = null;
    // The answer is not needed, because drawFireworks() reads the seconds left by itself. It has
    // to come after this countdown.
    this.runsOut('fireworks', dt);
    this.drawFireworks(dt);
  }

  /** The run is over. */
  clear(): void {
    // The sky and the trail are given back only if they are still held, so this has to look at the
    // seconds before they are set to 0.
    if (this.left.galaxy > 0) this.hideGalaxy();
    if (this.left.trail > 0) this.game.effects.trail.lent = null;
    this.left.galaxy = this.left.trail = this.left.fireworks = 0;
    this.isFestival = false;
    this.hideFireworks();
  }

  /**
   * Answers true just once, in the step that crosses zero: 0.01 left and a step of 0.016 give
   * true, and the next call stops at the first line. The sky and the trail are thus handed back a
   * single time.
   */
  private runsOut(sight: 'galaxy' | 'fireworks' | 'trail', dt: number): boolean {
    if (this.left[sight] <= 0) return false;
    this.left[sight] -= dt;
    return this.left[sight] <= 0;
  }

  private hideGalaxy(): void {
    this.galaxy.fadeOut();
    setStreamerSky(this.game.env, null);
  }

  private drawFireworks(dt: number): void {
    const { fireworks, game } = this;
    const passed = game.worldDistance - this.lastM;
    // Kept up to date even while no fireworks show. Otherwise the first frame of the next ones
    // would take all the road since the last for one jump.
    this.lastM = game.worldDistance;
    if (!this.isFestival && this.left.fireworks <= 0) {
      this.hideFireworks();
      return;
    }
    fireworks.points.visible = true;
    // In photo mode no further salvo goes up, but the rockets already in the air are still
    // updated.
    if (this.isFestival && !a11yState.photo) this.salvo(dt);
    if (fireworks.update(dt, passed >= 0 && passed < JUMP_M ? passed : 0)) fireworkBoom(game.audio);
  }

  private salvo(dt: number): void {
    this.salvoIn -= dt;
    if (this.salvoIn > 0) return;
    // Set anew and not added to, so a long step launches one rocket and does not catch up on those
    // it missed.
    this.salvoIn = SALVO_EVERY_S;
    this.fireworks.launch();
  }

  private hideFireworks(): void {
    // Called in every frame without fireworks, so the visibility also tells whether there is still
    // something to clear.
    if (!this.fireworks.points.visible) return;
    this.fireworks.points.visible = false;
    this.fireworks.clear();
  }

  /**
   * Read afresh at each showing, because the quality and the accessibility settings can change
   * between two galaxies.
   */
  private skyFlags() {
    return { low: rq(this.game) === 'low', calm: skyCalm(), photo: a11yState.photo };
  }
}
