/** Balloons that drift up through the night, all drawn by one mesh of camera-facing quads. */
import {
  BufferGeometry,
  type Camera,
  Color,
  DynamicDrawUsage,
  Float32BufferAttribute,
  Material,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  Uint16BufferAttribute,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import { afterChunk } from '@/scenery/materials/shaderEdits';
import { balloonTexture } from '@/scenery/sky/objects/skyTextures';
import type { NightSky } from '@/scenery/sky/skyThemes';
import { IN_THE_SKY } from '@/scenery/sky/skyTuning';
import { SKY_ORDER, type SkyConditions, type SkyLayer } from './skyLayers';

/**
 * The width grows with distance, so near and far balloons look equally large: at 520 m one is 15 m
 * wide.
 */
const BALLOONS = { full: 9, low: 5, spreadDeg: 124, opacity: 0.92, widthPerMetre: 15 / 520 } as const;
/** Each rises from `fromM` to `toM`, fading in and out on the way, and starts again. */
const FLIGHT = { fromM: 20, toM: 280, fadeInM: 30, fadeOutM: 40, swayDeg: 1.5, swayRate: 0.4 } as const;
const QUAD = { uv: [0, 0, 1, 0, 1, 1, 0, 1], triangles: [0, 1, 2, 0, 2, 3] } as const;

// All four vertices of a quad lie at its centre, so the world bend moves it as a whole; the corners are added after.
const SPREAD_CORNERS = /* glsl */ `
mvPosition.xy += bbCorner * bbSize * vec2(length(modelMatrix[0].xyz), length(modelMatrix[1].xyz));
gl_Position = projectionMatrix * mvPosition;`;

interface Balloon {
  /**
   * The balloon's fixed place in the vertex buffers, four vertices from `4 * slot`. Its place in
   * the `balloons` array changes with sorting, so the two must not be mixed up.
   */
  slot: number;
  distanceM: number;
  azimuthDeg: number;
  startM: number;
  riseSpeed: number;
  swayPhase: number;
  /**
   * In the mesh's own space; `sortFor` takes it through the world and view matrices.
   */
  centre: Vector3;
  /** Its z in the camera's view: more negative is further away. */
  depth: number;
}

function balloonMaterial(): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ ...IN_THE_SKY, map: balloonTexture(), vertexColors: true });
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    // Setting the hook on the instance hides the one on the prototype, so that one is called first
    // to keep any shader edits it makes.
    Material.prototype.onBeforeCompile.call(this, shader, renderer);
    const declared = afterChunk(shader.vertexShader, 'common', 'attribute vec2 bbCorner;\nattribute vec2 bbSize;');
    shader.vertexShader = afterChunk(declared, 'project_vertex', SPREAD_CORNERS);
  };
  // three.js shares compiled programs by this key, so it has to differ from that of a basic
  // material without the corner code.
  material.customProgramCacheKey = () => 'baloes-sprite';
  return material;
}

class BalloonFlight implements SkyLayer {
  readonly object: Mesh<BufferGeometry, Material>;
  readonly order = SKY_ORDER.airborne;
  readonly strength = 1;
  /** Kept in drawing order, the furthest first. */
  private readonly balloons: Balloon[];
  private readonly centres: Float32BufferAttribute;
  private readonly colors: Float32BufferAttribute;
  private readonly index: Uint16BufferAttribute;
  private readonly inView = new Vector3();
  private readonly still: boolean;

  constructor(colors: readonly number[], { low, calm, random }: SkyConditions) {
    const count = low ? BALLOONS.low : BALLOONS.full;
    this.still = calm;
    // Each balloon has its own share of the 124 degrees and uses at most 60% of it, so neighbours
    // don't start in line. With nine, slot 0 lies between -62 and about -53.7 degrees.
    this.balloons = Array.from({ length: count }, (_, slot) => ({
      slot,
      distanceM: 470 + 160 * random(),
      azimuthDeg: BALLOONS.spreadDeg * ((slot + 0.6 * random()) / count - 0.5),
      startM: 30 + 200 * random(),
      riseSpeed: 3 + 3 * random(),
      swayPhase: 6 * random(),
      centre: new Vector3(),
      depth: 0,
    }));
    // Repeats a balloon's values for its four vertices, in slot order. It must run while the array
    // is still unsorted.
    const perCorner = (values: (balloon: Balloon) => number[]) =>
      this.balloons.flatMap((balloon) => Array<number[]>(4).fill(values(balloon)).flat());
    const uvs = this.balloons.flatMap(() => QUAD.uv);
    const corners = uvs.map((share) => share - 0.5);
    const sizes = perCorner(({ distanceM }) => [1, 2].map((widths) => widths * distanceM * BALLOONS.widthPerMetre));
    // The fourth component is the alpha that `placeBalloon` rewrites. Having four makes three.js
    // read transparency from the vertex colours.
    const tints = perCorner(({ slot }) => [...new Color(colors[slot % colors.length]).toArray(), 0]);
    this.centres = new Float32BufferAttribute(12 * count, 3).setUsage(DynamicDrawUsage);
    this.colors = new Float32BufferAttribute(tints, 4).setUsage(DynamicDrawUsage);
    this.index = new Uint16BufferAttribute(QUAD.triangles.length * count, 1).setUsage(DynamicDrawUsage);
    const geometry = new BufferGeometry()
      .setAttribute('position', this.centres)
      .setAttribute('color', this.colors)
      .setAttribute('uv', new Float32BufferAttribute(uvs, 2))
      .setAttribute('bbCorner', new Float32BufferAttribute(corners, 2))
      .setAttribute('bbSize', new Float32BufferAttribute(sizes, 2))
      .setIndex(this.index);
    this.object = new Mesh(geometry, balloonMaterial());
    this.object.onBeforeRender = (_renderer, _scene, camera) => this.sortFor(camera);
    // `sortFor` rewrites the index only when something moved. Without this first write, balloons
    // that happen to start in the right order would keep an index of zeros and draw nothing.
    this.writeOrder();
    this.animate(0);
  }

  animate(seconds: number): void {
    for (let i = 0; i < this.balloons.length; i++) this.placeBalloon(this.balloons[i], seconds);
    this.centres.needsUpdate = true;
    this.colors.needsUpdate = true;
  }

  private placeBalloon(balloon: Balloon, seconds: number): void {
    const { fromM, toM } = FLIGHT;
    const risen = this.still ? 0 : seconds * balloon.riseSpeed;
    const sway = this.still ? 0 : FLIGHT.swayDeg * Math.sin(FLIGHT.swayRate * seconds + balloon.swayPhase);
    const bearing = MathUtils.degToRad(balloon.azimuthDeg + sway);
    const x = Math.sin(bearing) * balloon.distanceM;
    // The climb wraps after 260 m. With a start of 200 and 80 m risen, 280 wraps to 20, so y is 40
    // and alpha is 0.92 * 20 / 30, about 0.61. Alpha is 0 at both ends, which hides the jump back
    // down.
    const y = fromM + ((balloon.startM + risen) % (toM - fromM));
    const z = -Math.cos(bearing) * balloon.distanceM;
    const alpha = BALLOONS.opacity * clamp(Math.min((y - fromM) / FLIGHT.fadeInM, (toM - y) / FLIGHT.fadeOutM), 0, 1);
    balloon.centre.set(x, y, z);
    for (let vertex = 4 * balloon.slot; vertex < 4 * balloon.slot + 4; vertex++) {
      this.centres.setXYZ(vertex, x, y, z);
      this.colors.setW(vertex, alpha);
    }
  }

  /** An insertion sort: the order hardly changes from one frame to the next, and it allocates nothing. */
  private sortFor(camera: Camera): void {
    const { balloons } = this;
    let moved = false;
    for (let i = 0; i < balloons.length; i++) {
      const balloon = balloons[i];
      this.inView.copy(balloon.centre).applyMatrix4(this.object.matrixWorld).applyMatrix4(camera.matrixWorldInverse);
      balloon.depth = this.inView.z;
      let place = i;
      // Places before `i` already have this frame's depth and are sorted. Nearer balloons move one
      // place back until the new one fits; equal depths stay put, so ties cause no rewriting.
      for (; place > 0 && balloons[place - 1].depth > balloon.depth; place--) balloons[place] = balloons[place - 1];
      balloons[place] = balloon;
      moved ||= place !== i;
    }
    if (moved) this.writeOrder();
  }

  private writeOrder(): void {
    const { triangles } = QUAD;
    for (let i = 0; i < this.index.count; i++) {
      // Blended quads in one mesh are drawn in index order, so the furthest must come first. If
      // slot 3 is furthest, the index begins 12, 13, 14, 12, 14, 15.
      this.index.setX(i, 4 * this.balloons[Math.floor(i / triangles.length)].slot + triangles[i % triangles.length]);
    }
    this.index.needsUpdate = true;
  }
}

export function balloonLayers({ balloons }: NightSky, conditions: SkyConditions): SkyLayer[] {
  return balloons?.length ? [new BalloonFlight(balloons, conditions)] : [];
}
