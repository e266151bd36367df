/** Dresses the sky and the roadside for the running event, and lets the season's visitors come at every step. */
import { type ParticleLevel, particleLevel } from '@/render/effects/particles';
import { eventLevel, type QualityTier } from '@/render/quality/gfxOptions';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { resetWorld } from '@/road/world/WorldStreamer';
import type { makeDecor } from '@/scenery/seasons/makeDecor';
import type { DecorRecord, SeasonDecor } from '@/scenery/seasons/SeasonDecor';
import type { VisitContext } from '@/scenery/seasons/visits';
import { type NightChoice, ORDINARY_NIGHT } from '@/scenery/sky/nightCalendar';
import { clearSky, setSkyFlash } from '@/scenery/sky/skyAir';
import { setEventSky } from '@/scenery/sky/skyNight';
import { a11yState } from '@/shell/a11y/a11yState';
import { themedEvent } from '@/shell/launch/currentEvent';
import { playEventSurprise } from '@/sound/cues/sceneCues';
import type { Game } from '../Game';

const PARTICLE_FACTOR: Readonly<Record<ParticleLevel, number>> = { high: 1, medium: 0.7, low: 0.4 };
const PREPARE_LIMIT_MS = 4000;
/** A longer move in one step is a jump to another road, not driving. */
const JUMP_M = 80;

export class SeasonState {
  /** What the calendar chose for tonight, unless a tournament has chosen before it. */
  night = ORDINARY_NIGHT;
  panelSky: NightChoice | null = null;
  decor: SeasonDecor | null = null;
  /** All that the event's sky and its decoration were made from; empty without them. */
  skyKey = '';
  decorKey = '';
  /** Null until the decorations' code has been loaded, which only an event brings about. */
  makeDecor: typeof makeDecor | null = null;
  /** The world distance at the step before. */
  eventPrevD = 0;
  readonly visitCtx: VisitContext = {
    running: false,
    raceTime: 0,
    speed: 0,
    playerX: 0,
    tunnel: 0,
    clearSky: 1,
    calm: false,
    cars: [],
    siren: false,
  };
}

/** Answers whether something changed: the world must then be reset, for its chunks to follow. */
export function applyEventScene(game: Game): boolean {
  const { season, env, graphics } = game;
  const event = themedEvent();
  const sky = event?.theme.sky ?? null;
  const level = eventLevel();
  const record = level && event?.theme.decor;
  const particleFactor = PARTICLE_FACTOR[particleLevel()];

  const skyKey = sky ? JSON.stringify([event?.id, sky]) : '';
  const skyChanged = skyKey !== season.skyKey;
  season.skyKey = skyKey;
  if (skyChanged) setEventSky(env, sky);

  const decorKey = record ? JSON.stringify([event?.id, level, particleFactor, graphics.micro, record]) : '';
  if (decorKey === season.decorKey) return skyChanged;
  season.decorKey = decorKey;
  takeDownDecor(game);
  if (record) putUpDecor(game, record, level, particleFactor);
  return true;
}

/** For changes between runs. During one, the road keeps what it has until the next is laid. */
export function refreshEventScene(game: Game): void {
  if (game.state === 'menu' && applyEventScene(game)) resetWorld(game.world, game.route);
}

function takeDownDecor({ season, world, env }: Game): void {
  season.decor?.dispose();
  season.decor = world.decor = null;
  setSkyFlash(env, 0);
}

function putUpDecor(game: Game, record: DecorRecord, level: QualityTier, particleFactor: number): void {
  const { season, world, scene, renderer, graphics } = game;
  if (!season.makeDecor) {
    season.decorKey = '';
    loadDecorations(game).catch(warn);
    return;
  }
  try {
    const decor = season.makeDecor(record, level, particleFactor, graphics.micro);
    if (!decor) return;
    season.decor = world.decor = decor;
    season.eventPrevD = game.worldDistance;
    scene.add(decor.fx, decor.extra);
    prepareObject(renderer, decor.warm(), PREPARE_LIMIT_MS).catch(warn);
    decor.prebuild?.(() => game.state === 'menu');
  } catch (error) {
    warn(error);
    takeDownDecor(game);
  }
}

async function loadDecorations(game: Game): Promise<void> {
  game.season.makeDecor = (await import('@/scenery/seasons/makeDecor')).makeDecor;
  refreshEventScene(game);
}

/** A road without its decoration is still a road. */
function warn(error: unknown): void {
  console.warn('[evento] enfeites', error);
}

function eventVisitCtx(game: Game): VisitContext {
  const { season, state, run, player, zone, traffic, police, chase } = game;
  const ctx = season.visitCtx;
  ctx.running = state === 'running';
  ctx.raceTime = run.raceTime;
  ctx.speed = player.speed;
  ctx.playerX = player.x;
  ctx.tunnel = zone.tunnelK;
  ctx.clearSky = clearSky(game.env);
  ctx.calm = a11yState.photo || a11yState.reduceMotion;
  ctx.cars = traffic.cars;
  ctx.siren = police.status === 'pursuit' || police.status === 'arrest' || chase.active;
  return ctx;
}

/** After the road has moved, and before the sky is painted. */
export function stepEventDecor(game: Game): void {
  const { season, tick, worldDistance } = game;
  if (!season.decor) return;
  const movedM = worldDistance - season.eventPrevD;
  const delta = Math.abs(movedM) < JUMP_M ? movedM : 0;
  season.eventPrevD = worldDistance;

  const ctx = eventVisitCtx(game);
  const surprise = season.decor.visit(tick.dt, delta, ctx);
  if (surprise) playEventSurprise(game.audio, surprise);
  setSkyFlash(game.env, season.decor.update(tick.dt, delta, ctx.tunnel, ctx.calm));
}
