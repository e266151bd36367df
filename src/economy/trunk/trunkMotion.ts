/** The lid's swing and the camera's way into the trunk. They run on their own frames, and only while the trunk is open. */
import { Vector3 } from 'three';
import { elById } from '@/base/dom/elements';
import { screenBox } from '@/base/dom/screenBox';
import { clamp, lerp, smoothstep } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { lidCloseSound, lidOpenSound } from '@/economy/reveal/revealSounds';
import { revealAudioOf } from '@/economy/reveal/revealVoices';
import { garageRect } from '@/garage/showroom/visibleCanvas';
import { aimTrunkCam } from '@/player/camera/garagePoses';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { a11yState } from '@/shell/a11y/a11yState';
import type { TrunkInterior } from './model/TrunkInterior';
import { buildTrunkCase } from './model/trunkCase';
import { cutTrunkLid, type TrunkLid } from './model/trunkLid';
import type { TrunkTemplates } from './model/trunkProps';
import type { TrunkController } from './TrunkController';
import type { TrunkTab } from './trunkStuff';

/** Shares of the opening at which the rest follows. The camera arrives before the lid moves. */
const OPENING = { delayMs: 750, lookInsideAt: 0.45, sheetAt: 0.55 } as const;
/** The lid is shut a little before its sound has ended. */
const CLOSING = { pace: 1.05, shutBelow: 0.02 } as const;
const SPRING = { from: 0.82, rate: 38, reach: 0.018, decay: 5.5, most: 1.03 } as const;
const CALM_S = 0.01;
const FRAME_S = { first: 0.016, most: 0.1 } as const;
/** How far the view turns from the middle of the trunk to what a tab is about. */
const VIEW = { across: 0.6, along: 0.25, anglePerM: 0.15, reach: 0.1, tabAngle: 0.08, plainAngle: 0.1 } as const;

interface InteriorParts {
  readonly make: typeof TrunkInterior;
  readonly templates: TrunkTemplates;
}

export class TrunkMotion {
  /** How far the lid is open: from 0 to 1, and a little over as it springs. */
  k = 0;
  /** Both belong to the car that they hang on. */
  lid: TrunkLid | null = null;
  interior: TrunkInterior | null = null;
  car: BuiltCar | null = null;

  parts: InteriorParts | null = null;
  loading: Promise<void> | null = null;

  startTimer: ReturnType<typeof setTimeout> | undefined;
  request = 0;
  lastFrame = 0;
  /** When the lid began to move, and for how long it does; null while it has not. */
  swing: { readonly since: number; readonly seconds: number } | null = null;
  /** The camera has gone into the trunk. */
  inside = false;
}

export function beginOpening(trunk: TrunkController): void {
  const { motion, game } = trunk;
  motion.k = 0;
  motion.swing = null;
  motion.inside = false;
  motion.lastFrame = 0;
  game.effects.trail.group.visible = false;
  setGarageFocus(game.rig, 'trunk');
  attachLid(trunk);
  void loadInterior(trunk);
  clearTimeout(motion.startTimer);
  motion.startTimer = setTimeout(() => startSwing(trunk), a11yState.reduceMotion ? 0 : OPENING.delayMs);
  nextFrame(trunk);
}

function startSwing(trunk: TrunkController): void {
  if (trunk.phase !== 'opening') return;
  const seconds = lidOpenSound(revealAudioOf(trunk.game.audio));
  trunk.motion.swing = { since: performance.now(), seconds: a11yState.reduceMotion ? CALM_S : seconds };
}

/** False when there is nothing to shut. */
export function beginClosing(trunk: TrunkController): boolean {
  const { motion, game } = trunk;
  clearTimeout(motion.startTimer);
  if (motion.interior) setGarageFocus(game.rig, 'trunk');
  if (!motion.lid || motion.k <= CLOSING.shutBelow || a11yState.reduceMotion) return false;
  trunk.phase = 'closing';
  motion.swing = { since: performance.now(), seconds: lidCloseSound(revealAudioOf(game.audio)) };
  return true;
}

export function endMotion({ motion, game }: TrunkController): void {
  game.effects.trail.group.visible = true;
  clearTimeout(motion.startTimer);
  cancelAnimationFrame(motion.request);
  dropLid(motion);
  motion.car = null;
}

function dropLid(motion: TrunkMotion): void {
  motion.interior?.dispose();
  motion.lid?.dispose();
  motion.interior = motion.lid = null;
}

function nextFrame(trunk: TrunkController): void {
  trunk.motion.request = requestAnimationFrame(() => {
    // First of all, so that a frame that throws does not leave the trunk half open.
    nextFrame(trunk);
    moveFrame(trunk);
  });
}

function moveFrame(trunk: TrunkController): void {
  const { motion, phase, game } = trunk;
  const now = performance.now();
  const dt = motion.lastFrame > 0 ? Math.min(FRAME_S.most, (now - motion.lastFrame) / 1000) : FRAME_S.first;
  motion.lastFrame = now;
  if (phase !== 'closing' && game.player.model && game.player.model !== motion.car) {
    attachLid(trunk);
    motion.lid?.setOpen(motion.k);
  }
  const progress = motion.swing ? (now - motion.swing.since) / (motion.swing.seconds * 1000) : 0;
  if (phase === 'opening' && motion.swing) openFurther(trunk, progress);
  else if (phase === 'closing') shutFurther(trunk, progress);
  motion.interior?.setOpen(motion.k, dt);
}

function openFurther(trunk: TrunkController, progress: number): void {
  const { motion } = trunk;
  motion.k = progress >= 1 ? 1 : lidEase(progress);
  motion.lid?.setOpen(motion.k);
  if (progress >= OPENING.sheetAt) trunk.root.classList.add('shown');
  if (progress >= OPENING.lookInsideAt && !motion.inside && motion.interior) lookInside(trunk, null);
  if (progress < 1) return;
  trunk.phase = 'open';
  cropScene(trunk, true);
}

function shutFurther(trunk: TrunkController, progress: number): void {
  const { motion } = trunk;
  motion.k = Math.max(0, 1 - lidEase(Math.min(1, progress * CLOSING.pace)));
  motion.lid?.setOpen(motion.k);
  if (progress >= 1) trunk.finish();
}

/** Smooth, with a small wobble as the struts catch the lid. */
export function lidEase(progress: number): number {
  const t = clamp(progress, 0, 1);
  const late = Math.max(0, t - SPRING.from);
  const wobble = Math.sin(late * SPRING.rate) * SPRING.reach * (1 - t) * SPRING.decay;
  return Math.min(SPRING.most, smoothstep(0, 1, t) + wobble);
}

/** A car whose body has no deck to cut a lid from carries a case behind it. */
function attachLid(trunk: TrunkController): void {
  const { motion, game } = trunk;
  const car = game.player.model;
  if (car === motion.car && motion.lid) return;
  dropLid(motion);
  motion.car = car;
  if (!car) return;
  motion.lid = attempt(() => cutTrunkLid(car)) ?? attempt(() => buildTrunkCase(car));
  furnish(trunk);
}

/** A trunk that cannot be built must not keep the player from the list. */
function attempt<Made>(make: () => Made): Made | null {
  try {
    return make();
  } catch (error) {
    console.warn('O porta-malas não pôde ser montado', error);
    return null;
  }
}

/** One load at a time; a failed one is tried again when the trunk is next opened. */
export function loadInterior(trunk: TrunkController): Promise<void> {
  const { motion } = trunk;
  motion.loading ??= import('./model/TrunkInterior')
    .then(async ({ TrunkInterior, loadTrunkModels }) => {
      motion.parts = { make: TrunkInterior, templates: await loadTrunkModels() };
      if (trunk.phase === 'opening' || trunk.phase === 'open') furnish(trunk);
    })
    .catch((error) => {
      console.warn('O interior do porta-malas não carregou', error);
      motion.loading = null;
    });
  return motion.loading;
}

function furnish(trunk: TrunkController): void {
  const { motion, phase } = trunk;
  const { car, parts } = motion;
  if (!parts || !motion.lid || !car || motion.interior || phase === 'closed' || phase === 'closing') return;
  const options = { low: trunk.game.renderer.quality === 'low', calm: a11yState.reduceMotion };
  const create = (lid: TrunkLid) => attempt(() => parts.make.create(car, lid, parts.templates, options));
  motion.interior = create(motion.lid);
  if (!motion.interior && !motion.lid.isCase) {
    motion.lid.dispose();
    motion.lid = attempt(() => buildTrunkCase(car));
    motion.lid?.setOpen(motion.k);
    motion.interior = motion.lid && create(motion.lid);
  }
  if (!motion.interior) return;
  motion.interior.setStuff(trunk.stuff);
  motion.interior.focus(trunk.tab);
  motion.interior.setOpen(motion.k);
  if (motion.inside || phase === 'open' || motion.k > OPENING.lookInsideAt) lookInside(trunk, trunk.tab);
}

/** Lights what the chosen tab is about, and turns to it. */
export function focusTab(trunk: TrunkController): void {
  trunk.motion.interior?.focus(trunk.tab);
  if (trunk.motion.inside) lookInside(trunk, trunk.tab);
}

function lookInside({ motion, game }: TrunkController, tab: TrunkTab | null): void {
  const { interior, car } = motion;
  if (!interior || !car) return;
  motion.inside = true;
  const centre = interior.zonePoint(null);
  const zone = interior.zonePoint(tab);
  centre.x = lerp(centre.x, zone.x, VIEW.across);
  centre.z = lerp(centre.z, zone.z, VIEW.along);
  const origin = car.group.getWorldPosition(new Vector3());
  const { x, y, z } = car.group.localToWorld(centre);
  const offset = x - origin.x;
  const turned = clamp(offset * VIEW.anglePerM, -VIEW.reach, VIEW.reach) + VIEW.tabAngle;
  aimTrunkCam(offset, y, z - origin.z, tab ? turned : VIEW.plainAngle);
  setGarageFocus(game.rig, 'trunkIn');
}

/** The sheet is opaque once it has come to rest, so that what lies behind it need not be drawn. */
export function cropScene({ game: { renderer, canvas } }: TrunkController, resting: boolean): void {
  const sheet = elById('trunk-sheet');
  renderer.visibleRect = resting ? garageRect(screenBox(canvas), screenBox(sheet)) : null;
}
