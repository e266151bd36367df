/**
 * Everything that comes out of one car's exhaust: the pipes and their heat, backfires, after-fire and the nitro flame.
 */
import { AdditiveBlending, Color, Group, type Matrix4, Mesh, Sphere, Sprite, SpriteMaterial, Vector3 } from 'three';
import { randRange } from '@/base/maths';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import { type ParticleScales, particleScales } from '@/render/effects/particles';
import { emitFlameBits, fxRandom } from '@/render/effects/sparks/flameBits';
import { glowTexture } from '@/render/textures/glowTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { BangQueue } from './BangQueue';
import { FlameBatch } from './FlameBatch';
import { FlameColours } from './FlameColours';
import { ensureFlameParts, FLAME_STYLES, PLAIN_FLAME } from './flameStyles';
import { type NitroParticle, nitroParticle } from './nitroColors';
import { FULL_SIDES, LIP_M, PipeTips, pipeAxis, pipeHolder } from './pipeTips';

/**
 * A bang of full power adds 0.35 of heat, which is gone after about 0.58 s; the third in quick
 * succession reaches the limit of 1.
 */
const PIPE = { usualRadiusM: 0.075, bonnetFromY: 0.3, heatPerBang: 0.35, coolsPerSecond: 0.6 } as const;
const BOUNDS = { centreOutM: 0.65, marginM: 0.4, longestFlameM: 3.2 } as const;
const NITRO = { width: 0.82, lengthM: 1.55, flicker: 0.25 } as const;
const BANG = { allPipesChance: 0.65, stretchedTime: 1.4, longLength: 1.3, longTime: 1.25 } as const;
const BANG_CORE = { usual: new Vector3(0.45, 0.45, 0.55), piercing: new Vector3(0.5, 0.5, 1.3) } as const;
const FLASH = { colour: new Color(1.6, 0.55, 0.08), outM: 0.4, calmOpacity: 0.3 } as const;
const AFTER_FIRE = { bangs: 5, fewBangs: 2, fewBelowSize: 0.7, spanS: 0.75, jitterS: 0.06, fade: 0.12 } as const;
const SHIFT_FIRE = { length: 2.1, secondAfterS: 0.11, secondPower: 0.9 } as const;
const BITS = { perSecond: 16, outM: 0.3, speed: 2.4 } as const;

/**
 * The placement is worked out once from the outlet. The bang and the heat change later: `ignite`
 * starts a bang, `drawBang` runs it down, and `cool` takes the heat away.
 */
class Pipe {
  readonly hold: Matrix4;
  /** Against the usual pipe, and how much wider than high. */
  readonly size: number;
  readonly sx: number;
  /** The pipe points up from the bonnet, straight into the driver's view. */
  readonly hood: boolean;
  /**
   * Each pipe needs a material of its own, because `drawBang` fades the flashes separately through
   * their opacity.
   */
  readonly flash = new Sprite(
    new SpriteMaterial({ map: glowTexture(), color: FLASH.colour, blending: AdditiveBlending, depthWrite: false }),
  );
  /** The bang under way: seconds left of its duration, and its length. */
  timer = 0;
  duration = 0.1;
  length = 1;
  /** The heat of its inside, 0 to 1. */
  warm = 0;

  constructor(spot: ExhaustOutlet) {
    this.hold = pipeHolder(spot);
    this.size = spot.r / PIPE.usualRadiusM;
    this.sx = spot.sx ?? 1;
    this.hood = pipeAxis(spot).y > PIPE.bonnetFromY;
    this.pointOut(FLASH.outM, this.flash.position);
    this.flash.visible = false;
  }

  /** The point so far along its axis, in the car's space. */
  pointOut(metres: number, target: Vector3): Vector3 {
    // The holder's z axis points out of the pipe. `target` is overwritten and returned.
    return target.set(0, 0, metres).applyMatrix4(this.hold);
  }
}

/**
 * Scratch vectors shared by all exhausts, so that a frame allocates nothing. Their values hold
 * just until the next method that uses them.
 */
const scale = new Vector3();
const coreScale = new Vector3();
const point = new Vector3();
const direction = new Vector3();

/**
 * The vertices are rewritten by hand, so the batches get one fixed sphere for culling. A single
 * usual pipe has its centre 0.65 m out and a radius of 0.65 + 0.4 + 3.2 = 4.25 m. The leading 0
 * and 1 keep the radius finite for a car without pipes.
 */
function flameBounds(pipes: readonly Pipe[]): Sphere {
  const centre = new Vector3();
  for (const pipe of pipes) centre.addScaledVector(pipe.pointOut(BOUNDS.centreOutM, point), 1 / pipes.length);
  const farthestM = Math.max(0, ...pipes.map((pipe) => pipe.pointOut(0, point).distanceTo(centre)));
  const widest = Math.max(1, ...pipes.map(({ size, sx }) => size * sx));
  return new Sphere(centre, farthestM + BOUNDS.marginM + BOUNDS.longestFlameM * widest);
}

/** A lower particle level narrows a flame less than it shortens it. */
const flameWidth = (pipe: Pipe, level: ParticleScales): number => pipe.size * (0.6 + 0.4 * level.size);
/**
 * The root keeps big pipes from throwing huge flames: twice the size is twice as wide but 1.41
 * times as long. At a level size of 0.5 the width falls to 0.8 and the reach to 0.5.
 */
const flameReach = (pipe: Pipe, level: ParticleScales): number => Math.sqrt(pipe.size) * level.size;

/**
 * Orders such as `setNitro`, `bang` and the bursts change state, and `update` turns that state
 * into flame vertices, visibility and heat. It has to run every frame, also after the last order,
 * so that bangs end and pipes cool. A pipe has the same index in `pipes`, in each flame batch and
 * in the tips.
 */
export class ExhaustFx {
  readonly group = new Group();
  /** The car is not the player's: it gets the smaller particle budget. */
  others = false;
  /** The camera is in the cockpit, where flames from the bonnet would blind it. */
  inside = false;
  /** "0" without a style. */
  fireCode = '0';
  nitroOn = false;

  readonly nitroOutside: FlameBatch;
  readonly nitroCore: FlameBatch;
  readonly fireOutside: FlameBatch;
  readonly fireCore: FlameBatch;
  private readonly pipes: readonly Pipe[];
  private readonly tips: PipeTips | null = null;
  private readonly colours = new FlameColours();
  private readonly queue = new BangQueue();
  private nitroEnabled = true;
  private nitroBits: NitroParticle | null = null;
  private bitsOwed = 0;
  private timeS = 0;

  constructor(
    readonly spots: readonly ExhaustOutlet[],
    sides = FULL_SIDES,
  ) {
    const { nitroCone, fireCone, nitroCore, fireOutside, fireCore } = ensureFlameParts();
    this.pipes = spots.map((spot) => new Pipe(spot));
    const bounds = flameBounds(this.pipes);
    this.nitroOutside = new FlameBatch(nitroCone, spots.length, this.colours.nitroOutside, bounds);
    this.nitroCore = new FlameBatch(nitroCone, spots.length, nitroCore, bounds);
    this.fireOutside = new FlameBatch(fireCone, spots.length, fireOutside, bounds);
    this.fireCore = new FlameBatch(fireCone, spots.length, fireCore, bounds);
    // Without pipes the batches still exist, with no copies and outside the group, so that
    // `update` and the setters need no special case.
    if (spots.length === 0) return;
    this.tips = new PipeTips(spots, sides);
    this.group.add(this.tips.group, this.nitroOutside, this.nitroCore, this.fireOutside, this.fireCore);
    this.group.add(...this.pipes.map((pipe) => pipe.flash));
  }

  get fireSparks(): boolean {
    return this.colours.style?.sparks === true;
  }

  setFire(code: string): void {
    const style = FLAME_STYLES.get(code) ?? null;
    this.fireCode = style ? code : '0';
    // Styles are compared as objects. `fireCode` is already set, so an unknown code reads "0" even
    // when nothing else changes.
    if (style === this.colours.style) return;
    this.colours.setStyle(style);
    this.wearColours();
  }

  setNitroStyle(enabled: boolean, colourId: string): void {
    this.nitroEnabled = enabled;
    this.nitroBits = nitroParticle(colourId);
    this.colours.setNitro(colourId);
    this.wearColours();
  }

  setNitro(on: boolean): void {
    this.nitroOn = on;
  }

  setMouth(visible: boolean): void {
    if (this.tips) this.tips.mouths.visible = visible;
  }

  /** Writes the world point `metres` out of a random pipe. Answers false for a car without pipes. */
  randomOutlet(metres: number, target: Vector3): boolean {
    // For an empty list `at(0)` gives undefined, and `target` stays untouched.
    const pipe = this.pipes.at(Math.floor(Math.random() * this.pipes.length));
    if (pipe) this.group.localToWorld(pipe.pointOut(metres, target));
    return pipe !== undefined;
  }

  /** One backfire of `power` 0 to 1. Without `flame` it only heats the pipes. */
  bang(power: number, flame: boolean, lengthFactor = 1): void {
    // -1 stands for all pipes. With two pipes, each one takes part in 0.65 + 0.35 / 2, or about
    // 83%, of the bangs.
    const only = Math.random() < BANG.allPipesChance ? -1 : Math.floor(Math.random() * this.pipes.length);
    for (let index = 0; index < this.pipes.length; index++) {
      if (only >= 0 && index !== only) continue;
      const pipe = this.pipes[index];
      pipe.warm = Math.min(1, pipe.warm + PIPE.heatPerBang * power);
      if (flame) this.ignite(pipe, power, lengthFactor);
    }
  }

  /** The crackle after the nitro or the throttle is let go. Only fire styles have it. */
  afterFire(power = 1): void {
    const { style } = this.colours;
    if (!style) return;
    const long = style.long ?? 1;
    const few = particleScales(this.others).size < AFTER_FIRE.fewBelowSize;
    const count = Math.round((few ? AFTER_FIRE.fewBangs : AFTER_FIRE.bangs) * long);
    // A new burst replaces what is left of the last one, including the second bang of a gear
    // shift.
    this.queue.clear();
    for (let nth = 0; nth < count; nth++) {
      // Bangs are about 0.15 s apart at the full count, more than the jitter of 0.06 s, so they
      // keep their order. With 5 bangs and `long` 1 the powers fall from 1 through 0.88, 0.76 and
      // 0.64 to 0.52. The queue drops whatever exceeds its 16 places.
      const inS = (AFTER_FIRE.spanS * long * nth) / count + randRange(0, AFTER_FIRE.jitterS);
      this.queue.add(inS, power * (1 - (AFTER_FIRE.fade * nth) / long));
    }
  }

  /**
   * The first bang is lit at once, the second waits in the queue behind or among those of a
   * running after-fire. Power above 1 is cut here for the first and in `update` for the second.
   */
  shiftFire(power = 1): void {
    if (!this.colours.style?.shift) return;
    this.bang(Math.min(1, power), true, SHIFT_FIRE.length);
    this.queue.add(SHIFT_FIRE.secondAfterS, SHIFT_FIRE.secondPower * power);
  }

  update(dt: number): void {
    this.timeS += dt;
    this.queue.advance(dt);
    // Runs before the pipes are drawn, so a bang shows in the frame in which it falls due. A long
    // frame can release several.
    while (this.queue.due) this.bang(Math.min(1, this.queue.shift()), true, randRange(1.9, 2.8));

    const level = particleScales(this.others);
    const nitro = this.nitroOn && this.nitroEnabled;
    // Carries the fraction of a bit from frame to frame: at 60 frames a second 0.27 is owed per
    // frame, so a pipe sheds one about every fourth. Switching off drops the remainder.
    this.bitsOwed = nitro ? this.bitsOwed + BITS.perSecond * dt : 0;
    const bits = Math.floor(this.bitsOwed);
    this.bitsOwed -= bits;

    let fire = false;
    for (let index = 0; index < this.pipes.length; index++) {
      if (nitro) this.drawNitro(index, level, bits);
      // Has to be called for every pipe, even once `fire` is true, because it also runs the timers
      // down and clears flames that have ended.
      if (this.drawBang(index, level, dt)) fire = true;
      this.cool(index, dt);
    }
    if (nitro || fire) this.colours.animate(this.timeS, level.bright);
    this.nitroOutside.show(nitro);
    this.nitroCore.show(nitro);
    this.fireOutside.show(fire);
    this.fireCore.show(fire);
  }

  dispose(): void {
    // Sprites are not meshes and are passed over: the library shares one geometry among all of
    // them. Their materials are freed below.
    this.group.traverse((object) => {
      if (object instanceof Mesh) object.geometry.dispose();
    });
    for (const pipe of this.pipes) pipe.flash.material.dispose();
    this.colours.dispose();
  }

  /**
   * `nitroOutside` is absent because it keeps the material it was built with, which `FlameColours`
   * holds for this car.
   */
  private wearColours(): void {
    this.nitroCore.material = this.colours.nitroCore;
    this.fireOutside.material = this.colours.fire.fireOutside;
    this.fireCore.material = this.colours.fire.fireCore;
  }

  private isHidden(pipe: Pipe): boolean {
    return this.inside && pipe.hood;
  }

  private ignite(pipe: Pipe, power: number, lengthFactor: number): void {
    const long = this.colours.style?.long !== undefined;
    const stretch = (lengthFactor > 1 ? BANG.stretchedTime : 1) * (long ? BANG.longTime : 1);
    this.shedBits(pipe, 2 + Math.floor(3 * power * fxRandom()));
    // Replaces a bang still under way. Both values start equal, so that `drawBang` can read the
    // share of time left as `timer / duration`. A queued bang has a length factor above 1 and so
    // lasts 1.4 times as long.
    pipe.timer = pipe.duration = (randRange(0.06, 0.12) + 0.04 * power) * particleScales(this.others).life * stretch;
    pipe.length = (0.5 + 1.1 * power) * randRange(0.8, 1.2) * lengthFactor * (long ? BANG.longLength : 1);
  }

  private shedBits(pipe: Pipe, count: number): void {
    // The fire style's bits go before those of the nitro colour, for nitro and bangs alike.
    const kind = this.colours.style?.bits ?? this.nitroBits;
    if (!kind || count === 0 || this.isHidden(pipe)) return;
    this.group.localToWorld(pipe.pointOut(BITS.outM, point));
    direction.setFromMatrixColumn(pipe.hold, 2).transformDirection(this.group.matrixWorld);
    emitFlameBits(kind, point, direction, BITS.speed, count, this.others);
  }

  private drawNitro(index: number, level: ParticleScales, bits: number): void {
    const pipe = this.pipes[index];
    if (this.isHidden(pipe)) {
      // The batch may still be shown for other pipes, so this copy's old vertices must be cleared.
      this.nitroOutside.off(index);
      this.nitroCore.off(index);
      return;
    }
    const { w, l, coreW, coreL } = this.colours.style ?? PLAIN_FLAME;
    const width = flameWidth(pipe, level) * w * NITRO.width;
    const length = flameReach(pipe, level) * l * NITRO.lengthM * randRange(1 - NITRO.flicker, 1 + NITRO.flicker);
    this.nitroOutside.put(index, pipe.hold, LIP_M, scale.set(width * pipe.sx, width, length));
    // Shrinks `scale` in place, so the outer flame must have been written before.
    this.nitroCore.put(index, pipe.hold, LIP_M, scale.multiply(coreScale.set(coreW, coreW, coreL)));
    this.shedBits(pipe, bits);
  }

  /** Answers whether the pipe shows a flame. */
  private drawBang(index: number, level: ParticleScales, dt: number): boolean {
    const pipe = this.pipes[index];
    const { flash } = pipe;
    // Read before the timer is reduced, so that even a bang shorter than the frame is drawn once.
    const lit = pipe.timer > 0 && !this.isHidden(pipe);
    pipe.timer = Math.max(0, pipe.timer - dt);
    // The flash still holds the state of the last frame, so the vertices are cleared just once,
    // when the flame goes out.
    if (flash.visible && !lit) {
      this.fireOutside.off(index);
      this.fireCore.off(index);
    }
    flash.visible = lit;
    if (!lit) return false;

    const left = pipe.timer / pipe.duration;
    // The root lets the flame stay large and collapse late: with a quarter of the time left,
    // `swell` is still 0.5 and the length factor 0.7. The flash below fades in step with the time
    // itself.
    const swell = Math.sqrt(left);
    const width = flameWidth(pipe, level) * (0.8 + 0.5 * swell);
    const reach = flameReach(pipe, level);
    const core = (this.colours.style ?? PLAIN_FLAME).coreL > 1 ? BANG_CORE.piercing : BANG_CORE.usual;
    scale.set(width * pipe.sx, width, reach * pipe.length * (0.4 + 0.6 * swell));
    this.fireOutside.put(index, pipe.hold, LIP_M, scale);
    this.fireCore.put(index, pipe.hold, LIP_M, scale.multiply(core));
    flash.scale.setScalar(reach * (0.5 + 0.9 * pipe.length * left));
    flash.material.opacity = left * level.bright * (a11yState.photo ? FLASH.calmOpacity : 1);
    return true;
  }

  private cool(index: number, dt: number): void {
    const pipe = this.pipes[index];
    // Tested before cooling, so the step that reaches 0 is still painted and the pipe does not
    // keep a trace of its glow.
    if (pipe.warm === 0) return;
    pipe.warm = Math.max(0, pipe.warm - PIPE.coolsPerSecond * dt);
    this.tips?.paintHeat(index, pipe.warm);
  }
}
