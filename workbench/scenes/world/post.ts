// The post chain on a stretch of city road with traffic, one graphics level or one switch at a time.
import { Group, PerspectiveCamera, Scene as Stage } from 'three';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { trafficBatcher, worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, prepareBatches } from '@/render/batch/hostedBatches';
import { sampleBend } from '@/render/bend/worldBend';
import { maxAnisotropy, renderFrame } from '@/render/GameRenderer';
import type { GfxOptions } from '@/render/quality/gfxPresets';
import { bakeNightEnv, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { setUltra, setWet } from '@/road/world/roadLook';
import { resetWorld, updateWorld, WorldStreamer } from '@/road/world/WorldStreamer';
import { SkyEnvironment, updateSky } from '@/scenery/sky/SkyEnvironment';
import { differentPixels, readPicture } from '../../render/probeRenderer';
import { type GraphicsLevel, showAtLevel, tierRenderer } from '../../render/tierRenderer';
import type { Scene } from '../../scene';

/**
 * What one effect changes against the plain level. `options` overrides the level's graphics
 * switches, while the other fields are written straight to the world or the renderer in `show`. A
 * field left out counts as 0 there.
 */
interface Effect {
  options?: Partial<GfxOptions>;
  wet?: number;
  speed?: number;
  lens?: number;
  heat?: number;
  scrollM?: number;
}

/**
 * The keys are the values allowed for `effect`. Some entries need two settings together: `wet`
 * switches the reflections on and also wets the road, and `motion` turns blur on and moves the
 * world by 1.5, since a still road would give it nothing to smear.
 */
const EFFECTS = {
  preset: {},
  none: { options: { bloom: 'off' } },
  glow: { options: { bloom: 'on' } },
  wideGlow: { options: { bloom: 'hq' } },
  wet: { options: { ssr: 'on' }, wet: 1 },
  wetFine: { options: { ssr: 'hq' }, wet: 1 },
  drying: { options: { ssr: 'on' }, wet: 0.5 },
  nitro: { options: { grade: 'on' }, speed: 1 },
  cine: { options: { cine: 'on' } },
  motion: { options: { mblur: 'on' }, scrollM: 1.5 },
  lens: { lens: 1 },
  heat: { heat: 1 },
} satisfies Record<string, Effect>;

/** Kind, paint, x and z. */
const TRAFFIC = [
  ['hatch', 0xb3261e, 1.8, -3],
  ['sedan', 0xb8bec8, -1.8, -14],
  ['truck', 0x2a4f98, 5.4, -30],
  ['suv', 0x2a2f38, -5.4, -42],
] as const;
/**
 * Added to the start of the first city segment, so the picture is taken inside the city and not at
 * its border. With a city starting at 4000 the stage stands at 4250; on a route without one it
 * stands at 250.
 */
const INTO_CITY_M = 250;

/**
 * Holds the promise and not its result, so a second call made while the stage is still being built
 * waits for the same one.
 */
let stage: ReturnType<typeof buildStage> | undefined;

/**
 * Builds what all pictures share: road, sky, four cars and their batches. The world is streamed
 * and the bend sampled at one distance, and neither is moved afterwards. `show` therefore changes
 * only the look, and pictures of different effects can be laid side by side.
 */
async function buildStage(seed: number) {
  const camera = new PerspectiveCamera(62, 1, 0.1, 900);
  camera.position.set(1.3, 2.6, 6);
  camera.lookAt(1.5, 1, -30);
  const renderer = tierRenderer(new Stage(), camera);
  const route = new RouteGenerator({ seed });
  route.ensure(60_000);
  const distance = (route.segments.find(({ type }) => type === 'city')?.start ?? 0) + INTO_CITY_M;
  const sky = new SkyEnvironment(renderer.scene, false);
  const world = new WorldStreamer(route, false, 8);
  resetWorld(world, route);
  updateWorld(world, distance, 0);
  updateSky(sky, 0);
  sampleBend(route.curvatureAt.bind(route), route.hillAt.bind(route), distance);

  const traffic = new Group();
  for (const [kind, paint, x, z] of TRAFFIC) {
    const { group } = makeTrafficCar(kind, paint);
    group.position.set(x, 0, z);
    traffic.add(group);
  }
  renderer.scene.add(sky.group, world.group, traffic);
  renderer.scene.environment = await bakeNightEnv(renderer.renderer);
  renderer.scene.environmentIntensity = NIGHT_ENV.intensity;
  addBatch(
    renderer,
    worldBatcher(world.group, () => world.offset),
  );
  addBatch(renderer, trafficBatcher(traffic));
  return { renderer, world };
}

export default {
  about: `Post effects on the road: level (low, medium, high, ultra, extreme), effect (${Object.keys(EFFECTS).join(', ')}), seed; compare=1 also draws it unbatched`,
  reusable: true,
  async show(params) {
    // The seed counts only when the stage is built; later pictures keep the route of the first.
    stage ??= buildStage(params.number('seed', 1));
    const { renderer, world } = await stage;
    const effect: Effect = EFFECTS[params.text<keyof typeof EFFECTS>('effect', 'preset')];
    // The zeros undo the effect before this one, because the renderer and the world are reused:
    // `glow` after `lens` puts `fisheye` back to 0.
    const { options, wet = 0, speed = 0, lens = 0, heat = 0, scrollM = 0 } = effect;
    showAtLevel(renderer, params.text<GraphicsLevel>('level', 'high'), options);
    // Comes after `showAtLevel`, because it reads the reflection switch from the options the
    // renderer holds by then.
    setUltra(world, maxAnisotropy(renderer), Boolean(renderer.opts?.ssr));
    setWet(world, wet);
    Object.assign(renderer, { roadWet: wet, speedFx: speed, fisheye: lens });
    Object.assign(renderer.heat, { rx: 0.25, ry: 0.2, strength: heat });
    prepareBatches(renderer);
    // Gives the browser a frame between checks, so that pending work can finish before anything is
    // counted or compared.
    while (batchesPending(renderer)) await new Promise(requestAnimationFrame);

    // Draws once with every batch switched on or off and reads the picture back. The scroll and
    // the clocks are set anew before each draw, so two calls start from the same values and differ
    // only in batching.
    const drawn = (batched: boolean) => {
      for (const batcher of renderer.batches) batcher.enabled = batched;
      Object.assign(renderer, { worldScroll: scrollM, lastScroll: 0, lastDrawAt: 0, heatTime: 0 });
      renderFrame(renderer);
      return { calls: renderer.frameInfo.calls, picture: readPicture(renderer) };
    };
    // The unbatched draw comes first, so the batched one is last and leaves the batchers enabled
    // for the next picture.
    const plain = params.flag('compare') ? drawn(false) : undefined;
    const { calls, picture } = drawn(true);
    return {
      calls,
      ...(plain && { plainCalls: plain.calls, differentPixels: differentPixels(picture, plain.picture) }),
    };
  },
} satisfies Scene;
