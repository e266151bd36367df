// The streamed road under the night sky, bent and drawn as in a race, with headlights but no cars.
import { PerspectiveCamera, SpotLight, Scene as Stage, Vector3 } from 'three';
import { setRenderTier } from '@/cars/traffic/renderTier';
import { worldBatcher } from '@/render/batch/gameBatchers';
import { addBatch, prepareBatches } from '@/render/batch/hostedBatches';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { bendOffsetOf, sampleBend } from '@/render/bend/worldBend';
import { GameRenderer, renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { resizeRenderer } from '@/render/renderQuality';
import { bakeNightEnv, NIGHT_ENV } from '@/render/surfaces/envMaps';
import { flushSliced } from '@/render/warmup/shaderWarmup';
import { ForkPlanner } from '@/road/forks/ForkPlanner';
import { hideFork, showFork } from '@/road/forks/forkBend';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { loadBiomas3Parts } from '@/road/stretches/biomeModels';
import { cullBehind } from '@/road/world/chunkCulling';
import { setTheme, setWet } from '@/road/world/roadLook';
import { dropWarm } from '@/road/world/templateWarmUp';
import {
  resetWorld,
  setWorldLow,
  setWorldView,
  syncAmbiente,
  updateWorld,
  WorldStreamer,
} from '@/road/world/WorldStreamer';
import { setAmbienteTier } from '@/scenery/ambiente';
import { setRoadDetailEnabled } from '@/scenery/materials/roadDetail';
import { biomeSkyKey, themeWithBiomeSky } from '@/scenery/sky/biomeSky';
import { SkyEnvironment, setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import { setSkyMist, setSkyTunnel, setSkyView } from '@/scenery/sky/skyAir';
import { CHUNK_LENGTH } from '@/track/routeModel';
import type { Scene, SceneParams } from '../../scene';
import { stageCanvas } from '../../stage';

/**
 * Points are x, y, z with the road running towards negative z. `aimCamera` shifts `to` by the
 * road's bend but uses `from` as it stands.
 */
const CAMERAS = {
  chase: { from: [1.3, 4.6, 8.6], to: [1.5, 0.8, -30] },
  bumper: { from: [1.8, 0.9, 0], to: [1.8, 0.9, -30] },
  high: { from: [-26, 34, 30], to: [0, 0, -60] },
  left: { from: [5, 3, 4], to: [-14, 3, -20] },
  right: { from: [-5, 3, 4], to: [14, 3, -20] },
  outside: { from: [46, 5, 14], to: [0, -2, -40] },
} as const;

/** How far a zone is looked for, and how far into it the camera stands by default. */
const SEARCH_M = 60_000;
/**
 * Limits the search in `placeAskedFor`: with seed 1 it tries seeds 1 to 200 and then throws.
 */
const SEARCH_SEEDS = 200;
/**
 * Reach within which `show` asks the planner for a fork near the camera's place.
 */
const FORK_SEEN_M = 640;
const INTO_ZONE_M = 250;
/**
 * Frames given to the batches before the picture is drawn; a fixed number, with no check whether
 * they are done.
 */
const SETTLE_ROUNDS = 12;

/**
 * The promise is kept, so the renderer and its canvas are set up once per page. The route given to
 * `buildStage` is only the first one; each picture hands its own to `resetWorld`.
 */
let stage: ReturnType<typeof buildStage> | undefined;

export default {
  about:
    'The road: seed, distance or zone (a zone type, or a biome, biome.piece, biome.role, fork.tunel or fork.mata) with nth and into ' +
    '(metres, may be negative, also as zone@into), ' +
    `tier, wet, camera (${Object.keys(CAMERAS).join(', ')})`,
  reusable: true,
  async show(params) {
    // Has to come first, since building the stage already needs a route.
    const { route, distance, forks } = placeAskedFor(params);
    const tier = params.text<RenderTier>('tier', 'high');
    // Everything set below is set on each call, because this stage still carries the tier, theme,
    // forks and sky of the picture before.
    stage ??= buildStage(route);
    const { renderer, sky, world, headlight } = await stage;
    const { theme } = route.highwayAt(distance);
    const seg = route.segmentAt(distance);
    const skyBiome = biomeSkyKey(seg.biome);
    await loadBiomas3Parts();

    setRenderTier(renderer, tier);
    resizeRenderer(renderer, innerWidth, innerHeight);
    setAmbienteTier(tier);
    setRoadDetailEnabled(tier !== 'low');
    setWorldLow(world, tier === 'low');
    setWorldView(world, tier === 'low' ? 'near' : 'mid');
    syncAmbiente(world);
    // Null unless the zone starts with `fork.`, which also takes away the planner of an earlier
    // picture.
    world.forks = forks;
    resetWorld(world, route);
    setTheme(world, theme, true);
    setWet(world, params.number('wet', 0));
    updateWorld(world, distance, 0);
    dropWarm(world);
    // Must run before `aimCamera`, whose bend offset is looked up by x and z alone and so depends
    // on what was sampled here.
    sampleBend(route.curvatureAt.bind(route), route.hillAt.bind(route), distance, route.gradeAt.bind(route));
    const fork = forks?.around(distance, FORK_SEEN_M, 0);
    // The last argument tells whether the camera already stands at or past the fork's start `a`,
    // as it does by default, 250 m in. A negative `into` puts it before that point.
    if (fork) showFork(fork, distance, CAMERAS.bumper.from[0], 1, distance >= fork.a);
    else hideFork();

    setSkyView(sky, world.view);
    // A segment whose biome has a sky of its own gets the highway theme altered by it; the others
    // get the highway theme unchanged.
    setSkyTheme(sky, skyBiome ? themeWithBiomeSky(skyBiome, theme) : theme, true);
    setSkyTunnel(sky, Number(seg.type === 'tunnel'));
    setSkyMist(sky, route.mistAt(distance));
    updateSky(sky, 0);
    // Replaces the light's first values from `buildStage` with those of the world's current look,
    // so it has to follow `setTheme`.
    const { forca, dist, ang } = world.look.clara;
    Object.assign(headlight, { intensity: forca, distance: dist, angle: ang });
    aimCamera(renderer.camera, params.text<keyof typeof CAMERAS>('camera', 'chase'));
    await settleBatches(renderer);
    renderFrame(renderer);
    return { distance, label: seg.label, calls: renderer.frameInfo.calls, triangles: renderer.frameInfo.triangles };
  },
} satisfies Scene;

/** A zone that the seed's route lacks is looked for on the routes of the next seeds. */
function placeAskedFor(params: SceneParams): { route: RouteGenerator; distance: number; forks: ForkPlanner | null } {
  // `tunnel@-40` gives a place 40 m before the tunnel starts. The part after `@` wins over the
  // `into` parameter, and `tunnel@0` works too, because the text "0" is not empty.
  const [place, into] = params.text('zone', '').split('@');
  const on = params.flag('biomes', true);
  const distance = params.number('distance', 0);
  for (let tries = 0; tries < SEARCH_SEEDS; tries++) {
    const seed = params.number('seed', 1) + tries;
    const route = new RouteGenerator({ seed, biomes: on, touge: on, neve: on, velmirReal: on, b3: on });
    // Generated at least as far as the distance asked for, which may lie beyond the search range.
    route.ensure(Math.max(distance, SEARCH_M));
    const forks = place.startsWith('fork.') ? new ForkPlanner(route, { straight: false, pct: 100, radar: true }) : null;
    forks?.update();
    // Without a zone there is nothing to search for, so the first seed's route is taken at the
    // plain distance.
    if (!place) return { route, distance, forks };
    // For forks an empty list stays empty, as `??` steps in only when there is no planner. A route
    // without the fork asked for thus leads on to the next seed and not to `startsOf`.
    const starts = forks?.list.filter(({ kind }) => place.endsWith(kind)).map(({ a }) => a) ?? startsOf(route, place);
    // Counted from 0 within one route: `nth=2` on a route with two matches finds nothing and moves
    // on to the next seed.
    const start = starts[params.number('nth', 0)];
    if (start !== undefined)
      return { route, forks, distance: start + (into ? Number(into) : params.number('into', INTO_ZONE_M)) };
  }
  throw new Error(`No route has such a ${place}`);
}

/**
 * Turns `zone` or `zone.detail` into the distances where it begins, in the order of the route's
 * segments. A segment with a biome is matched by that biome alone, so asking for its type does not
 * find it.
 */
function startsOf(route: RouteGenerator, place: string): number[] {
  const [zone, detail] = place.split('.');
  return route.segments
    .filter(({ type, biome }) => (biome ?? type) === zone)
    .flatMap(({ start, piece, roles = [] }) => {
      // A piece name stands for the whole segment and is tried before the roles. A role counts in
      // chunks from the start: the third role begins two chunk lengths in. Only the first chunk
      // with that role is given.
      if (!detail || piece === detail) return [start];
      return roles.includes(detail) ? [start + CHUNK_LENGTH * roles.indexOf(detail)] : [];
    });
}

/**
 * Makes the parts that outlive a single picture. Tier, size, theme and camera are placeholders
 * here until `show` sets them.
 */
async function buildStage(route: RouteGenerator) {
  installWorldBend();
  const scene = new Stage();
  const camera = new PerspectiveCamera(62, innerWidth / innerHeight, 0.1, 900);
  const renderer = new GameRenderer(stageCanvas(), 'high', scene, camera);
  const sky = new SkyEnvironment(scene, false);
  const world = new WorldStreamer(route, false, 8);
  const headlight = new SpotLight(0xfff1d6, 30, 90, 0.55, 0.8, 1.3);
  headlight.position.set(1.8, 1.1, -1.8);
  headlight.target.position.set(1.8, 0, -30);
  // The target is added too, because three.js updates the world matrix of a light's target only
  // when it is part of the scene.
  scene.add(sky.group, world.group, headlight, headlight.target);
  scene.environment = await bakeNightEnv(renderer.renderer, 64);
  scene.environmentIntensity = NIGHT_ENV.intensity;
  addBatch(
    renderer,
    worldBatcher(world.group, () => world.offset),
  );
  // Left to the renderer as a hook and not called here, as the camera gets its place only later,
  // in `aimCamera`.
  renderer.beforeMatrices = () => cullBehind(world, camera);
  return { renderer, sky, world, headlight };
}

/** A batch takes over from its meshes only once its shader is ready. */
async function settleBatches(renderer: GameRenderer): Promise<void> {
  // Each round asks for the batches, pushes the waiting shader work and then lets one browser
  // frame pass, so that what one round started can be picked up by the next.
  for (let round = 0; round < SETTLE_ROUNDS; round++) {
    prepareBatches(renderer);
    flushSliced(renderer);
    await new Promise(requestAnimationFrame);
  }
}

/**
 * Aims at the point where the bent road shows up and not where it would lie if straight; otherwise
 * a curve or hill would carry the road out of the middle of the picture.
 */
function aimCamera(camera: PerspectiveCamera, name: keyof typeof CAMERAS): void {
  const { from, to } = CAMERAS[name];
  const bend = bendOffsetOf(to[0], to[2]);
  // The window may have another shape than when the stage was built, and a new aspect takes effect
  // only with the projection matrix updated.
  camera.aspect = innerWidth / innerHeight;
  camera.updateProjectionMatrix();
  camera.position.fromArray(from);
  camera.lookAt(new Vector3(to[0] + bend.x, to[1] + bend.y, to[2]));
}
