/**
 * The event as a play in five acts: three seconds are counted, the rock breaks out of the ground, it stands and grows,
 * and in the end it explodes or crumbles. In every step the act says how the rock is to look, and when the next begins.
 */
import { tr } from '@/shell/text/texts';
import { E5_RUN } from '../event500Records';
import { sproutTo } from './crystals';
import { play } from './cues';
import type { Evento500Scene } from './Evento500Scene';
import { clamp01, E5_SCENE, easeOutQuad, overshootEase } from './goldShapes';
import { showBanner } from './overlay';
import { dropStones, emit, puff, rocks } from './particles';

export type ScenePhase = 'off' | 'count' | 'emerge' | 'live' | 'boom' | 'crumble';

/** In seconds of a phase. */
const COUNT = { everyS: 0.8, digits: 3 } as const;
const BOOM = { explodesAt: 0.6, gone: 0.35, waves: 3.2, ends: 4.6 } as const;
const CRUMBLE = { sinksFor: 2.8, stonesFor: 1.8, stonesPerS: 14, ends: 4.2 } as const;
/** The rock swells in slow motion, and time comes back while it flies apart. */
const SLOW_MOTION = [
  { until: 0.6, rate: 0.4 },
  { until: 1.3, rate: 0.6 },
] as const;

const EMERGENCE = {
  stones: { speed: 120, up: 300, size: 9 },
  stoneShare: 0.75,
  sparks: { full: 140, low: 60 },
  burst: { speed: 220, up: 200, color: [1.35, 0.95, 0.35], life: 1.6, spread: 4 },
} as const;
const EXPLOSION = {
  stones: { speed: 420, up: 320, size: 12 },
  sparks: { full: 220, low: 90 },
  burst: { speed: 520, up: 160, color: [1.5, 1.1, 0.45], life: 2.4, spread: 6 },
} as const;
const FALLING_STONE = { speed: 50, up: 30, size: 8 } as const;

/** How the rock is to look in one step. */
export class RockPose {
  /** From 0, flat in the ground, to 1, with an overshoot. */
  rise = 1;
  /** In metres. */
  shake = 0;
  /** Its size while it swells and flies apart. */
  burst = 1;
  /** From 0 to 1, gone into the ground. */
  sink = 0;
  skyGlow = 0;
  veinGlow = 0;
  cracks = 0;
  rays = 0;
  flash = 0;
  flashSize = 0;
  /** How far the shock waves have come, from 0 to 1; before and after they are not seen. */
  waves = -1;
  labelShake = 0;
  /** Nothing more will come. */
  finished = false;
}

const PHASES = { count, emerge, live, boom, crumble } as const;

/** `progress` is the leader's way from 500 to 1,000 km, from 0 to 1. */
export function playPhase(scene: Evento500Scene, dt: number, progress: number): void {
  const { pose, phase, calm } = scene;
  pose.rise = pose.burst = 1;
  pose.shake = pose.sink = pose.cracks = pose.rays = pose.flash = pose.flashSize = pose.labelShake = 0;
  pose.skyGlow = 0.16 + 0.12 * progress;
  pose.veinGlow = 1.1 + 0.9 * progress;
  pose.waves = -1;
  pose.finished = false;
  if (phase !== 'off') PHASES[phase](scene, dt, progress);
  if (calm) pose.shake = pose.flash = pose.labelShake = 0;
}

export function go(scene: Evento500Scene, phase: ScenePhase): void {
  scene.phase = phase;
  scene.pt = 0;
  scene.boomed = false;
  if (phase === 'boom') sproutTo(scene, E5_RUN.toM, 'quietly');
}

/** The seconds that pass in the event within `dt`. */
export function phaseTime({ phase, pt }: Evento500Scene, dt: number): number {
  if (phase !== 'boom') return dt;
  for (const { until, rate } of SLOW_MOTION) if (pt < until) return dt * rate;
  return dt;
}

/** 3, 2 and 1 while it is counted, else 0. */
export function countedDigit({ phase, pt }: Evento500Scene): number {
  return phase === 'count' ? COUNT.digits - Math.min(COUNT.digits - 1, Math.floor(pt / COUNT.everyS)) : 0;
}

/** The first step of an act, or of the explosion, in which this is asked. */
function isFirstStep(scene: Evento500Scene): boolean {
  const first = !scene.boomed;
  scene.boomed = true;
  return first;
}

function count(scene: Evento500Scene): void {
  const { pose, pt, time, calm } = scene;
  if (scene.tickN < COUNT.digits && Math.floor(pt / COUNT.everyS) >= scene.tickN) {
    scene.tickN++;
    play(scene, 'tick');
  }
  const counted = pt / E5_SCENE.countS;
  pose.rise = 0;
  pose.skyGlow = 0.08 + 0.3 * counted;
  pose.cracks = 0.25 * counted * (0.7 + (calm ? 0 : 0.3 * Math.sin(20 * time)));
  if (pt >= E5_SCENE.countS) go(scene, 'emerge');
}

function emerge(scene: Evento500Scene, _dt: number, progress: number): void {
  const { pose, pt } = scene;
  if (isFirstStep(scene)) breakGround(scene);
  const risen = clamp01((pt - 0.25) / 2.2);
  pose.rise = overshootEase(risen);
  pose.shake = pt > 0.25 ? 5 * (1 - risen) : 0;
  pose.labelShake = 7 * (1 - clamp01(pt / 2.4));
  pose.cracks = easeOutQuad(clamp01(pt / 0.6)) * (1 - clamp01((pt - 2.4) / 1.2));
  pose.rays = clamp01(pt / 0.35) * (1 - clamp01((pt - 2.2) / 1.2));
  pose.flash = Math.max(0, 1 - pt / 0.7);
  pose.flashSize = 120 + 900 * easeOutQuad(clamp01(pt / 0.7));
  pose.skyGlow = 0.38 + 0.3 * Math.max(0, 1 - pt / 2) + 0.12 * progress;
  pose.veinGlow += 2.4 * (1 - clamp01(pt / 3));
  if (pt > 1.5) sproutTo(scene, scene.lastD, 'quietly');
  if (pt >= E5_SCENE.emergeS) go(scene, 'live');
}

function breakGround(scene: Evento500Scene): void {
  const { particles, low, lastN, r } = scene;
  for (const cue of ['go', 'crack', 'rumble'] as const) play(scene, cue);
  rocks(scene, Math.round(EMERGENCE.stoneShare * particles.deb.length), 0, 4, 0, EMERGENCE.stones);
  emit(scene, low ? EMERGENCE.sparks.low : EMERGENCE.sparks.full, 0, 6, 0, EMERGENCE.burst);
  for (const _ of particles.dust) puff(scene, (r() - 0.5) * 160, 10, (r() - 0.5) * 60, 150, 2.6, 18);
  showBanner(scene.overlay, tr('e5.banner', { n: lastN }));
}

function live(scene: Evento500Scene): void {
  sproutTo(scene, scene.lastD, 'loudly');
}

function boom(scene: Evento500Scene): void {
  const { pose, pt } = scene;
  const swollen = clamp01(pt / BOOM.explodesAt);
  const age = pt - BOOM.explodesAt;
  pose.veinGlow = 4 + 4 * swollen;
  if (age < 0) {
    pose.burst = 1 + 0.4 * swollen ** 2;
    pose.shake = 6 * swollen;
    pose.skyGlow = 0.35 + 0.5 * swollen;
    pose.rays = swollen;
    return;
  }
  if (isFirstStep(scene)) explode(scene);
  pose.burst = Math.max(0, 1.4 * (1 - age / BOOM.gone));
  pose.flash = Math.max(0, 1 - age / 1.1);
  pose.flashSize = 200 + 2600 * easeOutQuad(clamp01(age / 1.1));
  pose.waves = age < BOOM.waves ? age / BOOM.waves : -1;
  pose.rays = Math.max(0, 1.2 - age / 1.4);
  pose.skyGlow = 0.95 * Math.max(0, 1 - age / 4.2);
  pose.labelShake = 9 * Math.max(0, 1 - age / 1.2);
  pose.finished = age > BOOM.ends;
}

function explode(scene: Evento500Scene): void {
  const { particles, low, grow, lastN, r } = scene;
  play(scene, 'boom');
  dropStones(particles);
  rocks(scene, particles.deb.length, 0, 80 * grow, 0, EXPLOSION.stones);
  emit(scene, low ? EXPLOSION.sparks.low : EXPLOSION.sparks.full, 0, 90 * grow, 0, EXPLOSION.burst);
  for (const _ of particles.dust) puff(scene, (r() - 0.5) * 260, 40 + 120 * r(), (r() - 0.5) * 80, 260, 3.4, 30);
  showBanner(scene.overlay, tr('e5.climax', { n: lastN }));
}

function crumble(scene: Evento500Scene, dt: number): void {
  const { pose, pt, grow, particles, r } = scene;
  if (isFirstStep(scene)) {
    play(scene, 'crumble');
    for (const _ of particles.dust) puff(scene, (r() - 0.5) * 180, 6, (r() - 0.5) * 60, 170, 3, 10);
  }
  const gone = clamp01(pt / CRUMBLE.sinksFor);
  pose.sink = gone ** 2;
  pose.shake = 4 * (1 - gone);
  pose.veinGlow *= 1 - gone;
  pose.skyGlow *= 1 - gone;
  if (pt < CRUMBLE.stonesFor && r() < CRUMBLE.stonesPerS * dt) {
    const height = (40 + 50 * r()) * grow * (1 - pose.sink);
    rocks(scene, 1, (r() - 0.5) * 100 * grow, height, (r() - 0.5) * 40, FALLING_STONE);
  }
  pose.finished = pt > CRUMBLE.ends;
}
