// The weekly meet's venues with their pits full and people about, as the pit's cameras or a driver see them.
import { BoxGeometry, Group, Mesh, MeshStandardMaterial, Vector3 } from 'three';
import { finishAllJobs } from '@/base/loading/slicedJobs';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { PAINTS } from '@/cars/cosmetics/paints';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { lightPit } from '@/group/meet/pitBackdrop';
import { NameTag } from '@/online/tags/NameTag';
import { pitBatcher } from '@/render/batch/gameBatchers';
import { addBatch, batchesPending, prepareBatches } from '@/render/batch/hostedBatches';
import type { MeshBatcher } from '@/render/batch/MeshBatcher';
import { type GameRenderer, renderFrame } from '@/render/GameRenderer';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import { setLobbyLight } from '@/scenery/sky/skyLights';
import {
  CIRCUIT_EDGE,
  CircuitSet,
  DragSet,
  PitCams,
  PitCrowd,
  type PitEntry,
  type PitView,
  PostinhoSet,
  postoFontsReady,
  type VenueSet,
  ZeroFireworks,
} from '@/scenery/venues/venueKit';
import type { VenueTier } from '@/scenery/venueTier';
import { CIRCUITS } from '@/track/circuits';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { Scene, SceneParams } from '../../scene';
import { nightStage } from '../../scenery/nightStage';

const DRAG_M = 402;
/**
 * Half the width of the drawn road, and also the edge handed to the drag venue and to the `watch`
 * camera, so that all three agree.
 */
const EDGE_M = ROAD_HALF_WIDTH + 1.4;
const LAND = { widthM: 300, lengthM: 1600, depthM: 0.1 } as const;
const STEP_S = 1 / 30;
/** Long enough for everybody to be built, one after another, and to walk a little. */
const CREW_S = 5;
/**
 * Stands in for the pit camera when `cam` is `road`; the opening angle still comes from the pit
 * camera's shot.
 */
const DRIVER = { pos: new Vector3(0, 3.2, 6), look: new Vector3(2, 2.4, -34) } as const;
/**
 * Launch points: all at the same distance ahead of the camera, spread across the road.
 */
const ROCKETS = { aheadM: 40, xs: [-6, 0, 6] } as const;

/**
 * Functions, because a venue is built anew for each picture at its own tier and disposed of
 * afterwards.
 */
const PLACES = {
  posto: (tier: VenueTier) => new PostinhoSet(tier),
  kart: (tier: VenueTier) => new CircuitSet(CIRCUITS.kart, tier),
  arena: (tier: VenueTier) => new CircuitSet(CIRCUITS.quadradao, tier),
  drag: (tier: VenueTier) => new DragSet(DRAG_M, EDGE_M, tier),
} satisfies Record<string, (tier: VenueTier) => VenueSet>;

/** The batcher outlives the crowds. */
const parked: { crowd?: PitCrowd; batcher?: MeshBatcher } = {};

/**
 * The batcher asks for the items through `parked` each time, so it follows whichever crowd is
 * there now and finds an empty list between pictures. It is added to the renderer only once.
 */
function parkedBatcher(renderer: GameRenderer): MeshBatcher {
  if (!parked.batcher) {
    parked.batcher = pitBatcher(() => parked.crowd?.items ?? []);
    addBatch(renderer, parked.batcher);
  }
  return parked.batcher;
}

/**
 * Models and paints are dealt out in turn and start over when they run out: with five models,
 * player 7 gets the one at index 2. The index also serves as the id and the slot, so no two
 * players share a place.
 */
function players(count: number): PitEntry[] {
  const models = Object.keys(CAR_SPECS);
  return Array.from({ length: count }, (_, id) => {
    const look = { ...LOOK_DEFAULTS, model: models[id % models.length], paint: PAINTS[id % PAINTS.length].id };
    return { id, name: `Piloto ${id + 1}`, look, slot: id, st: 'pit' };
  });
}

/**
 * Each slab is lowered by half its depth, so `y` is the height of its top. The land lies 0.03
 * under the road, which keeps the two surfaces from flickering through each other where they
 * overlap.
 */
function roadAndLand(): Group {
  const { widthM, lengthM, depthM } = LAND;
  const slab = (width: number, color: number, y: number): Mesh => {
    const shape = new BoxGeometry(width, depthM, lengthM).translate(0, y - depthM / 2, 0);
    return new Mesh(shape, new MeshStandardMaterial({ color }));
  };
  return new Group().add(slab(2 * EDGE_M, 0x25272c, 0), slab(widthM, 0x1c211e, -0.03));
}

/** The crew comes one by one. */
async function letTimePass(frame: () => void): Promise<void> {
  // About 150 steps of simulated time, run as fast as the page allows. Sliced jobs are finished
  // within the step, and the timeout hands control back so that waiting promises can go on.
  for (let time = 0; time < CREW_S; time += STEP_S) {
    frame();
    finishAllJobs();
    await new Promise((done) => setTimeout(done));
  }
}

/**
 * The crowd is parked first, so the batcher sees it, and gets its venue before its players. The
 * camera is aimed before time passes, because each step of the crowd is given that camera.
 */
async function fillPit(venue: VenueSet, renderer: GameRenderer, params: SceneParams): Promise<PitCrowd> {
  const crowd = new PitCrowd(venue.tier, {
    makeTag: (name) => new NameTag(name, {}, true),
    // Resolves at once, so nothing is prepared ahead for a car here.
    prepare: async () => {},
  });
  parked.crowd = crowd;
  crowd.setVenue(venue);
  crowd.sync(players(params.number('players', 30)), 0);
  aim(venue, crowd, renderer, params);
  await letTimePass(() => crowd.frame(STEP_S, renderer.camera, false));
  return crowd;
}

/**
 * Chooses between the spectator's, the lobby's and the driver's view. The `car` view follows the
 * car of player 0; without a position for it the view falls back to the yard's centre and the
 * venue's usual subject.
 */
function aim(venue: VenueSet, crowd: PitCrowd, { camera }: GameRenderer, params: SceneParams): void {
  const cam = params.text('cam', 'yard');
  const cams = new PitCams();
  const view: PitView = { aspect: camera.aspect, reducedMotion: false, shiftX: 0, shiftY: 0 };
  const isPosto = venue.kind === 'posto';
  const edge = venue.kind === 'circuito' ? CIRCUIT_EDGE : EDGE_M;
  const own = cam === 'car' ? crowd.carPos(0, new Vector3()) : null;
  // Cloned because `localToWorld` changes the vector it is given, which would move the venue's own
  // centre.
  const centre = venue.yard.localToWorld(venue.yardCenter.clone());
  const subject = own ? 'car' : isPosto ? 'station' : 'yard';
  const shot = cam === 'watch' ? cams.watch(edge, null, view.aspect) : cams.lobby(STEP_S, subject, own ?? centre, view);
  const { pos, look } = cam === 'road' ? DRIVER : shot;
  camera.position.copy(pos);
  camera.lookAt(look);
  camera.fov = shot.fov;
  camera.updateProjectionMatrix();
}

export default {
  about: `A venue of the weekly meet: place (${Object.keys(PLACES).join(', ')}), tier (micro, low, mid, high), cam (yard, car, watch, road), players, before (metres to the yard), rockets (their age)`,
  reusable: true,
  async show(params) {
    const tier = params.text<VenueTier>('tier', 'high');
    // The venue knows tiers that the stage does not, so `mid` becomes `medium` and `micro` becomes
    // `low`; the others pass unchanged.
    const { renderer, env } = await nightStage(tier === 'mid' ? 'medium' : tier === 'micro' ? 'low' : tier);
    await postoFontsReady();
    setSkyTheme(env, HIGHWAY_THEMES[0], true);
    // Only the pit behind the menu is lit for its players; a race passes the venue in the plain night.
    if (['yard', 'car'].includes(params.text('cam', 'yard'))) lightPit(env, tier);
    else setLobbyLight(env, 1, 1);
    updateSky(env, 0);

    const venue = PLACES[params.text<keyof typeof PLACES>('place', 'posto')](tier);
    // The place along the road: `before=100` puts it 100 m short of the point given by the yard.
    const d = venue.yardD(0) - params.number('before', 0);
    venue.frame(d);
    const land = roadAndLand();
    const fireworks = new ZeroFireworks();
    renderer.scene.add(land, fireworks.points, parkedBatcher(renderer).group, ...venue.objects);
    const crowd = await fillPit(venue, renderer, params);
    const age = params.number('rockets', 0);
    // Rockets start 40 m beyond this place and are then aged in a single step, so `rockets=2`
    // shows them two seconds after launch. With 0 none is launched.
    if (age > 0) for (const x of ROCKETS.xs) fireworks.launch(d + ROCKETS.aheadM, x);
    fireworks.update(age, d, false, false);

    prepareBatches(renderer);
    while (batchesPending(renderer)) await new Promise(requestAnimationFrame);
    renderFrame(renderer);
    const { calls, triangles } = renderer.frameInfo;
    land.removeFromParent();
    // Let go before the crowd is disposed of, so that the lasting batcher no longer reaches its
    // items.
    parked.crowd = undefined;
    crowd.dispose();
    fireworks.dispose();
    venue.dispose();
    return { calls, triangles, rockets: fireworks.busy };
  },
} satisfies Scene;
