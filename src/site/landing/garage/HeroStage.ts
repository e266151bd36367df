/**
 * The 3D view of the landing page's garage. It is loaded on demand and has neither the game's code nor its 3D library:
 * it draws what `scripts/models/landingCars.ts` has exported from the game's car builder.
 */
import { CarPainter, type Light, type Triple, type View } from './CarPainter';
import { type CarShape, fetchCarFile } from './carFile';
import { type CarEntry, HeroCar, LOW_M, type Worn } from './HeroCar';
import { type Side, Turntable } from './Turntable';

interface HeroOptions {
  /**
   * Stops what moves by itself: the idle turn, the coasting after a drag, the camera's retreat
   * during nitro, and the rainbow's own redraws. Sides and arrow keys then jump to their angle.
   */
  reduced: boolean;
  /** The car to show first. */
  start: number;
  onFirstFrame(): void;
  onSpin(): void;
}

type Glow = (at: Triple, size: number, colour: Triple) => void;

const SHARPEST = 2;
/**
 * Drawing pauses when nothing moves, so the gap since the last frame can be many seconds. Capped,
 * a nitro started after a pause begins with a step of 0.05 s at most, not at its end.
 */
const LONGEST_STEP_S = 0.05;
/** Of the lamps along the walls. */
const TONE: Triple = [0.55, 0.6, 0.7];
const NEON_LIGHT = 1.6;
const BLACK_RIM = 0x1a1b1e;
const NO_LIGHT: Triple = [0, 0, 0];
/**
 * The paint with this id is recoloured before each draw; one round of the hues takes 1 / 0.12,
 * about 8.3 seconds.
 */
const RGB = { paint: 'rgb', turnsPerSecond: 0.12 } as const;
const GLOWS = {
  head: { size: 1.5, light: [0.62, 0.6, 0.52] },
  tail: { size: 1.1, light: [0.55, 0.03, 0.02] },
  laser: { size: 0.85, strength: 1.3 },
  flame: { size: 1.5, light: [0.35, 0.45, 1], stretchM: 0.55, puffs: 4 },
} as const;
const NITRO = { seconds: 1.5, backM: 1.1, wheelTurns: 7 } as const;

/**
 * Splits 0xRRGGBB and undoes the screen's curve, since the shaders reckon in linear light: 0xff
 * stays 1, but 0x80 becomes about 0.22.
 */
function linear(colour: number): Triple {
  const part = (shift: number) => (((colour >> shift) & 255) / 255) ** 2.2;
  return [part(16), part(8), part(0)];
}

const times = ([r, g, b]: Triple, by: number): Triple => [r * by, g * by, b * by];

/**
 * Three cosine waves, each a third of a turn apart; squaring deepens the dips. Turn 0 gives about
 * [1, 0.07, 0.07], a red; near 0.33 blue peaks, near 0.67 green.
 */
function rainbow(turn: number): Triple {
  const part = (shift: number) => (0.5 + 0.5 * Math.cos(2 * Math.PI * (turn + shift))) ** 2;
  return [part(0), part(0.33), part(0.67)];
}

/**
 * Setters change state and call wake(), which asks for one frame; frame() moves everything on,
 * draws, and wakes itself again while something still moves. A new setter that forgets wake()
 * shows nothing until another cause redraws.
 */
class HeroStage {
  private readonly painter: CarPainter;
  private readonly table: Turntable;
  /**
   * Holds promises, not cars, so a second request during a download joins the first one.
   */
  private readonly cars = new Map<number, Promise<HeroCar>>();
  /**
   * Every HeroCar gets this same object and reads it in dress(). Change its fields; a new object
   * put in its place would not reach the cars already built.
   */
  private readonly worn: Worn = { tint: 'dark', rim: linear(BLACK_RIM) };
  private neon = NO_LIGHT;
  private laser = NO_LIGHT;
  private car: HeroCar | null = null;
  /** The car that was asked for last: it may still be on its way. */
  private wanted = -1;
  private isLow = false;
  private nitroLeft = 0;
  private wheelTurn = 0;
  private lastAt = 0;
  /**
   * The id of the requested frame, or 0 when none is pending; it keeps several wake() calls from
   * asking for more than one.
   */
  private nextFrame = 0;
  private isInView = true;
  private isFirst = true;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly entries: readonly CarEntry[],
    private readonly options: HeroOptions,
  ) {
    this.painter = new CarPainter(canvas);
    this.table = new Turntable(canvas, options.reduced, () => {
      options.onSpin();
      this.wake();
    });
  }

  /** Draws from now on, whenever the canvas can be seen. */
  open(): void {
    new ResizeObserver(() => this.fitCanvas()).observe(this.canvas);
    new IntersectionObserver(([{ isIntersecting }]) => {
      this.isInView = isIntersecting;
      this.wake();
    }).observe(this.canvas);
    this.fitCanvas();
  }

  async show(index: number): Promise<void> {
    this.wanted = index;
    const car = await this.carAt(index);
    // The visitor may have gone on to another one meanwhile.
    if (this.wanted !== index) return;
    // Going back to stock needs no download, so this finishes at once. It also marks stock as
    // wanted in each slot used, so a part still loading for the old car is dropped on arrival.
    this.car?.undress();
    this.car = car;
    // A car from the map may still wear the tint and rim colour of its last visit.
    car.dress();
    this.wake();
  }

  setPaint(id: string): void {
    this.car?.setPaint(id);
    this.wake();
  }

  /**
   * Waits for the rim's file before redrawing. If a later choice has overtaken it, the car stays
   * as it is; a failed download rejects to the caller.
   */
  async setRim(id: string): Promise<void> {
    await this.car?.setRim(id);
    this.wake();
  }

  async setPart(key: string, option: string): Promise<void> {
    await this.car?.setPart(key, option);
    this.wake();
  }

  setRimColor(colour: number): void {
    this.worn.rim = linear(colour);
    this.car?.dress();
    this.wake();
  }

  setTint(tint: string): void {
    this.worn.tint = tint;
    this.car?.dress();
    this.wake();
  }

  setNeon(colour: number | null): void {
    this.neon = colour === null ? NO_LIGHT : times(linear(colour), NEON_LIGHT);
    this.wake();
  }

  setLaser(colour: number | null): void {
    this.laser = colour === null ? NO_LIGHT : linear(colour);
    this.wake();
  }

  setLow(isLow: boolean): void {
    this.isLow = isLow;
    this.wake();
  }

  view(side: Side): void {
    this.table.turnTo(side);
    this.wake();
  }

  nitro(): void {
    this.nitroLeft = NITRO.seconds;
    this.wake();
  }

  private carAt(index: number): Promise<HeroCar> {
    const known = this.cars.get(index);
    if (known) return known;
    const entry = this.entries[index];
    const car = fetchCarFile(entry.src).then((file) => new HeroCar(this.painter, entry, this.worn, file));
    this.cars.set(index, car);
    // The next try may have a better connection.
    car.catch(() => this.cars.delete(index));
    return car;
  }

  /**
   * Setting a canvas's size clears it, hence the wake(). At least one pixel each way keeps the
   * turntable's aspect from dividing by zero. With a pixel ratio of 3, a canvas 400 CSS pixels
   * wide gets 800, not 1200.
   */
  private fitCanvas(): void {
    const { canvas } = this;
    const sharpness = Math.min(SHARPEST, devicePixelRatio);
    canvas.width = Math.max(1, Math.round(canvas.clientWidth * sharpness));
    canvas.height = Math.max(1, Math.round(canvas.clientHeight * sharpness));
    this.wake();
  }

  /** Draws again only while something moves and the car is in view. */
  private wake(): void {
    if (!this.nextFrame && this.isInView) this.nextFrame = requestAnimationFrame((now) => this.frame(now));
  }

  private frame(now: number): void {
    // Must be cleared before the wake() below, which would otherwise take this frame as still
    // pending and end the movement.
    this.nextFrame = 0;
    const { car, table, options } = this;
    if (!car) return;
    const dt = Math.min(LONGEST_STEP_S, Math.max(0, (now - this.lastAt) / 1000));
    this.lastAt = now;
    table.step(dt);
    this.nitroLeft = Math.max(0, this.nitroLeft - dt);
    // Half a sine wave over the burst: 0 at the start, 1 with 0.75 s left, 0 again at the end.
    // Camera and wheels thus ease in and out, and the frame that reaches 0 puts the camera back.
    const burst = Math.sin((Math.PI * this.nitroLeft) / NITRO.seconds);
    table.back = options.reduced ? 0 : NITRO.backM * burst;
    this.wheelTurn += 2 * Math.PI * NITRO.wheelTurns * burst * dt;
    const isRainbow = car.paint === RGB.paint;
    if (isRainbow) car.recolour('paint', { colour: rainbow((now / 1000) * RGB.turnsPerSecond) });
    this.draw(car, burst);
    if (this.isFirst) options.onFirstFrame();
    this.isFirst = false;
    if (table.moves || this.nitroLeft > 0 || (isRainbow && !options.reduced)) this.wake();
  }

  private draw(car: HeroCar, burst: number): void {
    const { painter, isLow } = this;
    const view = this.table.view();
    const lit: Light = { tone: TONE, neon: this.neon, shimmer: car.shimmer };
    // Kept as an array because a generator runs out after one pass, and the pieces are drawn
    // twice.
    const placed = [...car.placed(isLow, this.wheelTurn)];
    painter.begin();
    // The order makes the picture: the mirrored car, the floor laid over it, the upright car, and
    // last the glows.
    painter.drawCar(view, lit, -1, placed);
    painter.drawFloor(view, lit, [car.shape.width / 2, car.shape.length / 2]);
    painter.drawCar(view, lit, 1, placed);
    const drop = isLow ? LOW_M : 0;
    const glow: Glow = ([x, y, z], size, colour) => painter.drawGlow(view, [x, y - drop, z], size, colour);
    drawLamps(glow, car.shape, view, this.laser);
    if (burst > 0) drawFlames(glow, car.pipes, burst, this.nitroLeft);
  }
}

/** A lamp shines only towards those whom it faces. */
function drawLamps(glow: Glow, { head, tail, laser }: CarShape, { eye }: View, laserLight: Triple): void {
  // The nose points towards negative z. For an eye at [3, 0, -4] this is -0.8, so the head lamps
  // shine at 0.8 and the tail lamps at 0.
  const towardsRear = eye[2] / Math.hypot(...eye);
  const [fromFront, fromRear] = [Math.max(0, -towardsRear), Math.max(0, towardsRear)];
  for (const side of [1, -1]) {
    glow([side * head[0], head[1], head[2]], GLOWS.head.size, times(GLOWS.head.light, fromFront));
    glow([side * tail[0], tail[1], tail[2]], GLOWS.tail.size, times(GLOWS.tail.light, fromRear));
  }
  // The root lets the dot fade later than the head lamps: where they are down to 0.25, it still
  // has 0.5 of its strength.
  glow(laser, GLOWS.laser.size, times(laserLight, GLOWS.laser.strength * Math.sqrt(fromFront)));
}

function drawFlames(glow: Glow, pipes: readonly Triple[], burst: number, nitroLeft: number): void {
  const { size, light, stretchM, puffs } = GLOWS.flame;
  for (const [x, y, z] of pipes) {
    // Each puff sits further back and is smaller: from 0.1 m behind the pipe at size 1.5 to about
    // 0.51 m at 0.825. The flicker runs between 0.6 and 1, shifted from puff to puff.
    for (let puff = 0; puff < puffs; puff++) {
      const share = puff / puffs;
      const flicker = 0.8 + 0.2 * Math.sin(90 * nitroLeft + 2 * puff);
      glow([x, y, z + 0.1 + stretchM * share], size * (1 - 0.6 * share), times(light, burst * flicker));
    }
  }
}

/**
 * If the first car fails to load, this rejects before any observer is set up. Otherwise open()
 * sizes the canvas before the first requested frame is drawn.
 */
export async function mountHero(canvas: HTMLCanvasElement, entries: readonly CarEntry[], options: HeroOptions) {
  const stage = new HeroStage(canvas, entries, options);
  await stage.show(options.start);
  stage.open();
  return stage;
}

/**
 * Exported as a type only, so a stage is made through mountHero().
 */
export type HeroHandle = HeroStage;
