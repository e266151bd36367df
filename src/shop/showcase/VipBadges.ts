/**
 * The badges of the VIP plans and of the club, in 3D. One small stage off screen draws all three side by side, and each
 * slot in the shop's list is given a copy of its badge. Loaded on demand.
 */
import { Box3, Group, MathUtils, Mesh, type Object3D, Vector3 } from 'three';
import { isUnhidden } from '@/base/dom/elements';
import type { ShaderSource } from '@/render/marks';
import { disposeStudio, type Studio3D, studioStats } from '@/render/stage/Studio3D';
import { drawStudio, fitCanvas } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { flatten, glowMaterial, solidMaterial } from '@/render/stage/stageModels';
import { openStage, type Templates } from '@/scenery/stages/openStage';
import type { StageOptions } from '@/scenery/stages/stageOptions';
import type { VipBadge } from './showcaseState';

/** Each has its third of the picture. */
const KINDS: readonly VipBadge[] = ['vip30', 'vip365', 'clube'];
/**
 * In radians per second: at -0.35 a full turn takes about 18 seconds, clockwise as seen from the
 * camera.
 */
const SPARKLES = { badge: 'vip365', model: 'hi_brilhos365', turnRate: -0.35 } as const;

/**
 * In world units, both the distance between neighbouring badges and the height that the camera
 * sees. Changing it moves the badges, their scale and the field of view together.
 */
const SLOT = 1.6;
const FILL = 0.86;
/**
 * Far away against a slot of 1.6, so that the view is narrow and the outer badges show hardly any
 * perspective slant.
 */
const CAMERA_Z = 24;
const IDLE_FPS = 30;
const LIGHT = { key: 2.6, hemisphere: 1.5 } as const;
const REST = { pitch: 0.1, yaw: -0.34 } as const;
// biome-ignore format: a table
const SWAY = { pitch: 0.05, pitchRate: 0.7, yaw: 0.5, yawRate: 0.55, height: 0.03, heightRate: 1.1, apart: 1.7 } as const;
/** A bright band that crosses the badge, and the long pause after it. */
const SHINE = { everyS: 5, forS: 1.1, from: -1.4, way: 2.8, off: 9 } as const;
const NEAR_VIEW = '40px';
const MOST_PIXEL_RATIO = 2;

const modelUrl = (): string => new URL('./selos.glb', import.meta.url).href;

/**
 * One badge on the stage. The outer group holds its place and visibility and the inner one its
 * movement, so a pose never disturbs the layout.
 */
class Badge {
  readonly outer = new Group();
  readonly sway = new Group();
  /**
   * The shader holds this very object as its uniform, so change `value` and never replace the
   * object.
   */
  readonly shine = { value: SHINE.off as number };
  sparkles: Object3D | null = null;

  constructor(readonly place: number) {
    // Places 0, 1 and 2 stand at x = -1.6, 0 and 1.6, which keeps the middle badge before the
    // camera.
    this.outer.position.x = (place - 1) * SLOT;
    this.outer.add(this.sway);
    this.outer.visible = false;
  }

  rest(): void {
    this.sway.rotation.set(REST.pitch, REST.yaw, 0);
    this.sway.position.y = 0;
    this.shine.value = SHINE.off;
  }

  /**
   * Works from the total time, not from steps, so a badge that was hidden for a while needs no
   * catching up. The place shifts the time by 1.7 s each, so that the badges don't sway in step.
   */
  pose(seconds: number): void {
    const { sway, place, shine, sparkles } = this;
    const n = seconds + place * SWAY.apart;
    const pitch = REST.pitch + Math.sin(SWAY.pitchRate * n) * SWAY.pitch;
    sway.rotation.set(pitch, REST.yaw + Math.sin(SWAY.yawRate * n) * SWAY.yaw, 0);
    sway.position.y = Math.sin(SWAY.heightRate * n) * SWAY.height;
    // Above 1 during the pause. At n = 0.55 it is 0.5, which puts the band at -1.4 + 2.8 * 0.5 =
    // 0, halfway; from n = 1.1 until 5 the band is parked at `off`.
    const crossed = (n % SHINE.everyS) / SHINE.forS;
    shine.value = crossed < 1 ? SHINE.from + SHINE.way * crossed : SHINE.off;
    if (sparkles) sparkles.rotation.z = SPARKLES.turnRate * seconds;
  }
}

interface Target {
  readonly element: HTMLElement;
  readonly badge: Badge;
  readonly canvas: HTMLCanvasElement;
  readonly pen: CanvasRenderingContext2D;
  seen: boolean;
}

/**
 * Hooks into three's shader chunks by their include lines. If such a line is not found, `replace`
 * changes nothing and raises no error. The band is measured on the vertex position before any
 * transform, so it keeps its diagonal on the badge however that sways.
 */
function addShine(shader: ShaderSource, position: { value: number }, amount: number): void {
  shader.uniforms.uShineAt = position;
  shader.uniforms.uShine = { value: amount };
  shader.vertexShader = `varying vec3 vShineAt;\n${shader.vertexShader}`.replace(
    '#include <begin_vertex>',
    '#include <begin_vertex>\n  vShineAt = position;',
  );
  // The light has to be added before `opaque_fragment`, since that chunk writes `outgoingLight` to
  // the output.
  shader.fragmentShader =
    `varying vec3 vShineAt;\nuniform float uShineAt;\nuniform float uShine;\n${shader.fragmentShader}`.replace(
      '#include <opaque_fragment>',
      /* glsl */ `
    float shine = ( 1.0 - smoothstep( 0.0, 0.16, abs( 0.7 * vShineAt.x + 0.7 * vShineAt.y - uShineAt ) ) ) * uShine;
    outgoingLight += shine * ( 0.7 * outgoingLight + vec3( 0.22, 0.18, 0.1 ) );
    #include <opaque_fragment>`,
    );
}

/**
 * `setTargets` names the slots, the observers tell which are seen, and `refresh` shows just the
 * badges these need. The stage then calls `frame` to move them and, after each render, `copy` to
 * hand the picture out to the slots.
 */
export class VipBadges {
  private readonly badges = new Map<string, Badge>();
  private targets: Target[] = [];
  private paused = false;
  /** Seconds. */
  private t = 0;
  private readonly views = new IntersectionObserver((entries) => this.noteSeen(entries), { rootMargin: NEAR_VIEW });
  /**
   * A canvas that is given a new size loses its picture, so a new render is asked for, which
   * copies it again.
   */
  private readonly sizes = new ResizeObserver(() => {
    for (const target of this.targets) fitTarget(target);
    this.stage.markDirty();
  });

  /** Null when the device has no GPU context to spare, or the model cannot be had. */
  static async create(options: StageOptions): Promise<VipBadges | null> {
    const host = document.createElement('div');
    host.className = 'v3d-host';
    host.setAttribute('aria-hidden', 'true');
    document.body.append(host);
    const request = { ...options, transparent: true, canvasClass: 'v3d-src', models: [modelUrl()] };
    const badges = await openStage(host, request, (stage, templates) => new VipBadges(stage, templates));
    if (!badges) host.remove();
    return badges;
  }

  private constructor(
    private readonly stage: Studio3D,
    templates: Templates,
  ) {
    stage.idleFps = IDLE_FPS;
    const { hemi, key } = lightNight(stage);
    key.intensity = LIGHT.key;
    hemi.intensity = LIGHT.hemisphere;
    // Half a slot, 0.8, at distance 24 gives about 3.8 degrees, so the picture is exactly one slot
    // high in the plane of the badges.
    stage.camera.fov = MathUtils.radToDeg(2 * Math.atan(SLOT / 2 / CAMERA_Z));
    stage.camera.position.set(0, 0, CAMERA_Z);
    fitCanvas(stage);
    stage.camera.updateProjectionMatrix();
    for (const [place, kind] of KINDS.entries()) {
      const template = templates.get(kind);
      // A kind that the model lacks gets no badge, and `add` then leaves its slots as they are.
      if (!template) continue;
      const badge = new Badge(place);
      this.build(badge, template, kind === SPARKLES.badge && stage.rich ? templates.get(SPARKLES.model) : undefined);
      // On a calm stage `frame` never poses anything, so the badge needs a pose from the start.
      badge.pose(0);
      this.badges.set(kind, badge);
      stage.scene.add(badge.outer);
    }
    stage.onFrame = (dt) => this.frame(dt);
    stage.onLayout = () => fitCanvas(stage);
    stage.afterRender = () => this.copy();
  }

  private build(badge: Badge, template: Object3D, sparkles: Object3D | undefined): void {
    const { stage } = this;
    const amount = stage.opts.photo ? 0 : 1;
    const solid = solidMaterial(stage, {
      key: 'vip-shine',
      extra: (shader) => addShine(shader, badge.shine, amount),
    });
    const light = glowMaterial(stage, 0xffffff, false);
    const { base, glow } = flatten(stage, template);
    const model = new Group();
    if (base) model.add(new Mesh(base, solid));
    if (glow) model.add(new Mesh(glow, light));
    // Measured before the sparkles join, so that they neither shrink the badge nor push it off
    // centre.
    const box = new Box3().setFromObject(model);
    const [middle, size] = [box.getCenter(new Vector3()), box.getSize(new Vector3())];
    // The larger of width and height becomes 1.6 * 0.86 = 1.376. A model of 2 by 1 is scaled by
    // 0.688; its depth doesn't count.
    const scale = (SLOT * FILL) / Math.max(size.x, size.y);

    const stars = sparkles && flatten(stage, sparkles).glow;
    if (stars) {
      // Moving the geometry back by the middle and the mesh forward by it leaves the stars in
      // place, but makes them turn about the badge's centre instead of the model's origin.
      badge.sparkles = new Mesh(stars.translate(-middle.x, -middle.y, -middle.z), light);
      badge.sparkles.position.copy(middle);
      model.add(badge.sparkles);
    }
    model.scale.setScalar(scale);
    // Scaling happens before the shift, so the shift is scaled too: a middle at 0.5 with scale
    // 0.688 needs -0.344 to land on zero.
    model.position.copy(middle).multiplyScalar(-scale);
    badge.sway.add(model);
  }

  /** The slots that stand in the list now. */
  setTargets(elements: readonly HTMLElement[]): void {
    const wanted = new Set(elements);
    for (const target of this.targets) {
      if (!wanted.has(target.element) || !target.element.isConnected) this.drop(target);
    }
    // `drop` has taken its canvases out of the page, and that is how the dropped targets are told
    // apart here.
    this.targets = this.targets.filter(({ canvas }) => canvas.isConnected);
    const known = new Set(this.targets.map(({ element }) => element));
    for (const element of elements) if (!known.has(element)) this.add(element);
    this.refresh();
  }

  private add(element: HTMLElement): void {
    const badge = this.badges.get(element.dataset.vip3d ?? '');
    const canvas = document.createElement('canvas');
    const pen = canvas.getContext('2d');
    if (!badge || !pen) return;
    canvas.setAttribute('aria-hidden', 'true');
    const target = { element, badge, canvas, pen, seen: false };
    this.targets.push(target);
    element.append(canvas);
    fitTarget(target);
    // The observer reports once soon after this, even for a slot out of view; until then `seen`
    // stays false and nothing is copied.
    this.views.observe(element);
    this.sizes.observe(element);
  }

  /**
   * Leaves the target in `targets`; the callers take it out, `setTargets` by its filter and
   * `dispose` by its splice.
   */
  private drop({ element, canvas }: Target): void {
    this.views.unobserve(element);
    this.sizes.unobserve(element);
    canvas.remove();
    element.classList.remove('v3d-live');
  }

  private noteSeen(entries: readonly IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting } of entries) {
      // A report may still arrive for a slot that has been dropped meanwhile, and is then passed
      // over.
      const slot = this.targets.find(({ element }) => element === target);
      if (slot) slot.seen = isIntersecting;
    }
    this.refresh();
  }

  /** Only a badge that somebody sees is drawn. */
  private refresh(): void {
    // Several slots may share one badge; a single seen one is enough to show it.
    for (const badge of this.badges.values()) {
      badge.outer.visible = this.targets.some((target) => target.badge === badge && target.seen);
    }
    this.stage.markDirty();
  }

  pause(on: boolean): void {
    if (on === this.paused) return;
    this.paused = on;
    if (!on) this.stage.markDirty();
  }

  /** A PNG of one badge at rest, as a data address. */
  still(kind: VipBadge): string {
    this.t = 0;
    for (const [name, badge] of this.badges) {
      badge.outer.visible = name === kind;
      badge.rest();
    }
    drawStudio(this.stage);
    const frame = this.stage.renderer.domElement;
    // Each kind has a third of the width: in a frame of 900 by 300, `vip365` is cut out from x =
    // 300 with a side of 300.
    const side = Math.round(frame.width / KINDS.length);
    const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side });
    canvas.getContext('2d')?.drawImage(frame, KINDS.indexOf(kind) * side, 0, side, frame.height, 0, 0, side, side);
    return canvas.toDataURL('image/png');
  }

  stats() {
    const seen = this.targets.filter((target) => target.seen).length;
    return { ...studioStats(this.stage), targets: this.targets.length, seen };
  }

  dispose(): void {
    this.views.disconnect();
    this.sizes.disconnect();
    for (const target of this.targets.splice(0)) this.drop(target);
    disposeStudio(this.stage);
    this.stage.host.remove();
  }

  /**
   * Answers whether anything moved. The clock stands still while nobody watches, so the movement
   * goes on from where it stopped.
   */
  private frame(dt: number): boolean {
    if (this.paused || this.stage.opts.calm || !this.isWatched()) return false;
    this.t += dt;
    for (const badge of this.badges.values()) if (badge.outer.visible) badge.pose(this.t);
    return true;
  }

  /** The club's own sheet covers the list. */
  private isWatched(): boolean {
    const club = document.getElementById('clube');
    if (club && isUnhidden(club)) return false;
    for (const badge of this.badges.values()) if (badge.outer.visible) return true;
    return false;
  }

  /**
   * Has to run straight after the render, because a WebGL canvas may lose its content once the
   * browser has shown the frame. Slots out of view keep their last picture.
   */
  private copy(): void {
    const frame = this.stage.renderer.domElement;
    const third = frame.width / KINDS.length;
    for (const { element, badge, canvas, pen, seen } of this.targets) {
      if (!seen) continue;
      const { width, height } = canvas;
      const side = Math.min(width, height);
      pen.clearRect(0, 0, width, height);
      // Centres the square picture: a canvas of 200 by 120 gets a side of 120, 40 from the left
      // and 0 from the top.
      const [left, top] = [(width - side) / 2, (height - side) / 2];
      pen.drawImage(frame, badge.place * third, 0, third, frame.height, left, top, side, side);
      // Set only once the slot really has a picture; `drop` takes it away again.
      element.classList.add('v3d-live');
    }
  }
}

/**
 * Sizes the canvas in device pixels: 150 CSS pixels become 225 at a ratio of 1.5, and 300 at a
 * ratio of 3, which is capped at 2. A slot without layout gets 1 by 1.
 */
function fitTarget({ element, canvas }: Target): void {
  const ratio = Math.min(devicePixelRatio || 1, MOST_PIXEL_RATIO);
  const width = Math.max(1, Math.round(element.clientWidth * ratio));
  const height = Math.max(1, Math.round(element.clientHeight * ratio));
  // Even setting the same width would wipe the canvas, hence the comparison.
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
}
