/**
 * Decides when the police helicopter comes and when it gives up, and now and then flies one through the run behind
 * the menu. The game loads this module late, and so reaches it through the director's methods alone.
 */
import type { Object3D, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { drawWithin } from '@/base/seededGenerators';
import { a11yState } from '@/shell/a11y/a11yState';
import type { HeliSound } from '@/sound/world/worldVoices';
import { POLICE_TUNING } from '@/track/tuning';
import { endHover, setMode } from './flightModes';
import { HEAT_TUNING, HeatMeter, type HeatScene, HeatSources, isChased, provocation, rememberTick } from './HeatMeter';
import { HeliAirspace } from './HeliAirspace';
import { heliRandom, spawnFlight, spawnMenuFlight } from './HeliFlight';
import {
  type HeliScene,
  HeliUnit,
  hideUnit,
  isUnitGone,
  sendUnitAway,
  showUnit,
  unitSound,
  updateUnit,
} from './HeliUnit';
import { heliLightBar, heliMaterials } from './heliModel';
import { type HuntedCar, OtherHelis, updateOthers } from './OtherHelis';

export type HeliPhase = 'none' | 'inbound' | 'active' | 'leaving';
/** The helicopter has arrived, it has lost the car in a tunnel, or the heat has run out. */
export type HeliNews = 'come' | 'lost' | 'gaveUp';
export type HeliChipKind = 'heat' | 'inbound' | 'active';

/** What the director watches, and the ways in which it reaches the player. */
export interface HeliHost {
  readonly world: HeatScene & HeliScene & HeliAirspace['road'];
  readonly scene: Object3D;
  prepare(object: Object3D): Promise<void>;
  announce(news: HeliNews): void;
  /** `fill` runs from 0 to 1. */
  showChip(kind: HeliChipKind | null, fill: number): void;
  sound(slot: number, sound: HeliSound | null): void;
  /** `flyBy`: it has just passed right overhead. */
  shake(amount: number, flyBy: boolean): void;
}

export interface HeliContext {
  /**
   * `ending` is a crash or an arrest, and in `over` the road goes on after the run. `menu` only while the run behind the
   * menu has room for a helicopter.
   */
  stage: 'off' | 'menu' | 'running' | 'ending' | 'over' | 'paused';
  /** Whether this run may bring one. One that has come already leaves in its own time. */
  allowed: boolean;
  /** How far the car is inside a tunnel, 0 to 1. */
  tunnel: number;
  /** The run's count. */
  nearMisses: number;
  /** The rotor's volume behind the menu. */
  menuSound: number;
  /** The low graphics tier. */
  lite: boolean;
  /** In a match, the others' cars that have a helicopter over them and may show it. */
  others: readonly HuntedCar[] | null;
}

/** The menu's helicopter, for the camera that films it. */
export interface HeliView {
  pos: Vector3;
  light: number;
  watching: boolean;
  /** Its direction along the road; 0 while it circles. */
  dirZ: number;
  inbound: boolean;
  leaving: boolean;
}

const SLOT = { race: 0, others: 1, menu: 2 } as const;
const TUNNEL = { noMenuFlight: 0.2, noLaunch: 0.3, hides: 0.5 } as const;
const HUNT = { fromBehindChance: 0.3, hovers: 3.5, chipFromHeat: 30 } as const;
const DOWNWASH = { withinM: 26, perSecond: 3.2, flyBy: 0.85 } as const;
/** What the player feels and hears of somebody else's helicopter. */
const FROM_OTHERS = { shake: 0.5, level: 0.55 } as const;
/** The others are told how hot it is in these steps. */
const HUNT_LEVEL = { heatPerStep: 20, most: 3 } as const;
/** Close to the camera the lights are dimmed, or their bloom would hide the helicopter. */
const GLARE = { fromM: 8, overM: 45, least: 0.3 } as const;
/** Its stay runs only while it is within `nearM`. */
const VISIT = {
  first: 6,
  every: [8, 22],
  stay: [10, 15],
  most: 32,
  nearM: 200,
  passChance: 0.55,
  lowChance: 0.25,
} as const;

export class HeliDirector {
  phase: HeliPhase = 'none';
  readonly heat = new HeatMeter();
  readonly sources = new HeatSources();
  time = 0;
  /** Seconds over a car whose run has ended. */
  hoverT = 0;

  /** The one helicopter, which serves the race and the menu in turn; `warmDone` once its shaders are compiled. */
  unit: HeliUnit | null = null;
  warmDone = false;
  readonly air: HeliAirspace;
  /** Those over the cars of other players. */
  readonly others: OtherHelis;

  /** Behind the menu: whether it flies, and the seconds until its next visit, left of its stay and since it came. */
  visiting = false;
  menuWait: number = VISIT.first;
  menuStay = 0;
  menuLife = 0;
  readonly menuRng = heliRandom();
  private view: HeliView | null = null;

  constructor(readonly host: HeliHost) {
    this.air = new HeliAirspace(host.world);
    this.others = new OtherHelis(host.scene, host.world);
  }

  /** The helicopter is after the player. */
  get hunting(): boolean {
    return this.phase === 'inbound' || this.phase === 'active';
  }

  /** How hard it is after the player, 0 to 3. */
  get huntLevel(): number {
    if (!this.hunting) return 0;
    return clamp(1 + Math.floor((this.heat.value - HEAT_TUNING.heliAt) / HUNT_LEVEL.heatPerStep), 1, HUNT_LEVEL.most);
  }

  /** The helicopter is in the air, in a race or behind the menu. */
  get busy(): boolean {
    return this.phase !== 'none' || this.visiting;
  }

  /** Once a step, after the camera has moved. */
  update(dt: number, context: HeliContext): void {
    const { stage } = context;
    const unit = unitFor(this, context.lite);
    if (stage !== 'menu' && this.visiting) endVisit(this, unit);
    if (stage === 'paused') {
      this.host.sound(SLOT.race, null);
      this.host.sound(SLOT.others, null);
      return;
    }
    this.time += dt;
    if (stage === 'off' || stage === 'menu') hardReset(this, unit);
    else updateRace(this, unit, dt, context);
    if (stage === 'menu') updateVisit(this, unit, dt, context);
    showOthers(this, dt, context);
    if (stage !== 'menu') blinkNearest(this, unit);
    rememberTick(this.sources, this.host.world, context.nearMisses);
    this.host.world.police.spotter = this.hunting;
    paintChip(this, stage === 'running' && context.allowed);
  }

  /** The helicopter takes off in the next running step. */
  summon(): void {
    this.heat.cooldown = 0;
    this.heat.value = Math.max(this.heat.value, HEAT_TUNING.heliAt);
  }

  /** Where it is, while it flies over a race. */
  ownPos(): Vector3 | null {
    return this.phase === 'none' ? null : (this.unit?.flight.p ?? null);
  }

  /** The record is reused by the next call. */
  menuView(): HeliView | null {
    if (!this.visiting || !this.unit) return null;
    const { flight, beam, lightK, lightOn } = this.unit;
    this.view ??= { pos: flight.p, light: 0, watching: false, dirZ: 0, inbound: true, leaving: false };
    const { view } = this;
    view.pos = flight.p;
    view.light = lightK;
    view.watching = beam.watchLeft > 0;
    view.dirZ = flight.menuDirZ;
    view.inbound = flight.mode === 'inbound';
    view.leaving = !lightOn;
    return view;
  }
}

/** Builds the helicopter, and again for another tier once it is on the ground. It waits hidden while it compiles. */
function unitFor(director: HeliDirector, lite: boolean): HeliUnit {
  const { host, unit: old } = director;
  if (old && (old.lite === lite || director.busy)) return old;
  if (old) {
    host.scene.remove(old.model.root, old.light.group);
    old.light.dispose();
  }
  const unit = new HeliUnit(director.air, lite);
  host.scene.add(unit.model.root, unit.light.group);
  director.unit = unit;
  void warm(director, unit);
  return unit;
}

async function warm(director: HeliDirector, { model, light }: HeliUnit): Promise<void> {
  director.warmDone = false;
  try {
    // Both at once: the start of a run finishes only what has been asked for by then.
    await Promise.all([director.host.prepare(model.root), director.host.prepare(light.group)]);
  } catch (error) {
    console.warn('[aquecimento]', error);
  }
  director.warmDone = true;
}

function land(director: HeliDirector, unit: HeliUnit, slot: number): void {
  hideUnit(unit);
  director.host.sound(slot, null);
  director.phase = 'none';
}

function hardReset(director: HeliDirector, unit: HeliUnit): void {
  if (director.phase !== 'none') land(director, unit, SLOT.race);
  // The summary's backdrop gives the scene back as it found it, which may be with the helicopter still showing.
  if (!director.visiting) hideUnit(unit);
  director.heat.clear(0);
  director.sources.lastBlitz = -1;
}

function updateRace(director: HeliDirector, unit: HeliUnit, dt: number, context: HeliContext): void {
  const { heat, host } = director;
  if (context.stage === 'running' && context.allowed) {
    heat.add(provocation(director.sources, host.world, context.nearMisses, dt));
    const due = heat.value >= HEAT_TUNING.heliAt && heat.cooldown <= 0;
    if (director.phase === 'none' && due && context.tunnel < TUNNEL.noLaunch) launch(director, unit);
  }
  heat.decay(dt, isChased(host.world), director.hunting);
  if (director.phase === 'none') return;

  if (director.phase === 'inbound' && unit.flight.mode !== 'inbound') arrive(director, context);
  if (director.hunting && !keepsHunting(director, unit, dt, context)) {
    director.phase = 'leaving';
    sendUnitAway(unit);
  }
  updateUnit(unit, dt, director.time, host.world, context.tunnel);
  host.sound(SLOT.race, unitSound(unit, host.world.rig.camera, 1));
  blowOnCamera(host, unit, dt);
  if (isUnitGone(unit)) land(director, unit, SLOT.race);
}

function launch(director: HeliDirector, unit: HeliUnit): void {
  spawnFlight(unit.flight, director.host.world.player, unit.flight.rng() < HUNT.fromBehindChance);
  showUnit(unit);
  director.phase = 'inbound';
}

function arrive(director: HeliDirector, { stage }: HeliContext): void {
  const { heat, host } = director;
  const { police } = host.world;
  director.phase = 'active';
  heat.value = Math.max(heat.value, HEAT_TUNING.heliFloor);
  if (police.status === 'pursuit') police.pursuitLength += POLICE_TUNING.heliExtraTime;
  if (stage === 'running') host.announce('come');
}

function keepsHunting(director: HeliDirector, { flight }: HeliUnit, dt: number, context: HeliContext): boolean {
  const { heat, host } = director;
  const hidden = context.tunnel > TUNNEL.hides;
  if (hidden) heat.clear();
  if (heat.value <= 0) {
    if (context.stage === 'running') host.announce(hidden ? 'lost' : 'gaveUp');
    return false;
  }
  if (context.stage === 'ending') {
    setMode(flight, 'hover');
    director.hoverT += dt;
    return director.hoverT <= HUNT.hovers;
  }
  endHover(flight);
  director.hoverT = 0;
  return context.stage === 'running';
}

function showOthers({ others, host, time }: HeliDirector, dt: number, context: HeliContext): void {
  const { world } = host;
  updateOthers(others, dt, time, context.others, context.tunnel, context.lite);
  const { nearest } = others;
  host.sound(SLOT.others, nearest && unitSound(nearest, world.rig.camera, FROM_OTHERS.level));
  if (nearest) blowOnCamera(host, nearest, dt);
}

function blowOnCamera(host: HeliHost, { dist, closest, flight }: HeliUnit, dt: number): void {
  const amount = dt * DOWNWASH.perSecond * Math.max(0, 1 - dist / DOWNWASH.withinM) ** 2 + DOWNWASH.flyBy * closest;
  if (amount > 0) host.shake(flight.simple ? FROM_OTHERS.shake * amount : amount, closest > 0 && !flight.simple);
}

/** All helicopters share their lights. */
function blinkNearest({ phase, others: { nearest }, time }: HeliDirector, unit: HeliUnit): void {
  const own = phase === 'none' ? Infinity : unit.dist;
  const distanceM = Math.min(own, nearest?.dist ?? Infinity);
  if (distanceM < Infinity) blink(time, distanceM, a11yState.photo);
}

function blink(time: number, distanceM: number, calm: boolean): void {
  heliLightBar(time, calm, calm || a11yState.reduceMotion);
  const { giro, beacon, strobe } = heliMaterials();
  const dim = clamp((distanceM - GLARE.fromM) / GLARE.overM, GLARE.least, 1);
  giro.multiplyScalar(dim);
  beacon.multiplyScalar(dim);
  strobe.multiplyScalar(dim);
}

function paintChip({ phase, heat, host }: HeliDirector, shown: boolean): void {
  const warming = phase === 'none' && heat.value >= HUNT.chipFromHeat && heat.cooldown <= 0;
  if (shown && phase === 'inbound') host.showChip('inbound', 0);
  else if (shown && phase === 'active') host.showChip('active', Math.min(1, heat.value / HEAT_TUNING.heliFloor));
  else if (shown && warming) host.showChip('heat', Math.min(1, heat.value / HEAT_TUNING.heliAt));
  else host.showChip(null, 0);
}

function updateVisit(director: HeliDirector, unit: HeliUnit, dt: number, context: HeliContext): void {
  const { host } = director;
  if (!director.visiting) {
    director.menuWait -= dt;
    if (director.menuWait > 0 || !director.warmDone || context.tunnel > TUNNEL.noMenuFlight || dt <= 0) return;
    beginVisit(director, unit);
  }
  const { p } = unit.flight;
  director.menuLife += dt;
  if (Math.hypot(p.x - host.world.player.x, p.z) < VISIT.nearM) director.menuStay -= dt;
  if (director.menuStay <= 0 || director.menuLife > VISIT.most || context.tunnel > TUNNEL.hides) sendUnitAway(unit);

  updateUnit(unit, dt, director.time, host.world, context.tunnel);
  host.sound(SLOT.menu, unitSound(unit, host.world.rig.camera, context.menuSound));
  blink(director.time, unit.dist, a11yState.photo || a11yState.reduceMotion);
  if (isUnitGone(unit)) endVisit(director, unit);
}

function beginVisit(director: HeliDirector, unit: HeliUnit): void {
  const { menuRng } = director;
  const kind = menuRng() < VISIT.passChance ? 'pass' : 'orbit';
  const low = menuRng() < VISIT.lowChance && !unit.lite && !a11yState.reduceMotion;
  spawnMenuFlight(unit.flight, director.host.world.player, kind, low);
  showUnit(unit);
  director.visiting = true;
  director.menuStay = drawWithin(menuRng, VISIT.stay);
  director.menuLife = 0;
}

function endVisit(director: HeliDirector, unit: HeliUnit): void {
  land(director, unit, SLOT.menu);
  director.visiting = false;
  director.menuWait = drawWithin(director.menuRng, VISIT.every);
}
