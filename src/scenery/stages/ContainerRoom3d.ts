/**
 * The hall behind the containers panel. Under each card of the page stands a bay with its container, wherever the page
 * lays the card out, and in it a container is opened. A hall in which nothing moves draws no frame.
 */
import {
  DirectionalLight,
  DoubleSide,
  Group,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  PointLight,
  Vector2,
  Vector3,
} from 'three';
import { screenBox } from '@/base/dom/screenBox';
import type { BayDescriptor, ContainersRoom, PrizeSide, RoomPrize } from '@/economy/containers/ContainersPanel';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import { prefetchModel } from '@/render/stage/modelFiles';
import { disposeStudio, type Studio3D, studioStats } from '@/render/stage/Studio3D';
import { fitCanvas, observeSizes, requestLayout } from '@/render/stage/stageFrames';
import { castShadows, lightNight } from '@/render/stage/stageLights';
import { addStatic } from '@/render/stage/stageModels';
import { BayInstances, type InstancedBay, MAX_BAYS } from './containers/bayInstances';
import { CrateReveal, type HallSet } from './containers/CrateReveal';
import { CRATE_Y, type Crate, CrateMaker } from './containers/crates';
import { openStage, type Templates } from './openStage';
import { ADDED_LIGHT, aimCamera, fitToSlot, shaftShape, softGlowTexture, stageBeamTexture } from './stageKit';
import { CONTAINERS_MODEL_URL, type StageOptions } from './stageOptions';

const HALL_GLOW = 0x8b3dff;
/** The goods face the viewer, and the night's own lights come from above. */
const FRONT_LIGHT = { colour: 0xfff1dc, intensity: 0.8, from: [1.5, 2.2, 10] } as const;
/** What has to fit into a card's slot. */
const BAY_BOX = [-1.02, 1.02, 0, 1.3, -0.78, 0.78] as const;
/** Cards whose tops lie closer together than this stand in one row. */
const ROW_PX = 24;
/** The more rows, the more the hall is seen from above. */
const VIEWS = {
  rows: { pitch: 30, height: 6.4, fov: 42 },
  upright: { pitch: 20, height: 4.2, fov: 40 },
  wide: { pitch: 13, height: 2.7, fov: 30 },
} as const;
/**
 * A canvas 400 wide counts as upright once its height passes 420; a square one takes the wide
 * view. More than one row overrides both.
 */
const UPRIGHT_FROM = 1.05;
/**
 * Sines of a bay's phase in seconds drive `bob` and `roll`, so their rates are in radians per
 * second. `liftRate` is the share of the remaining hover covered per second.
 */
const MOTION = { bob: 0.03, bobRate: 2.4, roll: 0.02, rollRate: 1.3, lift: 0.06, liftRate: 10, phases: 6 } as const;
const REVEAL_LIGHT = { distance: 4, decay: 1.6 } as const;
/** Where a container without a bay is opened. */
const FRONT_Z = 1.4;
const NO_OFFSET = new Vector2();

/**
 * `scale` is the size from the last layout. It is kept apart from the group's own scale, which
 * shrinks while another container is opened.
 */
interface RoomBay extends InstancedBay {
  key: string;
  el: HTMLElement;
  crate: Crate | null;
  scale: number;
  hover: number;
  hoverTo: 0 | 1;
}

/**
 * The page's cards become bays in `setBays`, `layout` fits them to their slots, `frame` moves
 * them, and `sync` hands the result to the instanced parts. While `rev` is set the bays keep their
 * places; `clearReveal` ends that state and lays everything out again.
 */
export class ContainerRoom3d implements ContainersRoom {
  private bays: RoomBay[] = [];
  private readonly parts: BayInstances | null;
  private readonly set: HallSet;
  /**
   * Its bay may be missing from `bays`: either it was made for this opening alone, or the page
   * dropped its card meanwhile.
   */
  private rev: { reveal: CrateReveal; bay: RoomBay } | null = null;
  private rows = 1;

  /** Null when the device has no GPU context to spare, or the models do not load. */
  static create(host: HTMLElement, options: StageOptions): Promise<ContainerRoom3d | null> {
    const request = { ...options, canvasClass: 'cxr-canvas', models: [CONTAINERS_MODEL_URL] };
    return openStage(host, request, (stage, templates) => new ContainerRoom3d(stage, templates));
  }

  /** Fetches the models; the hall does without them if it must. */
  static async warm(): Promise<void> {
    // A failed download is swallowed, so callers need not handle a rejection.
    await prefetchModel(CONTAINERS_MODEL_URL).catch(() => {});
  }

  private constructor(
    private readonly stage: Studio3D,
    templates: Templates,
  ) {
    const { hemi, key } = lightNight(stage);
    const front = new DirectionalLight(FRONT_LIGHT.colour, FRONT_LIGHT.intensity);
    front.position.fromArray(FRONT_LIGHT.from);
    stage.scene.add(front);
    const hall = templates.get('galpao');
    if (hall) addStatic(stage, hall, HALL_GLOW);
    const bay = templates.get('vaga');
    // Without this template the containers still stand in the hall; only the instanced parts
    // around them are left out.
    this.parts = bay ? new BayInstances(stage, bay) : null;
    const beam = stage.tex(stageBeamTexture());
    // One set serves every opening in turn. The two powers record the lights' intensities at the
    // start, and `layout` writes the canvas's measures into the same `view` object that the reveal
    // holds.
    this.set = {
      stage,
      crates: new CrateMaker(stage, templates),
      hemi,
      hemiPower: hemi.intensity,
      key,
      keyPower: key.intensity,
      shaft: this.makeShaft(beam),
      beam,
      halo: stage.tex(softGlowTexture()),
      light: stage.rich ? new PointLight(0xffffff, 0, REVEAL_LIGHT.distance, REVEAL_LIGHT.decay) : null,
      view: { camera: stage.camera, W: 1, H: 1 },
      home: { at: new Vector3(), look: new Vector3() },
    };
    // Added at intensity 0 from the start, because three.js builds the number of lights into its
    // shaders: a light added at the first opening would make lit materials compile again.
    if (this.set.light) stage.scene.add(this.set.light);
    // The shaft starts out visible, so the first render takes it in; after that it is hidden
    // whenever nothing is being opened.
    stage.afterRender = () => {
      if (!this.rev) this.set.shaft.visible = false;
    };
    stage.onFrame = (dt, now) => this.frame(dt, now);
    stage.onLayout = () => this.layout();
    stage.markDirty();
  }

  /**
   * Stays true while a reveal is closing, until `clearReveal` has run.
   */
  get revealing(): boolean {
    return this.rev !== null;
  }

  get stats() {
    return studioStats(this.stage);
  }

  /**
   * A bay is kept when both key and tier match, so its hover and phase carry on. A card whose tier
   * changed gets a new bay, and the old one stays in `old` to be dropped.
   */
  setBays(list: readonly BayDescriptor[]): void {
    const old = new Map(this.bays.map((bay) => [bay.key, bay]));
    this.bays = list.map((descriptor) => {
      const kept = old.get(descriptor.key);
      if (kept?.r !== descriptor.r) return this.makeBay(descriptor);
      old.delete(descriptor.key);
      return Object.assign(kept, { el: descriptor.el, state: descriptor.state });
    });
    // The bay being opened must outlive its card; `clearReveal` drops it afterwards.
    for (const bay of old.values()) if (bay !== this.rev?.bay) this.dropBay(bay);
    observeSizes(
      this.stage,
      list.map(({ el }) => el),
    );
    this.layout();
  }

  hover(key: string | null): void {
    for (const bay of this.bays) bay.hoverTo = bay.key === key ? 1 : 0;
    this.stage.markDirty();
  }

  requestLayout(): void {
    requestLayout(this.stage);
  }

  reveal(key: string, r: ContainerTier, prize: RoomPrize, lengthS: number, side: () => PrizeSide): void {
    // Must come first: `makeBay` hides whatever is made while `rev` is set, and that would include
    // the bay made in front.
    this.endReveal(true);
    const bay = this.bays.find((one) => one.key === key && one.crate) ?? this.bayInFront(key, r);
    // The search above asks for a container, so only a bay from `bayInFront` can lack one here,
    // and no card loses its bay.
    if (!bay.crate || !bay.r) {
      this.dropBay(bay);
      return;
    }
    const { group, crate, scale } = bay;
    this.rev = { bay, reveal: new CrateReveal(this.set, { group, crate, scale, r: bay.r }, { prize, lengthS, side }) };
    this.sync();
  }

  skip(): void {
    this.rev?.reveal.skip();
  }

  /**
   * Otherwise the reveal closes over the coming frames, and `stepReveal` clears it once its step
   * returns null.
   */
  endReveal(immediate = false): void {
    if (immediate || this.stage.opts.calm) this.clearReveal();
    else this.rev?.reveal.close();
  }

  dispose(): void {
    this.rev = null;
    this.bays = [];
    disposeStudio(this.stage);
  }

  private makeBay({ key, r, state, el }: BayDescriptor): RoomBay {
    const group = new Group();
    const crate = r && this.set.crates.make(r);
    if (crate) group.add(crate.root);
    this.stage.scene.add(group);
    // One that comes while another is opened has no place yet.
    const shown = !this.rev;
    group.visible = shown;
    // A random start keeps neighbours from bobbing in step.
    const phase = MathUtils.randFloat(0, MOTION.phases);
    return { key, r, state, el, group, crate, phase, scale: 1, hover: 0, hoverTo: 0, shown, noLamp: false };
  }

  /**
   * Never joins `bays`, so no layout moves or scales it, and `clearReveal` drops it when the
   * opening ends.
   */
  private bayInFront(key: string, r: ContainerTier): RoomBay {
    const bay = this.makeBay({ key: `tmp:${key}`, r, state: 'ready', el: this.stage.host });
    bay.group.position.z = FRONT_Z;
    bay.noLamp = true;
    return bay;
  }

  private dropBay({ group, crate }: RoomBay): void {
    group.removeFromParent();
    if (crate) this.set.crates.free(crate);
  }

  /** The light over a container, made at the start so that nothing is compiled when the first one opens. */
  private makeShaft(map: HallSet['beam']): HallSet['shaft'] {
    const { stage } = this;
    const light = { ...ADDED_LIGHT, side: DoubleSide, fog: false };
    const shape = stage.geo(shaftShape());
    const shaft = new Mesh(shape, stage.mat(new MeshBasicMaterial({ map, opacity: 0, vertexColors: true, ...light })));
    shaft.scale.setScalar(0.001);
    // At this tiny scale and zero opacity it cannot be seen, but it must not be culled, or the
    // first render could skip it and leave its shader uncompiled.
    shaft.frustumCulled = false;
    shaft.renderOrder = 3;
    stage.scene.add(shaft);
    return shaft;
  }

  private layout(): void {
    const { stage, bays, rev, set } = this;
    if (stage.closed) return;
    Object.assign(set.view, fitCanvas(stage));
    const slots = bays.map(({ el }) => screenBox(el));
    // Cards without width are not counted. Tops at 96, 100 and 312 give 4, 4 and 13, so two rows.
    const tops = slots.filter(({ width }) => width > 0).map(({ top }) => Math.round(top / ROW_PX));
    this.rows = Math.max(1, new Set(tops).size);
    // Comes before the fitting, which depends on where the camera stands and on its field of view.
    this.placeHome();
    // The camera stands elsewhere now; the bays are laid out when it is back.
    if (rev) {
      rev.reveal.aim();
      stage.camera.updateProjectionMatrix();
      return;
    }
    aimCamera(set.view, set.home.look, NO_OFFSET);
    const host = screenBox(stage.host);
    for (const [n, bay] of bays.entries()) {
      const slot = slots[n];
      bay.shown = bay.group.visible = slot.width > 0 && slot.height > 0;
      if (bay.shown) bay.scale = fitToSlot(set.view, bay.group, { host, slot, box: BAY_BOX });
    }
    this.sync();
    // Comes last, since the shadows are measured from the positions and scales of the fitted bays.
    this.aimShadows();
  }

  private placeHome(): void {
    const { view, home } = this.set;
    const upright = view.H > UPRIGHT_FROM * view.W;
    const { pitch, height, fov } = this.rows > 1 ? VIEWS.rows : upright ? VIEWS.upright : VIEWS.wide;
    view.camera.fov = fov;
    // This distance makes the line from the camera to the origin dip by `pitch`: a height of 2.7
    // at 13 degrees puts it about 11.7 back.
    home.at.set(0, height, height / Math.tan(MathUtils.degToRad(pitch)));
    if (!this.rev) view.camera.position.copy(home.at);
  }

  private aimShadows(): void {
    const shown = this.bays.filter((bay) => bay.shown);
    if (shown.length === 0) return;
    const centre = new Vector3();
    for (const { group } of shown) centre.addScaledVector(group.position, 1 / shown.length);
    // Bays at x -2 and 2 with scale 1 have their centre at 0 and reach 3.6 each; the 1.6 leaves
    // room for the bay itself.
    const reach = shown.map(({ group, scale }) => group.position.distanceTo(centre) + 1.6 * scale);
    castShadows(this.stage, centre, Math.max(1, ...reach));
  }

  private sync(): void {
    const { bays, rev, stage, rows } = this;
    const { calm, photo } = stage.opts;
    const drawn: RoomBay[] = bays.slice(0, MAX_BAYS);
    // A bay outside `bays` has to be added here to get its instanced parts, and goes without when
    // the instances are used up.
    if (rev && !drawn.includes(rev.bay) && drawn.length < MAX_BAYS) drawn.push(rev.bay);
    this.parts?.sync(drawn, { lamps: rows === 1, noLampOver: rev?.bay, still: stage.low || !!calm || !!photo });
    stage.markDirty();
  }

  private frame(dt: number, now: number): boolean {
    const { bays, rev, stage } = this;
    const lively = stage.rich && !stage.opts.calm;
    let moved = false;
    for (const bay of bays) if (bay !== rev?.bay && this.moveBay(bay, dt, lively)) moved = true;
    if (moved && lively && !stage.opts.photo) this.sync();
    // The reveal is stepped first on purpose: with the operands swapped, any moving bay would
    // short-circuit it and the opening would stall.
    return this.stepReveal(now) || moved;
  }

  private moveBay(bay: RoomBay, dt: number, lively: boolean): boolean {
    if (!bay.crate) return false;
    const { root } = bay.crate;
    // A frame of 0.016 s covers 16% of what is left; one of 0.1 s or more lands exactly on the
    // target without overshooting.
    const change = (bay.hoverTo - bay.hover) * Math.min(1, MOTION.liftRate * dt);
    bay.hover += change;
    bay.phase += dt;
    const bobs = lively && bay.state === 'ready';
    const bob = bobs ? MOTION.bob * Math.sin(MOTION.bobRate * bay.phase) : 0;
    root.position.y = CRATE_Y + bob + MOTION.lift * bay.hover;
    root.rotation.z = bobs ? MOTION.roll * Math.sin(MOTION.rollRate * bay.phase) : 0;
    // The easing never quite arrives, so a change this small counts as rest and lets the hall stop
    // drawing.
    return bobs || Math.abs(change) > 0.001;
  }

  private stepReveal(now: number): boolean {
    const { rev } = this;
    if (!rev) return false;
    const draws = rev.reveal.step(now);
    if (draws === null) {
      this.clearReveal();
      // Asks for one more frame, to show the hall as it was before.
      return true;
    }
    if (!rev.reveal.closing) this.sinkOthers(rev.reveal.othersGone(now), rev.bay);
    return draws;
  }

  /** Only what is opened stays. */
  private sinkOthers(gone: number, opened: RoomBay): void {
    let changed = false;
    for (const bay of this.bays) {
      if (bay === opened || !bay.shown) continue;
      // Computed from the stored scale, so shares do not pile up: 0.8 at a quarter gone is 0.6. At
      // 1 the bay is hidden and later steps skip it.
      bay.group.scale.setScalar(bay.scale * (1 - gone));
      bay.shown = bay.group.visible = gone < 1;
      changed = true;
    }
    if (changed) this.sync();
  }

  private clearReveal(): void {
    const { rev } = this;
    if (!rev) return;
    // Cleared before the layout below, which would otherwise return early and leave the camera and
    // the sunken bays where the reveal had them.
    this.rev = null;
    rev.reveal.clear();
    if (!this.bays.includes(rev.bay)) this.dropBay(rev.bay);
    this.layout();
  }
}
