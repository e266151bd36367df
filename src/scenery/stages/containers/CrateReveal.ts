/**
 * One container being opened in the hall: the camera comes up to it, it shakes, its latches spring, and out of the
 * light comes what was won. It ends by going back to where the camera was.
 */
import {
  Box3,
  Color,
  type DirectionalLight,
  type HemisphereLight,
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
  type PlaneGeometry,
  type PointLight,
  type Texture,
  Vector2,
  Vector3,
} from 'three';
import { easeInOutCubic, easeOutCubic } from '@/base/easing';
import { lerp } from '@/base/maths';
import type { PrizeSide, RoomPrize } from '@/economy/containers/ContainersPanel';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import type { Studio3D } from '@/render/stage/Studio3D';
import { CX_TIER_COLORS } from '../containerColours';
import { aimCamera, faceYaw, type StageView } from '../stageKit';
import { CRATE_Y, CRATES, type Crate, type CrateMaker, type MovingPart, movingParts, restGlow } from './crates';
import { doorShare, latchShare, lightShare, rocking, SETTLED_AFTER_S, shakeSeconds } from './crateTimeline';
import { RoomPrizes } from './RoomPrizes';

const PRIZE_SCALE = 1.25;
const CLOSING_MS = 450;
/** With reduced motion the reveal starts this long after its end. */
const CALM_LEAD_S = 2;
const CALM_DRAWS_S = 1.3;

export interface HallView {
  at: Vector3;
  look: Vector3;
}

/** What the hall lends to a reveal. */
export interface HallSet {
  stage: Studio3D;
  crates: CrateMaker;
  hemi: HemisphereLight;
  /**
   * The resting strength. Dimming is worked out from this and not from the light's current value,
   * so it does not add up from step to step.
   */
  hemiPower: number;
  key: DirectionalLight;
  keyPower: number;
  /** A flat shaft of light whose foot is its origin. */
  shaft: Mesh<PlaneGeometry, MeshBasicMaterial>;
  /**
   * The shaft wears the beam over a container that opens upwards, and the halo round one with a
   * door.
   */
  beam: Texture;
  halo: Texture;
  light: PointLight | null;
  view: StageView;
  /** Where the camera stands while nothing is opened. */
  home: HallView;
}

export interface RevealedBay {
  group: Object3D;
  crate: Crate;
  r: ContainerTier;
  scale: number;
}

/**
 * `lengthS` runs from the start of the reveal until the prizes come out. `side` is a function
 * because the answer is asked for anew at each `aim`.
 */
export interface OpeningOrder {
  prize: RoomPrize;
  lengthS: number;
  side: () => PrizeSide;
}

/**
 * The constructor swaps the closed container for a movable rig and starts the clock. The owner
 * then calls `step` for each frame; poses follow from the time elapsed, so a late frame does no
 * harm. After `close`, `step` returns null once the camera is back, and it is left to the owner to
 * call `clear`, which restores the hall.
 */
export class CrateReveal {
  private readonly rig: Object3D;
  private readonly latches: readonly MovingPart[];
  private readonly lids: readonly MovingPart[];
  private readonly prizes: RoomPrizes;
  private readonly colour: Color;
  private readonly shakeS: number;

  /**
   * Box of the closed rig in world space, measured once, so that the shaking does not disturb the
   * framing.
   */
  private readonly centre = new Vector3();
  private readonly size = new Vector3();
  /** Where the prize comes out, and where it ends. */
  private readonly mouth = new Vector3();
  private readonly hoverAt = new Vector3();

  private readonly from: HallView;
  private readonly goal = { at: new Vector3(), look: new Vector3(), offset: new Vector2() };
  private readonly look = new Vector3();
  private readonly offset = new Vector2();

  /**
   * On the clock of performance.now(), which the `now` given to `step` must share.
   */
  private startedAt = performance.now();
  /**
   * Negative until closing begins.
   */
  private closingAt = -1;

  constructor(
    private readonly set: HallSet,
    readonly bay: RevealedBay,
    private readonly order: OpeningOrder,
  ) {
    const { stage, crates, home, beam } = set;
    const { r, crate } = bay;
    const { calm = false } = stage.opts;
    const colour = CX_TIER_COLORS[r];
    this.colour = new Color(colour);
    this.shakeS = shakeSeconds(CRATES[r].shakeS, order.lengthS, calm);
    this.rig = crates.rig(r, crate);
    for (const mesh of crate.closed) mesh.visible = false;
    // The rig has to hang in the container before it is measured, since the box is taken in world
    // space.
    crate.root.add(this.rig);
    ({ latches: this.latches, lids: this.lids } = movingParts(this.rig, r));
    this.prizes = new RoomPrizes(stage, crates.templates, order.prize, colour, beam);
    // `lightUp` needs the mouth and the size from here, and `aim` the centre and the hovering
    // point.
    this.measure();
    this.lightUp();
    stage.scene.add(this.prizes.root);
    this.from = { at: stage.camera.position.clone(), look: home.look.clone() };
    this.aim();
    // With a length of 3 s the clock starts at 5 s, so the very first step already shows the open
    // container and the prize.
    if (calm) this.startedAt -= 1000 * (order.lengthS + CALM_LEAD_S);
    stage.busy = true;
    stage.markDirty();
  }

  get closing(): boolean {
    return this.closingAt >= 0;
  }

  /** How far the other bays have sunk away. */
  othersGone(now: number): number {
    return this.set.stage.opts.calm ? 1 : easeOutCubic(this.secondsAt(now) / 0.18);
  }

  /** Everything jumps to its end. */
  skip(): void {
    const end = this.order.lengthS + SETTLED_AFTER_S;
    // The start is only ever moved back, so skipping a reveal that is past its end does not rewind
    // it.
    if (!this.closing) this.startedAt = Math.min(this.startedAt, performance.now() - 1000 * end);
    this.set.stage.markDirty();
  }

  close(): void {
    // A second call must not start the way back again.
    if (!this.closing) this.closingAt = performance.now();
  }

  /** The window has a new size, or the reveal begins. */
  aim(): void {
    const { set, bay, order, centre, size, hoverAt, goal } = this;
    const { camera, W, H } = set.view;
    const below = order.side() === 'bottom';
    // The height gets extra room for the prize above the container, and the whole a margin of 15
    // percent.
    const framedM = Math.max(size.x, size.y + 0.7 * bay.scale, size.z) * 1.15;
    // Half the vertical field of view, in radians: 60 degrees give the tangent of 30, about 0.58.
    const tangent = Math.tan((camera.fov * Math.PI) / 360);
    // Moves the camera back in a narrow window. With W/H at 0.5 and the prize panel at the side
    // this is 0.45, so the distance grows about 2.2 times.
    const fits = Math.min(1, (W / H) * (below ? 1.2 : 0.9));
    // The framed size fills about half the height of the picture. For 2 m, a tangent of 0.58 and
    // the panel below, that is 2 / (2 × 0.58 × 0.5), or some 3.4 m.
    const distance = framedM / (2 * tangent * (below ? 0.5 : 0.48)) / fits;
    goal.look.lerpVectors(centre, hoverAt, 0.42);
    // The length is set while this is still a direction; only then is the point looked at added.
    goal.at
      .set(0.08, 0.38, 1)
      .setLength(Math.max(2.2 * bay.scale, distance))
      .add(goal.look);
    // Shifts the picture by a fifth of the window, away from the middle that the panel would
    // crowd: 200 for a width of 1000.
    goal.offset.set(below ? 0 : 0.2 * W, below ? 0.2 * H : 0);
  }

  /** Answers whether to draw; null when it has closed. */
  step(now: number): boolean | null {
    if (this.closing) return this.stepClosing(now);
    const { set, order } = this;
    const seconds = this.secondsAt(now);
    this.moveCamera(easeInOutCubic(seconds / 0.55));
    // Ends at 0.55 of the sky light, while the key light keeps 0.6 + 0.4 × 0.55, or 0.82.
    const dimmed = 1 - 0.45 * easeOutCubic(seconds / 0.5);
    set.hemi.intensity = set.hemiPower * dimmed;
    set.key.intensity = set.keyPower * (0.6 + 0.4 * dimmed);
    this.moveCrate(seconds);
    this.shine(seconds);
    this.movePrizes(seconds - order.lengthS);
    return !set.stage.opts.calm || seconds < order.lengthS + CALM_DRAWS_S;
  }

  /** Puts the closed container back, and gives the light back. */
  clear(): void {
    const { set, bay, rig, prizes } = this;
    const { stage, shaft, light, hemi, key } = set;
    stage.busy = false;
    prizes.remove(set.beam);
    rig.removeFromParent();
    const { root, closed } = bay.crate;
    for (const mesh of closed) mesh.visible = true;
    root.position.y = CRATE_Y;
    root.rotation.z = 0;
    restGlow(bay.crate, bay.r);
    shaft.visible = false;
    shaft.material.opacity = 0;
    if (light) light.intensity = 0;
    hemi.intensity = set.hemiPower;
    key.intensity = set.keyPower;
  }

  private secondsAt(now: number): number {
    // A frame's time stamp can lie slightly before the start, hence the floor at zero.
    return Math.max(0, (now - this.startedAt) / 1000);
  }

  private measure(): void {
    const { bay, rig, centre, size, mouth, hoverAt } = this;
    const { doorX } = CRATES[bay.r];
    // Parents as well as children: both the box and the door's position depend on where the bay
    // stands.
    bay.group.updateWorldMatrix(true, true);
    const box = new Box3().setFromObject(rig);
    box.getCenter(centre);
    box.getSize(size);
    // Without a door the light and the prize come out of the top; otherwise from a point at the
    // door, given in the container's own coordinates.
    if (doorX === null) mouth.set(centre.x, box.max.y, centre.z);
    else bay.crate.root.localToWorld(mouth.set(doorX, 0.42, 0));
    hoverAt.set(centre.x, box.max.y + 0.62 * bay.scale, centre.z + 0.15 * bay.scale);
  }

  private get opensUp(): boolean {
    return CRATES[this.bay.r].doorX === null;
  }

  private lightUp(): void {
    const { set, bay, size, mouth, colour, opensUp } = this;
    const { shaft, light, beam, halo } = set;
    shaft.material.map = opensUp ? beam : halo;
    shaft.material.color.copy(colour);
    shaft.material.opacity = 0;
    shaft.visible = true;
    shaft.position.copy(mouth);
    // Sinks the foot of the beam into the container, so that it seems to rise from inside.
    if (opensUp) shaft.position.y -= 0.3 * size.y;
    shaft.scale.set(opensUp ? 1.1 * size.x : 0.001, 0.001, 1);
    if (!light) return;
    light.color.copy(colour);
    light.distance = 3.2 * bay.scale;
    light.position.copy(mouth).add({ x: 0, y: 0.25 * bay.scale, z: 0.25 * bay.scale });
  }

  private moveCamera(progress: number): void {
    const { set, from, goal, look, offset } = this;
    set.view.camera.position.lerpVectors(from.at, goal.at, progress);
    look.lerpVectors(from.look, goal.look, progress);
    offset.copy(goal.offset).multiplyScalar(progress);
    aimCamera(set.view, look, offset);
  }

  private moveCrate(seconds: number): void {
    const { bay, shakeS, latches, lids } = this;
    const rock = rocking(seconds, shakeS, CRATES[bay.r].shake);
    const { root } = bay.crate;
    root.rotation.z = Math.sin(46 * seconds) * rock;
    // Folding the slower sine gives one hop for each full sway, about seven a second.
    root.position.y = CRATE_Y + Math.abs(Math.sin(23 * seconds)) * rock * 0.5;
    // Stays zero during the shaking, which keeps latches and lids shut until it is over.
    const since = Math.max(0, seconds - shakeS);
    const [sprung, swung] = [latchShare(since), doorShare(since)];
    for (const { node, axis, turn } of latches) node.rotation[axis] = turn * sprung;
    for (const { node, axis, turn } of lids) node.rotation[axis] = turn * swung;
  }

  private shine(seconds: number): void {
    const { set, order, bay, colour, size, mouth, opensUp } = this;
    const { shaft, light, stage } = set;
    const photo = stage.opts.photo === true;
    const power = lightShare(seconds, order.lengthS) * (photo ? 0.55 : 1);
    bay.crate.glow.color.copy(colour).multiplyScalar(0.45 + 0.55 * power);
    // The shaft grows from 0.45 s to 1.35 s, whatever the length of the shaking.
    const grown = easeOutCubic((seconds - 0.45) / 0.9);
    shaft.material.opacity = (opensUp ? 0.8 : 0.7) * power;
    if (opensUp) {
      shaft.scale.y = 0.001 + 2.3 * grown * bay.scale;
      faceYaw(shaft, stage.camera);
    } else {
      // Its origin is its foot, so it is lowered to stay round the door.
      const side = 0.001 + 1.3 * size.y * grown;
      shaft.scale.set(side, side, 1);
      // Half the side below the mouth puts the middle of the square on it: a side of 1.3 lowers
      // the foot by 0.65.
      shaft.position.y = mouth.y - side / 2;
      shaft.quaternion.copy(stage.camera.quaternion);
    }
    // A slow flicker of 8 percent either way, left out for photos.
    if (light) light.intensity = 9 * power * (1 + (photo ? 0 : 0.08 * Math.sin(3 * seconds)));
  }

  private movePrizes(since: number): void {
    const { prizes, bay, mouth, hoverAt } = this;
    prizes.root.visible = since >= -0.02;
    if (!prizes.root.visible) return;
    const out = easeOutCubic(since / 0.75);
    prizes.root.position.lerpVectors(mouth, hoverAt, out);
    // In a bay of scale 1 the prize grows from about 0.44 to 1.25 on its way out.
    prizes.root.scale.setScalar(PRIZE_SCALE * bay.scale * (0.35 + 0.65 * out));
    prizes.pose(since, out);
  }

  private stepClosing(now: number): true | null {
    const { set, bay, prizes, goal, look, offset } = this;
    const { shaft, light, home, view } = set;
    const back = easeOutCubic((now - this.closingAt) / CLOSING_MS);
    // Returns before touching anything; the last remains of the light are removed by `clear`.
    if (back >= 1) return null;
    prizes.root.scale.setScalar(Math.max(0.001, PRIZE_SCALE * bay.scale * (1 - back)));
    // Fades by a share per step: after ten steps about a fifth is left.
    shaft.material.opacity *= 0.85;
    if (light) light.intensity *= 0.85;
    // The way back leads to the hall's home view, not to `from`, where the opening happened to
    // find the camera.
    view.camera.position.lerpVectors(goal.at, home.at, back);
    look.lerpVectors(goal.look, home.look, back);
    offset.copy(goal.offset).multiplyScalar(1 - back);
    aimCamera(view, look, offset);
    set.hemi.intensity = lerp(set.hemi.intensity, set.hemiPower, back);
    set.key.intensity = lerp(set.key.intensity, set.keyPower, back);
    return true;
  }
}
