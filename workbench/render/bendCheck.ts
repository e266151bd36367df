// Measures the shader patches of the world bend against what they must equal.
import {
  BufferGeometry,
  Float32BufferAttribute,
  FloatType,
  FogExp2,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshPhysicalMaterial,
  PlaneGeometry,
  PointLight,
  Points,
  ShaderMaterial,
  SphereGeometry,
  Sprite,
  Vector3,
  WebGLRenderTarget,
} from 'three';
import { randRange } from '@/base/maths';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { attachShowroomLights } from '@/render/bend/showroomLights';
import { BEND_UNIFORMS, bendOffsetOf, sampleBend, setFogFactor, withFlatWorld } from '@/render/bend/worldBend';
import { type GameRenderer, renderFrame } from '@/render/GameRenderer';
import { differentPixels, probeRenderer, readPicture } from './probeRenderer';

/**
 * Compares what the bend shaders draw with a second way to the same result: the CPU's own formula,
 * a thinner fog, or real lights. Most helpers draw a scene twice and count differing pixels; the
 * point helpers read positions back from the GPU instead. `checkBend` runs the flat checks first,
 * because the bend and then the fork stay set for what follows.
 */
const SAMPLE_POINTS = 1024;

/** Runs the real projection stage, and writes each point's bent position into a pixel of its own. */
function bendOnGpu({ renderer: engine, camera }: GameRenderer, points: Vector3[], originX = 0): Vector3[] {
  const material = new ShaderMaterial({
    vertexShader: /* glsl */ `
      #include <common>
      attribute float pixel;
      varying vec3 vBent;
      void main() {
        #include <begin_vertex>
        #include <project_vertex>
        vBent = bentPosition.xyz;
        gl_Position = vec4( pixel * 2.0 - 1.0, 0.0, 0.0, 1.0 );
        gl_PointSize = 1.0;
      }`,
    fragmentShader: 'varying vec3 vBent; void main() { gl_FragColor = vec4( vBent, 1.0 ); }',
  });
  // Aims at pixel centres: of four points the first gets 0.125, which the shader turns into -0.75,
  // the middle of the leftmost of four pixels.
  const pixels = points.map((_, i) => (i + 0.5) / points.length);
  const cloud = new Points(
    new BufferGeometry().setFromPoints(points).setAttribute('pixel', new Float32BufferAttribute(pixels, 1)),
    material,
  );
  // The shader puts the points elsewhere than their positions say, so culling by those could drop
  // the whole cloud.
  cloud.frustumCulled = false;
  cloud.position.x = originX;
  // Float pixels hold negative and large coordinates, which bytes would clip and round.
  const target = new WebGLRenderTarget(points.length, 1, { type: FloatType });
  const bent = new Float32Array(points.length * 4);
  engine.setRenderTarget(target);
  engine.render(cloud, camera);
  engine.readRenderTargetPixels(target, 0, 0, points.length, 1, bent);
  engine.setRenderTarget(null);
  // Four floats a pixel; the fourth is alpha and is skipped.
  return points.map((_, i) => new Vector3().fromArray(bent, i * 4));
}

/**
 * The offset has no z part. The sum goes into a new vector, so the given point stays as it was.
 */
function bent(point: Vector3): Vector3 {
  const { x, y } = bendOffsetOf(point.x, point.z);
  return new Vector3(x, y, 0).add(point);
}

function pictureOf(renderer: GameRenderer): Uint8Array {
  renderFrame(renderer);
  return readPicture(renderer);
}

function twinGapM(renderer: GameRenderer): number {
  // Odd points stay within 12 m of the middle, even ones spread to 450 m. The fixed seed gives
  // both calls the same points, so their gaps can be compared.
  const scatter = (_: unknown, i: number) =>
    new Vector3(randRange(-1, 1) * (i % 2 ? 12 : 450), randRange(0, 30), randRange(-600, 40));
  const points = withRandom(seededRandom(1), () => Array.from({ length: SAMPLE_POINTS }, scatter));
  return Math.max(...bendOnGpu(renderer, points).map((onGpu, i) => onGpu.distanceTo(bent(points[i]))));
}

/** How far the fork moves a point at the player's place, for an object with this origin. */
function forkShiftM(renderer: GameRenderer, originX: number): number {
  // The local point -originX lands at world x 0 whatever the origin, so the x that comes back is
  // the shift itself.
  const [onGpu] = bendOnGpu(renderer, [new Vector3(-originX, 0, 0)], originX);
  // Rounds to centimetres; adding 0 turns a negative zero, as from -0.004, into a plain one.
  return Math.round(onGpu.x * 100) / 100 + 0;
}

/** A bent sprite against one that is put, in a flat world, where the CPU twin says. */
function spriteCheck(renderer: GameRenderer) {
  const sprite = new Sprite();
  sprite.position.set(4, 1, -60);
  sprite.scale.setScalar(9);
  renderer.scene.clear().add(sprite);
  const byShader = pictureOf(renderer);
  // Only after the first picture, in which the shader had to do the bending.
  sprite.position.copy(bent(sprite.position));
  return {
    lit: differentPixels(byShader),
    different: differentPixels(
      byShader,
      withFlatWorld(() => pictureOf(renderer)),
    ),
  };
}

/** Half the density through the material's factor, against half the density in the scene. */
function fogCheck(renderer: GameRenderer) {
  const wall = new Mesh(new PlaneGeometry(40, 40).translate(0, 0, -50), new MeshBasicMaterial());
  renderer.scene.clear().add(wall);
  renderer.scene.fog = new FogExp2(0, 0.02);
  const thin = pictureOf(renderer);
  renderer.scene.fog = new FogExp2(0, 0.04);
  // 0.04 times 0.5 equals the 0.02 of the first picture. At 50 m that leaves about 37 percent of
  // the wall's white, so an error in either direction would show.
  setFogFactor(wall.material, 0.5);
  const thinned = pictureOf(renderer);
  // The scenes that follow are drawn without fog.
  renderer.scene.fog = null;
  return { lit: differentPixels(thin), different: differentPixels(thin, thinned) };
}

function showroomCheck(renderer: GameRenderer) {
  const lights = new Group().add(new PointLight(0xff8040, 40, 9), new PointLight(0x4080ff, 30));
  lights.children[0].position.set(2, 2, -2);
  lights.children[1].position.set(-3, 0, -3);
  const ball = new Mesh(
    new SphereGeometry(1.5).translate(0, 0, -5),
    new MeshPhysicalMaterial({ roughness: 0.4, clearcoat: 1 }),
  );
  renderer.scene.clear().add(lights, ball);
  const real = pictureOf(renderer);
  attachShowroomLights(renderer.scene, lights);
  const different = differentPixels(real, pictureOf(renderer));
  // Taken before the lights go out. Below, `litWhenOff` draws before `compiled` reads the count
  // again, so the order of these properties matters.
  const { programs } = renderer;
  lights.visible = false;
  return {
    lit: differentPixels(real),
    different,
    litWhenOff: differentPixels(pictureOf(renderer)),
    compiled: renderer.programs - programs,
  };
}

export function checkBend() {
  const renderer = probeRenderer();
  const flat = { fog: fogCheck(renderer), showroom: showroomCheck(renderer) };

  sampleBend(
    (distance) => 0.006 * Math.sin(distance / 170),
    (distance) => 0.0006 * Math.cos(distance / 90),
    1000,
    (distance) => 0.05 * Math.sin(distance / 300),
  );
  // Runs before the fork is set, as does the open road's gap.
  const sprite = spriteCheck(renderer);
  const openRoadGapM = twinGapM(renderer);
  // The player is inside the fork, on the right half, with the car's centre just left of the median.
  BEND_UNIFORMS.uFork.value.set(-200, 400, 100, 9);
  BEND_UNIFORMS.uForkRef.value.set(1, 1 / 0.12);
  BEND_UNIFORMS.uForkCar.value.set(-1.2, 1);
  const forkGapM = twinGapM(renderer);
  // All three measure the same world point and differ only in the object's origin.
  const forkShifts = {
    otherHalf: forkShiftM(renderer, -3),
    player: forkShiftM(renderer, -1.3),
    follower: forkShiftM(renderer, 0.001),
  };
  // The larger gap stands for both roads.
  return { ...flat, sprite, twinGapM: Math.max(openRoadGapM, forkGapM), forkShifts };
}
