// Draws a changing world twice in every frame, batched and plain, and counts the pixels that differ.
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  FogExp2,
  Group,
  HemisphereLight,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshPhysicalMaterial,
  MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
} from 'three';
import { randPick, randRange } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { batcherStats } from '@/render/batch/batchUpkeep';
import { carBatcher, trafficBatcher, worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, compactBatches } from '@/render/batch/hostedBatches';
import { sampleBend, setFogFactor } from '@/render/bend/worldBend';
import { type GameRenderer, renderFrame } from '@/render/GameRenderer';
import { windowGridTexture } from '@/render/textures/cityTextures';
import { differentPixels, probeRenderer, readPicture } from './probeRenderer';

/**
 * Checks that batched drawing looks the same as plain drawing. In each frame a toy world scrolls,
 * gains and loses objects and has its materials altered; then it is drawn through the batchers
 * and, unchanged, once more without them. Differing pixels and draw calls are added up for the
 * report. All changes must come before the first of the two draws, or the pictures would show
 * different worlds.
 */
const FRAMES = 150;
const CHUNK = { lengthM: 12, count: 6, parts: 16 } as const;
/** Starts shortly before the anchor wraps around. */
const SCROLL = { fromM: 960, perFrameM: 1.5 } as const;

/**
 * Its changing methods draw random numbers, so `checkBatching` runs them inside `withRandom`, with
 * one generator for the whole run.
 */
class ToyWorld {
  readonly chunks = new Group();
  readonly traffic = new Group();
  readonly cars = new Group();
  readonly paints = [0xff3030, 0x30ff60, 0x4060ff].map((color) => new MeshStandardMaterial({ color, roughness: 0.6 }));
  readonly lamp = new MeshLambertMaterial({ emissive: 0xffa020 });
  readonly materials = [
    ...this.paints,
    this.lamp,
    new MeshBasicMaterial({ color: 0xffffa0 }),
    new MeshBasicMaterial({ map: windowGridTexture(3, true) }),
    new MeshPhysicalMaterial({ color: 0xb040d0, clearcoat: 1 }),
  ];
  /**
   * Shapes with and without an index, so that both kinds get batched.
   */
  readonly shapes = [new BoxGeometry(), new ConeGeometry(0.6, 1.4, 7), new BoxGeometry(0.5, 2, 0.5).toNonIndexed()];
  scrollM: number = SCROLL.fromM;
  /**
   * The first chunk is number 80 and starts at 960 m, right where the scrolling begins.
   */
  nextChunk = SCROLL.fromM / CHUNK.lengthM;

  part(geometry: BufferGeometry, spreadM: number): Mesh {
    const mesh = new Mesh(geometry, randPick(this.materials));
    mesh.position.set(randRange(-spreadM, spreadM), randRange(0, 2), randRange(-spreadM, 0));
    mesh.rotation.y = randRange(0, 6);
    // About one part in twenty is mirrored, which reverses the winding of its triangles and so
    // which side counts as the front.
    if (Math.random() < 0.05) mesh.scale.x = -1;
    // Plain drawing would cull it where it lies unbent.
    mesh.frustumCulled = false;
    return mesh;
  }

  /** Half of a chunk's geometries are its own, and are freed with it. */
  addChunk(): void {
    const chunk = new Group();
    chunk.userData.startM = this.nextChunk++ * CHUNK.lengthM;
    for (let i = 0; i < CHUNK.parts; i++) {
      const own = new SphereGeometry(0.7, Math.round(randRange(4, 12)), Math.round(randRange(3, 9)));
      // Odd parts get a sphere of their own, even ones a shared shape.
      chunk.add(this.part(i % 2 ? own : randPick(this.shapes), CHUNK.lengthM));
    }
    this.chunks.add(chunk);
  }

  addCar(to: Group): void {
    const car = new Group().add(...this.shapes.map((shape) => this.part(shape, 1)));
    // A mesh inside a mesh, so that nested transforms are covered too.
    car.children[0].add(this.part(this.shapes[0], 1));
    car.position.set(randRange(-14, 14), 0, randRange(-40, 5));
    to.add(car);
  }

  scroll(): void {
    this.scrollM += SCROLL.perFrameM;
    while (this.chunks.children.length < CHUNK.count) this.addChunk();
    // Walks over a copy, because `removeChunk` takes chunks out of the list. The chunk that starts
    // at 960 goes once its z passes 12, at 973.5 m, and its replacement comes with the next call.
    for (const chunk of [...this.chunks.children]) {
      chunk.position.z = this.scrollM - chunk.userData.startM;
      if (chunk.position.z > CHUNK.lengthM) this.removeChunk(chunk);
    }
  }

  removeChunk(chunk: Object3D): void {
    chunk.removeFromParent();
    // Only spheres belong to a single chunk. Boxes and cones are used all over the world and must
    // outlive it.
    for (const part of chunk.children)
      if (part instanceof Mesh && part.geometry instanceof SphereGeometry) part.geometry.dispose();
  }

  drive(): void {
    for (const fleet of [this.traffic, this.cars]) {
      // The oldest car may leave, and at most one joins in each frame, so a fleet grows step by
      // step and never exceeds seven.
      if (Math.random() < 0.15) fleet.children[0]?.removeFromParent();
      if (fleet.children.length < 7) this.addCar(fleet);
      for (const car of fleet.children) car.position.z += 0.3;
    }
    // Moves one part within its car, beyond the motion of the car as a whole.
    for (const car of this.cars.children) car.children[1].rotation.x += 0.2;
  }

  /** Everything that the game does to things while they are batched. */
  meddle(frame: number): void {
    const chunk = randPick(this.chunks.children);
    const part = randPick(chunk.children);
    // The lamp material is shared, so this changes every part that wears it.
    this.lamp.emissiveIntensity = 1 + Math.sin(frame);
    if (frame % 3 === 0) part.visible = !part.visible;
    if (frame % 5 === 0 && part instanceof Mesh) part.material = randPick(this.materials);
    if (frame % 7 === 0) randPick(this.paints).color.setHSL(Math.random(), 1, 0.5);
    if (frame % 11 === 0) chunk.add(this.part(this.shapes[0], CHUNK.lengthM));
    if (frame === 40) this.paints[0].roughness = 0.2;
    if (frame === 60) setFogFactor(this.paints[1], 0.2);
    // A map on a material that had none calls for another shader, hence `needsUpdate`.
    if (frame === 80) Object.assign(this.paints[2], { map: windowGridTexture(4, true), needsUpdate: true });
  }
}

/**
 * Hides the batches, draws the scene directly and shows them again. The counters are reset first,
 * so the calls read afterwards are those of this draw alone.
 */
function plainPicture(renderer: GameRenderer): Uint8Array {
  for (const group of renderer.batchGroups) group.visible = false;
  renderer.renderer.info.reset();
  renderer.renderer.render(renderer.scene, renderer.camera);
  for (const group of renderer.batchGroups) group.visible = true;
  return readPicture(renderer);
}

export async function checkBatching(seed: number) {
  const renderer = probeRenderer();
  const world = new ToyWorld();
  renderer.camera.position.set(0, 4, 6);
  renderer.scene.fog = new FogExp2(0, 0.015);
  renderer.scene.add(new HemisphereLight(0xffffff, 0x303030, 3), world.chunks, world.traffic, world.cars);
  sampleBend(
    () => 0.004,
    () => 0.001,
    0,
  );

  const scenery = worldBatcher(world.chunks, () => world.scrollM);
  scenery.audit = { quick: 0, diff: 0, why: {} };
  for (const batcher of [scenery, trafficBatcher(world.traffic), carBatcher(() => world.cars.children)])
    addBatch(renderer, batcher);
  const { upload } = scenery;
  let fastUploads = 0;
  // Wraps the batcher's own upload to count how often it returns true. Without one, the wrapper
  // returns false and counts nothing.
  scenery.upload = (texture) => {
    const done = upload?.(texture) === true;
    if (done) fastUploads++;
    return done;
  };

  const random = seededRandom(seed);
  const seen = {
    frames: FRAMES,
    different: 0,
    worstFrame: 0,
    leastLit: Number.POSITIVE_INFINITY,
    batchedCalls: 0,
    plainCalls: 0,
  };
  for (let frame = 0; frame < FRAMES; frame++) {
    withRandom(random, () => {
      world.scroll();
      world.drive();
      world.meddle(frame);
    });
    // Compacts after the world has changed and before drawing, so this very frame shows the
    // result.
    if (frame === 100) compactBatches(renderer);
    renderFrame(renderer);
    // Must be read before the plain draw, which paints over the same canvas.
    const batched = readPicture(renderer);
    const different = differentPixels(batched, plainPicture(renderer));
    seen.worstFrame = Math.max(seen.worstFrame, different);
    seen.different += different;
    // Two black pictures would agree as well; the least number of lit pixels shows that there was
    // something to compare.
    seen.leastLit = Math.min(seen.leastLit, differentPixels(batched));
    seen.batchedCalls += renderer.frameInfo.calls;
    seen.plainCalls += renderer.renderer.info.render.calls;
    // Lets pending batches finish before the world moves on.
    while (batchesPending(renderer)) await new Promise(requestAnimationFrame);
  }
  return { ...seen, fastUploads, audit: scenery.audit, world: batcherStats(scenery) };
}
