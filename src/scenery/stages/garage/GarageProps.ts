/** What stands in the showroom's corners. Only the corner that is shown stays lit; the others fade out and are not drawn. */
import {
  type BufferGeometry,
  type Frustum,
  InstancedMesh,
  type Material,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  PlaneGeometry,
  Sphere,
  type Texture,
} from 'three';
import { approach } from '@/base/maths';
import { meshesOf } from '@/render/stage/modelFiles';
import type { Studio3D } from '@/render/stage/Studio3D';
import { stageMarks } from '@/render/stage/stageMarks';
import { addStatic, flatten, solidMaterial } from '@/render/stage/stageModels';
import type { Templates } from '../openStage';
import { ADDED_LIGHT } from '../stageKit';
import { CORNER_COLOURS, CORNER_PROPS, CORNER_SPACING, CORNERS, cornerAt } from './garageCorners';

const FADE_SECONDS = 0.32;
/**
 * A slow frame counts as no more than this, so outside calm mode one call passes at most 0.1 /
 * 0.32 = 0.3125 of a fade, and a hitch cannot swallow it whole.
 */
const LONGEST_STEP_S = 0.1;
const INVISIBLE = 0.001;
const CORNER_SPHERE = { y: 1, z: -0.2, radius: 4.4 } as const;
const POOL = { size: 6, y: 0.02, z: -0.2, opacity: 0.55 } as const;
/** In the lift's own measures: its front posts, and what lies at their feet. */
const LIFT_FRONT = { postsFromZ: 1.2, feetFromZ: 0.8, feetBelowY: 0.3 } as const;
// biome-ignore format: a table
const GEMS = { count: 12, scale: 1.4, tilt: 0.3, turn: 1.5, orbit: 0.4, radius: 1.9, radiusStep: 0.25, y: 1.4, yStep: 0.25, bob: 0.15, bobRate: 1.2, depth: 0.6 } as const;
/**
 * `depth` is a length in metres here, while in GEMS it is a share of the radius: 0.6 × 1.9 = 1.14
 * for the innermost gems.
 */
const STILL_GEMS = { radius: 2, y: 1.5, depth: 1.2 } as const;

/**
 * `full` is the opacity the material had when `keep` took it in. `setAlpha` overwrites the
 * material's own value, so the original must be held here.
 */
interface FadedMaterial {
  readonly material: Material;
  readonly full: number;
}

/** Takes the front posts away, which would stand between the player and the car. */
function openLift(lift: Object3D): void {
  for (const { geometry } of meshesOf(lift)) {
    const { position } = geometry.attributes;
    const corners = geometry.index?.array;
    if (!corners) continue;
    const kept: number[] = [];
    for (let at = 0; at < corners.length; at += 3) {
      const triangle = [corners[at], corners[at + 1], corners[at + 2]];
      const nearestZ = Math.min(...triangle.map((vertex) => position.getZ(vertex)));
      const highestY = Math.max(...triangle.map((vertex) => position.getY(vertex)));
      const isFoot = highestY < LIFT_FRONT.feetBelowY && nearestZ > LIFT_FRONT.feetFromZ;
      // A triangle goes only if all three of its vertices lie beyond the limit, so one that
      // reaches back past it stays whole. With z from 0.9 to 1.1, a triangle no higher than 0.1
      // goes as a foot, and one that reaches 0.5 stays.
      if (nearestZ <= LIFT_FRONT.postsFromZ && !isFoot) kept.push(...triangle);
    }
    // The vertices stay in their buffers; just the index gets shorter, so the other attributes
    // still match.
    geometry.setIndex(kept);
  }
}

/**
 * Meshes and their materials are filed by corner through `keep`, all during construction. After
 * that `fade` decides each corner's alpha and `setAlpha` carries it to opacity and visibility.
 * Writing to `alpha` directly would leave the materials as they were.
 */
export class GarageProps {
  /** The opacity of each corner, eased as it is applied. */
  readonly alpha: number[] = CORNER_COLOURS.map(() => 0);
  /** The gems that circle over the vault. */
  readonly gems: InstancedMesh | null = null;
  private readonly props: Mesh[][] = CORNER_COLOURS.map(() => []);
  private readonly materials: FadedMaterial[][] = CORNER_COLOURS.map(() => []);
  /**
   * One copy of the stage's base material for each corner that needs it, so that fading a corner
   * leaves the other users of the base alone.
   */
  private readonly baseCopies: Material[] = [];
  private readonly pose = new Object3D();
  private readonly sphere = new Sphere(undefined, CORNER_SPHERE.radius);

  constructor(
    private readonly stage: Studio3D,
    templates: Templates,
    glow: Texture,
  ) {
    const lift = templates.get('elevador');
    // Has to come before the loop below, which hands the props' meshes to the stage.
    if (lift) openLift(lift);
    for (const { model, at, yaw = 0, scale = 1, glow: lamps } of CORNER_PROPS) {
      const prop = templates.get(model);
      if (!prop) continue;
      prop.position.set(...at);
      prop.rotation.set(0, yaw, 0);
      prop.scale.setScalar(scale);
      // The corner follows from the prop's x alone, so moving a prop along the hall can also
      // change which corner it fades with.
      const corner = cornerAt(at[0]);
      for (const mesh of addStatic(stage, prop, lamps ?? CORNER_COLOURS[corner])) this.keep(corner, mesh);
    }
    this.addPools(glow);
    const gem = templates.get('diamante');
    // `gems` stays null when the model is missing or has no base part, and `moveGems` then does
    // nothing.
    const shape = gem && flatten(stage, gem).base;
    if (shape) this.gems = this.addGems(shape);
  }

  private addPools(map: Texture): void {
    // One square serves all the pools, turned from upright to face up. Its material cannot be
    // shared, because colour and opacity differ by corner.
    const square = this.stage.geo(new PlaneGeometry(POOL.size, POOL.size).rotateX(-Math.PI / 2));
    for (const [corner, color] of CORNER_COLOURS.entries()) {
      const light = new MeshBasicMaterial({
        ...ADDED_LIGHT,
        map,
        color,
        opacity: POOL.opacity,
      });
      const pool = new Mesh(square, this.stage.mat(light));
      pool.position.set(corner * CORNER_SPACING, POOL.y, POOL.z);
      this.stage.scene.add(pool);
      this.keep(corner, pool);
    }
  }

  private addGems(shape: BufferGeometry): InstancedMesh {
    const gems = new InstancedMesh(shape, this.stage.base, GEMS.count);
    // The mesh itself stays at the origin and the places are in the instance matrices, which
    // `moveGems` rewrites. Culling would go by bounds that do not follow them. `setAlpha` still
    // hides the gems with their corner.
    gems.frustumCulled = false;
    this.stage.scene.add(gems);
    this.keep(CORNERS.diamantes.index, gems);
    return gems;
  }

  /** The corner answers for the mesh from now on. While it fades, the stage's bloom must treat it as before. */
  private keep(corner: number, mesh: Mesh): void {
    this.props[corner].push(mesh);
    if (mesh.material === this.stage.base) {
      this.baseCopies[corner] ??= solidMaterial(this.stage);
      mesh.material = this.baseCopies[corner];
      stageMarks(mesh).fade = true;
    }
    for (const material of [mesh.material].flat()) {
      // Must be asked before the next line, which makes the material transparent and would turn
      // the answer into no.
      if (!material.transparent && !stageMarks(mesh).fade) stageMarks(mesh).bloom = true;
      material.transparent = true;
      const faded = this.materials[corner];
      // Meshes of a corner may share a material, which is listed once. `full` is right only while
      // no `setAlpha` has dimmed the material yet.
      if (!faded.some((known) => known.material === material)) faded.push({ material, full: material.opacity });
    }
  }

  setAlpha(corner: number, alpha: number): void {
    this.alpha[corner] = alpha;
    // Smoothstep over the linear alpha: at 0.25 it gives 0.0625 × 2.5 = 0.156, so a pool of light
    // with a full opacity of 0.55 stands at 0.086.
    for (const { material, full } of this.materials[corner]) material.opacity = full * alpha * alpha * (3 - 2 * alpha);
    for (const prop of this.props[corner]) prop.visible = alpha > INVISIBLE;
  }

  /**
   * The corner in `target`, or with `all` every corner, fades in. The one being left goes only when the camera stands,
   * or when it is out of sight.
   */
  fade(dt: number, target: number, view: Frustum, moving: boolean, all: boolean): boolean {
    // In calm mode the step spans the whole range, so a corner changes in one go.
    const step = this.stage.opts.calm ? 1 : Math.min(dt, LONGEST_STEP_S) / FADE_SECONDS;
    let changed = false;
    for (let corner = 0; corner < this.alpha.length; corner++) {
      const before = this.alpha[corner];
      let after = before;
      if (all || corner === target) after = approach(before, 1, step);
      else if (before > 0 && !this.isSeen(corner, view)) after = 0;
      else if (before > 0 && !moving) after = approach(before, 0, step);
      // A corner left behind but still in sight of a moving camera matches no branch above and
      // keeps its alpha. The result of `fade` tells the caller whether any corner changed.
      if (after === before) continue;
      this.setAlpha(corner, after);
      changed = true;
    }
    return changed;
  }

  private isSeen(corner: number, view: Frustum): boolean {
    // The one sphere is moved from corner to corner, which saves an allocation per test. A corner
    // counts as seen as soon as its sphere touches the view.
    this.sphere.center.set(corner * CORNER_SPACING, CORNER_SPHERE.y, CORNER_SPHERE.z);
    return view.intersectsSphere(this.sphere);
  }

  /** Where the gems are after so many seconds; null for where they rest. */
  moveGems(phase: number | null): void {
    const { gems, pose } = this;
    if (!gems) return;
    const x = CORNERS.diamantes.index * CORNER_SPACING;
    pose.scale.setScalar(GEMS.scale);
    for (let n = 0; n < GEMS.count; n++) {
      // Twelve gems stand 30 degrees apart, and at 0.4 rad/s a round takes about 15.7 seconds.
      const angle = (2 * Math.PI * n) / GEMS.count + GEMS.orbit * (phase ?? 0);
      const step = GEMS.yStep * (n % 4);
      if (phase === null) {
        const { radius, y, depth } = STILL_GEMS;
        pose.position.set(x + radius * Math.cos(angle), y + step, depth * Math.sin(angle));
      } else {
        // Radius repeats every three gems and height every four, so the pairing differs for all
        // twelve. Gem 5 circles at 1.9 + 2 × 0.25 = 2.4, one height step of 0.25 up.
        const radius = GEMS.radius + GEMS.radiusStep * (n % 3);
        const bob = GEMS.bob * Math.sin(GEMS.bobRate * phase + n);
        pose.position.set(x + radius * Math.cos(angle), GEMS.y + bob + step, GEMS.depth * radius * Math.sin(angle));
      }
      pose.rotation.set(GEMS.tilt, GEMS.turn * (phase ?? 0) + n, 0);
      pose.updateMatrix();
      gems.setMatrixAt(n, pose.matrix);
    }
    // three uploads the matrices again only when this is set.
    gems.instanceMatrix.needsUpdate = true;
  }
}
