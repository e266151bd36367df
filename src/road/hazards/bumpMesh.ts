/** The speed bump as it is drawn: a hump from shoulder to shoulder, in worn yellow paint with or without stripes. */
import { type BufferGeometry, Color, Mesh, MeshStandardMaterial, type Object3D, RepeatWrapping } from 'three';
import { speckle } from '@/base/hashes';
import { once } from '@/base/loading/once';
import { lerp, smoothstep } from '@/base/maths';
import { byteImage, flippedBytes } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry } from '@/scenery/kit/kitGeometry';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import type { BumpPlanner } from './BumpPlanner';
import { BUMP_SETTINGS, bumpStriped, lastAtOrBefore } from './bumpRide';

const BUMP_Y = 0.004;
/** Each ramp's share of the length. */
const RAMP = BUMP_SETTINGS.ramp / BUMP_SETTINGS.len;
const RAMP_ROWS = 8;
/** In metres. It stops short of the shoulder's edge and tapers to nothing there. */
const ACROSS = { shortOfEdge: 0.15, leastShoulder: 0.3, bevel: 0.45, step: 1.8, shoulderStep: 0.2 } as const;

const PAINT = {
  sizePx: 256,
  anisotropy: 8,
  asphalt: [50, 50, 54],
  yellow: [238, 186, 36],
  white: [214, 214, 206],
} as const;
/** In metres across a lane, and along the bump. */
const TYRE_TRACKS = { at: [0.95, 2.65], width: 0.32 } as const;
const STRIPES = { from: 1.45, to: 3.35, every: 0.9, width: 0.45, offset: 0.2 } as const;

const rampRows = Array.from({ length: RAMP_ROWS }, (_, row) => (RAMP * row) / (RAMP_ROWS - 1));
/** The fractions of the length at which the mesh has a row, from the edge that a car meets first. */
const BUMP_SAMPLES = [
  ...rampRows,
  lerp(RAMP, 1 - RAMP, 1 / 3),
  lerp(RAMP, 1 - RAMP, 2 / 3),
  ...rampRows.map((along) => 1 - RAMP + along),
];

/** Adds the bumps of one chunk. Their geometry is shared, so the chunk has nothing to free. */
export function placeBumps(plan: BumpPlanner, chunk: Object3D, index: number): void {
  plan.update();
  const { list, route } = plan;
  const start = index * CHUNK_LENGTH;
  for (let i = lastAtOrBefore(list, start + CHUNK_LENGTH); i >= 0 && list[i] >= start; i--) {
    const d = list[i];
    const bump = new Mesh(bumpGeometry(route.shoulderAt(d, -1), route.shoulderAt(d, 1)), bumpMaterial(bumpStriped(d)));
    bump.position.set(0, BUMP_Y, start - d);
    bump.frustumCulled = false;
    chunk.add(bump);
  }
}

function bumpProfile(along: number): number {
  return BUMP_SETTINGS.height * smoothstep(0, RAMP, Math.min(along, 1 - along));
}

/** Centred on its origin, and shared by all bumps between about these shoulders. */
function bumpGeometry(leftShoulder: number, rightShoulder: number): BufferGeometry {
  const [left, right] = [leftShoulder, rightShoulder].map((shoulder) => {
    const rounded = Math.round(shoulder / ACROSS.shoulderStep) * ACROSS.shoulderStep;
    return ROAD_HALF_WIDTH + Math.max(ACROSS.leastShoulder, rounded - ACROSS.shortOfEdge);
  });
  return kitGeometry(`bump|${left}|${right}`, () => buildHump(-left, right));
}

function buildHump(fromX: number, toX: number): BufferGeometry {
  const { bevel, step } = ACROSS;
  const columns = [fromX, fromX + bevel];
  for (let n = Math.ceil((fromX + bevel) / step); n * step < toX - bevel; n++) columns.push(n * step);
  columns.push(toX - bevel, toX);

  const positions: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  BUMP_SAMPLES.forEach((along, row) => {
    columns.forEach((x, column) => {
      positions.push(x, x === fromX || x === toX ? 0 : bumpProfile(along), (0.5 - along) * BUMP_SETTINGS.len);
      uvs.push((x + ROAD_HALF_WIDTH) / LANE_WIDTH, along);
      if (row === BUMP_SAMPLES.length - 1 || x === toX) return;
      const near = row * columns.length + column;
      const far = near + columns.length;
      index.push(near, near + 1, far, near + 1, far + 1, far);
    });
  });
  return indexedGeometry(positions, uvs, index);
}

const plainMaterial = once(() => paintedMaterial(false));
const stripedMaterial = once(() => paintedMaterial(true));

function bumpMaterial(striped: boolean): MeshStandardMaterial {
  return striped ? stripedMaterial() : plainMaterial();
}

export function bumpMaterials(): MeshStandardMaterial[] {
  return [plainMaterial(), stripedMaterial()];
}

function paintedMaterial(striped: boolean): MeshStandardMaterial {
  const { sizePx, asphalt, yellow, white } = PAINT;
  const image = byteImage(sizePx, sizePx);
  for (let row = 0; row < sizePx; row++) {
    for (let column = 0; column < sizePx; column++) {
      const at = 4 * (row * sizePx + column);
      const cover = paintCover(column, row, striped);
      const grain = 0.82 + 0.3 * speckle(column, row) + 0.12 * noise(column / 9, row / 9, 29);
      for (let channel = 0; channel < 3; channel++) {
        const ramp = lerp(asphalt[channel], 0.92 * yellow[channel], cover.yellow);
        image.data[at + channel] = lerp(ramp, 0.9 * white[channel], cover.white) * grain;
      }
      image.data[at + 3] = 255;
    }
  }
  const map = dataTexture(flippedBytes(image), sizePx, sizePx, { srgb: true });
  map.wrapS = RepeatWrapping;
  map.anisotropy = PAINT.anisotropy;
  return new MeshStandardMaterial({
    map,
    roughness: 0.82,
    metalness: 0,
    emissive: new Color(0.1, 0.085, 0.05),
    emissiveMap: map,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
}

/** How much paint is left on a pixel: tyres wear two tracks a lane, and it flakes off in patches and specks. */
function paintCover(column: number, row: number, striped: boolean): { yellow: number; white: number } {
  const along = 1 - row / (PAINT.sizePx - 1);
  const alongM = along * BUMP_SETTINGS.len;
  const acrossM = (LANE_WIDTH * column) / PAINT.sizePx;
  const onRamp = along < RAMP + 0.012 * (noise(column / 6, 3, 43) - 0.5);
  const onStripe =
    striped &&
    alongM > STRIPES.from &&
    alongM < STRIPES.to &&
    (acrossM + STRIPES.offset) % STRIPES.every < STRIPES.width;
  if (!onRamp && !onStripe) return { yellow: 0, white: 0 };

  const offTrackM = Math.min(Math.abs(acrossM - TYRE_TRACKS.at[0]), Math.abs(acrossM - TYRE_TRACKS.at[1]));
  const wear = Math.exp(-((offTrackM / TYRE_TRACKS.width) ** 2));
  const patch = noise(column / 14, row / 10, 19);
  const speck = speckle(7 * column, 13 * row);
  if (onRamp) return { yellow: (1 - 0.4 * wear) * (patch > 0.76 ? 0.55 : 1) * (speck > 0.96 ? 0.35 : 1), white: 0 };
  return { yellow: 0, white: (1 - 0.5 * wear) * (speck > 0.95 || patch > 0.72 ? 0.4 : 1) };
}

/** Smooth value noise that repeats across, so that the paint tiles from lane to lane. */
function noise(x: number, y: number, period: number): number {
  const i = Math.floor(x);
  const j = Math.floor(y);
  const across = smoothstep(0, 1, x - i);
  const near = lerp(speckle(i % period, j), speckle((i + 1) % period, j), across);
  const far = lerp(speckle(i % period, j + 1), speckle((i + 1) % period, j + 1), across);
  return lerp(near, far, smoothstep(0, 1, y - j));
}
