/** Turns what the phase says about the rock into positions, sizes and brightness. */
import type { Evento500Scene } from './Evento500Scene';
import { clamp01, easeOutQuad, ROCK } from './goldShapes';
import { emit, type SparkBurst } from './particles';

/**
 * Copies the rock's state in the scene onto its meshes, materials and sprites. `showRock` advances
 * the heartbeat once and hands it to the body, glow, ground, explosion and arrows in turn; the
 * arrows come last because they read the position that the body has just been given. `crackle` is
 * a step of its own that emits sparks and keeps its unspent fraction in the scene.
 */
const UNSEEN_BELOW = 0.01;
const TOP = 190;
const SINKS = 1.6 * 120;
/** The arrows over the rock rise by `bob` metres again and again. */
const ARROWS = { above: 28, bob: 30, pace: 26 } as const;
/**
 * Bursts per second rise from 2.5 to 16.5 as `finale` goes from 0 to 1, with two sparks each.
 */
const CRACKLE = { perS: 2.5, morePerS: 14, sparks: 2, speed: 50, moreSpeed: 80 } as const;

/**
 * Shared by all bursts; `crackle` overwrites its speed before it emits.
 */
const crackling: SparkBurst = { speed: CRACKLE.speed, up: 60, color: [1.4, 1, 0.4], life: 0.8 };

/** The height of the rock's top while it stands. */
export const topOf = ({ grow, pose }: Evento500Scene): number => TOP * grow * pose.burst;

/** The light of veins and rays is never quite steady. */
const flicker = (time: number, calm: boolean): number =>
  calm ? 1 : 0.86 + 0.14 * Math.sin(13.1 * time) * Math.sin(7.3 * time);

/** How far it has gone into the ground. */
export const sunkOf = ({ grow, pose }: Evento500Scene): number => SINKS * pose.sink * grow;

/** `progress` is the leader's way from 500 to 1,000 km and `finale` that of its last fifth, both from 0 to 1. */
export function showRock(scene: Evento500Scene, dt: number, progress: number, finale: number): void {
  // The phase is summed up step by step because its rate changes: `time` multiplied by a growing
  // rate would make the beat jump.
  scene.beat += dt * (1.6 + 7 * finale);
  // The fourth power makes short thumps with long rests: halfway up the sine, 0.5 becomes only
  // 0.06.
  const heartbeat = scene.calm ? 0 : (0.5 + 0.5 * Math.sin(scene.beat)) ** 4;
  const swelling = scene.phase === 'boom' ? clamp01(scene.pt / 0.6) : 0;
  showBody(scene, heartbeat, finale);
  showGlow(scene, heartbeat, swelling, progress, finale);
  showGround(scene);
  showExplosion(scene);
  showArrows(scene, progress);
}

function showBody(scene: Evento500Scene, heartbeat: number, finale: number): void {
  const { rock, pose, time, grow, calm } = scene;
  const wobble = calm ? 0 : 0.035 * finale * Math.sin(9 * time);
  const size = grow * pose.burst * (1 + 0.025 * heartbeat * (0.4 + finale));
  const across = size * (1 + wobble);
  // A `rise` of 0 must not flatten the height to zero, as such a matrix has no inverse. A wobble
  // of 0.035 widens the rock by 3.5% and lowers it by about 2.5%.
  rock.body.scale.set(across, size * Math.max(0.001, pose.rise) * (1 - 0.7 * wobble), across);
  rock.body.position.set(pose.shake * Math.sin(57 * time), -sunkOf(scene), 0.5 * pose.shake * Math.cos(43 * time));
}

/** Towards the end the veins turn white-hot. */
function showGlow(
  { rock, rockMat, pose, phase, time, calm }: Evento500Scene,
  heartbeat: number,
  swelling: number,
  progress: number,
  finale: number,
): void {
  const glow = pose.veinGlow * flicker(time, calm) * (1 + 0.6 * heartbeat);
  const heat = Math.min(1, 0.85 * finale + swelling);
  // Blue gains most: at full heat the factors are 1.6, 2.1 and 4.5.
  rock.veins.material.color.setRGB(glow * (1 + 0.6 * heat), glow * (1 + 1.1 * heat), glow * (1 + 3.5 * heat));
  rockMat.color.setScalar(1 + 0.25 * heartbeat * (0.3 + finale) + 0.6 * swelling);
  rock.halo.scale.setScalar(260 + 120 * progress + 80 * heartbeat);
  rock.halo.material.opacity = phase === 'count' ? 0 : (0.28 + 0.3 * progress + 0.2 * heartbeat) * (1 - pose.sink);
  rock.sky.material.opacity = pose.skyGlow;
}

function showGround({ rock: { fiss, rays }, pose, phase, time, calm }: Evento500Scene): void {
  const counting = phase === 'count';
  fiss.visible = pose.cracks > UNSEEN_BELOW;
  // During the count, `cracks` is taken as at least 0.3, so the reach is never under 0.44.
  const reach = 0.2 + 0.8 * Math.max(pose.cracks, counting ? 0.3 : 0);
  fiss.scale.set(reach, 1, reach);
  fiss.material.opacity = Math.min(1, 1.6 * pose.cracks + (counting ? 0.4 : 0));

  rays.visible = pose.rays > UNSEEN_BELOW;
  rays.material.opacity = 0.75 * pose.rays * flicker(time, calm);
  rays.scale.y = 0.4 + 0.8 * pose.rays;
}

function showExplosion({ rock: { flash, ringH, ringV }, pose }: Evento500Scene): void {
  flash.visible = pose.flash > UNSEEN_BELOW;
  flash.scale.setScalar(pose.flashSize);
  flash.material.opacity = 0.95 * pose.flash;

  ringH.visible = ringV.visible = pose.waves >= 0;
  // Negative `waves` means that no shock wave runs; the hidden rings keep their last size.
  if (pose.waves < 0) return;
  const reach = easeOutQuad(pose.waves);
  ringH.scale.setScalar(40 + 2600 * reach);
  ringV.scale.setScalar(30 + 1500 * reach);
  ringH.material.opacity = 1 - pose.waves;
}

function showArrows(scene: Evento500Scene, progress: number): void {
  const { rock, pose, phase, time, calm } = scene;
  rock.arrows.visible = phase !== 'count' && pose.burst > 0.2 && pose.rise > 0.3;
  // A sawtooth from -15 to 15, which falls back about every 1.15 s; calm holds the middle.
  const bob = calm ? 0 : ((ARROWS.pace * time) % ARROWS.bob) - ARROWS.bob / 2;
  // `rise` is capped at 1, so a rock that overshoots does not lift the arrows.
  const height = topOf(scene) * Math.min(1, pose.rise) + ARROWS.above + bob - sunkOf(scene);
  rock.arrows.position.set(rock.body.position.x, height, 0);
  rock.arrows.scale.setScalar(1.2 + 0.6 * progress);
}

/** Sparks jump off the rock's surface, more of them the nearer the end. */
export function crackle(scene: Evento500Scene, dt: number, finale: number): void {
  const { phase, grow, pose, r } = scene;
  if (phase !== 'live' && phase !== 'emerge') return;
  scene.crackle += dt * (CRACKLE.perS + CRACKLE.morePerS * finale);
  crackling.speed = CRACKLE.speed + CRACKLE.moreSpeed * finale;
  // The fraction left over waits for later steps, so the rate does not depend on the frame rate:
  // at 16.5 per second and 60 frames, a burst comes about every fourth frame.
  for (; scene.crackle >= 1; scene.crackle--) {
    const around = 2 * Math.PI * r();
    // An angle in radians over the ground, from 0.2 to 1.3, which keeps sparks off the foot and
    // the very top.
    const above = 0.2 + 1.1 * r();
    const across = ROCK.across * Math.cos(above) * grow;
    const height = (ROCK.height * Math.sin(above) + ROCK.raised) * grow * pose.rise;
    emit(scene, CRACKLE.sparks, across * Math.cos(around), height, across * Math.sin(around), crackling);
  }
}
