/** The cabin's mirrors: when their picture is drawn, what is shown and hidden for it, and which glass shows what. */
import { type Group, Mesh, type MeshBasicMaterial } from 'three';
import { once } from '@/base/loading/once';
import type { BuiltCar, MirrorGlass } from '@/cars/build/builtCar';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { bareMat } from '@/cars/paint/carMaterials';
import { drawView } from '@/render/viewTarget';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { updateWorldMatrices } from '@/render/worldMatrices';
import type { WorldStreamer } from '@/road/world/WorldStreamer';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { CabinDetail, InteriorParts } from '../interior/interiorRecords';
import { lookNow } from './carSpace';
import {
  fitMirrorUv,
  GLANCE_QUALITY,
  MIRROR_UV,
  type MirrorQuality,
  mirrorImageMaterial,
  RearMirrorView,
  rearMirrorQuality,
} from './RearMirrorView';
import { sideMirrorCovers, sideMirrorLens } from './sideMirrorGlass';

/** A chunk that begins farther ahead than this ends ahead of the car, or just under it. */
const ROAD_FROM_Z = -8;

/** Of mirrors that are not live. The glass that the car wears outside would glare at the driver of a dark cabin. */
const stillGlass = once(() => bareMat(0x3c434b, 1, 0.04, { envMapIntensity: 2 }));

export class CabinMirrors {
  /** Null where no mirror is live. */
  rear: RearMirrorView | null = null;
  /** The rear mirror is live only for as long as the player looks into it. */
  tempRear = false;
  /** Outlives every view, so that its program is never compiled in a race. */
  image: MeshBasicMaterial | null = null;
  readonly sideMirrors: Mesh[] = [];
  readonly covers: Mesh[] = [];
  /** The car that these were made for. */
  lensKey: BuiltCar | null = null;
  /** The chunks of road that this drawing has shown or hidden. */
  readonly shownChunks: Group[] = [];
  readonly hiddenChunks: Group[] = [];

  /** `draw` is what the renderer calls ahead of a frame. */
  constructor(readonly draw: () => void) {}
}

/** When a cabin is taken in. */
export function makeRear(director: CockpitDirector, parts: InteriorParts, detail: CabinDetail): void {
  const { mirrors, game } = director;
  fitMirrorUv(parts.mirrorGlass.geometry, MIRROR_UV.inner);
  const quality = rearMirrorQuality(detail);
  if (quality) {
    openView(director, parts, quality);
  } else {
    dropRear(mirrors);
    parts.mirrorGlass.material = stillGlass();
    // The first look into the mirror puts this on the glass, in the middle of a race.
    void prepareObject(game.renderer, new Mesh(parts.mirrorGlass.geometry, imageFor(director)));
  }
}

export function openTempRear(director: CockpitDirector, parts: InteriorParts): void {
  const { mirrors } = director;
  openView(director, parts, GLANCE_QUALITY);
  mirrors.tempRear = true;
  // Skips the frames until the first drawing, or the glass would be black in them.
  for (let skipped = 1; skipped < GLANCE_QUALITY.every; skipped++) mirrors.rear?.due();
  hookMirrors(director);
}

export function closeTempRear(director: CockpitDirector, parts: InteriorParts): void {
  dropRear(director.mirrors);
  parts.mirrorGlass.material = stillGlass();
  hookMirrors(director);
}

function openView(director: CockpitDirector, parts: InteriorParts, quality: MirrorQuality): void {
  const { mirrors, game } = director;
  const roof = CAR_SPECS[lookNow(director).model]?.roof;
  dropRear(mirrors);
  mirrors.rear = new RearMirrorView(game.renderer, quality, parts.layout, roof ? -roof[0] : 0);
  const image = imageFor(director);
  image.map = mirrors.rear.target.texture;
  parts.mirrorGlass.material = image;
}

/** Whether a frame is finished as it is drawn, or afterwards, depends on the graphics options. */
function imageFor({ mirrors, game }: CockpitDirector): MeshBasicMaterial {
  const finished = !game.renderer.post;
  if (mirrors.image?.toneMapped !== !finished) {
    mirrors.image?.dispose();
    mirrors.image = mirrorImageMaterial(finished);
  }
  return mirrors.image;
}

export function dropRear(mirrors: CabinMirrors): void {
  mirrors.rear?.dispose();
  mirrors.rear = null;
  mirrors.tempRear = false;
}

/** The renderer draws the mirrors ahead of the scene, as long as somebody sees them. */
export function hookMirrors({ game: { renderer }, shown, mirrors }: CockpitDirector): void {
  if (shown && mirrors.rear) renderer.beforeScene = mirrors.draw;
  else if (renderer.beforeScene === mirrors.draw) renderer.beforeScene = null;
}

export function drawMirrors(director: CockpitDirector): void {
  const { mirrors, cabin, shown } = director;
  if (shown && cabin.parts && mirrors.rear?.due()) drawRear(director, mirrors.rear, cabin.parts);
}

/** Whatever this hides or shows is as before when it is done. */
export function drawRear(director: CockpitDirector, rear: RearMirrorView, { root }: InteriorParts): void {
  const { car, game, mirrors } = director;
  const { visual } = car;
  const cabinVisible = root.visible;
  const carVisible = visual?.visible ?? false;
  rear.place(car.carM);
  try {
    showRoadBehind(mirrors, game.world, rear.q.reach);
    root.visible = false;
    if (visual && !rear.q.self) visual.visible = false;
    drawView(game.renderer, rear.camera, rear.target);
  } finally {
    root.visible = cabinVisible;
    if (visual) visual.visible = carVisible;
    showRoadAgain(mirrors);
  }
}

/** The streamer has hidden what lies behind the player. */
function showRoadBehind({ shownChunks, hiddenChunks }: CabinMirrors, { chunks }: WorldStreamer, reach: number): void {
  for (const { group } of chunks.values()) {
    const { z } = group.position;
    const wanted = z > ROAD_FROM_Z && z - CHUNK_LENGTH < reach;
    if (wanted === group.visible) continue;
    group.visible = wanted;
    if (wanted) updateWorldMatrices(group);
    (wanted ? shownChunks : hiddenChunks).push(group);
  }
}

function showRoadAgain({ shownChunks, hiddenChunks }: CabinMirrors): void {
  for (let i = 0; i < shownChunks.length; i++) shownChunks[i].visible = false;
  for (let i = 0; i < hiddenChunks.length; i++) hiddenChunks[i].visible = true;
  shownChunks.length = hiddenChunks.length = 0;
}

/** The glasses outside belong to the car's model, which may change under the cabin. */
export function ensureSideMirrors(director: CockpitDirector, parts: InteriorParts, car: BuiltCar): void {
  const { mirrors } = director;
  if (mirrors.lensKey === car) return;
  dropSideMirrors(mirrors);
  mirrors.lensKey = car;
  const glasses = car.mirrors ?? [];
  mirrors.covers.push(...sideMirrorCovers(glasses, parts.layout, parts.pillarMat, parts.grilleMat));
  mirrors.sideMirrors.push(...glasses.map((glass) => sideMirror(glass, mirrors)));
  for (const mesh of [...mirrors.covers, ...mirrors.sideMirrors]) {
    mesh.updateMatrix();
    mesh.matrixAutoUpdate = false;
    parts.root.add(mesh);
  }
}

function sideMirror(glass: MirrorGlass, { rear, image }: CabinMirrors): Mesh {
  const geometry = sideMirrorLens(glass);
  fitMirrorUv(geometry, glass.side < 0 ? MIRROR_UV.left : MIRROR_UV.right);
  const mesh = new Mesh(geometry, rear && image ? image : stillGlass());
  mesh.name = 'interior:retrovisor-lateral';
  return mesh;
}

export function dropSideMirrors(mirrors: CabinMirrors): void {
  for (const mesh of [...mirrors.sideMirrors.splice(0), ...mirrors.covers.splice(0)]) {
    mesh.removeFromParent();
    mesh.geometry.dispose();
  }
  mirrors.lensKey = null;
}
