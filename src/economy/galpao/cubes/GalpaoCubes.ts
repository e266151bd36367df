/**
 * The sealed offers in 3D: one transparent picture lies over the page's cards, and in it a cube stands before the middle
 * of each, wherever the page lays the card out. Loaded on demand.
 */
import { Group, MathUtils, Mesh, type MeshBasicMaterial, type Object3D } from 'three';
import { screenBox } from '@/base/dom/screenBox';
import { easeOutCubic } from '@/base/easing';
import { sleep } from '@/base/frames';
import { disposeStudio, type Studio3D, studioStats } from '@/render/stage/Studio3D';
import { fitCanvas, observeSizes, requestLayout } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { flatten, glowMaterial } from '@/render/stage/stageModels';
import { openStage } from '@/scenery/stages/openStage';
import { PRIZES_MODEL_URL, type StageOptions } from '@/scenery/stages/stageOptions';

/** A card's place for its cube. */
export interface CubeStage {
  slot: number;
  element: HTMLElement;
}

/** `spinRate` in radians a second, `size` as a share of the place's smaller side. */
export interface CubeLook {
  spinRate: number;
  size: number;
}

interface Cube {
  slot: number;
  element: HTMLElement;
  group: Group;
  glow: MeshBasicMaterial;
  closed: Group;
  spin: number;
  opening: Opening | null;
}

/** The whole model takes the closed cube's place for as long as it opens. */
interface Opening {
  since: number;
  lid: Object3D | undefined;
  lidY: number;
  lock: Object3D | undefined;
  lockY: number;
}

const GLOW = 0x8b3dff;
const IDLE_FPS = 30;
const LIGHT = { hemisphere: 2.1, key: 2 } as const;
/** Of a picture as high as the window. A low one is a strip of that, or its outer cubes would lean. */
const CAMERA = { fov: 30, z: 10 } as const;
/** `side` is the model's width; the rest is in shares of the place. */
const PLACE = { side: 0.7, middleY: 0.46, footY: 0.2 } as const;
const POSE = { pitch: 0.38, stillYaw: -0.55, yawBySlot: 0.9 } as const;
const OPENING = { ms: 500, resolvesMs: 520, lidUp: 0.6, lidTurn: 0.9, lockDown: 0.5, shrinksFrom: 0.55, shrink: 0.86 };

export class GalpaoCubes {
  private readonly cubes = new Map<number, Cube>();
  private readonly shape: ReturnType<typeof flatten>;
  private paused = false;

  /** Null when the device has no GPU context to spare, the model does not load, or the host has left meanwhile. */
  static create(host: HTMLElement, options: StageOptions, look: CubeLook): Promise<GalpaoCubes | null> {
    const request = { ...options, transparent: true, canvasClass: 'gp3-canvas', models: [PRIZES_MODEL_URL] };
    return openStage(host, request, (stage, templates) => {
      const template = templates.get('cubo');
      return template ? new GalpaoCubes(stage, template, look) : null;
    });
  }

  private constructor(
    private readonly stage: Studio3D,
    private readonly template: Object3D,
    private readonly look: CubeLook,
  ) {
    this.shape = flatten(stage, template);
    stage.idleFps = IDLE_FPS;
    const { hemi, key } = lightNight(stage);
    hemi.intensity = LIGHT.hemisphere;
    key.intensity = LIGHT.key;
    stage.camera.position.set(0, 0, CAMERA.z);
    stage.onFrame = (dt, now) => this.frame(dt, now);
    stage.onLayout = () => this.layout();
  }

  /** One cube for each of these. One that is being opened stays until it is open. */
  setStages(stages: readonly CubeStage[]): void {
    const wanted = new Set(stages.map(({ slot }) => slot));
    for (const cube of this.cubes.values()) if (!wanted.has(cube.slot) && !cube.opening) this.drop(cube);
    for (const { slot, element } of stages) {
      const cube = this.cubes.get(slot) ?? this.add(slot, element);
      cube.element = element;
    }
    observeSizes(
      this.stage,
      stages.map(({ element }) => element),
    );
    this.layout();
  }

  pause(on: boolean): void {
    if (on === this.paused) return;
    this.paused = on;
    if (!on) this.stage.markDirty();
  }

  requestLayout(): void {
    requestLayout(this.stage);
  }

  tint(slot: number, colour: string): void {
    this.cubes.get(slot)?.glow.color.set(colour);
    this.stage.markDirty();
  }

  /** Resolves when the cube has gone. */
  async open(slot: number, colour: string): Promise<void> {
    const cube = this.cubes.get(slot);
    if (!cube) return;
    this.tint(slot, colour);
    if (this.stage.opts.calm) {
      this.drop(cube);
      return;
    }
    cube.opening = this.unmerge(cube);
    this.stage.busy = true;
    await sleep(OPENING.resolvesMs);
  }

  get stats() {
    return studioStats(this.stage);
  }

  dispose(): void {
    this.cubes.clear();
    disposeStudio(this.stage);
  }

  private add(slot: number, element: HTMLElement): Cube {
    const { stage, shape } = this;
    const [group, closed, glow] = [new Group(), new Group(), glowMaterial(stage, GLOW)];
    if (shape.base) closed.add(new Mesh(shape.base, stage.base));
    if (shape.glow) closed.add(new Mesh(shape.glow, glow));
    group.add(closed);
    stage.scene.add(group);
    const cube = { slot, element, group, glow, closed, spin: slot * POSE.yawBySlot, opening: null };
    this.cubes.set(slot, cube);
    return cube;
  }

  private unmerge({ group, closed, glow }: Cube): Opening {
    const rig = this.template.clone();
    rig.traverse((part) => {
      if (part instanceof Mesh && part.material !== this.stage.base) part.material = glow;
    });
    const [lid, lock] = ['cubo_tampa', 'cubo_cadeado'].map((name) => rig.getObjectByName(name));
    closed.visible = false;
    group.add(rig);
    return { since: performance.now(), lid, lidY: lid?.position.y ?? 0, lock, lockY: lock?.position.y ?? 0 };
  }

  private drop({ slot, group, glow }: Cube): void {
    group.removeFromParent();
    glow.dispose();
    this.stage.own.mat.delete(glow);
    this.cubes.delete(slot);
    this.stage.busy = [...this.cubes.values()].some(({ opening }) => opening);
    this.stage.markDirty();
  }

  private layout(): void {
    const { stage, look } = this;
    if (stage.closed) return;
    const { W, H } = fitCanvas(stage);
    const unitsPerPx = (2 * CAMERA.z * Math.tan(MathUtils.degToRad(CAMERA.fov / 2))) / Math.max(H, innerHeight);
    stage.camera.fov = 2 * MathUtils.radToDeg(Math.atan((unitsPerPx * H) / 2 / CAMERA.z));
    stage.camera.updateProjectionMatrix();
    const host = screenBox(stage.host);
    // The page may be zoomed, and then a rectangle's pixels are not the layout's.
    const zoom = host.width / W || 1;
    for (const { element, group, opening } of this.cubes.values()) {
      if (opening) continue;
      const place = screenBox(element);
      group.visible = place.width > 0;
      const [width, height] = [place.width / zoom, place.height / zoom];
      const x = (place.left - host.left) / zoom + width / 2 - W / 2;
      const y = H / 2 - (place.top - host.top) / zoom - PLACE.middleY * height;
      const side = Math.min(width, height);
      group.position.set(x * unitsPerPx, (y - PLACE.footY * side) * unitsPerPx, 0);
      group.scale.setScalar((side * look.size * unitsPerPx) / PLACE.side);
    }
    stage.markDirty();
  }

  private frame(dt: number, now: number): boolean {
    const still = this.stage.low || this.stage.opts.calm === true;
    const spins = !still && !this.paused;
    let changed = false;
    for (const cube of this.cubes.values()) {
      if (cube.opening) {
        this.stepOpening(cube, cube.opening, now);
        changed = true;
        continue;
      }
      if (spins) cube.spin += dt * this.look.spinRate;
      cube.group.rotation.set(POSE.pitch, still ? POSE.stillYaw : cube.spin, 0);
      changed ||= spins;
    }
    return changed;
  }

  private stepOpening(cube: Cube, { since, lid, lidY, lock, lockY }: Opening, now: number): void {
    const progress = (now - since) / OPENING.ms;
    if (progress >= 1) {
      this.drop(cube);
      return;
    }
    const lifted = easeOutCubic(progress);
    if (lock) {
      lock.position.y = lockY - OPENING.lockDown * easeOutCubic(2 * progress);
      lock.rotation.x = -2 * progress;
    }
    if (lid) {
      lid.position.y = lidY + OPENING.lidUp * lifted;
      lid.rotation.x = -OPENING.lidTurn * lifted;
    }
    if (progress > OPENING.shrinksFrom) cube.group.scale.multiplyScalar(OPENING.shrink);
  }
}
