/** Puts the meet's venue beside the road, with the pit full of its players, and keeps the roadside free for it. */
import { Vector3 } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import type { Game } from '@/core/Game';
import { cercoTier } from '@/lobby/scenes/SiegeBackdrop';
import { NameTag } from '@/online/tags/NameTag';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { pitBatcher } from '@/render/batch/gameBatchers';
import { addBatch } from '@/render/batch/hostedBatches';
import { bendWithRoad } from '@/render/bend/worldBend';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { VenueSet } from '@/scenery/venues/venueKit';
import type { VenueTier } from '@/scenery/venueTier';
import { a11yState } from '@/shell/a11y/a11yState';
import { qnCircuitOf } from '@/track/circuits';
import { CHUNK_LENGTH, type ZoneType } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { qnVenueZones, qnZoneFlags, type Trial, venueKindOf } from './meetPlaces';
import type { QuintaGlue, VenueKit } from './QuintaGlue';

/** Where no station can stand. */
const NO_STATION: ReadonlySet<ZoneType> = new Set(['tunnel', 'viaduct', 'interchange']);
/** The drag strip with its yard, from the line and from the finish. */
const STRIP = { before: 48, after: 200 } as const;
/** The pit's camera watches a car from here to there, in metres from the yard. */
const WATCHED = { before: 260, after: 90 } as const;
/** From the middle of the first place of a yard to the edge of the road. */
const SLOT_TO_EDGE = 3.9;
/** Around a venue on the open road, where no overpass may stand. */
const OPEN_SKY = { posto: { before: 48, after: 130 }, drag: { before: 500, after: 150 } } as const;

const NO_CARS: readonly [] = [];
const edges: [right: number, left: number] = [0, 0];
const target = new Vector3();

/** From the centre of the road, at a distance of the race. */
function edgesAt({ route, qnGlue }: Game, d: number): readonly [right: number, left: number] {
  const at = d + qnGlue.off;
  edges[0] = ROAD_HALF_WIDTH + route.shoulderAt(at, 1);
  edges[1] = ROAD_HALF_WIDTH + route.shoulderAt(at, -1);
  return edges;
}

const isSame = (a: Trial | null, b: Trial): boolean => a?.prova === b.prova && a.goal === b.goal;

/** The venue of a trial, in the scene; null until its module has loaded. */
export function useVenue(game: Game, trial: Trial): VenueSet | null {
  const { qnGlue: glue } = game;
  const tier = cercoTier(game);
  if (glue.venue?.tier === tier && isSame(glue.placedFor, trial)) return glue.venue;
  void glue.kit.load();
  const kit = glue.kit.module;
  if (!kit) return null;
  const key = [qnCircuitOf(trial.prova)?.id ?? trial.prova, trial.goal, tier].join('|');
  const venue = getOrMake(glue.venues, key, () => buildVenue(game, kit, trial, tier));
  detach(glue);
  game.scene.add(...venue.objects);
  glue.venue = venue;
  glue.placedFor = trial;
  fillPit(game, kit, tier).setVenue(venue);
  return venue;
}

function buildVenue(game: Game, kit: VenueKit, { prova, goal }: Trial, tier: VenueTier): VenueSet {
  const venue = makeVenue(game, kit, { prova, goal }, tier);
  for (const object of venue.objects) void prepareObject(game.renderer, object);
  return venue;
}

function makeVenue(game: Game, kit: VenueKit, { prova, goal }: Trial, tier: VenueTier): VenueSet {
  const circuit = qnCircuitOf(prova);
  if (circuit) return new kit.CircuitSet(circuit, tier);
  if (prova === 'drag') return new kit.DragSet(goal, widestEdge(game, goal), tier);
  const station = new kit.PostinhoSet(tier);
  station.goal = goal;
  station.edges = (d) => edgesAt(game, d);
  return station;
}

/** The strip is as wide everywhere as the road is at its widest, or its gantries would stand in the way. */
function widestEdge(game: Game, goal: number): number {
  let widest = 0;
  for (let d = -STRIP.before; d < goal + STRIP.after; d += CHUNK_LENGTH) {
    widest = Math.max(widest, ...edgesAt(game, d));
  }
  return widest;
}

function fillPit(game: Game, { PitCams, PitCrowd }: VenueKit, tier: VenueTier) {
  const { qnGlue: glue, renderer } = game;
  glue.cams ??= new PitCams();
  if (glue.crowd?.tier === tier) return glue.crowd;
  glue.crowd?.dispose();
  glue.crowd = new PitCrowd(tier, {
    makeTag: (name) => new NameTag(name, {}, true),
    prepare: (object) => prepareObject(renderer, object),
  });
  if (!glue.batchOn)
    addBatch(
      renderer,
      pitBatcher(() => glue.crowd?.items ?? NO_CARS),
    );
  glue.batchOn = true;
  syncPit(glue);
  return glue.crowd;
}

/** The parked cars are those of the room's list. */
export function syncPit({ crowd, pit, sala }: QuintaGlue): void {
  crowd?.sync(pit, sala?.me.id ?? 0);
}

/** Takes the venue out of the scene. It stays built until the player leaves the room. */
export function detach(glue: QuintaGlue): void {
  for (const object of glue.venue?.objects ?? []) object.removeFromParent();
  glue.venue = glue.placedFor = null;
  glue.crowd?.setVenue(null);
  glue.fogos?.points.removeFromParent();
}

export function disposeVenues(glue: QuintaGlue): void {
  detach(glue);
  for (const venue of glue.venues.values()) venue.dispose();
  glue.venues.clear();
  glue.fogos?.clear();
  glue.zones = [];
  glue.zonesKey = '';
}

/** Once a step, with the time that passes in the scene. */
export function frameVenue(game: Game, dt: number): void {
  const { qnGlue: glue, worldDistance, route, rig } = game;
  const { venue } = glue;
  if (!venue) return;
  const d = worldDistance - glue.off;
  venue.frame(d);
  if (venue.kind === 'posto' && NO_STATION.has(route.segmentAt(venue.yardD(d) + glue.off).type)) {
    venue.yard.visible = false;
  }
  glue.crowd?.frame(dt, rig.camera, a11yState.reduceMotion);
}

/** Chooses the roadside for a trial's venue. The road that is laid next leaves it free. */
export function setZones(glue: QuintaGlue, { prova, goal }: Trial): void {
  const kind = venueKindOf(prova);
  const key = `${kind}|${goal}`;
  if (key === glue.zonesKey) return;
  glue.zonesKey = key;
  glue.zones = qnVenueZones(kind, goal);
  glue.zonesLap = qnCircuitOf(prova)?.lap ?? 0;
}

/** The sides that the chunk from a distance of the road must keep free. */
export function clearAt({ qnGlue, online }: Game, worldD: number): number {
  const { zones, zonesLap, off, sala } = qnGlue;
  if (zones.length === 0 || !(sala || online.match?.qn)) return 0;
  return qnZoneFlags(zones, worldD - off, undefined, zonesLap);
}

/** An overpass of the road would stand in the middle of the station, or of the strip. */
export function openSky({ overpasses }: RouteGenerator, { prova, goal }: Trial, off: number): void {
  const kind = venueKindOf(prova);
  if (kind === 'circuito') return;
  const { before, after } = OPEN_SKY[kind];
  const kept = overpasses.filter((at) => at < goal + off - before || at > goal + off + after);
  overpasses.splice(0, overpasses.length, ...kept);
}

/** The yard's distance while a car at `d` is near it, else −1. */
export function pinFor({ qnGlue: { venue }, online }: Game, d: number): number {
  if (!venue || !online.match?.qn) return -1;
  const yardD = venue.yardD(d);
  return d > yardD - WATCHED.before && d < yardD + WATCHED.after ? yardD : -1;
}

/** The view from the pit on a car that drives past. */
export function watchShot(game: Game, car: Readonly<Vector3>, aspect: number): CameraOverride | null {
  const { venue, cams, kit } = game.qnGlue;
  if (!venue || !cams || !kit.module) return null;
  bendWithRoad(target.copy(car));
  return cams.watch(roadEdge(game, venue, kit.module), target, aspect);
}

function roadEdge(game: Game, venue: VenueSet, { CIRCUIT_EDGE }: VenueKit): number {
  if (venue.kind === 'circuito') return CIRCUIT_EDGE;
  return venue.kind === 'posto' ? edgesAt(game, venue.yardD(0))[0] : venue.slots[0].x - SLOT_TO_EDGE;
}
