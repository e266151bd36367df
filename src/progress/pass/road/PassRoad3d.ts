/**
 * The night road under the levels of the season pass. Billboards, panels and marker posts stand behind the page's own
 * cells, the camera follows the track as it scrolls, and the player's car is parked at the level that it has reached.
 */
import { FogExp2, Group, Mesh, Vector3 } from 'three';
import { easeInOutCubic, easeOutCubic } from '@/base/easing';
import { clamp } from '@/base/maths';
import { disposeStudio, type Studio3D, type StudioOptions, studioStats } from '@/render/stage/Studio3D';
import { compileStudio, fitCanvas, observeSizes, requestLayout } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { addStatic, flatten, glowMaterial } from '@/render/stage/stageModels';
import { openStage, type Templates } from '@/scenery/stages/openStage';
import type { PassTrack } from '../passRecords';
import { type CarPath, RoadCar, type RoadCarOptions } from './RoadCar';
import { type RoadCol, readColumns } from './roadColumns';
import { createLayers, glowSprite, lightMaterial, type RoadLayers } from './roadLayers';
import { layoutLying, layoutUpright } from './roadLayout';
import { type LightNow, paintRoad } from './roadLights';
import { RoadSparks } from './roadSparks';
import { RoadView } from './roadView';

export type PassRoadOptions = StudioOptions & RoadCarOptions;
/**
 * Names one side of one level, by which `celebrate` finds the column and the cell to light up.
 */
export type ClaimedCell = readonly [tier: number, track: PassTrack];

/**
 * Resolved against this module, so the path does not depend on the address of the page.
 */
const MODEL_URL = new URL('./estrada.glb', import.meta.url).href;

const LIGHT = { hemisphere: 1.1, key: 0xffd2a0, moon: 0xc89bff, bloom: 0.4 } as const;
/** The land is turned under an upright track, where a level takes more road. */
// biome-ignore format: a table
const MODES = {
  lying:   { fog: 0.011,  turn: 0,            stretch: 1,   wallZ: 7.2 },
  upright: { fog: 0.0045, turn: -Math.PI / 2, stretch: 2.4, wallZ: 5.4 },
} as const;
const UPRIGHT_WALL = 0.9;
/** How much lower the second column begins when the columns run down the screen. */
const UPRIGHT_FROM_PX = 4;

/** In seconds. The lights come on in a wave along the track, and the car drives up to its level. */
const ENTRANCE = {
  startsAt: 0.1,
  carAt: 0.15,
  plain: { wave: 0.5, rise: 0.32 },
  photo: { wave: 0.8, rise: 0.7 },
} as const;
/**
 * In milliseconds, unlike the times of the entrance above.
 */
const FLASH_MS = 1300;
/** How far a sign may be off its cell. */
const TOLERANCE_PX = 3;

/**
 * Shared by all roads and overwritten for each sign, so `check` takes x and y out at once. Keep no
 * reference to it.
 */
const scratch = new Vector3();
const centre = new Vector3();

/**
 * `setTrack` reads the columns from the page, `layout` puts the signs, wall, moon and car where
 * those columns are, and `frame` then changes only lights, sparks and the car's drive. Both
 * `layout` and `frame` finish by painting the same layers from `cols`, so whatever changes a
 * column's light only has to set its fields and see that a frame follows.
 */
export class PassRoad3d {
  readonly view: RoadView;
  /**
   * Empty until the first `setTrack` and again after `dispose`. The frame and the layout both cope
   * with that.
   */
  cols: RoadCol[] = [];
  private readonly fog: FogExp2;
  /**
   * Holds the ground and the wall, so the turn and the stretch of a mode apply to both. The moon
   * hangs in the scene itself and is not turned along.
   */
  private readonly land = new Group();
  private readonly wall = new Group();
  private readonly moon: Group;
  private readonly layers: RoadLayers;
  private readonly sparks: RoadSparks;
  private readonly car: RoadCar;
  /**
   * One object for the whole life of the road. Only its `time` changes, at every frame, before
   * anything is painted with it.
   */
  private readonly light: LightNow;
  /**
   * Kept in a field because removing a listener takes the very function that was added.
   */
  private readonly onScroll = () => this.requestLayout();

  private track: HTMLElement | null = null;
  /** Unknown before the first layout. */
  private upright: boolean | null = null;
  /**
   * True for as long as the entrance runs. `comeOn` clears it, and a fresh `setTrack` sets it
   * again.
   */
  private enter = true;
  /**
   * A `performance.now()` time. It is subtracted from the time given to `frame`, so the two must
   * run on the same clock, and the same goes for the flashes.
   */
  private enteredAt = 0;
  /**
   * Where the car's drive begins and ends. Each layout replaces it, so a resize or a scroll during
   * the entrance bends the drive to the new positions.
   */
  private path: CarPath = { from: 0, to: 0 };

  private constructor(
    readonly stage: Studio3D,
    templates: Templates,
    options: PassRoadOptions,
  ) {
    const { calm = false, photo = false } = options;
    // `still` keeps cells that wait to be collected from causing repaints of their own. It is
    // settled here once and does not follow later changes of the stage.
    this.light = { time: 0, calm, photo, still: calm || photo || stage.low };
    this.view = new RoadView(stage.host, stage.camera);
    this.fog = nightOf(stage);

    const ground = templates.get('mundo');
    if (ground) this.land.add(...addStatic(stage, ground));
    this.buildWall(templates);
    // The wall hangs under the land and not directly in the scene, so its z in `setMode` is
    // measured in the land's turned axes.
    stage.scene.add(this.land.add(this.wall));

    const glow = glowSprite(stage);
    const sprite = lightMaterial(stage, glow);
    this.layers = createLayers(stage, templates, sprite);
    this.sparks = new RoadSparks(stage, sprite);
    this.car = new RoadCar(stage, templates.get('carro'), glow, options);
    this.moon = moonOf(stage, templates);

    // So many lights side by side would drown the night.
    if (stage.post) stage.post.strength = LIGHT.bloom;
    // The hooks come after the layers, sparks and car because both of them use those.
    stage.onFrame = (dt, now) => this.frame(dt, now);
    stage.onLayout = () => this.layout();
    stage.dirty = true;
  }

  /** Null when the device has no 3D to spare, or the model cannot be had. */
  static create(host: HTMLElement, options: PassRoadOptions): Promise<PassRoad3d | null> {
    // The canvas class and the models follow the spread, so they win over anything of the same
    // name in the options.
    const request = { ...options, canvasClass: 'pr3d-canvas', models: [MODEL_URL] };
    return openStage(host, request, async (stage, templates) => {
      const road = new PassRoad3d(stage, templates, options);
      await compileStudio(stage);
      return road;
    });
  }

  /** Takes the track of a redrawn screen. With `fresh` the lights come on anew. */
  setTrack(track: HTMLElement, fresh: boolean): void {
    // A redraw can bring a new element. The listener then moves over, so a discarded track no
    // longer asks for layouts; for the same element nothing is added twice.
    if (track !== this.track) {
      this.track?.removeEventListener('scroll', this.onScroll);
      track.addEventListener('scroll', this.onScroll, { passive: true });
      this.track = track;
    }
    // The previous columns are handed in along with the new track, so this must run before
    // anything below touches `cols`.
    this.cols = readColumns(track, this.cols);
    observeSizes(this.stage, [track]);
    if (fresh) {
      this.enter = true;
      this.enteredAt = performance.now();
      // Without this, columns that were already lit would stay bright until the wave reached them.
      for (const col of this.cols) col.lit = 0;
    }
    this.layout();
  }

  requestLayout(): void {
    requestLayout(this.stage);
  }

  /** Lights up what has been claimed; sparks fly from the first of it. */
  celebrate(claimed: readonly ClaimedCell[]): void {
    const { cols, light, view, stage } = this;
    let first: RoadCol | undefined;
    for (const [tier, track] of claimed) {
      const col = cols.find((each) => each.tier === tier);
      if (!col) continue;
      // The start time doubles as the flag: 0 means no flash, and `frame` skips such a column.
      col.flash = performance.now();
      col.cells[track].flashed = true;
      // First in the order of the claims, which need not be the order along the road. Levels
      // without a column are passed over.
      first ??= col;
    }
    if (!first) return;
    stage.dirty = true;
    // The flash has been set by now, so calm and photo modes still show it and go without the
    // sparks only.
    if (light.calm || light.photo) return;
    // An upright track runs down the screen, so the point is found on the ground from the middle
    // of the road and the column's height. On a lying one the horizontal position is enough.
    if (this.upright) view.onGround(this.roadX, first.cy, centre);
    else centre.set(view.xUnder(first.cx, 0, 0), 0, 0);
    this.sparks.burst(first, centre, this.upright === true, stage.camera.quaternion);
  }

  /** Names every sign that does not stand behind its cell. */
  check(): string[] {
    const { view, cols, track } = this;
    if (!track) return [];
    return cols.flatMap(({ tier, shown, cells }) =>
      [cells.premium, cells.free].flatMap(({ el, sign, at }) => {
        // Columns out of view, cells without an element and cells without a sign, marked by a
        // negative index, have nothing to compare.
        if (!shown || !el || sign < 0) return [];
        const { left, top, right, bottom } = view.boxOf(el);
        const { x, y } = view.toScreen(at, scratch);
        // How far the sign is from the middle of its cell, across and down. An offset of 2 and -3
        // passes; 0 and 4 is reported as "0,4 px".
        const off = [x - (left + right) / 2, y - (top + bottom) / 2];
        if (off.every((px) => Math.abs(px) <= TOLERANCE_PX)) return [];
        return `nível ${tier}: ${off.map(Math.round).join()} px`;
      }),
    );
  }

  stats() {
    return { ...studioStats(this.stage), car: this.car.info };
  }

  dispose(): void {
    // The listener has to go while the track is still known. With the track gone and the columns
    // emptied, a late layout returns early.
    this.track?.removeEventListener('scroll', this.onScroll);
    this.track = null;
    this.cols = [];
    this.car.dispose();
    for (const { mesh } of [...Object.values(this.layers), this.sparks.layer]) mesh.dispose();
    disposeStudio(this.stage);
  }

  /**
   * The middle of the road on the page, taken from the element around the first column. It needs
   * at least one column, which `celebrate` has made sure of by then.
   */
  private get roadX(): number {
    const { view, cols } = this;
    const { left, right } = view.boxOf(cols[0].node.parentElement ?? cols[0].node);
    return (left + right) / 2;
  }

  private buildWall(templates: Templates): void {
    const { stage, wall } = this;
    const template = templates.get('mureta');
    // Without the model the wall stays an empty group, which the layout can go on moving without a
    // test.
    if (!template) return;
    const { base, glow } = flatten(stage, template);
    if (base) wall.add(new Mesh(base, stage.base));
    if (glow && stage.rich) wall.add(new Mesh(glow, glowMaterial(stage)));
  }

  private layout(): void {
    const { stage, track, view, cols } = this;
    // Scrolling and resizing can ask for a layout before there is a track or after the stage has
    // closed.
    if (stage.closed || !track || cols.length === 0) return;
    // The canvas is fitted first because everything below is placed by the view's new size.
    Object.assign(view, fitCanvas(stage));
    const [first, second] = cols;
    // Columns side by side share the same top, so the difference is 0 and the track is lying. A
    // single column cannot tell and counts as lying.
    const upright = second !== undefined && second.el.offsetTop - first.el.offsetTop > UPRIGHT_FROM_PX;
    // `upright` starts as null, so the first layout sets a mode in either case.
    if (upright !== this.upright) this.setMode(upright);

    const { layers, wall, moon } = this;
    const scroll = { left: track.scrollLeft, top: track.scrollTop };
    this.path = (upright ? layoutUpright : layoutLying)({ view, layers, cols, wall, moon, scroll });
    // The layers are committed once all signs are placed, and painted after that.
    for (const layer of Object.values(layers)) layer.commit();
    paintRoad(layers, cols, this.light);
    // While it drives up, the frames move it.
    this.car.place(this.enter && !this.light.calm ? this.car.position : this.path.to, upright);
    stage.dirty = true;
  }

  private setMode(upright: boolean): void {
    const { fog, turn, stretch, wallZ } = MODES[upright ? 'upright' : 'lying'];
    const { outLegs, marco, marcoEye } = this.layers;
    this.upright = upright;
    this.fog.density = fog;
    this.land.rotation.y = turn;
    // Scaling comes before turning in an object's transform, so the land is stretched along its
    // own x axis whichever way it is turned.
    this.land.scale.x = stretch;
    this.wall.position.z = wallZ;
    if (upright) this.wall.scale.y = UPRIGHT_WALL;
    for (const object of [this.moon, outLegs.mesh, marco.mesh, marcoEye.mesh]) object.visible = !upright;
  }

  /** Answers whether there is something new to draw. */
  private frame(dt: number, now: number): boolean {
    const { light, cols, sparks, stage } = this;
    light.time = now;
    // Noted before `comeOn`, which may end the entrance in this very frame. The final state still
    // gets painted that way.
    const entered = this.enter && cols.length > 0;
    if (entered) this.comeOn(now);
    let flashing = false;
    let ended = false;
    let ready = false;
    for (const col of cols) {
      ready ||= col.shown && col.isReady;
      if (col.flash === 0) continue;
      if (now - col.flash < FLASH_MS) flashing = true;
      else {
        // Counts as a change, so one more paint takes the flash off the road.
        col.endFlash();
        ended = true;
      }
    }
    const flew = sparks.fly(dt, now, stage.camera.quaternion);
    // Read after `fly`, so that it reflects the sparks still in the air. Cells that wait to be
    // collected do not make the stage busy by themselves.
    stage.busy = this.enter || flashing || sparks.flying;
    const changed = entered || flashing || ended || flew || (ready && !light.still);
    if (changed) paintRoad(this.layers, cols, light);
    return changed;
  }

  private comeOn(now: number): void {
    const { light, cols, view, upright, path } = this;
    const age = (now - this.enteredAt) / 1000;
    const { wave, rise } = light.photo ? ENTRANCE.photo : ENTRANCE.plain;
    let allLit = true;
    for (const col of cols) {
      // Levels not yet reached stay out of the wave and must not hold up its end either.
      if (!col.reached) continue;
      // The position on the screen from 0 to 1, not along the whole track. Columns scrolled out of
      // view are held to the nearer edge, so none of them delays the wave beyond its length.
      const along = clamp(upright ? col.cy / view.H : col.cx / view.W, 0, 1);
      // In the plain entrance, a column halfway across begins at 0.1 + 0.5 * 0.5 = 0.35 s and is
      // fully lit 0.32 s later. Calm mode lights everything at once.
      col.lit = light.calm ? 1 : easeOutCubic((age - ENTRANCE.startsAt - wave * along) / rise);
      allLit &&= col.lit >= 1;
    }
    // The drive starts at 0.15 s and lasts one second. It outlasts the plain wave, which ends by
    // 0.92 s, but not the photo one, which can take until 1.6 s.
    const driven = light.calm ? 1 : easeInOutCubic(age - ENTRANCE.carAt);
    this.car.place(path.from + (path.to - path.from) * driven);
    // Over only when both the lights and the car have finished, whichever takes longer.
    this.enter = !allLit || driven < 1;
  }
}

function nightOf(stage: Studio3D): FogExp2 {
  const { hemi, key } = lightNight(stage, MODES.lying.fog);
  hemi.intensity = LIGHT.hemisphere;
  key.color.set(LIGHT.key);
  const { fog } = stage.scene;
  // The spare fog is not put into the scene and has no visible effect. It only lets `setMode`
  // write a density without asking whether there is fog.
  return fog instanceof FogExp2 ? fog : new FogExp2(0);
}

function moonOf(stage: Studio3D, templates: Templates): Group {
  // Added to the scene even without a model, so the layout and the switch of modes can rely on the
  // group.
  const moon = new Group();
  const template = templates.get('lua');
  const material = glowMaterial(stage, LIGHT.moon);
  template?.traverse((node) => {
    // All parts of the moon share one material, so changing it for one changes the whole.
    if (node instanceof Mesh) node.material = material;
  });
  if (template) moon.add(template);
  stage.scene.add(moon);
  return moon;
}
