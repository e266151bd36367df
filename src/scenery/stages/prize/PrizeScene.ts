/**
 * The 3D half of a prize reveal: the prize drops onto its pedestal, charges, opens in a burst of light, and throws out
 * what was won. It tells the page when the card may come.
 */
import {
  Box3,
  Color,
  DoubleSide,
  type HemisphereLight,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  PointLight,
  Vector2,
  Vector3,
} from 'three';
import { easeInOutCubic, easeOutCubic } from '@/base/easing';
import { lerp } from '@/base/maths';
import { meshesOf } from '@/render/stage/modelFiles';
import { disposeStudio, type Studio3D } from '@/render/stage/Studio3D';
import { fitCanvas } from '@/render/stage/stageFrames';
import { castShadows, lightNight } from '@/render/stage/stageLights';
import { addStatic, glowMaterial } from '@/render/stage/stageModels';
import { openStage, type Templates } from '../openStage';
import type { StageSpec } from '../rewardStage';
import {
  ADDED_LIGHT,
  aimCamera,
  faceYaw,
  type StageView,
  shaftShape,
  softGlowTexture,
  stageBeamTexture,
} from '../stageKit';
import { PRIZES_MODEL_URL } from '../stageOptions';
import { ChargeSparks } from './ChargeSparks';
import { PrizeFlight } from './PrizeFlight';
import {
  chargeGlow,
  dialTurn,
  isCharging,
  lidProgress,
  openingClock,
  type PrizeTiming,
  prizeTiming,
} from './prizeTimeline';

/**
 * Both are called from within a frame: `charging` only when its state changes, `opened` at most
 * once. Either may close the scene, as the frame checks for that right after them.
 */
export interface PrizeMoments {
  /** The prize is open, and its card may come. For an opening over a sheet, the sheet's rows. */
  opened(): void;
  charging(on: boolean): void;
}

const FOG_DENSITY = 0.06;
const FOV = 34;
const FLOOR_Y = 0.13;
const YAWS = { presente: 0.35, pacote: 0.18, vault: 0.42 } as const;
/** Where the lids and doors end. */
const LIDS: readonly { ending: string; turn: readonly [number, number, number]; lift: number }[] = [
  { ending: '_porta', turn: [0, -1.95, 0], lift: 0 },
  { ending: 'presente_tampa', turn: [-0.7, 0, 0.35], lift: 0.55 },
  { ending: 'pacote_tampa', turn: [-1.1, 0, 0], lift: 0.25 },
];
/** The card comes this long after the prize has opened, and the picture is calm a little later. */
const AFTER_OPENING_S = { card: 0.35, calm: 1.2, stillFrom: 2 } as const;
/**
 * Measured on the opening clock. An intro reports `opened` at this point instead of waiting for
 * the reveal and the card's delay.
 */
const HAND_OVER_S = 0.62;
const LEAVE_MS = 220;

/**
 * Opening is applied as absolute values, `restY` plus a share of `lift`, so the height at rest has
 * to be kept.
 */
interface Lid {
  node: Object3D;
  turn: readonly [number, number, number];
  lift: number;
  restY: number;
}

/**
 * The constructor builds the scene, `layout` works out where the camera ends up, and `frame`
 * derives the whole picture from the time since `startedAt`. Moving `startedAt` back is therefore
 * enough to jump ahead, as `skip` and a calm scene do. What is remembered between frames is mostly
 * what has been reported and when leaving began.
 */
export class PrizeScene {
  private readonly timing: PrizeTiming;
  private readonly hemi: HemisphereLight;
  private readonly hemiPower: number;
  private readonly glow: MeshBasicMaterial;
  private readonly colour: Color;
  private readonly lids: Lid[] = [];
  private dial: Object3D | null = null;
  private readonly centre = new Vector3();
  private readonly size = new Vector3();
  private readonly shaft: Mesh<PlaneGeometry, MeshBasicMaterial>;
  private readonly light: PointLight | null = null;
  private readonly sparks: ChargeSparks | null = null;
  private readonly flight: PrizeFlight;
  private readonly origin = new Vector3();

  private readonly camFrom = { at: new Vector3(), look: new Vector3() };
  private readonly camTo = { at: new Vector3(), look: new Vector3(), offset: new Vector2() };
  private readonly look = new Vector3();
  private readonly offset = new Vector2();
  private readonly view: StageView;

  private startedAt: number;
  private leavingAt = -1;
  private told = false;
  private wasCharging = false;

  /** Null without a GPU context or the models; the card then comes alone. */
  static create(host: HTMLElement, spec: StageSpec, moments: PrizeMoments): Promise<PrizeScene | null> {
    const { quality, calm, photo, model } = spec;
    const request = { quality, calm, photo, canvasClass: 'st3-canvas', models: [PRIZES_MODEL_URL] };
    return openStage(host, request, (stage, templates) => {
      const prize = templates.get(model);
      // A null from here makes `openStage` dispose of the studio and resolve to null as well.
      return prize ? new PrizeScene(stage, templates, prize, spec, moments) : null;
    });
  }

  private constructor(
    private readonly stage: Studio3D,
    templates: Templates,
    private readonly prize: Object3D,
    private readonly spec: StageSpec,
    private readonly moments: PrizeMoments,
  ) {
    const { color, calm } = spec;
    this.timing = prizeTiming(spec);
    this.colour = new Color(color);
    this.view = { camera: stage.camera, W: 1, H: 1 };
    this.hemi = lightNight(stage, FOG_DENSITY).hemi;
    this.hemiPower = this.hemi.intensity;
    const halo = stage.tex(softGlowTexture());
    const pedestal = templates.get('pedestal');
    if (pedestal) addStatic(stage, pedestal, color);
    this.addPool(halo);
    this.glow = glowMaterial(stage, color);
    // This measures `centre` and `size`, which the shaft, the lamp and the layout read, so it has
    // to come before them. The glow material must exist by now, as the prize's meshes are given it
    // here.
    this.standPrize();
    this.shaft = this.addShaft(this.isVault ? halo : stage.tex(stageBeamTexture()));
    if (stage.rich) this.light = this.addLight();
    if (this.timing.sparks) this.sparks = new ChargeSparks(stage, halo, color);
    this.flight = new PrizeFlight(stage, templates, spec);

    stage.onLayout = () => this.layout();
    stage.onFrame = (_dt, now) => this.frame(now);
    // The first layout fills `camTo`, from which the start of the camera's way is taken next.
    this.layout();
    this.camFrom.at.copy(this.camTo.at).add({ x: 0.6, y: 0.5, z: 1.6 });
    this.camFrom.look.copy(this.camTo.look);
    stage.busy = true;
    this.startedAt = performance.now();
    // A calm scene starts late in its own timeline: with a `revealS` of 1.5 its first frame is
    // already at 3.5 s, so the drop is not seen.
    if (calm) this.startedAt -= 1000 * (this.timing.revealS + AFTER_OPENING_S.stillFrom);
  }

  private get isVault(): boolean {
    return this.spec.model.startsWith('cofre');
  }

  /**
   * Taken from the prize as it stood when measured, so the drop, the shaking and an opened lid do
   * not move it.
   */
  private get top(): number {
    return this.centre.y + this.size.y / 2;
  }

  /** Jumps to the open prize. */
  skip(): void {
    const { revealS, chargeS } = this.timing;
    const end = revealS + chargeS + AFTER_OPENING_S.calm;
    // The smaller value only ever moves the start back. With an `end` of 4 s, a scene that has run
    // for 6 s stays where it is instead of replaying. The next frame still reports `opened` if
    // that is outstanding.
    this.startedAt = Math.min(this.startedAt, performance.now() - 1000 * end);
    this.stage.markDirty();
  }

  leave(): void {
    this.leavingAt = performance.now();
    this.stage.busy = true;
  }

  /** Where the prize's lid is in the window. */
  topOnScreen(): { x: number; y: number } {
    // Projection gives -1 to 1 with y pointing up, while pixels count down from the top: 0, 0 in a
    // view of 400 by 800 becomes 200, 400.
    const { x, y } = new Vector3(this.centre.x, this.top, this.centre.z).project(this.stage.camera);
    return { x: ((1 + x) * this.view.W) / 2, y: ((1 - y) * this.view.H) / 2 };
  }

  dispose(): void {
    disposeStudio(this.stage);
  }

  private addPool(halo: MeshBasicMaterial['map']): void {
    const { stage } = this;
    const pool = new Mesh(stage.geo(new PlaneGeometry(3, 3)), this.light2d(halo, 0.6));
    pool.rotation.x = -Math.PI / 2;
    // Just above `FLOOR_Y`, so that the pool does not lie in the same plane as the floor and
    // flicker.
    pool.position.y = 0.14;
    stage.scene.add(pool);
  }

  /** Light as a picture: it adds to what is behind it, and hides nothing. */
  private light2d(map: MeshBasicMaterial['map'], opacity: number): MeshBasicMaterial {
    const { color } = this.spec;
    return this.stage.mat(new MeshBasicMaterial({ ...ADDED_LIGHT, map, color, opacity, side: DoubleSide }));
  }

  private standPrize(): void {
    const { stage, prize, spec } = this;
    // Meshes on the stage's base material keep it. All the others share one glow material, so
    // `shine` lights them by changing a single colour.
    for (const mesh of meshesOf(prize)) if (mesh.material !== stage.base) mesh.material = this.glow;
    prize.traverse((node) => {
      const lid = LIDS.find(({ ending }) => node.name.endsWith(ending));
      if (lid) this.lids.push({ node, turn: lid.turn, lift: lid.lift, restY: node.position.y });
      if (node.name.endsWith('_trava')) this.dial = node;
    });
    prize.position.set(0, FLOOR_Y, 0);
    prize.rotation.y = spec.model === 'presente' || spec.model === 'pacote' ? YAWS[spec.model] : YAWS.vault;
    stage.scene.add(prize);
    castShadows(stage, { x: 0, y: 0.4, z: 0 }, 1.9);
    // Measured only after the prize has been placed and turned, since the box is aligned to the
    // world's axes and changes with the yaw.
    const box = new Box3().setFromObject(prize);
    box.getCenter(this.centre);
    box.getSize(this.size);
    const { x, y, z } = this.centre;
    // Winnings leave a vault from its middle, a little to the front, and the other prizes from
    // just under the top.
    this.origin.set(x, this.isVault ? y : this.top - 0.1, this.isVault ? z + 0.25 : z);
  }

  private addShaft(map: MeshBasicMaterial['map']): Mesh<PlaneGeometry, MeshBasicMaterial> {
    const { stage, centre, size, isVault, prize } = this;
    const shape = stage.geo(isVault ? new PlaneGeometry(1, 1) : shaftShape());
    const shaft = new Mesh(shape, this.light2d(map, 0));
    // The vault's plain plane carries no vertex colours, so they are switched on only for the
    // shaft's own shape.
    shaft.material.vertexColors = !isVault;
    shaft.frustumCulled = false;
    shaft.renderOrder = 3;
    if (isVault) {
      // The halo is moved out along the direction the vault faces: a yaw of 0.42 gives about 0.41
      // in x and 0.91 in z for each unit.
      const out = 0.55 * size.z;
      shaft.position
        .copy(centre)
        .add({ x: Math.sin(prize.rotation.y) * out, y: 0, z: Math.cos(prize.rotation.y) * out });
      shaft.scale.setScalar(0.001);
    } else {
      shaft.position.set(centre.x, this.top - 0.35 * size.y, centre.z);
      shaft.scale.set(1.1 * size.x, 0.001, 1);
    }
    stage.scene.add(shaft);
    return shaft;
  }

  private addLight(): PointLight {
    const { x, y, z } = this.centre;
    const light = new PointLight(this.spec.color, 0, 4, 1.6);
    light.position.set(x, y + 0.2, z + 0.6);
    this.stage.scene.add(light);
    return light;
  }

  private layout(): void {
    const { stage, camTo, centre, spec } = this;
    const { camera } = stage;
    // The size is written into `view` itself, so `aimCamera` and `topOnScreen` work with the same
    // numbers as this layout.
    const { W, H } = Object.assign(this.view, fitCanvas(stage));
    const tangent = Math.tan((FOV * Math.PI) / 360);
    const aspect = W / H;
    camera.fov = FOV;
    if (spec.intro) {
      // The first distance fits 1.9 into 86% of the height, the second 2.2 into 92% of the width,
      // and the larger satisfies both. In a square view they are about 3.61 and 3.91, so the width
      // decides.
      const distance = Math.max(1.9 / (2 * tangent * 0.86), 2.2 / (2 * tangent * aspect * 0.92));
      camTo.look.set(0, 0.55 * this.top, 0);
      camTo.at.set(0, 0.3, 1).setLength(distance).add(camTo.look);
      camTo.offset.set(0, 0);
    } else {
      const beside = this.stage.host.closest('.side-right') !== null;
      const [framedM, share, narrow] = beside ? [1.9, 0.62, 0.9] : [1.55, 0.5, 1.25];
      // A narrow view moves the camera back. Away from the side column the distance is about 5.07;
      // at an aspect of 0.5 it is divided by 0.625 and becomes about 8.11.
      const distance = framedM / (2 * tangent * share) / Math.min(1, aspect * narrow);
      camTo.look.set(0, centre.y + 0.25, 0);
      camTo.at.set(0, 0.55, 1).setLength(distance).add(camTo.look);
      camTo.offset.set(beside ? 0.2 * W : 0, beside ? 0 : 0.2 * H);
    }
    stage.markDirty();
  }

  private frame(now: number): boolean {
    const { timing, spec, stage } = this;
    // A frame's timestamp can be slightly older than the `performance.now()` taken at the start,
    // so negative time is cut off.
    const seconds = Math.max(0, (now - this.startedAt) / 1000);
    const clock = openingClock(timing, seconds);
    const charge = chargeGlow(timing, seconds);
    this.tell(isCharging(timing, seconds), clock);
    // The callbacks in `tell` may have disposed of the stage, and nothing below may touch it then.
    if (stage.closed) return false;
    // The camera goes first, because the vault's halo and the badge copy its rotation later in the
    // same frame.
    this.moveCamera(seconds, charge);
    this.movePrize(seconds, clock);
    this.shine(seconds, clock, charge);
    if (this.sparks) {
      // The share is passed on unclamped: below 0 the sparks stay dark, and above 1 they fade out.
      this.sparks.pose(seconds, (seconds - timing.chargeFromS) / timing.chargeS, this.centre, this.top);
    }
    const leaving = this.leavingAt < 0 ? 0 : easeOutCubic((now - this.leavingAt) / LEAVE_MS);
    // The pieces do not shrink when leaving but vanish at once, as soon as the eased progress
    // reaches a half.
    this.flight.pose(clock - timing.revealS, this.origin, this.top, leaving < 0.5 ? 1 : 0);
    const settled = clock >= timing.revealS + AFTER_OPENING_S.calm;
    if (settled && this.leavingAt < 0) stage.busy = false;
    // A calm scene reports no more change once it has settled. The others go on, since their
    // winnings keep circling.
    return !(spec.calm && settled);
  }

  private tell(charging: boolean, clock: number): void {
    if (charging !== this.wasCharging) {
      this.wasCharging = charging;
      this.moments.charging(charging);
    }
    const at = this.spec.intro ? HAND_OVER_S : this.timing.revealS + AFTER_OPENING_S.card;
    if (this.told || clock < at) return;
    this.told = true;
    this.moments.opened();
  }

  private moveCamera(seconds: number, charge: number): void {
    const { stage, camFrom, camTo, look, offset, view } = this;
    const progress = easeInOutCubic(seconds / 0.6);
    look.lerpVectors(camFrom.look, camTo.look, progress);
    // At a full charge the camera is drawn 14% of the way towards the point it looks at.
    stage.camera.position.lerpVectors(camFrom.at, camTo.at, progress).lerp(look, 0.14 * charge);
    offset.copy(camTo.offset).multiplyScalar(progress);
    aimCamera(view, look, offset);
  }

  private movePrize(seconds: number, clock: number): void {
    const { prize, spec, timing } = this;
    const { dropPace, amplitude, chargeFromS, chargeS } = timing;
    prize.position.set(0, FLOOR_Y + 0.5 * (1 - easeOutCubic(seconds / (0.35 * dropPace))), 0);
    // The squash starts shortly before the drop ends and lasts 0.32 s. It is one fading wave,
    // first flatter and wider, then taller: a quarter through, the height is about 0.966.
    const landed = (seconds - 0.3 * dropPace) / 0.32;
    const squash = !spec.calm && landed > 0 && landed < 1 ? Math.sin(2 * Math.PI * landed) * (1 - landed) ** 2 : 0;
    prize.scale.set(1 + 0.045 * squash, 1 - 0.06 * squash, 1 + 0.045 * squash);

    // The rattle and the charge's shaking both act on this angle, so it starts from zero in every
    // frame. The sideways shift is likewise reset by `position.set` above.
    prize.rotation.z = 0;
    if (clock > 0.35 && clock < 0.75) prize.rotation.z = Math.sin(44 * seconds) * 0.03 * (1 - (clock - 0.35) / 0.4);
    if (isCharging(timing, seconds)) {
      // The shaking begins at a quarter of `amplitude` and grows to all of it by the end of the
      // charge.
      const strength = amplitude * (0.25 + 0.75 * easeOutCubic((seconds - chargeFromS) / chargeS));
      prize.rotation.z += Math.sin(61 * seconds) * strength;
      prize.position.x = 0.6 * Math.sin(47 * seconds) * strength;
    }

    if (this.dial) this.dial.rotation.z = dialTurn(clock);
    const open = lidProgress(spec.model, clock);
    for (const { node, turn, lift, restY } of this.lids) {
      // Angles are set rather than added up, so a skipped or late frame still ends with the lid in
      // the right place.
      node.rotation.set(turn[0] * open, turn[1] * open, turn[2] * open);
      node.position.y = restY + lift * open;
    }
  }

  private shine(seconds: number, clock: number, charge: number): void {
    const { spec, timing, shaft, light, stage, isVault } = this;
    const { photo, intro } = spec;
    // Outside an intro the light starts at 0.7 and is full at the reveal: a `revealS` of 1.5 gives
    // 0.8 s. The least of 0.4 keeps a short reveal from dividing by zero or less.
    const open = intro
      ? easeOutCubic((clock - 0.25) / 0.5)
      : easeOutCubic((clock - 0.7) / Math.max(0.4, timing.revealS - 0.7));
    const flicker = clock <= timing.chargeFromS ? charge * (photo ? 0.35 : 0.3 + 0.25 * Math.sin(13 * seconds)) : 0;
    const power = (photo ? 0.55 : 1) * open;
    // Starts from the stored colour each time, as multiplying the material's own would build up
    // frame by frame. It is 0.35 of the colour at rest and all of it at full power.
    this.glow.color.copy(this.colour).multiplyScalar(0.35 + 0.65 * power + flicker);

    const grown = easeOutCubic((clock - (intro ? 0.3 : 0.7)) / 0.8);
    shaft.material.opacity = (isVault ? 0.7 : 0.75) * power;
    if (isVault) {
      shaft.scale.setScalar(0.001 + 1.6 * grown);
      shaft.quaternion.copy(stage.camera.quaternion);
    } else {
      shaft.scale.y = 0.001 + 2.2 * grown;
      faceYaw(shaft, stage.camera);
    }
    if (light) light.intensity = 8 * power * (1 + (photo ? 0 : 0.06 * Math.sin(3 * seconds))) + 6 * flicker;
    // The surroundings dim to 65% during the first 0.6 s, reckoned from the stored power for the
    // same reason as the glow.
    this.hemi.intensity = lerp(this.hemiPower, 0.65 * this.hemiPower, easeOutCubic(seconds / 0.6));
  }
}
