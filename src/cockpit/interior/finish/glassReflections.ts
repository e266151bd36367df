/** What the driver sees of the light strips and screens in the windscreen at night. It is fixed when the cabin is. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  type Color,
  type Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  type PlaneGeometry,
  Vector3,
} from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import { glowTexture } from '@/render/textures/glowTextures';
import type { InteriorContext } from '../interiorContext';
import { addPiece } from '../parts/pieces';

/** Shares of the way up the glass, and metres. */
const GLASS = { from: 0.02, to: 0.96, edgeM: 0.05, liftM: 0.004 } as const;
/**
 * The floor keeps a faint line in the glass: `ledK` 0.75 gives a strength of 0.24, and 0 still
 * gives 0.064.
 */
const RIBBON = { halfWidthM: 0.0028, strength: 0.32, leastK: 0.2 } as const;
/** In widths and heights of the screen. Linear. */
const PATCHES = { cluster: [1.5, 2.2], center: [1.4, 1.8], color: [0.35, 0.45, 0.75], strength: 0.16 } as const;
/**
 * The reflections add their light to what is behind them and write no depth, so they hide nothing
 * drawn later.
 */
const ADDED: MeshBasicMaterialParameters = {
  transparent: true,
  blending: AdditiveBlending,
  depthWrite: false,
  fog: false,
};
/** After the glass. */
const RENDER_ORDER = 2;

interface Windscreen {
  /** Towards the driver. */
  normal: Vector3;
  /** Where on the glass the driver sees a point of the cabin again, or null. */
  glassReflection(point: Vector3): Vector3 | null;
}

/**
 * Takes the windscreen as a flat pane through the middle of its lower and upper edges. A point is
 * mirrored in that pane, and the reflection sits where the line from the eye to the mirrored point
 * crosses it.
 */
export function windscreenOf({ wsBase, wsTop, eye, half }: CabinFrame): Windscreen {
  const base = new Vector3(0, wsBase.y, wsBase.z);
  const up = new Vector3(0, wsTop.y - wsBase.y, wsTop.z - wsBase.z);
  // `up` turned by a quarter about the x axis, so it is square to the glass; its sign is settled
  // below by the side the eye is on.
  const normal = new Vector3(0, -up.z, up.y).normalize();
  const eyeOffset = eye.clone().sub(base).dot(normal);
  if (eyeOffset < 0) normal.negate();
  const eyeDistance = Math.abs(eyeOffset);
  return {
    normal,
    glassReflection(point) {
      const mirrored = point.clone().sub(base);
      mirrored.addScaledVector(normal, -2 * mirrored.dot(normal)).add(base);
      // Works in place: `mirrored`, `sight` and later `spot` are one vector, so `across` must be
      // read before it is scaled.
      const sight = mirrored.sub(eye);
      const across = sight.dot(normal);
      if (Math.abs(across) < 1e-6) return null;
      // With the eye 0.8 m from the glass and the point 0.4 m, `across` is -1.2 and the share
      // 0.67. A point 0.2 m beyond the glass gives 0.8 / 0.6 = 1.33 and is refused.
      const share = -eyeDistance / across;
      if (share <= 0 || share >= 1) return null;
      const spot = sight.multiplyScalar(share).add(eye);
      // 0 at the foot of the glass and 1 at its top, measured along the slope.
      const height = spot.clone().sub(base).dot(up) / up.lengthSq();
      if (height < GLASS.from || height > GLASS.to || Math.abs(spot.x) > half - GLASS.edgeM) return null;
      // Lifted 4 mm towards the driver, or it would lie in the same plane as the glass and flicker
      // against it.
      return spot.addScaledVector(normal, GLASS.liftM);
    },
  };
}

/**
 * The normals stay zero, since a basic material ignores light, but the attribute must exist
 * because merging copies it.
 */
function surfaceOf(points: readonly Vector3[], uvs: readonly number[], corners: number[]): BufferGeometry {
  const surface = new BufferGeometry().setFromPoints([...points]).setIndex(corners);
  surface.setAttribute('normal', new BufferAttribute(new Float32Array(3 * points.length), 3));
  return surface.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
}

/** A band along the line, which faces the driver. */
function ribbon(line: readonly Vector3[], normal: Vector3): BufferGeometry {
  const last = line.length - 1;
  const points = line.flatMap((point, i) => {
    // The direction runs from the previous point to the next one, which evens out bends; at either
    // end the point itself takes the missing place.
    const along = line[Math.min(i + 1, last)].clone().sub(line[Math.max(i - 1, 0)]);
    const aside = along.cross(normal).setLength(RIBBON.halfWidthM);
    return [point.clone().sub(aside), point.clone().add(aside)];
  });
  // Two triangles for each stretch: the second one uses corners 2, 3, 4 and 3, 5, 4. This winding
  // turns the front towards `normal`, and the material draws no back.
  const corners = line.slice(1).flatMap((_, i) => [0, 1, 2, 1, 3, 2].map((corner) => 2 * i + corner));
  return surfaceOf(points, new Array(2 * points.length).fill(0), corners);
}

/** Stretches of the line that show in the glass. */
function reflectedRuns(line: readonly Vector3[], { glassReflection }: Windscreen): Vector3[][] {
  // A point without a reflection starts a new run, so no ribbon bridges the gap. Two spots, two
  // misses and three spots leave runs of 2, 0 and 3, and the empty one is dropped.
  const runs: Vector3[][] = [[]];
  for (const point of line) {
    const spot = glassReflection(point);
    if (spot) runs[runs.length - 1].push(spot);
    else runs.push([]);
  }
  return runs.filter((run) => run.length >= 2);
}

function addedMaterial({ materials }: InteriorContext, name: string, color: Color): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ name, ...ADDED });
  material.color.copy(color);
  // Entered in the cabin's list, so the cabin's `dispose` frees it.
  materials.push(material);
  return material;
}

export function addReflections(cabin: InteriorContext, cluster: Mesh, center: Mesh): void {
  const { inner, layout, ledLines, ledColor, choice } = cabin;
  const windscreen = windscreenOf(layout);
  // Cloned first, because the palette and the glows were given the same `ledColor`.
  const ledShine = ledColor.clone().multiplyScalar(RIBBON.strength * Math.max(RIBBON.leastK, choice.ledK));
  const ledMaterial = addedMaterial(cabin, 'interior:reflexo', ledShine);
  for (const run of ledLines.flatMap((line) => reflectedRuns(line, windscreen))) {
    addPiece(inner, ribbon(run, windscreen.normal), ledMaterial).renderOrder = RENDER_ORDER;
  }

  const screenShine = ledColor
    .clone()
    .setRGB(...PATCHES.color)
    .multiplyScalar(PATCHES.strength);
  const screenMaterial = addedMaterial(cabin, 'interior:reflexo-telas', screenShine);
  screenMaterial.map = glowTexture();
  for (const [screen, stretch] of [
    [cluster, PATCHES.cluster],
    [center, PATCHES.center],
  ] as const) {
    const corners = patchCorners(screen, stretch).map(windscreen.glassReflection);
    // One corner off the glass drops the whole patch; it is not clipped.
    if (!corners.every((corner) => corner !== null)) continue;
    // From both sides, since the mirror turns some of them over.
    const patch = surfaceOf(corners, [0, 0, 1, 0, 1, 1, 0, 1], [0, 1, 2, 0, 2, 3, 2, 1, 0, 3, 2, 0]);
    addPiece(inner, patch, screenMaterial).renderOrder = RENDER_ORDER;
  }
}

/** From the lower left one on, counter-clockwise. */
function patchCorners(screen: Mesh, [wide, high]: readonly [number, number]): Vector3[] {
  // The size comes from the plane's parameters, so this must run while the screens still have
  // their first geometry, before thinning.
  const { width, height } = (screen.geometry as PlaneGeometry).parameters;
  // The cabin isn't frozen yet, so the matrix may lag behind the screen's position.
  screen.updateMatrix();
  // A screen 0.3 m wide with a stretch of 1.5 gets corners at x = ±0.225, in the frame of the
  // screen's parent.
  return [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
  ].map(([x, y]) => new Vector3((x * wide * width) / 2, (y * high * height) / 2, 0).applyMatrix4(screen.matrix));
}
