/**
 * The 3D stage behind the second pass: a night hall with a turntable, dressed for the season, on which the selected reward
 * is shown on a car. It lives for as long as the screen is open.
 */
import {
  AdditiveBlending,
  Color,
  type FogExp2,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  SphereGeometry,
  type Texture,
  Vector2,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import type { CarLook } from '@/cars/look/carLook';
import { disposeStudio, type Studio3D, studioStats, studiosAlive } from '@/render/stage/Studio3D';
import { compileStudio, drawStudio, fitCanvas } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { addStatic, glowMaterial, merged } from '@/render/stage/stageModels';
import { addPmat } from '@/render/surfaces/pmatMaterial';
import { addFloorSkirt } from '@/scenery/stages/garage/floorSkirt';
import { openStage, type Templates } from '@/scenery/stages/openStage';
import { aimCamera, softGlowTexture } from '@/scenery/stages/stageKit';
import { GARAGE_MODEL_URL, type StageOptions } from '@/scenery/stages/stageOptions';
import type { Passe2SeasonId } from '../passe2Seasons';
import { SeasonParticles } from './SeasonParticles';
import { StageCar } from './StageCar';
import { sceneryOf } from './seasonScenery';
import { PASSE2_AMBIENCE, type StageAmbience } from './stageAmbience';

/** Where the car is to be on screen, in pixels from the host's corner. */
export interface StageFocus {
  /**
   * The middle of the area, not its corner: layout measures it against the middle of the canvas.
   */
  cx: number;
  cy: number;
  w: number;
  h: number;
}

export interface Passe2StageOptions extends StageOptions {
  stage: Passe2SeasonId;
  /** The season's main colour. */
  main: number;
}

const IDLE_FPS = { still: 30, moving: 60 } as const;
/**
 * Background and fog share one colour, the ground's at 0.35 of its brightness, so distant things
 * fade into the background without an edge.
 */
const FOG = { density: 0.035, ofGround: 0.35 } as const;
const VIEW = {
  wideFrom: 1.2,
  wide: { fov: 30, distance: 8.4 },
  upright: { fov: 40, distance: 9.6 },
  height: 2.2,
  closest: 0.62,
  perFocus: 1.2,
} as const;
const TARGET = new Vector3(0, 0.85, 0);
const CAR = { stillYaw: 0.6, turnRate: 0.32 } as const;
const POOL = { size: [7, 7], at: [0, 0.03, 0], opacity: 0.8, lying: true } as const;
const BACK_GLOW = { size: [14, 7], at: [0, 2.6, -3.9], opacity: 0.55 } as const;
/**
 * Stands between the back glow at -3.9 and the bulbs at -3.7. The depths of these three belong
 * together.
 */
const PANEL = { size: [9, 5], at: [0, 2.3, -3.75] } as const;
const STRING = {
  count: { low: 18, rich: 34 },
  radius: 0.055,
  from: -5.2,
  length: 10.4,
  y: 3.9,
  sag: 0.45,
  arcs: 3,
  z: -3.7,
  colours: [0xff3a3a, 0x3aff7a, 0xffd23a, 0xffffff, 0x5cc8ff],
  pulse: { middle: 0.75, depth: 0.25, rate: 3.1 },
} as const;
/**
 * The beats must stay in order of time, because flashOpacity takes the first whose end lies after
 * the age of the flash.
 */
const LIGHTNING = {
  colour: 0xcfe6ff,
  firstAt: 2,
  pause: [4, 9],
  /** Until then the panel has that opacity. */
  beats: [
    [0.08, 0.9],
    [0.16, 0.15],
    [0.24, 0.7],
  ],
  fade: { from: 0.7, perSecond: 2.5, endsAt: 0.6 },
  /** In the photosensitive mode it only glows. */
  soft: { middle: 0.18, depth: 0.12, rate: 0.6 },
} as const;
/**
 * The first value is what a still stage keeps, as its panel is not animated. A moving one swings
 * between 0.38 and 0.62.
 */
const NEBULA = { colour: 0x7b4dff, atFirst: 0.6, middle: 0.5, depth: 0.12, rate: 0.4 } as const;
const LAVA = { middle: 0.65, depth: 0.2, rate: 1.4 } as const;

const wave = ({ middle, depth, rate }: { middle: number; depth: number; rate: number }, seconds: number) =>
  middle + depth * Math.sin(rate * seconds);

/** Of the lightning panel, `age` seconds into a flash. */
function flashOpacity(age: number): number {
  // At 0.1 seconds the first beat, until 0.08, is over and the second gives 0.15.
  const { beats, fade } = LIGHTNING;
  for (const [until, opacity] of beats) if (age < until) return opacity;
  // The fade starts from the end of the last beat: 0.7 at 0.24 seconds, gone at 0.52. It is
  // therefore dark before endsAt cuts the flash off at 0.6, and no jump shows.
  return Math.max(0, fade.from - fade.perSecond * (age - beats[beats.length - 1][0]));
}

export class Passe2Stage {
  private readonly ambience: StageAmbience;
  private readonly car: StageCar;
  private readonly particles: SeasonParticles;
  private readonly pool: MeshBasicMaterial;
  private panel: MeshBasicMaterial | null = null;
  private lights: MeshBasicMaterial | null = null;
  /**
   * Null stands for the whole canvas.
   */
  private area: StageFocus | null = null;
  /** Nothing is drawn until the shaders are there. */
  private ready = false;
  private readonly createdAt = performance.now();
  /**
   * 0 means that nothing has been drawn yet, and drawn relies on that.
   */
  private firstDrawMs = 0;
  /** Seconds that the stage has been moving. */
  private time = 0;
  /**
   * The type is written out because LIGHTNING is constant: inferred, the field would take no
   * number but 2.
   */
  private nextFlash: number = LIGHTNING.firstAt;
  /** When the flash that is on began; none by default. */
  private flashAt = -Infinity;

  /** Null when the device has no GPU context to spare, the model does not load, or the host has left meanwhile. */
  static create(host: HTMLElement, options: Passe2StageOptions): Promise<Passe2Stage | null> {
    const { quality, calm, photo } = options;
    const request = { quality, calm, photo, postAA: true, canvasClass: 'p2-canvas', models: [GARAGE_MODEL_URL] };
    return openStage(host, request, async (studio, templates) => {
      const stage = new Passe2Stage(studio, templates, options);
      // A failed compilation is let pass. The stage then counts as ready all the same, as
      // otherwise frame would hold back every picture for good.
      await compileStudio(studio).catch(() => {});
      stage.ready = true;
      // Frames that came during the compilation were turned down and their request cleared, so a
      // new one has to be made.
      studio.markDirty();
      return stage;
    });
  }

  static get alive() {
    return studiosAlive();
  }

  private constructor(
    private readonly studio: Studio3D,
    templates: Templates,
    { stage: season, main }: Passe2StageOptions,
  ) {
    const ambience = PASSE2_AMBIENCE[season];
    // Has to be set before light, which reads its colours from here.
    this.ambience = ambience;
    studio.idleFps = this.still ? IDLE_FPS.still : IDLE_FPS.moving;
    this.light();

    const hall = templates.get('garagem');
    // A template that is missing is left out, and the stage is built without it.
    if (hall) {
      addFloorSkirt(hall);
      addStatic(studio, hall, main);
    }
    const turntable = templates.get('giratoria');
    if (turntable) addStatic(studio, turntable, main);
    this.car = new StageCar(studio);

    const glow = studio.tex(softGlowTexture());
    this.pool = this.addGlow(glow, POOL, main, POOL.opacity);
    this.addGlow(glow, BACK_GLOW, ambience.rim, BACK_GLOW.opacity);
    // Starts dark, and a still stage leaves it so. The ambience has one kind of light, so there is
    // at most one panel, for lightning or for the nebula.
    if (ambience.light === 'lightning') this.panel = this.addGlow(glow, PANEL, LIGHTNING.colour, 0);
    if (ambience.light === 'nebula') this.panel = this.addGlow(glow, PANEL, NEBULA.colour, NEBULA.atFirst);
    this.addScenery(season);
    if (ambience.light === 'twinkle') this.lights = this.addStringLights();
    this.particles = new SeasonParticles(studio, ambience, this.still);

    // The callbacks and the first layout come last, because they use the car and the particles
    // made above.
    studio.onLayout = () => this.layout();
    studio.onFrame = (dt) => this.frame(dt);
    studio.afterRender = () => {
      // Keeps the first time alone: once it is above 0, later renders leave it. Frames are held
      // back until the shaders are compiled, so that wait is part of it.
      this.firstDrawMs ||= performance.now() - this.createdAt;
    };
    this.layout();
  }

  get closed(): boolean {
    return this.studio.closed;
  }

  get drawn(): boolean {
    return this.firstDrawMs > 0;
  }

  /** The stage draws only what it is asked for. */
  get still(): boolean {
    return this.studio.low || this.studio.opts.calm === true;
  }

  get stats() {
    return { ...studioStats(this.studio), firstDrawMs: this.firstDrawMs, carMs: this.car.carMs };
  }

  /** Draws once, to tell what that takes. */
  measure() {
    drawStudio(this.studio);
    const { calls, triangles } = this.studio.renderer.info.render;
    return { calls, triangles, programs: studioStats(this.studio).programs };
  }

  focus(area: StageFocus | null): void {
    this.area = area;
    this.layout();
  }

  showCar(look: CarLook, key: string): Promise<void> {
    return this.car.show(look, key);
  }

  dispose(): void {
    // The car goes first, while the studio it was built on is still there.
    this.car.dispose();
    disposeStudio(this.studio);
  }

  private light(): void {
    const { studio, ambience } = this;
    const { hemi, key, rim } = lightNight(studio, FOG.density);
    hemi.color.set(ambience.sky);
    hemi.groundColor.set(ambience.ground);
    key.color.set(ambience.key);
    rim.color.set(ambience.rim);
    const dark = new Color(ambience.ground).multiplyScalar(FOG.ofGround);
    studio.scene.background = dark;
    // The cast relies on lightNight having put exponential fog into the scene, so it has to run
    // before this.
    (studio.scene.fog as FogExp2).color.copy(dark);
  }

  /**
   * Returns the material, so that the caller can keep it and change its opacity from frame to
   * frame.
   */
  private addGlow(
    map: Texture,
    { size, at, lying }: { size: readonly [number, number]; at: readonly [number, number, number]; lying?: boolean },
    color: number,
    opacity: number,
  ): MeshBasicMaterial {
    // Light is added to what lies behind. Without depth writing, glows that overlap do not cut
    // pieces out of each other, and without fog the plane does not add the fog's colour as a
    // visible rectangle.
    const light = { transparent: true, blending: AdditiveBlending, depthWrite: false, fog: false };
    const material = this.studio.mat(new MeshBasicMaterial({ map, color, opacity, ...light }));
    const plane = new Mesh(this.studio.geo(new PlaneGeometry(...size)), material);
    plane.position.set(...at);
    // A plane faces the viewer by default; a quarter turn back lays it down with its face up.
    if (lying) plane.rotation.x = -Math.PI / 2;
    this.studio.scene.add(plane);
    return material;
  }

  private addScenery(season: Passe2SeasonId): void {
    const { studio } = this;
    const { solid, lamps } = sceneryOf(season);
    const [solids, lit] = [merged(studio, solid), merged(studio, lamps)];
    if (solids) {
      addPmat(solids);
      studio.scene.add(new Mesh(solids, studio.base));
    }
    if (!lit) return;
    // It covers what hangs on the wall, and yet the rain falls behind it.
    const shining = new Mesh(lit, Object.assign(glowMaterial(studio), { depthWrite: false }));
    shining.renderOrder = 1;
    studio.scene.add(shining);
  }

  private addStringLights(): MeshBasicMaterial {
    const { studio } = this;
    const { radius, from, length, y, sag, arcs, z, colours } = STRING;
    const count = studio.low ? STRING.count.low : STRING.count.rich;
    // One white material for all bulbs. Its colour is multiplied with that of each bulb, so
    // animateLights can dim the whole string through it and the hues remain.
    const material = studio.mat(new MeshBasicMaterial({ fog: false }));
    const bulbs = new InstancedMesh(studio.geo(new SphereGeometry(radius, 6, 4)), material, count);
    const place = new Matrix4();
    const colour = new Color();
    for (let i = 0; i < count; i++) {
      // Divided by one less than the count, so that the last bulb sits exactly at the end, x =
      // 5.2.
      const along = i / (count - 1);
      // The squared sine is never negative and gives three arcs: a sixth of the way along, the
      // string hangs the full 0.45 down at y 3.45, and at a third it is back up at 3.9.
      const hangs = sag * Math.sin(arcs * Math.PI * along) ** 2;
      bulbs.setMatrixAt(i, place.makeTranslation(from + length * along, y - hangs, z));
      bulbs.setColorAt(i, colour.set(colours[i % colours.length]));
    }
    studio.scene.add(bulbs);
    return material;
  }

  private layout(): void {
    const { studio, area, still, time } = this;
    // focus can still be called by the host after the studio has closed.
    if (studio.closed) return;
    const { camera } = studio;
    const { W, H } = fitCanvas(studio);
    // A canvas of 1000 by 800 is wide, since 1000 is above 960; one of 900 by 800 is treated as
    // upright.
    const { fov, distance } = W > VIEW.wideFrom * H ? VIEW.wide : VIEW.upright;
    // The tighter of the two directions decides, so the car fits the area both ways.
    const share = area ? Math.min(area.w / W, area.h / H) : 1;
    camera.fov = fov;
    // The smaller the area, the farther the camera. A share of 0.7 gives 0.84 and, in the wide
    // view, a depth of 10. A share of 0.4 would give 0.48 and is held at 0.62, about 13.5. The
    // lower bound also keeps an area of no size from dividing by zero.
    camera.position.set(0, VIEW.height, distance / clamp(VIEW.perFocus * share, VIEW.closest, 1));
    const offset = area ? new Vector2(W / 2 - area.cx, H / 2 - area.cy) : new Vector2();
    aimCamera({ camera, W, H }, TARGET, offset);
    // A still stage does not turn the car in frame, so its angle is set here.
    if (still) this.car.holder.rotation.y = CAR.stillYaw;
    // The camera has moved, and the particles must face it again. On a still stage this is the one
    // place where they get their positions at all.
    this.particles.place(camera, time);
    studio.markDirty();
  }

  private frame(dt: number): boolean {
    const { studio, car, particles } = this;
    if (!this.ready) {
      // Withdraws the request to draw; create makes a new one when the shaders are there.
      studio.dirty = false;
      return false;
    }
    if (this.still) return false;
    this.time += dt;
    // Moved first and placed afterwards, so the matrices show the positions of this frame.
    particles.step(dt, this.time);
    particles.place(studio.camera, this.time);
    if (car.isShown) car.holder.rotation.y += CAR.turnRate * dt;
    this.animateLights();
    return true;
  }

  private animateLights(): void {
    const { time, panel, lights, ambience } = this;
    const { photo } = this.studio.opts;
    // A panel exists for the nebula and the lightning alone, so what is not the nebula is the
    // lightning. Both run before the test for the photosensitive mode, because the lightning has a
    // soft form of its own.
    if (panel) panel.opacity = ambience.light === 'nebula' ? wave(NEBULA, time) : this.lightning();
    // In that mode the bulbs and the pool of light keep the brightness they were made with.
    if (photo) return;
    lights?.color.setScalar(wave(STRING.pulse, time));
    if (ambience.light === 'lava') this.pool.opacity = wave(LAVA, time);
  }

  private lightning(): number {
    const { time } = this;
    if (this.studio.opts.photo) return wave(LIGHTNING.soft, time);
    if (time > this.nextFlash) {
      const [shortest, longest] = LIGHTNING.pause;
      this.flashAt = time;
      // Counted from the start of this flash: one at 2 seconds with a draw of 0.5 sets the next
      // for 8.5. The shortest pause, 4, is longer than a flash, so two do not overlap.
      this.nextFlash = time + shortest + (longest - shortest) * this.particles.random();
    }
    const age = time - this.flashAt;
    // Before the first flash the age is infinite, which gives 0 here.
    return age > LIGHTNING.fade.endsAt ? 0 : flashOpacity(age);
  }
}
