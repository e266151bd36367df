/**
 * Decides what belongs to one place of the route and so cannot be part of a template: overpasses, portals, gantries
 * and signs. The same plan feeds two sinks: one builds a chunk's specials, one only gets their sign textures ready.
 */
import type { Group, Object3D } from 'three';
import type { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { BIOMES } from '@/road/route/biomeTable';
import { INTERCHANGE_PREFIX } from '@/road/route/highwayThemes';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { SIGN_CELL } from '@/scenery/kit/signAtlas';
import type { SignSpec } from '@/scenery/signs/signCache';
import type { GuideSignText } from '@/scenery/signs/signPainters';
import { CHUNK_LENGTH, type RouteSegment, type Side } from '@/track/routeModel';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { cloverleaf } from './cloverleaf';
import {
  type Chevron,
  gantry,
  LIGHTS_ON_TEXT,
  overpass,
  portal,
  roadside,
  roundPost,
  type Spot,
  sharedSign,
  warnSign,
} from './specialBuilders';

export interface SpecialSink {
  /** `openSide` has no abutment, because a cloverleaf runs there; 0 for neither. */
  overpass(spot: Spot, openSide: number): void;
  gantry(spot: Spot, text: GuideSignText): void;
  roadside(spot: Spot, text: GuideSignText): void;
  shared(chevron: Chevron): void;
  warn(spot: Spot, side: Side, cell: number): void;
  /** An entrance has a label; an exit has ''. */
  portal(spot: Spot, label: string): void;
  round(spot: Spot, kind: 'unlimited' | 'limit', text: string): void;
  clover(spot: Spot, side: Side): void;
}

/** Where things stand, in metres from the start of their highway or zone. */
const AT = {
  highwayGantry: 108,
  entrySign: -60,
  tunnelSign: -400,
  deepTunnelSign: -600,
  limitPost: 10,
  interchangeGantry: -900,
  interchangeExit: -250,
  cloverleaf: 144,
  /** An overpass between these two stands over the cloverleaf. */
  cloverleafSpan: [132, 234],
} as const;
/** No sign stands further than this from the zone that it announces. */
const ZONE_REACH_M = 1200;
const SHOULDER_WARNINGS = [
  [300, SIGN_CELL.warn300],
  [150, SIGN_CELL.warn150],
] as const;

/** One chunk of one route. */
class Plan {
  constructor(
    readonly route: RouteGenerator,
    readonly start: number,
    readonly sink: SpecialSink,
  ) {}

  holds(d: number): boolean {
    return d >= this.start && d < this.start + CHUNK_LENGTH;
  }

  /** The place of something beside one edge. */
  beside(d: number, side: number): Spot {
    return { edge: ROAD_HALF_WIDTH + this.route.shoulderAt(d, side), z: this.start - d };
  }

  /** Hands over the place of something that spans the road, if that distance lies in this chunk. */
  across(d: number, place: (spot: Spot) => void): void {
    if (!this.holds(d)) return;
    const { route } = this;
    // A plain zone's own shoulder counts even in its taper; only a profile or a fork can make the road wider.
    const shoulder = route.segmentAt(d).prof ? 0 : route.segmentAt(d).shoulder;
    const widest = Math.max(this.beside(d, -1).edge, this.beside(d, 1).edge, ROAD_HALF_WIDTH + shoulder);
    place({ edge: widest, z: this.start - d });
  }

  gantry(d: number, l1: string, l2: string, arrow: string): void {
    this.across(d, (spot) => this.sink.gantry(spot, { l1, l2, arrow }));
  }

  roadside(d: number, l1: string, l2: string, arrow = ''): void {
    this.across(d, (spot) => this.sink.roadside(spot, { l1, l2, arrow }));
  }
}

/** Tells the sink what stands in the chunk that starts at `start`. */
export function planSpecials(route: RouteGenerator, start: number, sink: SpecialSink): void {
  const plan = new Plan(route, start, sink);
  planOverpasses(plan);
  for (const highway of route.highways) {
    plan.gantry(highway.start + AT.highwayGantry, highway.name.toUpperCase(), `Trecho ${highway.index + 1}`, 'up');
  }
  planCurveSigns(plan);
  planShoulderEnds(plan);
  const last = route.indexAt(start + CHUNK_LENGTH + ZONE_REACH_M);
  for (let index = route.indexAt(start - ZONE_REACH_M); index <= last; index++) planZone(plan, index);
}

function planOverpasses(plan: Plan): void {
  for (const d of plan.route.overpasses) {
    plan.across(d, (spot) => {
      const seg = plan.route.segmentAt(d);
      if (seg.type === 'city') return;
      const [from, to] = AT.cloverleafSpan;
      const overCloverleaf = seg.type === 'interchange' && d > seg.start + from && d < seg.start + to;
      plan.sink.overpass(spot, overCloverleaf ? outsideOfCurve(seg) : 0);
    });
  }
}

function planCurveSigns(plan: Plan): void {
  for (const { d, side, turn } of plan.route.curveSigns) {
    if (!plan.holds(d)) continue;
    const { edge, z } = plan.beside(d, side);
    plan.sink.shared({ x: side * (edge + 1.6), z, pointsRight: turn > 0, postHeight: 1.2 });
  }
}

function planShoulderEnds(plan: Plan): void {
  for (const { d, side, old } of plan.route.squeezes) {
    const justAfter = d + CHUNK_LENGTH + 3;
    if (old && plan.holds(justAfter)) {
      const { edge, z } = plan.beside(justAfter, side);
      plan.sink.shared({ x: side * (edge + 0.9), z, pointsRight: side < 0, postHeight: 1.4 });
    }
    for (const [before, cell] of SHOULDER_WARNINGS) {
      if (plan.holds(d - before)) plan.sink.warn(plan.beside(d - before, side), side, cell);
    }
  }
}

function planZone(plan: Plan, index: number): void {
  const { route, sink } = plan;
  const seg = route.segments[index];
  const { start, end } = seg;
  if (index > 0) planBiomeEntry(plan, seg, route.segments[index - 1]);
  switch (seg.type) {
    case 'tunnel':
      if (seg.biome === 'tunel') planDeepTunnel(plan, index);
      else planTunnel(plan, seg);
      break;
    case 'autobahn':
      plan.across(start + AT.limitPost, (spot) => sink.round(spot, 'unlimited', 'SEM LIMITE'));
      plan.across(end - AT.limitPost, (spot) => sink.round(spot, 'limit', 'FIM'));
      break;
    case 'city':
      plan.roadside(start + AT.entrySign, 'CENTRO', '', 'up');
      break;
    case 'beach':
      plan.roadside(start + AT.entrySign, 'ORLA', route.highwayAt(start).name);
      break;
    case 'interchange':
      planInterchange(plan, seg);
      break;
    case 'open':
    case 'viaduct':
    case 'biome':
      break;
  }
}

function planBiomeEntry(plan: Plan, { biome, tg, start, label }: RouteSegment, before: RouteSegment): void {
  if (!biome || (biome === before.biome && tg === before.tg)) return;
  const [name, detail] =
    tg === undefined ? [BIOMES[biome].name, plan.route.highwayAt(start).name] : [label, 'PISTA SIMPLES'];
  plan.roadside(start + AT.entrySign, name.toUpperCase(), detail, 'up');
}

function planTunnel(plan: Plan, { start, end, label }: RouteSegment): void {
  const name = label.toUpperCase();
  plan.roadside(start + AT.tunnelSign, name, lengthText(end - start));
  plan.across(start, (spot) => plan.sink.portal(spot, name));
  plan.across(end - 0.01, (spot) => plan.sink.portal(spot, ''));
}

/** A deep tunnel is several segments under one sign, and its biome builds its portals. */
function planDeepTunnel(plan: Plan, index: number): void {
  const { segments } = plan.route;
  if (segments[index - 1]?.type === 'tunnel') return;
  let last = index;
  while (segments[last + 1]?.type === 'tunnel' && segments[last + 1].biome === 'tunel') last++;
  const { start, label } = segments[index];
  plan.roadside(start + AT.deepTunnelSign, label.toUpperCase(), lengthText(segments[last].end - start));
}

function planInterchange(plan: Plan, seg: RouteSegment): void {
  const name = seg.label.replace(INTERCHANGE_PREFIX, '');
  plan.gantry(seg.start + AT.interchangeGantry, 'RETORNO', name, 'uturn');
  plan.gantry(seg.start + AT.interchangeExit, name, `${-AT.interchangeExit} m`, seg.curve > 0 ? 'right' : 'left');
  plan.across(seg.start + AT.cloverleaf, (spot) => plan.sink.clover(spot, outsideOfCurve(seg)));
}

function outsideOfCurve(seg: RouteSegment): Side {
  return seg.curve > 0 ? -1 : 1;
}

function lengthText(metres: number): string {
  return `${Math.round(metres / 10) * 10} m`;
}

/** Turns each special into a step that builds it into the chunk, so that a chunk can be assembled over frames. */
export function buildSink(kit: WorldMaterials, chunk: Group, steps: (() => void)[]): SpecialSink {
  const later =
    <Args extends unknown[]>(build: (kit: WorldMaterials, ...args: Args) => Object3D) =>
    (...args: Args) =>
      steps.push(() => chunk.add(build(kit, ...args)));
  return {
    overpass: later(overpass),
    gantry: later(gantry),
    roadside: later(roadside),
    shared: later(sharedSign),
    warn: later(warnSign),
    portal: later(portal),
    round: later(roundPost),
    clover: later(cloverleaf),
  };
}

/** Queues the sign textures that the specials will need. */
export function signSink(queue: SignSpec[]): SpecialSink {
  const guide = (_spot: Spot, text: GuideSignText) => queue.push({ k: 'g', ...text });
  const unsigned = () => undefined;
  return {
    gantry: guide,
    roadside: guide,
    portal: (spot, label) => label && guide(spot, { l1: label, l2: LIGHTS_ON_TEXT, arrow: '' }),
    round: (_spot, kind, text) => queue.push({ k: 'r', kind }, { k: 'c', text }),
    overpass: unsigned,
    shared: unsigned,
    warn: unsigned,
    clover: unsigned,
  };
}
