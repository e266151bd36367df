/**
 * The 3D view of the landing page's garage. It is loaded on demand and has neither the game's code nor its 3D library:
 * it draws what `scripts/models/landingCars.ts` has exported from the game's car builder.
 */

import { CarPainter, type Light, type Piece, type Triple } from './CarPainter';
import { type CarFile, type CarShape, type Finish, fetchCarFile, type MeshName } from './carFile';
import { type Side, Turntable } from './Turntable';

export interface CarEntry {
  src: string;
  rims: Readonly<Record<string, string>>;
  /** By part and option. */
  parts: Readonly<Record<string, Readonly<Record<string, string>>>>;
}

export interface HeroOptions {
  reduced: boolean;
  /** The car to show first. */
  start: number;
  /** Plain lamps along the walls, in place of the house's violet. */
  neutral: boolean;
  /**
   * Called from the first drawn frame, not when the files have arrived, so the page can uncover
   * the canvas with a car already on it.
   */
  onFirstFrame(): void;
  onSpin(): void;
}

const SHARPEST = 2;
/**
 * Caps the time between two frames. Drawing stops while nothing moves, so the next frame may come
 * after many seconds, and without the cap a movement would jump to its end.
 */
const LONGEST_STEP_S = 0.05;
const LOW_M = 0.05;
/**
 * Colours here are linear light from 0 to 1, as linear() makes them, and not the values of a
 * colour picker.
 */
const TONES = { neutral: [0.55, 0.6, 0.7], house: [0.36, 0.09, 1] } as const;
const NEON_LIGHT = 1.6;
const BLACK_RIM = 0x1a1b1e;
const NO_LIGHT: Triple = [0, 0, 0];
// biome-ignore format: a table
const TINTS: Readonly<Record<string, Partial<Finish>>> = {
  clear: { colour: [0.023, 0.04, 0.065],      metal: 0.1, rough: 0.04 },
  dark:  { colour: [0.0024, 0.0033, 0.006],   metal: 0.2, rough: 0.05 },
  limo:  { colour: [0.0003, 0.0003, 0.0009],  metal: 0.3, rough: 0.07 },
};
/** How much a paint changes with the angle. */
const SHIMMER: Readonly<Record<string, number>> = { chameleon: 0.85, pearl: 0.22 };
const RGB = { paint: 'rgb', turnsPerSecond: 0.12 } as const;
const GLOWS = {
  head: { size: 1.5, light: [0.62, 0.6, 0.52] },
  tail: { size: 1.1, light: [0.55, 0.03, 0.02] },
  laser: { size: 0.85, strength: 1.3 },
  flame: { size: 1.5, light: [0.35, 0.45, 1], stretchM: 0.55, puffs: 4 },
} as const;
const NITRO = { seconds: 1.5, backM: 1.1, wheelTurns: 7 } as const;

/**
 * Undoes the screen's gamma by the usual power of 2.2. For 0x1a1b1e the red byte is 26, which
 * gives about 0.0066, while 255 stays 1.
 */
function linear(colour: number): Triple {
  const part = (shift: number) => (((colour >> shift) & 255) / 255) ** 2.2;
  return [part(16), part(8), part(0)];
}

const times = ([r, g, b]: Triple, by: number): Triple => [r * by, g * by, b * by];

/**
 * Three cosine waves, each a third of a turn apart. At turn 0 red is 1 and the other two are about
 * 0.07. Whole turns repeat, so the running time can be passed in without wrapping it.
 */
function rainbow(turn: number): Triple {
  const part = (shift: number) => (0.5 + 0.5 * Math.cos(2 * Math.PI * (turn + shift))) ** 2;
  return [part(0), part(0.33), part(0.67)];
}

/** Moved to a place, and turned about the axle. */
function placeMatrix([x, y, z]: Triple, spin = 0): Float32Array {
  // The sixteen numbers go column by column, with the place in the last four. The turn is about
  // the x axis, on which the axles lie.
  const [cos, sin] = [Math.cos(spin), Math.sin(spin)];
  return Float32Array.of(1, 0, 0, 0, 0, cos, sin, 0, 0, -sin, cos, 0, x, y, z, 1);
}

/** What the visitor keeps from car to car. */
interface Worn {
  tint: string;
  rim: Triple;
}

/** One car with what it wears. */
class HeroCar {
  private readonly pieces = new Map<MeshName, Piece>();
  private readonly parts = new Map<string, Piece>();
  private stockWheels: CarFile;
  private readonly body: CarFile;
  /** What the visitor has chosen last in each slot: an older file may still be on its way. */
  private readonly wanted = new Map<string, string>();
  /**
   * Set together with the paint and read at each drawing; 0 for paints that SHIMMER does not list.
   */
  shimmer = 0;
  paint = 'stock';

  constructor(
    private readonly painter: CarPainter,
    private readonly entry: CarEntry,
    private readonly worn: Worn,
    file: CarFile,
  ) {
    this.body = this.stockWheels = file;
    for (const mesh of file.meshes) this.pieces.set(mesh.name, painter.add(file, mesh));
    this.dress();
  }

  get shape(): CarShape {
    const { shape } = this.body.head;
    if (!shape) throw new Error('This file holds no whole car.');
    return shape;
  }

  /**
   * A fitted exhaust brings its own outlets, and without them those of the body's file count. The
   * nitro flames start here, so they follow the exhaust that is chosen.
   */
  get pipes(): readonly Triple[] {
    return this.parts.get('exhaust')?.file.head.pipes ?? this.body.head.pipes ?? [];
  }

  /** The pieces and where they stand. */
  *placed(low: boolean, spin: number): Generator<readonly [Piece, Float32Array]> {
    // A lowered car sinks by 5 cm with its body and parts, while wheels and calipers stay at the
    // height of the road.
    const ground = placeMatrix([0, 0, 0]);
    const sunk = low ? placeMatrix([0, -LOW_M, 0]) : ground;
    const { wheels } = this.shape;
    for (const [number, at] of wheels.entries()) {
      // Wheels with an even index take the left mesh and odd ones the right, so the order of the
      // wheels in the file matters.
      const wheel = this.pieces.get(number % 2 === 0 ? 'wheelLeft' : 'wheelRight');
      if (wheel) yield [wheel, placeMatrix(at, -spin)];
    }
    const calipers = this.pieces.get('calipers');
    if (calipers) yield [calipers, ground];
    for (const part of this.parts.values()) yield [part, sunk];
    const body = this.pieces.get('body');
    if (body) yield [body, sunk];
  }

  setPaint(id: string): void {
    this.paint = id;
    this.shimmer = SHIMMER[id] ?? 0;
    this.dress();
  }

  /** As it left the factory, for the next time that it comes onto the stage. */
  undress(): void {
    // Stock and base need no download, so these async calls run to their end before the next line.
    // They also write the new wish into wanted, which makes a file still on its way count as
    // outdated when it arrives. Setting a key that is already there adds nothing to the map being
    // walked.
    for (const slot of this.wanted.keys()) void (slot === 'rim' ? this.setRim('stock') : this.setPart(slot, 'base'));
    this.setPaint('stock');
  }

  /** Gives every piece the colours that are worn now. */
  dress(): void {
    // A paint that the file does not list is passed on as an empty finish, 'rgb' included if it is
    // not there; frame() gives that one its colour.
    this.recolour('paint', this.body.head.paints?.[this.paint] ?? {});
    this.recolour('glass', TINTS[this.worn.tint]);
    this.recolour('rim', { colour: this.worn.rim });
  }

  async setRim(id: string): Promise<void> {
    this.wanted.set('rim', id);
    const file = id === 'stock' ? this.stockWheels : await fetchCarFile(this.entry.rims[id]);
    // Between the request and now another wheel may have been chosen. Going on would let the
    // slower download win over the later choice.
    if (this.wanted.get('rim') !== id) return;
    // The stock wheels are in the same file as the body, so meshes with other names have to be
    // passed over.
    for (const mesh of file.meshes) {
      if (!mesh.name.startsWith('wheel')) continue;
      const before = this.pieces.get(mesh.name);
      if (before) this.painter.remove(before);
      this.pieces.set(mesh.name, this.painter.add(file, mesh));
    }
    // The new pieces have not had the current colours yet, so the rim colour is put on them here.
    this.dress();
  }

  async setPart(key: string, option: string): Promise<void> {
    this.wanted.set(key, option);
    // Assumes that the car has this slot and option; for others the lookup fails and the promise
    // is rejected.
    const file = option === 'base' ? null : await fetchCarFile(this.entry.parts[key][option]);
    if (this.wanted.get(key) !== option) return;
    // A caliper colour adds no piece. It recolours the calipers that are there and must return
    // before the code that puts a mesh into parts.
    if (key === 'caliperColor') {
      const calipers = this.pieces.get('calipers');
      if (calipers) this.painter.recolour(calipers, 'caliper', file?.head.caliper ? { colour: file.head.caliper } : {});
      return;
    }
    const before = this.parts.get(key);
    if (before) this.painter.remove(before);
    this.parts.delete(key);
    if (file) this.parts.set(key, this.painter.add(file, file.meshes[0]));
    // Runs for 'base' too, so that the parts of the body which the removed piece had replaced are
    // drawn again.
    this.fitParts();
  }

  /** The body makes room for the parts, and they take its colours. */
  private fitParts(): void {
    const body = this.pieces.get('body');
    const mesh = this.body.meshes.find(({ name }) => name === 'body');
    if (!body || !mesh) return;
    // Collected anew from all fitted parts, not just the latest, because each of them may take the
    // place of something on the body.
    const replaced = new Set(Array.from(this.parts.values(), ({ file }) => Array.from(file.replaces)).flat());
    this.painter.leaveOut(body, mesh.corners, replaced);
    this.dress();
  }

  recolour(role: 'paint' | 'glass' | 'rim', finish: Partial<Finish>): void {
    for (const piece of [...this.pieces.values(), ...this.parts.values()]) this.painter.recolour(piece, role, finish);
  }
}

export async function mountHero(canvas: HTMLCanvasElement, entries: readonly CarEntry[], options: HeroOptions) {
  const painter = new CarPainter(canvas);
  const table = new Turntable(canvas, options.reduced, () => {
    options.onSpin();
    wake();
  });
  // Holds promises instead of finished cars, so two requests for the same car share one download.
  // Cars stay here after they leave the stage and come back without loading.
  const cars = new Map<number, Promise<HeroCar>>();
  // One object that all cars refer to. Changing its fields reaches each of them, though a car
  // shows the change only after its next dress().
  const worn: Worn = { tint: 'dark', rim: linear(BLACK_RIM) };
  const light = { tone: options.neutral ? TONES.neutral : TONES.house, neon: NO_LIGHT, laser: NO_LIGHT };
  let wanted = options.start;
  // Everything below waits for the first car, so the drawing code can rely on there being one. If
  // it cannot be loaded, the mount as a whole is rejected.
  let current = await carAt(wanted);
  let low = false;
  let nitroLeft = 0;
  let spin = 0;
  let lastAt = 0;
  let asked = 0;
  let isInView = true;
  let isFirst = true;

  function carAt(index: number): Promise<HeroCar> {
    const known = cars.get(index);
    if (known) return known;
    const car = fetchCarFile(entries[index].src).then((file) => new HeroCar(painter, entries[index], worn, file));
    cars.set(index, car);
    // The next try may have a better connection.
    car.catch(() => cars.delete(index));
    return car;
  }

  function fitCanvas(): void {
    // A canvas 400 pixels wide on a screen with a ratio of 3 gets 800 pixels, not 1200. The floor
    // of 1 below covers a canvas without any size yet. Setting the size clears the canvas, hence
    // the new frame.
    const sharpness = Math.min(SHARPEST, devicePixelRatio);
    canvas.width = Math.max(1, Math.round(canvas.clientWidth * sharpness));
    canvas.height = Math.max(1, Math.round(canvas.clientHeight * sharpness));
    wake();
  }

  /** Draws again only while something moves and the car is in view. */
  function wake(): void {
    if (!asked && isInView) asked = requestAnimationFrame(frame);
  }

  function frame(now: number): void {
    // Cleared first, so that wake() can ask for another frame while this one is still running.
    asked = 0;
    const dt = Math.min(LONGEST_STEP_S, Math.max(0, (now - lastAt) / 1000));
    lastAt = now;
    table.step(dt);
    nitroLeft = Math.max(0, nitroLeft - dt);
    // Half a sine wave over 1.5 seconds: 0 at both ends and 1 when 0.75 seconds are left. The push
    // and the wheels therefore start and stop softly, and the wheels make about 6.7 turns in all.
    const burst = Math.sin((Math.PI * nitroLeft) / NITRO.seconds);
    table.back = options.reduced ? 0 : NITRO.backM * burst;
    spin += 2 * Math.PI * NITRO.wheelTurns * burst * dt;
    if (current.paint === RGB.paint) current.recolour('paint', { colour: rainbow((now / 1000) * RGB.turnsPerSecond) });
    draw(burst);
    if (isFirst) options.onFirstFrame();
    isFirst = false;
    // Movement keeps itself going by asking for the next frame here. The changing paint would do
    // so for ever, and with reduced motion it changes only when something else causes a frame.
    if (table.moves || nitroLeft > 0 || (current.paint === RGB.paint && !options.reduced)) wake();
  }

  function draw(burst: number): void {
    const view = table.view();
    const { shape } = current;
    const lit: Light = { tone: light.tone, neon: light.neon, shimmer: current.shimmer };
    // Spread into an array because it is used twice, and a generator can be walked only once.
    const placed = [...current.placed(low, spin)];
    painter.begin();
    painter.drawCar(view, lit, -1, placed);
    painter.drawFloor(view, lit, [shape.width / 2, shape.length / 2]);
    painter.drawCar(view, lit, 1, placed);
    // The lamps and pipes are given for a car at normal height, so their light has to sink with
    // the body.
    const drop = low ? LOW_M : 0;
    const glow = ([x, y, z]: Triple, size: number, colour: Triple) =>
      painter.drawGlow(view, [x, y - drop, z], size, colour);
    // A lamp shines only towards those whom it faces.
    const fromFront = Math.max(0, -view.eye[2] / Math.hypot(...view.eye));
    // The front lies towards negative z. From an eye at (0, 1, -4) the front lamps get 0.97 and
    // the tail lamps 0, and from straight beside the car both get 0.
    const fromRear = Math.max(0, view.eye[2] / Math.hypot(...view.eye));
    for (const side of [1, -1]) {
      glow([side * shape.head[0], shape.head[1], shape.head[2]], GLOWS.head.size, times(GLOWS.head.light, fromFront));
      glow([side * shape.tail[0], shape.tail[1], shape.tail[2]], GLOWS.tail.size, times(GLOWS.tail.light, fromRear));
    }
    // The root lets the laser fade more slowly than the lamps as the view turns away: where they
    // are down to 0.25, it is at 0.5, times its strength.
    glow(shape.laser, GLOWS.laser.size, times(light.laser, GLOWS.laser.strength * Math.sqrt(fromFront)));
    if (burst <= 0) return;
    const { flame } = GLOWS;
    for (const [x, y, z] of current.pipes) {
      for (let puff = 0; puff < flame.puffs; puff++) {
        const share = puff / flame.puffs;
        // Swings between 0.6 and 1. The shift by puff keeps the four of one pipe from flickering
        // in step, and the time left drives it, so it needs no clock of its own.
        const flicker = 0.8 + 0.2 * Math.sin(90 * nitroLeft + 2 * puff);
        glow(
          [x, y, z + 0.1 + flame.stretchM * share],
          flame.size * (1 - 0.6 * share),
          times(flame.light, burst * flicker),
        );
      }
    }
  }

  new ResizeObserver(fitCanvas).observe(canvas);
  // Out of view no new frame is asked for, and the loop ends. The wake() here starts it again when
  // the canvas comes back.
  new IntersectionObserver(([{ isIntersecting }]) => {
    isInView = isIntersecting;
    wake();
  }).observe(canvas);
  fitCanvas();

  /** Runs a change, and shows it. */
  async function change(action: () => unknown): Promise<void> {
    // A frame is due after the change is complete, which for wheels and parts means after the
    // download. If that fails, the error goes to the caller and nothing is drawn.
    await action();
    wake();
  }

  return {
    show: (index: number) =>
      change(async () => {
        // Written before the wait, so that a later call can make this one give up.
        wanted = index;
        const car = await carAt(index);
        // The visitor may have gone on to another one meanwhile.
        if (wanted !== index) return;
        // Cars are kept, so the one that leaves is reset now and stands there as new when it is
        // shown again.
        current.undress();
        current = car;
        // Tint and rim colour may have changed while this car was off the stage, when the setters
        // reached only the current one.
        current.dress();
      }),
    setPaint: (id: string) => change(() => current.setPaint(id)),
    setRim: (id: string) => change(() => current.setRim(id)),
    setRimColor: (colour: number) =>
      change(() => {
        worn.rim = linear(colour);
        current.dress();
      }),
    setNeon: (colour: number | null) =>
      change(() => {
        light.neon = colour === null ? NO_LIGHT : times(linear(colour), NEON_LIGHT);
      }),
    setLaser: (colour: number | null) =>
      change(() => {
        light.laser = colour === null ? NO_LIGHT : linear(colour);
      }),
    setTint: (tint: string) =>
      change(() => {
        worn.tint = tint;
        current.dress();
      }),
    setLow: (isLow: boolean) =>
      change(() => {
        low = isLow;
      }),
    setPart: (key: string, option: string) => change(() => current.setPart(key, option)),
    view: (side: Side) => change(() => table.turnTo(side)),
    nitro: () =>
      change(() => {
        // Pressing again during a burst starts the full time over; bursts do not add up.
        nitroLeft = NITRO.seconds;
      }),
  };
}

/**
 * Derived from what mountHero returns, so a function added there is known to the panel without a
 * second declaration.
 */
export type HeroHandle = Awaited<ReturnType<typeof mountHero>>;
